// A stranger's first ten minutes: somebody who does nothing but what the game points at.
#include <gtest/gtest.h>

#include "engine/core/EnumNames.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/tasks/TaskArrows.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideInfo.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

// What the walk has to teach.
constexpr GuideType kLessons[] = {
    GuideTypeForDialogNew, GuideTypeForTaskNew,      GuideTypeForHarvestNew,   GuideTypeForSeedNew,
    GuideTypeForBuffNew,   GuideTypeForCowNew,       GuideTypeAreaUnlockBread, GuideTypeAreaUnlockComBread,
    GuideTypeForBreadNew,  GuideTypeForTradingNew,   GuideTypeGetTrading,      GuideTypeForUpdateNameNew,
    GuideTypeAreaTenement, GuideTypeAreaComTenement, GuideTypeForBuildLandNew};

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

  // From the terms on until the game has shown everything. `meanwhile` comes after each thing that was done.
  void Learn(const std::function<void()>& meanwhile) {
    ASSERT_TRUE(person.WaitFor("AgreeDialog/confirmButton"));
    test.Play(1);
    ASSERT_TRUE(person.Tap("AgreeDialog/confirmButton"));
    ASSERT_TRUE(test.PlayToHome());
    for (int idle = 0, steps = 0; idle < 12 && steps < 150; ++steps) {
      test.Play(2.5);
      LooksAtHer();
      idle = Follow() ? 0 : idle + 1;
      if (idle == 0) meanwhile();
    }
    Note("has learned it all");
    for (const GuideType lesson : kLessons)
      EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(lesson)) << EnumName(lesson) << " after\n"
                                                                   << diary_;
  }

  // Does one thing that the game shows. False when it shows nothing.
  bool Follow() {
    if (person.Sees("SetNameDialog") && !std::exchange(hasName_, true)) {
      Note("types a name");
      return bool(person.Type("SetNameDialog/inputField", "Ada"));
    }
    for (const GuideStepPlayer* shown : AllOnScreen<GuideStepPlayer>()) {
      if (shown->hand->ActiveAndEnabled()) return DragAs(shown->hand.Get(), shown->Template().name);
      if (shown->pointer->ActiveAndEnabled())
        return Tap(Box::Of(shown->pointer->object)->OnScreen().Center(), shown->Template().name);
    }
    std::vector<TaskArrow*> arrows = AllOnScreen<TaskArrow>();
    std::erase_if(arrows, [](const TaskArrow* arrow) { return !arrow->anim->Active(); });
    if (!arrows.empty() && !GameManager::UIModule().HasDialogOpen()) {
      const Rect newest = Box::Of(arrows.back()->anim)->OnScreen();
      return Tap({newest.Center().x, newest.y}, "what the arrow points at");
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
      if (IsOnScreen(*arrow->Target())) return Tap(OnScreen(*arrow->Target()), arrow->Target()->name);
    for (const BubbleGuideTip* tip : AllOnScreen<BubbleGuideTip>())
      if (!IsOnScreen(*tip->Target()))
        return Tap(Box::Of(tip->textBubbleObj)->OnScreen().Center(), "the fairy's words");
    const Object* arrow = person.Find("3DArrow(Clone)");
    return arrow && Tap(OnScreen(*arrow->Parent()), arrow->Parent()->name);
  }

  // What she says never lies over her face.
  void LooksAtHer() const {
    for (const BubbleGuideTip* tip : AllOnScreen<BubbleGuideTip>()) {
      if (!IsOnScreen(*tip->Target())) continue;
      const Bounds body = tip->Target()->Get<Collider>()->GetBounds();
      EXPECT_FALSE(Box::Of(tip->textBubbleObj)->Contains(OnScreen(body.Center()))) << diary_;
    }
  }
  bool IsOnScreen(const Object& thing) const {
    const Vec2 at = OnScreen(thing);
    return at == glm::clamp(at, Vec2(0), Run::Get<Canvases>().Window());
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
    diary_ += fmt::format("{:5.1f} {}\n", test.clock.RealTime(), what);
    album.Add(fmt::format("walk-{:03}", int(test.clock.RealTime())));
  }

  bool hasName_ = false;
  std::string diary_;
};

TEST_F(TutorialWalkTest, TenMinutesTeachAStrangerTheFarm) {
  Learn([] {});
  EXPECT_LT(test.clock.RealTime(), 600);
  EXPECT_EQ(OfClient(), OfServer());
  test.game.SignIn({.leaveGame = true, .reloadScene = true});
  test.Play(5);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(TutorialWalkTest, GoesOnWhereverItWasLeft) {
  std::set<GuideType> left;
  Learn([this, &left] {
    if (!left.insert(GameManager::NewGuideModule().GetCurrentGuideType()).second) return;
    test.game.SignIn({.leaveGame = true, .reloadScene = true});
    test.Play(1);
    ASSERT_TRUE(test.PlayToHome());
  });
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(TutorialWalkTest, WhoLeavesDuringTheGreetingIsGreetedAgain) {
  ASSERT_TRUE(person.WaitFor("AgreeDialog/confirmButton"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("AgreeDialog/confirmButton"));
  ASSERT_TRUE(test.PlayToHome());
  ASSERT_TRUE(person.WaitFor("NpcInteractChatDialog", 10));
  test.game.SignIn({.leaveGame = true, .reloadScene = true});
  test.Play(1);
  ASSERT_TRUE(test.PlayToHome());
  EXPECT_TRUE(person.WaitFor("NpcInteractChatDialog", 10));
}

// In each tutorial the line is cut once, and then the server refuses what it teaches.
TEST_F(TutorialWalkTest, LosesNothingWithABadLine) {
  test.critic.Expect("refused for a test");
  std::map<GuideType, int> troubles;
  Learn([this, &troubles] {
    test.server.game.refused.clear();
    switch (troubles[GameManager::NewGuideModule().GetCurrentGuideType()]++) {
      case 0:
        return test.web.Cut();
      case 1:
        for (const char* event :
             {"produce.multi.make", "produce.multi.collect", "building.start.unlock.region",
              "building.confirm.unlock.region", "resource.time.exchange"})
          test.server.game.refused[event] = NetWorkErrorCode::StateError;
    }
  });
  test.Play(3);
  EXPECT_EQ(OfClient(), OfServer());
}

}  // namespace
}  // namespace game
