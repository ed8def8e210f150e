/*
 * Founds a clan or edits one with the same form, depending on whether the context brings a
 * GuildId. The context stays as the starting point while clan_ takes every edit, and comparing the
 * two tells whether there is anything to save or lose. Field handlers and pickers write into
 * clan_, and ShowChoices brings the buttons and the emblem in line with it. Founding checks level
 * and price first. The window closes itself once the server agrees to the request.
 */
#include "game/guild/clan/CreateCommunityDialog.h"

#include "engine/core/Random.h"
#include "engine/core/Utf8.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/config/records/ItemConf.h"
#include "game/guild/clan/ClanPickers.h"
#include "game/net/Underway.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/Social.h"
#include "game/rules/ChatConst.h"
#include "game/rules/Names.h"
#include "game/shell/GameManager.h"
#include "game/social/SocialViews.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/users/UserDB.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(CreateCommunityDialog, UI::Dialog)

namespace {

// A new clan and a changed one are told in different messages.
template <class Info>
Info Described(const GuildInfoData& clan) {
  // Covers what both messages set in the same way. The callers add the entry rule, which is a
  // plain field in one and a message in the other.
  Info info;
  info.set_groupname(clan.CommunityName);
  info.set_introduction(clan.Describe);
  info.set_faceurl(clan.GuildAvatarId);
  info.set_lang(clan.Language);
  return info;
}

}  // namespace

bool CreateCommunityDialog::HasName() const {
  // Counts characters and not bytes: "Åsa" has 3, though it takes 4 bytes in UTF-8.
  return CountCharacters(clan_.CommunityName) >= GuildNameMinLength;
}

// A clan keeps its name when its leader takes the same one later.
bool CreateCommunityDialog::HasPlayersName() const {
  return clan_.CommunityName != dialogContext.CommunityName &&
         clan_.CommunityName == UserDB::GetUserInfo(SocialHelper::UserId()).nickname;
}

void CreateCommunityDialog::ShowStart() {
  // The random emblem and the language go into the context and not just into clan_, so they do not
  // count as edits, and an untouched form closes without a question.
  if (dialogContext.GuildId.empty()) {
    const auto& emblems = GuildAvatar::kAvatarList;
    dialogContext.GuildAvatarId =
        std::to_string(emblems[size_t(Run::Get<Random>().Range(0, int(emblems.size())))]);
    dialogContext.Language = LanguageManager::CurrentLang();
  }
  clan_ = dialogContext;
  mode->SetCurrentState(IsFounding() ? "Create" : "Edit");
  submitBtn->text = LanguageHelper::Text(IsFounding() ? "clan_found" : "clan_save");
  const ItemConf cost = GuildModule::CreateGuildCostItem();
  costIcon->sprite = ItemArt::GetItemSprite(cost.id);
  costNum->Set(std::to_string(cost.num));
  nameInput->Set(clan_.CommunityName);
  describeInput->Set(clan_.Describe);
  // The handlers come after the fields are filled, so the first filling does not pass for typing.
  ListenToFields();
  ShowChoices();

  // Nothing closes the window before this, so after a refusal the player still has what was typed.
  subscriptions_ += GuildModule::OnAgreed(IsFounding() ? "group.create" : "group.set.info", [this] {
    Toast(IsFounding() ? "guild_tip_window_create_successes_label" : "guild_tip_window_eidt_save_label");
    Close();
  });
}

