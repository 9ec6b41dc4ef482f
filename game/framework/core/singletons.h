// Base classes for singletons. T is the derived class itself.
#pragma once

#include "engine/base/names.h"
#include "engine/base/text.h"
#include "engine/scene/application.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/time/time.h"

inline constexpr const char* COMPANY_NAME = "Orvanta";
SceneObject& SharedBaseObject();  // the parent of all scene singletons; it survives scene changes

// A service of the whole process: created on first use, kept across scenes.
template <class T>
class DontDestroyMonoSingleton : public Component {
 public:
  // Finds the instance in the loaded scenes, or creates it. Code that also runs during shutdown must check
  // IsAlive first, so that it doesn't create a new service.
  static T* Instance() {
    if (!_instance) _instance = Ref<T>(Find<T>());
    if (!_instance) Make();
    return _instance.Get();
  }
  static bool IsAlive() { return bool(_instance); }

 protected:
  virtual void OnCreate() {}
  virtual void OnReleaseResource() {}
  void WhenCreated() override { OnCreate(); }
  void WhenDestroyed() override { OnReleaseResource(); }

 private:
  static void Make() {
    SceneObject& object = Create(::TypeName<T>());
    _instance = Ref<T>(&object.Add<T>());
    KeepAcrossScenes(object);
  }
  inline static Ref<T> _instance;
};

// Derive a MonoSingleton class from this, too, if its instance should survive scene changes.
struct AppSingletonAttribute {};

// A service of one scene: created on first use, destroyed in the first frame after a scene change.
template <class T>
class MonoSingleton : public Component {
 public:
  static T* Instance() {  // null if the application has quit and there is no instance
    if (_instance || _isQuit) return _instance.Get();
    _instance = Ref<T>(Find<T>());
    if (!_instance) Make();
    return _instance.Get();
  }
  static bool IsAlive() { return bool(_instance); }
  static bool IsQuit() { return _isQuit; }

 protected:
  virtual void OnCreate() {}
  virtual void OnReleaseResource() {}
  virtual void OnQuit() {}

  void WhenCreated() override {
    OnCreate();
    _levelId = Scenes::Active().index;
  }
  void EachFrame() override {  // overrides must call this first
    if (!kOutlivesScenes && Scenes::Active().index != _levelId) Destroy(&Owner());
  }
  void WhenDestroyed() override {
    _instance = {};
    OnReleaseResource();
  }
  void WhenQuitting() override {
    _isQuit = true;
    OnQuit();
  }

 private:
  static void Make() {
    SceneObject& object = Create(::TypeName<T>());
    _instance = Ref<T>(&object.Add<T>());
    if (kOutlivesScenes) KeepAcrossScenes(object);
    object.SetParent(&SharedBaseObject());
  }
  static constexpr bool kOutlivesScenes = std::is_base_of_v<AppSingletonAttribute, T>;
  inline static int _levelId = 0;
  inline static Ref<T> _instance;
  inline static bool _isQuit = false;
};

// A scene singleton that calls OnUpdate at fixed intervals, and OnScheduleUpdate as set by ScheduleUpdate.
template <class T>
class MonoSingletonWithUpdate : public MonoSingleton<T> {
 public:
  explicit MonoSingletonWithUpdate(float updateTime) : _updateTime(updateTime) {}
  void ScheduleUpdate(float time, bool loop) {
    _scheduleUpdateTime = time;
    _isScheduleLoop = loop;
    _nextScheduleUpdate = CurrentTime() + time;
    _isScheduleUpdate = true;
  }
  static float CurrentTime() { return static_cast<float>(Time::Now()); }

 protected:
  virtual void OnUpdate() {}
  virtual void OnScheduleUpdate() {}
  void EachFrame() final {
    MonoSingleton<T>::EachFrame();
    if (_nextUpdate <= CurrentTime()) {
      OnUpdate();
      _nextUpdate = CurrentTime() + _updateTime;
    }
    if (_isScheduleUpdate && _nextScheduleUpdate <= CurrentTime()) {
      OnScheduleUpdate();
      _isScheduleUpdate = _isScheduleLoop;
      _nextScheduleUpdate = CurrentTime() + _scheduleUpdateTime;
    }
  }

 private:
  float _updateTime, _nextUpdate = 0, _scheduleUpdateTime = 0, _nextScheduleUpdate = 0;
  bool _isScheduleLoop = false, _isScheduleUpdate = false;
};

// A singleton that is part of a scene, never created on demand. A second instance logs an error and destroys
// its object.
template <class T>
class ManualMonoSingleton : public Component {
 public:
  static T* ManualInstance() { return _instance.Get(); }

 protected:
  virtual void OnCreate() {}
  virtual void OnReleaseResource() {}
  void WhenCreated() final {
    if (_instance) {
      Log::Error(Format("Instance of {0} already exists. GameObject \"{1}\" will be destroyed.",
                        FullTypeName<T>(), Owner().name));
      DestroyNow(&Owner());
      return;
    }
    _instance = Ref<T>(static_cast<T*>(this));
    OnCreate();
  }
  void WhenDestroyed() final {
    if (_instance == Ref<T>(static_cast<T*>(this))) _instance = {};
    OnReleaseResource();
  }

 private:
  inline static Ref<T> _instance;
};
