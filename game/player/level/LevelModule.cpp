/*
 * Turns a rise of the player's level into one celebration, and works out what a level unlocks. A
 * server message and the restart signal both end in Celebrate, which compares the player's level
 * with celebrated_ and starts the coroutine Congratulate unless one is already waiting. That one
 * waits for a fitting moment and then opens the dialog. Meanwhile congratulates_ lets Present
 * collect gifts for it, and isAboutToTell_ tells others that the news is still to come.
 */
#include "game/player/level/LevelModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/base/kits/CollectionKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/AchievementsDataManager.h"
#include "game/items/PrizeDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/orders/OrderManager.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/EventModuleUnlock.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/level/UpgradeLevelDialog.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/production/factories/ProductionDialog.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/SpecialTaps.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

void AddShown(std::vector<int>& list, const std::vector<int>& ids) {
  for (const int id : ids) {
    if (ItemArt::IsExistSprite(id))
      CollectionKit::AddNoContains(list, id);
    else
      LogInfo("----{}----没有获取到对应图片", id);
  }
}

// What may have changed with the level, once the views of this frame have seen it.
Task<> UpgradeLevelAsync(int level, std::stop_token stop) {
  co_await NextFrame(stop);
  GameManager::NpcDevelopmentModule().GetNpcRedPointNum();
  GameManager::SoftGuideModule().UpgradeSoftGuideInfos(level);
  GameManager::CollectModule().CheckOpenAddCreateBubble();
  Publish(
      PushUpdateTask{{TaskType::JoinGuild, TaskType::NewPlace, TaskType::AreaUnlock, TaskType::FishCatch}});
  GameManager::AreaModule().UpdateAreaNpc();
  GameManager::DecorationHandbookInfoModule().UpdateLocalActivityRedDot();
}

// Null while there is no home screen.
const ResourceBarProgress* LevelBar() {
  return static_cast<ResourceBarProgress*>(
      Run::Get<ResourceAnimController>().GetResourceBar(ResourceProgressBarType::LevelBar));
}

}  // namespace

bool LevelModule::IsAboutToTell() const {
  const bool canHear = Run::Get<WebsocketClient>().IfWebSocketConnected();
  // A bar that is about to fill counts only while the socket is connected, since no server message
  // could follow it otherwise. The bar may be null, so it is tested before it is asked.
  return isAboutToTell_ || (canHear && LevelBar() && LevelBar()->IsAboutToFill());
}

void LevelModule::Init() {
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe([this](const auto& state) {
    // Zero means that no level is known yet, so only the first state sets the starting point. If
    // later ones did, a rise that they carry would look celebrated already.
    if (celebrated_ == 0) celebrated_ = state.levelinfo().userlevel();
  });
  // The server's word may have been lost with the line.
  subscriptions_ += Run::Get<GameManager>().onRestartModule.Subscribe([this] { Celebrate(); });
}

void LevelModule::RaiseLevel(const ws::PushUserUpgradeInfo& info) {
  // Only older messages are dropped: after 7, a 6 is ignored, while another 7 passes. Such a
  // repeat starts no second celebration, as celebrated_ has caught up with the level by then.
  if (info.seq() < seq_) return;
  seq_ = info.seq();
  // Has to come before Celebrate, which reads the level from the same player data.
  GameManager::PlayerData().SetItems(ToItemConfs(info.itemlist()));
  LogInfo("服务器推送升级--------------------------------");
  Celebrate();
}

bool LevelModule::Present(const std::vector<ItemConf>& gifts) {
  // Gifts are kept only between the start of Congratulate and the opening of its dialog. On false
  // nothing has been stored.
  if (congratulates_) gifts_.insert(gifts_.end(), gifts.begin(), gifts.end());
  return congratulates_;
}

void LevelModule::Celebrate() {
  const int level = GameManager::PlayerData().Level();
  // The mark moves even if the next line returns, so a rise that is noticed while the game loads
  // counts as known and isn't celebrated afterwards.
  const int before = std::exchange(celebrated_, level);
  if (before >= level || Run::Get<Situation>().isLoading) return;
  // A level that comes while Congratulate still waits joins it: that coroutine keeps its own
  // starting level, and the dialog reads the current one when it opens. From 4 to 5 and then to 6
  // gives one window for both.
  if (!std::exchange(congratulates_, true)) Forget(Congratulate(before, session_.Token()));
  // Several levels may come at once.
  const auto hasCome = [&](int one) { return before < one && one <= level; };
  // From 4 to 6, the levels 5 and 6 have come, but not 4. A feature missing from the table reports
  // INT32_MAX, which lies above the player's level and so doesn't match.
  if (hasCome(GameManager::UnlockControlModule().UnlockLevel(UnlockModuleType::CityHall)))
    GameManager::AchievementsDataManager().GetMedalInfo();
  if (hasCome(GameManager::OrderManager().GetUnlockCostAndLevel().level))
    GameManager::OrderManager().CheckOrderUnLockRedPointToSave();
  Publish(EventModuleUnlock{level});
  Forget(UpgradeLevelAsync(level, session_.Token()));
}

