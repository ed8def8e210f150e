/*
 * Measures how many particles each effect in a fixed list shows at its peak and prints the result
 * as a table. ListEffects puts the effects on a stage and moves each outermost one under an object
 * of its own with a check on it. It then steps the engine until the manager's count reaches zero.
 * Each check sums its particles every late update, and when its time is up it writes its highest
 * sum to the shared EffectData and raises Completed, which the manager counts down. The manager
 * has to exist before the first step, or a signal could go uncounted.
 */
#include "game/devtools/ResourceCheck.h"

#include <numeric>

#include "engine/Engine.h"
#include "engine/core/Run.h"
#include "game/art/ModelView.h"
#include "game/minigames/merge/puzzle/scene/ChessPiecesMono.h"
#include "game/npc/fsm/NpcEffects.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/weather/WeatherController.h"
#include "game/scene/world/Effects.h"
#include "game/shell/GameManager.h"

namespace game {

void ParticleEffectRuntimeCheck::OnEnable() {
  // Emptied first, so that enabling the object again doesn't count the same particles twice.
  particleSystems_.clear();
  for (Particles* particles : object->GetAllInChildren<Particles>()) {
    particleSystems_.emplace_back(particles);
    particles->Play();
  }
}

void ParticleEffectRuntimeCheck::LateUpdate() {
  // The peak is that of the sum over all particle systems at one moment. Two systems that show 30
  // and 0, then 0 and 20, give 30 and not 50. Systems that have gone meanwhile are passed over.
  particleCount_ = 0;
  for (const Ref<Particles>& particles : particleSystems_)
    if (particles) particleCount_ += particles->Count();
  maxParticleCount_ = std::max(maxParticleCount_, particleCount_);
}

Task<> ParticleEffectRuntimeCheck::DestroyWaitSeconds(float seconds) {
  co_await Delay(seconds, Life());
  // Name and peak are appended together, so the same index in both lists means the same effect.
  // Both must stand there before the signal, as ListEffects reads them once the last one is
  // counted.
  data_->effectPath.emplace_back(object->name);
  data_->effectCount.push_back(maxParticleCount_);
  Run::Get<Completed>().OnTaskCompleted.Raise();
}

void ParticleEffectRuntimeCheckMgr::Awake() {
  subscriptions_ +=
      Run::Get<ParticleEffectRuntimeCheck::Completed>().OnTaskCompleted.Subscribe([this] { --effectCount; });
}

namespace {

// Each puts up one effect, or something that has some.
using Maker = void (*)(Object& place);
constexpr Maker kMakers[] = {
    [](Object& o) { Effects::BuildingFinish(o, 4); },
    Effects::Planting,
    Effects::Harvest,
    Effects::Glisten,
    [](Object& o) {
      Effects::Confetti(o, Vec3(0), 120, {22, 2, 12});
    },
    [](Object& o) { Effects::Sparks(o); },
    [](Object& o) { Effects::Splash(o)->spray.burst = 30; },
    [](Object& o) { Effects::Ripe(o); },
    [](Object& o) {
      Effects::AreaSmoke(o, {30, 1, 30});
    },
    [](Object& o) { Effects::BuildingSmoke(o); },
    [](Object& o) { Effects::Scuffle(o); },
    [](Object& o) { Effects::Tears(o); },
    [](Object& o) { Effects::Splashes(o); },
    NpcEffects::LevelUp,
    [](Object& o) {
      // Flash is given a position but no object, so the place is set as the parent beforehand.
      GameManager::InitGameModule().npcParent = &o;
      NpcEffects::Flash(Vec3(0));
    },
    [](Object& o) { NpcEffects::Watering(o); },
    [](Object& o) { NpcEffects::Fertilizer(o); },
    [](Object& o) { NpcEffects::Grains(o); },
    [](Object& o) { NpcEffects::Dreams(o); },
    [](Object& o) { NpcEffects::Rain(o); },
    [](Object& o) { NpcEffects::Trail(o); },
    [](Object& o) { NpcEffects::Wind(o); },
    [](Object& o) { ModelView::Make("bakery", &o)->FindDeep("Smoke")->SetActive(true); },
    [](Object& o) { ChessPiecesMono::Create({.chessPiecesInfoData = {.prefabName = "2_3"}}, false, &o); },
    [](Object&) {
      WeatherController::Instance().SwitchWeather(WeatherType::HeavyRain);
      WeatherController::Instance().SetEnabled(false);  // else it stops the snow
    },
};

}  // namespace

std::string ListEffects() {
  // 10 checks of 1 second make 10 seconds, or about 600 of the steps below.
  constexpr float kSeconds = Definition::effectCheckCount * Definition::effectCheckStep;
  Object* stage = Object::Create("effects");
  for (const Maker make : kMakers) make(*Object::Create("place", stage));

  const auto data = std::make_shared<EffectData>();
  std::vector<Object*> effects;
  // The weather's object isn't made under the stage, so it is searched as a second root.
  for (Object* root : {stage, WeatherController::Instance().object}) {
    // Only the outermost particles count as an effect. Those with others above them are summed by
    // the check of the outer one.
    for (Particles* particles : root->GetAllInChildren<Particles>())
      if (!particles->object->Parent()->GetInParent<Particles>()) effects.push_back(particles->object);
  }
  auto* manager = stage->Add<ParticleEffectRuntimeCheckMgr>(int(effects.size()));
  // The effects' owners would take them away, or stop them.
  for (Object* effect : effects) {
    // The new parent takes over the name, because the check reports the name of its own object.
    // The effect must be under it before the check is added, so that OnEnable finds its particles.
    Object* kept = Object::Create(effect->name, stage);
    effect->SetParent(kept);
    Forget(kept->Add<ParticleEffectRuntimeCheck>(data)->DestroyWaitSeconds(kSeconds));
  }
  while (manager->effectCount > 0) Run::Get<Engine>().Step(1 / 60.0);

  std::vector<size_t> order(data->effectPath.size());
  std::iota(order.begin(), order.end(), 0);
  // Sorts indices, so that the two lists stay paired. Peaks of 5, 40 and 12 give the order 1, 2,
  // 0, and equal peaks stay in the order in which they were reported.
  std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return data->effectCount[i]; });
  std::string list;
  for (const size_t i : order) list += fmt::format("{:6}  {}\n", data->effectCount[i], data->effectPath[i]);
  return list;
}

}  // namespace game
