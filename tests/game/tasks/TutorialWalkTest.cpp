// A stranger's first ten minutes: somebody who does nothing but what the game points at.
#include <gtest/gtest.h>

#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/FindShown.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideInfo.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class TutorialWalkTest : public testing::Test, protected Farm {
 protected:
  TutorialWalkTest() : Farm(NewDevice{}) {}

  template <class T>
  static std::vector<T*> AllOnScreen() {
    std::vector<T*> found;
    for (const auto& scene : Run::Get<World>().Scenes())
      for (Object* root : scene->Roots())
        for (T* one : root->GetAllInChildren<T>()) found.push_back(one);
    return found;
  }

  // Does one thing that the game shows. False when it shows nothing.
  bool Follow() {
    for (const GuideStepPlayer* shown : AllOnScreen<GuideStepPlayer>()) {
      if (shown->hand->ActiveAndEnabled()) return DragAs(shown->hand.Get(), shown->Template().name);
      if (shown->pointer->ActiveAndEnabled())
        return Tap(Box::Of(shown->pointer->object)->OnScreen().Center(), shown->Template().name);
    }
    // What has opened by itself has one large button, or goes by its cross.
    if (const UI::Dialog* dialog = GameManager::UIModule().GetTopDialog()) {
      const Button* way = nullptr;
      for (const Button* button : dialog->object->GetAllInChildren<Button>()) {
        if (!button->interactable || !engine::IsInReach(*button->object)) continue;
        const std::string& name = button->object->name;
        if (button->skin == "button/green" || button->skin == "close" || name == "nextButton" ||
            (!way && name == "background"))
          way = button;
        if (button->skin == "button/green") break;
      }
      return way && Tap(Box::Of(way->object)->OnScreen().Center(), way->object->name);
    }
    // A small panel that explains something.
    if (const Object* panel = person.Find("NewUserBuffBubble"))
      return Tap(Box::Of(panel)->OnScreen().Center(), panel->name);
    for (const BubbleArrow* arrow : AllOnScreen<BubbleArrow>())
      return Tap(OnScreen(*arrow->Target()), arrow->Target()->name);
    const Object* arrow = person.Find("3DArrow(Clone)");
    return arrow && Tap(OnScreen(*arrow->Parent()), arrow->Parent()->name);
  }

  bool Tap(Vec2 at, std::string what) {
    Note("taps " + what);
    person.TapAt(at);
    return true;
  }
  // One whole flight of the hand, as it is seen: from one jump back to its start to the next.
  bool DragAs(Ref<GuideHand> hand, std::string what) {
    constexpr float kJump = 100;
    Note("does as shown: " + what);
    std::vector<Vec2> way;
    bool isWhole = false;
    for (int frame = 0; frame < 400 && hand && hand->ActiveAndEnabled(); ++frame) {
      const Vec2 at = Box::Of(hand->object)->OnScreen().Center();
      if (!way.empty() && glm::distance(way.back(), at) > kJump) {
        if (isWhole) return person.DragAlong(way, 0.1), true;
        isWhole = true;
        way.clear();
      }
      if (way.empty() || glm::distance(way.back(), at) > 8) way.push_back(at);
      test.Frame();
    }
    return true;
  }
  void Note(const std::string& what) {
    std::printf("%5.1f %s (guide %d)\n", test.clock.RealTime(), what.c_str(),
                int(GameManager::NewGuideModule().GetCurrentGuideType()));
    std::fflush(stdout);
    album.Add(fmt::format("walk-{:03}", int(test.clock.RealTime())));
  }
};

TEST_F(TutorialWalkTest, TapsOnlyWhereTheGamePoints) {
  ASSERT_TRUE(person.WaitFor("AgreeDialog/confirmButton"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("AgreeDialog/confirmButton"));
  ASSERT_TRUE(test.PlayToHome());
  for (int idle = 0, steps = 0; idle < 15 && steps < 150; ++steps) {
    test.Play(2.5);
    idle = Follow() ? 0 : idle + 1;
  }
  for (int guide = 200; guide <= 232; ++guide)
    if (GameManager::GuideModule().IsGuideUnDo(guide)) std::printf("still unfinished: %d\n", guide);
}

}  // namespace
}  // namespace game
