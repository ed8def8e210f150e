/*
 * Sets up a prop that guards a plot, and plays how it catches a raccoon. InstantiatePropItem adds
 * the effect that suits the model, and TriggerPropItem uses up one defence and starts it. Catch
 * runs the common course and leaves two steps, Seize and Recover, to the net or the dog. When it
 * is done, its callback lets Invalid remove a prop that is used up or out of time, and then tells
 * the player.
 */
#include "game/social/cropsteal/PropItem.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "game/art/ModelView.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/ItemConfig.h"
#include "game/events/BuffModule.h"
#include "game/npc/development/NpcConf.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/CountdownBubbles.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/PropItemModule.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/cropsteal/VisitPromptDialog.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

namespace {

constexpr float kDogSize = 1.8f;

// To whoever looks at the island.
Quat DogsView() { return glm::angleAxis(glm::radians(160.f), Vec3(0, 1, 0)); }

void PlayClip(Object* figure, std::string_view clip) {
  if (auto* animator = figure ? figure->Get<Animator>() : nullptr) animator->Play(clip, {.fade = 0.1f});
}

Object* FindDog(const Object& prop) { return prop.FindDeep("Animal"); }

}  // namespace

// --- The catch ---

void TrapPropItemEffect::PlayPropEffect(std::function<void()> onFinished) {
  Forget(Catch(std::move(onFinished), Life()));
}

// The steps add up to 1.6 seconds of walking, the time Seize takes, and 3.2 of rising: 6 seconds
// with the net, 7.4 with the dog. The callback comes last, when the raccoon is gone.
Task<> TrapPropItemEffect::Catch(std::function<void()> onFinished, std::stop_token stop) {
  constexpr float kFrom = 5, kWalk = 1.6f, kRise = 3.2f, kHeight = 12;
  constexpr float kBalloonOverHead = 1.1f;
  // Raccoon and balloon both hang on this seat, so moving it moves them together, and Seize can
  // whirl the raccoon about without knowing its figure.
  Ref<Object> seat = Object::Create("BalloonPoint", object);
  seat->SetLocalPosition({kFrom, 0, 0});
  seat->SetLocalRotation(glm::angleAxis(glm::radians(-90.f), Vec3(0, 1, 0)));
  Ref<Object> raccoon = CropStealingNpc::MakeFigure(*seat);
  PlayClip(raccoon, "Walk");
  Tween::Move(seat, Vec3(0), kWalk);
  co_await Delay(kWalk, stop);

  PlayClip(raccoon, "Frightened");
  co_await Seize(seat, stop);
  Recover();

  // The seat may have been destroyed during the waits, so it is tested again before use.
  if (seat) {
    Object* balloon = ModelView::Make("prop_balloon", seat);
    balloon->SetLocalPosition({0, kBalloonOverHead, 0});
    balloon->SetLocalScale(0);
    Tween::Scale(balloon, 2.2f, 0.4f, {.ease = Ease::OutBack});
    // Starts from wherever Seize has left the seat. After the dog's round that is (1.5, 0.5, 0),
    // and the raccoon rises to 12.5.
    Tween::Move(seat, seat->LocalPosition() + Vec3(0, kHeight, 0), kRise, {.ease = Ease::InQuad});
  }
  co_await Delay(kRise, stop);
  if (seat) seat->Destroy();
  if (onFinished) onFinished();
}

Task<> TrapPropItemEffect::Seize(Ref<Object>, std::stop_token stop) {
  constexpr float kFright = 1.2f;
  if (Object* net = object->FindDeep("Net")) {
    Tween::Move(net, net->LocalPosition() - Vec3(0, 0.5f, 0), 0.25f, {.ease = Ease::InCubic});
    Tween::Scale(net, {0.8f, 1, 0.8f}, 0.25f);
  }
  co_await Delay(kFright, stop);
}

void TrapPropItemEffect::Recover() {
  constexpr float kAfter = 3;  // seconds, until the raccoon is high above
  if (Object* net = object->FindDeep("Net")) {
    // Reckoned from where the net is now. That works because Seize waits 1.2 seconds, well beyond
    // the 0.25 its lowering takes.
    Tween::Move(net, net->LocalPosition() + Vec3(0, 0.5f, 0), 0.25f, {.delay = kAfter});
    Tween::Scale(net, 1, 0.25f, {.delay = kAfter});
  }
}

