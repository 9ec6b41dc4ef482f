// Replaces the native SDK where it must stay inactive. Only language, version, logging and online state work.
#pragma once

#include "game/framework/platform/sdk_android.h"

// Offers the same interface as the real SDK, so callers needn't ask which one they have. Calls
// that start sessions, show pages or send settings end here and never reach android_.
class OrvantaSdk_Dummy : public IOrvantaSdk {
 public:
  void OrvantaSdkConfigure(int, const std::string&) override {}
  std::string OrvantaSDKCurrentSystemLanguage() override {
    return android_.OrvantaSDKCurrentSystemLanguage();
  }
  std::string OrvantaSDKVersion() override { return android_.OrvantaSDKVersion(); }
  void OVLoggerEnableSDKLogging() override { android_.OVLoggerEnableSDKLogging(); }
  void OVLoggerDisableSDKLogging() override { android_.OVLoggerDisableSDKLogging(); }
  bool OVLoggerIsSDKLoggingEnabled() override { return android_.OVLoggerIsSDKLoggingEnabled(); }
  bool OVIsOnline() override { return android_.OVIsOnline(); }
  // Callers must accept an empty token, as they get no other here.
  std::string OVPushServiceToken() override { return {}; }
  void OVPushServiceStartSession(int, const std::string&, const std::string&) override {}
  void OVPushServiceStartSessionWithOptions(bool, bool, const std::string&, const std::string&) override {}
  void OVPushServiceStartSessionWithOptions(int, const std::string&, bool, bool, const std::string&,
                                            const std::string&) override {}
  void OVPushServiceUpdateCurrentLanguage(const std::string&) override {}
  void OVPushUpdate() override {}
  void OVRichMediaStartSession(int, const std::string&) override {}
  void OVRichMediaStartSessionWithOptions(bool, bool, const std::string&, const std::string&) override {}
  // Raises no didShow or didClose, so callers mustn't wait for these events after this call.
  void OVRichMediaShow(const std::string&) override {}
  bool OVRichMediaIsShowing() override { return false; }

 private:
  // Created together with this object, so the constructor of OrvantaSdk_Android runs here too. It
  // also holds the logging flag, which keeps the three logging methods consistent.
  OrvantaSdk_Android android_;
};
