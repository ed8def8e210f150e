/*
 * Turns what other people have done into short news, and knows where each piece leads. A table
 * gives each kind an icon and a function that returns a Way: a closure to run while the matter
 * still waits, or an empty one when there is nothing to go to. Tell() finds the row by its text
 * and publishes the news; IsToldWith() and Add() let several pieces be joined into one.
 * IsWaiting() and Follow() ask again instead of storing an answer, so they go by the state of that
 * moment.
 */
#include "game/social/feed/PeopleNews.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/ProgDataModule.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/guild/teams/TeamHallDialog.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/guild/teams/TeamPreviewDialog.h"
#include "game/orders/OrderManager.h"
#include "game/rules/ChatConst.h"
#include "game/rules/SocialRules.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/cropsteal/StealNpcListDialog.h"
#include "game/social/feed/MessageBoardDialog.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/friends/FriendsSite.h"
#include "game/social/friends/Intimacy.h"
#include "game/social/gifts/GiftDialogs.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/social/visit/Islander.h"
#include "game/social/visit/Meetings.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

using enum SocialNotifyType;
using Who = const ws::UserInfo&;
using Way = PeopleNews::Way;

// An empty Way is how this code says that there is nowhere to go. The closure is built even when
// waits is false, only not returned, so it may capture an empty optional as long as it reads it no
// earlier than when it is run.
Way If(bool waits, Way way) { return waits ? std::move(way) : Way(); }
// For news with no place of their own: Follow() then falls back to the person's profile.
Way Nowhere(Who) { return {}; }

// --- To what a hint leads to as well: as long as there is one, the thing waits ---

Way To(std::optional<TaskCondition> hint) {
  return If(hint.has_value(), [hint] { GameManager::TaskModule().PerformTask(*hint); });
}

// The first fitting hint wins, by the order of the task module's list and not of the types passed
// in. Without one the Way is empty.
Way ToHint(std::initializer_list<TaskType> types) {
  for (const TaskCondition& hint : GameManager::TaskModule().TaskConditionInfos)
    if (std::ranges::count(types, TypeOf(hint)) > 0) return To(hint);
  return {};
}

Way ToPay(Who) { return ToHint({TaskType::ReceiveTrading}); }
Way ToOrder(Who) { return ToHint({TaskType::FreightStationSendNote, TaskType::PortSendNote}); }

// The person plays no part here: the chest waits as long as the reward index isn't 0.
Way ToChest(Who) {
  return If(ProgressTracks().GetCanRewardIndex(ProgKey::guildLeague) != 0,
            [] { GameManager::GuildLeagueModule().ShowGuildLeagueMatchDialog(); });
}
bool HasChest(Who member) { return ToChest(member) != nullptr; }

// Serves a whole order and a single crate alike, as both carry a state and the user who helped.
bool IsFilledBy(Who helper, const auto& orderOrCrate) {
  return IsHelped(StateOf(orderOrCrate)) && orderOrCrate.userinfo().userid() == helper.userid();
}
// It only waits to be sent off.
bool HasShipFilledBy(Who helper) {
  // The ship must be full, and one crate from this helper is enough. With three crates filled, one
  // of them theirs, it holds; with one still open it does not.
  return std::ranges::any_of(
      GameManager::OrderManager().GetOrderList(OrderType::Train), [&](const ws::UserOrderInfo* ship) {
        return IsFull(*ship) && std::ranges::any_of(ship->slots(), [&](const auto& crate) {
                 return IsFilledBy(helper, crate);
               });
      });
}
// Adds up the coins of the plane orders that this helper has filled: 120 and 80 make 200. Without
// any, the result is an empty ItemConf rather than zero coins.
ItemConf PayForOrdersFilledBy(Who helper) {
  ItemConf pay{kCoinKey, 0};
  for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(OrderType::Plane))
    if (IsFilledBy(helper, *order)) pay.num += CountOf(kCoinKey, order->orderreward());
  return pay.num > 0 ? pay : ItemConf();
}
// Until the player sends it.
bool HasOrderFilledBy(Who helper) {
  // Covers planes and ships. Unlike HasShipFilledBy() it also counts a crate on a ship that isn't
  // full yet.
  const OrderManager& orders = GameManager::OrderManager();
  const auto isTheirs = [&](const auto& orderOrCrate) { return IsFilledBy(helper, orderOrCrate); };
  return std::ranges::any_of(orders.GetOrderList(OrderType::Plane),
                             [&](const ws::UserOrderInfo* order) { return isTheirs(*order); }) ||
         std::ranges::any_of(orders.GetOrderList(OrderType::Train), [&](const ws::UserOrderInfo* ship) {
           return std::ranges::any_of(ship->slots(), isTheirs);
         });
}

