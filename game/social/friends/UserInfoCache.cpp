/*
 * Asks the game server for selected parts of player records and merges the replies into
 * UserInfoDic, from which the getters read. A query waits for the main scene before it is sent.
 * OnQueryUserInfoResp then overwrites just the parts that the reply lists, so values from earlier
 * replies survive. The number of those parts decides whether the waiting callbacks and onCounters_
 * or RecommendPlayerTriger are served, and an empty reply serves both.
 */
#include "game/social/friends/UserInfoCache.h"

#include "engine/core/Json.h"
#include "engine/core/Scheduler.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/social/friends/FriendItem.h"
#include "game/social/friends/Intimacy.h"
#include "game/socialsdk/Transfer.h"
#include "game/socialsdk/users/LocalUser.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {
namespace {

// The number of parts matters too: OnQueryUserInfoResp takes a reply that lists a single part for
// one with names and levels only. baseInfo has no case of its own and gets that single part from
// the default.
std::vector<ws::QueryType> TypesOf(QueryUserInfoType type) {
  using enum ws::QueryType;
  switch (type) {
    case QueryUserInfoType::userInfo:
      return {QueryType_Base, QueryType_Like};
    case QueryUserInfoType::friendInfo:
      return {QueryType_Base, QueryType_OrderIsHelp, QueryType_SendGift, QueryType_Intimacy};
    case QueryUserInfoType::groupInfo:
      return {QueryType_Base,     QueryType_OrderIsHelp, QueryType_SendGift,
              QueryType_Intimacy, QueryType_Contribute,  QueryType_HelpTimes};
    case QueryUserInfoType::all:
      return {QueryType_Base,     QueryType_Like,       QueryType_OrderIsHelp, QueryType_SendGift,
              QueryType_Intimacy, QueryType_Contribute, QueryType_HelpTimes};
    default:
      return {QueryType_Base};
  }
}

// Takes the request by value, since it has to outlast the frames spent waiting for the scene.
Task<> QueryUserInfoList(ws::QueryUserInfoReq request, std::stop_token stop) {
  while (!Run::Get<Situation>().isMainSceneLoaded) co_await NextFrame(stop);
  WebsocketClient::SendEvent("user.info.get", request);
}

// A type without a case changes nothing. Decoration scores have no type of their own and travel
// with the base part.
void Take(int type, const ws::UserInfoEx& from, ws::UserInfoEx& to) {
  switch (type) {
    case ws::QueryType_Base:
      *to.mutable_userinfo() = from.userinfo();
      return to.set_decorationscores(from.decorationscores());
    case ws::QueryType_SendGift:
      return to.set_sendgiftcount(from.sendgiftcount());
    case ws::QueryType_OrderIsHelp:
      return to.set_orderishelp(from.orderishelp());
    case ws::QueryType_Like:
      return to.set_likecount(from.likecount());
    case ws::QueryType_Intimacy:
      return to.set_intimacycount(from.intimacycount());
    case ws::QueryType_Contribute:
      return to.set_guildcontributscore(from.guildcontributscore());
    case ws::QueryType_HelpTimes:
      return to.set_helptimes(from.helptimes());
  }
}

bool TellsOf(const ws::QueryUserInfoResp& reply, const std::string& userId) {
  return std::ranges::any_of(reply.userinfolist(),
                             [&](const ws::UserInfoEx& told) { return told.userinfo().userid() == userId; });
}

}  // namespace

void UserInfoCache::QueryUserInfosForType(std::vector<std::string> userIds, QueryUserInfoType type) {
  ws::QueryUserInfoReq request;
  for (std::string& id : userIds) request.add_useridlist(std::move(id));
  for (const ws::QueryType part : TypesOf(type)) request.add_querytypelist(part);
  Forget(QueryUserInfoList(std::move(request), life_.Token()));
}

void UserInfoCache::OnQueryUserInfoResp(const ws::QueryUserInfoResp& reply) {
  for (const ws::UserInfoEx& told : reply.userinfolist()) {
    // A player not yet known is stored whole, whatever parts the reply lists. There is no earlier
    // closeness to compare with, so no heart is celebrated.
    const auto [known, isNew] = UserInfoDic.try_emplace(told.userinfo().userid(), told);
    if (isNew) continue;
    // Must be read before Take, which may overwrite it. CelebrateHeart needs both the old count
    // and the new one.
    const int closeness = known->second.intimacycount();
    for (const int type : reply.querytypelist()) Take(type, told, known->second);
    Intimacy::CelebrateHeart(closeness, known->second);
  }

  // An empty reply counts as both kinds, so that nobody goes on waiting for an answer that has
  // brought nothing.
  const bool isEmpty = reply.userinfolist().empty(), hasCounters = reply.querytypelist_size() > 1;
  if (isEmpty || hasCounters) {
    onCounters_.Raise();
    // The list is emptied before the loop because callbacks may add triggers, and the branch below
    // puts waiters back. Both go into the new list and wait for a later reply. For example, a
    // waiter for A stays when only B is told of.
    for (auto& [onTold, about] : std::exchange(waiters_, {})) {
      if (isEmpty || about.empty() || TellsOf(reply, about))
        onTold();
      else
        AddUserInfoTrigger(std::move(onTold), std::move(about));
    }
  }
  if (isEmpty || !hasCounters) RecommendPlayerTriger.Raise();
}

const ws::UserInfoEx& UserInfoCache::GetUserInfoEx(const std::string& userId) const {
  const auto found = UserInfoDic.find(userId);
  // Gives a reference into the map or to the shared default record. Adding other players leaves it
  // valid, but a later reply can change what it shows.
  return found == UserInfoDic.end() ? ws::UserInfoEx::default_instance() : found->second;
}

const ws::UserInfo* UserInfoCache::KnownUserInfo(const std::string& userId) const {
  const ws::UserInfoEx& known = GetUserInfoEx(userId);
  // Tells an unknown player, whose default record has no user info, from a known one.
  return known.has_userinfo() ? &known.userinfo() : nullptr;
}

std::optional<std::string> UserInfoCache::GetNameByFriendId(const std::string& userId) const {
  // A known player without a nickname gives an empty string, not nullopt.
  if (!UserInfoDic.contains(userId)) return std::nullopt;
  return GetUserInfoEx(userId).userinfo().nickname();
}

ExData UserInfoCache::GetUserExData(const ws::UserInfo& user) {
  ExData data;
  // A non-empty result from FromJson discards whatever was read up to then, so callers get either
  // the full data or the defaults.
  return user.ex().empty() || FromJson(user.ex(), data, "ex").empty() ? data : ExData();
}

ws::UserInfo UserInfoCache::MyInfo() {
  LocalUser unknown;
  unknown.userID = Run::Get<GameManager>().MyUserId();
  unknown.nickname = unknown.DisplayName();
  return VMTransfer::Transfer(UserDB::GetSelfUserInfo().value_or(unknown));
}

int UserInfoCache::LikeCount() const { return GetUserInfoEx(Run::Get<GameManager>().MyUserId()).likecount(); }

}  // namespace game
