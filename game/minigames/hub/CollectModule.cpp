/*
 * Runs the hub of the mini-games: it asks the server for the games' values, stores the answers,
 * hands out season chests and leads the player into a game. AskForValues sends the questions, and
 * the replies are sorted by game id into that game's own save method. Entering Match, HuaRongDao
 * or Merge goes through the shared entry_, so that a newer attempt stops the one before, and
 * GiveUpEntry is the common way out when it fails. Questions about seasons and chests take a game
 * id, and SeasonOf and GetSortedChestList pick that game's fields.
 */
#include "game/minigames/hub/CollectModule.h"

#include "engine/animation/Tween.h"
#include "engine/core/EventBus.h"
#include "engine/platform/Window.h"
#include "engine/stage/Camera.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/minigames/hub/GamePlayStatus.h"
#include "game/minigames/hub/PlayDataAnswer.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/FeatureBubbles.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/hud/SettingDialog.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Construction.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/SceneLoader.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/DateUtil.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

using enum GameModuleId;

namespace {

// What the player has reached in a game's season. A game without one has none of it.
struct Season {
  // Compared with DateUtil::NewDate(), both ends included. The default of 0 to 0 keeps a game
  // without a season out of season at any present time.
  int start = 0, end = 0;
  int level = 0, stars = 0;
};

Season SeasonOf(const CollectModule& hub, GameModuleId game) {
  const HuaRongDaoData& puzzle = hub.huaRongDaoData;
  switch (game) {
    case Match:
      return {hub.matchStartTime, hub.matchEndTime, hub.GetMatchCurLevelNum(), hub.GetMatchStarNum()};
    case HuaRongDao:
      return {puzzle.SeasonStartTime, puzzle.SeasonEndTime, puzzle.CurrentLevel, puzzle.IntegralCount};
    case Merge:
      return {hub.mergeStartTime, hub.mergeEndTime, 0, hub.GetMergeScorePoint()};
    // The initializer goes by position: start, end, level, stars. Merge has no level, so 0 fills
    // its place and the score counts as stars.
    default:
      return {};
  }
}

// One row of the list of games. The picture is a full asset path for some games and a short sprite
// name for others, so whoever loads it has to cope with both.
struct Banner {
  GameModuleId game;
  const char* title;
  std::string_view picture;
};

const Banner* BannerOf(GameModuleId game) {
  // Static, so the pointer that is returned stays valid after the call.
  static constexpr Banner kBanners[] = {
      {DefaultGame, "Coming_Soon",
       "Assets/halcyraartresource/UI/HuaRongDao/UI/Sprite/Game_Banner_Unlocked.png"},
      {Match, "Animal_Match", "Assets/halcyraartresource/UI/HuaRongDao/UI/Sprite/Game_Banner_Macth.png"},
      {HuaRongDao, "Animal_Puzzle",
       "Assets/halcyraartresource/UI/HuaRongDao/UI/Sprite/Game_Banner_Puzzle.png"},
      {Merge, "Merge_banner_title",
       "Assets/halcyraartresource/UI/HuaRongDao/UI/Sprite/Game_Banner_Merge.png"},
      {FishingGameId, "fish_place", "fish_carp"},
      {Mushroom, "mushroom", "shroom_5"}};
  const auto banner = std::ranges::find(kBanners, game, &Banner::game);
  return banner == std::end(kBanners) ? nullptr : banner;
}

}  // namespace

CollectModule& GameHub() { return GameManager::CollectModule(); }

void CollectModule::Init() {
  subscriptions_ += Subscribe<NewDay>([this](const NewDay&) {
    AskForValues();  // a new season may have begun, and an answer that is on its way may have yesterday's
  });
  subscriptions_ += Run::Get<GameManager>().onGetGameConfig.Subscribe(
      [this](const ws::GetGameConfigResp& config) { InitByGameConfig(config); });
  subscriptions_ += Run::Get<GameManager>().onPauseModule.Subscribe([this] { Pause(); });
  GameManager::BubbleModule().AddSign({int(SpecialBuildingUnitId::Mushroom),
                                       MushroomValues::HasMushroomReward, [](Object& house, bool isReady) {
                                         constexpr int kHouse = int(SpecialBuildingUnitId::Mushroom);
                                         GameManager::BubbleModule().ShowReady(
                                             house, isReady, ItemArt::GetItemSprite(kHouse));
                                       }});
  // Arriving assets lead to the same questions as a new day does.
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp&) { AskForValues(); });
}

