/*
 * Fetches the list of test users and reports answers to changed play data. Init sets the address
 * and subscribes; FetchUserInfos can then be called again and again, and replaces the list only
 * with one that was read completely.
 */
#include "game/devtools/DebugViewModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "game/config/ConfigManager.h"
#include "game/minigames/hub/PlayDataAnswer.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

void DebugViewModule::Init() {
  userInfosUrl = ConfigManager::TestUsersUrl();
  awaitedAnswers_ = 0;
  subscriptions_ += Subscribe<PlayDataAnswer>([this](const PlayDataAnswer& answer) {
    // Answers nobody waits for stay silent: after two calls of AwaitPlayDataAnswer, two answers
    // show a tip and the third doesn't.
    if (awaitedAnswers_ == 0) return;
    --awaitedAnswers_;
    EventTipMessageOnce::ShowTipMessage(answer.errCode == 0
                                            ? "Success: set game data success"
                                            : fmt::format("The server has refused it: {}", answer.errCode));
  });
}

Task<> DebugViewModule::FetchUserInfos() {
  if (userInfosUrl.empty()) co_return;
  const bool hasScheme = userInfosUrl.find("://") != userInfosUrl.npos;
  HttpRequest request{.url = (hasScheme ? "" : "https://") + userInfosUrl};
  const HttpReply reply = co_await Network::Get().Fetch(std::move(request), session_.Token());
  if (!reply.Ok()) {
    LogError("Error: {}", reply.errorText.empty() ? std::to_string(reply.status) : reply.errorText);
    co_return;
  }
  // Read into a local first, so that a broken reply leaves the earlier list as it was.
  MyJsonData read;
  if (FromJson(reply.body, read).empty())
    UserJsonData = std::move(read);
  else
    LogError("Error: the list of test users can't be read");  // why might quote a token
}

}  // namespace game
