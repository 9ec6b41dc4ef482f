// The root of everything that other objects may refer to: scene objects, components, and services that own
// handlers.
#pragma once

class Object {
 public:
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  virtual ~Object();

  std::string TypeName() const;             // of the real class, without namespaces
  bool Ending() const { return ending_; }   // destroyed, but working on until the frame ends
  virtual std::string Description() const;  // class and name, for log lines

 protected:
  Object();

  void MarkEnding(bool ending = true) { ending_ = ending; }
  void EndReferences();  // from here on every Ref to this object reads as empty

 private:
  template <class T>
  friend class Ref;
  friend class ObjectTable;
  std::uint32_t slot_ = 0, generation_ = 0;
  bool ending_ = false;
};

// Where the living objects are listed: a Ref is a place in this table and the generation that was there.
// Main thread only.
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
  inline static std::vector<Slot> slots_{1};  // the first one stays empty: it is what a default Ref names
  inline static std::vector<std::uint32_t> free_;
};
