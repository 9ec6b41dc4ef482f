/*
 * Turns the JSON of a behaviour tree into variables and linked tasks. Build creates the variables
 * first, then MakeTask works down from the root, looks up each task's maker by name and lets it
 * fill the fields through a TreeTaskEntry. Makers must therefore be registered before Build runs.
 * Any error in the content ends the build as an exception, which Build logs, leaving the root
 * null.
 */
#include "engine/trees/tree_file.h"

#include "engine/base/log.h"
#include "engine/storage/json_kind.h"

namespace {

// An error in a file, without and with its place in the file.
struct Fault : std::runtime_error {
  using std::runtime_error::runtime_error;
};
// Not derived from Fault, so the MakeTask calls further up let it pass and the innermost place is
// kept, such as "root/Selector[1]/MoveToPos".
struct PlacedFault : std::runtime_error {
  PlacedFault(const std::string& place, const std::exception& fault)
      : std::runtime_error(place + ": " + fault.what()) {}
};

template <class Make>
std::unordered_map<std::string, Make>& Known() {
  // There is one map for each type of maker, so a task and a variable type may share a name. It is
  // created on first use, so types can be registered at any time.
  static std::unordered_map<std::string, Make> known;
  return known;
}
template <class Make>
const Make& Find(const std::string& name, const char* kind) {
  const auto found = Known<Make>().find(name);
  if (found == Known<Make>().end()) throw Fault("there is no " + std::string(kind) + " \"" + name + "\"");
  return found->second;
}

std::string WithOtherFirstLetter(std::string_view name) {
  std::string other(name);
  // Flips the case bit of an ASCII letter: "dataHolder" becomes "DataHolder", and the other way
  // round.
  if (!other.empty() && std::isalpha(static_cast<unsigned char>(other[0]))) other[0] ^= 0x20;
  return other;
}

// Members that every task has, in addition to its FIELDS.
bool IsOwnMember(std::string_view name) {
  return name == "task" || name == "children";
}

std::unique_ptr<TreeTask> MakeTask(const Json& entry, const TreeVariables& variables,
                                   const std::string& place) {
  std::string where = place;
  try {
    // If the name is missing, the error shows only the place passed in, because the name is added
    // to it afterwards.
    const std::string name = entry.at("task").get<std::string>();
    where += "/" + name;
    TreeTaskEntry members(entry, variables);
    std::unique_ptr<TreeTask> task = Find<TreeTypes::MakeTask>(name, "task")(members);

    const Json children = entry.value("children", Json::array());
    auto* parent = dynamic_cast<ParentTask*>(task.get());
    if (!parent && !children.empty()) throw Fault("this task takes no children");
    // ParentTask::First relies on this check, as it takes the front child without looking.
    // Sequence and Selector may be empty.
    if (parent && parent->TakesOneChild() && children.size() != 1) throw Fault("this task takes one child");
    for (std::size_t i = 0; i < children.size(); ++i)
      parent->children.push_back(MakeTask(children[i], variables, where + "[" + std::to_string(i) + "]"));
    return task;
  } catch (const Fault& fault) {
    throw PlacedFault(where, fault);
  } catch (const Json::exception& fault) {
    throw PlacedFault(where, fault);
  }
}

}

void TreeTypes::Add(const std::string& name, MakeTask make) {
  // Adding a name again replaces its earlier maker.
  Known<MakeTask>()[name] = std::move(make);
}
void TreeTypes::Add(const std::string& name, MakeVariable make) {
  Known<MakeVariable>()[name] = std::move(make);
}

void TreeTypes::AddCommon() {
  AddTask<Sequence>();
  AddTask<Selector>();
  AddTask<class Repeat>();  // `class`, because math.h has a function with this name
  AddTask<Invert>();
  AddTask<ForceSuccess>();
  AddTask<AtMost>();
  AddVariable<SharedTransform>();
  AddVariable<SharedObject>();
  AddVariable<SharedVector3>();
  AddVariable<SharedFloat>();
  AddVariable<SharedBool>();
}

std::string SharedVariable::TypeName() const {
  const std::string full = names::Readable(typeid(*this));
  // Without a dot, rfind returns npos, and npos + 1 wraps to 0, so the whole name is kept.
  return full.substr(full.rfind('.') + 1);
}

std::shared_ptr<TreeFile> TreeFile::Load(const std::string& path) {
  auto content = Resources::ReadFile<Json>(path);
  return content ? std::make_shared<TreeFile>(std::move(*content)) : nullptr;
}

TreeParts TreeFile::Build() const {
  TreeParts parts;
  try {
    const Json variables = content_.value("variables", Json::object());
    for (const auto& [name, type] : variables.items())
      parts.variables[name] = Find<TreeTypes::MakeVariable>(type.get<std::string>(), "variable type")();
    for (const Json& need : content_.value("needs", Json::array())) {
      const auto* variable = parts.variables.Find(need.get<std::string>());
      if (!variable) throw Fault("needs: there is no variable " + JsonText(need));
      parts.needs.push_back(*variable);
    }
    // Must come after the variables, because fields are bound to them while the tasks are made. It
    // is assigned last, so an error anywhere leaves the root null, and such a tree does nothing
    // when ticked.
    parts.root = MakeTask(content_.at("root"), parts.variables, "root");
  } catch (const std::exception& fault) {
    Log::Error("Behaviour tree " + Path() + ": " + fault.what());
  }
  return parts;
}

const Json* TreeTaskEntry::Take(std::string_view name) {
  const auto given = members_.find(std::string(name));
  if (given == members_.end()) return nullptr;
  // Marks the member as known; RefuseUnread later rejects those that no field has asked for.
  read_.emplace_back(name);
  return &*given;
}

std::shared_ptr<SharedVariable> TreeTaskEntry::FindVariable(std::string_view field) {
  if (const Json* given = Take(field)) {
    const auto* named = variables_.Find(given->get<std::string>());
    // A name given in the file must exist. There is no fallback to the variable named like the
    // field.
    if (!named) Refuse(field, "refers to an unknown variable: " + JsonText(*given));
    return *named;
  }
  // The exact name wins over the one whose first letter differs in case.
  const auto* own = variables_.Find(field);
  if (!own) own = variables_.Find(WithOtherFirstLetter(field));
  return own ? *own : nullptr;
}

void TreeTaskEntry::RefuseUnread() const {
  for (const auto& [name, value] : members_.items()) {
    // Stops the build at a misspelled field instead of ignoring it. This works only once all
    // fields have been read.
    if (!IsOwnMember(name) && std::find(read_.begin(), read_.end(), name) == read_.end())
      Refuse(name, "isn't known");
  }
}

void TreeTaskEntry::Refuse(std::string_view field, const std::string& problem) {
  // Carries no place in the file, because MakeTask adds it when it catches the fault.
  throw Fault("field \"" + std::string(field) + "\" " + problem);
}
