/*
 * Shows one place of the bed: its seedling or mushroom, its idle movement, and its flight into the
 * bucket. The state itself stays in GameLogicController and is read through Model(), while SetUI
 * brings the picture in line with it. Three nested roots carry separate movements, so idling,
 * growing and picking do not overwrite each other's scale. A harvest runs from Collect through Fly
 * to Land; isFlying_ holds off other changes on the way, and Land calls SetUI to catch up with
 * them. Init has to come first, because Model() needs the slot.
 */
#include "game/minigames/merge/mushroom/MushroomItem.h"

#include "engine/core/Random.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "game/minigames/merge/framework/GameObjectUtil.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/minigames/merge/mushroom/MushroomValues.h"
#include "game/shell/GameManager.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

VIEW(MushroomItem, View)

namespace {

constexpr Vec2 kFoot{0.5f, 0}, kTop{0.5f, 1}, kMiddle{0.5f, 0.5f};

Tween ScaleTo(Object* object, Vec2 scale, float seconds, Ease ease = Ease::Linear) {
  return Tween::Scale(object, Vec3(scale, 1), seconds, {.ease = ease});
}
Tween LeanTo(Object* object, float degrees, float seconds, Ease ease = Ease::Linear) {
  return Tween::Rotate(object, FromEuler({0, 0, degrees}), seconds, {.ease = ease});
}
// Of x or y alone.
Tween Stretch(Object* object, int axis, float from, float to, float seconds, Ease ease) {
  // Reads the scale afresh at each step and replaces one axis, so that a stretch of x and one of y
  // can run on the same object at once, as they do in PlayGrowth.
  const auto step = [object, axis](const float& now) {
    Vec3 scale = object->LocalScale();
    scale[axis] = now;
    object->SetLocalScale(scale);
  };
  return Tween::Value<float>(object, from, to, seconds, step, {.ease = ease});
}

// --- While nothing happens, for ever ---

Tween Sway(Object* root) {
  // Swings between upright, where StopIdelAni has just put the root, and -10 degrees, with 0.55
  // seconds for each way.
  return Tween::Rotate(root, FromEuler({0, 0, -10}), 0.55f,
                       {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
}
// Each in its own time. After some breaths it leans to both sides.
Tween Breathe(Object* root) {
  auto& random = Run::Get<Random>();
  // The numbers are drawn once and kept for all rounds. With 150 drawn, it takes 1.5 seconds to
  // sink and as long to rise. The pause at the front keeps neighbours from moving in step.
  const float breath = float(random.Range(140, 200)) / 100;
  std::vector<Tween> parts{Tween::Pause(float(random.Range(0, 100)) / 100)};
  for (int left = random.Range(3, 5); left > 0; --left) {
    parts.push_back(ScaleTo(root, {1, 0.85f}, breath));
    parts.push_back(ScaleTo(root, {1, 1}, breath));
  }
  parts.push_back(LeanTo(root, -7, 0.35f));
  parts.push_back(LeanTo(root, 7, 0.7f));
  parts.push_back(LeanTo(root, 0, 0.35f));
  return Tween::Chain(root, std::move(parts), {.loops = Tween::kForever});
}
Tween Sag(Object* root) {
  return Tween::Chain(root, {ScaleTo(root, {1, 0.88f}, 2), ScaleTo(root, {1, 1}, 2)},
                      {.loops = Tween::kForever});
}

}  // namespace

const MushroomModel& MushroomItem::Model() const {
  return Run::Get<GameLogicController>().GetMushroomModelDic()[size_t(slot_)];
}

void MushroomItem::Play(std::string_view sound, float volume, float pitch) {
  GameManager::SoundModule().PlaySound(fmt::format("Assets/halcyraartresource/Sound/Mushroom/{}", sound),
                                       volume, pitch);
}

void MushroomItem::Init(int slot, Object& bucket) {
  slot_ = slot;
  bucket_ = &bucket;
  btn_seedingIcon->onClick.Set([this] { SwitchIdelType(IdelAniType::SeedingClick); });
  SetUI();
}

void MushroomItem::SetUI() {
  // The rules may already hold something new for this place while the old mushroom is still in the
  // air. Changing the picture now would change what is flying.
  if (isFlying_) return;
  growth_.Kill();
  item->SetActive(Model().mushroomState != MushroomState::UnExist);
  switch (Model().mushroomState) {
    case MushroomState::Seedling:
      ShowSeedling();
      return SwitchIdelType(IdelAniType::SeedingShake);
    case MushroomState::Maturity:
      ShowMushroom();
      return SwitchIdelType(IdelAniType::Maturity);
    case MushroomState::Withered:
      ShowMushroom();
      return SwitchIdelType(IdelAniType::Withered);
    // An empty place is hidden above; this just ends its idle movement.
    default:
      return SwitchIdelType(IdelAniType::None);
  }
}

void MushroomItem::ShowSeedling() {
  item->SetActive(true);
  img_icon->object->SetActive(false);
  glow->object->SetActive(false);
  worth->object->SetActive(false);
  img_seedingIcon->object->SetActive(true);
  // Size and colour are set back because PlayGrowth leaves the seedling enlarged and faded out.
  img_seedingIcon->object->SetLocalScale(1);
  img_seedingIcon->color = {1, 1, 1, 1};
  const MushroomConf* conf = Run::Get<MushRoomConfDataManager>().FindMushroom(Model().Id);
  seedKind->sprite = conf ? conf->Icon : "";
  seedKind->object->SetActive(true);
}

void MushroomItem::ShowMushroom() {
  const MushroomConf* conf = Run::Get<MushRoomConfDataManager>().FindMushroom(Model().Id);
  img_icon->sprite = conf ? conf->Icon : "";
  // A kind that is not in the table gets neither glow nor worth.
  glow->object->SetActive(conf && MushroomPath::IsPrecious(conf->Value));
  worth->object->SetActive(conf);
  if (conf) worth->Set(fmt::format("+{}", MushroomValues::CoinsOf(conf->Value)));
  img_icon->object->SetActive(true);
  img_icon->object->SetLocalScale(1);
  img_seedingIcon->object->SetActive(false);
}

// --- While nothing happens ---

void MushroomItem::StopIdelAni() {
  idle_.Kill();
  // A tween that is killed leaves the root wherever it was, leaning or squashed. The next one
  // starts from there, so the root is put upright first.
  idelRoot->SetLocalScale(1);
  idelRoot->SetLocalRotation(Quat(1, 0, 0, 0));
}

void MushroomItem::SwitchIdelType(IdelAniType type) {
  Object* root = idelRoot;
  StopIdelAni();
  switch (type) {
    case IdelAniType::SeedingShake:
      idle_ = Sway(root);
      return;
    case IdelAniType::SeedingClick:
      if (Model().mushroomState != MushroomState::Seedling) return;
      Play("mushroom.mp3");
      idle_ = Tween::Chain(
          root,
          {ScaleTo(root, {1.3f, 0.8f}, 0.2f, Ease::OutQuad), ScaleTo(root, {1, 1}, 0.6f, Ease::OutElastic)},
          {.onComplete = [this] {
            // The seedling may have ripened during the 0.8 seconds of this bounce, and a mushroom
            // must not be left swaying like one.
            if (Model().mushroomState == MushroomState::Seedling) SwitchIdelType(IdelAniType::SeedingShake);
          }});
      return;
    case IdelAniType::Maturity:
      idle_ = Breathe(root);
      return;
    case IdelAniType::Withered:
      idle_ = Sag(root);
      return;
    default:
      return;
  }
}

// --- Growing ---

void MushroomItem::PlayBorn() {
  if (isFlying_) return;
  StopIdelAni();
  // Also switches the item on, which SetUI had hidden while the place was empty.
  ShowSeedling();
  Object* seedling = img_seedingIcon->object;
  seedling->SetLocalScale({1, 0.2f, 1});
  growth_ = Tween::Chain(
      seedling, {ScaleTo(seedling, Vec2(1.2f), 0.6f, Ease::InQuart), ScaleTo(seedling, Vec2(1), 0.2f)},
      {.onComplete = [this] { SwitchIdelType(IdelAniType::SeedingShake); }});
}

void MushroomItem::PlayGrowth() {
  if (isFlying_) return;
  StopIdelAni();
  growth_.Kill();
  ShowMushroom();
  Object *seedling = img_seedingIcon->object, *icon = img_icon->object;
  // ShowMushroom has just hidden the seedling. It is shown once more, without its kind, to swell
  // and fade over 0.3 seconds while the mushroom comes up.
  seedling->SetActive(true);
  seedKind->object->SetActive(false);
  ScaleTo(seedling, Vec2(1.5f), 0.3f);
  Tween::To<&Image::color>(img_seedingIcon.Get(), {1, 1, 1, 0}, 0.3f,
                           {.onComplete = [this] { img_seedingIcon->object->SetActive(false); }});

  icon->SetLocalScale({0.3f, 0.4f, 1});
  const auto x = [icon](float from, float to, float seconds) {
    return Stretch(icon, 0, from, to, seconds, Ease::InQuad);
  };
  const auto y = [icon](float from, float to, float seconds, Ease ease) {
    return Stretch(icon, 1, from, to, seconds, ease);
  };
  // Rises in three pushes, each a little too far and then back: 0.6 to 0.5, 0.8 to 0.7, 1.1 to 1.
  // This takes 1.1 seconds and the widening beside it 1.05; then SetUI reads the state again and
  // starts the idle movement that fits it.
  const Tween upwards = Tween::Chain(
      icon, {Tween::Pause(0.2f), y(0.4f, 0.6f, 0.2f, Ease::OutBack), y(0.6f, 0.5f, 0.1f, Ease::OutQuad),
             y(0.5f, 0.8f, 0.2f, Ease::OutBack), y(0.8f, 0.7f, 0.1f, Ease::OutQuad),
             y(0.7f, 1.1f, 0.2f, Ease::OutBack), y(1.1f, 1, 0.1f, Ease::OutQuad)});
  const Tween sideways = Tween::Chain(icon, {Tween::Pause(0.25f), x(0.3f, 0.6f, 0.3f), Tween::Pause(0.2f),
                                             x(0.6f, 0.8f, 0.1f), Tween::Pause(0.1f), x(0.8f, 1, 0.1f)});
  growth_ = Tween::Together(icon, {upwards, sideways}, {.onComplete = [this] { SetUI(); }});
}

void MushroomItem::PlayWithered() {
  if (!isFlying_) SetUI();
}

// --- Picking ---

std::optional<float> MushroomItem::TouchedAt(Vec2 from, Vec2 to) const {
  const Rect area = Box::Of(object)->OnScreen();
  const Vec2 middle = area.Center(), way = to - from;
  const float length = glm::dot(way, way);
  // How far along the stroke its point nearest to the middle lies, from 0 to 1. For a stroke from
  // (0, 0) to (100, 0) and a middle at (40, 10) that is 0.4. A press has no length and is tested
  // as a point.
  const float along = length > 0 ? std::clamp(glm::dot(middle - from, way) / length, 0.f, 1.f) : 0;
  // Measured in parts of the item's own size, so the touched area is an ellipse that leaves the
  // corners out. At a size of 80 a distance of 10 is 0.125 and counts, while 40 is 0.5 and does
  // not.
  if (glm::length((from + way * along - middle) / area.Size()) >= 0.45f) return std::nullopt;
  return along;
}

void MushroomItem::Choose(bool isChosen) {
  if (!isFlying_) ScaleTo(collectRoot, Vec2(isChosen ? 1.18f : 1), 0.12f, Ease::OutBack);
}

void MushroomItem::Collect(int place) {
  constexpr float kApart = 0.09f;  // seconds
  // Set before anything moves, so that events which arrive during the wait and the flight leave
  // this picture alone.
  isFlying_ = true;
  place_ = place;
  StopIdelAni();
  Object* flying = collectRoot;
  // Choose may still be scaling this root, which would spoil the stretching below.
  Tween::KillAll(flying);
  // Over its neighbours, and over the tutorial's veil.
  flying->GetOrAdd<Canvas>()->order = UILayerConst::GuideLayerLowestDown;
  const auto hold = [flying](Vec2 pivot) {
    return Tween::Call([flying, pivot] { GameObjectUtil::SetPivot(*flying, pivot); });
  };
  const Tween leave = Tween::Call([this] {
    shadow->object->SetActive(false);
    Play("SFX_Pop_Designed_Collect_1.wav", 1, SoundModule::PitchOf(place_));
  });
  // Mushrooms of one sweep leave one after another: place 3 waits 0.27 seconds. The pivot decides
  // which end stays put, so it stretches up from its foot, is then drawn up towards its top, and
  // settles on its foot again.
  growth_ = Tween::Chain(flying,
                         {Tween::Pause(float(place) * kApart), leave, hold(kFoot),
                          ScaleTo(flying, {1, 1.4f}, 0.2f, Ease::OutQuad), hold(kTop),
                          ScaleTo(flying, {1.3f, 0.6f}, 0.1f), hold(kFoot), ScaleTo(flying, {1, 1}, 0.1f)},
                         {.onComplete = [this] { Fly(); }});
}

void MushroomItem::Fly() {
  constexpr float kSeconds = 0.5f;
  const Vec3 start = collectRoot->Position(), end = bucket_ ? GameObjectUtil::MiddleOf(*bucket_) : start;
  // Aside and then down: above the bed there is something to read.
  const Vec3 first(start.x + (end.x - start.x) / 3, start.y, start.z), second(end.x, start.y, start.z);
  growth_ = GameObjectUtil::Fly(*collectRoot, start, first, second, end, kSeconds,
                                {.ease = Ease::Linear, .onComplete = [this] { Land(); }});
}

void MushroomItem::Land() {
  // Has to be cleared before SetUI, which does nothing for an item in flight.
  isFlying_ = false;
  shadow->object->SetActive(true);
  // From here on what Collect and Fly have changed is undone: drawing order, pivot and position.
  // The root is then back in its place for whatever grows there next.
  collectRoot->Remove(collectRoot->Get<Canvas>());
  GameObjectUtil::SetPivot(*collectRoot, kMiddle);
  Box::Of(collectRoot.Get())->SetPosition(Vec2(0));
  Play("coinCollectEnd.mp3", 1, SoundModule::PitchOf(place_));
  SetUI();
}

}  // namespace game
