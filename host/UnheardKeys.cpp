#include "host/UnheardKeys.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <X11/Xutil.h>

#include <utility>

namespace {

const XKeyEvent* pressed(const SDL_Event& event) {
  if (event.type != SDL_SYSWMEVENT || event.syswm.msg->subsystem != SDL_SYSWM_X11) return nullptr;
  const XEvent& told = event.syswm.msg->msg.x11.event;
  return told.type == KeyPress ? &told.xkey : nullptr;
}

int filter(void*, SDL_Event* event) {
  const XKeyEvent* key = pressed(*event);
  if (!key) return event->type != SDL_SYSWMEVENT;
  const int ctrl = key->state & ControlMask ? KMOD_LCTRL : 0;  // SDL can miss a press of Ctrl
  SDL_SetModState(static_cast<SDL_Keymod>((SDL_GetModState() & ~KMOD_CTRL) | ctrl));
  return 1;
}

UnheardKeys::Key read(XKeyEvent key) {
  char text[8] = {};
  KeySym symbol = 0;
  XLookupString(&key, text, sizeof text - 1, &symbol, nullptr);
  if (key.state & ControlMask) return {symbol == XK_v ? SDLK_v : 0, ""};
  // Shift and the space switch between Korean and Latin letters.
  if (symbol == XK_space && key.state & ShiftMask) return {};
  if (symbol == XK_BackSpace) return {SDLK_BACKSPACE, ""};
  if (symbol == XK_Return || symbol == XK_KP_Enter) return {SDLK_RETURN, ""};
  // Letters are left out, since the input method uses them all.
  const bool isSign = text[0] >= ' ' && text[0] <= '~' && !SDL_isalpha(text[0]);
  return isSign ? UnheardKeys::Key{text[0], text} : UnheardKeys::Key{};
}

bool isKorean(const std::string& draft) {
  return (draft >= "ㄱ" && draft <= "ㆎ") || (draft >= "가" && draft <= "힣");
}

}  // namespace

// A Korean input method gives keys that it does not use (the space, digits, Backspace, Enter, and everything
// with Ctrl) back to the window in a way that SDL does not know. So SDL must report X11's own key events.
void UnheardKeys::listen() {
  SDL_SetEventFilter(filter, nullptr);
  SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
}

bool UnheardKeys::follow(const SDL_Event& event) {
  if (event.type == SDL_TEXTEDITING) {
    draft_ = event.edit.text;
    if (!draft_.empty() && !isKorean(draft_)) waiting_ = {};
  }
  if (event.type == SDL_TEXTINPUT) {
    const std::string text = event.text.text;
    if (isKorean(std::exchange(draft_, {})) && !isKorean(text)) {
      waiting_ = {text[0], text};
      isNew_ = true;
      return true;
    }
    // After a Korean syllable `waiting_` stays: it may be the key that ended the syllable, such as the space.
    if (!isKorean(text)) waiting_ = {};
  }
  const XKeyEvent* key = pressed(event);
  if (!key) return false;
  handBack();
  SDL_Event heard;
  if (!SDL_IsTextInputActive() || SDL_PeepEvents(&heard, 1, SDL_PEEKEVENT, SDL_KEYDOWN, SDL_KEYDOWN) > 0)
    return false;
  waiting_ = read(*key);
  if (!draft_.empty() && (!isKorean(draft_) || waiting_.code == SDLK_BACKSPACE)) waiting_ = {};
  isNew_ = true;
  return false;
}

// Hands a key out one frame late: by then it is clear whether the input method has used it.
void UnheardKeys::endFrame() {
  if (!std::exchange(isNew_, false)) handBack();
}

void UnheardKeys::handBack() {
  const Key key = std::exchange(waiting_, {});
  if (key.code) press_(key);
}
