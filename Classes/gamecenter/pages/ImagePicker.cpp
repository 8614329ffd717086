#include "gamecenter/pages/ImagePicker.h"

#include "engine/base/Log.h"
#include "engine/services/Native.h"

namespace {

constexpr const char* kClass = "gamecenter/jni/ImagePickerJNI";

// Reports a failure if the platform layer lacks the method, since no answer would come.
void run(Native::Call& call) {
  call.run();
  if (!call) ImagePicker::Instance().OnFail();
}

}  // namespace

ImagePicker& ImagePicker::Instance() {
  static ImagePicker picker;
  return picker;
}

void ImagePicker::wait(const Picked& picked, const Callback<void()>& failed) {
  picked_ = picked;
  failed_ = failed;
}

void ImagePicker::PickFromAlbum(const Picked& picked, const Callback<void()>& failed) {
  wait(picked, failed);
  Native::Call call(kClass, "pickFromAlbum", "()V");
  run(call);
}

void ImagePicker::PickFromCamera(const Picked& picked, const Callback<void()>& failed) {
  wait(picked, failed);
  Native::Call call(kClass, "pickFromCamera", "()V");
  run(call);
}

void ImagePicker::SendImg(const std::string& first, const std::string& second, int number,
                          const Picked& picked, const Callback<void()>& failed) {
  wait(picked, failed);
  Native::Call call(kClass, "sendImg", "(Ljava/lang/String;Ljava/lang/String;I)V");
  run(call.arg(first).arg(second).arg(number));
}

void ImagePicker::OnComplete(const std::string& image) {
  logLine("IMAGEPICKER : onComplete");
  picked_(image);
}

void ImagePicker::OnFail() {
  logLine("IMAGEPICKER : onFail");
  failed_();
}
