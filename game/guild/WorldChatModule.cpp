/*
 * Tells whether a ban from the world chat still holds, and has chat messages translated by an HTTP
 * service. GetTranslateByHttp builds the address, headers and body with the helpers above it,
 * waits for the reply and hands the message to one of the callbacks. The ban rests on a single end
 * time, compared with the clock at each question.
 */
#include "game/guild/WorldChatModule.h"

#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/ConfigManager.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/net/core/HttpClient.h"
#include "game/protocol/Game.h"
#include "game/protocol/Social.h"
#include "game/rules/HttpSettings.h"
#include "game/shell/PlatformAPI.h"
#include "game/shell/time/DateUtil.h"

namespace game {

namespace {

constexpr auto kTranslatorApp = "260";
constexpr int kTranslated = 1;  // this service's code of success

struct TranslateReqData {
  std::string serverMsgId, text, targetLanguage;
  FIELDS(serverMsgId, text, targetLanguage)
};
struct TranslateResult {
  std::string result;
  FIELDS(result)
};

// The translator knows languages by their usual codes, the game some of them by countries.
std::string TranslatorCode(const std::string& language) {
  // Codes outside this table pass unchanged: "jp" becomes "ja", while "en" stays "en".
  constexpr std::pair<std::string_view, std::string_view> kOwnCodes[] = {
      {"zh", "zh-CN"}, {"tw", "zh-TW"}, {"jp", "ja"}, {"kr", "ko"}};
  for (const auto& [own, usual] : kOwnCodes)
    if (language == own) return std::string(usual);
  return language;
}

std::string GetHttpHeaderForWorldChat() {
  const PlatformAPI& platform = Run::Get<PlatformAPI>();
  // Base64 keeps the JSON's quotes and commas out of the cookie. Doubled braces are fmt's way of
  // writing a single one.
  return ToBase64(
      fmt::format(R"({{"svc":32,"cvc":{},"device":"Desktop","uid":"","chan":"","adid":"","gaid":"{}",)"
                  R"("network":"wifi","lang":"{}", "appid":{}}})",
                  PlatformAPI::Cvc(), platform.GAID, LanguageManager::CurrentLang(), platform.GetAppId()));
}

}  // namespace

std::optional<Phrase> WorldChatModule::GetIfBaned() const {
  // The end time itself is already free: with an end of 1000, the ban holds at 999 and is over at
  // 1000. The initial 0 therefore means no ban.
  if (IfdWorldChatBanTime <= DateUtil::NewDate()) return {};
  return LanguageHelper::Format("world_chat_ban_time", DateUtil::GetDatelineString(int(IfdWorldChatBanTime)));
}

// A coroutine outlives the call that starts it, so the message and callbacks are taken by value;
// references could dangle after co_await.
Task<> WorldChatModule::GetTranslateByHttp(sdk::TranslateMsg request, OnTranslated success,
                                           OnTranslated failure) {
  Core::Req address = Core::Req::Gen(ConfigManager::CurrentConfig().translateUrl);
  address.AddParam("appId", kTranslatorApp)
      .AddParam("nacosGroup", ConfigManager::CurrentConfig().chatWsSuffix);
  address.AddHeader("Cookie", "Basic-Info=" + GetHttpHeaderForWorldChat()).AddHeader("appid", kTranslatorApp);
  const TranslateReqData body{request.clientmsgid(), request.text(), TranslatorCode(request.targetlang())};
  const Core::HttpClient client{HttpSettings()};
  try {
    const auto reply = co_await client.Post<TranslateResult>(address, body);
    if (reply.code == kTranslated) {
      // The translation replaces the original text in the same message, so the id stays with it. A
      // reply without data throws here and ends as a failure.
      request.set_text(reply.data.value().result);
      if (success) success(request);
      co_return;
    }
    LogWarning("translation error: {}\n{}", address.Uri(), ToJson(reply));
  } catch (const std::exception& error) {
    LogWarning("An error occurred on translation: {}", error.what());
  }
  // Refused replies and exceptions both arrive here; a success has already returned.
  request.clear_text();
  request.clear_targetlang();
  if (failure) failure(request);
}

}  // namespace game
