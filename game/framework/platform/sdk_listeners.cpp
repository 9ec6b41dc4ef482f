/*
 * Passes the native SDK's callbacks on to the log and to static events, so subscribers needn't
 * find the component first.
 */
#include "game/framework/platform/sdk_listeners.h"

#include "engine/scene/find.h"
#include "game/framework/platform/orvanta_sdk_binding.h"

void OrvantaSDK::didChangeNetworkState(const std::string& networkStatus) {
  Log::Warning("OrvantaSDK::didChangeNetworkState " + networkStatus);
}

void LastingListener::WhenCreated() {
  // A child is left alone, because its lifetime follows its parent's.
  if (!Owner().Parent()) KeepAcrossScenes(Owner());
}

void PushService::WhenStarted() {
  OrvantaSdkBinding::Instance().OVPushUpdate();
}

void RichMediaService::didShow(const std::string& result) {
  Log::Write("RichMediaService didShow " + result);
  didShowEvent.Raise(result);
}

void RichMediaService::didClose(const std::string& result) {
  Log::Write("RichMediaService didClose " + result);
  didCloseEvent.Raise(result);
}
