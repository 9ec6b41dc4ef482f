// Loads resources by short names, each only once.
#pragma once

#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "engine/base/text.h"
#include "engine/storage/resources.h"

// Maps short names to paths. The first request for a name loads its object, and later requests
// share it. Names must be added before they are requested and stay unique until Clear.
template <class T>
class ResourceLoader {
 public:
  std::shared_ptr<T> GetObjectByName(const std::string& name) {
    const std::string* path = _stringResourcesPath.Find(name);
    if (!path) {
      Log::Warning(Format("ResourceLoader does not have string key {0}", name));
      return nullptr;
    }
    // A stored null also counts as found, so a path that failed to load isn't tried again until
    // Clear.
    if (const auto* loaded = _loadedObjects.Find(name)) return *loaded;
    return _loadedObjects.Set(name, Resources::Load<T>(*path));
  }
  std::shared_ptr<T> operator[](const std::string& name) { return GetObjectByName(name); }

  // Throws if the name already exists.
  void Add(const std::string& name, const std::string& path) {
    if (_stringResourcesPath.Contains(name))
      throw std::invalid_argument("There is already a resource with the name " + name);
    _stringResourcesPath.Set(name, path);
  }
  void Add(const OrderedMap<std::string, std::string>& paths) {
    // Throws at the first duplicate; the pairs before it stay added.
    for (const auto& [name, path] : paths) Add(name, path);
  }
  void Clear() {
    // Both maps are cleared together: a name added again with another path would otherwise still
    // return the old object.
    _stringResourcesPath.Clear();
    _loadedObjects.Clear();
  }

 private:
  OrderedMap<std::string, std::string> _stringResourcesPath;
  OrderedMap<std::string, std::shared_ptr<T>> _loadedObjects;  // includes failed ones, as null
};
