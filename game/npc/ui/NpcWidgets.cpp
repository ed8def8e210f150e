/*
 * Supplies what the worker windows share: an item count, a button with a price or a refusal, and
 * displays of skills and level values. On the button, SetData() and SetLocked() only draw, while
 * OfferLevel() also binds the tap. Skill displays are drawn from the data passed in and don't
 * follow it, so their owner calls them again after a change. The purse listens for changes itself.
 */
#include "game/npc/ui/NpcWidgets.h"

#include "game/config/language/LanguageHelper.h"
#include "game/items/CommonItemBubble.h"
#include "game/items/ItemCells.h"
#include "game/npc/development/NpcDevelopmentInfo.h"
#include "game/npc/ui/NpcLevelUpTipDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(NpcPurse, View)
VIEW(NpcUpgradeBtn, View)
VIEW(SkillButton, View)
VIEW(SkillItem, View)

namespace {

Phrase Green(Phrase text) { return Phrase::Colored("#1e9d01", std::move(text)); }
std::string Worth(int number, SkillType value) {
  return fmt::format("{}{}", number, value == SkillType::Rate ? "%" : "");
}

// Why the worker can't have a next level whatever the player pays; empty when they can.
Phrase Obstacle(int npcId) {
  // Being unlocked is tested first, so a locked worker's button names the level that is needed. A
  // null next level is what counts as the maximum.
  const NpcDevelopmentModule& workers = GameManager::NpcDevelopmentModule();
  if (!workers.CheckNpcUnlock(npcId))
    return LanguageHelper::Format("unlock_lv", workers.GetNpcInfoData(npcId)->unlockLevel);
  return workers.GetNpcNextLevelPiece(npcId) ? Phrase() : LanguageHelper::Text("Max_level");
}

}  // namespace

NpcDevelopmentModule& Workers() { return GameManager::NpcDevelopmentModule(); }

// --- The purse ---

void NpcPurse::Start() {
  // Without an item the purse stays inert, with no listener and no click.
  if (itemId == 0) return;
  const auto show = [this] { count->Set(std::to_string(GameManager::PlayerData().GetItemNum(itemId))); };
  show();
  Listen<PlayerDataChangeEvent>(show);
  icon->sprite = ItemArt::GetItemSprite(itemId);
  button->onClick.Add([this] { OnClickResourceBtn(); });
}

void NpcPurse::OnClickResourceBtn() const {
  if (itemId == kDiamondKey || itemId == kCrystalKey)
    RechargeStoreDialog::ShowDialog(false, ShopItemTypeOf(itemId));
  else
    CommonBaseBubble::Open<CommonItemBubble>(*object, itemId, CommonBaseBubble::Side::Down);
}

// --- The button ---

void NpcUpgradeBtn::SetData(const std::vector<ItemConf>& price, bool isFirst) {
  look->SetCurrentState("Open");
  // A free upgrade gets the unlock wording too. Callers with other words set labelText after this
  // call.
  labelText->Set(LanguageHelper::Text(isFirst || price.empty() ? "npc_btn_unlock" : "upgrade"));
  costs.Show(price, &NpcUpButItem::SetRewardItemInfo);
}

void NpcUpgradeBtn::SetLocked(Phrase reason) {
  // The click is left as it was: OfferLevel() binds one that explains the refusal, while
  // NpcSkillDialog clears it beforehand.
  look->SetCurrentState("Locked");
  lockText->Set(std::move(reason));
}

void NpcUpgradeBtn::OfferLevel(int npcId) {
  const Phrase obstacle = Obstacle(npcId);
  obstacle.empty() ? ShowPrice(npcId) : SetLocked(obstacle);
  const bool isHired = Workers().CheckNpcInit(npcId);
  button->costs = !isHired;  // the next levels are explained first
  button->SetAbout(npcId);
  // The obstacle is worked out again at the tap, since the worker may have changed after the
  // drawing. isHired stays as drawn, so after hiring OfferLevel() has to run again before a tap
  // opens the dialog.
  button->onClick.Set([npcId, isHired] {
    const Phrase obstacle = Obstacle(npcId);
    if (!obstacle.empty()) return EventTipMessage::ShowTipMessage(obstacle);
    isHired ? NpcLevelUpTipDialog::ShowDialog(npcId) : NpcLevelUpTipDialog::LevelUp(npcId);
  });
}

