#include "game/minigames/merge/mushroom/MushBookDialog.h"

#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/mushroom/HandbookModel.h"
#include "game/minigames/merge/mushroom/MushroomValues.h"

namespace game {

VIEW(MushroomSlot, View)
VIEW(MushBookDialog, UI::Dialog)

namespace {

const HandbookModel& Handbook() { return Run::Get<HandbookModel>(); }

}  // namespace

void MushroomSlot::SetSlotInfo(const MushroomConf& kind) {
  mask_lock->SetActive(!Handbook().CheckHasCollectedByMushroomId(kind.Id));
  text_name->Set(LanguageHelper::Text(kind.Name));
  text_collect->Set(std::to_string(Handbook().GetCollectNumByMushroomId(kind.Id)));
  text_value->Set(std::to_string(MushroomValues::CoinsOf(kind.Value)));
  text_des->Set(LanguageHelper::Text(kind.Desc));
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
  for (const auto& [id, kind] : tables.MushConfDic)
    if (std::ranges::count(tables.Map()->Mushrooms, id) > 0) kinds.push_back(kind);
  std::ranges::stable_partition(
      kinds, [](const MushroomConf& kind) { return Handbook().CheckHasCollectedByMushroomId(kind.Id); });
  return kinds;
}

void MushBookDialog::ShowStart() {
  const std::vector<MushroomConf> kinds = KindsInOrder();
  const auto found = std::ranges::count_if(
      kinds, [](const MushroomConf& kind) { return Handbook().CheckHasCollectedByMushroomId(kind.Id); });
  content.Show(kinds, &MushroomConf::Id,
               [](MushroomSlot& slot, const MushroomConf& kind) { slot.SetSlotInfo(kind); });
  collectNum->Set(LanguageHelper::Text("Collected_categories") + fmt::format("{}/{}", found, kinds.size()));
}

void MushBookDialog::CloseStart() { Run::Get<HandbookModel>().SetAllMushroomNotNew(); }

}  // namespace game
