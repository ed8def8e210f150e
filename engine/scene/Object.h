// Objects: named nodes of a tree, each with a place in the world and components that give it behaviour.
#pragma once
#include <iterator>
#include <vector>

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Scene;

// A parent's children, or a scene's roots, in order. Safe to walk while the visited object leaves the list.
class ObjectList {
 public:
  struct Iterator {
    using value_type = Object*;
    using difference_type = std::ptrdiff_t;
    Object* at;
    Object* after;
    Object* operator*() const { return at; }
    Iterator& operator++();
    bool operator==(const Iterator& o) const { return at == o.at; }
  };
  Iterator begin() const;
  Iterator end() const { return {nullptr, nullptr}; }
  int Count() const { return count_; }
  bool Empty() const { return !first_; }
  Object* First() const { return first_; }
  Object* Last() const { return last_; }
  // Null when there is none at that place.
  Object* At(int index) const;

 private:
  friend class Object;
  void Insert(Object* object, Object* before);
  void Remove(Object* object);
  Object* first_ = nullptr;
  Object* last_ = nullptr;
  int count_ = 0;
};

class Object final : public Entity {
 public:
  // A new active object, last among its parent's children or among the roots of the active scene.
  static Object* Create(std::string_view name, Object* parent = nullptr);
  // One that belongs to no scene, so that neither it nor anything below it is ever active: a pattern for
  // copies. Its maker destroys it.
  static Object* CreatePattern(std::string_view name);
  // A copy of the object and all below it, components included. An inactive source gives an inactive copy.
  static Object* Instantiate(const Object& source, Object* parent = nullptr);
  // Destroys it at the end of the frame, with its components and children.
  void Destroy();
  // Destroys it at once. Safe in any callback: its memory stays until the frame ends.
  void DestroyNow();

  std::string name;
  int layer = 0;

  // --- Tree ---
  Object* Parent() const { return parent_; }
  const ObjectList& Children() const { return children_; }
  Scene* GetScene() const;
  // Null makes it a root of the active scene. keepWorld: it stays where it is on the screen.
  void SetParent(Object* parent, bool keepWorld = true);
  Object* PreviousSibling() const { return previous_; }
  Object* NextSibling() const { return next_; }
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // past the end means last
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling();
  bool IsChildOf(const Object* ancestor) const;  // an object is its own child here
  // By name or path ("panel/close") among the descendants: direct children first at each level of the path.
  Object* Find(std::string_view path) const;
  // By name anywhere below, nearest first.
  Object* FindDeep(std::string_view name) const;

  // --- Active ---
  bool ActiveSelf() const { return activeSelf_; }
  bool Active() const { return active_; }  // itself and all its parents
  void SetActive(bool active);

