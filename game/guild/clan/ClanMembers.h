// A clan's members: their rows, and what a leader can do with one.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/clan/ClanPickers.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/Dialog.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

class GuildMemberItem : public View {
 public:
  Part<Button> cell;
  Part<StateRoot> look;
  Part<Image> face;
  Part<Text> levelText, nameText, postText, onlineText, leagueScore, helpScore;
  FIELDS(cell, look, face, levelText, nameText, postText, onlineText, leagueScore, helpScore)

  // Shows them at once, the highest rank first, and again when the game server has told their levels.
  static void ShowAll(List<GuildMemberItem> list, std::vector<LocalGroupMember> members);
  void Awake() override;

 private:
  void InitGuildMemberItem(const LocalGroupMember& member);
  LocalGroupMember member_;
};

class GuildMemberBubble : public CommonBaseBubble {
 public:
  Part<Button> visitBtn, manageBtn;
  FIELDS(visitBtn, manageBtn)

  void SetBubbleData(const LocalGroupMember& member);
};

class GuildLimitsEditItem : public ChoiceCell {
 public:
  FIELDS_OF(ChoiceCell)
};

class GuildEditMemberDialog : public UI::DialogWith<LocalGroupMember> {
 public:
  // The president hands out any role; all others only those below their own.
  static std::vector<int> RolesOfferedBy(int ownRole);

  Part<Image> face;
  Part<Text> levelText, nameText, postText;
  List<GuildLimitsEditItem> roles;
  Part<Button> kickOutBtn, saveBtn;
  FIELDS(face, levelText, nameText, postText, roles, kickOutBtn, saveBtn)

  void ShowStart() override;

 private:
  void Choose(int role);
  void Save();
  void Confirm(std::string tipKey, std::function<void()> action);

  int limitsType_ = 0;
};

// Asks the game server for those players' levels and scores, and fills the list again when they are there.
void RefreshWithProfiles(Ref<ListView> list, std::vector<std::string> userIds);

}  // namespace game
