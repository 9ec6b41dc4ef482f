/*
 * Answers which layers block each other and translates between their names and numbers. The first
 * query reads content/layers.json into two tables indexed by layer number, one of names and one of
 * masks, and later queries reuse them. A change to the file therefore has no effect until the next
 * start.
 */
#include "engine/physics/layers.h"

#include "engine/base/json.h"
#include "engine/storage/files.h"

namespace {

constexpr int kCount = 32;

struct LayerRecord {
  int number = -1;
  std::string name;
  // Layers that block this one; it is enough if one of the two lists the other.
  std::vector<std::string> meets;
  FIELDS(LayerRecord, number, name, meets)
};

struct Layers {
  std::array<std::string, kCount> names;
  std::array<LayerMask, kCount> meets{};

  Layers() {
    const auto text = Files::Read(Files::ContentFolder() / "layers.json");
    const auto records = ReadJson<std::vector<LayerRecord>>(text.value_or(""), "content/layers.json");
    // Without readable records, all names stay empty and all masks 0, so no layers meet.
    if (!records) return;
    for (const LayerRecord& record : *records) {
      if (record.number >= 0 && record.number < kCount) names[record.number] = record.name;
    }
    // Needs a second pass, since a record may list a layer whose own record comes later.
    for (const LayerRecord& record : *records) Link(record);
  }

  int Number(std::string_view name) const {
    // Unused numbers have empty names, so a search for an empty name would find one of them.
    const auto found = name.empty() ? names.end() : std::find(names.begin(), names.end(), name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
  }

 private:
  void Link(const LayerRecord& record) {
    for (const std::string& name : record.meets) {
      const int one = Number(record.name), other = Number(name);
      if (one < 0 || other < 0) {
        Log::Error("content/layers.json: one of these layers is unknown: " + record.name + ", " + name);
        continue;
      }
      // Sets both directions: if layer 3 lists layer 5, meets[3] gets bit 5 and meets[5] gets bit
      // 3.
      meets[one] |= LayerBit(other);
      meets[other] |= LayerBit(one);
    }
  }
};

const Layers& All() {
  static const Layers layers;
  return layers;
}

}

bool Physics::Meet(int layer, int other) {
  return layer >= 0 && layer < kCount && (All().meets[layer] & LayerBit(other));
}
LayerMask Physics::MetBy(LayerMask layers) {
  LayerMask met = 0;
  for (int layer = 0; layer < kCount; ++layer) {
    if (layers & LayerBit(layer)) met |= All().meets[layer];
  }
  return met;
}

int Physics::Layer(std::string_view name) {
  return All().Number(name);
}

std::string_view Physics::LayerName(int layer) {
  return layer >= 0 && layer < kCount ? std::string_view(All().names[layer]) : std::string_view();
}
