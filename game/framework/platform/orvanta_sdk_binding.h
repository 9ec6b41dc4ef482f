// The publisher's native SDK: push notifications, rich media, and the device's language.
#pragma once

// Gives the game one abstract interface to the SDK, so that callers don't depend on a platform.
// They get the object from OrvantaSdkBinding and call it directly. PushManager shows the order of
// use: configure first, then start the rich media session and the push session. Methods with an
// empty body are optional for an implementation, while the pure ones must be supplied.
class IOrvantaSdk {
 public:
  virtual ~IOrvantaSdk() = default;

  virtual void OrvantaSdkConfigure(int appId, const std::string& key) = 0;
  virtual std::string OrvantaSDKCurrentSystemLanguage() = 0;  // such as "en-US"; "en" without an SDK
  virtual std::string OrvantaSDKVersion() = 0;
  virtual void OVLoggerEnableSDKLogging() = 0;
  virtual void OVLoggerDisableSDKLogging() = 0;
  virtual bool OVLoggerIsSDKLoggingEnabled() = 0;
  virtual void OVEnableApplicationNotification() {}
  virtual bool OVIsOnline() = 0;
  virtual void OVStartNetworkStateNotification() {}

  virtual std::string OVPushServiceToken() = 0;
  virtual void OVPushServiceStartSession(int appId, const std::string& key,
                                         const std::string& androidSenderId) = 0;
  virtual void OVPushServiceStartSessionWithOptions(bool manualMode, bool testMode,
                                                    const std::string& language,
                                                    const std::string& androidSenderId) = 0;
  // Differs from the overload above in taking the app ID and key with the call.
  virtual void OVPushServiceStartSessionWithOptions(int appId, const std::string& key, bool manualMode,
                                                    bool testMode, const std::string& language,
                                                    const std::string& androidSenderId) = 0;
  virtual void OVPushServiceUpdateToken() {}
  virtual void OVPushServiceUpdateCurrentLanguage(const std::string& language) = 0;
  virtual void OVPushUpdate() = 0;  // delivers the push notification that started the game, if any

  virtual void OVRichMediaStartSession(int appId, const std::string& key) = 0;
  virtual void OVRichMediaStartSessionWithOptions(bool manualMode, bool testMode, const std::string& language,
                                                  const std::string& orienation) = 0;
  virtual void OVRichMediaShow(const std::string& screenName) = 0;
  virtual bool OVRichMediaIsShowing() = 0;
};

// Hands out a reference to one shared object, so callers have no null to check and must not delete
// it.
class OrvantaSdkBinding {
 public:
  static IOrvantaSdk& Instance();  // created on first use
};
