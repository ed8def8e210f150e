// Hints for players who don't know what to do.
#include "engine/scene/World.h"
#include "game/map/UserResourceManager.h"
#include "game/player/catalogue/SoftGuideInfo.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/UIModule.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

// Plays a farm until its hint bubble comes and checks what brings it, opens it, folds it and ends
// it. Idler closes whatever stands open and plays one second, so that each test counts its idle
// time from the same start. Hint() searches the world afresh at each call and gives null when
// there is no bubble, which is all that HasHint() asks. The tests turn the camera to the hint's
// target before they tap the cloud, because a tap goes to a point of the screen.
class Idler : public TaskFarm {
 public:
  Idler() : TaskFarm(3) {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
  }
  bool HasHint() const { return Hint(); }
  BubbleGuideTip* Hint() const { return Run::Get<World>().FindByType<BubbleGuideTip>(true); }
  using Farm::LookAt;
};

TEST(SoftGuideTest, TheFairyComesToAnIdlePlayerAndLeadsThemOn) {
  Idler idler;
  // With the constructor's second this makes 51 seconds, still too early; the next 20 make 71, by
  // which the hint must stand.
  idler.test.Play(50);
  EXPECT_FALSE(idler.HasHint());
  idler.test.Play(20);
  ASSERT_TRUE(idler.HasHint());
  idler.LookAt(idler.Hint()->Target()->Position());
  idler.test.Play(1);
  idler.Picture("hint-cloud");
  idler.person.TapAt(Box::Of(idler.person.Find("BubbleGuideTip/cloudsObj"))->OnScreen().Center());
  idler.test.Play(1);
  idler.Picture("hint-open");
  EXPECT_EQ(idler.Hint()->CurrentGuideTipState(), BubbleGuideTip::State::step2);

  // The bubble is open by now, and this second tap, away from the cloud, ends it.
  idler.person.TapAt({900, 300});
  idler.test.Play(3);
  EXPECT_FALSE(idler.HasHint());
  idler.Picture("hint-used");
  idler.Tap("taskButton/button");
  EXPECT_TRUE(idler.person.Sees("TaskDialog")) << "nothing is left in the way";
}

TEST(SoftGuideTest, ATapThatIsForSomethingElseIsNotForTheHint) {
  struct Tap {
    std::string_view button;  // none: on the barn
    std::string_view opens;
  };
  const Vec3 kRoof(0, 3, 0);  // the windmill's sails turn before the door
  for (const Tap& tap : {Tap{"craftBtn", "BuildStoreDialog"}, Tap{"settingBtn", "SettingBubble"},
                         Tap{"taskButton/button", "TaskDialog"}, Tap{"", "StashDialog"}}) {
    SCOPED_TRACE(tap.opens);
    Idler idler;
    const Object& barn = *GameManager::UserResourceManager().GetConstructionAssets(kCropStash).front();
    idler.test.Play(70);
    ASSERT_TRUE(idler.HasHint());
    // Kept as a Ref, so that after the tap the test can ask whether this same hint is still there.
    const Ref<BubbleGuideTip> hint = idler.Hint();
    idler.LookAt(hint->Target()->Position());
    idler.test.Play(1);
    idler.person.TapAt(Box::Of(hint->cloudsObj)->OnScreen().Center());
    idler.test.Play(1);
    ASSERT_EQ(hint->CurrentGuideTipState(), BubbleGuideTip::State::step2);
    // The barn has to be in view before it can be tapped, and the camera has to move before its
    // offset is noted, or this move would count as the tap's doing.
    if (tap.button.empty()) idler.LookAt(barn.Position());
    const Vec3 before = Run::Get<CameraPerspective>().FinalOffset();
    tap.button.empty() ? idler.person.TapAt(idler.OnScreen(barn.Position() + kRoof)) : idler.Tap(tap.button);
    idler.test.Play(1);
    EXPECT_TRUE(idler.person.Sees(tap.opens));
    EXPECT_EQ(Run::Get<CameraPerspective>().FinalOffset(), before);
    ASSERT_TRUE(hint);
    // The hint is folded from step2 back to step1 and not removed: its cloud stays for later.
    EXPECT_EQ(hint->CurrentGuideTipState(), BubbleGuideTip::State::step1);
    EXPECT_FALSE(hint->textBubbleObj->ActiveSelf());
  }
}

TEST(SoftGuideTest, AHintOpensAlsoWhileThePlayerIsAtTheFields) {
  for (const std::string_view frame : {"HarvestDialog", "PlantPanel"}) {
    SCOPED_TRACE(frame);
    Idler idler;
    idler.test.Play(70);
    ASSERT_TRUE(idler.HasHint());
    idler.LookAt(idler.Hint()->Target()->Position());
    GameManager::UIModule().ShowUIFrameByName(frame, Ref<Soil>(Soil::GetSoils().front()));
    idler.test.Play(1);
    // Without this the last check would also pass if the frame had never opened.
    ASSERT_TRUE(idler.person.Sees(frame));
    idler.Picture("hint-at-the-fields");
    idler.person.TapAt(Box::Of(idler.Hint()->cloudsObj)->OnScreen().Center());
    idler.test.Play(1);
    EXPECT_TRUE(idler.Hint()->textBubbleObj->Active());
    EXPECT_FALSE(idler.person.Sees(frame));
  }
}

TEST(SoftGuideTest, AHintToBuildSomethingOpensTheStore) {
  Idler idler;
  // Jumps straight to what following the hint does, with no idle time and no bubble.
  Run::Get<SoftGuideInfo>().GuideJumpTask(kFarmhouse, SoftGuideType::Build);
  idler.test.Play(1);
  EXPECT_TRUE(idler.person.Sees("BuildStoreDialog"));
}

TEST(SoftGuideTest, AHintGoesWhenItIsFollowedOrATutorialBegins) {
  Idler idler;
  SoftGuideModule& hints = GameManager::SoftGuideModule();
  idler.test.Play(70);
  ASSERT_TRUE(idler.HasHint());
  // Which hint came is not looked at, so both kinds of change are reported for both buildings.
  for (const int unit : {kBakery, kFeedMill}) {
    hints.OnSoftGuideChange(SoftGuideType::Build, unit);
    hints.OnSoftGuideChange(SoftGuideType::Product, unit);
  }
  idler.test.Play(0.2);
  EXPECT_FALSE(idler.HasHint());

  // Following one hint does not end them for good: another comes after the next wait.
  idler.test.Play(70);
  ASSERT_TRUE(idler.HasHint());
  GameManager::GuideModule().PlayGuide(GuideTypeLaborUnion, true);
  idler.test.Play(0.2);
  EXPECT_FALSE(idler.HasHint());
  // A tutorial also keeps new hints away, for as long as the wait that brought one before.
  idler.test.Play(70);
  EXPECT_FALSE(idler.HasHint());
}

TEST(SoftGuideTest, TheEndOfATasksWayEndsNoHintThatNobodyFollowed) {
  Idler idler;
  idler.test.Play(70);
  ASSERT_TRUE(idler.HasHint());
  ASSERT_TRUE(TaskArrows::AddTaskArrow(*idler.person.Find("taskButton/button")));
  idler.test.Play(0.2);
  // The same point ended a hint in the first test, but that one had been opened. Here the cloud
  // was never tapped, so only the arrow may go.
  idler.person.TapAt({900, 300});
  idler.test.Play(0.5);
  EXPECT_FALSE(idler.person.Find("TaskArrow"));
  EXPECT_TRUE(idler.HasHint());
}

}  // namespace
}  // namespace game
