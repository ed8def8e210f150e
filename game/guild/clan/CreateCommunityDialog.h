// Founds a clan, or changes the own one. It stays open until the server has agreed.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/guild/GuildModule.h"
#include "game/guild/clan/GuildAvatarBox.h"
#include "game/socialsdk/groups/GroupRecords.h"
#include "game/ui/Dialog.h"

namespace game {

struct GuildInfoData {
  std::string GuildId;  // empty: it is to be founded
  std::string CommunityName, Describe, GuildAvatarId, Language;
  int entryRule = int(GuildCompetenceType::PermissionOfAnyPerson);

  static GuildInfoData Of(const LocalGroup& clan) {
    return {clan.groupID, clan.groupName, clan.introduction, clan.faceURL, clan.lang, clan.needVerification};
  }
  bool operator==(const GuildInfoData&) const = default;
};

class CreateCommunityDialog : public UI::DialogWith<GuildInfoData> {
 public:
  static constexpr int GuildNameMinLength = 3;

  Part<StateRoot> mode;
  Part<InputField> nameInput, describeInput;
  Part<GuildAvatarBox> avatar;
  Part<Button> avatarBtn, ruleBtn, languageBtn, submitBtn;
  Part<Image> costIcon;
  Part<Text> costNum;
  FIELDS(mode, nameInput, describeInput, avatar, avatarBtn, ruleBtn, languageBtn, submitBtn, costIcon,
         costNum)

  void ShowStart() override;
  void Dismiss() override;

 private:
  bool IsFounding() const { return clan_.GuildId.empty(); }
  bool HasName() const;
  bool HasPlayersName() const;
  void ListenToFields();
  void ShowChoices();
  void Found();
  void Save();

  GuildInfoData clan_;  // as it is edited; the context has it as it was
};

}  // namespace game
