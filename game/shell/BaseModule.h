// What the long-lived features of the game have in common.
#pragma once
#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "game/shell/Situation.h"

namespace game {

// Every sign-in, also the first, calls Destroy, makes the module anew at its address and later calls Init: no
// field carries over to the next player. The few that belong to the device and not to a player say
// `static constexpr bool kRenewed = false`.
class BaseModule : public PerSignIn {
 public:
  explicit BaseModule(ModuleType type) : type_(type) {}
  virtual ~BaseModule() = default;
  BaseModule(const BaseModule&) = delete;
  BaseModule& operator=(const BaseModule&) = delete;

  ModuleType Type() const { return type_; }

  // The server's configuration is in place; the player's state is still to come.
  virtual void Init() {}
  // Once a frame while the home scene is loaded.
  virtual void ModuleUpdate() {}
  // Takes away what the module has put elsewhere, such as objects of the scene. May come before any Init.
  virtual void Destroy() {}

 protected:
  // What Init begins: waits that hold its token, and subscriptions. Ended before the next Init and at
  // Destroy.
  StopScope session_;
  Subscriptions subscriptions_;

 private:
  friend class ModuleManager;
  void EndSession() { session_.Stop(), subscriptions_.End(); }

  const ModuleType type_;
};

}  // namespace game
