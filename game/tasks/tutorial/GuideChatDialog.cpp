/*
 * Shows the fairy's words in a box that pops up, may step aside and shrinks away. Init comes
 * first: it sets the place and the resting scale that StandClear, ShowDialog and IsComing rely on.
 * StandClear then tries places on a grid around the intended one. HideDialog ends the object
 * itself, so nothing may use the dialog after that.
 */
#include "game/tasks/tutorial/GuideChatDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "game/config/language/LanguageManager.h"
#include "game/scene/bubbles/OneSpeaker.h"
#include "game/ui/Dialog.h"
#include "game/ui/Words.h"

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

// She asks for nobody's leave, but others wait until she has ended.
void GuideChatDialog::Update() { Run::Get<OneSpeaker>().MaySpeak(*object, OneSpeaker::Rank::Lesson); }

void GuideChatDialog::Init(Phrase words, GuideDialogPos place, Vec2 manual) {
  place_ = PlaceOf(place, manual);
  Box::Of(object)->SetPosition(place_);
  SetText(std::move(words));
  // Taken only once: a second Init while the box is still growing would otherwise keep a scale
  // between zero and the resting one.
  if (initialScale_ == Vec3(0)) initialScale_ = object->LocalScale();
  if (ifAnimation) ShowDialog();
}

void GuideChatDialog::StandClear(const std::vector<Rect>& about, const UI::Dialog* dialog, float below) {
  constexpr float kStep = 60, kFairy = 170;  // so far she reaches out of the box, to the left
  const Box& screen = *Box::Of(object->Parent());
  const Rect window = screen.OnScreen();
  // A window 1080 pixels high over a screen of 720 units gives 1.5.
  const float unit = window.height / screen.Size().y;  // in pixels
  const Vec2 box = Box::Of(dialogRect)->Size() * initialScale_.x;
  const Vec2 size = unit * (box + Vec2(kFairy * initialScale_.x, below));
  // Half beside the frame she would seem to speak of the island behind it.
  Rect room = window;
  if (dialog) {
    const Rect frame = Box::Of(dialog->object)->OnScreen();
    room.x = frame.x, room.width = frame.width;
  }
  std::vector<Vec2> places;
  const Vec2 most = glm::ceil(screen.Size() / kStep);
  // The grid reaches a whole screen to each side: a width of 1280 gives 22 steps of 60 either way.
  // The intended place is on it, at 0, 0.
  for (float x = -most.x; x <= most.x; ++x)
    for (float y = -most.y; y <= most.y; ++y) places.push_back(place_ + kStep * Vec2(x, y));
  const auto seenAt = [&](Vec2 place) {
    // This is the upper right corner of the box; what sticks out is added to the left and below.
    // At scale 1 and unit 1, a box of 400 by 200 with 50 below covers -370 to 200 across and -150
    // to 100 upwards, seen from its place.
    const Vec2 high = window.Center() + unit * (place + box / 2.f);
    return Rect{high.x - size.x, high.y - size.y, size.x, size.y};
  };
  std::erase_if(places, [&](Vec2 place) {
    const Rect all = seenAt(place);
    return !room.Contains({all.x, all.y}) || !room.Contains({all.Right(), all.Top()});
  });
  // Where nothing fits whole, she stays at her intended place, even if part of her is cut off.
  if (places.empty()) places = {place_};
  // Nearest first. The rectangles are made from the sorted list, so that the index from Clearest
  // fits both.
  std::ranges::stable_sort(places, {}, [&](Vec2 place) { return glm::distance(place, place_); });
  std::vector<Rect> seen;
  std::ranges::transform(places, std::back_inserter(seen), seenAt);
  Sights sights = Sights::Beside(*object);
  std::ranges::copy(about, std::back_inserter(sights.kept));
  Box::Of(object)->SetPosition(places[sights.Clearest(seen)]);
}

void GuideChatDialog::SetText(Phrase words) {
  text->Set(std::move(words));
  FitBox();
}

void GuideChatDialog::FitBox() { SpeechBox::Fit(*dialogRect, *text, 120); }

void GuideChatDialog::ShowDialog() {
  Tween::KillAll(object);
  // Starting from zero also makes IsComing true until the growth passes the resting scale. At rest
  // 1 it swells to 1.1 and settles back to 1.
  object->SetLocalScale(0);
  const float rest = initialScale_.x;
  Tween::Chain(object, {Tween::Scale(object, rest * popupScaleRate, popupTime),
                        Tween::Scale(object, rest, popupTime)});
}

void GuideChatDialog::HideDialog() {
  // A pop-up still under way would pull the scale up again while this shrinks it.
  Tween::KillAll(object);
  Tween::Scale(object, 0, popupTime / 3, {.onComplete = [this] { object->Destroy(); }});
}

}  // namespace game
