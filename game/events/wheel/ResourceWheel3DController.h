// On the fortune wheel that stands on the island: lays out its prizes, brings the camera there, and turns.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/stage/Particles.h"
#include "engine/ui/View.h"

namespace game {

class ModelView;

enum class CatAnimType { Idie, Victory, Wave };
enum class LightAnimType { SpinBoat_Glow_VFX, SpinBoat_Glow_VFX2 };  // at rest, while it spins
enum class BoatAnimType { Idle01, Idle02, Stand };                   // alone, with somebody there, still

class ResourceWheel3DController : public View {
 public:
  static constexpr int kSlots = 12;

  // The one of the home island; null while it isn't there.
  static ResourceWheel3DController* Get();

  // Both take a moment. The player can't move the camera in between.
  void OpenCam();
  void CloseCam();
  // The prizes can be seen, and nothing stands in front of them.
  void OpenTurntable();
  void CloseTurntable();
  // The prizes of that wheel, clockwise from the top.
  void CreateRewardList(int turnType);

  // --- Spinning; each ends when the next begins ---
  // On by so many degrees.
  Tween Turn(float degrees, float seconds, Ease ease);
  // Turns on until that slot, from 1, stands at the top.
  Tween LandOn(int slot, float seconds);
  // At once.
  void StopAt(int slot);
  // The slot at the top.
  int TopSlot() const;
  // Sparks, and the cat is glad.
  void Celebrate();

  void PlayCatAnima(CatAnimType type);
  void PlayLightAnima(LightAnimType type);
  void PlayBoatAnima(BoatAnimType type);

  void Start() override;
  void OnDisable() override;

 private:
  void ShineOnFront(bool isOn);
  void GiveCameraBack();
  // Signs and people, who would distract. The camera sees past all that stands before the wheel.
  void ShowShelterBuild(bool isShow);
  void HideHangingSigns();
  void HidePeople();
  void Hide(Object& other);
  void SetAngle(float degrees);
  // Each wheel has a face of its own.
  void UpdateRewBg(int turnType);
  void AddBackdrop();
  void FadeBackdrop(float alpha, float seconds);
  void AddPrize(int place, int itemId, int count);
  void WaveNowAndThen();

  Ref<Object> disc_, boat_, face_, prizes_, cat_, turntableImage_;
  Ref<Particles> sparks_;
  std::vector<Ref<Object>> hidden_;  // signs
  std::vector<Ref<ModelView>> people_;
  Tween turning_, moving_, fading_;
  float angle_ = 0;  // degrees that the disc has turned, clockwise
  bool isOpen_ = false, hasCamera_ = false;
};

}  // namespace game
