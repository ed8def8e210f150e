/*
 * Turns chat messages, cards and member names into the words shown to the player, and reads the
 * list of languages. GetContentText chooses a phrase by the message's type; notices about a member
 * are first decoded by MemberIn and named by NameOf. DefaultSocialLocalizationImpl wraps the same
 * text as a plain string without the no-tag marks, and GetQuoteText builds its excerpt on that.
 */
#include "game/guild/bridge/SocialTexts.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/Utf8.h"
#include "game/config/language/LanguageHelper.h"
#include "game/protocol/Bounds.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/groups/GroupRoleUtil.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {
namespace {

// The member whom a notice is about. Nothing when it can't be read.
template <class Notice>
std::optional<sdk::GroupMemberFullInfo> MemberIn(const MsgStruct& message,
                                                 const sdk::GroupMemberFullInfo& (Notice::*member)() const) {
  // Empty content is passed over silently; only content that is there but can't be used gets
  // logged.
  if (message.content.empty()) return {};
  Notice notice;
  // Failed Base64 becomes an empty string, which yields a notice without user info, so it ends in
  // the error below like other unreadable content.
  if (notice.ParseFromString(FromBase64(message.content).value_or("")) && (notice.*member)().has_userinfo()) {
    // Comes before the return, so that the copy handed out is taken from the bounded notice.
    Bound(notice);
    return (notice.*member)();
  }
  LogError("a notice of type {} names no member", message.contentType);
  return {};
}

// The notice itself may be the first that is heard of them.
std::string NameOf(const sdk::GroupMemberFullInfo& member) {
  const std::string& id = member.userinfo().userid();
  const std::string name = ChatViewExt::GetMemberName(id);
  // GetMemberName gives back the id when nothing is stored, and that equality is the sign to try
  // the notice's nickname. For id "42" and nickname "Ann" the result is "Ann"; with an empty
  // nickname it stays "42".
  return name == id && !member.userinfo().nickname().empty() ? member.userinfo().nickname() : name;
}

}  // namespace

Phrase ChatViewExt::GetContentText(const MsgStruct& message) {
  const auto aboutSender = [&](const char* key) {
    return LanguageHelper::Format(key, GetMemberName(message.sendID));
  };
  switch (message.contentType) {
    case sdk::AtText:
      return message.atElem.value_or(AtElem()).text;
    case sdk::Quote:
      return message.quoteElem.value_or(QuoteElem()).text;
    case sdk::Card:
      return GetCardContent(message.chatCardElem.value_or(ChatCardElem()));
    case sdk::Revoke:
      return SocialHelper::IsSelf(message.sendID) ? LanguageHelper::Text("chat_noti_revoke_own")
                                                  : aboutSender("chat_noti_revoke");
    case Constant::RevokeV3:
      return LanguageHelper::Format("chat_noti_revoke", message.sendID);
    case Constant::DeleteV3:
      return {};
    case sdk::FriendAddedNotification:
      return LanguageHelper::Text("chat_noti_friend_added");
    case sdk::GroupCreatedNotification:
      return LanguageHelper::Text("group_chat_creat_success");
    case sdk::GroupInfoSetNotification:
      return LanguageHelper::Text("chat_noti_group_updated");
    case sdk::MemberQuitNotification:
      return aboutSender("chat_noti_member_quit");
    case sdk::GroupOwnerTransferredNotification:
      return aboutSender("chat_noti_transfer");
    case sdk::MemberKickedNotification:
      return aboutSender("chat_noti_kicked");
    case sdk::MemberInvitedNotification:
      return aboutSender("chat_noti_invited");
    case sdk::MemberEnterNotification: {
      const auto member = MemberIn(message, &sdk::MemberEnterMsg::entrantuser);
      return member ? LanguageHelper::Format("chat_noti_joined", NameOf(*member)) : Phrase();
    }
    case Constant::MemberRoleUpdateNotification: {
      const auto member = MemberIn(message, &sdk::MemberRoleUpdateMsg::changeuser);
      // The check for an empty list has to come before roleinfos(0), which needs at least one
      // entry.
      if (!member || member->roleinfos().empty()) return {};
      return LanguageHelper::Format("chat_noti_role_update", NameOf(*member),
                                    GroupRoleUtil::GetRoleName(member->roleinfos(0)));
    }
    default:
      // Types without a case of their own show their content as it stands.
      return message.content;
  }
}

