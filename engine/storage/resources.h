// Resources that the game loads by path: templates, texts, pictures, and all kinds that other layers add.
//
//   auto icon = Resources::Load<Sprite>("Textures/GUI/Images_Items/" + name);   // no extension; may be null
#pragma once

#include "engine/base/log.h"
#include "engine/base/names.h"

class Resource {
 public:
  virtual ~Resource() = default;
  const std::string& Name() const { return name_; }  // the last part of the path
  const std::string& Path() const { return path_; }
  void SetPath(std::string path);

 private:
  std::string name_, path_;
};

// A text file from the content folder.
class TextResource : public Resource {
 public:
  explicit TextResource(std::string text) : text(std::move(text)) {}
  std::string text;
};

namespace Resources {

// Returns the resource at a path without extension, or null. Resources are cached, so that this is only
// called again if it returned null.
using Source = std::function<std::shared_ptr<Resource>(const std::string& path)>;
void AddSource(std::type_index kind, Source source);
template <class T>
void AddKind(std::function<std::shared_ptr<T>(const std::string& path)> source) {
  AddSource(typeid(T), std::move(source));
}
void Add(const std::string& path, std::shared_ptr<Resource> resource);  // adds one made by code

// Whether there is a resource at this path. Doesn't load it.
bool Has(const std::string& path);

// Lets Has() and PathsIn() find a resource that a source makes without a file.
void Announce(const std::string& path);

// Adds the texts and pictures in the content folder. Called once by the program.
void AddFileKinds();

// LoadAny returns the first resource that any kind has at this path, LoadKind the one of a certain kind.
std::shared_ptr<Resource> LoadAny(const std::string& path);
std::shared_ptr<Resource> LoadKind(std::type_index kind, const std::string& path);
std::vector<std::string> PathsIn(const std::string& folder);  // in alphabetical order, without subfolders

// Returns the same object each time. Null if the resource is missing or has another type, or if the path
// contains "..", a backslash or a leading "/". Missing resources aren't logged, because some code searches
// several folders.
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

// All loaded resources of this type, for reports of their sizes.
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

// Reads a resource from its path. If there is none, logs an error and leaves the field empty.
template <std::derived_from<Resource> T>
void from_json(const nlohmann::ordered_json& path, std::shared_ptr<T>& field) {
  const auto text = path.get<std::string>();
  field = Resources::Load<T>(text);
  if (!field) Log::Error("There is no " + TypeName<T>() + " at " + text);
}
