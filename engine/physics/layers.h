// The layers of scene objects: their names, and which of them block each other. content/layers.json defines
// them.
#pragma once

// A set of layers, one bit each.
using LayerMask = std::uint32_t;
constexpr LayerMask LayerBit(int layer) {
  return 1u << (static_cast<unsigned>(layer) % 32);
}

// The layers that casts hit by default: all except the movers (2) and the invisible blocks (11 and 12).
inline constexpr LayerMask kCastLayers = ~(LayerBit(2) | LayerBit(11) | LayerBit(12));

namespace Physics {

bool Meet(int layer, int other);
LayerMask MetBy(LayerMask layers);  // all layers that block any of these
int Layer(std::string_view name);   // -1 if there is none with this name
std::string_view LayerName(int layer);

}