// Fishing isn't asked for here; its balance comes with GetGamePlayData and GetGamePlayDataChange.
void CollectModule::AskForValues() {
  SendGetMatchData();
  SendGetHuaRongDaoData();
  SendGetMergeData();
  SendGetMushroomRewardCount();
}

void CollectModule::Destroy() { CountDownCenter::StopCountdown(kBaitCountDown); }

void CollectModule::AfterLoadingInit() {
  PutUpSign();
  Forget(BringMushrooms(session_.Token()));
}

Task<> CollectModule::BringMushrooms(std::stop_token stop) {
  // The session may end while the tables load. Without the second check, mushrooms would be loaded
  // for a session that is over.
  if (co_await OnDownloadConf(Mushroom) && !stop.stop_requested()) LoadMushroomData();
}

// --- Of any game ---

int CollectModule::GetGamePlayStartTime(GameModuleId game) const { return SeasonOf(*this, game).start; }
int CollectModule::GetGamePlayEndTime(GameModuleId game) const { return SeasonOf(*this, game).end; }
int CollectModule::GetGamePlayLevel(GameModuleId game) const { return SeasonOf(*this, game).level; }
int CollectModule::GetStarNum(GameModuleId game) const { return SeasonOf(*this, game).stars; }

// Returns a copy, so changes to the result don't reach the stored lists. A game without chests
// gets an empty list.
std::vector<ChestInfo> CollectModule::GetSortedChestList(GameModuleId game) const {
  if (game == Match) return GetSortedMatchChestList();
  if (game == HuaRongDao) return NextOf(huaRongDaoChestList);
  return game == Merge ? NextOf(mergeChestList) : std::vector<ChestInfo>();
}

// The result is an index into GetSortedChestList and holds only as long as that list stays the
// same. Out of season there is none, however many stars the player has.
std::optional<size_t> CollectModule::ReadyChest(GameModuleId game) const {
  const std::vector<ChestInfo> chests = GetSortedChestList(game);
  const auto isReady = [stars = GetStarNum(game)](const ChestInfo& chest) { return chest.IsReady(stars); };
  const auto ready = std::ranges::find_if(chests, isReady);
  if (!IsInSeason(game) || ready == chests.end()) return {};
  return size_t(ready - chests.begin());
}

// The number has to be a current index into the sorted list of the same game, such as ReadyChest
// gives.
void CollectModule::OpenChest(GameModuleId game, size_t number, std::function<void()> then) {
  const ChestInfo chest = GetSortedChestList(game)[number];
  // The chest is marked as claimed before the dialog opens, while the server is asked only by the
  // claim callback. The search runs over the lists of all three games, so it relies on chest ids
  // that differ between them.
  for (std::vector<ChestInfo>* chests : {&matchChestList, &huaRongDaoChestList, &mergeChestList})
    for (ChestInfo& one : *chests)
      if (one.chestId == chest.chestId) one.chestStatus = ChestInfo::kClaimed;
  CloverChestAnimDialog::ShowDialog(
      {.claims = {{chest.rewards, [this, game, id = chest.chestId] { SendGetChestReward(game, id); }}},
       .boxIcon = std::string(chest.icon),
       .onCloseAction = std::move(then)});
}

std::string_view CollectModule::ChestIcon(GameModuleId game) const {
  const std::vector<ChestInfo> chests = GetSortedChestList(game);
  // A chest that is ready comes first, otherwise the one that the player is working towards. If
  // the index lies outside the list, as with an empty one, the first icon is used.
  const size_t number = ReadyChest(game).value_or(ChestAfter(game, GetStarNum(game)).number);
  return number < chests.size() ? chests[number].icon : ChestInfo::kIcons[0];
}

Phrase CollectModule::ChestNews(GameModuleId game) const {
  if (HasChestReady(game)) return LanguageHelper::Text("game_chest_waits");
  // Takes the first chest that still lacks points and has rewards. With 50 needed and 38 reached,
  // the text says 12. The last reward of the chest is the one named, so their order matters.
  for (const ChestInfo& chest : GetSortedChestList(game))
    if (const int missing = chest.PointsNeeded() - GetStarNum(game); missing > 0 && !chest.rewards.empty()) {
      const ItemConf& best = chest.rewards.back();
      return LanguageHelper::Format("game_next_chest", missing, best.num, ItemInfo::GetNameByUnitId(best.id));
    }
  return {};
}

