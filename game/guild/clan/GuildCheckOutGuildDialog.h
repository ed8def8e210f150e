// Any clan with its members, and the way into it.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/GuildModule.h"
#include "game/guild/clan/ClanMembers.h"
#include "game/guild/clan/GuildAvatarBox.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

// What a clan says of itself.
class GuildCard : public View {
 public:
  Part<GuildAvatarBox> avatar;
  Part<Text> nameText, describe, members, rule, language;
  Part<Button> idBtn;  // copies it
  FIELDS(avatar, nameText, describe, members, rule, language, idBtn)

  void Show(const LocalGroup& clan);
  void Awake() override;

 private:
  // The id last given to Show; the copy button reads it when clicked.
  std::string groupId_;
};

// An empty GroupId makes the dialog close as soon as it starts.
struct GuildCheckOutGuildDialogContext {
  std::string GroupId;
};

class GuildCheckOutGuildDialog : public UI::DialogWith<GuildCheckOutGuildDialogContext> {
 public:
  static void ShowDialog(const std::string& groupId) { UI::Show<GuildCheckOutGuildDialog>({groupId}); }

  // Goes to "Known" when the clan's answer has come.
  Part<StateRoot> phase;
  Part<GuildCard> card;
  List<GuildMemberItem> memberList;
  Part<AnimatedButton> joinBtn;
  FIELDS(phase, card, memberList, joinBtn)

  void ShowStart() override;

 private:
  // An empty group means that there is no such clan: the player is told and the dialog closes.
  void OnGroupInfoReq(const std::optional<LocalGroupFull>& group,
                      const std::vector<LocalGroupMember>& members);
  void OnClickJoinGuildBtn();
  // The limit itself counts as full: with kClanMemberLimit - 1 members there is still one place.
  bool HasRoom() const { return clan_.memberCount < kClanMemberLimit; }
  bool IsOpenToAll() const {
    return clan_.needVerification == int(GuildCompetenceType::PermissionOfAnyPerson);
  }

  // Filled by OnGroupInfoReq. HasRoom and IsOpenToAll read it, so their results say something
  // about the clan only after that answer.
  LocalGroup clan_;
};

}  // namespace game
