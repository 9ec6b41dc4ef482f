// Calls the native SDK through Java. On systems other than Android, it does nothing and returns defaults.
// Java exceptions reach the caller.
#pragma once

#include "game/framework/platform/orvanta_sdk_binding.h"
#include "game/framework/platform/sdk_listeners.h"
#include "services/device/java.h"

// Holds the Java side of the SDK as member objects, so one instance of this class carries the
// state of the push and rich-media sessions. Results of rich-media pages come back through
// RichMediaCallback to a scene listener.
class OrvantaSdk_Android : public IOrvantaSdk {
 public:
  OrvantaSdk_Android();

  void OrvantaSdkConfigure(int appId, const std::string& key) override;
  std::string OrvantaSDKCurrentSystemLanguage() override;
  std::string OrvantaSDKVersion() override;
  void OVLoggerEnableSDKLogging() override;
  void OVLoggerDisableSDKLogging() override;
  // Answers from this object's own flag without asking Java, so logging that other code switches
  // on in the SDK isn't seen here.
  bool OVLoggerIsSDKLoggingEnabled() override { return isSdkLoggingEnabled; }
  bool OVIsOnline() override;

  std::string OVPushServiceToken() override;
  void OVPushServiceStartSession(int appId, const std::string& key,
                                 const std::string& androidSenderId) override;
  void OVPushServiceStartSessionWithOptions(bool manualMode, bool testMode, const std::string& language,
                                            const std::string& androidSenderId) override;
  void OVPushServiceStartSessionWithOptions(int appId, const std::string& key, bool manualMode, bool testMode,
                                            const std::string& language,
                                            const std::string& androidSenderId) override;
  void OVPushServiceUpdateCurrentLanguage(const std::string& language) override;
  void OVPushUpdate() override;

  void OVRichMediaStartSession(int appId, const std::string& key) override;
  void OVRichMediaStartSessionWithOptions(bool manualMode, bool testMode, const std::string& language,
                                          const std::string& orienation) override;
  void OVRichMediaShow(const std::string& screenName) override;
  bool OVRichMediaIsShowing() override;

 private:
  // Receives the result of a rich-media page from the SDK.
  class RichMediaCallback : public JavaProxy {
   public:
    explicit RichMediaCallback(Ref<RichMediaService> listener);
    // The name is only a view of the text, so copy it if it is needed after the call.
    JavaValue WhenCalled(std::string_view method, const JavaValues& args) override;

   private:
    void Completion(bool shown, bool clicked);
    Ref<RichMediaService> listener_;
  };

  static bool IsAndroid();
  void FindActivity();
  // The reference is to the kept object, so a later call can change what an earlier reference
  // shows.
  JavaObject& PushInstance();  // requests the instance again and keeps it
  JavaObject& RichMediaInstance();

  JavaObject mCurrentActivity, mPushServiceActivity, mRichmedia, mIntent;
  // The listener must already be in the scene when this object is constructed, because one that is
  // added later isn't looked for.
  Ref<RichMediaService> richMediaServiceListener;  // searched only once, by the constructor
  Ref<PushService> pushServiceListener;
  // Owned here and declared after the listeners, so it is destroyed before them.
  std::unique_ptr<RichMediaCallback> callback;
  bool isSdkLoggingEnabled = false;
};
