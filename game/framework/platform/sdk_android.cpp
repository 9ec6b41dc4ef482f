/*
 * Implements the SDK interface by calling the SDK's Java classes. On other platforms the methods
 * do nothing or return a fixed value, so callers needn't check. The activity and its intent are
 * fetched once and kept, while the push and rich media objects are stored by PushInstance and
 * RichMediaInstance. Results travel back through two listeners: OVPushUpdate reports to
 * PushService, and RichMediaCallback turns the Java callbacks into calls on RichMediaService.
 */
#include "game/framework/platform/sdk_android.h"

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "services/device/device.h"

namespace {

constexpr const char* kSdk = "com.orvanta.sdk.general.OrvantaSdk";
constexpr const char* kRichMedia = "com.orvanta.sdk.richmedia.OVRichMedia";
constexpr const char* kPush = "com.orvanta.sdk.push.PushService";
constexpr const char* kListener = "com.orvanta.sdk.richmedia.OVRichMedia$OVRichMediaCompletionListener";

}

IOrvantaSdk& OrvantaSdkBinding::Instance() {
  // Constructed during the first call, which is also when the constructor looks up the two
  // listeners. They should therefore be in the scene by then.
  static OrvantaSdk_Android sdk;
  return sdk;
}

bool OrvantaSdk_Android::IsAndroid() {
  return Device::Facts().platform == Platform::Android;
}

OrvantaSdk_Android::OrvantaSdk_Android() {
  if (!IsAndroid()) return;
  FindActivity();
  if (!mCurrentActivity) Log::Write("OrvantaSdk_Android  mCurrentActivity is null");
  if (mCurrentActivity && !mIntent) Log::Write("OrvantaSdk_Android  mIntent is null");
  richMediaServiceListener = Find<RichMediaService>();
  pushServiceListener = Find<PushService>();
}

void OrvantaSdk_Android::FindActivity() {
  // Fetches only what is still missing, so it can be called again when the activity wasn't there
  // at first.
  if (!mCurrentActivity)
    mCurrentActivity = JavaClass(Java::kPlayerClass).StaticField<JavaObject>("currentActivity");
  if (mCurrentActivity && !mIntent) mIntent = mCurrentActivity.Call<JavaObject>("getIntent");
}

void OrvantaSdk_Android::OrvantaSdkConfigure(int appId, const std::string& key) {
  if (!IsAndroid()) return;
  // The SDK gets its context before it is configured.
  JavaClass(kSdk).CallStatic("setContext", mCurrentActivity);
  JavaClass(kSdk).CallStatic("configure", std::to_string(appId), key);
}

std::string OrvantaSdk_Android::OrvantaSDKCurrentSystemLanguage() {
  if (!IsAndroid()) return "en";
  const auto locale = JavaClass("java/util/Locale").CallStatic<JavaObject>("getDefault");
  const auto language = locale.Call<std::string>("getLanguage");
  // For example, language de and country AT give de-AT.
  return language + "-" + locale.Call<std::string>("getCountry");
}

std::string OrvantaSdk_Android::OrvantaSDKVersion() {
  // Off Android this is the word null as text, not an empty string.
  return IsAndroid() ? JavaClass(kSdk).CallStatic<std::string>("getSdkVersion") : "null";
}

void OrvantaSdk_Android::OVLoggerEnableSDKLogging() {
  if (!IsAndroid()) return;
  JavaClass(kSdk).CallStatic("enableSDKLogging");
  // Kept here beside the Java call. Off Android the early return leaves the flag as it was.
  isSdkLoggingEnabled = true;
}

void OrvantaSdk_Android::OVLoggerDisableSDKLogging() {
  if (!IsAndroid()) return;
  JavaClass(kSdk).CallStatic("disableSDKLogging");
  isSdkLoggingEnabled = false;
}

bool OrvantaSdk_Android::OVIsOnline() {
  // Other platforms count as online.
  return !IsAndroid() || Device::Facts().networkReachable;
}

// --- push ---

JavaObject& OrvantaSdk_Android::PushInstance() {
  // Stores the Java object and returns the member itself, so callers can chain a call onto it.
  // OVPushServiceUpdateCurrentLanguage depends on this stored object.
  return mPushServiceActivity = JavaClass(kPush).CallStatic<JavaObject>("getInstance");
}

std::string OrvantaSdk_Android::OVPushServiceToken() {
  return IsAndroid() ? PushInstance().Field<std::string>("token") : std::string();
}

void OrvantaSdk_Android::OVPushServiceStartSession(int appId, const std::string& key,
                                                   const std::string& androidSenderId) {
  if (IsAndroid()) PushInstance().Call("startSession", std::to_string(appId), key, androidSenderId);
}

void OrvantaSdk_Android::OVPushServiceStartSessionWithOptions(bool, bool, const std::string&,
                                                              const std::string& androidSenderId) {
  // Only the sender ID is passed on; the modes and the language have no effect here.
  if (IsAndroid()) PushInstance().Call("startSessionWithSenderId", androidSenderId);
}

