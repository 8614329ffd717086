#include <atomic>
#include <filesystem>
#include <thread>

#include "engine/services/Files.h"
#include "host/platform/Desktop.h"
#include "host/platform/Platform.h"

namespace {

constexpr const char* kClass = "gamecenter/jni/ImagePickerJNI";

void answerWith(Platform& platform, const std::string& file) {
  std::string image;
  Files::instance().read(file, image);
  if (image.empty()) {
    platform.machine().call(kClass, "nativeOnFail");
  } else {
    platform.machine().call(kClass, "nativeOnComplete", ByteArray{image});
  }
}

std::string chooseFile() {
  std::string name = hasProgram("zenity")
                         ? readProgram({"zenity", "--file-selection", "--title=Choose a photo",
                                        "--file-filter=Pictures | *.png *.PNG *.jpg *.JPG *.jpeg *.JPEG"})
                         : readProgram({"kdialog", "--getopenfilename", ".",
                                        "Pictures (*.png *.PNG *.jpg *.JPG *.jpeg *.JPEG)"});
  while (!name.empty() && name.back() == '\n') name.pop_back();
  return name;
}

void pick(Platform& platform) {
  const PlatformOptions& options = platform.options();
  if (!options.photo.empty() || !options.desktop) {
    platform.later([&platform] {
      const std::string& photo = platform.options().photo;
      answerWith(platform, photo.empty() ? photo : std::filesystem::absolute(photo).string());
    });
    return;
  }
  if (!hasProgram("zenity") && !hasProgram("kdialog")) {
    platform.overlay().showToast(platform.say("Install zenity to choose a photo"));
    return platform.answer(kClass, "nativeOnFail");
  }
  static std::atomic<bool> isOpen;
  if (isOpen.exchange(true)) return;  // the file chooser that is already open answers this request, too
  // The chooser may stay open longer than the game. The engine then drops the answer.
  std::thread([&platform, &engine = platform.engine()] {
    std::string file = chooseFile();
    isOpen = false;
    engine.post([&platform, file] { answerWith(platform, file); });
  }).detach();
}

}  // namespace

void addImagePicker(Platform& platform) {
  Machine& machine = platform.machine();
  machine.add(kClass, "pickFromAlbum", [&platform] { pick(platform); });
  machine.add(kClass, "pickFromCamera", [&platform] { pick(platform); });
  machine.add(kClass, "sendImg", [&platform](std::string, std::string, int) {
    platform.answer(kClass, "nativeOnFail");  // the game does not use this method
  });
}
