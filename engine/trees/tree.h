// A behaviour tree: the component that decides, tick by tick, what its figure does.
//
// Enabling starts it at its root, disabling stops it and ends its routines. The first tick comes when trees
// are next due, never inside the call that made or started it.
#pragma once

#include "engine/base/ordered_map.h"
#include "engine/trees/composites.h"
#include "engine/trees/shared_variable.h"

class TreeFile;

class Tree : public Component {
 public:
  explicit Tree(const std::string& file);  // its resource path: "Trees/Bot"
  explicit Tree(const TreeFile& file);
  ~Tree() override;

  std::shared_ptr<SharedVariable> GetVariable(std::string_view name) const;  // or none
  bool SetVariableValue(std::string_view name, const AnyValue& value);       // false: no such name or type

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class Trees;  // ticks them all, once a frame

  OrderedMap<std::string, std::shared_ptr<SharedVariable>> variables_;
  std::vector<std::shared_ptr<SharedVariable>> needs_;  // the tree waits while one of them is empty
  std::unique_ptr<TreeTask> root_;                      // none: the file has a fault
};

void StartTrees();  // trees tick in Phase::Movement from now on, after the agents
