/*
 * Runs the wheel of fortune that stands in the world: its animations, the camera before it, the
 * prizes on its disc and its turning. Start finds the parts of the model and registers the wheel
 * for Get(). OpenCam and CloseCam borrow and return the camera, OpenTurntable and CloseTurntable
 * switch the wheel itself, and neither pair calls the other. Prizes are children of the disc, so
 * all turning goes through SetAngle and carries them along.
 */
#include "game/events/wheel/ResourceWheel3DController.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/render/CloseUp.h"
#include "engine/render/Palette.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/art/Catalogue.h"
#include "game/art/ModelView.h"
#include "game/art/icons/IconNames.h"
#include "game/events/ResourceWheelModule.h"
#include "game/map/BuildDataManager.h"
#include "game/rules/ItemIds.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Effects.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// Degrees from one slot to the next: 30 if there are twelve.
constexpr float kStep = 360.f / ResourceWheel3DController::kSlots;
// In units of the model.
constexpr float kRadius = 1.8f, kPrizeRadius = 1.0f, kLabelRadius = 1.39f, kPrizeSize = 0.41f,
                kDigitHeight = 0.25f;
// Negative z points to the viewer, as the camera in OpenCam also stands at a negative z.
constexpr float kFront = -0.205f;  // of the disc's face
constexpr float kCameraSeconds = 0.7f;

// Filled in by Start, through which Get() finds the wheel.
struct TheWheel {
  Ref<ResourceWheel3DController> wheel;
};

// Of the numbers, by slot.
constexpr Color kLabelColors[] = {{1, 0.8431f, 0.847f},
                                  {0.9921f, 0.9176f, 0.8745f},
                                  {1, 0.9176f, 0.8705f},
                                  {1, 1, 1},
                                  {1, 1, 1},
                                  {1, 1, 1},
                                  {0.8156f, 0.9921f, 1},
                                  {0.8156f, 0.9921f, 1},
                                  {0.8078f, 0.8862f, 1},
                                  {1, 0.9137f, 0.8666f},
                                  {1, 0.9137f, 0.8666f},
                                  {1, 0.8705f, 0.9568f}};

// Clockwise, as seen from the front.
Quat About(float degrees) { return glm::angleAxis(glm::radians(-degrees), Vec3(0, 0, 1)); }

std::string Label(int count) {
  constexpr int kLongest = 999;
  // 999 stays "999" and 1500 becomes "1.5k". AddPrize needs a digit model for each character that
  // can come out of here.
  return count > kLongest ? fmt::format("{}k", double(count) / 1000) : std::to_string(count);
}

}  // namespace

ResourceWheel3DController* ResourceWheel3DController::Get() { return Run::Get<TheWheel>().wheel; }

void ResourceWheel3DController::Start() {
  const auto* model = object->Get<ModelView>();
  boat_ = object->FindDeep("SpinBoat");
  disc_ = object->FindDeep("Wheel");
  face_ = object->FindDeep("Face");
  // Leaves before the wheel is registered, so whoever gets it from Get() can rely on boat and
  // disc. The face may be missing; UpdateRewBg checks for that.
  if (!model || !boat_ || !disc_) return LogError("the wheel of fortune has no disc");
  Run::Get<TheWheel>().wheel = this;
  boat_->GetOrAdd<Animator>()->clips = "SpinBoat";
  disc_->GetOrAdd<Animator>()->clips = "SpinLight";
  // The wheel may have been opened before its start. PlayBoatAnima does nothing while there is no
  // boat, so the state is caught up with here.
  PlayBoatAnima(isOpen_ ? BoatAnimType::Idle02 : BoatAnimType::Idle01);
  PlayLightAnima(LightAnimType::SpinBoat_Glow_VFX);
  cat_ = ModelView::Make("cat", boat_);
  // The cat hangs on the boat and moves with it, but its point is given in the wheel's space. So
  // it goes through world space into the boat's.
  cat_->SetLocalPosition(boat_->ToLocal(object->ToWorld(model->Point("Cat"))));
  cat_->SetLocalRotation(FromEuler({0, 180, 0}));
  cat_->SetLocalScale(0.75f);
  AddBackdrop();
  sparks_ = Effects::Sparks(*object);
  sparks_->object->SetLocalPosition(model->Point("Top"));
  const auto& wheels = GameManager::ResourceWheelModule().TurntableInfos.turnlist();
  // The first table is shown until another is asked for. If none has arrived yet, the disc gets no
  // prizes here.
  if (!wheels.empty()) CreateRewardList(wheels[0].turnconfig().turntype());
  if (prizes_) prizes_->SetActive(isOpen_);
  WaveNowAndThen();
}

