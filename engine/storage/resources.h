// What the game loads by path: templates, texts, pictures and whatever kinds other layers add.
//
//   auto icon = Resources::Load<Sprite>("Textures/GUI/Images_Items/" + name);   // no extension; may be none
#pragma once

#include "engine/base/log.h"
#include "engine/base/names.h"

class Resource {
 public:
  virtual ~Resource() = default;
  const std::string& Name() const { return name_; }  // the path's last part
  const std::string& Path() const { return path_; }
  void SetPath(std::string path);

 private:
  std::string name_, path_;
};

// A text file of the content folder.
class TextResource : public Resource {
 public:
  explicit TextResource(std::string text) : text(std::move(text)) {}
  std::string text;
};

namespace Resources {

// Gets a path without extension and gives the resource or none. Asked once for each path that it has.
using Source = std::function<std::shared_ptr<Resource>(const std::string& path)>;
void AddSource(std::type_index kind, Source source);
template <class T>
void AddKind(std::function<std::shared_ptr<T>(const std::string& path)> source) {
  AddSource(typeid(T), std::move(source));
}
void Add(const std::string& path, std::shared_ptr<Resource> resource);  // one made by code

// Whether something is there, without loading it.
bool Has(const std::string& path);

// Tells the folders of a path that a source makes without a file; files are found by themselves.
void Announce(const std::string& path);

// The texts and pictures of the content folder. The program calls it once.
void AddFileKinds();

// The first that any source gives, or the one of that kind.
std::shared_ptr<Resource> LoadAny(const std::string& path);
std::shared_ptr<Resource> LoadKind(std::type_index kind, const std::string& path);
std::vector<std::string> PathsIn(const std::string& folder);  // in alphabetical order, without subfolders

// The same object for the same path. None for a path of another kind or with "..", a backslash or a leading
// "/". A miss isn't logged: screens search folders in turn.
template <class T>
std::shared_ptr<T> Load(const std::string& path) {
  return std::dynamic_pointer_cast<T>(LoadKind(typeid(T), path));
}
template <>
inline std::shared_ptr<Resource> Load(const std::string& path) {
  return LoadAny(path);
}
template <class T>
std::vector<std::shared_ptr<T>> LoadAll(const std::string& folder) {
  std::vector<std::shared_ptr<T>> found;
  for (const auto& path : PathsIn(folder)) {
    if (auto one = Load<T>(path)) found.push_back(std::move(one));
  }
  return found;
}

// All of this kind that are in memory, for reports of their sizes.
void EachHeld(const std::function<void(const std::shared_ptr<Resource>&)>& use);
template <class T>
std::vector<std::shared_ptr<T>> Held() {
  std::vector<std::shared_ptr<T>> held;
  EachHeld([&held](const std::shared_ptr<Resource>& resource) {
    if (auto one = std::dynamic_pointer_cast<T>(resource)) held.push_back(std::move(one));
  });
  return held;
}

}

// In a record a resource stands as its path. One that leads nowhere is an error line; the field stays empty.
template <std::derived_from<Resource> T>
void from_json(const nlohmann::ordered_json& path, std::shared_ptr<T>& field) {
  const auto text = path.get<std::string>();
  field = Resources::Load<T>(text);
  if (!field) Log::Error("There is no " + TypeName<T>() + " at " + text);
}
