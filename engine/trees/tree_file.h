// JSON files that describe behaviour trees, and the types of tasks and variables that they can use.
//
//   { "variables": { "DataHolder": "BehaviorDataHolderSharedVariable" }, "needs": ["DataHolder"],
//     "root": { "task": "Selector", "children": [
//       { "task": "IsInStun" }, { "task": "MoveToPos", "checkingTime": 1, "maxMovingTime": 12 } ] } }
//
// The file can set a task's FIELDS. If a field is a shared pointer to a variable, the file gives the
// variable's name. If it doesn't, the field uses the tree's variable with the same name as the field (its
// first letter may differ in case). If there is none, the task gets a variable of its own.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"
#include "engine/trees/composites.h"
#include "engine/trees/shared_variable.h"

using TreeVariables = OrderedMap<std::string, std::shared_ptr<SharedVariable>>;

// The contents of a tree. Each tree gets its own.
struct TreeParts {
  TreeVariables variables;
  std::vector<std::shared_ptr<SharedVariable>> needs;
  std::unique_ptr<TreeTask> root;  // null after an error, which is logged with its place in the file
};

class TreeFile : public Resource {
 public:
  explicit TreeFile(Json content) : content_(std::move(content)) {}
  // Reads the JSON text at this resource path.
  static std::shared_ptr<TreeFile> Load(const std::string& path);
  TreeParts Build() const;

 private:
  Json content_;
};

// A task in a file. Its members are copied to the task's fields of the same names.
class TreeTaskEntry {
 public:
  TreeTaskEntry(const Json& members, const TreeVariables& variables)
      : members_(members), variables_(variables) {}

  template <class T>
  void ReadInto(T& task) {
    if constexpr (requires { typename T::FieldsType; }) {
      EachField(static_cast<typename T::FieldsType&>(task),
                [this](std::string_view name, auto& field) { ReadField(name, field); });
    }
    RefuseUnread();
  }

 private:
  template <class Field>
  void ReadField(std::string_view name, Field& field);
  template <class Variable>
    requires std::derived_from<Variable, SharedVariable>
  void ReadField(std::string_view name, std::shared_ptr<Variable>& field) {
    const std::shared_ptr<SharedVariable> bound = FindVariable(name);
    field = bound ? std::dynamic_pointer_cast<Variable>(bound) : std::make_shared<Variable>();
    if (!field) Refuse(name, "can't be bound to a variable of type " + bound->TypeName());
  }
  const Json* Take(std::string_view name);                               // null if the file doesn't set it
  std::shared_ptr<SharedVariable> FindVariable(std::string_view field);  // or null
  void RefuseUnread() const;
  [[noreturn]] static void Refuse(std::string_view field, const std::string& problem);

  const Json& members_;
  const TreeVariables& variables_;
  std::vector<std::string> read_;
};

// The types that files can use. Each class is registered with one line.
namespace TreeTypes {

using MakeTask = std::function<std::unique_ptr<TreeTask>(TreeTaskEntry& entry)>;
using MakeVariable = std::function<std::shared_ptr<SharedVariable>()>;
void Add(const std::string& name, MakeTask make);
void Add(const std::string& name, MakeVariable make);
void AddCommon();  // adds the tasks in composites.h and the general variable types; called by StartTrees

template <std::derived_from<TreeTask> T>
void AddTask() {
  Add(TypeName<T>(), MakeTask([](TreeTaskEntry& entry) {
        auto task = std::make_unique<T>();
        entry.ReadInto(*task);
        return task;
      }));
}
template <std::derived_from<SharedVariable> T>
void AddVariable() {
  Add(TypeName<T>(), MakeVariable([] { return std::make_shared<T>(); }));
}

}

template <class Field>
void TreeTaskEntry::ReadField(std::string_view name, Field& field) {
  const Json* given = Take(name);
  if (!given) return;
  try {
    json_binding::Read(*given, field);
  } catch (const json_binding::WrongKind& problem) {
    json_binding::ThrowWithin(name, problem);
  }
}
