#include "game/items/CommonRewardDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/ItemCells.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(CommonRewardDialog, UI::Dialog, "Reward/CommonRewardDialog")

namespace {

constexpr float kBetweenCells = 0.2f;  // seconds

// It has its place from the start, so that those before it don't move aside.
void PopIn(Object* cell, float delay) {
  cell->SetLocalScale(0);
  Tween::Chain(cell, {Tween::Pause(delay), Tween::Scale(cell, 1.25f, 0.1f, {.ease = Ease::OutCubic}),
                      Tween::Scale(cell, 1, 0.1f, {.ease = Ease::InCubic})});
}

}  // namespace

void CommonRewardDialog::ShowDialog(std::string titleKey, std::string desKey,
                                    std::vector<ItemConf> rewardList, std::function<void()> action) {
  GameManager::UIModule().ShowDialog<CommonRewardDialog>(CommonRewardDialogContext{
      std::move(titleKey), std::move(desKey), std::move(rewardList), std::move(action)});
}

void CommonRewardDialog::ShowStart() {
  UI::Dialog::ShowStart();
  if (const auto* context = Context<CommonRewardDialogContext>()) request_ = *context;
  title->Set(LanguageHelper::Text(request_.TitleKey.empty() ? "ach_ui_reward" : request_.TitleKey));
  des->Set(LanguageHelper::Text(request_.DesKey.empty() ? "tap_to_continue" : request_.DesKey));

  float delay = 0;
  for (const auto [id, count] : request_.RewardList) {
    auto* cell = Run::Get<Views>().Open<CommonRewardItem>(rewardLayout->object);
    if (!cell) break;
    cell->SetRewardItemInfo(id, count);
    PopIn(cell->object, delay += kBetweenCells);
  }
  for (Button* button : {exitBtn.Get(), anywhere.Get()}) {
    button->object->SetActive(false);
    button->onClick.Set([this] { OnClickGetRewardBtn(); });
    Invoke(delay, [button] { button->object->SetActive(true); });
  }
}

void CommonRewardDialog::OnClickGetRewardBtn() {
  const ResourcesAddEvent rewards{.itemList = request_.RewardList,
                                  .startPos = Box::Of(rewardLayout->object)->OnScreen().Center(),
                                  .webSendCallBack = request_.OnCloseAction};
  // First, so that the action may open the next one.
  Close();
  GameManager::PlayerData().AddPlayerResources(rewards);
}

}  // namespace game