  // --- Components ---
  template <class T, class... Args>
  T* Add(Args&&... args) {
    T* component = new T(std::forward<Args>(args)...);
    Attach(component, kComponentType<T>);
    return component;
  }
  Component* FirstComponent() const { return components_; }
  // The first component that is a T (a class or an interface), or null.
  template <class T>
  T* Get() const {
    if constexpr (std::is_base_of_v<Component, T>) {
      if (T* found = GetExact<T>()) return found;
    }
    for (Component* c = components_; c; c = c->next_) {
      if (T* found = dynamic_cast<T*>(c)) return found;
    }
    return nullptr;
  }
  // Only a component of exactly that class: faster where most objects have none.
  template <class T>
  T* GetExact() const {
    for (Component* c = components_; c; c = c->next_) {
      if (c->type_ == &kComponentType<T>) return static_cast<T*>(c);
    }
    return nullptr;
  }
  template <class T>
  T* GetOrAdd() {
    T* found = Get<T>();
    return found ? found : Add<T>();
  }
  // On itself, else nearest above.
  template <class T>
  T* GetInParent() const {
    for (const Object* o = this; o; o = o->parent_) {
      if (T* found = o->Get<T>()) return found;
    }
    return nullptr;
  }
  // On itself, else first below in the order of the tree; inactive objects are passed over unless asked for.
  template <class T>
  T* GetInChildren(bool inactiveToo = false) const {
    T* found = nullptr;
    ForEach<T>([&](T* c) { return found = c, false; }, inactiveToo);
    return found;
  }
  template <class T>
  std::vector<T*> GetAllInChildren(bool inactiveToo = false) const {
    std::vector<T*> all;
    ForEach<T>([&](T* c) { return all.push_back(c), true; }, inactiveToo);
    return all;
  }
  // Calls `visit(T*)` for each, parents first, until it returns false.
  template <class T, class Visit>
  bool ForEach(const Visit& visit, bool inactiveToo = false) const {
    if (!active_ && !inactiveToo) return true;
    for (Component* c = components_; c; c = c->next_) {
      if (T* found = dynamic_cast<T*>(c); found && !visit(found)) return false;
    }
    for (Object* child : children_) {
      if (!child->template ForEach<T>(visit, inactiveToo)) return false;
    }
    return true;
  }
  // Destroys one component, at once.
  void Remove(Component* component);

  // --- Place: local is relative to the parent ---
  const Vec3& LocalPosition() const { return position_; }
  const Quat& LocalRotation() const { return rotation_; }
  const Vec3& LocalScale() const { return scale_; }
  void SetLocalPosition(const Vec3& position) { position_ = position, Moved(); }
  void SetLocalRotation(const Quat& rotation) { rotation_ = rotation, Moved(); }
  void SetLocalScale(const Vec3& scale) { scale_ = scale, Moved(); }
  void SetLocalScale(float scale) { SetLocalScale(Vec3(scale)); }

  const Mat4& WorldMatrix() const { return dirty_ ? UpdateWorld() : world_; }
  Vec3 Position() const { return Vec3(WorldMatrix()[3]); }
  Quat Rotation() const;
  void SetPosition(const Vec3& position);
  void SetRotation(const Quat& rotation);
  Vec3 Forward() const { return Rotation() * Vec3(0, 0, 1); }
  Vec3 ToWorld(const Vec3& local) const { return Vec3(WorldMatrix() * Vec4(local, 1)); }
  Vec3 ToLocal(const Vec3& world) const { return Vec3(glm::inverse(WorldMatrix()) * Vec4(world, 1)); }

 private:
  friend class ObjectList;
  friend class Scene;
  friend class World;

  Object() = default;
  ~Object() override;
  void Attach(Component* component, const ComponentType& type);
  void Link(Object* parent, Scene* scene, Object* before);
  void Unlink();
  static Object* CopyTree(const Object& source, Object* parent, Copies& copies);
  void TellCopied(const Copies& copies);
  void TellParentChanged();
  void UpdateActive(std::vector<Component*>& changed);
  void ApplyActive();
  void Kill();
  void Moved() {
    if (!dirty_) MarkMoved();
  }
  void MarkMoved();
  const Mat4& UpdateWorld() const;

  Object* parent_ = nullptr;
  Object* previous_ = nullptr;
  Object* next_ = nullptr;
  Scene* scene_ = nullptr;  // of a root; null below
  ObjectList children_;
  Component* components_ = nullptr;

  Vec3 position_{0};
  Vec3 scale_{1};
  Quat rotation_{1, 0, 0, 0};
  mutable bool dirty_ = true;
  bool activeSelf_ = true, active_ = false;
  bool tellsMoves_ = false, toldMove_ = false;
  mutable Mat4 world_;
};

inline ObjectList::Iterator& ObjectList::Iterator::operator++() {
  at = after;
  after = at ? at->next_ : nullptr;
  return *this;
}
inline ObjectList::Iterator ObjectList::begin() const { return {first_, first_ ? first_->next_ : nullptr}; }

}  // namespace engine
