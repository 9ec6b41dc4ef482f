/*
 * Finds resources by path: first among those added by code, then through the sources in the order
 * in which these were added. What a source returns is kept in that source's own cache, so later
 * loads give the same object. Paths for loading and listing pass StaysInside before they reach a
 * source or the disk. Has() and PathsIn() combine the announced paths with the files in the
 * content folder and load nothing.
 */
#include "engine/storage/resources.h"

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/storage/files.h"
#include "engine/storage/picture.h"

void Resource::SetPath(std::string path) {
  path_ = std::move(path);
  // Without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole path becomes the
  // name. "GUI/coin" gives "coin".
  name_ = path_.substr(path_.rfind('/') + 1);
}

namespace Resources {

namespace {

// Each kind has its own cache, so one path can hold a Sprite and a Texture at the same time.
struct Kind {
  std::type_index type;
  Source source;
  std::unordered_map<std::string, std::shared_ptr<Resource>> loaded;
};

std::vector<Kind> kinds;
std::unordered_map<std::string, std::shared_ptr<Resource>> added;
std::set<std::string> announced;

// Refuses paths that could lead out of the content folder, because parts of some paths come from other
// players.
bool StaysInside(const std::string& path) {
  if (path.empty()) return false;
  // A leading slash would make the path absolute, and joining it to the content folder would then
  // drop that folder. A null character would cut off the extension when the path reaches the
  // system. The test for ".." is broad: it also refuses a name like "a..b".
  if (path.front() != '/' && path.find("..") == path.npos && path.find('\\') == path.npos &&
      path.find('\0') == path.npos) {
    return true;
  }
  Log::Warning("Not a resource path: " + path);
  return false;
}

// The source may load other resources, but it mustn't add a kind: that could move the vector that
// this reference points into.
std::shared_ptr<Resource> LoadFrom(Kind& kind, const std::string& path) {
  if (const auto found = kind.loaded.find(path); found != kind.loaded.end()) return found->second;
  auto resource = kind.source(path);
  // Only successes are cached. After null, the source is asked again at the next load.
  if (resource) {
    resource->SetPath(path);
    kind.loaded[path] = resource;
  }
  return resource;
}

std::optional<std::string> ReadContent(const std::string& path, const char* extension) {
  return Files::Read(Files::ContentFolder() / (path + extension));
}

std::shared_ptr<TextResource> LoadText(const std::string& path) {
  // If both files exist, the .json file wins.
  for (const char* extension : {".json", ".txt"}) {
    if (auto text = ReadContent(path, extension)) return std::make_shared<TextResource>(std::move(*text));
  }
  return nullptr;
}

std::shared_ptr<Texture> LoadTexture(const std::string& path) {
  const Files::Path file = Files::ContentFolder() / (path + ".png");
  std::error_code none;
  return std::filesystem::is_regular_file(file, none) ? Texture::FromFile(file) : nullptr;
}

std::string FolderOf(const std::string& path) {
  const auto slash = path.rfind('/');
  // "a/b/c" gives "a/b". A path without a slash is in the folder "".
  return slash == path.npos ? "" : path.substr(0, slash);
}

}

void AddSource(std::type_index type, Source source) {
  kinds.push_back({type, std::move(source), {}});
}

void Add(const std::string& path, std::shared_ptr<Resource> resource) {
  resource->SetPath(path);
  added[path] = std::move(resource);
  Announce(path);
}

void Announce(const std::string& path) {
  announced.insert(path);
}

void AddFileKinds() {
  // The order matters to LoadAny: for the path of a picture it reaches Sprite before Texture, so
  // it returns a Sprite.
  AddKind<TextResource>(LoadText);
  const Json pictures = DrawnPictures();  // only the paths matter here; the window uses the rest
  std::set<std::string> drawn;
  for (const auto& [path, look] : pictures.items()) drawn.insert(path), Announce(path);
  AddKind<Sprite>([drawn](const std::string& path) -> std::shared_ptr<Sprite> {
    // Texture has to be a known kind before the first Sprite is loaded. For an unknown type,
    // LoadKind turns to LoadAny, which would call this source again with the same path, without
    // end.
    const auto texture = Load<Texture>(path);
    // A path that is only drawn by the window gives a Sprite with a null texture.
    return texture || drawn.contains(path) ? std::make_shared<Sprite>(texture) : nullptr;
  });
  AddKind<Texture>(LoadTexture);
}

bool Has(const std::string& path) {
  if (!StaysInside(path)) return false;
  return announced.contains(path) ||
         std::ranges::any_of(std::array{".json", ".wav", ".png", ".txt"}, [&](const char* extension) {
           return Files::Exists(Files::ContentFolder() / (path + extension));
         });
}

std::shared_ptr<Resource> LoadAny(const std::string& path) {
  if (!StaysInside(path)) return nullptr;
  // Resources made by code hide files at the same path.
  if (const auto found = added.find(path); found != added.end()) return found->second;
  for (std::size_t i = 0; i < kinds.size(); ++i) {  // a source may load other resources
    if (auto resource = LoadFrom(kinds[i], path)) return resource;
  }
  return nullptr;
}

std::shared_ptr<Resource> LoadKind(std::type_index type, const std::string& path) {
  const auto isIt = [&](const Kind& kind) { return kind.type == type; };
  // A type without a source, such as a base class, goes through all kinds, and the cast in Load()
  // then rejects what doesn't fit. An added resource is returned whatever its type, so that cast
  // matters here too.
  if (added.contains(path) || std::none_of(kinds.begin(), kinds.end(), isIt)) return LoadAny(path);
  if (!StaysInside(path)) return nullptr;
  for (std::size_t i = 0; i < kinds.size(); ++i) {  // a source may load other resources
    // Several sources may share a type. They are tried in turn until one has the resource.
    if (!isIt(kinds[i])) continue;
    if (auto resource = LoadFrom(kinds[i], path)) return resource;
  }
  return nullptr;
}

// The callback mustn't add or load resources, because that could change the maps during these
// loops.
void EachHeld(const std::function<void(const std::shared_ptr<Resource>&)>& use) {
  for (const auto& [path, resource] : added) use(resource);
  for (const Kind& kind : kinds) {
    for (const auto& [path, resource] : kind.loaded) use(resource);
  }
}

std::vector<std::string> PathsIn(const std::string& folder) {
  // FolderOf gives no trailing slash, so "GUI/" has to become "GUI" to match. An empty folder is
  // refused below and gives an empty list.
  const std::string inside = folder.ends_with('/') ? folder.substr(0, folder.size() - 1) : folder;
  if (!StaysInside(inside)) return {};
  // The set sorts the paths and merges duplicates: "a.json" and "a.png" give one "a".
  std::set<std::string> paths;
  for (const std::string& path : announced) {
    if (FolderOf(path) == inside) paths.insert(path);
  }
  std::error_code none;
  // With the error code, a missing folder gives an empty iteration instead of an exception.
  for (const auto& file : std::filesystem::directory_iterator(Files::ContentFolder() / inside, none)) {
    if (file.is_regular_file(none)) paths.insert(inside + "/" + file.path().stem().string());
  }
  return {paths.begin(), paths.end()};
}

}
