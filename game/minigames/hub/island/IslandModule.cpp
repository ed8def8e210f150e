/*
 * Runs the player's stay on the island: the way there, what may be touched, workshops,
 * conversations and cards. Init ties the scene's signals and the server's news to their handlers.
 * Places and areas are kept in islandVModel and the cards in isLandCardModel, and the parts work
 * together through these two. IfUnlocked decides whether a place may be touched, and InTheWayOf
 * finds what has to be cleared first. Enter, Talk and ShowCards are tasks that go on across frames
 * with the session's stop token, so what held at their start may have changed after a wait.
 */
#include "game/minigames/hub/island/IslandModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Lookup.h"
#include "game/art/Catalogue.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/Grammar.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/update/HotUpdateClient.h"
#include "game/events/ActivityModule.h"
#include "game/events/ProgDataModule.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/minigames/hub/GamePlayStatus.h"
#include "game/minigames/hub/island/IsLandUi.h"
#include "game/minigames/hub/island/IslandCardConfig.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/minigames/hub/island/IslandController.h"
#include "game/npc/talk/NpcInteractChatDialog.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/protocol/Game.h"
#include "game/rules/GridUtil.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/SceneLoader.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// Under this key lies a map from card id, as text, to the number of copies that the player has
// already looked at.
constexpr std::string_view kSeenCards = "CardInfoRedKey";

// "Jungle tree, 2 × Boulder"
std::string NamesOf(const std::set<IslandConstruction*>& things) {
  // A map sorts the names, so the message doesn't depend on the order of the pointers in the set.
  std::map<std::string, int> counts;
  for (const IslandConstruction* thing : things) ++counts[IslandConfig::NameOf(thing->Goods()).Str()];
  std::string names;
  for (const auto& [name, count] : counts)
    names += (names.empty() ? "" : ", ") + Bend(std::to_string(count), "times") + name;
  return names;
}

}  // namespace

void IslandModule::Init() {
  subscriptions_ += OnGoodsDestroyAction.Subscribe([this](int id, int times) { OnGoodsDestroy(id, times); });
  subscriptions_ += OnGoodsStateChangedAction.Subscribe(
      [this](int id, const std::vector<ItemConf>& bought) { OnGoodsStateChanged(id, bought); });
  subscriptions_ += OnGoodsSpawnedAction.Subscribe(
      [this](int id, IslandConstruction& thing) { islandVModel.AddConstruction(id, thing); });
  subscriptions_ +=
      OnAreaSpawnedAction.Subscribe([this](int id, Object& cloud) { islandVModel.AddArea(id, cloud); });
  subscriptions_ += OnOpenProductAction.Subscribe([this](int id) { OnOpenProduct(id); });
  subscriptions_ += Run::Get<GameManager>().onPauseModule.Subscribe([this] { StopNpcAction.Raise(); });
  subscriptions_ +=
      Subscribe<PlayerDataChangeEvent>([](const auto&) { Publish(PushIsLandOperationEvent()); });
  subscriptions_ +=
      Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe([this](const ws::GetUserAssetResp& state) {
        SetThemeCards(state.themecardlist());
        AskAgain();
      });
  subscriptions_ += GameManager::StashModule().userResourceChangeAction.Subscribe(
      [this](const std::vector<ItemConf>& changes, const std::string& cause) {
        // Other causes bring up no cards here. ShowCards takes its own copy of the changes, as it
        // may still be waiting when this callback has long ended.
        if (cause == "activity.island.collect") Forget(ShowCards(changes, session_.Token()));
      });
  islandVModel.LoadUnPlaceableMap();
  IslandTasks::Listen(subscriptions_);
}

void IslandModule::Destroy() { IsLandPowerModel::Stop(); }

// --- To the island ---

bool IslandModule::DecorationIsHave(int islandId) {
  return HasModel(fmt::format("Decoration_{}", islandId)) && SceneLoader::HasScene(GameSceneManager::kIsland);
}

void IslandModule::EnterIslandGame(int activityId, int islandId) {
  Forget(Enter(activityId, islandId, session_.Token()));
}

// The clouds close first, so each early return from here on has to open them again itself.
Task<> IslandModule::Enter(int activityId, int islandId, std::stop_token stop) {
  CloudMaskUI& clouds = Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(true);
  co_await clouds.Settled(stop);
  // What the island is shown with may have to be fetched first.
  if (!co_await Run::Get<HotUpdateClient>().CheckGamePlayAssetVersion("IsLand")) co_return clouds.CloudOut();
  // Asked only after the fetch: that may have brought the scene, and the player may have left the
  // main game meanwhile.
  if (!SceneLoader::HasScene(GameSceneManager::kIsland) || !Run::Get<GamePlayScenes>().GetIsMainGamePlay()) {
    clouds.CloudOut();
    Toast("game_cant_open");
    co_return;
  }
  islandVModel.SetNext(activityId, islandId);
  SendGetIslandInfo();
  Run::Get<GamePlayScenes>().EnterGamePlayScene(IslandGamePlayStatus());
}

