/*
 * Keeps the second until which a player may not write to the world, and answers the translation
 * page with lines from TranslateLine.
 */
#include "server/social/WorldChat.h"

#include "engine/core/Json.h"
#include "server/features/Features.h"
#include "server/social/Chat.h"

namespace server {
namespace {

struct Question {
  std::string text, targetLanguage;
  FIELDS(text, targetLanguage)
};
struct Translation {
  int code = 0;  // 1 is success
  std::map<std::string, std::string> data;
  FIELDS(code, data)
};

// Without a real translator it knows only what the neighbours say.
Reply Translate(Realm&, const Request& request) {
  Question question;
  if (!engine::FromJson(request.body, question, "question").empty()) return {.status = 400};
  Translation answer;
  // Without a known line the reply still succeeds, but its code stays 0 and its data empty.
  if (const auto line = TranslateLine(question.text, question.targetLanguage))
    answer = {1, {{"result", *line}}};
  return {.body = engine::ToJson(answer)};
}

void TellBan(Player& player) {
  const ws::PushUserState state({.banendtime = player.Get<ChatBan>().until});
  if (state.banendtime() != 0) player.Push("game.user.state", state);
}

}  // namespace

void BanFromWorldChat(Player& player, Moment until) {
  // A moment in the past, even 0, becomes the present second. So a lifted ban isn't 0, which
  // TellBan would keep to itself.
  player.Edit<ChatBan>().until = std::max(until, Now());
  TellBan(player);
}

FEATURE(WorldChat) {
  on.Page("/translate", Translate);
  on.State(TellBan);
}

}  // namespace server