// Guests hear at once what their help has brought.
bool IsHost(Who) { return !IsVisiting(); }

// While the island is full of presents, theirs comes when another has been opened.
Way ToPresent(Who sender) {
  const SendGiftModule& gifts = GameManager::SendGiftModule();
  // One pass answers two questions: whether a gift of the sender's waits at all, and which box to
  // go to.
  bool isWaiting = false;
  std::optional<TaskCondition> present;
  for (const auto& [id, gift] : gifts.GiftInfos()) {
    const bool isTheirs = gift.userinfo().userid() == sender.userid();
    isWaiting |= isTheirs;
    // Of the gifts that have a box, the first is taken for a start, and one of the sender's
    // replaces it. With box 1 from somebody else, box 2 theirs and box 3 from somebody else, it
    // ends at 2; if theirs has no box yet, it stays at 1.
    if (!gifts.GetGiftBox(id) || (present && !isTheirs)) continue;
    present.emplace().set_condtype(int(TaskType::GetFriendGift));
    present->set_condneedid(int(id));
  }
  // If the sender's gift waits but there is no box at all, To() gets no hint and the Way is empty
  // as well.
  return isWaiting ? To(present) : Way();
}

// --- To what is unread ---

Way ToPost(Who visitor) {
  return If(GameManager::SocialMessageBoardModule().HasUnreadPostOf(visitor), MessageBoardDialog::ShowDialog);
}

// Returns a copy of the first unread conversation that passes the test, or nothing.
std::optional<LocalConv> Unread(const std::function<bool(const LocalConv&)>& isMeant) {
  for (const LocalConv& conv : ConversationDBUtil::GetAllLocalConversationList())
    if (conv.unreadCount > 0 && isMeant(conv)) return conv;
  return {};
}
bool IsUnread(int sessionType) {
  return Unread([=](const LocalConv& conv) { return conv.conversationType == sessionType; }).has_value();
}

Way ToMention(Who) {
  const auto conv = Unread([](const LocalConv& one) { return one.groupAtType != 0; });
  // A team has its own window; of the rest, the world channel opens its chat and anything else the
  // clan page. conv is tested first, as it may be empty.
  if (conv && conv->conversationType == ChatConst::TeamChatType) return [] { UI::Show<TeamPreviewDialog>(); };
  const bool isWorld = conv && conv->conversationType == ChatConst::WorldChannelChatType;
  return If(conv.has_value(), [isWorld] {
    SocializePanel::Open(isWorld ? SocialPanelTabType::WorldChat : SocialPanelTabType::ClanPage);
  });
}

Way ToTeamChat(Who) {
  return If(IsUnread(ChatConst::TeamChatType), [] { UI::Show<TeamPreviewDialog>(); });
}
Way ToClanChat(Who) {
  return If(IsUnread(ChatConst::ClanChatType), [] { SocializePanel::Open(SocialPanelTabType::ClanPage); });
}

// --- To who waits for an answer ---

template <GroupType kType>
Way ToInvitation(Who sender) {
  // Only the sender's newest invitation of this type counts: once that is read, an older one
  // doesn't bring the hint back.
  const auto invite = TeamInviteHandler::Newest(kType, sender.userid());
  return If(invite && !TeamInviteHandler::IsRead(*invite), [invite] { TeamInviteHandler::Ask(*invite); });
}

// A raccoon that they have driven away wants to be comforted.
Way ToRaccoon(Who victim) {
  const auto sad = CropThieves().GetAllStateNpcStealDataWithSelf({CropStealingState::Failure});
  return If(std::ranges::any_of(
                sad, [&](const auto* theft) { return theft->touser().userid() == victim.userid(); }),
            StealNpcListDialog::ShowDialog);
}