void OrvantaSdk_Android::OVPushServiceStartSessionWithOptions(int appId, const std::string& key, bool, bool,
                                                              const std::string&,
                                                              const std::string& androidSenderId) {
  OVPushServiceStartSession(appId, key, androidSenderId);
}

void OrvantaSdk_Android::OVPushServiceUpdateCurrentLanguage(const std::string& language) {
  // Needs no platform check, because the object is set only on Android. Until a session or a token
  // request has set it, the call does nothing.
  if (mPushServiceActivity) mPushServiceActivity.Call("setCurrentLanguage", language);
}

void OrvantaSdk_Android::OVPushUpdate() {
  if (!IsAndroid()) return;
  // The constructor may have run before there was an activity, so this tries again.
  FindActivity();
  if (!mIntent) return;
  const auto action = JavaClass(kRichMedia).StaticField<std::string>("kOVRichMediaPushAction");
  const auto message = JavaClass(kRichMedia).StaticField<std::string>("kOVRichMediaPushMessage");
  // The extra defaults to false, so a start that didn't come from a push ends here.
  if (!mIntent.Call<bool>("getBooleanExtra", action, false) || !pushServiceListener) return;
  // Goes through Json so that JsonText quotes and escapes it; a quotation mark in the message
  // would otherwise break the object. The message Hi gives {"waking":"True", "message":"Hi"}.
  const Json text = mIntent.Call<std::string>("getStringExtra", message);
  pushServiceListener->didReceiveRemoteNotification("{\"waking\":\"True\", \"message\":" + JsonText(text) +
                                                    "}");
}

// --- rich media ---

JavaObject& OrvantaSdk_Android::RichMediaInstance() {
  return mRichmedia = JavaClass(kRichMedia).CallStatic<JavaObject>("getInstance");
}

void OrvantaSdk_Android::OVRichMediaStartSession(int, const std::string&) {
  if (!IsAndroid()) return;
  RichMediaInstance().Call("startSession");
}

void OrvantaSdk_Android::OVRichMediaStartSessionWithOptions(bool, bool, const std::string&,
                                                            const std::string& orienation) {
  if (!IsAndroid()) return;
  const JavaClass richMedia(kRichMedia);
  // Called for its side effect: it sets mRichmedia, which the last line of this method uses.
  RichMediaInstance();
  const auto key = richMedia.StaticField<std::string>("kOVRichMediaOptionOrientationKey");
  // Stays only if the orientation is neither empty nor one of the two known names. Case doesn't
  // matter, so Landscape and landscape give the same value.
  std::string value = "All";
  if (orienation.empty()) value = richMedia.StaticField<std::string>("kOVRichMediaOptionOrientationAll");
  if (ToLower(orienation) == "landscape") {
    value = richMedia.StaticField<std::string>("kOVRichMediaOptionOrientationLandscape");
  } else if (ToLower(orienation) == "portrait") {
    value = richMedia.StaticField<std::string>("kOVRichMediaOptionOrientationPortrait");
  }
  Log::Write("OrvantaSdk_Android Initialize SDK with Options :" + key + " : " + value);
  const JavaObject options = JavaObject::New("java.util.HashMap");
  // HashMap.put is declared with Object parameters, and JNI finds methods by their exact
  // signature. One that named String instead wouldn't be found.
  options.CallBySignature<JavaObject>("put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;",
                                      JavaObject::New("java.lang.String", key),
                                      JavaObject::New("java.lang.String", value));
  mRichmedia.Call("startSessionWithOptions", options);
}

void OrvantaSdk_Android::OVRichMediaShow(const std::string&) {
  if (!IsAndroid()) return;
  // Java runs this on its UI thread, possibly after this method has returned. Capturing this is
  // fine because the SDK object is a static that outlives the call.
  mCurrentActivity.Call("runOnUiThread", Java::Runnable([this] {
                          if (!mRichmedia) RichMediaInstance();
                          // Held in a member so that the callback still exists after this function
                          // ends. The next show replaces it.
                          callback = std::make_unique<RichMediaCallback>(richMediaServiceListener);
                          mRichmedia.Call("show", callback->Object());
                        }));
}

bool OrvantaSdk_Android::OVRichMediaIsShowing() {
  // False until a rich media object has been fetched, which also covers other platforms.
  return mRichmedia && mRichmedia.Call<bool>("isShowing");
}

OrvantaSdk_Android::RichMediaCallback::RichMediaCallback(Ref<RichMediaService> listener)
    : JavaProxy(kListener), listener_(listener) {}

JavaValue OrvantaSdk_Android::RichMediaCallback::WhenCalled(std::string_view method, const JavaValues& args) {
  // Completion uses the listener without a check of its own, so this one must stay in front.
  if (!listener_) return {};
  if (method == "showing") listener_->willShow("");
  // The count is checked before the two arguments are read.
  if (method == "completion" && args.size() == 2) Completion(args[0].As<bool>(), args[1].As<bool>());
  return {};
}

void OrvantaSdk_Android::RichMediaCallback::Completion(bool shown, bool clicked) {
  // Both events are sent at completion, in this order. Shown but not clicked gives two empty
  // strings; not shown gives error in the first.
  listener_->didShow(shown ? "" : "error");
  listener_->didClose(clicked ? "clicked" : "");
}
