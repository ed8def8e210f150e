// An account flow that only publishes events, for a game whose listeners do the work. This game uses
// AccountFlow.
#pragma once
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/account/flow/AccountFlow.h"

namespace game {

struct EventLaunchLoginComplete {};
struct EventSwitchAccount {};
struct EventEmailVerify {};

enum class EventAccountChangeType {
  GuestLogin,
  GuestRegister,
  ThirdPartRegister,
  ThirdPartBind,
  ThirdPartLogin,
  AccountDelete
};
struct EventAccountChange {
  EventAccountChangeType changeType;
  // Starts at -1, so an event whose code was not filled in does not count as a success.
  int code = -1;
  bool IsSuccess() const { return code == 0; }
};

namespace Behaviors {

// The namespace keeps it apart from game::AccountFlow, which is included above.
struct AccountFlow {
  static void Login() { Publish(EventLaunchLoginComplete{}), Publish(EventSyncUserData{}); }
  static void Logout(bool clearData) { Publish(EventLogout{clearData}); }
  static void ReLogin() { Logout(false), Login(); }
  static void SwitchAccount() {
    // The logout is published before the settings are deleted, and the switch is announced last.
    Logout(true);
    Run::Get<SettingsStore>().DeleteAll();
    Publish(EventSwitchAccount{});
  }
  // Goes out at error level, whatever the text says.
  static void Log(std::string_view log) { LogError("vantor log -> [account]: {}", log); }
};

}  // namespace Behaviors

inline std::string_view GetAuthTypeStr(int authType) {
  // Any type but these two gives "Unknown".
  return authType == AuthType::Facebook ? "Facebook" : authType == AuthType::Google ? "Google" : "Unknown";
}

}  // namespace game