bool IslandModule::IsEventOn() const {
  const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
  return event && event->id() == islandVModel.model.curActivityId;
}

// --- What may be touched ---

bool IslandModule::IfUnlocked(int id, bool showTip) const {
  const IslandLayoutConfData* place = IslandConfig::TryGetIslandLayoutConf(id);
  // An id that has no place in the layout is not refused.
  if (!place) return true;
  const auto refuse = [showTip](std::string_view why) {
    if (showTip) EventTipMessageOnce::ShowTipMessage(LanguageHelper::Text(why));
    return false;
  };
  if (!islandVModel.IsUnlocked(place->areaId)) return refuse("need_unlock");
  // With showTip the things that block the way are named first; the general tip is left for when
  // InTheWayOf finds none.
  if (!islandVModel.IfCanPlace(id)) {
    if (showTip && ShowInTheWayOf(id)) return false;
    return refuse("something_obstacle");
  }
  return CheckBeforeIds(*place, showTip);
}

bool IslandModule::CheckBeforeIds(const IslandLayoutConfData& place, bool showTip) const {
  const auto isDone = [this](int id) {
    const IslandConstruction* before = islandVModel.GetConstruction(id);
    // What was cleared away is gone from the model, so a missing thing counts as done, just like
    // one that is no longer Locked.
    return !before || before->state != IslandConstruction::Locked;
  };
  if (std::ranges::all_of(place.beforeIds, isDone)) return true;
  if (showTip) ShowInTheWayOf(place.id);
  return false;
}

// Follows beforeIds down to the things that wait for nothing else. If 7 waits for 5 and 5 for 3,
// all Locked and none hemmed in, the result for 7 is just 3; once 3 is done it is 5. The recursion
// relies on beforeIds forming no circle.
std::set<IslandConstruction*> IslandModule::InTheWayOf(int id) const {
  std::set<IslandConstruction*> things;
  const IslandLayoutConfData* place = IslandConfig::TryGetIslandLayoutConf(id);
  if (!place) return things;
  for (const int before : place->beforeIds) {
    IslandConstruction* thing = islandVModel.GetConstruction(before);
    if (!thing || thing->state != IslandConstruction::Locked) continue;
    std::set<IslandConstruction*> first = InTheWayOf(before);
    if (first.empty()) first.insert(thing);
    things.merge(first);
  }
  // Neighbours matter only when no earlier thing is still Locked and the place itself is hemmed
  // in.
  if (!things.empty() || islandVModel.IfCanPlace(id)) return things;
  if (IslandConstruction* beside = NearestBeside(id)) things.insert(beside);
  return things;
}

// What hems that place in may be hemmed in, too.
IslandConstruction* IslandModule::NearestBeside(int id) const {
  // A breadth-first search: reached is both the queue and the list of what was seen, and it grows
  // while the loop runs, hence the index. Each thing enters it once at most, so the search ends,
  // and the first hit is the fewest steps away. If 4 is hemmed in by 9 and 9 by 2, and only 2 can
  // be touched, the result is 2.
  std::vector<int> reached{id};
  for (size_t next = 0; next < reached.size(); ++next) {
    const std::vector<IVec3> around =
        IslandConfig::GetSurroundingTiles(IslandConfig::GetGirdPosListById(reached[next]));
    for (IslandConstruction* thing : islandVModel.GetConstructions()) {
      const CellRect cells = thing->Cells();
      if (thing->state != IslandConstruction::Locked || std::ranges::count(reached, thing->id) > 0 ||
          std::ranges::none_of(around, [&](IVec3 cell) { return cells.Contains(cell); }))
        continue;
      // showTip has to be false: with true a refusal could call ShowInTheWayOf, which leads
      // through InTheWayOf back into this search.
      if (IfUnlocked(thing->id, false)) return thing;
      reached.push_back(thing->id);
    }
  }
  return nullptr;
}

bool IslandModule::ShowInTheWayOf(int id) const {
  const std::set<IslandConstruction*> things = InTheWayOf(id);
  if (things.empty()) return false;
  Vec3 middle(0);
  for (const IslandConstruction* thing : things) {
    // Adding up the shares gives the average: things at x 10 and 20 give 5 + 10 = 15. The empty
    // set has already returned above, so there is no division by zero.
    middle += thing->object->Position() / float(things.size());
    IslandController::AddArrow(*thing->object);  // grass doesn't look like an obstacle
  }
  EventTipMessageOnce::ShowTipMessage(
      LanguageHelper::Format("island_in_the_way", NamesOf(things), things.size()));
  Run::Get<CameraPerspective>().KeepInSight(middle);
  return true;
}

