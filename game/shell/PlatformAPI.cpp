/*
 * Builds what the servers are told about the device: GetHttpHeader gathers the kept device id, the
 * version's digits and the current language into one encoded value. Notification tokens go out to
 * listeners through a signal, and analytics events end in the log.
 */
#include "game/shell/PlatformAPI.h"

#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/config/language/LanguageManager.h"

namespace game {

std::string PlatformAPI::Cvc(std::string_view version) {
  std::string digits(version);
  // std::erase returns how many dots it removed. One dot means that the third part is missing, so
  // "1.2" gives "120", just as "1.2.0" does.
  const auto dots = std::erase(digits, '.');
  return dots == 1 ? digits + "0" : digits;
}

std::string PlatformAPI::DeviceId() {
  constexpr std::string_view kKey = "DeviceIdKey";
  auto& settings = Run::Get<ProtectedStore>();  // a sign-out clears the others
  if (std::string id = settings.GetString(kKey); !id.empty()) return id;
  // Zeros pad the number to nine digits: 42 gives "-0000-0000-0000-000000000042".
  const std::string id = fmt::format("-0000-0000-0000-000{:09}", Run::Get<Random>().Range(0, 1'000'000'000));
  settings.SetString(kKey, id);
  return id;
}

std::string PlatformAPI::GetDeviceId() const {
  return ToJson(JsonValue(JsonValue::Object{{"deviceId", DeviceId()}}));
}

std::string PlatformAPI::GetHttpHeader() const {
  const JsonValue header =
      JsonValue::Object{{"svc", 25},          {"cvc", Cvc()},      {"device", "desktop"},
                        {"uid", DeviceId()},  {"chan", "10000"},   {"adid", ""},
                        {"gaid", GAID},       {"network", "wifi"}, {"lang", LanguageManager::CurrentLang()},
                        {"appid", GetAppId()}};
  return ToBase64(ToJson(header));
}

void PlatformAPI::OnNotifyToken(const std::string& token) {
  LogInfo("a token for notifications has come");
  // The method is static, so it reaches the signal through the run's instance.
  if (!token.empty()) Run::Get<PlatformAPI>().onNotifyToken.Raise(token);
}

void PlatformAPI::ReportEvent(std::string_view event, std::string_view json) const {
  LogInfo("=========> {}     {}", event, json);
}

}  // namespace game