// Gives the number of the chest being worked towards and how much of the way to it is done. Passed
// chests move the number on, but not beyond the last icon.
CollectModule::NextChest CollectModule::ChestAfter(GameModuleId game, int stars) const {
  NextChest next;
  for (const ChestInfo& chest : GetSortedChestList(game)) {
    const int need = chest.PointsNeeded();
    // Progress counts from where this chest begins, not from zero: from 20 to 50, 35 stars give 15
    // / 30 = 0.5.
    if (stars < need) return {next.number, float(stars - chest.from) / float(need - chest.from)};
    next.number = std::min(next.number + 1, std::size(ChestInfo::kIcons) - 1);
  }
  return next;
}

bool CollectModule::IsInSeason(GameModuleId game) const {
  const int now = DateUtil::NewDate();
  return GetGamePlayStartTime(game) <= now && now <= GetGamePlayEndTime(game);
}

Phrase CollectModule::GetGamePlayTitleString(GameModuleId game) {
  // A game without a banner gives an empty phrase here, and an empty picture name in the method
  // below.
  const Banner* banner = BannerOf(game);
  return banner ? LanguageHelper::Text(banner->title) : Phrase();
}

std::string_view CollectModule::GetGamePlayListSprite(GameModuleId game) {
  const Banner* banner = BannerOf(game);
  return banner ? banner->picture : std::string_view();
}

void CollectModule::StartGameModule(GameModuleId game) {
  ws::StartGamePlay request({.gameplayid = int(game)});
  request.add_values(kBaitItemId);
  WebsocketClient::SendEvent("gameplay.start", request);
}

// Sends the same event as StartGameModule, but without the bait item. Both replies arrive in
// AcceptStartGameModule.
void CollectModule::SendGetAllData(GameModuleId game) {
  WebsocketClient::SendEvent("gameplay.start", ws::StartGamePlay({.gameplayid = int(game)}));
}

void CollectModule::SendPlayEvent(GameModuleId game, int eventId, int value) {
  ws::GamePlayEvent request({.gameplayid = int(game), .eventid = eventId});
  // The values have no names, so their order carries the meaning: the bait item first, then the
  // event's value.
  request.add_values(kBaitItemId);
  request.add_values(value);
  WebsocketClient::SendEvent("gameplay.event", request);
}

void CollectModule::SentGameplayDataExchangeReq(GameModuleId game, int exchangeId) {
  WebsocketClient::SendEvent("gameplay.exchange",
                             ws::PlayDataExchangeReq({.gameplayid = int(game), .exchangeid = exchangeId}));
}

void CollectModule::SendGetChestReward(GameModuleId game, int chestId) {
  // The claim goes out before the question for new values, so that the answer can already include
  // it.
  SendGetGameplayChestReward(game, chestId);
  if (game == HuaRongDao) SendGetHuaRongDaoData();
  if (game == Match) SendGetMatchData();
  if (game == Merge) SendGetMergeData();
}

// --- Into the games ---

void CollectModule::DownloadMatchConfigAndLoadScene() { Enter(Match, MatchGamePlayStatus()); }
void CollectModule::StartHuaRongDao() { Enter(HuaRongDao, HuaRongDaoGamePlayStatus()); }

void CollectModule::Enter(GameModuleId game, IGamePlayStatus status) {
  // Stopping has to come before the new token is taken: it is meant for the earlier attempt, not
  // for this one.
  entry_.Stop();
  Forget(EnterScene(game, std::move(status), entry_.Token()));
}

Task<> CollectModule::EnterScene(GameModuleId game, IGamePlayStatus status, std::stop_token stop) {
  const bool hasTables = co_await OnDownloadConf(game);
  // A stopped attempt leaves without GiveUpEntry, which would stop entry_ again and so end the
  // newer attempt that replaced it.
  if (stop.stop_requested()) co_return;
  // Some ways lead here from the expedition, too.
  const bool isFree = Run::Get<GamePlayScenes>().GetIsMainGamePlay();
  // Checked after the wait, since the player may have gone elsewhere while the tables loaded.
  // Missing tables, another game's scene and an unknown scene path all end the same way.
  if (!hasTables || !isFree || !SceneLoader::HasScene(status.scenePath)) co_return GiveUpEntry();
  Run::Get<GamePlayScenes>().EnterGamePlayScene(std::move(status));
}

