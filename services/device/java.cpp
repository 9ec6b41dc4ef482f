/*
 * Answers the game's calls to Java from a table in memory, without running any Java. Classes maps
 * names with dots to members, and each member is a function, even a constant or a field. Invoke
 * finds the member, reports the call through OnCalled and runs it. In the other direction, Tell
 * reaches a JavaProxy through the object that was handed out for it. Answer changes the same table
 * that Invoke reads.
 */
#include "services/device/java.h"

#include "engine/base/text.h"
#include "engine/time/main_thread.h"
#include "services/device/device.h"

// Shared by all copies of a JavaObject. It doesn't own the proxy, and copies may outlive it, so
// the proxy's destructor has to clear the pointer.
struct JavaObject::Instance {
  std::string className;
  JavaProxy* proxy = nullptr;  // null once it is destroyed
  std::function<void()> work;  // of a Runnable
};

namespace {

constexpr const char* kActivity = "android.app.Activity";
constexpr const char* kIntent = "android.content.Intent";
constexpr const char* kPackages = "android.content.pm.PackageManager";
constexpr const char* kGameServicesPackage = "com.google.android.play.games";
constexpr const char* kNoPushToken = "no-push-service";

using Members = std::map<std::string, Java::Member, std::less<>>;

// Each call gives a distinct object: JavaObjects are equal only if they share their instance, not
// if their classes match.
JavaObject Make(std::string className) {
  return JavaObject(
      std::make_shared<JavaObject::Instance>(JavaObject::Instance{std::move(className), {}, {}}));
}
Java::Member Always(JavaValue value) {
  return [value = std::move(value)](const JavaObject&, const JavaValues&) { return value; };
}
const Java::Member kNothing = Always({});

// Reports immediately that the content was shown and closed.
JavaValue ShowRichMedia(const JavaObject&, const JavaValues& args) {
  // Posted, so "show" returns before the listener hears anything. The work holds its own reference
  // to the listener, and reports "showing" before "completion".
  MainThread::Post([listener = args.at(0).As<JavaObject>()] {
    Java::Tell(listener, "showing", {});
    Java::Tell(listener, "completion", {true, false});
  });
  return {};
}

JavaValue RunOnUiThread(const JavaObject&, const JavaValues& args) {
  // Null and objects without work, such as proxies, are ignored.
  if (const auto runnable = args.at(0).As<JavaObject>(); runnable && runnable.Get()->work)
    MainThread::Post(runnable.Get()->work);
  return {};
}

JavaValue LaunchIntent(const JavaObject&, const JavaValues& args) {
  // As on Android, null stands for a package that isn't installed.
  return args.at(0).As<std::string>() == kGameServicesPackage ? Make(kIntent) : JavaObject();
}

std::map<std::string, Members> DeviceClasses() {
  // Made once, outside of the table, so that "getIntent" and the others return the same object at
  // each call.
  const JavaObject activity = Make(kActivity), intent = Make(kIntent), packages = Make(kPackages);
  return {
      {Java::kPlayerClass, {{"currentActivity", Always(activity)}}},
      {kActivity,
       {{"getIntent", Always(intent)},
        {"getPackageManager", Always(packages)},
        {"runOnUiThread", RunOnUiThread}}},
      {kIntent,  // the game was started by its player, not by a push notification
       {{"getBooleanExtra", [](const JavaObject&, const JavaValues& args) { return args.at(1); }},
        {"getStringExtra", kNothing}}},
      {kPackages, {{"getLaunchIntentForPackage", LaunchIntent}}},
      {"java.util.Locale",
       {{"getLanguage", [](const auto&, const auto&) { return Device::Facts().language; }},
        {"getCountry", [](const auto&, const auto&) { return Device::Facts().country; }}}},
      {"java.util.HashMap", {{"put", kNothing}}},
      {"java.lang.String", {}},
  };
}

std::map<std::string, Members> ServiceClasses() {
  return {
      {"com.google.android.gms.common.GoogleApiAvailability", {{"isGooglePlayServicesAvailable", Always(0)}}},
      {"com.orvanta.sdk.general.OrvantaSdk",
       {{"setContext", kNothing},
        {"configure", kNothing},
        {"getSdkVersion", Always("1.0")},
        {"enableSDKLogging", kNothing},
        {"disableSDKLogging", kNothing}}},
      {"com.orvanta.sdk.richmedia.OVRichMedia",
       {{"startSession", kNothing},
        {"startSessionWithOptions", kNothing},
        {"isShowing", Always(false)},
        {"show", ShowRichMedia},
        {"kOVRichMediaPushAction", Always("richmedia.push.action")},
        {"kOVRichMediaPushMessage", Always("richmedia.push.message")},
        {"kOVRichMediaOptionOrientationKey", Always("orientation")},
        {"kOVRichMediaOptionOrientationAll", Always("all")},
        {"kOVRichMediaOptionOrientationLandscape", Always("landscape")},
        {"kOVRichMediaOptionOrientationPortrait", Always("portrait")}}},
      {"com.orvanta.sdk.push.PushService",
       {{"startSession", kNothing},
        {"startSessionWithSenderId", kNothing},
        {"setCurrentLanguage", kNothing},
        {"token", Always(kNoPushToken)}}},
  };
}

// Built at the first use. What Answer changes remains until the program ends, so a test that needs
// the earlier result has to set it again.
std::map<std::string, Members>& Classes() {
  static std::map<std::string, Members> classes = [] {
    auto all = DeviceClasses();
    // If both tables had the same class, merge would keep the members of the first and ignore
    // those of the second.
    all.merge(ServiceClasses());
    // Every class can be created, and has getters for its only instance.
    for (auto& [name, members] : all) {
      // Copies the name, because the function outlives this loop. Unlike the getters below, it
      // makes a new object at each call.
      members["new"] = [name = name](const JavaObject&, const JavaValues&) { return Make(name); };
      // try_emplace keeps a getter that the class has defined itself.
      for (const char* getter : {"getInstance", "getDefault"})
        members.try_emplace(getter, Always(Make(name)));
    }
    return all;
  }();
  return classes;
}

// The table's keys have dots: "java/util/Locale" is found as "java.util.Locale". Names from
// callers must pass through here before they are looked up or stored.
std::string WithDots(std::string_view className) {
  return Replace(className, "/", ".");
}

}

