// A behaviour tree: a component that decides in each frame what its character does.
//
// When enabled, it starts at its root. When disabled, it stops, and so do its routines. All trees tick
// together in Phase::Movement, so a new tree never ticks during the call that created or enabled it.
#pragma once

#include "engine/trees/tree_file.h"

class Tree : public Component {
 public:
  explicit Tree(const std::string& file);  // a resource path, such as "Trees/Bot"
  explicit Tree(const TreeFile& file);
  ~Tree() override;

  std::shared_ptr<SharedVariable> GetVariable(std::string_view name) const;  // or null
  bool SetVariableValue(std::string_view name, const AnyValue& value);  // false if the name or type is wrong

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class Trees;  // ticks all trees once per frame

  void Tick();
  bool CutShort();
  ParentTask::Step RunTop(bool start);
  void SetUp(TreeTask& task);
  TaskResult TickTask(TreeTask& task, bool start);

  TreeParts parts_;
  std::vector<TreeTask*> running_;  // from the root down to the task that is ticked
  int run_ = 0;  // changes when the tree stops, so that a tick in progress can notice it and end
  bool setUp_ = false;
};

void StartTrees();  // from now on, trees tick in Phase::Movement, after the navigation agents
