/*
 * Fills the handbook dialog from the tables and the player's entries. On opening, ShowStart makes
 * one slot for each kind of the bed, found ones first, and each slot asks HandbookModel for its
 * count, its lock and its red point. On closing, the marks for new kinds are cleared.
 */
#include "game/minigames/merge/mushroom/MushBookDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/mushroom/HandbookModel.h"
#include "game/minigames/merge/mushroom/MushroomValues.h"

namespace game {

VIEW(MushroomSlot, View)
VIEW(MushBookDialog, UI::Dialog)

namespace {

const HandbookModel& Handbook() { return Run::Get<HandbookModel>(); }
bool IsFound(const MushroomConf& kind) { return Handbook().CheckHasCollectedByMushroomId(kind.Id); }

// What to pick until it comes. How the withered one comes is in its description.
Phrase WayTo(const MushroomConf& kind) {
  const auto& tables = Run::Get<MushRoomConfDataManager>();
  // Three answers: a kind without an unlock row shows its description, one with nothing left to
  // pick may come, and otherwise the text names the number left and the kind to pick. With 10
  // needed and 4 collected, it says 6.
  const UnlockConf* need = FindValue(tables.UnlockConfs, kind.Id);
  if (!need) return LanguageHelper::Text(kind.Desc);
  const int left = Handbook().GetMissingNum(*need);
  if (left <= 0) return LanguageHelper::Text("mushroom_may_come");
  return LanguageHelper::Format("mushroom_need", left,
                                LanguageHelper::Text(tables.FindMushroom(need->NeedMushroomId)->Name));
}

}  // namespace

void MushroomSlot::SetSlotInfo(const MushroomConf& kind) {
  // The lock goes by whether the kind was ever picked, not by whether it may already grow.
  mask_lock->SetActive(!IsFound(kind));
  text_name->Set(LanguageHelper::Text(kind.Name));
  text_collect->Set(std::to_string(Handbook().GetCollectNumByMushroomId(kind.Id)));
  text_value->Set(std::to_string(MushroomValues::CoinsOf(kind.Value)));
  text_des->Set(LanguageHelper::Text(kind.Desc));
  text_need->Set(WayTo(kind));
  image_mushroom->sprite = image_unknown->sprite = kind.Icon;
  UpdateColorByRarity(kind.Rarity);
  red_point->SetActive(Handbook().GetMushroomIsNew(kind.Id));
}

void MushroomSlot::UpdateColorByRarity(int rarity) {
  text_name->color = MushroomValues::GetNameColorByRarity(rarity);
  shadowImage->color = MushroomValues::GetShadowColorByRarity(rarity);
  bgImage->sprite = MushroomValues::GetBgPathByRarity(rarity);
}

std::vector<MushroomConf> MushBookDialog::KindsInOrder() {
  const auto& tables = Run::Get<MushRoomConfDataManager>();
  std::vector<MushroomConf> kinds;
  // The tables may hold kinds that this bed doesn't have; they are left out here, and so from the
  // total in Found, too.
  for (const auto& [id, kind] : tables.MushConfDic)
    if (std::ranges::count(tables.Map()->Mushrooms, id) > 0) kinds.push_back(kind);
  // Stable, so both halves stay in the order of their ids: with 2 and 4 found out of 1 to 4, the
  // order is 2, 4, 1, 3.
  std::ranges::stable_partition(kinds, IsFound);
  return kinds;
}

std::pair<int, int> MushBookDialog::Found() {
  const std::vector<MushroomConf> kinds = KindsInOrder();
  return {int(std::ranges::count_if(kinds, IsFound)), int(kinds.size())};
}

void MushBookDialog::ShowStart() {
  const auto [found, all] = Found();
  content.Show(KindsInOrder(), &MushroomConf::Id,
               [](MushroomSlot& slot, const MushroomConf& kind) { slot.SetSlotInfo(kind); });
  collectNum->Set(LanguageHelper::Text("Collected_categories") + fmt::format("{}/{}", found, all));
}

// Done on closing rather than on opening, as the slots read these marks for their red points while
// the dialog fills.
void MushBookDialog::CloseStart() { Run::Get<HandbookModel>().SetAllMushroomNotNew(); }

}  // namespace game
