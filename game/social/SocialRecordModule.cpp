/*
 * Keeps the feed of other players' deeds and turns its entries into rows, texts, icons and
 * banners. Init asks for the first page, again after a reconnect; AcceptSocialNotifyList merges
 * pages into entries_ by id, and AcceptSocialNotifyUpdate adds single entries as they are pushed.
 * Replies about one particular user go into between_ instead, from which DayOf and HasLiked
 * answer. The rows shown are computed afresh at each call from entries_ and the posts on the
 * player's message board, so nothing computed has to be kept in step.
 */
#include "game/social/SocialRecordModule.h"

#include <ranges>

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Phrase.h"
#include "engine/core/Scheduler.h"
#include "game/account/login/SplashPanel.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConf.h"
#include "game/guild/GuildModule.h"
#include "game/items/ItemCells.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/Friendship.h"
#include "game/rules/SocialRules.h"
#include "game/shell/GameManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialViews.h"
#include "game/social/feed/PeopleNews.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/visit/Islander.h"

namespace game {
namespace {

using enum SocialNotifyType;
constexpr int kUnread = 0, kRead = 1;

// Tells whether two entries can share one row. The item ids must agree in number and order, which
// Gather relies on when it adds counts by index. The 24 hours are in seconds, and a gap of exactly
// 86400 no longer counts. Board posts never merge with visits that the server reported, since
// SocialRedPoint counts only the latter.
bool IsSameAgain(const ws::SocialNotifyInfo& newer, const ws::SocialNotifyInfo& older) {
  constexpr int64_t kWithin = 24 * 60 * 60;
  return newer.notifytype() == older.notifytype() &&
         SocialRecordModule::IsPost(newer) == SocialRecordModule::IsPost(older) &&
         newer.fromuser().userid() == older.fromuser().userid() &&
         std::ranges::equal(newer.itemlist(), older.itemlist(), {}, &ws::CommonItemInfo::itemid,
                            &ws::CommonItemInfo::itemid) &&
         newer.createtime() - older.createtime() < kWithin;
}

void Gather(ws::SocialNotifyInfo& shown, const ws::SocialNotifyInfo& older) {
  // Three of an item in the newer entry and two in the older make five in the row. The time stays
  // that of the newer one.
  for (int i = 0; i < shown.itemlist_size(); ++i)
    shown.mutable_itemlist(i)->set_itemcnt(shown.itemlist(i).itemcnt() + older.itemlist(i).itemcnt());
  // Unread is 0 and read is 1, so the smaller value leaves the row unread if either entry is.
  shown.set_status(std::min(shown.status(), older.status()));
}

// Both parameters are taken by value, because the coroutine may still be waiting when its caller
// has returned.
Task<> Request(ws::GetSocialNotifyListReq request, std::stop_token stop) {
  // The answer may bring a banner, which would lie over the start screen.
  co_await Run::Get<SplashPanel>().Gone(stop);
  WebsocketClient::SendEvent("social.list", request);
}

// That is the first thing to hear for somebody who comes back.
bool IsUnreadHelp(const ws::SocialNotifyInfo& entry) {
  const bool isHelp = entry.notifytype() == int(ProductHelpNotice) || entry.notifytype() == int(HelpOrder);
  return isHelp && entry.status() == kUnread;
}

// Raises a banner for an unread entry whose kind has a text. Help and purchases need an item to
// speak of, and without one nothing is told. The other kinds get a single blank ItemConf, just so
// that the check for an empty list lets them through.
void PushMesTip(const ws::SocialNotifyInfo& entry) {
  const PeopleNews::Kind* kind = PeopleNews::InFeed(entry.notifytype());
  if (!kind || kind->text.empty() || entry.status() != kUnread) return;
  const bool hasGoods = kind->type == ProductHelpNotice || kind->type == BuyItem;
  const std::vector<ItemConf> goods = hasGoods ? ToItemConfs(entry.itemlist()) : std::vector<ItemConf>(1);
  if (!goods.empty()) PeopleNews::Tell(kind->text, entry.fromuser(), goods.front(), {}, entry.closer());
}

}  // namespace

void SocialRecordModule::Init() {
  RequestNotifyList(1);
  // Things may have happened while the connection was lost.
  subscriptions_ += Run::Get<GameManager>().onRestartModule.Subscribe([this] { RequestNotifyList(1); });
}

// A userId of 0 stands for the player's own feed; the reply carries the number back, and
// AcceptSocialNotifyList sorts replies by it.
void SocialRecordModule::PullIntimacyNotify(int page, int userId, const std::vector<int>& types) {
  ws::GetSocialNotifyListReq request;
  request.mutable_pageinfo()->set_pagenum(page);
  request.mutable_pageinfo()->set_pagesize(kPageSize);
  request.set_userid(userId);
  for (const int type : types) request.add_notifytype(type);
  Forget(Request(std::move(request), session_.Token()));
}

void SocialRecordModule::AcceptSocialNotifyList(const ws::GetSocialNotifyListResp& reply) {
  if (reply.userid() == 0) {
    // Assigning refreshes entries that are already known, but only a new id can raise a banner, so
    // fetching the page again after a reconnect doesn't repeat old ones. Going from back to front,
    // the entry at the head of the list is told last.
    for (const ws::SocialNotifyInfo& entry : std::views::reverse(reply.notifylist()))
      if (entries_.insert_or_assign(entry.id(), entry).second && IsUnreadHelp(entry)) PushMesTip(entry);
    PushRefreshPanelAndRedPointEvent();
  } else if (reply.pageinfo().pagenum() <= 1) {
    const std::string id = std::to_string(reply.userid());
    // The day's state and isKnown must both be taken before the assignment, which overwrites the
    // old reply and creates the key. The first reply about a user has nothing to be compared with,
    // so it celebrates nothing.
    const GoodDay before = Intimacy::Today(id);
    const bool isKnown = between_.contains(reply.userid());
    between_[reply.userid()] = reply;
    if (isKnown) Intimacy::CelebrateDay(before, id);
  }
  Publish(reply);
}

void SocialRecordModule::AcceptSocialNotifyUpdate(const ws::PushNewSocialNotify& push) {
  entries_[push.notifyinfo().id()] = push.notifyinfo();
  // An older entry is still stored and shown in the feed, but it brings neither banner nor
  // visitor.
  if (PeopleNews::IsNew(push.notifyinfo().createtime())) {
    PushMesTip(push.notifyinfo());
    Islander::Visit(push.notifyinfo());
  }
  PushRefreshPanelAndRedPointEvent();
  // What the friend has done has brought the two closer.
  if (std::ranges::count(Intimacy::NotifyInfoTypeList(), push.notifyinfo().notifytype()) > 0)
    GameManager::FriendsDataManager().QueryUserInfosForType({push.notifyinfo().fromuser().userid()},
                                                            QueryUserInfoType::friendInfo);
}

void SocialRecordModule::PushRefreshPanelAndRedPointEvent() const {
  GameManager::GuildModule().RefreshNotifyRedPoint();
  Publish(RefreshSocialNotifyList());
}

// Builds the rows in three steps: board posts become visits, entries of kinds known to PeopleNews
// join them, and after sorting by time, neighbours that are alike are merged.
std::vector<ws::SocialNotifyInfo> SocialRecordModule::GetSocialNotifyInfoByCanShowType() const {
  std::vector<ws::SocialNotifyInfo> known, shown;
  // Who has written on the board was there.
  for (const ws::MsgInfo& post : GameManager::SocialMessageBoardModule().MsgList()) {
    if (post.sender().userid() == Run::Get<GameManager>().MyUserId()) continue;
    // The id stays 0, which is how IsPost recognises the entry later on.
    ws::SocialNotifyInfo& visit = known.emplace_back();
    *visit.mutable_fromuser() = post.sender();
    visit.set_notifytype(int(VisitFarm));
    visit.set_status(post.state());
    visit.set_createtime(post.createtime());
  }
  // The map runs from the highest id down, and the stable sort keeps that order among entries with
  // equal times.
  for (const auto& [id, entry] : entries_)
    if (PeopleNews::InFeed(entry.notifytype())) known.push_back(entry);
  // What happened while the player was away may have been told later.
  std::ranges::stable_sort(known, std::greater(), &ws::SocialNotifyInfo::createtime);
  for (ws::SocialNotifyInfo& entry : known) {
    // Only the last row is compared, so a different entry in between starts a new one: A, B, A
    // stays three rows. A row keeps its newest time, and the 24 hours count from there: with
    // entries at hours 30, 10 and 4, the second joins the first, but the third is 26 hours away
    // and stands alone.
    if (!shown.empty() && IsSameAgain(shown.back(), entry))
      Gather(shown.back(), entry);
    else
      shown.push_back(std::move(entry));
  }
  return shown;
}

// Unlike the feed, this merges nothing, leaves out board posts and includes kinds without words.
// The order is by id, highest first.
std::vector<ws::SocialNotifyInfo> SocialRecordModule::GetSocialNotifyInfoByType(SocialNotifyType type) const {
  std::vector<ws::SocialNotifyInfo> found;
  for (const auto& [id, entry] : entries_)
    if (entry.notifytype() == int(type)) found.push_back(entry);
  return found;
}

FriendlyDay SocialRecordModule::DayOf(const std::string& doer, const std::string& userId) const {
  // Text that is no id becomes 0, and between_ has no such key, because replies for user 0 go into
  // entries_. The result is then an empty day, as it is for a user not yet asked about.
  const ws::GetSocialNotifyListResp* known = FindValue(between_, UserNumber(userId));
  return known ? FriendlyDay::Of(known->notifylist(), doer, DateUtil::NewDate()) : FriendlyDay();
}

bool SocialRecordModule::HasLiked(const std::string& userId) const {
  const ws::GetSocialNotifyListResp* known = FindValue(between_, UserNumber(userId));
  const DateTime monday = DateUtil::GetWeekFirstDayMon(DateUtil::GetNewDateTime());
  return known && std::ranges::any_of(known->notifylist(), [monday](const ws::SocialNotifyInfo& entry) {
           return entry.notifytype() == int(LikeFarm) &&
                  entry.fromuser().userid() == Run::Get<GameManager>().MyUserId() &&
                  DateUtil::GetDateTime(entry.createtime()) >= monday;
         });
}

// Counts rows after merging, so three unread gifts gathered in one row add 1, not 3.
int SocialRecordModule::SocialRedPoint() const {
  // Posts have a mark of their own, on the board.
  return int(std::ranges::count_if(GetSocialNotifyInfoByCanShowType(), [](const auto& entry) {
    return entry.status() == kUnread && !IsPost(entry);
  }));
}

void SocialRecordModule::PanelNotifyInfoAllRead() {
  const auto isUnread = [](const auto& one) { return one.second.status() == kUnread; };
  if (std::ranges::none_of(entries_, isUnread)) return;
  // One request covers all entries, and they are marked here without waiting for the answer. If it
  // is refused, OnRead fetches the first page, whose entries overwrite the ones held under the
  // same ids.
  WebsocketClient::SendEvent("social.read", ws::ReadSocialNotifyReq({.all = true}));
  for (auto& [id, entry] : entries_) entry.set_status(kRead);
  GameManager::GuildModule().RefreshNotifyRedPoint();
}

// News aren't part of the state that follows a refusal.
void SocialRecordModule::OnRead(const ws::Resp& resp) {
  if (resp.pushdata().errcode() != 0) RequestNotifyList(1);
}

Phrase SocialRecordModule::GetNotifyTypeContent(const ws::SocialNotifyInfo& entry,
                                                const std::string& selectedFriendId) {
  const PeopleNews::Kind* kind = PeopleNews::InFeed(entry.notifytype());
  if (!kind) {
    LogError("未知通知类型");
    return {};
  }
  const bool isMine = entry.fromuser().userid() == Run::Get<GameManager>().MyUserId();
  const bool hasOwnText = std::ranges::count(Intimacy::NotifyInfoTypeList(), entry.notifytype()) > 0;
  // A kind whose entry is "X" gives "Social_notify_X", or "Social_notify_SelfX" if the player did
  // it and the type is among those of Intimacy.
  const std::string key = fmt::format("Social_notify_{}{}", isMine && hasOwnText ? "Self" : "", kind->entry);
  const std::string other =
      isMine ? GameManager::FriendsDataManager().GetFriendItemDataById(selectedFriendId).Nickname : "";
  // A friend whose name isn't found leaves the sender's own name, so the sentence doesn't get a
  // gap.
  const std::string name = other.empty() ? NicknameOf(entry.fromuser()) : other;

  if (IsPost(entry)) return LanguageHelper::Format("news_written", name);
  const std::vector<ItemConf> items = ToItemConfs(entry.itemlist());
  if (kind->type == SendGift)
    return LanguageHelper::Format(key, name,
                                  items.empty() ? LanguageHelper::Text("news_a_present") : ListOf(items));
  // The arguments must match the placeholders of the texts: purchases and help take a count and
  // the first item, the remaining kinds the first and the last item. With a single item the two
  // are the same; with none they are empty phrases.
  const Phrase first = items.empty() ? Phrase() : ItemInfo::GetNameByUnitId(items.front().id);
  const Phrase last = items.empty() ? Phrase() : ItemInfo::GetNameByUnitId(items.back().id);
  if (kind->type == BuyItem || kind->type == ProductHelpNotice)
    return LanguageHelper::Format(key, name, items.empty() ? 0 : items.front().num, first);
  return LanguageHelper::Format(key, name, first, last);
}

std::string SocialRecordModule::GetNotifyTypeSprite(const ws::SocialNotifyInfo& entry) {
  const PeopleNews::Kind* kind = PeopleNews::InFeed(entry.notifytype());
  if (!kind) return "thumb_up";
  if (IsPost(entry)) return "bubble";
  // For traps the last item gives the picture, for help the first. Other kinds, and entries
  // without items, fall through to the icon of their kind.
  if (const std::vector<ItemConf> items = ToItemConfs(entry.itemlist()); !items.empty()) {
    if (kind->type == ProductHelpNotice) return ItemArt::GetItemSprite(items.front().id);
    if (kind->type == TriggerOthersTrap || kind->type == TriggerSelfTrap)
      return ItemArt::GetItemSprite(items.back().id);
  }
  return std::string(kind->icon);
}

}  // namespace game