void CollectModule::EnterMergeGame() {
  entry_.Stop();
  Forget(DelayEnterMergeGame(entry_.Token()));
}

// Closes the clouds, fetches the tables and only then asks the server to start. The game itself is
// opened by OnMergeStarted, when the reply comes.
Task<> CollectModule::DelayEnterMergeGame(std::stop_token stop) {
  constexpr double kPatience = 10;
  Run::Get<TheUI>().GetCloudUI().CloudIn(true);
  co_await Run::Get<TheUI>().GetCloudUI().Settled(stop);
  const bool hasTables = co_await OnDownloadConf(Merge);
  if (stop.stop_requested()) co_return;
  if (!hasTables) co_return GiveUpEntry();
  UpdateFps(FpsType::Fps60);
  InitModeules();
  StartGameModule(Merge);
  // Without a reply within this time the attempt is given up, so the player isn't left behind the
  // clouds.
  co_await Delay(kPatience, stop);  // the reply ends this
  GiveUpEntry();
}

void CollectModule::OnMergeStarted(const PlayPairs& values) {
  // Ends the wait in DelayEnterMergeGame, whose time limit would otherwise give up a game that has
  // already begun.
  entry_.Stop();
  RefreshMergeSavedData(values, true);
  // Builds on the values that the line above has stored. If it fails, the main camera hasn't been
  // closed yet, so GiveUpEntry has no need to open it.
  if (!InitMergeSavedData()) return GiveUpEntry();
  OpenOrCloseMainCamera(false);
  // The callback is the counterpart of the line above: it turns the main camera on again.
  EnterGame([] { OpenOrCloseMainCamera(true); });
}

// Undoes whatever an entry may have begun: the running attempt, the start request, the frame rate
// and the clouds. It may be called from any stage, and also when the server refuses Merge.
void CollectModule::GiveUpEntry() {
  entry_.Stop();
  Underway::Drop("gameplay.start");
  RestoreDefaultFps();
  Run::Get<TheUI>().GetCloudUI().CloudOut();
  Toast("game_cant_open");
}

// --- The screen ---

void CollectModule::UpdateFps(FpsType fps) {
  Run::Get<Window>().SetFrameRate(fps == FpsType::Fps60 ? 60 : 30);
}

void CollectModule::RestoreDefaultFps() { SettingDialog::ApplyFrameRate(); }

void CollectModule::OpenOrCloseMainCamera(bool isOpen) {
  // Nobody finds it while it is closed.
  struct Closed {
    Ref<Camera> camera;
  };
  // Kept between the calls, because the camera has to be remembered from closing to opening.
  // Opening without an earlier close finds no camera here and switches nothing on.
  Ref<Camera>& closed = Run::Get<Closed>().camera;
  if (isOpen) {
    if (closed) closed->SetEnabled(true);
    closed = nullptr;
  } else if (Object* object = Run::Get<TheCamera>().GetCamera()) {
    closed = object->Get<Camera>();
    closed->SetEnabled(false);
  }
  RestoreDefaultFps();
}

// The caller passes the resting scale, and it isn't read from the object, so a bounce that begins
// during another still ends at the right size. With scale 1 and amount 1.2 it grows to 1.2 and
// returns to 1, 0.2 seconds each way.
void CollectModule::Bounce(Object& object, Vec3 scale, float amount) {
  constexpr float kSeconds = 0.2f;
  Tween::Chain(&object,
               {Tween::Scale(&object, scale * amount, kSeconds), Tween::Scale(&object, scale, kSeconds)});
}

// --- What the server tells ---

void CollectModule::GetGamePlayData(const ws::GamePlayData& message) {
  for (const ws::GamePlayModel& model : message.gameplaymodellist())
    if (GameModuleId(model.gameplayid()) == FishingGameId) SetGoFishData(model.balance());
}

void CollectModule::GetGamePlayDataChange(const ws::GamePlayDataChange& message) {
  if (GameModuleId(message.gameplayid()) == FishingGameId) SetGoFishData(message.balance());
}

