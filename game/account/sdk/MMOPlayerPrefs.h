// What a sign-in form remembers on this device.
#pragma once
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"

namespace game {

// Keeps the e-mail address and the tick in the plain settings, but the password in the protected
// store. Load and Save must use the same store for each key, or a value is lost. Clear saves an
// empty record over the old one, after which AccountExists is false.
struct MMOPlayerPrefs {
  std::string email, password;
  bool rememberMe = false;

  static MMOPlayerPrefs Load() {
    const auto& settings = Run::Get<SettingsStore>();
    return {settings.GetString(kEmail), Run::Get<ProtectedStore>().GetString(kPassword),
            settings.GetInt(kRemember) == 1};
  }
  void Save() const {
    Run::Get<SettingsStore>().SetString(kEmail, email);
    Run::Get<ProtectedStore>().SetString(kPassword, password);
    Run::Get<SettingsStore>().SetInt(kRemember, rememberMe);
  }
  static void Clear() { MMOPlayerPrefs().Save(); }
  bool AccountExists() const { return !email.empty() && !password.empty(); }

 private:
  static constexpr std::string_view kEmail = "Island-MMO-RememberEmail",
                                    kPassword = "Island-MMO-RememberPassword",
                                    kRemember = "Island-MMO-RememberMe";
};

}  // namespace game
