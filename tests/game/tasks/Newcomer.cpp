/*
 * Plays the game as a guided player would, one action at a time. Follow takes the first thing on
 * screen that asks for something, from guide steps through arrows and windows to the island
 * itself, and returns false when it finds nothing. Taps and drags pass through Note, which writes
 * the diary and counts repeats. TapAt reads that count back to try another height when the same
 * thing is tapped again, so the wording of the notes steers the taps too.
 */
#include "tests/game/tasks/Newcomer.h"

#include <ranges>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "game/npc/talk/InteractChatDialogBase.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/scene/camera/CameraBase.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/GuideInfo.h"
#include "game/tasks/tutorial/NewGuideInfo.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"

namespace game {

// A failed ASSERT only leaves this function, so a caller that must not go on has to check for the
// failure itself.
void Newcomer::Arrive() {
  ASSERT_TRUE(person.WaitFor("AgreeDialog/confirmButton"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("AgreeDialog/confirmButton"));
  ASSERT_TRUE(test.PlayToHome());
}

// The order of the checks is the priority, as each one returns at once. Guide steps come before
// windows because a step may point at something inside an open window.
bool Newcomer::Follow() {
  // hasName_ is set only once the dialog is seen. The name is typed a single time, and on later
  // calls the same dialog falls through to Answer, which can press its button.
  if (person.Sees("SetNameDialog") && !std::exchange(hasName_, true)) {
    Note("types a name");
    return bool(person.Type("SetNameDialog/inputField", "Ada"));
  }
  for (const GuideStepPlayer* shown : AllOnScreen<GuideStepPlayer>()) {
    if (shown->hand->ActiveAndEnabled()) return DragAs(shown->hand.Get(), shown->Template().name);
    if (shown->pointer->ActiveAndEnabled())
      return Tap(Box::Of(shown->pointer->object)->OnScreen().Center(), shown->Template().name);
    const auto* step = dynamic_cast<const GuideInfo*>(shown);
    // The fairy waits with her words until the guest, who looks round, comes past what they are about.
    const Object* thing = step ? step->GetFocus3dObject() : nullptr;
    // The view needs half a second to move before TapAt works out screen positions.
    if (thing && GameManager::UIModule().IsIslandInFront()) {
      LookAt(thing->Position());
      test.Play(0.5);
      return TapAt(*thing);
    }
    if (step && step->Template().isVeiled) return Tap({100, 500}, shown->Template().name);
  }
  if (Arrow() && !GameManager::UIModule().HasDialogOpen()) return TapAtArrow();
  // After each new field the game offers one more.
  if (person.Sees("BuildEdit/cancelButton")) {
    Note("has built enough");
    return bool(person.Tap("BuildEdit/cancelButton"));
  }
  if (const UI::Dialog* dialog = GameManager::UIModule().GetTopDialog()) return Answer(*dialog->object);
  // A small panel that explains something.
  if (const Object* panel = person.Find("NewUserBuffBubble"))
    return Tap(Box::Of(panel)->OnScreen().Center(), panel->name);
  return FollowOnIsland();
}

// Targets off the screen are passed over for bubble arrows, but for the fairy's tips they are a
// reason to tap her cloud. The 3D arrow comes last, and its parent is what gets tapped.
bool Newcomer::FollowOnIsland() {
  const std::vector<BubbleArrow*> arrows = AllOnScreen<BubbleArrow>();
  for (const BubbleArrow* arrow : std::views::reverse(arrows))  // the newest first
    if (IsOnScreen(*arrow->Target())) return TapAt(*arrow->Target());
  const bool isTaught = GameManager::NewGuideModule().IsinNewGuide();
  for (const BubbleGuideTip* tip : AllOnScreen<BubbleGuideTip>())
    if (!IsOnScreen(*tip->Target()) || (isTaught && tip->cloudsObj->Active()))
      return Tap(Box::Of(tip->cloudsObj)->OnScreen().Center(), "the fairy's cloud");
  const Object* arrow = person.Find("3DArrow(Clone)");
  return arrow && TapAt(*arrow->Parent());
}

// A later match replaces an earlier one, and a green button ends the search. With a background, a
// cross and a green button in that order, the choice moves from one to the next and ends on green.
// The background counts only while nothing else is found.
bool Newcomer::Answer(const Object& dialog) {
  const Button* way = nullptr;
  for (const Button* button : dialog.GetAllInChildren<Button>()) {
    if (!button->interactable || !engine::IsInReach(*button->object) || !IsTempting(*button)) continue;
    const std::string& name = button->object->name;
    const bool isGreen = button->skin == "button/green" && !button->grey;
    const bool isReply = button->object->GetInParent<NpcInteractChatOptionItem>();
    if (isReply || isGreen || button->skin == "close" || name == "nextButton" ||
        (!way && name == "background"))
      way = button;
    if (isGreen) break;
  }
  return way && Tap(Box::Of(way->object)->OnScreen().Center(), way->object->name);
}

// Arrows whose animation is off are dropped first, so the result can be null even while TaskArrow
// objects exist.
const TaskArrow* Newcomer::Arrow() {
  std::vector<TaskArrow*> arrows = AllOnScreen<TaskArrow>();
  std::erase_if(arrows, [](const TaskArrow* arrow) { return !arrow->anim->Active(); });
  return arrows.empty() ? nullptr : arrows.back();
}

// Call this only after Arrow() has returned something, as Follow does: the result isn't checked
// here.
bool Newcomer::TapAtArrow() { return Tap(Vec2(Arrow()->object->Position()), "what the arrow points at"); }

bool Newcomer::IsOnScreen(const Object& thing) const {
  const Vec2 at = OnScreen(thing);
  // Clamping leaves a point unchanged only if it lies within the window, edges included.
  return at == glm::clamp(at, Vec2(0), Run::Get<Canvases>().Window());
}

// Taps the thing where it can be seen, at its foot or higher up. When a tap had no effect, somebody may stand
// in front of the thing: the next one tries another height.
bool Newcomer::TapAt(const Object& thing) {
  constexpr int kHeights = 5;
  // The text must match what Tap passes to Note, or the count stays 0. After two taps in a row on
  // the same thing the search starts at step 2, two fifths of the way up.
  const int tries = last_ == "taps " + thing.name ? repeats_ : 0;
  const Collider* body = thing.Get<Collider>();
  const float height = body ? body->GetBounds().Size().y : 0;
  const auto at = [&](int step) { return thing.Position() + Vec3(0, height * float(step) / kHeights, 0); };
  int step = 0;
  while (step < kHeights && !IsInSight(thing, at((tries + step) % kHeights))) ++step;
  if (step == kHeights && TapWhereSeen(thing)) return true;  // its middle is behind another house
  const Vec3 place = at((tries + step) % kHeights);
  // What lies under the home screen's buttons and bars has to come out first.
  if (Run::Get<Canvases>().Touched(OnScreen(place)) && !GameManager::UIModule().HasDialogOpen()) {
    LookAt(place);
    test.Play(0.5);
  }
  // The screen position is worked out again here, because LookAt may have moved the view since the
  // check above.
  return Tap(OnScreen(place), thing.name);
}

// Tries up to 75 points within the thing's bounds, low ones first and the middle before the edges.
// For bounds from 0 to 10 on each axis the first point is (5, 1, 5).
bool Newcomer::TapWhereSeen(const Object& thing) {
  constexpr float kParts[] = {0.5f, 0.3f, 0.7f, 0.1f, 0.9f}, kHeights[] = {0.1f, 0.4f, 0.7f};
  LookAt(thing.Position());
  const Bounds whole = GetBoundsRecursive(thing);
  auto& finger = Run::Get<PlayerControlsMouse>();
  for (const float y : kHeights)
    for (const float x : kParts)
      for (const float z : kParts) {
        const Vec2 at = OnScreen(glm::mix(whole.min, whole.max, Vec3(x, y, z)));
        if (Run::Get<Canvases>().Touched(at)) continue;
        // The pointer has to move and a frame has to pass before the game's own raycast is asked
        // what lies under it.
        Run::Get<Input>().Push(InputEvent::Move(at));
        test.Frame();
        finger.MobileCheckRaycast();
        const SelectableBase* meant = finger.GetCurSelectObject();
        if (meant && meant->object == &thing) return Tap(at, thing.name);
      }
  return false;
}

// A ray that hits nothing counts as out of sight, so a thing without colliders is left to
// TapWhereSeen.
bool Newcomer::IsInSight(const Object& thing, Vec3 place) const {
  const RayHit hit = Run::Get<Physics>().Cast(Run::Get<Stage>().MainCamera()->RayThrough(OnScreen(place)));
  return hit && hit.collider->object->IsChildOf(&thing);
}

// Notes before tapping, so the diary shows the level, coins and window from before the tap took
// effect. True means that a tap was made, not that it worked.
bool Newcomer::Tap(Vec2 at, const std::string& what) {
  Note("taps " + what);
  person.TapAt(at);
  return true;
}

// The hand may be met in the middle of a flight, so what comes before the first jump is thrown
// away. The points between the first and second jump make one whole flight, and that is dragged.
bool Newcomer::DragAs(Ref<GuideHand> hand, const std::string& what) {
  constexpr float kJump = 100;
  constexpr int kStill = 30;  // frames, longer than it rests between two flights
  Note("does as shown: " + what);
  std::vector<Vec2> way;
  bool isWhole = false;
  int moved = 0;
  for (int frame = 0; frame < 400 && hand && hand->ActiveAndEnabled(); ++frame) {
    const Vec2 at = Box::Of(hand->object)->OnScreen().Center();
    if (!way.empty() && glm::distance(way.back(), at) > kJump) {
      if (isWhole) {
        person.DragAlong(way, 0.1);
        return true;
      }
      isWhole = true;
      way.clear();
    }
    // Moves of 8 or less aren't recorded and don't count as movement, so a hand that merely
    // trembles is still taken to rest.
    if (way.empty() || glm::distance(way.back(), at) > 8) way.push_back(at), moved = frame;
    if (frame - moved > kStill) return Tap(at, what);
    test.Frame();
  }
  // The hand went away or 400 frames passed without a full flight. It still counts as something
  // done, since the frames were played.
  return true;
}

void Newcomer::Note(const std::string& what) {
  // Compare before last_ is overwritten. A new text starts at 1, and the same text again makes it
  // 2.
  repeats_ = what == last_ ? repeats_ + 1 : 1;
  last_ = what;
  const UI::Dialog* dialog = GameManager::UIModule().GetTopDialog();
  const NewPlayerData& counts = GameManager::PlayerData();
  diary_ += fmt::format("{:5.1f} level {}, {} coins: {}{}\n", test.clock.RealTime(), counts.Level(),
                        counts.GetItemNum(kCoinKey), what, dialog ? " in " + dialog->object->name : "");
  // Pictures are named by whole seconds: at 7.8 the name is walk-007, and another note within that
  // second gets the same one.
  album.Add(fmt::format("walk-{:03}", int(test.clock.RealTime())));
}

}  // namespace game
