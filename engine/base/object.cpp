/*
 * Gives each object a slot in the table when it is constructed and frees the slot when its
 * references end, at destruction or earlier. Freed slots are reused.
 */
#include "engine/base/object.h"

#include "engine/base/names.h"

Object::Object() {
  ObjectTable::Enter(*this);
}

Object::~Object() {
  EndReferences();
}

std::string Object::TypeName() const {
  return names::WithoutNamespaces(names::Readable(typeid(*this)));
}

std::string Object::Description() const {
  return TypeName();
}

void Object::EndReferences() {
  ObjectTable::Leave(*this);
}

void ObjectTable::Enter(Object& object) {
  if (free_.empty()) {
    free_.push_back(static_cast<std::uint32_t>(slots_.size()));
    slots_.push_back({nullptr, 1});
  }
  object.slot_ = free_.back();
  free_.pop_back();
  slots_[object.slot_].object = &object;
  object.generation_ = slots_[object.slot_].generation;
}

void ObjectTable::Leave(Object& object) {
  Slot& slot = slots_[object.slot_];
  if (slot.generation != object.generation_) return;  // already removed
  slot.object = nullptr;
  // Makes older Refs miss: one that holds slot 5, generation 1 finds nothing once the slot is at
  // 2, even after another object moves in.
  ++slot.generation;
  free_.push_back(object.slot_);
}
