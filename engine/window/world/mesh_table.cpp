/*
 * Keeps a copy of each mesh's corners in memory, and sends only the changed parts to the graphics
 * card. In a frame, BeginFrame() comes first, then PlaceOf() for each mesh, and Use() last,
 * because it copies what PlaceOf() has written. Corners and planes have the same order, so a
 * group's number leads to both.
 */
#include "engine/window/world/mesh_table.h"

#include <cstring>

namespace {

// Corners. This is more than a match needs, because copying all of them again takes as long as several
// frames.
constexpr std::size_t kFirstRoom = 400'000;

std::uint32_t Packed(Color32 color) {
  std::uint32_t packed = 0;
  std::memcpy(&packed, &color, sizeof packed);
  return packed;
}

}

MeshTable::Place MeshTable::PlaceOf(const Mesh& mesh) {
  Entry& entry = entries_[&mesh];
  // A new entry has version 0, so a mesh is only stored if its own version differs from that.
  if (entry.version == mesh.Version()) return entry.place;
  const bool grows = entry.version != 0;  // it has grown before, and may do so again
  entry.version = mesh.Version();
  const std::vector<MeshQuad> quads = QuadsOf(mesh);
  const int groups = (static_cast<int>(quads.size()) + kQuadsOfGroup - 1) / kQuadsOfGroup;
  if (groups > entry.room) {
    // A mesh of 10 groups first gets room for exactly 10. If it grows to 12, it moves to the
    // table's end with room for 18, and its old corners lie unused until BeginFrame() discards
    // everything.
    entry.room = grows ? groups * 3 / 2 : groups;
    entry.place.first = static_cast<int>(corners_.size()) / kCornersOfGroup;
    corners_.resize(corners_.size() + static_cast<std::size_t>(entry.room * kCornersOfGroup));
    planes_.resize(corners_.size() / 2);
  }
  entry.place.count = groups;
  Write(mesh, quads, entry.place);
  return entry.place;
}

void MeshTable::Write(const Mesh& mesh, const std::vector<MeshQuad>& quads, Place place) {
  const auto first = static_cast<std::size_t>(place.first * kCornersOfGroup);
  const auto end = first + static_cast<std::size_t>(place.count * kCornersOfGroup);
  std::size_t at = first;
  for (const MeshQuad& quad : quads) {
    for (const std::uint32_t vertex : quad) {
      const std::uint32_t bone = mesh.VertexBones().empty() ? 0 : mesh.VertexBones()[vertex];
      corners_[at++] = {mesh.Vertices()[vertex], Packed(mesh.Colors()[vertex]), mesh.Normals()[vertex], bone};
    }
  }
  while (at < end) corners_[at++] = {};
  // The planes of empty corners have no normal and a height of 0, so they count as facing away
  // from everywhere and never keep a group visible.
  FindPlanes({first, end});
  // A range that begins where the last one ended extends it, which saves a separate copy.
  if (changed_.empty() || changed_.back().end != first) changed_.push_back({first, end});
  changed_.back().end = end;
}

void MeshTable::FindPlanes(Range range) {
  for (std::size_t corner = range.first; corner < range.end; corner += 4) {
    for (std::size_t triangle = 0; triangle < 2; ++triangle) {
      const Vec3 point = corners_[corner].point;
      const Vec3 normal = glm::cross(corners_[corner + triangle + 1].point - point,
                                     corners_[corner + triangle + 2].point - point);
      // The normal keeps its length, because IsAbove() only compares two values that are scaled
      // alike.
      planes_[corner / 2 + triangle] = {normal, glm::dot(normal, point)};
    }
  }
}

bool MeshTable::FacesAway(int group, Vec3 from) const {
  const auto first = planes_.begin() + group * kTrianglesOfGroup;
  return std::all_of(first, first + kTrianglesOfGroup,
                     [&](const Plane& plane) { return plane.IsAbove(from); });
}

void MeshTable::BeginFrame() {
  // One frame after discarding, the table holds just what that frame added. If that was 300,000
  // corners, everything is discarded again at 600,000. Places returned earlier are then no longer
  // valid.
  if (std::exchange(afresh_, false)) wanted_ = corners_.size();
  if (corners_.size() < std::max(2 * wanted_, kFirstRoom)) return;
  corners_.clear();
  planes_.clear();
  entries_.clear();
  changed_.clear();
  afresh_ = true;
}

void MeshTable::Use(int unit) {
  if (corners_.size() > room_) {
    // Reserve more than BeginFrame() allows before it discards everything. Otherwise, each new mesh would
    // cause all others to be copied again.
    room_ = std::max(corners_.size() * 3 / 2, kFirstRoom * 5 / 4);
    corners_.reserve(room_);
    table_.buffer.MakeRoom<Corner>(room_);
    // Replaces all smaller ranges, because the new memory needs every corner.
    changed_.assign(1, {0, corners_.size()});
  }
  for (const Range& range : changed_)
    table_.buffer.Change(range.first, std::span(corners_).subspan(range.first, range.end - range.first));
  changed_.clear();
  table_.Use(unit);
}
