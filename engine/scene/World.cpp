/*
 * Runs the frame for all objects and owns the scenes they stand in. Update builds requested
 * scenes, then gives new components their Start, then runs updates and timed calls; LateUpdate
 * adds the late callbacks and the news of moves, and frees what was destroyed. Enable lists a
 * component by the callbacks its type has, and the component keeps its index there, so that
 * Disable can blank the entry at once. Deleting waits for DeleteDestroyed, so a component can
 * still be read after a callback that ended it.
 */
#include "engine/scene/World.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/EntityMemory.h"

namespace engine {
namespace {

// One component's failure is its own: it is logged, and the frame goes on.
void LogFailure(const Component& component, const char* callback, const std::exception& error) {
  LogError("{} of {} on '{}' failed: {}", callback, component.Type().name, component.object->name,
           error.what());
}

// The nearest active one of that name among them and what is below, with the rest of the path under it.
template <class Objects>
Object* FindActive(const Objects& objects, std::string_view head, std::string_view rest) {
  // All of one level is tried before a branch is entered. An inactive match doesn't end the
  // search: of two doors with one name, the first switched off, the second is found.
  for (Object* object : objects) {
    if (object->name != head) continue;
    Object* found = rest.empty() ? object : object->Find(rest);
    if (found && found->Active()) return found;
  }
  for (Object* object : objects) {
    if (!object->Active()) continue;
    if (Object* found = FindActive(object->Children(), head, rest)) return found;
  }
  return nullptr;
}

}  // namespace

World::World() {
  Run::Get<EntityMemory>();  // older than the world, so that it outlives every object
  Run::Get<Clock>();
  for (const char* name : {"Persistent", "Main"}) scenes_.emplace_back(new Scene(name));
  active_ = scenes_.back().get();
  // Components may turn to other instances as they end, so they end while those are still there.
  Run::BeforeEnd([] { Run::Get<World>().ClearAll(); });
}

World::~World() {
  // ClearAll only ends the objects; no LateUpdate follows to free them.
  ClearAll();
  DeleteDestroyed();
}

void World::ClearAll() {
  for (auto scene = scenes_.rbegin(); scene != scenes_.rend(); ++scene) Clear(**scene);
}

// --- Frame ---

void World::Update() {
  RunLoads();
  // Comes before the updates are counted, so a component that starts now has its first Update in
  // the same frame.
  RunStarts();
  RunUpdates(updates_, &Component::updateSlot_, "Update", &Component::Update);
  RunTimedCalls();
}

void World::LateUpdate() {
  RunUpdates(lateUpdates_, &Component::lateSlot_, "LateUpdate", &Component::LateUpdate);
  for (size_t i = 0; i < moved_.size(); ++i) {
    Object* object = moved_[i].Get();
    if (!object) continue;
    object->toldMove_ = false;
    for (Component* c = object->components_; c; c = c->next_) {
      if (c->type_->hooks & ComponentType::kMoved && c->awake_) c->OnMoved();
    }
  }
  moved_.clear();
  DeleteDestroyed();
}

void World::Pause(bool paused) {
  for (const auto& scene : scenes_) {
    for (Object* root : scene->Roots()) {
      root->ForEach<Component>([&](Component* c) {
        if (c->type_->hooks & ComponentType::kPause && c->running_) c->OnPause(paused);
        return true;
      });
    }
  }
}

void World::RunStarts() {
  std::vector<Component*> starts;
  // Swapped out, so that what a Start enables goes to the emptied starts_ and waits for the next
  // frame.
  starts.swap(starts_);
  starting_ = &starts;  // one that leaves before its turn is struck out there
  for (size_t i = 0; i < starts.size(); ++i) {
    Component* c = starts[i];
    if (!c) continue;
    // Until here the slot was an index into the start list, from here on into updates_. Both
    // fields change before Start, which may disable the component.
    c->updateSlot_ = -1;
    c->started_ = true;
    try {
      c->Start();
    } catch (const std::exception& error) {
      LogFailure(*c, "Start", error);
    }
    // Start may have switched the component off. If it also switched it on again, Enable has
    // scheduled it already, and Schedule adds nothing where a slot is taken.
    if (c->running_) Schedule(*c);
  }
  starting_ = nullptr;
}

void World::RunUpdates(std::vector<Component*>& list, int32_t Component::*slot, const char* callback,
                       void (Component::*update)()) {
  // What joins in this frame has its first turn in the next.
  bool gaps = false;
  for (size_t i = 0, count = list.size(); i < count; ++i) {
    Component* c = list[i];
    if (!c) {
      gaps = true;
      continue;
    }
    try {
      (c->*update)();
    } catch (const std::exception& error) {
      LogFailure(*c, callback, error);
    }
  }
  if (!gaps) return;
  size_t kept = 0;
  for (Component* c : list) {
    if (!c) continue;
    // Disable relies on this index, so it must follow the entry: [A, null, B] becomes [A, B], and
    // B's slot goes from 2 to 1.
    c->*slot = static_cast<int32_t>(kept);
    list[kept++] = c;
  }
  list.resize(kept);
}

void World::Enable(Component& c) {
  c.running_ = true;
  c.OnEnable();
  if (!c.running_) return;
  constexpr uint8_t kFrame = ComponentType::kStart | ComponentType::kUpdate | ComponentType::kLateUpdate;
  if (!(c.type_->hooks & kFrame)) return;
  if (c.started_) return Schedule(c);
  c.updateSlot_ = static_cast<int32_t>(starts_.size());
  starts_.push_back(&c);
}

void World::Schedule(Component& c) {
  if (c.type_->hooks & ComponentType::kUpdate && c.updateSlot_ < 0) {
    c.updateSlot_ = static_cast<int32_t>(updates_.size());
    updates_.push_back(&c);
  }
  if (c.type_->hooks & ComponentType::kLateUpdate && c.lateSlot_ < 0) {
    c.lateSlot_ = static_cast<int32_t>(lateUpdates_.size());
    lateUpdates_.push_back(&c);
  }
}

void World::Disable(Component& c) {
  c.running_ = false;
  // Blanked, not erased: erasing would shift the entries behind it, while their slots and a run in
  // progress go by index. An index can fit both start lists, so the pointer stored there decides.
  if (c.updateSlot_ >= 0) {
    // The component hasn't started yet: it is in the list that is being run through now, or in the next one.
    std::vector<Component*>& starts =
        starting_ && size_t(c.updateSlot_) < starting_->size() && (*starting_)[c.updateSlot_] == &c
            ? *starting_
            : starts_;
    (c.started_ ? updates_ : starts)[c.updateSlot_] = nullptr;
    c.updateSlot_ = -1;
  }
  if (c.lateSlot_ >= 0) {
    lateUpdates_[c.lateSlot_] = nullptr;
    c.lateSlot_ = -1;
  }
  c.OnDisable();
}

void World::RunTimedCalls() {
  const double now = Run::Get<Clock>().Time();
  if (now < nextTimed_) return;
  for (size_t i = 0, count = timed_.size(); i < count; ++i) {
    if (timed_[i].due > now || !timed_[i].owner) continue;
    const std::function<void()> call = timed_[i].call;  // it may add timed calls and move the list
    const Ref<Component> owner = timed_[i].owner;
    // Settled before the call, which may move the list. The next time counts from the last one,
    // not from now, with one call a frame: due at 1.0, every 0.5, a frame at 2.2 calls once and
    // sets 1.5, so the next frame calls again.
    if (timed_[i].interval > 0)
      timed_[i].due += timed_[i].interval;
    else
      timed_[i].owner = nullptr;
    try {
      call();
    } catch (const std::exception& error) {
      if (owner) LogFailure(*owner, "A timed call", error);
    }
  }
  std::erase_if(timed_, [](const TimedCall& t) { return !t.owner; });
  nextTimed_ = std::numeric_limits<double>::infinity();
  for (const TimedCall& timed : timed_) nextTimed_ = std::min(nextTimed_, timed.due);
}

void World::DeleteDestroyed() {
  // Ending comes first, as it can fill the two lists below. Sizes are read anew on each step, so
  // late additions are still handled.
  for (size_t i = 0; i < doomed_.size(); ++i) {
    if (Object* object = doomed_[i]) object->DestroyNow();
  }
  doomed_.clear();
  for (size_t i = 0; i < dead_.size(); ++i) delete dead_[i];
  dead_.clear();
  for (size_t i = 0; i < deadComponents_.size(); ++i) delete deadComponents_[i];
  deadComponents_.clear();
}

// --- Scenes ---

void World::DefineScene(std::string name, std::function<void()> build) {
  builders_[std::move(name)] = std::move(build);
}

bool World::IsDefined(std::string_view name) const { return builders_.contains(name); }

std::shared_ptr<SceneLoad> World::Load(std::string_view name, bool additive) {
  auto load = std::make_shared<SceneLoad>();
  load->name = name;
  load->additive = additive;
  loads_.push_back(load);
  return load;
}

void World::RunLoads() {
  for (size_t i = 0; i < loads_.size();) {
    const std::shared_ptr<SceneLoad> load = loads_[i];
    load->progress = 0.9f;
    if (!load->activate) {
      ++i;
      continue;
    }
    // Taken off the list before it is built, as the builder may call Load. The copy above keeps it
    // alive if the caller has let go.
    loads_.erase(loads_.begin() + static_cast<ptrdiff_t>(i));
    Activate(*load);
  }
}

void World::Activate(SceneLoad& load) {
  if (!load.additive) {
    while (scenes_.size() > 1) Unload(*scenes_.back());
  }
  Scene& scene = *scenes_.emplace_back(new Scene(load.name));
  // An additive scene is active only while it is built: with Main active, the new roots go to the
  // new scene, then Main is active again, unless the builder chose another.
  Scene& before = load.additive ? *active_ : scene;
  active_ = &scene;
  auto builder = builders_.find(load.name);
  if (builder == builders_.end()) {
    LogError("no scene is named '{}'", load.name);
  } else {
    try {
      builder->second();
    } catch (const std::exception& error) {
      LogError("building the scene '{}' failed: {}", load.name, error.what());
    }
  }
  if (active_ == &scene) active_ = &before;
  load.progress = 1;
}

void World::Unload(Scene& scene) {
  Clear(scene);
  // active_ must point to a living scene, so it changes before this one is freed. The caller's
  // reference is dead afterwards.
  if (active_ == &scene) active_ = scenes_.front().get();
  std::erase_if(scenes_, [&](const auto& s) { return s.get() == &scene; });
}

// Asks for the last root anew each time, so the list may change meanwhile. The loop relies on
// DestroyNow taking the root out.
void World::Clear(Scene& scene) {
  while (Object* root = scene.roots_.Last()) root->DestroyNow();
}

Scene* World::FindScene(std::string_view name) const {
  for (const auto& scene : scenes_) {
    if (scene->name == name) return scene.get();
  }
  return nullptr;
}

void World::Keep(Object& object) {
  object.Unlink();
  object.Link(nullptr, scenes_.front().get(), nullptr);
  object.ApplyActive();
}

Object* World::Find(std::string_view path) const {
  // "Yard/Gate/Bell" gives "Yard" and "Gate/Bell"; without a slash the head is the whole path.
  const size_t slash = path.find('/');
  const std::string_view head = path.substr(0, slash);
  const std::string_view rest = slash == path.npos ? "" : path.substr(slash + 1);
  for (const auto& scene : scenes_) {
    for (Object* root : scene->Roots())
      if (Object* found = FindActive(std::array{root}, head, rest)) return found;
  }
  return nullptr;
}

}  // namespace engine
