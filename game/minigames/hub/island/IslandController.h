// The scene of the expedition: the island with all that stands there, the clouds over what is closed, the
// player's figure and its camera. It is built anew for each new event, and else stays as it was left.
//
// What stands there is a row of server/content/island_places.csv, and its kind one of island_goods.csv, whose
// `key` names the model and its text. The ground follows from island_areas.csv. IslandModule has the rules.
#pragma once
#include "engine/navigation/Navigation.h"
#include "game/minigames/hub/island/IslandConfig.h"
#include "game/minigames/hub/island/RoleController.h"
#include "game/shell/SceneLoader.h"

namespace game {

class IsLandUi;

class IslandController : public Component, public IScene {
 public:
  static void DefineScene();

  // --- For whoever changes the island. Nothing happens until the player has been there ---
  // These stand there again, as the server has left them.
  static void SpawnIsland(const std::vector<IslandPlace>& places);
  static void SpawnIslandCloudById(const IsLandAreaConfData& area);
  // Finds out anew where one can walk: in the open areas, round what stands there.
  static void Survey();
  // An arrow floats over the target until the player's next tap.
  static void AddArrow(Object& target);

  // The player's figure; null until the island has been built.
  static RoleController* IsLandRole();
  static void StopNpc();
  // All stands that the first lesson is about.
  static bool IsReadyForGuide();

  Task<> OnEntered() override;
  void OnExit() override;
  void Awake() override;
  void Update() override;

 private:
  static IslandController* Instance();
  void BorrowCamera();
  // False when the server doesn't answer.
  Task<bool> HandleIslandInitialization(std::stop_token stop);
  Task<> LoadFollowRes(std::vector<int> areas, std::stop_token stop);
  Task<> SpawnAreas(std::vector<int> areas, std::stop_token stop);
  void SpawnThing(const IslandLayoutConfData& place, const IslandGoodsData& goods) const;
  Task<> SpawnIslandCloud(std::stop_token stop);
  void DestroyIsland();
  void InitGround();
  void InitPeople();
  void ShowPrices();
  void ClearView() const;

  Ref<Object> camera_, buildingParent_, roleParent_, decorationParent_;
  Ref<RoleController> role_;
  bool isBuilt_ = false;
  double nextPrices_ = 0;
  std::optional<NavGround> homeGround_;  // while the island's is in its place
  Subscriptions changes_;
  Subscription stopping_;  // anew with each visit: the scene outlives a sign-in, and the module doesn't
  StopScope visit_;
};

}  // namespace game
