// Components of which there is one. Managers that are no components need none of this: they are reached
// through Run::Get.
#pragma once
#include "engine/core/Run.h"
#include "engine/scene/World.h"

namespace game {

namespace detail {
template <class T>
struct TheOne {
  Ref<T> component;
};
}  // namespace detail

// The base of a component that a scene brings along, or that is made when somebody first asks for it:
//   class WeatherController : public MonoSingleton<WeatherController> { void Init() override; … };
//   WeatherController::Instance().PlayRain(type);
template <class T>
class MonoSingleton : public Component {
 public:
  static T& Instance() {
    Ref<T>& one = Run::Get<detail::TheOne<T>>().component;
    if (!one) {
      // It may stand in a scene whose components haven't all woken up yet.
      if (T* found = Run::Get<World>().FindByType<T>())
        found->BecomeTheOne();
      else
        Object::Create("Singleton of " + std::string(TypeName<T>()))->template Add<T>();
    }
    return *one;
  }
  // Null while there is none.
  static T* Find() { return Run::Get<detail::TheOne<T>>().component; }

  // Once, for the component that becomes the one.
  virtual void Init() {}
  // Whoever overrides it calls this.
  void Awake() override { BecomeTheOne(); }

 private:
  void BecomeTheOne() {
    Ref<T>& one = Run::Get<detail::TheOne<T>>().component;
    if (one) return;
    one = static_cast<T*>(this);
    Init();
  }
};

// A component on an object of its own that outlives every scene.
template <class T>
struct MonoSingleGenerator {
  static T& Entity() {
    Ref<T>& one = Run::Get<detail::TheOne<T>>().component;
    if (!one) {
      Object* host = Object::Create(TypeName<T>());
      Run::Get<World>().Keep(*host);
      one = host->Add<T>();
    }
    return *one;
  }
};

}  // namespace game
