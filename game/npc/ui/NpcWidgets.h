// What the windows about a worker have in common.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/items/ItemCells.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/protocol/GameFwd.h"

namespace game {

NpcDevelopmentModule& Workers();

// How many the player has of one item, as that changes. A tap tells where more is to be had.
class NpcPurse : public View {
 public:
  int itemId = 0;
  Part<Button> button;
  Part<Image> icon;
  Part<Text> count;
  FIELDS(itemId, button, icon, count)

  void Start() override;

 private:
  void OnClickResourceBtn() const;
};

// A button with what it costs, or with the reason why it can't be had.
class NpcUpgradeBtn : public View {
 public:
  Part<StateRoot> look;
  Part<Button> button;
  Part<Text> labelText, lockText;
  Cells<NpcUpButItem> costs;
  FIELDS(look, button, labelText, lockText, costs)

  // `isFirst`: hiring or learning, instead of improving.
  void SetData(const std::vector<ItemConf>& price, bool isFirst);
  void SetLocked(Phrase reason);
  // The worker's next level; a tap asks the player, or tells why not.
  void OfferLevel(int npcId);

 private:
  void ShowPrice(int npcId);
};

// A skill with its level, or with the level that brings it. The Base skill shows the target.
class SkillButton : public View {
 public:
  Part<StateRoot> look;
  Part<Button> button;
  Part<Image> skillIcon;
  Part<Text> skillSchedule;
  FIELDS(look, button, skillIcon, skillSchedule)

  void SetSkillButton(const NpcInfoAllData& npc, const ws::SkillInfo& skill);
  bool IsLearnable() const { return look->CurrentStateName() == "Learnable"; }
  void Pulse();

 private:
  Tween pulse_;
};

// The Base skill, then those that can be learnt.
std::vector<ws::SkillInfo> SkillsOf(const NpcInfoAllData& npc);

// A value that comes with the level, and what the next one adds.
class SkillItem : public View {
 public:
  Part<Image> skillIcon;
  Part<Text> skillName, skillDescription;
  FIELDS(skillIcon, skillName, skillDescription)

  // What can be had now is added in green.
  void SetSkillItem(const NpcInfoAllData& npc, SkillType value);
  // As it is, and as it will be.
  void SetNextLevel(const NpcInfoAllData& npc, SkillType value);

 private:
  void ShowName(const NpcInfoAllData& npc, SkillType value);
};

}  // namespace game