Task<> LevelModule::Congratulate(int before, std::stop_token stop) {
  isAboutToTell_ = true;
  // Kept through all the waits below and ended only after the dialog has been asked to show.
  Hold gifts = Run::Get<ResourceAnimController>().handingOver.Take();
  const auto isSeen = [] {
    const ResourceBarProgress* bar = LevelBar();
    const UIModule& ui = GameManager::UIModule();
    // A level bar that is missing or hidden can't shine, so it doesn't hold up the window; a
    // visible one has to have done so.
    const bool isCounted = !ui.FindDialog<UI::PrizeDialog>() &&
                           !Run::Get<ResourceAnimController>().IsCounting() &&
                           (!bar || !bar->object->Active() || bar->HasShone());
    return isCounted && ui.HasRested(0);  // no stroke is cut short
  };
  const auto isWelcome = [] {
    const UIModule& ui = GameManager::UIModule();
    const UI::Dialog* window = ui.GetTopDialog();
    // With a question, or with what they put into a building: that would be lost.
    const bool isBusy =
        window && (!window->IsCanCloseByClickMask() || window->object->Get<ProductionDialog>());
    return !isBusy && !ui.HasFrameOpen() && ui.IfInMainScene() && Run::Get<TheUI>().IsMainUi() &&
           !GameManager::GuideModule().IsInGuide();
  };
  while (!isSeen()) co_await NextFrame(stop);
  // If the player is busy, the tip message gives the level away now, so isAboutToTell_ falls
  // before it is published. The text uses celebrated_, which includes levels that came during the
  // wait.
  if (!isWelcome()) {
    isAboutToTell_ = false;
    Publish(EventTipMessage{LanguageHelper::Format("level_levelup_title", celebrated_)});
    // Both conditions must hold at the same check, because more may have been earned, and be
    // counting still, since the first wait.
    co_await WaitUntil([=] { return isWelcome() && isSeen(); }, stop);
  }
  // Cleared before the dialog opens, with no wait in between, so no gift can slip in after gifts_
  // has been emptied. A level that comes from here on starts a new Congratulate, whose ShowDialog
  // adds to the window if it is still open.
  congratulates_ = false;
  UpgradeLevelDialog::ShowDialog({before, std::exchange(gifts_, {})});
  gifts.End();
  // The badge stays as it was until the new star leaves it.
  co_await WindowMotion::AllCame(stop);
  isAboutToTell_ = false;
}

void LevelModule::AddGridItems(std::vector<int>& list, int level) {
  AddShown(list, LevelInfo::GetLevelUnlockItemList(level));
  std::vector<int> buildings = LevelInfo::GetLevelBuildUnlockList(level);
  // A station comes with its worker's training, whatever the level.
  std::erase_if(buildings, [](int unit) { return !BuildingInfo::GetNpcBuildingCondition(unit, 1).empty(); });
  AddShown(list, SpecialTaps::OpenedAt(level));
  AddShown(list, buildings);
}

int LevelModule::GreatestOf(int level) {
  std::vector<int> ids;
  AddGridItems(ids, level);
  // The lowest rank wins, and among equals the one that was added first. The order of the tests
  // matters: what isn't a building leaves before the building tables are asked.
  const auto rank = [&](int id) {
    if (TypeOfItem(id) != ItemType::Build) return 2;
    if (BuildDataManager::IsGarnishId(id)) return 4;
    // Some were allowed at the level before, so this is merely more of the same and ranks behind
    // everything else.
    if (BuildingInfo::GetBuildNumberForLevel(id, level - 1) > 0) return 5;
    const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(id);
    if (type <= BuildingType::Community) return 3;
    return type == BuildingType::Factory || type == BuildingType::Till ? 0 : 1;
  };
  return ids.empty() ? 0 : *std::ranges::min_element(ids, {}, rank);
}

std::vector<int> LevelModule::GetCurLevelUnlockItemList(int level) {
  std::vector<int> items;
  // The level itself is left out: for 3 it gathers what levels 0, 1 and 2 list. Buildings aren't
  // included.
  for (int lower = 0; lower < level; ++lower) AddShown(items, LevelInfo::GetLevelUnlockItemList(lower));
  return items;
}

}  // namespace game
