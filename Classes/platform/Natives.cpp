// The platform layer finds these functions by their names and calls them on the main thread.
#include <jni.h>

#include "app/GameAdaptor.h"
#include "engine/base/Log.h"
#include "engine/services/Native.h"
#include "gamecenter/pages/ImagePicker.h"
#include "platform/Facebook.h"
#include "platform/GooglePlus.h"
#include "platform/Kakao.h"
#include "platform/QVHubstripUtil.h"
#include "scene/Game.h"

using Native::toText;

#define NATIVE(name, ...)                                                     \
  extern "C" JNIEXPORT void JNICALL Java_##name([[maybe_unused]] JNIEnv* env, \
                                                jclass __VA_OPT__(, ) __VA_ARGS__)

// --- The application

NATIVE(lib_tarvane_mg3_videz_qen_jni_AppJNI_nativeOnExit) { GameAdaptor::Exit(); }

NATIVE(lib_tarvane_mg3_videz_jni_InAppPurchaseJNI_nativeOnCompletePurchase, jstring itemNo, jstring productId,
       jstring phone, jstring orderId, jstring data, jstring signature) {
  GameAdaptor::CompleteInAppPurchaseFromMarket(toText(env, itemNo), toText(env, productId),
                                               toText(env, phone), toText(env, orderId), toText(env, data),
                                               toText(env, signature));
}
NATIVE(lib_tarvane_mg3_videz_jni_InAppPurchaseJNI_nativeOnFailPurchase) {
  GameAdaptor::FailInAppPurchaseFromMarket();
}

NATIVE(lib_tarvane_mg3_videz_MG3Helper_nativeLivsOpsDeepLink, jstring json) {
  if (Game* game = Game::getInstance()) game->parseLiveOpsDeepLink(toText(env, json));
}
NATIVE(lib_tarvane_mg3_videz_MG3Helper_nativeEndDialog) {
  if (Game* game = Game::getInstance()) game->startCreateExitPoupUp();
}

// --- Sign-in platforms

NATIVE(gamecenter_jni_KakaoJNI_nativeOnComplete, jstring answer) {
  Kakao::Instance().OnComplete(toText(env, answer));
}
NATIVE(gamecenter_jni_KakaoJNI_nativeOnError, jstring answer) {
  Kakao::Instance().OnError(toText(env, answer));
}
NATIVE(gamecenter_jni_KakaoJNI_nativeOnSetTokens, jstring accessToken, jstring refreshToken) {
  Kakao::Instance().OnSetTokens(toText(env, accessToken), toText(env, refreshToken));
}
NATIVE(gamecenter_jni_GoogleSignJNI_nativeOnComplete, jstring answer) {
  GooglePlus::Instance().OnComplete(toText(env, answer));
}
NATIVE(gamecenter_jni_GoogleSignJNI_nativeOnError, jstring answer) {
  GooglePlus::Instance().OnError(toText(env, answer));
}
NATIVE(gamecenter_jni_FacebookJNI_nativeOnComplete, jstring answer) {
  Facebook::Instance().OnComplete(toText(env, answer));
}
NATIVE(gamecenter_jni_FacebookJNI_nativeOnError, jstring answer) {
  Facebook::Instance().OnError(toText(env, answer));
}

// --- The photo picker

NATIVE(gamecenter_jni_ImagePickerJNI_nativeOnComplete, jbyteArray image) {
  ImagePicker::Instance().OnComplete(Native::toBytes(env, image));
}
NATIVE(gamecenter_jni_ImagePickerJNI_nativeOnFail) { ImagePicker::Instance().OnFail(); }

// --- The publisher's game bar

namespace {

template <class Function, class... Args>
void tellBar(const char* what, const Function& function, Args&&... args) {
  platformLog(LogPriority::Debug, "QVPlay", "%s", what);
  if (function) function(std::forward<Args>(args)...);
}

QVHubstripUtil::Callbacks& bar() { return QVHubstripUtil::callbacks(); }

}  // namespace

NATIVE(com_quorvane_QVPlayInterface_nativeOnMenuShowupHandler) { tellBar("menu shown", bar().menuShown); }
NATIVE(com_quorvane_QVPlayInterface_nativeOnMenuClosedHandler) { tellBar("menu closed", bar().menuClosed); }
NATIVE(com_quorvane_QVPlayInterface_nativeLoginHandler, jstring accountId, jstring nickname) {
  tellBar("login", bar().login, toText(env, accountId), toText(env, nickname));
}
NATIVE(com_quorvane_QVPlayInterface_nativeNicknameChangedHandler, jstring nickname) {
  tellBar("nickname changed", bar().nicknameChanged, toText(env, nickname));
}
NATIVE(com_quorvane_QVPlayInterface_nativePurchaseHandler) { tellBar("purchase", bar().purchase); }
NATIVE(com_quorvane_QVPlayInterface_nativeCustomPurchaseHandler, jboolean success, jstring tradeNumber,
       jstring productId, jstring payload) {
  tellBar("custom purchase", bar().customPurchase, success == 1, toText(env, tradeNumber),
          toText(env, productId), toText(env, payload));
}
NATIVE(com_quorvane_QVPlayInterface_nativeQueryGamePtsHandler, jboolean success, jint points) {
  tellBar("game points", bar().gamePoints, success == 1, points);
}
NATIVE(com_quorvane_QVPlayInterface_nativeConsumeGamePtsHandler, jboolean success, jstring receiptId) {
  tellBar("points consumed", bar().consumed, success == 1, toText(env, receiptId));
}
