// The developers' forms for a clan; players have CreateCommunityDialog.
#include "game/guild/page/ClanForms.h"

#include "engine/core/Utf8.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/guild/GuildModule.h"
#include "game/net/Underway.h"
#include "game/protocol/Social.h"
#include "game/social/SocialViews.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

// Both dialogs keep their edits to themselves and send them in one request, then wait for
// GuildModule::OnAgreed before they close. A refusal thus leaves the form open with everything
// typed. Badge, language and rule are picked in separate windows that report back through
// callbacks.
VIEW(ClanCreateDialog, UI::Dialog)
VIEW(ClanSettingDialog, UI::Dialog)
VIEW(ClanSettingBubble, View)
VIEW(ClanApplyOption, View)

namespace {

constexpr int kShortestName = 5, kLongestName = 16;

// Both limits are allowed: 5 and 16 characters pass, 4 and 17 don't. It shows the tip itself, so a
// caller only has to stop on false.
bool IsNameLong(const std::string& name) {
  const int length = CountCharacters(name);
  if (length >= kShortestName && length <= kLongestName) return true;
  EventTipMessage::ShowTipMessage(
      LanguageHelper::Format("clan_tips_name_length", kShortestName, kLongestName));
  return false;
}

std::vector<AvatarItemVM> AllBadges() {
  // Holding the config in a local keeps it alive while the loop reads from it.
  const auto config = ClanManager::GetConfig();
  std::vector<AvatarItemVM> badges;
  // Every badge is given as unlocked and none as new, so the panel shows no locks or red dots
  // here.
  for (const auto& [address] : config->clanDefaultProfile) badges.push_back({address, true});
  return badges;
}

// The current address is captured by value, as the panel calls back after this function has
// returned. AvatarSelectAction stays empty, which the panel allows.
void ChooseBadge(const std::string& current, std::function<void(const std::string&)> onChange) {
  ClanAvatarDialog::ShowDialog({.GetSelectedAvatar = [current] { return current; },
                                .GetAvatarList = AllBadges,
                                .AvatarChangeAction = std::move(onChange)});
}

}  // namespace

// --- Founding ---

void ClanCreateDialog::ShowStart() {
  const auto config = ClanManager::GetConfig();
  // The first default badge is preselected, so the config must list at least one.
  profile_ = config->clanDefaultProfile.at(0).profile;
  badge->Setup(profile_);
  RefreshLanguageText(LanguageManager::CurrentLang());
  // Only a CustomClanConfig knows a price. With another kind of config the button gets an empty
  // list of costs.
  const auto* custom = dynamic_cast<const CustomClanConfig*>(config.get());
  costBtn->Setup(custom ? custom->createClanSpend : std::vector<ItemConf>(),
                 [] { Toast("resource_not_enough_common"); });
  costBtn->button->busyWhile = [] { return Underway::Has("group.create"); };
  costBtn->OnClickEvent.Add([this] { OnCreateClick(); });
  subscriptions_ += GuildModule::OnAgreed("group.create", [this] { Close(); });
  badgeBtn->onClick.Add([this] {
    // The picker is a window of its own and may answer when this dialog is gone. Ref lets the
    // callback notice that, where a bare this would dangle.
    ChooseBadge(profile_, [self = Ref(this)](const std::string& address) {
      if (!self) return;
      self->profile_ = address;
      self->badge->Setup(address);
    });
  });
  languageBtn->onClick.Add([this] {
    const auto choose = [self = Ref(this)](const std::string& code) {
      if (self) self->RefreshLanguageText(code);
    };
    UI::Show<GuildLanguageDialog>({languageValue_, choose});
  });
}

// Sets the code to be sent and the name on the button together, so they can't differ.
void ClanCreateDialog::RefreshLanguageText(const std::string& code) {
  languageValue_ = code;
  languageBtn->text = GuildModule::GetLanguageName(code);
}

void ClanCreateDialog::OnCreateClick() {
  // An empty name would fail the length test as well; testing it first gives it a message of its
  // own.
  if (inputField->text.empty()) return Toast("rename_null_error");
  if (!IsNameLong(inputField->text)) return;
  sdk::GroupInfo info;
  info.set_groupname(inputField->text);
  info.set_faceurl(profile_);
  info.set_lang(languageValue_);
  // The cast goes to whatever type the message field has, so it needs no change if that type does.
  info.set_grouptype(decltype(info.grouptype())(GroupType::Clan));
  GuildModule::Group().CreateGroup(info);
}

// --- Settings ---

