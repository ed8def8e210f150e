/*
 * Shows won rewards, either through the chest animation or in a dialog where the player may have
 * to choose some of them. In that dialog ShowStart sets the texts and the layout, each tap changes
 * picked_, and ShowRewards redraws the cells and swaps the buttons to match. SendDraw gathers the
 * result and hands it to the action, at most once.
 */
#include "game/events/RewardDialogs.h"

#include "engine/core/Log.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(RewardOptionalItem, View)
VIEW(ResourceWheelOptionalRewardDialog, UI::Dialog)

void FitRewardRow(ListView& rewards, size_t count) {
  // With cells of 160, a gap of 10 and a margin of 20, three rewards take 3 * 170 - 10 + 40 = 540.
  // From the sixth on the width stays that of five, and the rest has to be scrolled to.
  constexpr float kMostInView = 5;
  const float shown = std::min(kMostInView, float(count)), gap = rewards.spacing.x;
  Box& box = rewards.GetBox();
  box.SetSize({shown * (rewards.cell.x + gap) - gap + 2 * rewards.margin, box.Size().y});
}

void RewardOptionalItem::Awake() {
  button->onClick.Add([this] {
    // Calls a copy, because the tap leads to ShowRewards, which assigns onTap anew while it is
    // still running.
    if (const auto action = onTap) action();
  });
}

void CommonGetRewardDialog::ShowDialog(std::vector<ItemConf> rewardList, int chestId,
                                       std::function<void()> callback) {
  // A chestId of 0 means rewards without a chest: no picture, and the box is turned off.
  CloverChestAnimDialog::ShowDialog({.rewardList = std::move(rewardList),
                                     .boxIcon = chestId != 0 ? ItemArt::GetChestSprite(chestId) : "",
                                     .action = std::move(callback),
                                     .isBoxEnabled = chestId != 0});
}

void ResourceWheelOptionalRewardDialog::ShowDialog(std::vector<ItemConf> itemInfos, int count,
                                                   ResourceWheelOptionalRewardDialogContext::Action action,
                                                   Phrase desc) {
  UI::Show<ResourceWheelOptionalRewardDialog>(
      {std::move(itemInfos), count, std::move(action), std::move(desc)});
}

void ResourceWheelOptionalRewardDialog::ShowStart() {
  constexpr size_t kOneRow = 3;
  const auto& [items, count, action, desc] = dialogContext;
  if (items.empty()) LogError("转盘自选奖励数据为空");
  if (!desc.empty())
    descText->Set(desc);
  else if (dialogContext.IsOption())
    descText->Set(LanguageHelper::Format("Please_select_rewards_below", items.size(), count));
  else
    descText->Set(LanguageHelper::Text("Congratulations_on_your_award"));
  // Three items still count as few, four as many.
  look->SetCurrentState(items.size() > kOneRow ? "Many" : "Few");
  FitRewardRow(*rewards, items.size());
  sendButton->onClick.Add([this] { SendDraw(); });
  // With no action and nothing to choose, the items are passed to Keep on opening, before any tap.
  if (!action && !dialogContext.IsOption())
    Keep({.itemList = items, .addData = AddData::Done}, *rewards->object);
  unclaimableButton->interactable = false;
  ShowRewards();
}

void ResourceWheelOptionalRewardDialog::ShowRewards() {
  // A choice is ready only at exactly Count picks; until then the disabled button stands in for
  // the real one.
  const bool isReady = !dialogContext.IsOption() || std::ssize(picked_) == dialogContext.Count;
  sendButton->object->SetActive(isReady);
  unclaimableButton->object->SetActive(!isReady);
  rewards->Show(int(dialogContext.ItemInfos.size()), [this](int index, Object& object) {
    auto& cell = *object.Get<RewardOptionalItem>();
    const ItemConf& reward = dialogContext.ItemInfos[size_t(index)];
    Box::Of(&object)->about = reward.id;
    cell.icon->sprite = ItemArt::GetItemSprite(reward.id);
    cell.countText->Set(fmt::format("x{}", reward.num));
    cell.look->SetCurrentState(picked_.contains(index) ? "On" : "Off");
    cell.button->interactable = dialogContext.IsOption();
    cell.onTap = [this, index] { SelectOnClick(index); };
  });
}

void ResourceWheelOptionalRewardDialog::SelectOnClick(int index) {
  // A tap on a picked reward takes it back. With a Count of 2 and two picked, a third tap only
  // brings the tip, until one of the two is released.
  if (picked_.erase(index) == 0) {
    if (std::ssize(picked_) >= dialogContext.Count)
      return EventTipMessage::ShowTipMessage(LanguageHelper::Format("Select_at_most", dialogContext.Count));
    picked_.insert(index);
  }
  ShowRewards();
}

void ResourceWheelOptionalRewardDialog::SendDraw() {
  std::vector<ItemConf> rewards;
  std::vector<int> indexes;
  // Goes by position and not by the order of the taps, so picking 4 and then 1 gives the indexes 1
  // and 4. Both lists run in parallel. Without a choice they hold every item.
  for (int index = 0; index < std::ssize(dialogContext.ItemInfos); ++index) {
    if (dialogContext.IsOption() && !picked_.contains(index)) continue;
    rewards.push_back(dialogContext.ItemInfos[size_t(index)]);
    indexes.push_back(index);
  }
  Keep({.itemList = rewards, .addData = AddData::Done}, *this->rewards->object);
  // The action is taken out of the context before the call, so a second tap finds none.
  if (const auto action = std::exchange(dialogContext.action, nullptr)) action(rewards, indexes);
}

}  // namespace game
