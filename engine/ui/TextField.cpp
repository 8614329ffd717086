#include "engine/ui/TextField.h"

#include <algorithm>

#include "engine/base/Utf8.h"
#include "engine/graphics/Renderer.h"
#include "engine/ui/ScrollView.h"

namespace {
constexpr float kMargin = 5;

Rect worldBox(const Node* node) { return node->getWorldTransform().apply(Rect{{}, node->getContentSize()}); }

// Pasted texts may hold line breaks and tabs.
std::string oneLine(std::string text) {
  std::replace_if(
      text.begin(), text.end(), [](unsigned char c) { return c < ' ' || c == 0x7F; }, ' ');
  return text;
}
}  // namespace

TextField* TextField::create(const std::string& placeholder, const std::string& font, float fontSize,
                             const Size& box, HAlign horizontal) {
  return make<TextField>(placeholder, font, fontSize, box, horizontal);
}

TextField::~TextField() {
  delegate_ = nullptr;
  Input::instance().closeTextInput(this);
}

bool TextField::init(const std::string& placeholder, const std::string& font, float fontSize, const Size& box,
                     HAlign horizontal) {
  if (!Label::init(placeholder, font, fontSize, box, horizontal)) return false;
  placeholder_ = placeholder;
  showText();
  return true;
}

bool TextField::attachInput() {
  if (isAttached()) return true;
  if (delegate_ && delegate_->onTextFieldAttach(this)) return false;
  Input::instance().openTextInput(this, worldBox(this));
  return true;
}

bool TextField::detachInput() {
  if (!isAttached()) return true;
  Ptr<Node> alive = this;
  if (delegate_ && delegate_->onTextFieldDetach(this)) return false;
  asked_ = true;
  Input::instance().closeTextInput(this);
  asked_ = false;
  return true;
}

bool TextField::isAttached() const { return Input::instance().getTextInputTarget() == this; }

void TextField::onExit() {
  Input::instance().closeTextInput(this);
  Label::onExit();
}

void TextField::setString(const std::string& text) {
  typed_ = text;
  draft_.clear();
  showText();
}

void TextField::setPlaceholder(const std::string& text) {
  placeholder_ = text;
  showText();
}

void TextField::setPlaceholderColor(const ColorA& color) {
  placeholderColor_ = color;
  showText();
}

void TextField::setTypedColor(const ColorA& color) {
  typedColor_ = color;
  showText();
}

void TextField::showText() {
  std::string text = typed_ + draft_;
  setTextColor(text.empty() ? placeholderColor_ : typedColor_);
  Label::setString(text.empty() ? placeholder_ : text);
}

void TextField::onTextInserted(const std::string& text) {
  Ptr<Node> alive = this;
  draft_.clear();
  std::string piece = oneLine(text);
  if (piece.empty() || (delegate_ && delegate_->onTextFieldInsert(this, piece))) return showText();
  setString(typed_ + piece);
}

void TextField::onTextComposed(const std::string& text) {
  draft_ = oneLine(text);
  showText();
}

void TextField::onTextDeleted() {
  if (!draft_.empty() || typed_.empty()) return;
  Ptr<Node> alive = this;
  std::string rest = typed_, last = Utf8::popBack(rest);
  if (!delegate_ || !delegate_->onTextFieldDelete(this, last)) setString(rest);
}

void TextField::onTextKey(Key key) {
  Ptr<Node> alive = this;
  if (key == Key::Enter && !(delegate_ && delegate_->onTextFieldInsert(this, "\n"))) detachInput();
}

void TextField::onTextClosed() {
  Ptr<Node> alive = this;
  if (!draft_.empty()) onTextInserted(std::string(draft_));
  // The input has already closed, so the delegate cannot refuse.
  if (!asked_ && delegate_) delegate_->onTextFieldDetach(this);
}

EditBox* EditBox::create(const Size& size, Node* background) { return make<EditBox>(size, background); }

EditBox::EditBox() { setAnchorPoint(0.5f, 0.5f); }

EditBox::~EditBox() {
  delegate_ = nullptr;
  Input::instance().closeTextInput(this);
  if (listener_) Input::instance().remove(listener_);
}

bool EditBox::init(const Size& size, Node* background) {
  if (!Node::init()) return false;
  setContentSize(size);
  if (background) {
    background->setAnchorPoint(0, 0);
    background->setPosition(0, 0);
    background->setContentSize(size);
    addChild(background);
  }
  for (Ptr<Label>* label : {&hint_, &label_}) {
    *label = Label::create("", "", 18);
    if (!*label) return false;
    (*label)->setAnchorPoint(0, 0.5f);
    addChild(*label);
  }
  hint_->setTextColor({127, 127, 127});
  showText();

  listener_ = TouchListener::create(this);
  listener_->began = [this](Touch* touch) { return enabled_ && containsWorldPoint(touch->getLocation()); };
  listener_->moved = [this](Touch* touch) { ScrollView::claimDrag(this, touch); };
  listener_->ended = [this](Touch* touch) {
    if (enabled_ && containsWorldPoint(touch->getLocation())) open();
  };
  Input::instance().add(listener_);
  return true;
}

