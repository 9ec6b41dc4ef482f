/*
 * Turns messages into bytes and back, for both directions. Writer and Reader go through a struct's
 * fields in the order that WithFields gives, so that order is part of the format, and both classes
 * must treat each type alike. Reading picks the message type by the first byte, then checks the
 * fields, the end of the data and the size limits before anything is returned. Packed values are
 * only checked and kept as views of the input. Unpack() ignores read errors, so it must only get
 * bytes that passed these checks or came from Pack().
 */
#include "services/rooms/messages.h"

#include <bit>

#include "engine/base/text.h"
#include "services/rooms/player.h"

namespace wire {

namespace {

static_assert(std::endian::native == std::endian::little, "Numbers are sent as they are stored in memory.");

constexpr std::size_t kUsualBytes = 512;  // initial capacity; few messages are longer

// Leaves out bool, because a byte other than 0 or 1 must be refused before it becomes one.
template <class T>
concept Number = std::is_arithmetic_v<T> && !std::same_as<T, bool>;

class Writer {
 public:
  explicit Writer(Bytes& bytes) : bytes_(bytes) { bytes_.reserve(kUsualBytes); }

  // Whatever has neither fields nor an overload of its own is copied as it lies in memory. A type
  // that holds pointers therefore needs its own overload.
  template <class T>
  void Put(const T& value) {
    if constexpr (HasFields<T>) {
      value.WithFields([this](const auto&... field) { (Put(field), ...); });
    } else if constexpr (std::is_enum_v<T>) {
      Put(static_cast<std::uint8_t>(value));
    } else if constexpr (std::same_as<T, bool>) {
      Put(std::uint8_t{value});
    } else {
      Append(&value, sizeof value);
    }
  }
  void Put(const std::monostate&) {}
  void Put(const std::string& text) {
    PutLength(text.size());
    Append(text.data(), text.size());
  }
  // Players are sent as actor numbers, with 0 for none.
  void Put(const PlayerPtr& player) { Put(std::int32_t{player ? player->actorNumber : 0}); }
  // The type byte is the index in the variant, so reordering the alternatives of Value changes the
  // format.
  void Put(const Value& value) {
    Put(static_cast<std::uint8_t>(value.index()));
    std::visit([this](const auto& held) { Put(held); }, value);
  }
  template <class T>
  void Put(const std::vector<T>& list) {
    PutLength(list.size());
    for (const T& item : list) Put(item);
  }
  template <class Key>
  void Put(const OrderedMap<Key, Value>& table) {
    PutLength(table.Size());
    for (const auto& [key, value] : table) Put(key), Put(value);
  }
  // The bytes already begin with their count, so no length is added. This lets the service pass on
  // what it received as it is.
  void Put(const PackedValues& packed) { Append(packed.bytes.data(), packed.bytes.size()); }
  void Put(const PackedEvent& packed) { Append(packed.bytes.data(), packed.bytes.size()); }

 private:
  // Longer texts and lists get the highest length, which every reader refuses.
  void PutLength(std::size_t length) {
    // Without the cap, a length of 70,000 would wrap around to 4,464 and might pass as valid.
    Put(static_cast<std::uint16_t>(std::min<std::size_t>(length, std::numeric_limits<std::uint16_t>::max())));
  }
  void Append(const void* data, std::size_t size) {
    const auto* first = static_cast<const std::byte*>(data);
    bytes_.insert(bytes_.end(), first, first + size);
  }
  Bytes& bytes_;
};

// Each Take() returns false if the data is invalid. The values read until then must not be used.
class Reader {
 public:
  explicit Reader(std::span<const std::byte> bytes) : left_(bytes) {}
  bool AtEnd() const { return left_.empty(); }

