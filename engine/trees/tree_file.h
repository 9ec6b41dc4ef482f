// The JSON files that describe behaviour trees, and the tasks and variables that they may name.
//
//   { "variables": { "DataHolder": "BehaviorDataHolderSharedVariable" }, "needs": ["DataHolder"],
//     "root": { "task": "Selector", "children": [
//       { "task": "IsInStun" }, { "task": "MoveToPos", "checkingTime": 1, "maxMovingTime": 12 } ] } }
//
// A file may set a task's FIELDS. A field that is a shared pointer to a variable takes a variable's name;
// left out, it binds to the variable of its own name, whatever the case of its first letter, or else to one
// that the task has for itself.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"
#include "engine/trees/composites.h"
#include "engine/trees/shared_variable.h"

using TreeVariables = OrderedMap<std::string, std::shared_ptr<SharedVariable>>;

// What a file becomes, anew for each tree.
struct TreeParts {
  TreeVariables variables;
  std::vector<std::shared_ptr<SharedVariable>> needs;
  std::unique_ptr<TreeTask> root;  // none after a fault, which is logged with its place
};

class TreeFile : public Resource {
 public:
  explicit TreeFile(Json content) : content_(std::move(content)) {}
  static std::shared_ptr<TreeFile> Load(const std::string& path);  // the kind's source: a JSON text
  TreeParts Build() const;

 private:
  Json content_;
};

// One task of a file, whose members go into the fields of the same name.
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
  const Json* Take(std::string_view name);                               // none when the file leaves it out
  std::shared_ptr<SharedVariable> FindVariable(std::string_view field);  // likewise
  void RefuseUnread() const;
  [[noreturn]] static void Refuse(std::string_view field, const std::string& problem);

  const Json& members_;
  const TreeVariables& variables_;
  std::vector<std::string> read_;
};

// One line for each class that files may name.
namespace TreeTypes {

using MakeTask = std::function<std::unique_ptr<TreeTask>(TreeTaskEntry& entry)>;
using MakeVariable = std::function<std::shared_ptr<SharedVariable>()>;
void Add(const std::string& name, MakeTask make);
void Add(const std::string& name, MakeVariable make);
void AddCommon();  // the composites and the general variables; StartTrees calls it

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