void CollectModule::AcceptStartGameModule(const ws::StartGamePlayResp& message, int errCode) {
  // The game is taken from the request that this reply answers, which also works for a refusal.
  const GameModuleId game{Underway::Answered<ws::StartGamePlay>().gameplayid()};
  if (errCode != 0) {
    if (game == Merge) GiveUpEntry();
    if (game == FishingGameId) {
      // A refused start puts the float back to Ready and takes the bait off again, so that the
      // player can try once more.
      Run::Get<Bobber>().BobberReset(FishState::Ready, 0);
      isBaited = false;
    }
    return;
  }
  const PlayPairs values = PairsOf(message);
  // For Merge the reply also opens the game; for the other games the values are merely taken over.
  switch (game) {
    case FishingGameId:
      return SetNibbles(message);
    case Match:
      return SaveMatchSeverData(values);
    case HuaRongDao:
      return SaveHuaRongDaoData(values);
    case Merge:
      return OnMergeStarted(values);
    case Mushroom:
      return SaveMushroomData(values);
    default:
      return;
  }
}

void CollectModule::AcceptPlayEvent(const ws::GamePlayEventResp& message) {
  GetFishReward(ToItemConfs(message.rewards()));
}

// A game that asks for a change has changed its own copy already. After a refusal the server's values are put
// back.
void CollectModule::GetGamePlayDataChangeNew(const ws::PlayDataActionResp& message, int errCode) {
  const auto asked = Underway::Answered<ws::PlayDataActionReq>();  // a refusal doesn't name the game
  const GameModuleId game{asked.gameplayid()};
  // On success, keys that a later request of the same game changes again are removed. If the reply
  // holds A and B and a waiting request changes B, only A is saved, and the newer B isn't
  // overwritten. After a refusal nothing is removed.
  PlayPairs values = PairsOf(message);
  // What the game has changed again meanwhile stays.
  for (const auto& later : Underway::All<ws::PlayDataActionReq>("gameplay.data.action"))
    if (later.gameplayid() == asked.gameplayid() && errCode == 0)
      for (const ws::DataAction& change : later.dataactionlist())
        std::erase_if(values, [&](const auto& value) { return value.first == change.key(); });
  if (game == Merge) SaveMergeSavedData(values);
  if (game == Match) SaveMatchSeverData(values);
  if (game == HuaRongDao) SaveHuaRongDaoData(values);
  // Listeners hear of the answer after the values are saved, but before the rollbacks below.
  Publish(PlayDataAnswer{errCode});
  if (errCode == 0) return ShowPayment();
  // Mushrooms are rolled back with the help of the refused request, so it has to be passed on. The
  // other two work without it.
  if (game == Mushroom) RollBackMushrooms(asked);
  if (game == HuaRongDao) RollBackHuaRongDaoData();
  if (game == Match) InitMatchSeverData();
}

void CollectModule::OnGetGameplayDataResp(const ws::PlayDataFindResp& message) {
  switch (GameModuleId(message.gameplayid())) {
    case Match:
      OnGetMatchDataResp(message);
      // The match season is known from here on, so a sign that couldn't be put up before gets
      // another chance.
      return PutUpSign();
    case HuaRongDao:
      return OnGetHuaRongDaoDataResp(message);
    case Merge:
      return OnGetMergeDataResp(message);
    case Mushroom:
      return SaveMushroomData(PairsOf(message));
    default:
      return;
  }
}

// --- The game room ---

void CollectModule::CheckOpenAddCreateBubble() {
  // Holds just at the level that unlocks the room, not above it. Players who are already past it
  // get the sign from the other callers of PutUpSign.
  if (GameManager::PlayerData().Level() ==
      GameManager::UnlockControlModule().UnlockLevel(UnlockModuleType::GameRoom))
    PutUpSign();
}

// The season may become known later than the building, or earlier.
void CollectModule::PutUpSign() const {
  // Both the match season and the unlocked room are needed. If one is missing nothing happens, and
  // a later call tries again.
  if (!CheckMatchOpen() || !GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::GameRoom))
    return;
  // Null as long as no building is known under that uid; there is then nothing to hang the sign
  // on.
  const Construction* room = Run::Get<BuildDataManager>().GetConstruction(gameRoomUid);
  if (room) GameManager::BubbleModule().Keep<BubbleGameroom>(*room->object, true);
}

}  // namespace game
