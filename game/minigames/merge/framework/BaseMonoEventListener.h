// Hears events by name for as long as its object lives, each name once.
#pragma once
#include "engine/core/Run.h"
#include "engine/scene/Component.h"
#include "game/minigames/merge/framework/EventManager.h"

namespace game {

class BaseMonoEventListener : public engine::Component {
 public:
  BaseMonoEventListener() = default;
  BaseMonoEventListener(const BaseMonoEventListener& other) : Component(other) {}  // a copy hears nothing yet

  void OnDestroy() override {
    for (const auto& [name, id] : actionDic_) engine::Run::Get<EventManager>().RemoveEventListener(name, id);
  }

 protected:
  // Ignored for a name that it hears already.
  template <class... Values>
  void RegisterEvent(const std::string& name, std::type_identity_t<std::function<void(Values...)>> listener) {
    if (actionDic_.contains(name)) return;
    actionDic_[name] =
        engine::Run::Get<EventManager>().AddEventListener<Values...>(name, std::move(listener));
  }

 private:
  std::map<std::string, EventManager::Id> actionDic_;
};

}  // namespace game