bool IslandModule::CheckRoleClickEvent(Vec3 position) const {
  const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(position);
  for (const IsLandAreaConfData& area : IslandConfig::TryGetIslandAreaConf()) {
    if (islandVModel.IsUnlocked(area.areaId) && CheckPositionWithinRange(cell, area.pos, area.size))
      return true;
  }
  Toast("Area_not_clickable");
  return false;
}

bool IslandModule::CheckPositionWithinRange(IVec3 cell, std::string_view center, std::string_view size) {
  // The size is the full extent around the center, and the edge counts: a size of 5 gives half 2,
  // so cells from 2 before to 2 after the center are inside.
  const IVec3 away = cell - GridUtil::GetPos(center), half = GridUtil::GetPos(size) / 2;
  return std::abs(away.x) <= half.x && std::abs(away.y) <= half.y && std::abs(away.z) <= half.z;
}

// --- The frontier ---

int IslandModule::GetFirstUnlockAreaId() {
  for (const int area : islandVModel.GetUnlockAreaId()) {
    // Only the first of the next areas decides. With 1 and 2 open and 3 closed, where 1 leads to 2
    // and 2 to 3, the answer is 2. An area that leads nowhere is returned as well.
    const std::vector<int> next = IslandConfig::GetAreasUnlockedFrom(area);
    if (next.empty() || !islandVModel.IsUnlocked(next.front())) return area;
  }
  return 0;
}

Vec3 IslandModule::MiddleOf(int areaId) {
  const IsLandAreaConfData* area = IslandConfig::TryGetIslandAreaData(areaId);
  return area ? GridUtil::GetCellPositionFromGridCellIndex(GridUtil::GetPos(area->pos)) : Vec3(0);
}

void IslandModule::IsLandMoveCamera() {
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(GetFirstAreaPos(), {.distance = 40, .seconds = 0});
}

// --- Workshops ---

std::vector<int64_t> IslandModule::GetIsLandProductUids() const {
  std::vector<int64_t> uids;
  if (!IsEventOn()) return uids;
  for (const auto& [place, goods] : IslandConfig::TryGetAllIslandLayoutConf(GetCurrentIslandId())) {
    // An open area is enough; whether the workshop itself has been repaired isn't asked.
    if (goods->type == IslandGoodsType::ProductBuilding && islandVModel.IsUnlocked(place->areaId))
      uids.push_back(GenerateBuildingId(place->id));
  }
  return uids;
}

Object* IslandModule::GetConstruction(int id) const {
  const IslandConstruction* thing = islandVModel.GetConstruction(id);
  return thing ? thing->object : nullptr;
}

void IslandModule::OnOpenProduct(int id) {
  const IslandGoodsData* goods = IslandConfig::TryGetIslandGoodsById(id);
  if (!goods) return;
  AnimalDialog::ShowDialog(GenerateBuildingId(id), goods->buildingId,
                           BuildingInfo::GetBuildNameById(goods->buildingId),
                           BuildingInfo::GetProductIdList(goods->buildingId));
}

// --- Conversations ---

bool IslandModule::IsQuiet() const {
  const IsLandUi* screen = IsLandUi::Get();
  // A screen that doesn't exist is no obstacle; one that is still loading is.
  return IsOnIsland() && (!screen || !screen->IsLoad()) && !Run::Get<TheUI>().GetCloudUI().IsCovering() &&
         !islandVModel.AreCloudsLifting() && GameManager::UIModule().IfCanOpenDialog();
}

// What the player was given may still be on the screen, and the talk may be about it. Or they may be on their
// way home or back.
Task<> IslandModule::Talk(int id, Vec3 from, std::stop_token stop) {
  constexpr float kNear = 12;  // units: a coast keeps the view away
  const IslandLayoutConfData* place = IslandConfig::TryGetIslandLayoutConf(id);
  if (!place) co_return;
  const auto isQuiet = [this] { return IsQuiet(); };
  const int conversation = place->conversationId, area = place->unlockArea;
  // GetDialogData comes before insert, so a conversation without a line isn't marked as over. The
  // mark is set before the first wait, so another call for the same conversation in the meantime
  // skips the dialog.
  if (conversation != 0 && GetDialogData(IslandVModel::kCurrentNpcId, conversation) &&
      islandVModel.conversationOverIds.insert(conversation).second) {
    co_await NextFrame(stop);  // the cards come first
    co_await WaitUntil(isQuiet, stop);
    // GetFirstDialogData looks up its line by this id, so it has to be set before the dialog
    // opens.
    islandVModel.currentConversationId = conversation;
    IslandInteractChatDialog::ShowDialog(IslandVModel::kCurrentNpcId);
  }
  if (area < 1) co_return;
  // A second wait, so that the clouds lift in plain view and not behind the talk that was just
  // opened.
  co_await WaitUntil(isQuiet, stop);
  if (!islandVModel.IsUnlocked(area)) co_return;  // refused by now
  islandVModel.RemoveArea(area);
  auto& camera = Run::Get<CameraPerspective>();
  if (glm::distance(camera.FinalOffset(), from) < kNear) camera.KeepInSight(MiddleOf(area));
}