void ResourceWheel3DController::OnDisable() {
  // There is no time for a flight back: the running one is stopped and the camera returned at
  // once.
  if (!hasCamera_) return;
  moving_.Kill();
  ShineOnFront(false);
  GiveCameraBack();
}

void ResourceWheel3DController::WaveNowAndThen() {
  // Calls itself again after each wait of 10 to 20 seconds, also while the wheel is open, when
  // only the waving is left out. One call from Start is therefore enough.
  Invoke(float(Run::Get<Random>().Range(10, 20)), [this] {
    if (!isOpen_) PlayCatAnima(CatAnimType::Wave);
    WaveNowAndThen();
  });
}

void ResourceWheel3DController::PlayCatAnima(CatAnimType type) {
  // The null checks here and in the two methods below allow calls before Start has found the
  // parts.
  auto* animator = cat_ ? cat_->Get<Animator>() : nullptr;
  if (animator)
    animator->Play(type == CatAnimType::Victory ? "show1" : type == CatAnimType::Wave ? "show2" : "Idle01");
}

void ResourceWheel3DController::PlayLightAnima(LightAnimType type) {
  // The clip is found by the enumerator's name, so the names in LightAnimType and BoatAnimType
  // have to match the clips of the model.
  if (auto* animator = disc_ ? disc_->Get<Animator>() : nullptr) animator->Play(EnumName(type));
}
void ResourceWheel3DController::PlayBoatAnima(BoatAnimType type) {
  if (auto* animator = boat_ ? boat_->Get<Animator>() : nullptr)
    animator->Play(EnumName(type), {.fade = 0.4f});
}

// --- The camera ---

// The island's own camera rests meanwhile, and takes over again where it was.
void ResourceWheel3DController::OpenCam() {
  constexpr Vec3 kFrom{0, 3.6f, -11.5f}, kAt{0, 2.45f, 0};
  Object* camera = Run::Get<TheCamera>().GetCamera();
  if (!camera) return;
  // The hold on the island's camera lasts as long as this subscription. GiveCameraBack ends it.
  subscriptions_ += Run::Get<TheCamera>().SetCameraStatic();
  Run::Get<CameraPerspective>().isInCharge = false;
  hasCamera_ = true;
  Run::Get<CloseUp>() = {&Run::Get<Stage>().world, Vec4(disc_->Position(), kRadius)};
  ShineOnFront(true);
  // Place and target are given in the wheel's own directions, so the camera ends up in front of it
  // whichever way the wheel faces.
  const Vec3 place = object->Position() + object->Rotation() * kFrom;
  const Vec3 way = object->Position() + object->Rotation() * kAt - place;
  // A positive pitch looks down. From 3.6 to 2.45 in height over a distance of 11.5 that is about
  // 5.7 degrees.
  const float pitch = glm::degrees(std::atan2(-way.y, glm::length(Vec2(way.x, way.z))));
  const float yaw = glm::degrees(std::atan2(way.x, way.z));
  // A flight back from CloseCam may still be under way. Left running, it would give the camera
  // away at its end.
  moving_.Kill();
  moving_ = Tween::Together(
      this, {Tween::MoveInWorld(camera, place, kCameraSeconds, {.ease = Ease::InOutQuad}),
             Tween::Rotate(camera, FromEuler({pitch, yaw, 0}), kCameraSeconds, {.ease = Ease::InOutQuad})});
}

// For most of the day the sun is behind the wheel. Seen from so near it comes from the front.
void ResourceWheel3DController::ShineOnFront(bool isOn) {
  constexpr Vec3 kSun{-0.5f, 0.9f, -0.9f};
  Object* camera = Run::Get<TheCamera>().GetCamera();
  std::optional<Ambience>* light = camera ? &camera->Get<Camera>()->light : nullptr;
  if (!light) return;
  // Emptied in both cases. Switching on then fills it with a copy of the stage's ambience in which
  // only the sun's direction differs, so the stage itself isn't changed.
  light->reset();
  if (!isOn) return;
  *light = Run::Get<Stage>().ambience;
  (*light)->sunDirection = glm::normalize(object->Rotation() * kSun);
}