Phrase ChatViewExt::GetCardContent(const ChatCardElem& card) {
  if (card.Type() == ChatCardType::BattleTeam) return LanguageHelper::Text("chat_card_team");
  return fmt::format("[Card-{}]", EnumName(card.Type()));
}

std::string ChatViewExt::Excerpt(std::string_view text, int letters) {
  constexpr char32_t kFirstWide = 0x2E80;
  // Characters from kFirstWide on cost two letters, the others one. The last one may overshoot:
  // with 3 letters and wide text, the count goes 3, 1, -1, so two characters are taken. Whole
  // characters are read, so the cut doesn't split a UTF-8 sequence.
  size_t at = 0;
  while (at < text.size() && letters > 0) letters -= NextCharacter(text, at) < kFirstWide ? 1 : 2;
  // The ellipsis is added only when something was left out, and comes on top of the allowed width.
  return std::string(text.substr(0, at)) + (at < text.size() ? "…" : "");
}

std::string ChatViewExt::GetQuoteText(const MsgStruct& message) {
  constexpr int kLetters = 48;
  // The text is taken without its no-tag marks, which would otherwise use up letters. The sender's
  // name and the colon count towards the 48 too.
  return Excerpt(
      GetMemberName(message.sendID) + ": " + DefaultSocialLocalizationImpl().GetContentText(message),
      kLetters);
}

// Not only those of the clan: who has just left it, and a friend, have a name too.
std::string ChatViewExt::GetMemberName(const std::string& userId) {
  const LocalUser user = UserDB::GetUserInfo(userId, true);
  // An updateTime of 0 marks a user of whom nothing is stored. The player's own record is used
  // regardless of it.
  return user.updateTime > 0 || user.IsSelf() ? user.DisplayName() : userId;
}

Phrase DefaultSocialLocalizationImpl::Get(std::string_view key, const std::vector<Phrase>& arguments) const {
  // Checked first, so that an unknown key gives an empty phrase. Without arguments the text is
  // returned unfilled, with any placeholders still in it.
  if (!LanguageHelper::TextIsExist(key)) return {};
  if (arguments.empty()) return LanguageHelper::Text(key);
  return LanguageHelper::Fill(LanguageHelper::Text(key),
                              std::vector<LanguageHelper::Argument>(arguments.begin(), arguments.end()));
}

std::string DefaultSocialLocalizationImpl::GetContentText(const MsgStruct& message) const {
  std::string text = ChatViewExt::GetContentText(message);
  // The position isn't moved on after an erase, because the following text has slid into it; two
  // marks in a row are therefore both found.
  for (size_t at = 0; (at = text.find(Phrase::kNoTag, at)) != text.npos;)
    text.erase(at, Phrase::kNoTag.size());
  return text;
}

// Without the built-in file the list simply stays empty; JSON that can't be read is logged as
// well.
LangManifest::LangManifest() {
  std::map<std::string, std::vector<LangData>> file;
  if (const std::optional<std::string> json = Files::BuiltIn("Languages/manifest.json"))
    if (const std::string error = FromJson(*json, file, "manifest.json"); !error.empty())
      LogError("{}", error);
  // If the file has no such key, the map's operator[] creates an empty list, so this needs no
  // check.
  languages = file["languages"];
}

std::string LangManifest::GetLanguageStr(std::string_view code) const {
  const auto found = std::ranges::find(languages, code, &LangData::code);
  return found == languages.end() ? "" : found->name;
}

}  // namespace game
