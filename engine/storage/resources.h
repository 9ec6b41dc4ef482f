// What the game loads by path: templates, texts, pictures and whatever kinds other layers add.
#pragma once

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

namespace Resources {

// Gets a path without extension and gives the resource or none.
using Source = std::function<std::shared_ptr<Resource>(const std::string& path)>;
void AddSource(std::type_index kind, Source source);

// A source for one kind; the sources are asked in order of adding, once for each path.
template <class T>
void AddKind(std::function<std::shared_ptr<T>(const std::string& path)> source) {
  AddSource(typeid(T), std::move(source));
}
void Add(const std::string& path, std::shared_ptr<Resource> resource);  // one made by code

std::shared_ptr<Resource> LoadAny(const std::string& path);
std::vector<std::shared_ptr<Resource>> LoadFolder(const std::string& folder);

// The same object for the same path. None for a path of another kind or with "..", a backslash or a leading
// "/". A miss isn't logged: screens search folders in turn.
template <class T>
std::shared_ptr<T> Load(const std::string& path) {
  return std::dynamic_pointer_cast<T>(LoadAny(path));
}
template <class T>
std::vector<std::shared_ptr<T>> LoadAll(const std::string& folder) {
  std::vector<std::shared_ptr<T>> found;
  for (const auto& resource : LoadFolder(folder)) {
    if (auto one = std::dynamic_pointer_cast<T>(resource)) found.push_back(std::move(one));
  }
  return found;
}

}