// JavaObject::Call asks for this name first, which is why a call on null throws a JavaError.
std::string JavaObject::ClassName() const {
  if (!instance_) throw JavaError("A Java object is null");
  return instance_->className;
}

// Fails here rather than at the first call. Classes that Answer has added are accepted too.
JavaClass::JavaClass(std::string_view name) : name_(WithDots(name)) {
  if (!Classes().contains(name_)) throw JavaError("There is no Java class " + name_);
}

// The interface doesn't need an entry in the table, because Tell calls the proxy directly.
JavaProxy::JavaProxy(std::string_view interfaceName) : object_(Make(WithDots(interfaceName))) {
  object_.Get()->proxy = this;
}
// Listeners may still hold the object. Tell finds the null pointer and drops their later reports.
JavaProxy::~JavaProxy() {
  object_.Get()->proxy = nullptr;
}

// The work runs only once the object is passed to "runOnUiThread".
JavaObject Java::Runnable(std::function<void()> work) {
  const JavaObject runnable = Make("java.lang.Runnable");
  runnable.Get()->work = std::move(work);
  return runnable;
}

void Java::Tell(const JavaObject& listener, std::string_view method, const JavaValues& args) {
  if (listener && listener.Get()->proxy) listener.Get()->proxy->WhenCalled(method, args);
}

void Java::Answer(std::string_view className, std::string_view member, JavaValue value) {
  Answer(className, member, Always(std::move(value)));
}
// Also adds classes and members that don't exist yet. A class added this way has only the members
// given here, without "new" and the getters.
void Java::Answer(std::string_view className, std::string_view member, Member function) {
  Classes()[WithDots(className)][std::string(member)] = std::move(function);
}

Event<Java::Called> Java::OnCalled;

JavaValue Java::Invoke(const std::string& className, const JavaObject& object, std::string_view member,
                       const JavaValues& args) {
  // An unknown class, such as that of a Runnable, gets an empty entry here, and the search below
  // then throws.
  const Members& members = Classes()[className];
  const auto found = members.find(member);
  if (found == members.end()) throw JavaError(Format("The Java class {0} has no {1}", className, member));
  // Comes before the call, so an observer that uses Answer on this member still changes this
  // result. Calls of missing members aren't reported.
  OnCalled.Raise({className, std::string(member), args});
  return found->second(object, args);
}
