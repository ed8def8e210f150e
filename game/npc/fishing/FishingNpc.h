// How the fishing game moves its angler. A part of NpcModule; all of it throws while there is no angler.
#pragma once
#include "game/npc/fishing/NpcController.h"

namespace game {

class FishingNpc {
 public:
  Ref<NpcController> npcController;
  Object* GetNpcObject() const { return npcController ? npcController->object : nullptr; }

  void SetAnimBool(std::string_view id, bool value) const { Moves().SetBool(id, value); }
  // The angler holds the rod for "FishingBegin", "FishingFighting" and "FishingEnd".
  void SetAnimTrigger(std::string_view id) const;
  void PlayFishingBeginAnim(std::string_view stateName) const;
  void EndCurrentAnimation() const { Moves().Play(std::string(Moves().Playing()), {.from = 1}); }
  bool GetAnimPlayState() const { return Moves().Progress() >= 1; }
  void RestAnim() const { Moves().SetTrigger("Idle"); }
  void MoveNpcToPos(Vec3 position, const Object* lookAt) const;

 private:
  Animator& Moves() const { return *npcController->object->GetOrAdd<Animator>(); }
};

}  // namespace game