void CreateCommunityDialog::ListenToFields() {
  nameInput->onChanged.Add([this](const std::string& typed) {
    clan_.CommunityName = CleanName(typed);
    if (clan_.CommunityName != typed)
      EventTipMessageOnce::ShowTipMessage(LanguageHelper::Text("clan_name_signs"));
    // The field shows the cleaned name, which is the one that will be sent.
    nameInput->Set(clan_.CommunityName);
    ShowChoices();
  });
  nameInput->onEnd.Add([this](const std::string& name) {
    if (Gone()) return;  // the whole window goes, as when the game signs in anew
    // Not while somebody types: the name may go on, as in "Annas-Farm".
    if (HasPlayersName()) {
      nameInput->Set("");
      return Toast("clan_name_is_yours");
    }
    // An empty field brings no complaint, as the player may only have passed through it.
    if (!name.empty() && !HasName()) Toast("guild_tip_window_create_language_label");
  });
  describeInput->onChanged.Add([this](const std::string& text) { clan_.Describe = text; });
  avatarBtn->onClick.Add([this] {
    // The picker may outlast this dialog, so the callback holds a Ref and does nothing once the
    // dialog is gone.
    const auto choose = [self = Ref(this)](int id) {
      if (!self) return;
      self->clan_.GuildAvatarId = std::to_string(id);
      self->ShowChoices();
    };
    UI::Show<GuildAvatarEditDialog>({clan_.GuildAvatarId, choose});
  });
  languageBtn->onClick.Add([this] {
    // This comes on every way out of the picker, so it may bring the same code again, which
    // changes nothing.
    const auto choose = [self = Ref(this)](const std::string& code) {
      if (!self) return;
      self->clan_.Language = code;
      self->ShowChoices();
    };
    UI::Show<GuildLanguageDialog>({clan_.Language, choose});
  });
  ruleBtn->onClick.Add([this] {
    using enum GuildCompetenceType;
    // Switches between two rules. Any value other than PermissionOfAnyPerson turns into it at the
    // first tap.
    clan_.entryRule =
        int(clan_.entryRule == int(PermissionOfAnyPerson) ? ApplicationRequired : PermissionOfAnyPerson);
    ShowChoices();
  });
  submitBtn->busyWhile = [] { return Underway::Has("group.create"); };
  submitBtn->onClick.Add([this] {
    // The length is checked here as well as for the grey look, so that a tap can tell the reason.
    if (!HasName()) return Toast("create_condition_name");
    if (HasPlayersName()) return;  // a quick tap, which comes before the typing ends and tells so
    IsFounding() ? Found() : Save();
  });
}

void CreateCommunityDialog::ShowChoices() {
  avatar->SetGuildAvatar(clan_.GuildAvatarId);
  ruleBtn->text = GuildModule::GetGuildLimitLanguageKey(clan_.entryRule);
  languageBtn->text = GuildModule::GetLanguageName(clan_.Language);
  // Looks only at the length. The player's own nickname is dealt with when typing ends and at the
  // tap.
  submitBtn->grey = !HasName();
}

// The server takes the price, and tells the game.
void CreateCommunityDialog::Found() {
  // The level goes before the price: at level 4 with 5 needed, the message names 5 and the price
  // is not looked at.
  if (const int level = GuildModule::CreateGuildUnlockLevel(); GameManager::PlayerData().Level() < level)
    return EventTipMessage::ShowTipMessage(LanguageHelper::Format("level_unlock", level));
  if (!MissingResources::IsResourceEnough({GuildModule::CreateGuildCostItem()})) return;
  auto info = Described<sdk::GroupInfo>(clan_);
  info.set_needverification(clan_.entryRule);
  // The cast takes its type from the message's own getter, so it fits whichever type the field
  // has.
  info.set_grouptype(decltype(info.grouptype())(GroupType::Clan));
  GuildModule::Group().CreateGroup(info);
}

void CreateCommunityDialog::Save() {
  // Without a change there is no request, and so no toast about saving either.
  if (clan_ == dialogContext) return Close();
  auto info = Described<sdk::GroupInfoForSet>(clan_);
  info.set_groupid(clan_.GuildId);
  // The rule is wrapped in a message of its own here, and touching it marks it as present even
  // when the value is 0.
  info.mutable_needverification()->set_value(clan_.entryRule);
  GuildModule::Group().SetGroupInfo(info);
}

void CreateCommunityDialog::Dismiss() {
  // Only edits that would be lost raise the question, and on no they stay in the open form.
  if (clan_ == dialogContext) return Close();
  TextTipDialog::ShowDialog("notice", "guild_tip_window_create_save_label", [self = Ref(this)] {
    if (self) self->Close();
  });
}

}  // namespace game
