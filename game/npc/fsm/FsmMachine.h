// A state machine: one object for each type of state, entered, updated in every frame and left.
#pragma once
#include "engine/core/EnumNames.h"

namespace game {

template <class Owner, class Type>
class IStateBase {
 public:
  virtual ~IStateBase() = default;
  virtual Type GetState() const = 0;
  // No other state takes over before this one has set isFinish.
  virtual bool IsInterrupt() const { return false; }
  bool isFinish = false;

  virtual void OnEnter(Owner& owner) = 0;
  virtual void OnUpdate() {}
  virtual void OnExit() = 0;  // may come twice
};

template <class Owner, class Type>
class FsmMachine {
 public:
  using StateBase = IStateBase<Owner, Type>;
  FsmMachine() = default;
  FsmMachine(const FsmMachine&) = delete;

  // Throws for the second one of a type.
  void RegisterState(std::unique_ptr<StateBase> state) {
    const Type type = state->GetState();
    if (!states_.try_emplace(type, std::move(state)).second)
      throw std::logic_error(fmt::format("{}已存在", EnumName(type)));
  }
  // Not the present one.
  void RemoveState(Type type) {
    if (!state_ || state_->GetState() != type) states_.erase(type);
  }

  // Throws when there is no such state.
  void Init(Owner& owner, Type type) {
    if (!states_.contains(type)) throw std::logic_error("状态不存在");
    owner_ = &owner;
    state_ = states_[type].get();
    state_->OnEnter(owner);
  }

  bool CanChangeTo(Type type) const {
    return state_ && states_.contains(type) && (!state_->IsInterrupt() || state_->isFinish);
  }
  // Dropped while the present state can't be interrupted. A change to the present state begins it anew.
  void ChangeState(Type type) {
    if (!CanChangeTo(type)) return;
    state_->OnExit();
    Init(*owner_, type);
  }

  void Update() {
    if (state_) state_->OnUpdate();
  }
  void OnExitMachine() {
    if (state_) state_->OnExit();
  }
  StateBase* State() const { return state_; }  // null before Init

 private:
  std::map<Type, std::unique_ptr<StateBase>> states_;
  Owner* owner_ = nullptr;
  StateBase* state_ = nullptr;
};

}  // namespace game
