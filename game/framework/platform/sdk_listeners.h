// Scene components that receive the callbacks of the native SDK.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

class OrvantaSDK : public Component {
 public:
  void didChangeNetworkState(const std::string& networkStatus);
};

// Survives scene changes if its object is a root.
class LastingListener : public Component {
 protected:
  void WhenCreated() override;
};

// Results are JSON texts: {"waking":"True", "message":"…"}.
class PushService : public LastingListener {
 public:
  inline static Event<std::string> didReceiveRemoteNotificationEvent, didReceiveLocalNotificationEvent,
      didRegisterUserNotificationSettingsEvent;

  void didReceiveRemoteNotification(const std::string& result) {
    didReceiveRemoteNotificationEvent.Raise(result);
  }
  void didReceiveLocalNotification(const std::string& result) {
    didReceiveLocalNotificationEvent.Raise(result);
  }
  void didRegisterUserNotificationSettings(const std::string& result) {
    didRegisterUserNotificationSettingsEvent.Raise(result);
  }

 protected:
  void WhenStarted() override;
};

class RichMediaService : public LastingListener {
 public:
  inline static Event<std::string> willShowEvent, didShowEvent, didCloseEvent;

  void willShow(const std::string& result) { willShowEvent.Raise(result); }
  void didShow(const std::string& result);
  void didClose(const std::string& result);
};