void EditBox::open() {
  // The player of a phone may have hidden the keyboard.
  if (isOpen()) return Input::instance().openTextInput(this, worldBox(this));
  if (!isRunning()) return;
  Ptr<Node> alive = this;
  end_ = EditEnd::Lost;
  Input::instance().openTextInput(this, worldBox(this));
  showText();
  if (delegate_) delegate_->editBoxBegan(this);
}

void EditBox::close() { Input::instance().closeTextInput(this); }

bool EditBox::isOpen() const { return Input::instance().getTextInputTarget() == this; }

void EditBox::onExit() {
  Ptr<Node> alive = this;
  close();
  Node::onExit();
}

void EditBox::setEnabled(bool enabled) {
  enabled_ = enabled;
  if (!enabled) close();
}

void EditBox::setText(const std::string& text) {
  text_ = text;
  draft_.clear();
  showText();
}

void EditBox::setPlaceholder(const std::string& text) {
  placeholder_ = text;
  showText();
}

void EditBox::setPlaceholderColor(const ColorA& color) { hint_->setTextColor(color); }

void EditBox::setFontSize(float size) {
  label_->setFontSize(size);
  showText();
}

void EditBox::setFontColor(const ColorA& color) { label_->setTextColor(color); }

void EditBox::setMaxLength(int characters) { maxLength_ = characters; }

void EditBox::showText() {
  std::string text = text_ + draft_;
  label_->setString(text);
  hint_->setString(text.empty() ? placeholder_ : "");
  const Size& size = getContentSize();
  // A long text shows its end while it is typed.
  float over = isOpen() ? label_->getContentSize().width - (size.width - 2 * kMargin) : 0;
  label_->setPosition(kMargin - std::max(0.0f, over), size.height / 2);
  hint_->setPosition(kMargin, size.height / 2);
}

void EditBox::report() {
  showText();
  if (delegate_) delegate_->editBoxChanged(this, text_ + draft_);
}

std::string EditBox::fitting(const std::string& text) const {
  if (maxLength_ < 1) return text;
  size_t used = Utf8::length(text_), limit = maxLength_;
  return Utf8::prefix(text, used < limit ? limit - used : 0);
}

void EditBox::onTextInserted(const std::string& text) {
  Ptr<Node> alive = this;
  draft_.clear();
  std::string piece = oneLine(text);
  // A code is often pasted with a space in front, which would take the place of the last letter.
  if (text_.empty()) piece.erase(0, piece.find_first_not_of(' '));
  text_ += fitting(piece);
  report();
}

void EditBox::onTextComposed(const std::string& text) {
  std::string draft = fitting(oneLine(text));
  if (draft == draft_) return;
  Ptr<Node> alive = this;
  draft_ = draft;
  report();
}

void EditBox::onTextDeleted() {
  if (!draft_.empty() || text_.empty()) return;
  Ptr<Node> alive = this;
  Utf8::popBack(text_);
  report();
}

void EditBox::onTextKey(Key key) {
  if (key != Key::Enter) return;
  Ptr<Node> alive = this;
  end_ = EditEnd::Return;
  close();
  if (delegate_) delegate_->editBoxReturn(this);
}

void EditBox::onTextClosed() {
  Ptr<Node> alive = this;
  if (!draft_.empty()) onTextInserted(std::string(draft_));
  showText();
  if (delegate_) delegate_->editBoxEnded(this, end_);
}

void EditBox::visit(Renderer& renderer, const Transform& parent) {
  if (!isVisible()) return;
  Transform world = parent * getParentTransform();
  bool clips = std::max(label_->getContentSize().width, hint_->getContentSize().width) + kMargin >
               getContentSize().width;
  if (clips) renderer.pushClip({{}, getContentSize()}, world);
  Node::visit(renderer, parent);
  if (isOpen() && getOpacity() > 0) drawCaret(renderer, world);
  if (clips) renderer.popClip();
}

void EditBox::drawCaret(Renderer& renderer, const Transform& world) {
  const Size& size = getContentSize();
  float x = std::min(label_->getPositionX() + label_->getContentSize().width + 1, size.width - 2);
  float height = std::min(size.height, label_->getFontSize() * 1.2f);
  renderer.rect({x, (size.height - height) / 2, 1.5f, height}, world, {label_->getTextColor()});
}
