// How many particles each effect needs at its peak, for those who draw them; `./play --particles` lists them
// all. And the words of the checks that their editors make.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/core/Task.h"
#include "engine/stage/Particles.h"

namespace game {

struct EffectData {
  std::vector<std::string> effectPath;  // the effects' names
  std::vector<int> effectCount;         // and their peaks
  FIELDS(effectPath, effectCount)
};

// On an effect: plays all of it, and watches it from then on.
class ParticleEffectRuntimeCheck : public Component {
 public:
  // Of all of them.
  struct Completed {
    Signal<> OnTaskCompleted;
  };

  explicit ParticleEffectRuntimeCheck(std::shared_ptr<EffectData> data) : data_(std::move(data)) {}

  // After that time the peak stands in the data, and whoever waits for it is told.
  Task<> DestroyWaitSeconds(float seconds);

  void OnEnable() override;
  void LateUpdate() override;

 private:
  std::shared_ptr<EffectData> data_;
  std::vector<Ref<Particles>> particleSystems_;
  int particleCount_ = 0, maxParticleCount_ = 0;
};

// Counts down the effects that are still being watched.
class ParticleEffectRuntimeCheckMgr : public Component {
 public:
  explicit ParticleEffectRuntimeCheckMgr(int count) : effectCount(count) {}
  int effectCount;

  void Awake() override;

 private:
  Subscriptions subscriptions_;
};

// Plays every effect of the game in an empty scene, and returns their peaks, the highest first.
std::string ListEffects();

// --- The editors' checks ---

struct Definition {
  // Of the names of pictures and models: Tree_Big_02.
  static constexpr std::string_view pattern = R"(^[A-Z][A-Za-z]*(_[A-Z0-9][A-Za-z0-9]*)*(_\d+)?$)";
  // An effect is watched for so many steps of so many seconds.
  static constexpr int effectCheckCount = 10;
  static constexpr float effectCheckStep = 1;
  static constexpr std::string_view battleUnitPath = "Assets/Art/Fbx/BattleUnit";
};

enum class CheckType { Sprite, Texture, FBX, Material, Effect, SpriteAtlas, Template, Folder };
enum class ErrorType {
  Name,
  NamePinyin,
  NameCamel,
  NameSuffix = 4,
  Resolution,
  ResolutionBy4,
  FileSize,
  Triangles,
  MeshName,
  Compression,
  AndroidOverride,
  ContainType,
  FolderPath,
  ComponentRepeat,
  ComponentMissing,
  Material,
  MaterialSuffix,
  MaterialDependency,
  AnimationLoop,
  AnimationName,
  AnimationAvatar,
  ReferencesMissing,
  TextureType,
  ParticleEmitCount,
  ParticleMaxSize
};
enum class TemplateType { Tenement, Community, Factory, Till, Garnish, Special, Plant, NPC, Other };
enum class PlatformType {
  Standalone,
  Web,
  iPhone,
  Android,
  WebGL,
  WindowsStoreApps,
  PS4,
  XboxOne,
  NintendoSwitch,
  tvOS
};

}  // namespace game