void ResourceWheel3DController::CloseCam() {
  Object* camera = Run::Get<TheCamera>().GetCamera();
  if (!hasCamera_ || !camera) return;
  ShineOnFront(false);
  // Flies to where the island's camera would stand now, and only hands over on arrival. That way
  // the picture doesn't jump when CameraPerspective takes charge.
  const CameraBase::Pose pose = Run::Get<CameraPerspective>().GetPose();
  moving_.Kill();
  moving_ =
      Tween::Together(this,
                      {Tween::MoveInWorld(camera, pose.Position(), kCameraSeconds, {.ease = Ease::InOutQuad}),
                       Tween::Rotate(camera, pose.Rotation(), kCameraSeconds, {.ease = Ease::InOutQuad})},
                      {.onComplete = [this] { GiveCameraBack(); }});
}

void ResourceWheel3DController::GiveCameraBack() {
  // Undoes what OpenCam has set, apart from the light, which the callers reset through
  // ShineOnFront. With hasCamera_ false, a later OnDisable or CloseCam does nothing.
  hasCamera_ = false;
  Run::Get<CloseUp>() = {};
  Run::Get<CameraPerspective>().isInCharge = true;
  subscriptions_.End();
}

void ResourceWheel3DController::OpenTurntable() {
  // A second call while open does nothing, so the fade doesn't start over.
  if (std::exchange(isOpen_, true)) return;
  FadeBackdrop(1, kCameraSeconds);
  PlayBoatAnima(BoatAnimType::Idle02);
  ShowShelterBuild(false);
  if (prizes_) prizes_->SetActive(true);
}

void ResourceWheel3DController::CloseTurntable() {
  if (!std::exchange(isOpen_, false)) return;
  FadeBackdrop(0, 0.1f);
  PlayLightAnima(LightAnimType::SpinBoat_Glow_VFX);
  PlayBoatAnima(BoatAnimType::Idle01);
  if (prizes_) prizes_->SetActive(false);
  // Not in front of the camera while it leaves.
  Invoke(1, [this] {
    // The wheel may have been opened again within that second; the signs then stay hidden.
    if (!isOpen_) ShowShelterBuild(true);
  });
}

void ResourceWheel3DController::ShowShelterBuild(bool isShow) {
  // Everything hidden before is shown first, even if it is to be hidden again. So the two lists
  // hold just what is hidden now, and a repeated call can't add anything twice. Objects that are
  // gone by now are skipped.
  for (const auto& sign : std::exchange(hidden_, {}))
    if (sign) sign->SetActive(true);
  for (const auto& person : std::exchange(people_, {}))
    if (person) person->SetVisible(true);
  if (isShow) return;
  HideHangingSigns();
  HidePeople();
}

// Hints and the signs of idle workshops hang in the air all round.
void ResourceWheel3DController::HideHangingSigns() {
  for (const Construction* other : object->Parent()->GetAllInChildren<Construction>()) {
    // A guide marker vanishes as a whole. Of other constructions only the sign does, and the
    // building stays.
    if (other->unitId == kGuideMarker)
      Hide(*other->object);
    else if (Object* sign = other->object->Find("IdleMark"))
      Hide(*sign);
  }
}

// The people go on with what they do, unseen.
void ResourceWheel3DController::HidePeople() {
  const Object* people = GameManager::InitGameModule().npcParent;
  if (!people) return;
  for (ModelView* person : people->GetAllInChildren<ModelView>()) {
    person->SetVisible(false);
    people_.emplace_back(person);
  }
}

void ResourceWheel3DController::Hide(Object& other) {
  other.SetActive(false);
  hidden_.emplace_back(&other);
}

// --- Prizes ---