// The window behind the button asks whether to train. Here the player only reads what that takes.
void NpcUpgradeBtn::ShowPrice(int npcId) {
  // Dereferenced unchecked, because OfferLevel() comes here only when Obstacle() is empty and a
  // next level therefore exists.
  const std::vector<ItemConf>& costs = Workers().GetNpcNextLevelPiece(npcId)->costs;
  const bool isFirst = !Workers().CheckNpcInit(npcId);
  SetData(costs, isFirst);
  // SetData() has already set Open, which stays for hiring and for free levels.
  if (costs.empty() || isFirst) return;
  look->SetCurrentState("Explained");
  labelText->Set(LanguageHelper::Text("npc_price_upgrade"));
}

// --- Skills ---

std::vector<ws::SkillInfo> SkillsOf(const NpcInfoAllData& npc) {
  std::vector skills{NpcConf().GetBaseSkillInfo(npc.id, npc.currentLevel)};
  skills.insert(skills.end(), npc.skillInfos.begin(), npc.skillInfos.end());
  return skills;
}

void SkillButton::SetSkillButton(const NpcInfoAllData& npc, const ws::SkillInfo& skill) {
  // Killing the tween can leave the icon anywhere between 1 and 1.2, so the scale is reset before
  // the button is drawn again.
  pulse_.Kill();
  skillIcon->object->SetLocalScale(1);
  const int needed = NpcConf().GetNpcSkillUnlockLevel(npc.id, TypeOf(skill), 1);
  const auto show = [this](std::string_view state, Phrase label) {
    look->SetCurrentState(state);
    skillSchedule->Set(std::move(label));
  };
  if (TypeOf(skill) == SkillType::ComingSoon) return show("ComingSoon", {});
  skillIcon->sprite = NpcDevelopmentInfo::GetSkillNpcIcon(npc.id, skill);
  // The order of the cases decides: Base is never Locked, and the worker's level comes before the
  // skill's. If a skill needs worker level 4, it is Locked at 3; from 4 it is Learnable while its
  // own level is 0, then Learned. IsLearnable() compares these state names.
  if (TypeOf(skill) == SkillType::Base)
    show("Learned", fmt::format("{}/{}", skill.skilllevel(), NpcConf().GetNpcSkillBaseLevelMax(npc.id)));
  else if (npc.currentLevel < needed)
    show("Locked", LanguageHelper::Format("level_lv", needed));
  else if (skill.skilllevel() == 0)
    show("Learnable", LanguageHelper::Text("npc_skill_learn"));
  else
    show("Learned", LanguageHelper::Format("level_lv", skill.skilllevel()));
}

void SkillButton::Pulse() {
  // Repeats until SetSkillButton() kills it, so it has to be started after that call.
  pulse_ = Tween::Scale(skillIcon->object, 1.2f, 1,
                        {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}

void SkillItem::ShowName(const NpcInfoAllData& npc, SkillType value) {
  skillIcon->sprite = NpcDevelopmentInfo::GetSkillNpcIcon(npc.id, MakeSkillInfo(value, 0));
  skillName->Set(NpcDevelopmentInfo::GetSkillName(npc, value));
}

void SkillItem::SetSkillItem(const NpcInfoAllData& npc, SkillType value) {
  ShowName(npc, value);
  const ws::SkillInfo skill = MakeSkillInfo(value, 0);
  const int now = NpcDevelopmentModule::GetSkillValue(npc, skill),
            gain = NpcDevelopmentModule::GetNpcNextSkillDesc(npc, skill) - now;
  // With 10 now and 15 next the gain is 5, shown as 10 +5 if the worker can level up. From 0 the
  // gain stands alone and skips that check.
  const bool showsGain =
      gain > 0 && (now == 0 || GameManager::NpcDevelopmentModule().CheckNpcLevelup(npc.id));
  skillDescription->Set(Phrase(now > 0 ? Worth(now, value) : "") +
                        (showsGain ? Green(" +" + Worth(gain, value)) : ""));
}

void SkillItem::SetNextLevel(const NpcInfoAllData& npc, SkillType value) {
  ShowName(npc, value);
  const ws::SkillInfo skill = MakeSkillInfo(value, 0);
  const int now = NpcDevelopmentModule::GetSkillValue(npc, skill),
            next = NpcDevelopmentModule::GetNpcNextSkillDesc(npc, skill);
  const auto at = [value](int level, int worth) {
    return LanguageHelper::Format("named_notice", LanguageHelper::Format("level_lv", level),
                                  Worth(worth, value));
  };
  const Phrase present = npc.currentLevel > 0 ? at(npc.currentLevel, now) : Phrase();
  // At level 3 worth 10, with 15 next, this gives level 3 with 10, the arrow, then level 4 with 15
  // in green. At level 0 the present is empty and the arrow goes too. Without an improvement only
  // the present is left.
  skillDescription->Set(next <= now ? present
                                    : present + (present.empty() ? "" : " → ") +
                                          Green(at(npc.currentLevel + 1, next)));
}

}  // namespace game
