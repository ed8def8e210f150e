#include "game/scene/world/FairyFlight.h"

#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/scene/Attention.h"

namespace game {
namespace {

constexpr double kGivenUp = 0.1;  // seconds; by then the place before is given up

struct LeavingFairy {
  Ref<Object> figure;
};

}  // namespace

void FairyFlight::Awake() {
  body_ = object->Find("Body");
  body_->SetActive(false);
  comesFrom_ = Run::Get<Clock>().Time() + kGivenUp;
}

void FairyFlight::Update() {
  if (isHere_ || Run::Get<Clock>().Time() < comesFrom_ || Run::Get<LeavingFairy>().figure ||
      !Run::Get<Attention>().IsFreeFor(Interruption::Help))
    return;
  isHere_ = true;
  place_ = object->Position();
  body_->SetActive(true);
  object->Get<Animator>()->Play("Come");
}

void FairyFlight::OnMoved() {
  if (object->Position() != place_) FlyOff();
}

// What flies off is a figure of its own: the place may be gone with the next frame.
void FairyFlight::FlyOff() {
  if (!std::exchange(isHere_, false)) return;
  if (object->Parent()->Active()) {  // else all of the island goes out of sight
    Object* figure = Object::Create("LeavingFairy", object->Parent());
    figure->SetPosition(place_);
    figure->SetRotation(object->Rotation());
    figure->SetLocalScale(object->LocalScale());
    Object::Instantiate(*body_, figure);
    auto* flight = figure->Add<Animator>();
    flight->clips = "Fairy";
    flight->Play("Go", {.onEnd = [figure] { figure->Destroy(); }});
    Run::Get<LeavingFairy>().figure = figure;
  }
  body_->SetActive(false);
}

}  // namespace game
