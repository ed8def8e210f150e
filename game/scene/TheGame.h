// The home scene's root.
#pragma once
#include <vector>

#include "engine/core/Task.h"
#include "engine/scene/Component.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"

namespace game {

class TheGame : public Component {
 public:
  // How the home scene is made.
  static void DefineScene();

  void Start() override { Init(); }
  void Update() override;
  // Makes the object a camera that looks as the home scene's does at first.
  static void SetUpCamera(Object& object);
  // CameraPerspective leads the home scene's camera, again after a scene that has borrowed it.
  static void LeadCamera();
  // Brings the home scene up, at first and again after a new sign-in.
  static void Init();
  // At the player's first look at their island: from the village by its bay the camera backs away towards the
  // fields, no further than it takes to see most of those that no house hides.
  static void ShowFields();

  // Makes constructions that the registry has got since then.
  static Task<> SpawnBuildObjects(std::vector<Uid> uids);

  // Gift boxes and hints make room while the island is edited.
  static void ShowOrHideGiftObj(bool show);
  static void OnPushSendGiftInfo(const ws::PushSendGiftInfo& message);
};

}  // namespace game