// One of theirs at work here.
Way ToThief(Who owner) {
  for (const ws::NpcStealData& theft : CropThieves().OtherNpcStealDataList())
    if (theft.fromuser().userid() == owner.userid() &&
        CropStealingModule::GetNpcStealDataWithNpcForNpc(theft) == CropStealingState::Stealing)
      return [product = theft.productid()] {
        // The thief is looked up again by its product when the news is followed, since its figure
        // may be gone by then; in that case nothing moves.
        if (const CropStealingNpc* thief = CropThieves().GetOtherCropStealingNpcObject(product))
          CropStealingModule::FocusCropStealingBubbleMove(*thief->object);
      };
  return {};
}

// To their farm, if the player has one to send there.
Way ToRevenge(Who owner) {
  // Without an idle raccoon the Way is empty, and Follow() shows the owner's profile instead.
  return If(CropThieves().GetIdleNpcStealDataWithSelf() != nullptr,
            [owner] { CropStealingModule::TakeRevenge(owner); });
}

// Whoever's it is, on the island in sight.
Way ToChase(Who) {
  // Asked twice: now, to tell whether there is anything to chase, and again when followed, because
  // the thief may have left in between.
  return If(CropThieves().ThiefInSight(), [] {
    if (const CropStealingNpc* thief = CropThieves().ThiefInSight())
      CropStealingModule::FocusCropStealingBubbleMove(*thief->object);
  });
}

// clang-format off
constexpr PeopleNews::Kind kKinds[] = {
    {"",                         "farmhouse", ToPost,    VisitFarm,         "VisitFarm"},
    {"",                         "thumb_up",  Nowhere,   LikeFarm,          "LikeFarm"},
    {"Received_purchase_from",   "coin",      ToPay,     BuyItem,           "BuyItem"},
    {"Received_gift_from",       "gift",      ToPresent, SendGift,          "SendGift"},
    {"Received_order_help_from", "plane",     ToOrder,   HelpOrder,         "HelpOrder", HasOrderFilledBy},
    {"",                         "raccoon",   ToRevenge, StealCrop,         "StealCrop"},
    {"Received_chase_from",      "shield",    ToRaccoon, DriveAwayThief,    "DriveAwayThief"},
    {"Received_chest_from",      "chest",     ToChest,   FilledClanChest,   "FilledClanChest", HasChest},
    {"",                         "star",      Nowhere,   FollowNotice,      "FollowNotice"},
    {"Received_help_from",       "crate",     Nowhere,   ProductHelpNotice, "ProductHelpNotice"},
    {"",                         "raccoon",   Nowhere,   TriggerOthersTrap, "TriggerOthersTrap"},
    {"",                         "shield",    Nowhere,   TriggerSelfTrap,   "TriggerSelfTrap"},
    {"",                         "heart",     Nowhere,   SitTogether,       "SitTogether"},
    {"Received_hunt_from",       "raccoon",   Nowhere,   ChaseTogether,     "ChaseTogether", IsHost},

    {.text = "Received_thief_from", .icon = "raccoon", .way = ToThief, .isCall = true},
    {.text = "Received_call_from", .icon = "raccoon", .way = ToChase, .type = ChaseTogether, .isCall = true},
    {.text = "Received_seat_from", .icon = "heart", .way = [](Who sitter) {
       // The table is constexpr, so Meetings can be fetched only when the function runs.
       return Run::Get<Meetings>().WayToSeat(sitter);
     }, .isCall = true},
    {"Received_finish_from", "hammer", FriendsSite::WayToFinished},
    {"Received_post_from", "bubble", ToPost},
    {"Received_letter_from", "mail", [](Who writer) {
       const auto isTheirs = [&](const ws::SendGiftInfo& letter) {
         return letter.userinfo().userid() == writer.userid();
       };
       return If(std::ranges::any_of(GameManager::SendGiftModule().FriendHelpGiftInfos, isTheirs),
                 GiftInfoDialog::ShowDialog);
     }},
    {.text = "Received_plea_from", .icon = "plane", .way = [](Who friendInNeed) {
       // The plea lapses as soon as the friend's record no longer asks for help.
       return If(GameManager::FriendsDataManager().GetUserInfoEx(friendInNeed.userid()).orderishelp(),
                 [friendInNeed] {
                   GameManager::VisitHomeModule().CallOnPerson(friendInNeed, VisitMode::TradingPostHelp);
                 });
     }, .isCall = true},
    {"Received_request_from", "friends", [](Who stranger) {
       return If(FriendDB::IsAsking(stranger.userid()),
                 [] { FriendDialog::ShowDialog(FriendPageType::FriendRequest, true); });
     }},
    {"Received_yes_from", "heart", [](Who newFriend) {
       return If(FriendDB::IsFriend(newFriend.userid()),
                 [newFriend] { VisitUserHomeDialog::ShowDialog(newFriend); });
     }},
    {.text = "Received_invitation_from",
     .icon = "people",
     .way = ToInvitation<GroupType::Team>,
     .isCall = true},
    {.text = "Received_clan_invitation_from",
     .icon = "people",
     .way = ToInvitation<GroupType::Clan>,
     .isCall = true},
    {"Received_message_from", "chat", [](Who sender) {
       return If(Unread([&](const LocalConv& conv) { return conv.userID == sender.userid(); }).has_value(),
                 [sender] { SocializePanel::ChatWith(sender); });
     }},
    {"Received_team_message_from", "people", ToTeamChat},
    {"Received_clan_message_from", "people", ToClanChat},
    {"Received_mention_from", "chat", ToMention},
    {.text = "Received_clan_plea_from", .icon = "crate", .way = ToClanChat, .isCall = true},
    {"Received_application_from", "people", [](Who applicant) {
       // Lasts while the person stands in the list of applications to the player's own guild.
       const auto waiting = GuildModule::GetGroupApplicationList(GuildModule::GroupID());
       return If(std::ranges::count(waiting, applicant.userid(), &LocalAdminGroupRequest::userID) > 0,
                 [] { CommunityHomeDialog::ShowDialog(GuildHomePanelType::RequestGuild); });
     }},
};
// clang-format on