void ResourceWheel3DController::CreateRewardList(int turnType) {
  const std::vector<ws::TurnRwd> rewards = GameManager::ResourceWheelModule().GetTurnTableReward(turnType);
  // The message says that the configuration of the wheel's prizes is empty. The prizes already on
  // the disc are left as they are.
  if (rewards.empty()) return LogError("转盘奖励配置为空");
  if (!disc_) return;
  UpdateRewBg(turnType);
  // The old set is replaced as a whole, and removed at once so that two sets never lie on the disc
  // together.
  if (prizes_) prizes_->DestroyNow();
  prizes_ = Object::Create("Prizes", disc_);
  prizes_->SetLocalPosition({0, 0, kFront});
  prizes_->SetActive(isOpen_);
  // Rewards beyond the last slot are left out, and with fewer rewards the remaining slots stay
  // empty. Of each reward only the first item is shown.
  for (int place = 0; place < std::min(kSlots, int(rewards.size())); ++place)
    if (const auto& items = rewards[size_t(place)].rewardlist(); !items.empty())
      AddPrize(place, items[0].itemid(), items[0].itemcnt());
}

void ResourceWheel3DController::UpdateRewBg(int turnType) {
  const std::string model = fmt::format("wheel_face_{}", turnType);
  // A table without a face model of its own keeps the present one.
  if (!HasModel(model) || !face_) return;
  if (auto* old = face_->Get<ModelView>(); old && old->Model() == model) return;
  // Made before the old face is destroyed, because it takes over that one's position.
  Object* face = ModelView::Make(model, disc_);
  face->SetLocalPosition(face_->LocalPosition());
  face->SetLocalRotation(Quat(1, 0, 0, 0));
  face_->DestroyNow();
  face_ = face;
}

void ResourceWheel3DController::AddBackdrop() {
  constexpr int kRays = 14;
  constexpr float kBehind = 0.55f, kSecondsForARound = 50;
  turntableImage_ = Object::Create("Backdrop", object);
  // Placed behind the disc, as positive z points away from the viewer.
  turntableImage_->SetLocalPosition(object->ToLocal(disc_->Position()) + Vec3(0, 0, kBehind));
  turntableImage_->SetLocalRotation(Quat(1, 0, 0, 0));
  for (int ray = 0; ray < kRays; ++ray) {
    Object* one = ModelView::Make("wheel_ray", turntableImage_);
    one->SetLocalPosition(Vec3(0));
    one->SetLocalRotation(About(360.f / kRays * float(ray)));
  }
  // Hidden until FadeBackdrop switches it on; the turning below is set up once and has no end.
  turntableImage_->SetActive(false);
  Tween::Turn(turntableImage_, 360, {0, 0, 1}, kSecondsForARound,
              {.ease = Ease::Linear, .loops = Tween::kForever});
}

void ResourceWheel3DController::FadeBackdrop(float alpha, float seconds) {
  if (!turntableImage_) return;
  turntableImage_->SetActive(true);
  // Stops an earlier fade, whose completion could otherwise hide the backdrop just after it was
  // opened again.
  fading_.Kill();
  // Starts from the opposite of its goal, so `alpha` is meant to be 0 or 1. The rays reach at most
  // 0.45 of full opacity.
  fading_ = Tween::Value<float>(this, 1 - alpha, alpha, seconds,
                                [this](const float& now) {
                                  for (ModelView* ray : turntableImage_->GetAllInChildren<ModelView>())
                                    ray->SetLook({.tint = Color(1, 1, 1, now * 0.45f), .castsShadow = false});
                                },
                                {.onComplete = [this, alpha] { turntableImage_->SetActive(alpha > 0); }});
}