  template <class T>
  bool Take(T& value) {
    if constexpr (HasFields<T>) {
      bool read = true;
      // Stops at the first field that fails. For a message without fields the result is true, so
      // LeaveRoom is just its index byte.
      value.WithFields([&](auto&... field) { read = (Take(field) && ...); });
      return read;
    } else if constexpr (std::is_enum_v<T>) {
      std::uint8_t number = 0;
      if (!Take(number)) return false;
      value = static_cast<T>(number);
      // Only numbers that have a name are valid enum values.
      return !EnumName(value).empty();
    } else {
      static_assert(Number<T>);
      if (!Copy(&value, sizeof value)) return false;
      // Refuses infinities and NaN, so they can't spread from one game to the others.
      if constexpr (std::floating_point<T>) return std::isfinite(value);
      return true;
    }
  }
  bool Take(bool& value) {
    std::uint8_t number = 0;
    if (!Take(number) || number > 1) return false;
    value = number == 1;
    return true;
  }
  // Reads each component separately so that each gets the check for infinities and NaN, which a
  // plain copy would skip.
  bool Take(Vec3& v) { return Take(v.x) && Take(v.y) && Take(v.z); }
  bool Take(Quat& q) { return Copy(&q, sizeof q) && IsRotation(q); }
  bool Take(std::string& name) { return TakeText(name, Limits::kNameBytes); }
  bool Take(std::vector<std::string>& names) {
    std::uint16_t count = 0;
    // Checked before resizing, so that a wrong count can't cause a large allocation.
    if (!Take(count) || count > Limits::kKeys) return false;
    names.resize(count);
    return std::all_of(names.begin(), names.end(), [this](std::string& name) { return Take(name); });
  }
  bool Take(Properties& table) {
    // Taken before the count is read, so that the limit includes its two bytes, as SizeOf() does.
    const std::size_t before = left_.size();
    std::uint16_t count = 0;
    if (!Take(count) || count > Limits::kKeys) return false;
    for (; count > 0; --count) {
      std::string key;
      Value value;
      if (!Take(key) || !TakeTableValue(value)) return false;
      table.Set(key, std::move(value));
    }
    return before - left_.size() <= Limits::kTableBytes;
  }
  bool Take(PackedValues& packed) {
    return TakePacked(packed.bytes, [this] { return Skip(); });
  }
  bool Take(PackedEvent& packed) {
    return TakePacked(packed.bytes, [this] {
      std::uint8_t key = 0;
      return Take(key) && Skip();
    });
  }

  // Reads one of several packed values, which have already been checked.
  Value Unpack(const PlayerFinder& player) {
    Value value;
    std::uint8_t type = 0;
    Take(type);
    TakeHeld(value, type, player);
    return value;
  }

 private:
  // Relies on those types being the last alternatives of Value: type 5 is still accepted in a
  // table, type 6 is not.
  static constexpr std::uint8_t kFirstBeyondTables = 6;  // properties can't be vectors, rotations or players