// These wait on the player's own island.
constexpr auto kAtHome = std::to_array({ToPost, ToPay, ToPresent, ToOrder, ToChest, ToThief});
// There the player finds what many people have done; elsewhere each has a place of their own.
constexpr auto kShared = std::to_array({ToTeamChat, ToMention, ToClanChat, ToThief});

// Anything else that is shown is one and the same thing, however often it is told.
bool IsGift(const PeopleNews& news) { return !news.kind->entry.empty() && news.goods.id != 0; }

// Takes the news by value, because the coroutine can outlive the call that started it. Leaving may
// not have brought the player home; without the second check Follow() could find them still
// visiting and start this task again.
Task<> GoHomeAndFollow(PeopleNews news) {
  co_await GameManager::VisitHomeModule().ExitPerson();
  if (!IsVisiting()) news.Follow();
}

}  // namespace

std::span<const PeopleNews::Kind> PeopleNews::Kinds() { return kKinds; }

// Finds the row for a type from the feed, or null for one that the table doesn't know. Rows
// without an entry are passed over: ChaseTogether stands in two rows, and only the one with an
// entry belongs to the feed.
const PeopleNews::Kind* PeopleNews::InFeed(int type) {
  const auto isIt = [type](const Kind& kind) { return !kind.entry.empty() && int(kind.type) == type; };
  const auto kind = std::ranges::find_if(kKinds, isIt);
  return kind == std::end(kKinds) ? nullptr : kind;
}

// The limit is in seconds: what happened 299 seconds ago is still new, at 300 it no longer is.
bool PeopleNews::IsNew(int64_t time) {
  constexpr int64_t kMoment = 300;
  return DateUtil::NewDate() - time < kMoment;
}

