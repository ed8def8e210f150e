/*
 * Two ways lead into the same NotificationWishes: a game request switches single kinds on or off,
 * and a web page stores a device's token and permission. Only the kinds switched off are kept, so
 * a player with an empty list has all of them on. TellWishes turns that list back into one entry
 * for each kind and pushes it as part of the player's state.
 */
#include "server/features/Notifications.h"

#include "engine/core/Json.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/NetWorkErrorCode.h"
#include "server/Accounts.h"
#include "server/features/Features.h"

namespace server {
namespace {

constexpr int kNotificationKinds = 7;

void TellWishes(Player& player) {
  ws::PushOfflineSettings all;
  for (int kind = 1; kind <= kNotificationKinds; ++kind) {
    *all.add_offlinesettings() = ws::OfflineSetting(
        {.settingtype = kind,
         .open = std::ranges::count(player.Get<NotificationWishes>().switchedOff, kind) == 0});
  }
  player.Push("game.offline.settings", all);
}

void Set(Player& player, const ws::SetPushOfflineSettingsReq& request, ws::SetPushOfflineSettingsResp&) {
  std::vector<int>& off = player.Edit<NotificationWishes>().switchedOff;
  for (const ws::OfflineSetting& setting : request.offlinesettings()) {
    const int kind = setting.settingtype();
    if (kind < 1 || kind > kNotificationKinds)
      throw Refusal{game::NetWorkErrorCode::ParamError, "no such kind"};
    // Erasing first keeps a kind in the list at most once, however often it is switched off.
    std::erase(off, kind);
    if (!setting.open()) off.push_back(kind);
  }
}

struct Registration {
  std::string registerToken;
  int notifyState = 0;
  FIELDS(registerToken, notifyState)
};

Reply Register(Realm& realm, const Request& request) {
  constexpr size_t kLongestToken = 4096;
  // The HTTP status stays 200 and the outcome is in the body: a bad token gives {"code":401}.
  const auto answer = [](int code) { return Reply{200, fmt::format(R"({{"code":{}}})", code)}; };
  const int player = Accounts(realm).Owner(request.Query("token"));
  if (player == 0) return answer(401);
  Registration device;
  if (!engine::FromJson(request.body, device).empty() || device.registerToken.size() > kLongestToken)
    return answer(400);
  NotificationWishes& wishes = realm.GetPlayer(player).Edit<NotificationWishes>();
  wishes.deviceToken = device.registerToken;
  // Only 1 allows it; the default 0 and other numbers do not.
  wishes.isAllowed = device.notifyState == 1;
  return answer(200);
}

FEATURE(Notifications) {
  game.Answer("user.set.offline", Set);
  on.State(TellWishes);
  on.Page("/notify/client/register", Register);
}

}  // namespace
}  // namespace server