void ClanSettingDialog::ShowStart() {
  // A copy: cancelling leaves the context as it was, and fields that this form doesn't offer, such
  // as pveLimit, go back unchanged with the rest.
  edited_ = dialogContext;
  if (edited_.groupID.empty()) return Close();
  subscriptions_ +=
      GuildModule::Group().listener.onJoinedGroupDeleted.Subscribe([this](const LocalGroup& left) {
        // The settings make no sense once the player is out of this clan; leaving another one
        // doesn't matter.
        if (left.groupID == edited_.groupID) Close();
      });
  subscriptions_ += GuildModule::OnAgreed("group.set.info", [this] {
    Toast("guild_setting_success");
    Close();
  });
  nameInputField->Set(edited_.groupName);
  introductionInputField->Set(edited_.introduction);
  notificationInputField->Set(edited_.notification);
  badgeBtn->onClick.Add([this] {
    ChooseBadge(edited_.faceURL, [self = Ref(this)](const std::string& address) {
      if (!self) return;
      self->edited_.faceURL = address;
      self->RefreshView();
    });
  });
  applyBtn->onClick.Add([this] { ChooseRule(); });
  languageBtn->onClick.Add([this] {
    const auto choose = [self = Ref(this)](const std::string& code) {
      if (!self) return;
      self->edited_.lang = code;
      self->RefreshView();
    };
    UI::Show<GuildLanguageDialog>({edited_.lang, choose});
  });
  settingBtn->onClick.Add([this] { OnSettingClick(); });
  RefreshView();
}

// Offers two rules only. If the clan has some other rule, no row is marked, and that rule stays
// until one of the two is picked.
void ClanSettingDialog::ChooseRule() {
  using enum GuildCompetenceType;
  auto* bubble = CommonBaseBubble::CreateBubble<ClanSettingBubble>(*applyBtn->object);
  const auto choose = [self = Ref(this)](int rule) {
    if (!self) return;
    self->edited_.needVerification = rule;
    self->RefreshView();
  };
  bubble->ShowBubble({int(ApplyNeedVerificationInviteDirectly), int(PermissionOfAnyPerson)},
                     edited_.needVerification, ClanApplyOption::Label, choose);
}

// Leaves the input fields alone on purpose of their content: they hold typed text that isn't in
// edited_ until OnSettingClick, and setting them here would wipe it.
void ClanSettingDialog::RefreshView() {
  badge->Setup(edited_.faceURL);
  applyBtn->text = ClanApplyOption::Label(edited_.needVerification);
  languageBtn->text = GuildModule::GetLanguageName(edited_.lang);
  // A limit of 0 means none; any other value is put into the text as the chapter required.
  limitText->Set(edited_.pveLimit == 0 ? LanguageHelper::Text("no_limit")
                                       : LanguageHelper::Format("chapter_require_format", edited_.pveLimit));
}

void ClanSettingDialog::OnSettingClick() {
  // Tested before anything is copied, so a bad name leaves edited_ untouched. The introduction and
  // the notification are taken as typed.
  if (!IsNameLong(nameInputField->text)) return;
  edited_.groupName = nameInputField->text;
  edited_.introduction = introductionInputField->text;
  edited_.notification = notificationInputField->text;
  GuildModule::Group().SetGroupInfo(edited_);
}

void ClanSettingBubble::ShowBubble(const std::vector<int>& values, int chosen,
                                   std::function<Phrase(int)> textOf, std::function<void(int)> choose) {
  constexpr float kMostSeen = 4.5f;
  Box& list = options->GetBox();
  const float cell = options->cell.y + options->spacing.y;
  // The list grows with its rows up to four and a half. With 70 per row, 2 values take 140 and 10
  // values take 315, which cuts the fifth row in half.
  list.SetSize({list.Size().x, std::min(kMostSeen, float(values.size())) * cell});
  // Everything is captured by value, since the rows are drawn and tapped after this method has
  // returned.
  options.Show(values, [=, this](ChoiceCell& row, int value) {
    row.label->Set(textOf(value));
    row.Offer(value == chosen, [=, this] {
      // The choice is reported first, because closing may end the bubble that holds this callback.
      choose(value);
      CloseBubble();
    });
  });
}

// The number becomes part of the text key, so 2 looks up "clan_apply_setting_2". A new rule needs
// a text under its own number.
Phrase ClanApplyOption::Label(int entryRule) {
  return LanguageHelper::Text(fmt::format("clan_apply_setting_{}", entryRule));
}

}  // namespace game