void PeopleNews::Tell(std::string_view text, const ws::UserInfo& who, ItemConf goods, Phrase said,
                      int closer) {
  // The text must be a key of the table; an unknown one is logged and dropped. It must not be
  // empty either: rows known only from the feed have an empty text, and the first of them would
  // match.
  const auto kind = std::ranges::find(kKinds, text, &Kind::text);
  if (kind == std::end(kKinds)) return LogError("there is no news \"{}\"", text);
  const std::string& id = who.userid();
  // Help with a ship that is ready to go gets its own words, but only if no coins come from plane
  // orders filled by the same helper. With coins, what the caller passed in stays.
  if (kind->type == HelpOrder && HasShipFilledBy(who) && PayForOrdersFilledBy(who).num == 0)
    said = LanguageHelper::Text("Received_ship_from");
  if (kind->isCall) closer = Intimacy::GainBy(kind->type, id);  // it can still bring that
  // The names start with this one person, and Add() lengthens the list. A closer of 0 leaves its
  // text empty, which also gives Names() room for a second name.
  Publish(PeopleNews{kind,
                     who,
                     goods,
                     std::move(said),
                     closer ? Intimacy::TextFor(closer, id) : Phrase(),
                     {NicknameOf(who)}});
}

// Kinds outside the feed wait while their Way isn't empty. Those in the feed need an entry of
// their type from this person with status 0, and must first pass isThere if the row has one, so
// help with an order that has already been sent no longer counts.
bool PeopleNews::IsWaiting() const {
  if (kind->entry.empty()) return kind->way(who) != nullptr;
  if (kind->isThere && !kind->isThere(who)) return false;
  const auto entries = GameManager::SocialRecordModule().GetSocialNotifyInfoByType(kind->type);
  return std::ranges::any_of(entries, [&](const ws::SocialNotifyInfo& entry) {
    return entry.status() == 0 && entry.fromuser().userid() == who.userid();
  });
}

// Pairs compare by their first part first: a call from somebody with an intimacy of 5 outweighs
// other news from somebody with 900.
std::pair<bool, int> PeopleNews::Weight() const {
  return {kind->isCall, GameManager::FriendsDataManager().GetIntimacyByFriendId(who.userid())};
}

// Only pieces of one kind are joined. Beyond that, either the way is one of kShared, or the goods
// must match: gifts then join whoever they are from, other news only if they are from the same
// person. Two people who buy the same item make one piece, while letters from two friends stay
// apart.
bool PeopleNews::IsToldWith(const PeopleNews& other) const {
  const bool isSame = goods.id == other.goods.id && (IsGift(*this) || who.userid() == other.who.userid());
  return kind == other.kind && (isSame || std::ranges::count(kShared, kind->way) > 0);
}

// who stays the first person, so Follow() goes by that one, whoever joins later.
void PeopleNews::Add(const PeopleNews& other) {
  if (who.userid() != other.who.userid()) said = {};  // nobody else has said that
  // Five of an item and three more make eight; for other news the number stays as it was first
  // told.
  if (IsGift(*this)) goods.num += other.goods.num;
  for (const std::string& name : other.names)
    if (std::ranges::count(names, name) == 0) names.push_back(name);
}

// Two names fit, or one if the closer text needs the room: Ann, Bob and Cid become "Ann, Bob +1",
// or "Ann +2".
std::string PeopleNews::Names() const {
  const size_t room = closer.empty() ? 2 : 1;  // in a banner
  const size_t named = std::min(names.size(), room);
  const std::string all = fmt::format("{}", fmt::join(names.begin(), names.begin() + named, ", "));
  return names.size() > named ? fmt::format("{} +{}", all, names.size() - named) : all;
}

// Coins for help with orders are counted at the time of asking, so they follow the orders still in
// the list; other news keep the goods they were told with.
ItemConf PeopleNews::Gain() const { return kind->type == HelpOrder ? PayForOrdersFilledBy(who) : goods; }

void PeopleNews::Follow() const {
  // What waits on the player's own island can't be followed from a visit: the player is taken home
  // first, and a copy of the news is followed there.
  if (IsVisiting() && std::ranges::count(kAtHome, kind->way) > 0) return Forget(GoHomeAndFollow(*this));
  // Fetched before anything closes: a call that has lapsed returns here and leaves the player's
  // windows as they are, while other news without a Way go on to the profile.
  const Way way = kind->way(who);
  if (!way && kind->isCall) return;
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  Run::Get<TheUI>().CloseAllUI();
  way ? way() : VisitUserHomeDialog::ShowDialog(who);
}

}  // namespace game
