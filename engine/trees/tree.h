// A behaviour tree: the component that decides, tick by tick, what its figure does.
//
// Enabling starts it at its root, disabling stops it and ends its routines. The first tick comes when trees
// are next due, never inside the call that made or started it.
#pragma once

#include "engine/trees/tree_file.h"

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

  void Tick();
  bool CutShort();
  ParentTask::Step RunTop(bool start);
  void SetUp(TreeTask& task);
  TaskResult TickTask(TreeTask& task, bool start);

  TreeParts parts_;
  std::vector<TreeTask*> running_;  // from the root down to the one that is ticked
  int run_ = 0;                     // another number after each stop: a tick under way then goes no further
  bool setUp_ = false;
};

void StartTrees();  // trees tick in Phase::Movement from now on, after the agents
