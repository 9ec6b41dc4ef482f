// The base class of everything that a Ref can refer to: scene objects, components, and services that handle
// events.
#pragma once

class Object {
 public:
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object();

  std::string TypeName() const;             // of the actual class, without namespaces
  bool Ending() const { return ending_; }   // Destroy was called; it still works until the end of the frame
  virtual std::string Description() const;  // class and name, for log lines

 protected:
  Object();

  void MarkEnding(bool ending = true) { ending_ = ending; }
  void EndReferences();  // from now on, all Refs to this object are empty

 private:
  template <class T>
  friend class Ref;
  friend class ObjectTable;
  std::uint32_t slot_ = 0, generation_ = 0;
  bool ending_ = false;
};

// The table of existing objects. A Ref consists of the object's slot in this table and the slot's generation,
// which changes when the object is destroyed. Main thread only.
class ObjectTable {
 public:
  static Object* Find(std::uint32_t slot, std::uint32_t generation) {
    return slot < slots_.size() && slots_[slot].generation == generation ? slots_[slot].object : nullptr;
  }

 private:
  friend class Object;
  struct Slot {
    Object* object;
    std::uint32_t generation;
  };
  static void Enter(Object& object);
  static void Leave(Object& object);
  inline static std::vector<Slot> slots_{1};  // slot 0 is always empty: default Refs point to it
  inline static std::vector<std::uint32_t> free_;
};
