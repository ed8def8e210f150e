/*
 * Gives the answers that take more than a constant: the version's name, the description of the
 * device, and requests passed on to the window.
 */
#include "game/shell/DefaultAPI.h"

#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "game/config/language/LanguageManager.h"
#include "game/shell/PlatformAPI.h"

namespace game {

std::string DefaultAPI::GetVersionName() { return fmt::format("{}-{}", PlatformAPI::kVersion, kVersionCode); }

std::string DefaultAPI::GetSocketHeader() {
  // Only the device's id, the version code and the language are looked up; the rest is the same on
  // every machine. The language is read at each call, so text made earlier keeps the old one.
  const JsonValue header = JsonValue::Object{{"gaid", PlatformAPI::DeviceId()},
                                             {"cvc", kVersionCode},
                                             {"device", "desktop"},
                                             {"simcode", "00000"},
                                             {"network", "wifi"},
                                             {"lang", LanguageManager::CurrentLang()},
                                             {"platform", "android"},
                                             {"systemver", 29}};
  return ToJson(header);
}

void DefaultAPI::OpenVideoInYoutube(const std::string& url) { Run::Get<Window>().OpenPage(url); }
void DefaultAPI::CopyToClipboard(const std::string& input) { Run::Get<Window>().SetClipboard(input); }

}  // namespace game
