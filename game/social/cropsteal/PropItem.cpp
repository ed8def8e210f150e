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
#include "game/shell/time/DateUtil.h"
#include "game/social/PropItemModule.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingNpc.h"
#include "game/social/cropsteal/VisitPromptDialog.h"

namespace game {

// --- The catch ---

void TrapPropItemEffect::PlayPropEffect(std::function<void()> onFinished) {
  Forget(Catch(std::move(onFinished), Life()));
}

Task<> TrapPropItemEffect::Catch(std::function<void()> onFinished, std::stop_token stop) {
  constexpr float kFrom = 5, kWalk = 1.6f, kFright = 1.2f, kRise = 3.2f, kHeight = 12;
  constexpr float kBalloonOverHead = 1.1f;
  Ref<Object> seat = Object::Create("BalloonPoint", object);
  seat->SetLocalPosition({kFrom, 0, 0});
  Ref<Object> raccoon = CropStealingNpc::MakeFigure(*seat);
  raccoon->SetLocalRotation(glm::angleAxis(glm::radians(90.f), Vec3(0, 1, 0)));
  const auto play = [&raccoon](std::string_view clip) {
    if (auto* animator = raccoon ? raccoon->Get<Animator>() : nullptr) animator->Play(clip, {.fade = 0.1f});
  };
  play("Walk");
  Tween::Move(seat, Vec3(0), kWalk);
  co_await Delay(kWalk, stop);

  play("Frightened");
  Ref<Object> net = object->FindDeep("Net");
  if (net) {
    Tween::Move(net, net->LocalPosition() - Vec3(0, 0.5f, 0), 0.25f, {.ease = Ease::InCubic});
    Tween::Scale(net, {0.8f, 1, 0.8f}, 0.25f);
  } else {
    Tween::PunchScale(object, Vec3(0.25f), kFright, 6);  // a dog jumps at it
  }
  co_await Delay(kFright, stop);

  if (seat) {
    Object* balloon = ModelView::Make("prop_balloon", seat);
    balloon->SetLocalPosition({0, kBalloonOverHead, 0});
    balloon->SetLocalScale(0);
    Tween::Scale(balloon, 2.2f, 0.4f, {.ease = Ease::OutBack});
    Tween::Move(seat, {0, kHeight, 0}, kRise, {.ease = Ease::InQuad});
  }
  co_await Delay(kRise, stop);
  if (seat) seat->Destroy();
  if (net) {
    Tween::Move(net, net->LocalPosition() + Vec3(0, 0.5f, 0), 0.25f);
    Tween::Scale(net, 1, 0.25f);
  }
  if (onFinished) onFinished();
}

// --- The prop ---

PropItem* PropItem::InstantiatePropItem(int buffId, Object& plot) {
  const BuffList* kind = BuffModule::GetBuffList(buffId);
  if (!kind) return nullptr;
  Object* object = ModelView::Make(kind->PropItemPath(), &plot);
  object->SetLocalPosition(Vec3(0));
  object->SetLocalRotation(Quat(1, 0, 0, 0));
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
  if (isOver && !isCatching_) GameManager::PropItemModule().RemovePropItem(plot_, *this);
}

void PropItem::TriggerPropItem() {
  object->SetActive(true);
  info_.set_leftdefense(info_.leftdefense() - 1);
  isCatching_ = true;
  object->Get<PropItemEffectBase>()->PlayPropEffect([this] {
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
  const BubblePlace place =
      GameManager::VisitHomeModule().IsVisitingFriend() ? BubblePlace::Visit : BubblePlace::Home;
  auto* bubble = kind ? GameManager::BubbleModule().Create<BubbleTime>(*object, place) : nullptr;
  if (bubble) bubble->ShowBubbleTime(int(info_.endtime() - kind->duration), int(info_.endtime()));
}

void PropItem::HideBubble() { GameManager::BubbleModule().Remove<BubbleTime>(*object); }

}  // namespace game
