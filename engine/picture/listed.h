// The base class for components that are drawn from a list of all enabled ones.
#pragma once

#include "engine/scene/component.h"

template <class T>
class Listed : public Component {
 public:
  static const std::vector<T*>& All() { return all_; }  // in the order of enabling

 protected:
  void WhenEnabled() override { all_.push_back(static_cast<T*>(this)); }
  void WhenDisabled() override { std::erase(all_, static_cast<T*>(this)); }

 private:
  inline static std::vector<T*> all_;
};
