/*
 * Keeps the tree of objects and passes active state, movement and destruction down it. Link and
 * Unlink change the tree; ApplyActive then brings the flags in line and calls the components.
 * World matrices are lazy: a change marks the subtree, and the next read recomputes through the
 * parents. Destroyed objects are marked gone and handed to the World's lists, so their memory
 * outlasts the callbacks that are running.
 */
#include "engine/scene/Object.h"

#include <glm/gtx/matrix_decompose.hpp>

#include "engine/core/Run.h"
#include "engine/scene/World.h"

namespace engine {

Object* ObjectList::At(int index) const {
  if (index < 0 || index >= count_) return nullptr;
  Object* at = first_;
  while (index-- > 0) at = at->next_;
  return at;
}

void ObjectList::Insert(Object* object, Object* before) {
  // A null `before` means the end. Where a neighbour is missing, the list's own first or last
  // pointer is set instead.
  object->next_ = before;
  object->previous_ = before ? before->previous_ : last_;
  (object->previous_ ? object->previous_->next_ : first_) = object;
  (before ? before->previous_ : last_) = object;
  ++count_;
}

void ObjectList::Remove(Object* object) {
  (object->previous_ ? object->previous_->next_ : first_) = object->next_;
  (object->next_ ? object->next_->previous_ : last_) = object->previous_;
  --count_;
}

// --- Life ---

Object* Object::Create(std::string_view name, Object* parent) {
  World& world = Run::Get<World>();
  Object* object = new Object();
  object->name = name;
  object->Link(parent, &world.ActiveScene(), nullptr);
  // Set directly, as there are no components to tell yet.
  object->active_ = !parent || parent->active_;
  if (parent) object->layer = parent->layer;
  ++world.objectCount_;
  return object;
}

Object* Object::CreatePattern(std::string_view name) {
  // Never linked, so it has no scene, and UpdateActive finds it inactive whatever activeSelf_
  // says.
  Object* object = new Object();
  object->name = name;
  ++Run::Get<engine::World>().objectCount_;
  return object;
}

Object::~Object() {
  // The next link is read before the delete; the child iterator likewise holds its successor
  // already.
  for (Component* c = components_; c;) delete std::exchange(c, c->next_);
  for (Object* child : children_) delete child;
}

void Object::Destroy() { Run::Get<World>().doomed_.push_back(this); }

void Object::DestroyNow() {
  if (Gone()) return;
  // Before Unlink, so that the callbacks still find the object in its tree.
  Kill();
  Unlink();
  Run::Get<World>().dead_.push_back(this);
}

// Ends the whole subtree, children after their parents, and leaves its inner links as they are: whoever is
// walking it right now can finish.
void Object::Kill() {
  World& world = Run::Get<World>();
  --world.objectCount_;
  // All running components are disabled before the first OnDestroy.
  for (Component* c = components_; c; c = c->next_) {
    if (c->running_) world.Disable(*c);
  }
  // From here on, a component added by an OnDestroy is not woken.
  active_ = false;
  for (Component* c = components_; c; c = c->next_) {
    if (std::exchange(c->awake_, false)) c->OnDestroy();
    c->life_.request_stop();
    c->MarkGone();
  }
  for (Object* child : children_) {
    // A child that is gone was already counted off and has had its callbacks.
    if (!child->Gone()) child->Kill();
  }
  // Last, so that Refs to this object still work in every OnDestroy of the subtree.
  MarkGone();
}

void Object::Remove(Component* component) {
  World& world = Run::Get<World>();
  if (component->running_) world.Disable(*component);
  if (std::exchange(component->awake_, false)) component->OnDestroy();
  component->life_.request_stop();
  component->MarkGone();
  // Takes it out of the list but keeps its own next_, so a walk standing on it can go on.
  for (Component** link = &components_; *link; link = &(*link)->next_) {
    if (*link == component) {
      *link = component->next_;
      break;
    }
  }
  world.deadComponents_.push_back(component);
}

void Object::Attach(Component* component, const ComponentType& type) {
  component->object = this;
  component->type_ = &type;
  Component** last = &components_;
  while (*last) last = &(*last)->next_;
  *last = component;
  // Queues the object for OnMoved even if it never moves again. Moved would not do, as it skips an
  // object that is already dirty.
  if (type.hooks & ComponentType::kMoved) {
    tellsMoves_ = true;
    dirty_ = false;
    MarkMoved();
  }
  if (active_) {
    // Set before the call: if Awake switches the object off and on, ApplyActive must not wake it
    // again.
    component->awake_ = true;
    component->Awake();
    // Awake may have disabled the component, deactivated the object, or started the component
    // through SetEnabled.
    if (component->enabled_ && active_ && !component->running_) Run::Get<World>().Enable(*component);
  }
}

// Inactive, as it has neither parent nor scene yet: every callback finds the whole copy.
Object* Object::CopyTree(const Object& source, Object* parent, Copies& copies) {
  Object* object = new Object();
  ++Run::Get<engine::World>().objectCount_;
  object->name = source.name;
  object->layer = source.layer;
  object->position_ = source.position_;
  object->rotation_ = source.rotation_;
  object->scale_ = source.scale_;
  object->activeSelf_ = source.activeSelf_;
  object->Link(parent, nullptr, nullptr);
  copies.Add(&source, object);
  for (Component* c = source.components_; c; c = c->next_) {
    if (!c->type_->copy) throw std::logic_error(std::string(c->type_->name) + " can't be copied");
    Component* component = c->type_->copy(*c);
    // The copy is still inactive, so this wakes nothing; ApplyActive does that in Instantiate.
    object->Attach(component, *c->type_);
    copies.Add(c, component);
  }
  for (Object* child : source.children_) CopyTree(*child, object, copies);
  return object;
}

void Object::TellCopied(const Copies& copies) {
  for (Component* c = components_; c; c = c->next_) c->OnCopied(copies);
  for (Object* child : children_) child->TellCopied(copies);
}

Object* Object::Instantiate(const Object& source, Object* parent) {
  World& world = Run::Get<World>();
  Copies copies;
  // Linked only once complete: with a parent inside the source, the copying would otherwise meet
  // its own result.
  Object* copy = CopyTree(source, nullptr, copies);
  copy->Link(parent, &world.ActiveScene(), nullptr);
  // References are corrected here, before ApplyActive can run an Awake that uses them.
  copy->TellCopied(copies);
  copy->TellParentChanged();
  copy->ApplyActive();
  return copy;
}

// --- Tree ---

Scene* Object::GetScene() const {
  const Object* root = this;
  while (root->parent_) root = root->parent_;
  return root->scene_;
}

void Object::Link(Object* parent, Scene* scene, Object* before) {
  if (parent && parent->Gone()) throw std::logic_error(parent->name + " is destroyed and takes no children");
  parent_ = parent;
  // Only a root holds its scene, so moving a subtree never has to update the objects below;
  // GetScene climbs to the root.
  scene_ = parent ? nullptr : scene;
  if (parent)
    parent->children_.Insert(this, before);
  else if (scene)
    scene->roots_.Insert(this, before);
}

void Object::Unlink() {
  if (parent_)
    parent_->children_.Remove(this);
  else if (scene_)
    scene_->roots_.Remove(this);
  parent_ = previous_ = next_ = nullptr;
  scene_ = nullptr;
}

void Object::SetParent(Object* parent, bool keepWorld) {
  if (parent == parent_) return;
  if (parent && parent->IsChildOf(this)) throw std::logic_error(name + " can't be put below itself");
  // Taken before Unlink, as it depends on the old parent.
  const Mat4 world = WorldMatrix();
  Unlink();
  Link(parent, &Run::Get<engine::World>().ActiveScene(), nullptr);
  if (keepWorld) {
    // With plain offsets, an object at x 5 put under a parent at x 3 gets local x 2. Skew and
    // perspective are dropped, as an object can't store them.
    const Mat4 local = parent ? glm::inverse(parent->WorldMatrix()) * world : world;
    Vec3 skew;
    Vec4 perspective;
    glm::decompose(local, scale_, rotation_, position_, skew, perspective);
  }
  dirty_ = false;
  // Needed even when the local values are unchanged, since the cached matrix came from the old
  // parent. The callbacks below then read the new place.
  MarkMoved();
  TellParentChanged();
  ApplyActive();
}

void Object::TellParentChanged() {
  for (Component* c = components_; c; c = c->next_) {
    if (c->type_->hooks & ComponentType::kParent) c->OnParentChanged();
  }
}

int Object::SiblingIndex() const {
  int index = 0;
  for (const Object* o = previous_; o; o = o->previous_) ++index;
  return index;
}

void Object::SetSiblingIndex(int index) {
  ObjectList& siblings = parent_ ? parent_->children_ : scene_->roots_;
  // Removed first, so the index counts the other siblings: A moved to 1 in A B C gives B A C. At
  // returns null past the end, which Insert takes as last.
  siblings.Remove(this);
  siblings.Insert(this, siblings.At(std::max(index, 0)));
}

void Object::SetAsLastSibling() {
  ObjectList& siblings = parent_ ? parent_->children_ : scene_->roots_;
  siblings.Remove(this);
  siblings.Insert(this, nullptr);
}

bool Object::IsChildOf(const Object* ancestor) const {
  for (const Object* o = this; o; o = o->parent_) {
    if (o == ancestor) return true;
  }
  return false;
}

Object* Object::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view head = path.substr(0, slash);
  for (Object* child : children_) {
    if (child->name != head) continue;
    if (slash == path.npos) return child;
    // When this child lacks the rest of the path, the next one of the same name is tried.
    if (Object* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

Object* Object::FindDeep(std::string_view wanted) const {
  for (Object* child : children_) {
    if (child->name == wanted) return child;
  }
  for (Object* child : children_) {
    if (Object* found = child->FindDeep(wanted)) return found;
  }
  return nullptr;
}

// --- Active ---

void Object::SetActive(bool active) {
  // Below an inactive parent only this flag changes, and no callback runs.
  if (active == activeSelf_) return;
  activeSelf_ = active;
  ApplyActive();
}

// First the flags of the whole subtree, then the callbacks: each of them sees the tree as it will be, and may
// change it again.
void Object::ApplyActive() {
  std::vector<Component*> changed;
  UpdateActive(changed);
  World& world = Run::Get<engine::World>();
  for (Component* c : changed) {
    // An earlier callback may have destroyed it; its header can still be read.
    if (c->Gone()) continue;
    // Reads the flag as it is now, since a callback may have changed it after the list was made.
    if (!c->object->active_) {
      if (c->running_) world.Disable(*c);
      continue;
    }
    // Awake runs for disabled components too; only Enable depends on enabled_.
    if (!std::exchange(c->awake_, true)) c->Awake();
    if (c->enabled_ && !c->running_ && c->object->active_) world.Enable(*c);
  }
}

void Object::UpdateActive(std::vector<Component*>& changed) {
  const bool active = activeSelf_ && (parent_ ? parent_->active_ : scene_ != nullptr);
  // The flags below depend on this one, so an unchanged object ends the walk.
  if (active == active_) return;
  active_ = active;
  for (Component* c = components_; c; c = c->next_) changed.push_back(c);
  for (Object* child : children_) child->UpdateActive(changed);
}

// --- Place ---

// A moved object's descendants are all marked already, so an object that is marked needs no second walk.
void Object::MarkMoved() {
  dirty_ = true;
  // toldMove_ keeps the object from entering moved_ twice.
  if (tellsMoves_ && !toldMove_) {
    toldMove_ = true;
    Run::Get<engine::World>().moved_.push_back(this);
  }
  for (Object* child : children_) child->Moved();
}

const Mat4& Object::UpdateWorld() const {
  // Scaling the rotation's columns and setting the last one equals translation times rotation
  // times scale.
  Mat4 local = glm::mat4_cast(rotation_);
  local[0] *= scale_.x;
  local[1] *= scale_.y;
  local[2] *= scale_.z;
  local[3] = Vec4(position_, 1);
  // Asking the parent refreshes every dirty ancestor on the way.
  world_ = parent_ ? parent_->WorldMatrix() * local : local;
  dirty_ = false;
  return world_;
}

// Multiplied up the chain instead of read from the matrix, which has scale mixed in.
Quat Object::Rotation() const { return parent_ ? parent_->Rotation() * rotation_ : rotation_; }

void Object::SetPosition(const Vec3& position) {
  // Below a parent at x 3 with scale 2, world x 7 becomes local x 2.
  SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}

void Object::SetRotation(const Quat& rotation) {
  // Takes the parent's turn off first: 120 degrees wanted below a parent at 90, about the same
  // axis, leaves 30.
  SetLocalRotation(parent_ ? glm::inverse(parent_->Rotation()) * rotation : rotation);
}

}  // namespace engine
