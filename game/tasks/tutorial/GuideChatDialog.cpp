#include "game/tasks/tutorial/GuideChatDialog.h"

#include "engine/animation/Tween.h"
#include "game/config/language/LanguageManager.h"

namespace game {

VIEW(GuideChatDialog, View)

namespace {

// From the middle of the screen.
Vec2 PlaceOf(GuideDialogPos place, Vec2 manual) {
  switch (place) {
    case GuideDialogPos::Manual:
      return manual;
    case GuideDialogPos::Up:
      return {-300, 120};
    case GuideDialogPos::Down:
      return {100, -300};
    case GuideDialogPos::Middle:
      return {0, 120};
    case GuideDialogPos::Middle2:
      return {-300, 30};
    case GuideDialogPos::Middle3:
      return {-300, -30};
    case GuideDialogPos::Middle4Pos:
      return {-100, -30};
    case GuideDialogPos::UpperLeft:
      return {-450, 150};
    case GuideDialogPos::Down2Pos:
      return {-300, -360};
    case GuideDialogPos::Down3Pos:
      return {-70, -360};
    case GuideDialogPos::Mushroom:
      return {-360, -580};
  }
  return manual;
}

}  // namespace

void GuideChatDialog::Start() {
  subscriptions_ += LanguageManager::OnLanguageChanged().Subscribe([this](const std::string&) { FitBox(); });
}

void GuideChatDialog::Init(Phrase words, GuideDialogPos place, Vec2 manual) {
  Box::Of(object)->SetPosition(PlaceOf(place, manual));
  SetText(std::move(words));
  if (initialScale_ == Vec3(0)) initialScale_ = object->LocalScale();
  if (ifAnimation) ShowDialog();
}

void GuideChatDialog::SetText(Phrase words) {
  text->Set(std::move(words));
  FitBox();
}

void GuideChatDialog::FitBox() { SpeechBox::Fit(*dialogRect, *text, 120); }

void GuideChatDialog::ShowDialog() {
  Tween::KillAll(object);
  object->SetLocalScale(0);
  const float rest = initialScale_.x;
  Tween::Chain(object, {Tween::Scale(object, rest * popupScaleRate, popupTime),
                        Tween::Scale(object, rest, popupTime)});
}

void GuideChatDialog::HideDialog() {
  Tween::KillAll(object);
  Tween::Scale(object, 0, popupTime / 3, {.onComplete = [this] { object->Destroy(); }});
}

}  // namespace game
