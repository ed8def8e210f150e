// Visits to other players' islands. The own island stays in the scene, hidden, while theirs stands in its
// place; clouds cover both changes.
#pragma once
#include "engine/core/Run.h"
#include "engine/core/StopScope.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/SocialFwd.h"
#include "game/shell/BaseModule.h"
#include "game/shell/Situation.h"

namespace game {

// Trading and TradingPostHelp open their window at once: the stall, or the orders that need help.
enum class VisitMode { Friend, Trading, HarborHelp, TradingPostHelp, CropStealing };

// One half of somebody's profile page has come. Published on the event bus; the other pointer is null.
struct RefreshVisitUserHomePanelInfo {
  const ws::VisitUserSelfInfoResp* VisitUserSelfInfo = nullptr;
  const sdk::UserInfo* GuildInfo = nullptr;
};

class VisitHomeModule : public BaseModule {
 public:
  VisitHomeModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  void Destroy() override { DestroyPersonData(); }

  // --- There and back ---
  // Also from another visit. When the server refuses or is silent, the player is told and stays where they
  // are, whatever it answers later.
  void CallOnPerson(const ws::UserInfo& person, VisitMode mode = VisitMode::Friend);
  Task<> ExitPerson() { return GoHome(session_.Token()); }
  // Until the player sees where they have got to: that may be where they were.
  Task<> Arrival();
  void OnGetPersonAsset(ws::GetFriendAssetResp&& island, int errCode);
  // What the host offers and asks for may have changed.
  void LookAgain();
  // Another island has come into sight, or the own one.
  Signal<> VisitAction;

  // --- The island that is visited, or was last ---
  bool IsVisitingFriend() const { return situation_.isVisitingFriend; }
  ws::UserInfo visitPersonInfo;
  const ws::GetFriendAssetResp& PersonAsset() const { return *personAsset_; }
  // Whether the host is one of those who run the game.
  bool IsSystemVisit() const;
  // The host's clock.
  int64_t TimeZoneTime() const { return personAsset_->timezonetime(); }
  int GetFriendTime() const { return int(TimeZoneTime()); }
  int GetFriendResourceCount(int itemId) const;
  // The host has that worker, and what the worker wears.
  bool CheckNpcInit(int npcId) const;
  std::vector<int> GetVisitNpcFashionList(int npcId) const;
  // The host's crops are defended, and the player hasn't been warned of that during this visit.
  bool IsShowPromptWindow() const;
  void SetShowPlantRisk() { isShowPlantRisk_ = false; }

  // --- While it is built ---
  static constexpr int kHost = 0;  // among the special buildings: the host in person
  // Whether a visitor can use it: the market and its adverts, both kinds of orders, the city hall and plots.
  // Of all else a tap only shows what it is.
  static bool IsVisitingBuild(int unitId);
  void AddSpecialBuild(int unitId, Object& building);
  // Null when there is none of that kind.
  Object* GetSpecialBuild(int unitId) const;
  // What holds all of them, also on the player's own island. Null while there is none.
  Object* BuildingsInSight() const;
  // Where their workers may walk to.
  void AddFriendMapPosList(Vec3 position) { friendMapPosList_.push_back(position); }
  const std::vector<Vec3>& GetFriendMapPosList() const { return friendMapPosList_; }
  static void FriendScenesLoadFinishEvent();
  bool isLoadComplete = false;  // their market stands

  // --- Profile pages: each is answered by RefreshVisitUserHomePanelInfo ---
  static void GetFriendBaseInfo(const std::string& userId);
  static void GetFriendUserInfo(const std::string& userId);
  void OnGetFriendBaseInfoResp(const ws::VisitUserSelfInfoResp& page);

 private:
  struct Trip {
    ws::UserInfo person;
    VisitMode mode = VisitMode::Friend;
    bool isRebuilding = false;  // the player is there already, and has lost the connection
  };

  static void GetPersonAsset(const std::string& userId);
  void Restart();
  Task<> WaitForVisitFriend(double seconds, std::stop_token stop);
  Task<> Arrive(Trip trip, std::shared_ptr<const ws::GetFriendAssetResp> island, std::stop_token stop);
  Task<> GoHome(std::stop_token stop);
  Task<> KeepLooking(std::stop_token stop);
  // Shows the stall, the orders and the island as they are by now.
  void FollowHost(ws::GetFriendAssetResp&& island, int errCode);
  void RefreshOffers();
  void RefreshVisitData();
  void LoadPersonData();
  void DestroyPersonData();
  static void ShowMyData(bool show);
  bool IsGoingHome() const { return trip_ && trip_->person.userid().empty(); }
  bool IsThere() const { return IsVisitingFriend() && !trip_; }

  std::optional<Trip> trip_;  // that the player has set out for. To nobody: home
  std::shared_ptr<const ws::GetFriendAssetResp> personAsset_ = std::make_shared<ws::GetFriendAssetResp>();
  Situation& situation_ = Run::Get<Situation>();
  bool isShowPlantRisk_ = false;
  std::function<void()> lookAsBefore_;  // at home, when the player set out
  Ref<Object> friendRoot_;
  std::vector<Vec3> friendMapPosList_;
  std::map<int, Ref<Object>> specialBuildDic_;
  StopScope journey_, building_;
};

}  // namespace game
