// How the game calls the native SDK, and what it receives from there.
#include "engine/scene/find.h"
#include "game/framework/platform/sdk_android.h"
#include "game/framework/platform/sdk_dummy.h"
#include "services/device/device.h"
#include "tests/support/world_test.h"

namespace {

constexpr const char* kRichMedia = "com.orvanta.sdk.richmedia.OVRichMedia";

// Without a dot rfind returns npos, and npos + 1 wraps round to 0, so a name without a package is
// returned whole.
std::string ShortName(const std::string& className) {
  return className.substr(className.rfind('.') + 1);
}

// Booleans become "flag" whatever their value, so the expected texts below cannot tell true from
// false. Types not listed here become "?".
std::string Shown(const JavaValue& value) {
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* object = std::get_if<JavaObject>(&value)) return ShortName(object->ClassName());
  return std::holds_alternative<bool>(value) ? "flag" : "?";
}

class NativeBridgeTest : public WorldTest {
 protected:
  NativeBridgeTest() {
    // Each Java call is written as class, member and arguments, followed by a space, for example
    // "OrvantaSdk.configure(417,key) ". An empty text therefore means that no call was made.
    Java::OnCalled.Add([this](const Java::Called& call) {
      calls += ShortName(call.className) + "." + call.member + "(";
      for (const JavaValue& value : call.args) calls += Shown(value) + ",";
      // Takes off the comma after the last argument. Without arguments there is none, and the
      // opening bracket would be lost instead.
      if (!call.args.empty()) calls.pop_back();
      calls += ") ";
    });
  }
  std::string calls;
};

using Use = void (*)(IOrvantaSdk& sdk);

TEST_F(NativeBridgeTest, EachOperationMakesTheRightJavaCalls) {
  // The lambdas capture nothing, because only such lambdas convert to the plain function pointer
  // Use.
  const std::pair<Use, const char*> cases[] = {
      {[](IOrvantaSdk& sdk) { sdk.OrvantaSdkConfigure(417, "key"); },
       "OrvantaSdk.setContext(Activity) OrvantaSdk.configure(417,key) "},
      {[](IOrvantaSdk& sdk) { EXPECT_EQ(sdk.OrvantaSDKCurrentSystemLanguage(), "en-US"); },
       "Locale.getDefault() Locale.getLanguage() Locale.getCountry() "},
      {[](IOrvantaSdk& sdk) { sdk.OVPushServiceStartSession(417, "key", "sender"); },
       "PushService.getInstance() PushService.startSession(417,key,sender) "},
      {[](IOrvantaSdk& sdk) { sdk.OVPushServiceStartSessionWithOptions(true, false, "de", "sender"); },
       "PushService.getInstance() PushService.startSessionWithSenderId(sender) "},
      {[](IOrvantaSdk& sdk) { sdk.OVRichMediaStartSession(417, "key"); },
       "OVRichMedia.getInstance() OVRichMedia.startSession() "},
      // There is no session yet.
      {[](IOrvantaSdk& sdk) { sdk.OVPushServiceUpdateCurrentLanguage("de"); }, ""},
      {[](IOrvantaSdk& sdk) { EXPECT_FALSE(sdk.OVRichMediaIsShowing()); }, ""},
      {[](IOrvantaSdk& sdk) { sdk.OVStartNetworkStateNotification(); }, ""},
  };
  for (const auto& [use, expected] : cases) {
    // Each row gets its own object, so a session started in one row cannot reach the rows that
    // expect none. The text is cleared after the construction, which leaves out calls made by the
    // constructor.
    OrvantaSdk_Android sdk;
    calls.clear();
    use(sdk);
    EXPECT_EQ(calls, expected);
  }
}

TEST_F(NativeBridgeTest, UnknownOrientationsOfRichMediaMeanAll) {
  // Known words are passed on in lower case, an empty one becomes "all" and an unknown one "All".
  // The comparison is case-sensitive, so the two spellings count as different.
  const std::pair<const char*, const char*> cases[] = {
      {"landscape", "landscape"}, {"PORTRAIT", "portrait"}, {"", "all"}, {"sideways", "All"}};
  OrvantaSdk_Android sdk;
  for (const auto& [asked, passed] : cases) {
    calls.clear();
    sdk.OVRichMediaStartSessionWithOptions(true, false, "", asked);
    EXPECT_THAT(calls, testing::HasSubstr(std::string("String.new(") + passed + ")")) << asked;
  }
}