void ResourceWheel3DController::AddPrize(int place, int itemId, int count) {
  Object* slot = Object::Create(fmt::format("slot{}", place + 1), prizes_);
  slot->SetLocalPosition(Vec3(0));
  // Each slot sits in the middle of the disc and is only turned, so everything in it can be placed
  // straight up at its radius. With twelve slots, place 3 is turned by 90 degrees and points to
  // the right.
  slot->SetLocalRotation(About(float(place) * kStep));

  Object* prize = ModelView::Make(ModelOfIcon(ResourceWheelModule::GetTurntableIconById(itemId)), slot);
  const Bounds& bounds = prize->Get<ModelView>()->Size();
  // What is long and thin may be longer than the others, or a ticket would be too small to be known.
  constexpr float kShare = 0.8f;  // of its length, that counts
  // A model without any extent would lead to a division by zero below.
  const Vec3 size = glm::max(bounds.Size(), 0.01f);
  // For a wanted size of 0.41, a model of 1 by 1 is scaled by 0.41. One of 2 by 0.5 has the same
  // area, but 0.8 of its length is 1.6, so it gets about 0.26 and ends up 0.51 long.
  const float scale = ResourceWheelModule::GetSizeById(itemId, kPrizeSize) /
                      std::max(std::sqrt(size.x * size.y), std::max(size.x, size.y) * kShare);
  // Gold lies on gold.
  prize->Get<ModelView>()->SetLook({.outline = palette::White});
  prize->SetLocalScale({scale, scale, scale * 0.4f});  // flat, so that it doesn't reach out of the disc
  prize->SetLocalRotation(Quat(1, 0, 0, 0));
  // The middle of the model's rear side. Subtracted after scaling, it puts that side on the disc's
  // face with the prize standing out towards the viewer. This works without a rotation because the
  // prize has none.
  const Vec3 back(bounds.Center().x, bounds.Center().y, bounds.max.z);
  prize->SetLocalPosition(Vec3(0, kPrizeRadius, 0) - back * Vec3(scale, scale, scale * 0.4f));

  const std::string label = Label(count);
  constexpr float kWidth = 0.66f * kDigitHeight;
  for (size_t i = 0; i < label.size(); ++i) {
    Object* digit =
        ModelView::Make(fmt::format("digit_{}", label[i] == '.' ? "dot" : std::string(1, label[i])), slot);
    // Centred on the slot: three characters stand at -0.165, 0 and 0.165.
    const float x = (float(i) - float(label.size() - 1) / 2) * kWidth;
    // Indexed by slot, so kLabelColors needs an entry for each of the kSlots.
    digit->Get<ModelView>()->SetLook({.tint = kLabelColors[place], .outline = palette::Ink});
    digit->SetLocalPosition({x, kLabelRadius - kDigitHeight / 2, -0.02f});
    digit->SetLocalRotation(Quat(1, 0, 0, 0));
    digit->SetLocalScale(kDigitHeight / 2);
  }
}

// --- Turning ---

void ResourceWheel3DController::SetAngle(float degrees) {
  // Not wrapped at 360: the angle grows with each spin, and LandOn and TopSlot take it modulo a
  // round.
  angle_ = degrees;
  if (disc_) disc_->SetLocalRotation(About(degrees));
}

Tween ResourceWheel3DController::Turn(float degrees, float seconds, Ease ease) {
  turning_.Kill();
  // Relative to wherever the disc stands, also when a turn was just broken off.
  return turning_ = Tween::Value<float>(this, angle_, angle_ + degrees, seconds,
                                        [this](const float& now) { SetAngle(now); }, {.ease = ease});
}

Tween ResourceWheel3DController::LandOn(int slot, float seconds) {
  constexpr float kRounds = 4;
  // Slot n is on top when the disc is turned back by n - 1 steps. fmod keeps the sign, so a
  // negative rest gets one round added below. With twelve slots, from angle 0 to slot 4: the rest
  // is -90, thus 270, and with three more rounds the disc turns by 1350. It turns clockwise by at
  // least three rounds and less than four.
  const float rest = std::fmod(float(slot - 1) * -kStep - angle_, 360.f);
  return Turn((rest < 0 ? rest + 360 : rest) + 360 * (kRounds - 1), seconds, Ease::OutQuad);
}

void ResourceWheel3DController::StopAt(int slot) {
  // A running turn would overwrite the angle in its next step.
  turning_.Kill();
  SetAngle(float(slot - 1) * -kStep);
}

int ResourceWheel3DController::TopSlot() const {
  // The reverse of LandOn. At an angle of 1350 with twelve slots there are -45 steps, and the
  // remainder is -9, as % keeps the sign. Adding kSlots gives 3, and so slot 4. Between two slots
  // the nearer one counts.
  const int steps = int(std::lround(-angle_ / kStep)) % kSlots;
  return (steps + kSlots) % kSlots + 1;
}

void ResourceWheel3DController::Celebrate() {
  PlayCatAnima(CatAnimType::Victory);
  PlayLightAnima(LightAnimType::SpinBoat_Glow_VFX);
  // Null until Start has made them.
  if (sparks_) sparks_->Play();
}

}  // namespace game
