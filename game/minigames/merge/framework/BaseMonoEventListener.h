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
  // Ignored for a name that it hears already. After everybody's listeners were removed, it may begin anew.
  template <class... Values>
  void RegisterEvent(const std::string& name, std::type_identity_t<std::function<void(Values...)>> listener) {
    EventManager& events = engine::Run::Get<EventManager>();
    const auto known = actionDic_.find(name);
    if (known != actionDic_.end() && events.HasEventListener(name, known->second)) return;
    actionDic_[name] = events.AddEventListener<Values...>(name, std::move(listener));
  }

 private:
  std::map<std::string, EventManager::Id> actionDic_;
};

}  // namespace game