TEST_F(NativeBridgeTest, OtherDevicesMakeNoCalls) {
  DeviceFacts facts;
  facts.platform = Platform::Linux;
  Device::SetFacts(facts);
  OrvantaSdk_Android android;
  OrvantaSdk_Dummy dummy;
  // On a device that is not Android the Android class gives the same fixed replies as the dummy.
  // The casts give both pointers one type, which the list in braces needs.
  for (IOrvantaSdk* sdk : {static_cast<IOrvantaSdk*>(&android), static_cast<IOrvantaSdk*>(&dummy)}) {
    sdk->OrvantaSdkConfigure(417, "key");
    sdk->OVPushServiceStartSession(417, "key", "sender");
    sdk->OVPushUpdate();
    sdk->OVRichMediaShow("");
    EXPECT_EQ(sdk->OrvantaSDKCurrentSystemLanguage(), "en");
    EXPECT_EQ(sdk->OrvantaSDKVersion(), "null");
    EXPECT_EQ(sdk->OVPushServiceToken(), "");
    EXPECT_TRUE(sdk->OVIsOnline());
    EXPECT_FALSE(sdk->OVRichMediaIsShowing());
  }
  EXPECT_EQ(calls, "");
}

TEST_F(NativeBridgeTest, AnInterstitialReportsItsResult) {
  std::string heard;
  RichMediaService::willShowEvent.Add([&](const std::string&) { heard += "will "; });
  RichMediaService::didShowEvent.Add([&](const std::string& result) { heard += "did:" + result + " "; });
  RichMediaService::didCloseEvent.Add([&](const std::string& result) { heard += "closed:" + result + " "; });
  JavaObject listener;
  // Plays the Java side: it keeps the listener from the first argument, so that the test can send
  // the results itself.
  Java::Answer(kRichMedia, "show", [&](const JavaObject&, const JavaValues& args) -> JavaValue {
    listener = args.at(0).As<JavaObject>();
    return {};
  });
  const auto show = [&](IOrvantaSdk& sdk, bool shown, bool clicked) {
    sdk.OVRichMediaShow("");
    EXPECT_FALSE(listener);  // the request is sent in a later frame
    Play(0.1f);
    Java::Tell(listener, "showing", {});
    Java::Tell(listener, "completion", {shown, clicked});
    // Emptied so that the check at the start of the next round does not find the old listener.
    listener = {};
    return std::exchange(heard, "");
  };
  OrvantaSdk_Android early;  // created before there was a listener
  EXPECT_EQ(show(early, true, true), "");
  Create("RichMedia").Add<RichMediaService>();
  OrvantaSdk_Android sdk;
  // The first flag decides the text after "did:", which is empty if the advert was shown and
  // "error" if not. The second decides the one after "closed:", which is "clicked" or empty.
  EXPECT_EQ(show(sdk, true, true), "will did: closed:clicked ");
  EXPECT_EQ(show(sdk, false, false), "will did:error closed: ");
}

TEST_F(NativeBridgeTest, ThePushThatStartedTheGameIsDelivered) {
  std::vector<std::string> heard;
  PushService::didReceiveRemoteNotificationEvent.Add([&](const std::string& text) { heard.push_back(text); });
  Create("Push").Add<PushService>();
  // The intent has no prepared answers yet, so a start without a push must report nothing.
  PlayFrame();
  EXPECT_TRUE(heard.empty());

  // The answer below captures this by reference, so a new text here is what the next update reads.
  std::string message = "hi";
  Java::Answer("android.content.Intent", "getBooleanExtra", true);
  Java::Answer("android.content.Intent", "getStringExtra",
               [&](const JavaObject&, const JavaValues&) -> JavaValue { return message; });
  OrvantaSdkBinding::Instance().OVPushUpdate();
  message = "say \"hi\"";
  OrvantaSdkBinding::Instance().OVPushUpdate();
  // The texts are compared exactly: the flag arrives as the word "True" in quotes, and quotes
  // inside the message are escaped.
  EXPECT_THAT(heard, testing::ElementsAre(R"({"waking":"True", "message":"hi"})",
                                          R"({"waking":"True", "message":"say \"hi\""})"));
}

}