Task<> DogPropItemEffect::Seize(Ref<Object> seat, std::stop_token stop) {
  constexpr float kSeconds = 2.6f, kTurns = 2, kRadius = 1.5f, kBehind = 1.3f, kAboveCrop = 0.5f;
  Object* dog = FindDog(*object);
  // Without a dog the step ends at once, and the catch goes on to the balloon.
  if (!dog) co_return;
  GameManager::SoundModule().PlaySound("Sound/dog.mp3");
  PlayClip(dog, "Move");
  const Vec3 lookout = dog->LocalPosition();
  // Each from where it stands into the round, and along it from there.
  const auto run = [](Object* who, Vec3 from, float angle, float way) {
    // Reaches 1 after a quarter of the way, which is half a turn; until then the place is blended
    // from the start into the circle, so that nobody leaps onto it.
    const float joined = std::min(way * 4, 1.f);
    const Vec3 round(kRadius * std::cos(angle), kAboveCrop, kRadius * std::sin(angle));
    who->SetLocalPosition(glm::mix(from, round, joined));
    who->SetLocalRotation(glm::angleAxis(-angle, Vec3(0, 1, 0)));
  };
  Tween::Value<float>(dog, 0, 1, kSeconds, [=, dog = Ref(dog)](float way) {
    const float angle = way * kTurns * glm::two_pi<float>();
    // Two full turns, with the dog 1.3 radians behind, about 75 degrees. Each is tested on its
    // own, as either may go while the tween runs.
    if (seat) run(seat, Vec3(0), angle, way);
    if (dog) run(dog, lookout, angle - kBehind, way);
  });
  co_await Delay(kSeconds, stop);
}

// Up to his lookout again, and pleased with himself.
void DogPropItemEffect::Recover() {
  Object* dog = FindDog(*object);
  if (!dog) return;
  // Taken from the model, since the dog's own position is now somewhere on the round.
  const Vec3 lookout = object->Get<ModelView>()->Point("Animal");
  Tween::Jump(dog, lookout, 1, 1, 0.6f, {.onComplete = [dog = Ref(dog)] { PlayClip(dog, "show1"); }});
  Tween::Rotate(dog, DogsView(), 0.6f);
}

// --- The prop ---

bool PropItem::PoseDog(const Object& prop) {
  Object* dog = FindDog(prop);
  if (!dog) return false;
  dog->SetLocalScale(kDogSize);
  dog->SetLocalRotation(DogsView());
  return true;
}

PropItem* PropItem::InstantiatePropItem(int buffId, Object& plot) {
  const BuffList* kind = BuffModule::GetBuffList(buffId);
  if (!kind) return nullptr;
  Object* object = ModelView::Make(kind->PropItemPath(), &plot);
  object->SetLocalPosition(Vec3(0));
  object->SetLocalRotation(Quat(1, 0, 0, 0));
  // PoseDog both poses the dog and tells whether there is one. Exactly one effect is added, and
  // TriggerPropItem finds it through the common base.
  if (PoseDog(*object))
    object->Add<DogPropItemEffect>();
  else
    object->Add<TrapPropItemEffect>();
  return object->Add<PropItem>();
}

void PropItem::Init(Uid plot, const ws::PropsInfo& info) {
  plot_ = plot;
  RefreshData(info);
}

void PropItem::RefreshData(const ws::PropsInfo& info) {
  info_ = info;
  Invalid();
}

void PropItem::Invalid() {
  const bool isOver = info_.leftdefense() < 1 || info_.endtime() <= DateUtil::NewDate();
  // Over with no defence left, or from the very second of the end time. During a catch the removal
  // is put off, and the callback in TriggerPropItem asks again.
  if (isOver && !isCatching_) GameManager::PropItemModule().RemovePropItem(plot_, *this);
}

void PropItem::TriggerPropItem() {
  object->SetActive(true);
  // Counted at the start: a prop with one defence stands at 0 while it catches, and only
  // isCatching_ keeps it there until the scene is over.
  info_.set_leftdefense(info_.leftdefense() - 1);
  isCatching_ = true;
  object->Get<PropItemEffectBase>()->PlayPropEffect([this] {
    // Has to be cleared before Invalid, which would otherwise keep a used-up prop. Invalid may
    // remove this prop, so what follows uses none of its members.
    isCatching_ = false;
    Invalid();
    VisitPromptDialog::ShowDialog(
        {.Title = LanguageHelper::Text("TriggerPropTitle"),
         .Desc = LanguageHelper::Format("TriggerPropDesc", NpcConf().GetStealFailStamina()),
         .ConfirmText = LanguageHelper::Text("confirm"),
         .PromptNpcType = PromptNpcType::StealFail});
  });
}

void PropItem::ShowBubble() {
  const BuffList* kind = BuffModule::GetBuffList(info_.propsid());
  const BubblePlace place = IsVisiting() ? BubblePlace::Visit : BubblePlace::Home;
  auto* bubble = kind ? GameManager::BubbleModule().Create<BubbleTime>(*object, place) : nullptr;
  // Only the end is stored, so the start is the end less the duration: 5000 and 3600 give 1400.
  if (bubble) bubble->ShowBubbleTime(Low32(info_.endtime() - kind->duration), Low32(info_.endtime()));
}

void PropItem::HideBubble() { GameManager::BubbleModule().Remove<BubbleTime>(*object); }

}  // namespace game
