#include "game/social/feed/PeopleNews.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/guild/SocializePanel.h"
#include "game/guild/clan/CommunityHomeDialog.h"
#include "game/guild/teams/TeamHallDialog.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/guild/teams/TeamPreviewDialog.h"
#include "game/rules/ChatConst.h"
#include "game/rules/SocialRules.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialMessageBoardModule.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/feed/MessageBoardDialog.h"
#include "game/social/feed/SocialNotifyPanel.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/gifts/GiftDialogs.h"
#include "game/social/profile/VisitUserHomeDialog.h"
#include "game/socialsdk/chat/ChatDbUtil.h"

namespace game {
namespace {

using enum SocialNotifyType;
using Who = const ws::UserInfo&;

template <SocialNotifyType type>
void Follow(Who sender) {
  FollowNews(type, sender);
}

// Of those that the player hasn't read.
std::optional<LocalConv> Unread(const std::function<bool(const LocalConv&)>& isMeant) {
  for (const LocalConv& conv : ConversationDBUtil::GetAllLocalConversationList())
    if (conv.unreadCount > 0 && isMeant(conv)) return conv;
  return {};
}
std::optional<LocalConv> UnreadOf(int sessionType) {
  return Unread([=](const LocalConv& conv) { return conv.conversationType == sessionType; });
}
std::optional<LocalConv> UnreadWithMention() {
  return Unread([](const LocalConv& conv) { return conv.groupAtType != 0; });
}

void OpenMention(Who) {
  const auto conv = UnreadWithMention();
  if (conv && conv->conversationType == ChatConst::TeamChatType) return void(UI::Show<TeamPreviewDialog>());
  const bool isWorld = conv && conv->conversationType == ChatConst::WorldChannelChatType;
  SocializePanel::Open(isWorld ? SocialPanelTabType::WorldChat : SocialPanelTabType::ClanPage);
}

std::optional<LocalGroupInvite> InviteOf(Who sender) {
  const auto invite = TeamInviteHandler::Newest();
  return invite && invite->inviterUserID == sender.userid() ? invite : std::nullopt;
}

// clang-format off
constexpr PeopleNews::Kind kKinds[] = {
    // These are in the feed, too.
    {"Received_visit_from",      "farmhouse", Follow<VisitFarm>},
    {"Received_like_from",       "thumb_up",  Follow<LikeFarm>},
    {"Received_purchase_from",   "coin",      Follow<BuyItem>},
    {"Received_gift_from",       "gift",      Follow<SendGift>},
    {"Received_order_help_from", "plane",     Follow<HelpOrder>},
    {"Received_raccoon_from",    "raccoon",   Follow<StealCrop>},
    {"Received_chase_from",      "shield",    Follow<DriveAwayThief>},
    {"Received_follow_from",     "star",      Follow<FollowNotice>},
    {"Received_help_from",       "crate",     Follow<ProductHelpNotice>},
    {"Received_trap_from",       "raccoon",   Follow<TriggerOthersTrap>},
    {"Received_prey_from",       "shield",    Follow<TriggerSelfTrap>},

    {"Received_post_from", "bubble",
     [](Who) { MessageBoardDialog::ShowDialog(); },
     [](Who) { return GameManager::SocialMessageBoardModule().IfHaveUnReadMessage(); }},
    {"Received_letter_from", "mail",
     [](Who) { GiftInfoDialog::ShowDialog(); },
     [](Who) { return !GameManager::SendGiftModule().FriendHelpGiftInfos.empty(); }},
    {"Received_plea_from", "plane",
     [](Who friendInNeed) { GameManager::VisitHomeModule().CallOnPerson(friendInNeed); },
     [](Who friendInNeed) { return GameManager::FriendsDataManager().GetUserInfoEx(friendInNeed.userid()).orderishelp(); }},

    {"Received_request_from", "friends",
     [](Who) { FriendDialog::ShowDialog(FriendPageType::FriendRequest, true); },
     [](Who stranger) { return FriendDB::IsAsking(stranger.userid()); }},
    {"Received_yes_from", "heart", [](Who newFriend) { VisitUserHomeDialog::ShowDialog(newFriend); }},

    {"Received_invitation_from", "people",
     [](Who) { UI::Show<TeamHallDialog>(); },
     [](Who sender) { return InviteOf(sender) && !TeamInviteHandler::IsRead(*InviteOf(sender)); }},

    {"Received_message_from", "chat", SocializePanel::ChatWith,
     [](Who sender) { return Unread([&](const LocalConv& conv) { return conv.userID == sender.userid(); }).has_value(); }},
    {"Received_team_message_from", "chat",
     [](Who) { UI::Show<TeamPreviewDialog>(); },
     [](Who) { return UnreadOf(ChatConst::TeamChatType).has_value(); }},
    {"Received_mention_from", "chat", OpenMention, [](Who) { return UnreadWithMention().has_value(); }},
    {"Received_clan_plea_from", "crate",
     [](Who) { SocializePanel::Open(SocialPanelTabType::ClanPage); },
     [](Who) { return UnreadOf(ChatConst::ClanChatType).has_value(); }},
    {"Received_application_from", "people",
     [](Who) { CommunityHomeDialog::ShowDialog(GuildHomePanelType::RequestGuild); },
     [](Who) { return GameManager::GuildModule().GetGuildApplicationRedPoint() > 0; }},
};
// clang-format on

}  // namespace

std::span<const PeopleNews::Kind> PeopleNews::Kinds() { return kKinds; }

bool PeopleNews::IsNew(int64_t time) {
  constexpr int64_t kMoment = 300;
  return DateUtil::NewDate() - time < kMoment;
}

void PeopleNews::Tell(std::string_view text, const ws::UserInfo& who, ItemConf goods) {
  const auto kind = std::ranges::find(kKinds, text, &Kind::text);
  if (kind == std::end(kKinds)) return LogError("there is no news \"{}\"", text);
  Publish(PeopleNews{kind, who, goods});
}

}  // namespace game
