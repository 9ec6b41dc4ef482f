#include "engine/trees/tree.h"

#include "engine/base/log.h"
#include "engine/scene/frame.h"

// All running trees. Their tasks may stop, start, create and destroy trees during TickAll.
class Trees {
 public:
  static void Add(Tree& tree) { all_.push_back(&tree); }
  static void Remove(Tree& tree) {
    std::replace(all_.begin(), all_.end(), &tree, static_cast<Tree*>(nullptr));
  }

  static void TickAll() {
    std::erase(all_, nullptr);
    const std::size_t due = all_.size();  // trees started during the loop wait for the next frame
    for (std::size_t i = 0; i < due; ++i) {
      if (all_[i]) all_[i]->Tick();
    }
  }

 private:
  static inline std::vector<Tree*> all_;  // in order of starting; null for those that have stopped
};

void StartTrees() {
  TreeTypes::AddCommon();
  Resources::AddKind<TreeFile>(&TreeFile::Load);
  Frame::At(Phase::Movement, &Trees::TickAll);
}

Tree::Tree(const std::string& file) {
  if (const auto found = Resources::Load<TreeFile>(file)) {
    parts_ = found->Build();
  } else {
    Log::Error("There is no behaviour tree " + file);
  }
}
Tree::Tree(const TreeFile& file) : parts_(file.Build()) {}
Tree::~Tree() {
  Trees::Remove(*this);
}

std::shared_ptr<SharedVariable> Tree::GetVariable(std::string_view name) const {
  const auto* found = parts_.variables.Find(name);
  return found ? *found : nullptr;
}

bool Tree::SetVariableValue(std::string_view name, const AnyValue& value) {
  const auto* found = parts_.variables.Find(name);
  return found && (*found)->SetValue(value);
}

void Tree::WhenEnabled() {
  Trees::Add(*this);
}

void Tree::WhenDisabled() {
  Trees::Remove(*this);
  ++run_;
  running_.clear();
  StopRoutines();
}

void Tree::Tick() {
  const auto isEmpty = [](const std::shared_ptr<SharedVariable>& variable) { return variable->IsEmpty(); };
  if (!parts_.root || std::any_of(parts_.needs.begin(), parts_.needs.end(), isEmpty)) return;

  const int run = run_;
  if (!std::exchange(setUp_, true)) SetUp(*parts_.root);

  const bool start = running_.empty();
  if (start) running_.push_back(parts_.root.get());
  ParentTask::Step step =
      !start && CutShort() ? ParentTask::Step{nullptr, TaskResult::Success} : RunTop(start);
  while (run == run_) {
    while (!step.child && step.result != TaskResult::Running) {
      const TreeTask& finished = *running_.back();
      running_.pop_back();
      if (running_.empty()) return;  // the root starts again in the next tick
      step = static_cast<ParentTask*>(running_.back())->After(finished, step.result);
    }
    if (!step.child) return;
    running_.push_back(step.child);
    step = RunTop(true);
  }
}

// Returns whether a task ends everything below it. If so, that task is now the last one in running_.
bool Tree::CutShort() {
  const auto over =
      std::find_if(running_.begin(), running_.end(), [](const TreeTask* task) { return task->IsOver(); });
  if (over == running_.end()) return false;
  running_.erase(over + 1, running_.end());
  return true;
}

// If the last running task is a parent, the tree has either just reached it, or starts its first child again.
ParentTask::Step Tree::RunTop(bool start) {
  TreeTask& top = *running_.back();
  if (auto* parent = dynamic_cast<ParentTask*>(&top)) return parent->First();
  return {nullptr, TickTask(top, start)};
}

void Tree::SetUp(TreeTask& task) {
  task.tree_ = this;
  Guarded(this, [&] { task.WhenSetUp(); });
  if (const auto* parent = dynamic_cast<ParentTask*>(&task)) {
    for (const auto& child : parent->children) SetUp(*child);
  }
}

// Ticks the task. If it throws, it has failed.
TaskResult Tree::TickTask(TreeTask& task, bool start) {
  TaskResult result = TaskResult::Failure;
  const int run = run_;
  Guarded(this, [&] {
    if (start) task.WhenStarted();
    if (run == run_) result = task.EachTick();
  });
  return result;
}
