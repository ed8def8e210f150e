// The game room: starts the mini-games on the server, brings their tables up to date, and keeps what the
// server knows of them. Each game's own values are a class of its folder, and a part of this one.
//
//   GameManager::CollectModule().SendMatchIntDataAdd(CollectModule::StarNum, 3);
#pragma once
#include "engine/core/Phrase.h"
#include "game/minigames/hub/GameTables.h"
#include "game/minigames/hub/PlayValues.h"
#include "game/minigames/hub/fishing/FishingValues.h"
#include "game/minigames/merge/merge/MergeValues.h"
#include "game/minigames/merge/mushroom/MushroomValues.h"
#include "game/minigames/merge/puzzle/HuaRongDaoValues.h"
#include "game/minigames/tilematch/MatchValues.h"
#include "game/scene/GamePlayScenes.h"
#include "game/shell/BaseModule.h"

namespace game {

// The game's lists show their values anew.
struct RefreshGamePlayData {};

class CollectModule : public BaseModule,
                      public PlayValues,
                      public GameTables,
                      public FishingValues,
                      public MatchValues,
                      public HuaRongDaoValues,
                      public MergeValues,
                      public MushroomValues {
 public:
  CollectModule() : BaseModule(ModuleType::Common) {}
  void Init() override;
  void Destroy() override;
  // The program is put away.
  void Pause() { SyncMushroomData(); }
  // Each time the home scene is there.
  void AfterLoadingInit();

  // --- Of any game ---
  // Of its season; 0 for a game that has none.
  int GetGamePlayStartTime(GameModuleId game) const;
  int GetGamePlayEndTime(GameModuleId game) const;
  bool IsInSeason(GameModuleId game) const;
  bool GetGameIsLock(GameModuleId game) const { return IsInSeason(game); }  // the same, in spite of its name
  int GetGamePlayLevel(GameModuleId game) const;
  int GetStarNum(GameModuleId game) const;
  // Those that are shown: see PlayValues::NextOf.
  std::vector<ChestInfo> GetSortedChestList(GameModuleId game) const;
  // The first of them that the player can open now.
  std::optional<size_t> ReadyChest(GameModuleId game) const;
  bool HasChestReady(GameModuleId game) const { return ReadyChest(game).has_value(); }
  // Its rewards pop up. Until the server has answered it counts as claimed.
  void OpenChest(GameModuleId game, size_t number, std::function<void()> then = nullptr);
  // Of the one that can be opened, or else of the next.
  std::string_view ChestIcon(GameModuleId game) const;
  // How far the next one is and what the farm gets by it, or that one waits. Empty when there are no more.
  Phrase ChestNews(GameModuleId game) const;
  // The first chest that takes more than so many stars, and how much of its way from the one before is done.
  struct NextChest {
    size_t number = 0;
    float share = 1;
  };
  NextChest ChestAfter(GameModuleId game, int stars) const;
  static Phrase GetGamePlayTitleString(GameModuleId game);
  // The picture of its banner; nothing for a game that isn't in the list.
  static std::string_view GetGamePlayListSprite(GameModuleId game);

  // Starts it on the server, whose reply has all of its values. A lobby asks without bait.
  void StartGameModule(GameModuleId game);
  static void SendGetAllData(GameModuleId game);
  static void SendPlayEvent(GameModuleId game, int eventId, int value = 0);
  // Tells the server what the player has bought in the game. The price is counted here already.
  static void SentGameplayDataExchangeReq(GameModuleId game, int exchangeId);
  void SendGetChestReward(GameModuleId game, int chestId);

  // --- Into the games, from behind the clouds ---
  // When one can't be entered, the clouds go and the player learns it.
  void EnterMatchGame() { DownloadMatchConfigAndLoadScene(); }
  void DownloadMatchConfigAndLoadScene();
  void StartHuaRongDao();
  // Covers the screen first.
  void EnterMergeGame();

  // --- The screen ---
  enum class FpsType { Fps30, Fps60 };
  static void UpdateFps(FpsType fps);
  static void RestoreDefaultFps();
  // Closed, it draws nothing of the island behind a game's window.
  static void OpenOrCloseMainCamera(bool isOpen);
  // A tap on something in the scene: it swells to `amount` times its size, and shrinks again.
  static void Bounce(Object& object, Vec3 scale, float amount);

  // --- What the server tells ---
  void GetGamePlayData(const ws::GamePlayData& message);
  void GetGamePlayDataChange(const ws::GamePlayDataChange& message);
  void AcceptStartGameModule(const ws::StartGamePlayResp& message, int errCode);
  void AcceptPlayEvent(const ws::GamePlayEventResp& message);
  void GetGamePlayDataChangeNew(const ws::PlayDataActionResp& message, int errCode);
  void OnGetGameplayDataResp(const ws::PlayDataFindResp& message);
  // The rewards come as balances.
  void OnGetGameplayChestRewardResp(const ws::PlayDataChestResp&) {}

  // --- The game room on the island ---
  int64_t gameRoomUid = 0;
  // After each new level: the one that opens the game room puts a sign over it.
  void CheckOpenAddCreateBubble();

 private:
  // Over the game room, while a season is on.
  void PutUpSign() const;
  Task<> BringMushrooms(std::stop_token stop);
  void AskForValues();
  // Brings the game's tables up to date, and shows its scene.
  void Enter(GameModuleId game, IGamePlayStatus status);
  Task<> EnterScene(GameModuleId game, IGamePlayStatus status, std::stop_token stop);
  Task<> DelayEnterMergeGame(std::stop_token stop);
  void OnMergeStarted(const PlayPairs& values);
  // The game can't be entered: the clouds go, and the player is told.
  void GiveUpEntry();

  StopScope entry_;  // the way into a game
};

CollectModule& GameHub();

}  // namespace game