std::optional<NpcChatDialogData> IslandModule::GetFirstDialogData(int chatId) {
  const ws::NpcDialogData* line = GetDialogData(chatId, islandVModel.currentConversationId);
  return line ? std::optional(NpcChatDialogData{0, *line}) : std::nullopt;
}

const ws::NpcDialogData* IslandModule::GetDialogData(int chatId, int conversationId) {
  for (const IslandConversationData& row :
       GameManager::ConfigModule().newConfigTable.activityLandConfig->isLandConversation) {
    if (row.npcId != chatId || row.conversationId != conversationId) continue;
    // Keyed by the row's address, so a repeated call refills the same line. Entries of a map don't
    // move, so pointers returned earlier stay valid when others are added.
    ws::NpcDialogData& line = lines_[&row];
    line.set_conversationid(row.conversationId);
    line.set_type(row.type);
    line.set_key(row.key);
    line.mutable_nextid()->Assign(row.nextList.begin(), row.nextList.end());
    return &line;
  }
  return nullptr;
}

// --- Cards ---

Task<> IslandModule::ShowCards(std::vector<ItemConf> found, std::stop_token stop) {
  // Sorted out before the wait, so that a find without cards leaves no task waiting.
  std::erase_if(found, [](ItemConf item) { return TypeOfItem(item.id) != ItemType::IsLandCard; });
  if (found.empty()) co_return;
  co_await WaitUntil([this] { return !celebrating && IsQuiet(); }, stop);
  CloverChestAnimDialog::ShowDialog(
      {.rewardList = std::move(found), .boxIcon = ItemArt::GetItemSprite(openedChest_)});
}

void IslandModule::SetThemeCards(const Repeated<ws::ThemeCard>& cards) {
  isLandCardModel.SetThemeCards(cards);
  // A season that comes round again begins without its cards: they will be new once more.
  const std::map<std::string, int> before = GetLocalCardInfo();
  // Lowers the seen counts to what the player owns: 3 seen and 0 owned becomes 0, so the next copy
  // counts as new. isLandCardModel has to be updated first, since the owned counts come from it.
  std::map<std::string, int> seen = before;
  for (auto& [card, count] : seen)
    count = std::min(count, isLandCardModel.GetCardCount(std::atoi(card.c_str())));
  if (seen != before) GameManager::LocalDataModule().Write(kSeenCards, seen);
}

void IslandModule::OnGameThemeCardChange(const ws::ThemeCardInfo& message) {
  SetThemeCards(message.changecardlist());
}

std::map<std::string, int> IslandModule::GetLocalCardInfo() {
  return GameManager::LocalDataModule().Read<std::map<std::string, int>>(kSeenCards);
}

void IslandModule::SetLocalCardInfo(const ThemeInfo& album) {
  std::map<std::string, int> seen = GetLocalCardInfo();
  for (const int card : album.cardIds) seen[std::to_string(card)] = isLandCardModel.GetCardCount(card);
  GameManager::LocalDataModule().Write(kSeenCards, seen);
}

int IslandModule::GetNewCardCount(const std::vector<int>& cardIds) const {
  if (cardIds.empty()) return 0;
  const std::map<std::string, int> seen = GetLocalCardInfo();
  int fresh = 0;
  for (const int card : cardIds) {
    // Copies count, not kinds: 3 owned and 1 seen make 2 new ones. The floor of 0 keeps a card
    // with fewer owned than seen from cancelling out the new ones of another.
    fresh += std::max(0, isLandCardModel.GetCardCount(card) - ValueOr(seen, std::to_string(card)));
  }
  return fresh;
}

void IslandModule::GetThemeReward(int themeId) {
  ProgDataModule& tracks = GameManager::ProgDataModule();
  const ProgDataItem& track = tracks.GetProgDataItemBySeasonId(themeId);
  // Only the first stage is looked at below, so a track without stages has nothing to claim.
  if (track.stageInfo.empty()) return;
  const int first = track.stageInfo.front().prog;
  if (track.StateOf(first) == ProgState::Claimable) tracks.SendIslandProgClaimReq(themeId, first);
}

}  // namespace game