  // Every read of a number ends here, so the length check keeps it within the message. The bytes
  // may not be aligned for their type, hence memcpy.
  bool Copy(void* to, std::size_t size) {
    if (left_.size() < size) return false;
    std::memcpy(to, left_.data(), size);
    left_ = left_.subspan(size);
    return true;
  }
  // The view points into the message. The length is compared with the bytes left before the view
  // is made.
  bool TakeView(std::string_view& text, std::size_t longest) {
    std::uint16_t length = 0;
    if (!Take(length) || length > longest || length > left_.size()) return false;
    text = {reinterpret_cast<const char*>(left_.data()), length};
    left_ = left_.subspan(length);
    return IsUtf8(text);
  }
  bool TakeText(std::string& text, std::size_t longest) {
    std::string_view view;
    if (!TakeView(view, longest)) return false;
    text = view;
    return true;
  }
  bool TakeTableValue(Value& value) {
    std::uint8_t type = 0;
    // The empty finder would throw if called, but the comparison before it has already refused
    // players.
    return Take(type) && type < kFirstBeyondTables && TakeHeld(value, type, {});
  }
  // Finds the alternative for a type number known only at run time. Type 2 fails to match at I = 0
  // and 1, then alternative 2 is created in the value and read in place. A number past the last
  // alternative ends in false.
  template <std::size_t I = 0>
  bool TakeHeld(Value& value, std::uint8_t type, const PlayerFinder& player) {
    if constexpr (I == std::variant_size_v<Value>) {
      return false;
    } else {
      if (type != I) return TakeHeld<I + 1>(value, type, player);
      auto& held = value.emplace<I>();
      using Held = std::remove_reference_t<decltype(held)>;
      if constexpr (std::same_as<Held, std::monostate>) {
        return true;
      } else if constexpr (std::same_as<Held, std::string>) {
        return TakeText(held, Limits::kTextBytes);
      } else if constexpr (std::same_as<Held, PlayerPtr>) {
        std::int32_t number = 0;
        if (!Take(number)) return false;
        // Stores whatever the finder returns; a player who isn't found doesn't make the data
        // invalid.
        held = player(number);
        return true;
      } else {
        return Take(held);
      }
    }
  }
  // Checks a value without storing it. The service does this with every stream.
  bool Skip() {
    std::uint8_t type = 0;
    return Take(type) && SkipHeld(type);
  }
  // Must accept exactly what TakeHeld() accepts, since values checked here are later unpacked
  // without looking at the results.
  template <std::size_t I = 0>
  bool SkipHeld(std::uint8_t type) {
    if constexpr (I == std::variant_size_v<Value>) {
      return false;
    } else {
      if (type != I) return SkipHeld<I + 1>(type);
      using Held = std::variant_alternative_t<I, Value>;
      if constexpr (std::same_as<Held, std::monostate>) {
        return true;
      } else if constexpr (std::same_as<Held, std::string>) {
        std::string_view text;
        return TakeView(text, Limits::kTextBytes);
      } else {
        // There is no finder here, so only the actor number of a player is read.
        std::conditional_t<std::same_as<Held, PlayerPtr>, std::int32_t, Held> held;
        return Take(held);
      }
    }
  }
  template <class Item>
  bool TakePacked(std::span<const std::byte>& packed, const Item& item) {
    const auto all = left_;
    std::uint16_t count = 0;
    if (!Take(count) || count > Limits::kValues) return false;
    for (; count > 0; --count) {
      if (!item()) return false;
    }
    // The view starts at the count, which Unpack() reads first. If 40 bytes were left before and
    // 25 are left now, it covers the first 15.
    packed = all.first(all.size() - left_.size());
    return true;
  }
  std::span<const std::byte> left_;
};

bool IsAllowed(const Stream& stream) {
  return stream.values.bytes.size() <= Limits::kStreamBytes;
}
bool IsAllowed(const Streamed& message) {
  return IsAllowed(message.stream);
}
bool IsAllowed(const MakeObject& object) {
  return object.data.bytes.size() <= Limits::kObjectBytes;
}
bool IsAllowed(const ObjectMade& message) {
  return IsAllowed(message.object);
}
// For messages without a size limit of their own. The overloads above are preferred for the types
// they name; a new message with packed values needs one too if its size is to be limited.
template <class M>
bool IsAllowed(const M&) {
  return true;
}

template <class Messages, std::size_t I>
std::optional<Messages> ReadOne(Reader in) {
  std::variant_alternative_t<I, Messages> content;
  // Left-over bytes make the whole message invalid.
  if (!in.Take(content) || !in.AtEnd() || !IsAllowed(content)) return {};
  return content;
}
// Tries the indexes one after another until one equals the type byte; an unknown type gives
// nothing. The reader is passed by value, so it still stands at the first field when the match is
// found.
template <class Messages, std::size_t I = 0>
std::optional<Messages> ReadAny(std::uint8_t type, Reader in) {
  if constexpr (I == std::variant_size_v<Messages>) {
    return {};
  } else {
    return type == I ? ReadOne<Messages, I>(in) : ReadAny<Messages, I + 1>(type, in);
  }
}

template <class Messages>
std::optional<Messages> Read(std::span<const std::byte> message, std::size_t longest) {
  if (message.empty() || message.size() > longest) return {};
  return ReadAny<Messages>(std::to_integer<std::uint8_t>(message[0]), Reader(message.subspan(1)));
}

// Writes no index byte, unlike WriteAny(), so the result can be placed inside a message.
template <class T>
Bytes BytesOf(const T& value) {
  Bytes bytes;
  Writer(bytes).Put(value);
  return bytes;
}

template <class Messages>
Bytes WriteAny(const Messages& message) {
  Bytes bytes;
  Writer out(bytes);
  out.Put(static_cast<std::uint8_t>(message.index()));
  std::visit([&](const auto& content) { out.Put(content); }, message);
  return bytes;
}

}

std::optional<FromPlayer> ReadFromPlayer(std::span<const std::byte> message) {
  return Read<FromPlayer>(message, Limits::kMessageBytes);
}
std::optional<FromService> ReadFromService(std::span<const std::byte> message) {
  // Needs its own limit because the service adds fields to what it passes on: Called puts a sender
  // and a flag, five bytes, before the call.
  return Read<FromService>(message, Limits::kPassedOnBytes);
}

namespace {

// Has no end case: asking for a type that isn't in the variant doesn't compile.
template <class Messages, class M, std::size_t I = 0>
constexpr std::size_t IndexOf() {
  if constexpr (std::same_as<std::variant_alternative_t<I, Messages>, M>) {
    return I;
  } else {
    return IndexOf<Messages, M, I + 1>();
  }
}
// Both are 10. Streamed contains nothing but a Stream, so with equal numbers the whole message is
// the same, byte for byte.
static_assert(IndexOf<FromPlayer, Stream>() == IndexOf<FromService, Streamed>(),
              "Streams are forwarded unchanged, with the same number.");

// Looks at the first byte only; the rest of the message may still be unreadable.
template <class M>
bool Is(std::span<const std::byte> fromPlayer) {
  return !fromPlayer.empty() && std::to_integer<std::size_t>(fromPlayer[0]) == IndexOf<FromPlayer, M>();
}

}

bool IsHello(std::span<const std::byte> fromPlayer) {
  return Is<Hello>(fromPlayer);
}
bool IsStream(std::span<const std::byte> fromPlayer) {
  return Is<Stream>(fromPlayer);
}

// Needs just the first seven bytes: type, magic and format. These must keep their places in every
// future format, or games with different formats can't recognise each other.
std::optional<std::uint16_t> FormatOf(std::span<const std::byte> hello) {
  Reader in(hello);
  std::uint8_t type = 0;
  std::uint32_t magic = 0;
  std::uint16_t format = 0;
  if (!IsHello(hello) || !in.Take(type) || !in.Take(magic) || magic != kMagic || !in.Take(format)) return {};
  return format;
}

Bytes Write(const FromPlayer& message) {
  return WriteAny(message);
}
Bytes Write(const FromService& message) {
  return WriteAny(message);
}

Bytes Pack(const Values& values) {
  return BytesOf(values);
}
Bytes Pack(const EventData& data) {
  return BytesOf(data);
}

// The finder is called for each packed player, so it may be empty only if there are none.
Values Unpack(PackedValues packed, const PlayerFinder& player) {
  Reader in(packed.bytes);
  std::uint16_t count = 0;
  in.Take(count);
  Values values(count);
  for (Value& value : values) value = in.Unpack(player);
  return values;
}
EventData Unpack(PackedEvent packed, const PlayerFinder& player) {
  Reader in(packed.bytes);
  std::uint16_t count = 0;
  in.Take(count);
  EventData data;
  // Each entry is a key byte followed by a value, as Take(PackedEvent&) has checked.
  for (; count > 0; --count) {
    std::uint8_t key = 0;
    in.Take(key);
    data.Set(key, in.Unpack(player));
  }
  return data;
}

// Serialises the whole table just to measure it, so the result is exact but not free. An empty
// table has two bytes, its count.
std::size_t SizeOf(const Properties& table) {
  return BytesOf(table).size();
}

}
