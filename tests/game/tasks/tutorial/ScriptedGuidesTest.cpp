// The tutorials that features start when their time has come. A pupil does what they say, and nothing else.
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FindShown.h"
#include "engine/ui/Group.h"
#include "game/app/ReConnectDialog.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/records/UserBaseConfig.h"
#include "game/items/MaterialDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TradingDialog.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/player/level/UpgradeLevelDialog.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/player/warehouse/StashFullDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/fields/PlantPanel.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/Selectable.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/hud/HomeButton.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/RoadEdit.h"
#include "game/scene/world/Soil.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/friends/FriendDialog.h"
#include "game/social/profile/UserHomeDialog.h"
#include "game/tasks/tutorial/FlyAnimation.h"
#include "game/tasks/tutorial/GuideChatDialog.h"
#include "game/tasks/tutorial/GuideCompletion.h"
#include "game/tasks/tutorial/GuideConditions.h"
#include "game/tasks/tutorial/GuideEvents.h"
#include "game/tasks/tutorial/GuideInfo.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/Words.h"
#include "server/features/Items.h"
#include "server/features/Orders.h"
#include "tests/Album.h"
#include "tests/game/events/BeginnersBoost.h"
#include "tests/game/scene/hud/ScreenPieces.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

// Asks GameManager at each call and keeps nothing, so a test that makes several pupils in a row
// never holds the module of an earlier one.
GuideModule& Guide() { return GameManager::GuideModule(); }

// A lesson that nobody has asked for, and what the fairy calls the player to.
struct Call {
  GuideType lesson;
  // What Thing() looks up on the island. kFriends leaves it at 0, because Answer() goes by the
  // button there.
  int unit;
  // Empty when the call comes from a building. Otherwise it is the path of the button that
  // Answer() taps in place of the unit.
  std::string button = "";
};
const Call kFriends{GuideTypeFriend, 0, "friendBtn"},
    kAchievements{GuideTypeUserHome, int(SpecialBuildingUnitId::CityHall)},
    kFullBarn{GuideTypeStashFull, kCropStash},
    kMarket{GuideTypeGlobalTrade, int(SpecialBuildingUnitId::AdvertisingCenter)},
    kClans{GuideTypeLaborUnion, int(SpecialBuildingUnitId::LaborUnion)};

// The level that brings the lesson.
int LevelOf(GuideType lesson) {
  // A pupil needs the level before its farm is built, so the content is read in a short run of its
  // own that ends on return. The lesson must have a row in the guide list, since the result is
  // used unasked.
  const engine::Run run;
  return FindRow(server::Content().levels.guideList, &GuideData::id, int(lesson))->level;
}

// A farm with a player who obeys the fairy. Begin() makes a lesson due and goes where it calls;
// Follow() then repeats look, check and Obey() until the lesson is over. Lessons that a window or
// a building starts skip Begin(): the test calls Unlearn(), opens the thing and goes straight to
// Follow(). Whatever happens on the screen needs time, which passes in test.Play() and
// test.PlayUntil().
class Pupil : public TaskFarm {
 public:
  // Closes what has opened by itself at the start, so that a test begins with the bare island.
  explicit Pupil(int level) : TaskFarm(level) { CloseAll(); }
  // Takes the very level that brings the lesson, so that it can be called for at once.
  explicit Pupil(GuideType lesson) : Pupil(LevelOf(lesson)) {}
  void CloseAll() {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
  }

  void FillBarn() {
    // IsStashMargin() gives a number, not a yes or no: the room that is left. With 40 wheat and
    // room for 10 more, the count becomes 50 and the barn is full.
    SetCount(kWheat, TaskFarm::Count(kWheat) + GameManager::StashModule().IsStashMargin(StashType::Crop));
  }
  // An event has begun, and a bubble beside its button says so.
  void HearTheNews() {
    // If no bubble comes within 3 seconds, there is nothing to sit through and the test goes on at
    // once.
    if (person.WaitFor("ActivityBubble", 3)) test.Play(4);
  }

  // Makes these tutorials unfinished, and all others finished.
  static void Unlearn(std::initializer_list<int> guides) {
    ws::GetUserAssetResp state;
    state.add_guidelist()->set_module(0);  // the main switch
    // A caller that names 0 itself has it in the list twice.
    for (const int guide : guides) state.add_guidelist()->set_module(guide);
    Guide().SetGuideUnDoneList(state);
  }
  // Looks it up anew at each call, and gives null between steps or without a lesson. The plain
  // pointer is good only until time is played on, as the step may end then; tests that watch a
  // step across time keep a Ref to it.
  GuideInfo* Step() const {
    const Object* canvas = person.Find("GuideCanvas");
    return canvas ? canvas->GetInChildren<GuideInfo>() : nullptr;
  }

  // What the step points at and is too wide for its window, as it swells and shrinks.
  std::string SticksOut() const {
    // Gives the name of the first such target, or nothing if all fit. Targets that lie in no
    // dialog are passed over, having no window to stick out of.
    const GuideInfo* step = Step();
    if (!step || step->Template().uiFindTarget.empty()) return "";
    for (const Object* target : GuideStepPlayer::GetFocusObject(step->Template().uiFindTarget)) {
      const auto* dialog = target->GetInParent<UI::Dialog>();
      if (!dialog) continue;
      // Only the width is compared. In a window from 400 to 1500, a part that begins at 380 or
      // ends at 1510 sticks out.
      const Rect part = Box::Of(target)->OnScreen(), window = Box::Of(dialog->object)->OnScreen();
      if (part.x < window.x || part.Right() > window.Right()) return target->name;
    }
    return "";
  }

  // Her words lie on the thing of the island that they are about, or on the hand that points at it.
  bool HidesWhatItIsAbout() const {
    // A step about a window, or no step at all, hides nothing. The words are touched only after a
    // thing was found, and there is a thing only where there is a step, so the null of the missing
    // step is never followed.
    const GuideInfo* step = Step();
    const Object* thing = step ? step->GetFocus3dObject() : nullptr;
    const GuideChatDialog* words = step ? step->GetChatDialog() : nullptr;
    // Words that are still on their way in are not judged, because they have not reached their
    // place.
    if (!thing || !words->object->Active() || words->IsComing()) return false;
    const Rect place = Box::Of(words->dialogRect)->OnScreen();
    return place.Overlaps(*PlaceOfThing(thing)) || place.Overlaps(Run::Get<BubbleRoom>().PlaceOfHand(*thing));
  }

  // Makes at most one move, the one that the present step asks for, and does nothing without a
  // step. Playing on until the move has had its effect is left to the caller.
  void Obey() {
    const GuideInfo* step = Step();
    if (!step) return;
    // A copy, because the tap may end the step while its name is still wanted for the message.
    const GuideTemplate shown = step->Template();
    // The first case that fits is taken, so the order matters: a thing on the island comes before
    // all buttons, and a step that insists on its target comes before those that offer a choice.
    // From Mushroom1 upwards the animations are strokes to draw, and whatever is neither the first
    // nor the second takes the third path. A step without a veil that fits no case gets no tap;
    // time alone has to move it on.
    if (const Object* thing = step->GetFocus3dObject())
      TapAtThing(*thing);
    else if (person.Sees("BubbleIsLandStatePrefab"))
      Tap("BubbleIsLandStatePrefab/onClickBtn");
    else if (person.Sees("RewardCardDialog"))
      Tap(person.Sees("collectBtn") ? "collectBtn" : "RewardCardDialog/card0/drawButton", 1.5);
    else if (shown.guideFlyAnimType >= GuideAnimation::Mushroom1)
      person.DragAlong(shown.guideFlyAnimType == GuideAnimation::Mushroom1 ? FlyAnimation::GetMushroom1Path()
                       : shown.guideFlyAnimType == GuideAnimation::Mushroom2
                           ? FlyAnimation::GetMushroom2Path()
                           : FlyAnimation::GetMushroom3Path(),
                       0.1);
    else if (!shown.isCanClickNext && !shown.uiFindTarget.empty())
      EXPECT_TRUE(person.Tap(shown.uiFindTarget.front())) << shown.name;
    else if (const Button* offered = Offered(shown))
      TakeUp(*offered);
    else if (shown.isVeiled) {
      // Nothing is pointed at that could be tapped, so a tap anywhere must do. A page that waits
      // for one has to name a target or show goOnText, or else a player couldn't tell how to go
      // on.
      EXPECT_TRUE(!shown.isCanClickNext || !shown.uiFindTarget.empty() || !shown.uiFindTargetNoAnim.empty() ||
                  person.Sees("goOnText"))
          << shown.name << " says nothing of taps";
      person.TapAt({100, 500});
    }
  }
  // What the fairy speaks of, where the pupil may do that or simply tap on. Null without anything.
  const Button* Offered(const GuideTemplate& shown) const {
    // Both must be allowed: going on by a tap, and a tap on the target itself. A step that insists
    // on its target has been dealt with in Obey() before this is asked.
    if (!shown.isCanClickNext || !shown.isCanClickFocus) return nullptr;
    // Targets with the animation come first, then those without. A button counts only if it is
    // enabled and nothing keeps a tap from reaching it.
    for (const auto* names : {&shown.uiFindTarget, &shown.uiFindTargetNoAnim})
      for (const Object* target : GuideStepPlayer::GetFocusObject(*names))
        for (const Button* button : target->GetAllInChildren<Button>())
          if (button->interactable && IsInReach(*button->object)) return button;
    return nullptr;
  }
  // It does what it always does, and that is the end of the step, or of its words.
  void TakeUp(const Button& offered) {
    // Step and saying together tell where the lesson is. A step with two sayings goes from
    // "FirstVisit_4 0" to "FirstVisit_4 1", which counts as getting on though the name is the
    // same. It needs a step, so Step() is asked first below.
    const auto words = [this] {
      return fmt::format("{} {}", Step()->Template().name, Step()->CurrentDialog());
    };
    const std::string step = words();
    bool isDone = false;
    // Proves that the tap reached this very button and not the veil above it. Only addresses are
    // compared, so it doesn't matter if the button is gone once it was pressed. The subscription
    // ends with this function.
    const Subscription taps = Run::Get<ButtonPresses>().onUp.Subscribe(
        [&, button = &offered](const Button& tapped) { isDone |= &tapped == button; });
    TapOnceSeen(*offered.object);
    test.Play(0.3);
    EXPECT_TRUE(isDone) << step;
    EXPECT_TRUE(!Step() || words() != step) << step;
  }
  // The step may have begun just now.
  void TapOnceSeen(const Object& thing) {
    // Worked out again at each use, since the thing may still be sliding into its place.
    const auto middle = [&] { return Box::Of(&thing)->OnScreen().Center(); };
    // Waits for a second at most until a tap on that spot would count. After that it taps in any
    // case, and the caller's checks tell whether it worked.
    test.PlayUntil([&] { return Run::Get<Pointers>().Counts(middle()); }, 1);
    person.TapAt(middle());
  }
  // Between the posts of a stall there is only air.
  void TapAtThing(const Object& thing) {
    // Gives the view 2 seconds to get there by itself before the pupil moves it.
    const auto isSeen = [&] { return Run::Get<BubbleRoom>().Shows(thing.Position()); };
    if (!test.PlayUntil(isSeen, 2)) LookAt(thing.Position());
    const Bounds box = thing.Get<Collider>()->GetBounds();
    // Each tap goes to another height, so that one that slips through a gap is followed by one
    // that may hit. On a box 10 high they land 3, 6 and 0 above its foot, then 3 again.
    const float height = box.Size().y * 0.3f * float(++taps_ % 3);
    person.TapAt(OnScreen({box.Center().x, box.Center().y - box.Size().y / 2 + height, box.Center().z}));
  }
  // Needs a lesson that has already begun, and leaves with every window closed. When the first
  // check fails it returns to the test, which runs on.
  void Follow(int guide) {
    ASSERT_TRUE(Guide().IsInGuide(guide)) << guide;
    // Thirty moves are the limit, so a step that cannot be passed fails the test in place of
    // hanging it.
    for (int taps = 0; taps < 30 && Guide().IsInGuide(guide); ++taps) {
      // Five looks spread over a second and a half, because what swells and shrinks may be in the
      // way at one moment and not at the next.
      for (int part = 0; part < 5; ++part) {
        test.Play(0.3);
        EXPECT_EQ(SticksOut(), "");
        EXPECT_EQ(PulsesInTheWay(), std::set<std::string>());
        EXPECT_FALSE(HidesWhatItIsAbout()) << Step()->Template().name;
      }
      // A step's later sayings get a picture of their own: "FirstVisit_4" for the first and
      // "FirstVisit_4-2" after it.
      if (const GuideInfo* step = Step())
        Picture(step->Template().name + (step->CurrentDialog() ? "-2" : ""));
      EXPECT_EQ(HandsInTheWay(), std::set<std::string>());
      Obey();
      test.Play(0.3);
    }
    // Asked without a number, this means any lesson: none may have followed on the heels of this
    // one either.
    EXPECT_FALSE(Guide().IsInGuide())
        << "it leaves the pupil at step " << (Step() ? Step()->Template().name : "");
    EXPECT_FALSE(Guide().IsGuideUnDo(guide));
    // The view may be held still only on account of an open window. Held without one, it would
    // leave the player stuck on the island.
    EXPECT_FALSE(Run::Get<TheCamera>().GetCameraStatic() && !GameManager::UIModule().HasDialogOpen());
    CloseAll();
  }
  // The planes want these goods, one each.
  void HaveOrders(const std::vector<ItemConf>& wanted) {
    OnServer([&wanted](server::Player& player) {
      // The old orders go first, so that the planes have exactly the ones given here. Then the
      // whole list is pushed, since the change was made on the server's side alone.
      player.Edit<server::Orders>().all.clear();
      for (const ItemConf& goods : wanted) server::AddOrder(player, {.goods = {{goods.id, goods.num}}});
      ws::PushForOrderInfo all;
      server::ListOrders(player, *all.mutable_userorderinfolist());
      player.Push("game.order.info.all", all);
    });
  }
  // The fairy calls, and the pupil goes there.
  void Begin(const Call& call) {
    Unlearn({call.lesson});
    // The lesson must be the one that the module picks by itself. It is only called for by now; it
    // begins when the pupil answers.
    ASSERT_EQ(GameManager::NewGuideModule().AutoPlayGuide(), call.lesson);
    test.Play(1.5);
    Answer(call);
  }
  void Answer(const Call& call) {
    // A call with a button never looks for a building, so thing stays null and the other branch is
    // taken.
    if (const Object* thing = call.button.empty() ? Thing(call) : nullptr) {
      LookAt(thing->Position());
      test.Play(0.5);
      const auto isBegun = [&] { return Guide().IsInGuide(call.lesson); };
      // Waits a second before each tap, the first included, and stops as soon as the lesson has
      // begun. TapAtThing() changes its height from one tap to the next, so trying again is no
      // mere repetition.
      for (int taps = 0; taps < 3 && !test.PlayUntil(isBegun, 1); ++taps) TapAtThing(*thing);
    } else {
      Tap(call.button);
    }
    ASSERT_TRUE(Guide().IsInGuide(call.lesson)) << call.lesson;
  }
  // Takes the first building of its kind, so one must stand on the pupil's island.
  static const Object* Thing(const Call& call) {
    return GameManager::UserResourceManager().GetConstructionAssets(call.unit).at(0);
  }

 private:
  // Counts over the pupil's whole life, not for each thing, which keeps the heights in
  // TapAtThing() changing from call to call.
  int taps_ = 0;
};

TEST(ScriptedGuidesTest, TeachesVisits) {
  Pupil pupil(4);
  pupil.Begin(kFriends);
  pupil.Follow(GuideTypeFriend);
  // The visit is a real one: when the lesson is over, the pupil is still on the friend's island.
  EXPECT_TRUE(GameManager::VisitHomeModule().IsVisitingFriend());
}

TEST(ScriptedGuidesTest, TheLessonOfAVisitEndsWithIt) {
  Pupil pupil(4);
  // In the middle of her words, and while she waits behind a window.
  for (const bool isWaiting : {false, true}) {
    SCOPED_TRACE(isWaiting);
    pupil.Begin(kFriends);
    // Asks for the step before its name, as there is none for a moment between two steps.
    const auto speaksOfStall = [&] {
      return pupil.Step() && pupil.Step()->Template().name == "FirstVisit_4";
    };
    // Waits up to 1.5 seconds for the step, obeys once, and looks again. The limit of 20 ends a
    // lesson that never gets there, and the check below then tells of it.
    for (int taps = 0; taps < 20 && !pupil.test.PlayUntil(speaksOfStall, 1.5); ++taps) pupil.Obey();
    ASSERT_TRUE(speaksOfStall());
    pupil.LookAt(pupil.Step()->GetFocus3dObject()->Position());
    pupil.test.Play(0.5);
    if (isWaiting) UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::userInfo);
    pupil.test.Play(1);
    // Behind a window IsInGuide() says no although the lesson has not been ended. That is why the
    // end of the visit is checked by Step() as well.
    EXPECT_EQ(Guide().IsInGuide(), !isWaiting);
    Forget(GameManager::VisitHomeModule().ExitPerson());
    pupil.test.Play(8);
    ASSERT_FALSE(GameManager::VisitHomeModule().IsVisitingFriend());
    EXPECT_FALSE(Guide().IsInGuide());
    // Cut short by the way home, the lesson still counts as learnt and doesn't call again.
    EXPECT_FALSE(Guide().IsGuideUnDo(GuideTypeFriend));
    EXPECT_FALSE(pupil.Step());
  }
}

TEST(ScriptedGuidesTest, WhatNobodyHasAskedForTakesNoTapAndLeavesTheView) {
  for (const Call& call : {kFriends, kAchievements, kFullBarn, kMarket, kClans}) {
    SCOPED_TRACE(call.lesson);
    Pupil pupil(call.lesson);
    // Lets the news of an event pass first, so that it cannot disturb the view or the taps that
    // are checked below.
    pupil.HearTheNews();
    pupil.FillBarn();
    Soil& field = *Soil::GetSoils().front();
    pupil.LookAt(field.object->Position());
    // The view as the player has chosen it. It must be exactly the same after 15 seconds of
    // calling.
    const Vec3 view = Run::Get<CameraPerspective>().FinalOffset();
    pupil.Unlearn({call.lesson});
    ASSERT_EQ(GameManager::NewGuideModule().AutoPlayGuide(), call.lesson);
    pupil.test.Play(3);
    Album::Add(fmt::format("call-{}", int(call.lesson)));
    EXPECT_TRUE(pupil.person.Sees(call.button.empty() ? "BubbleGuideTip" : "FriendsCall_0")) << "it calls";
    EXPECT_FALSE(Guide().IsInGuide());
    pupil.test.Play(12);
    EXPECT_EQ(Run::Get<CameraPerspective>().FinalOffset(), view);
    // An ordinary tap on a field must open its frame as if nobody were calling.
    pupil.person.TapAt(pupil.OnScreen(*field.object));
    EXPECT_TRUE(pupil.test.PlayUntil([] { return GameManager::UIModule().HasFrameOpen(); }, 1));
    pupil.CloseAll();
    // Having been ignored for so long, the call must still stand and lead into the whole lesson.
    pupil.Answer(call);
    pupil.Follow(call.lesson);
  }
}

TEST(ScriptedGuidesTest, TheSignsThatALessonHidesAreThereAgainAfterIt) {
  Pupil pupil(4);
  // The sign on the order button, which is out of sight during a lesson.
  const auto isOrderMarked = [] {
    return Run::Get<TheUI>().Screen()->Get("tradingBtn")->marking->ActiveSelf();
  };
  pupil.Begin(kFriends);
  pupil.Follow(GuideTypeFriend);
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  pupil.test.Play(1);
  // Leaves the friend's island and gives the way home 8 seconds.
  pupil.Tap("FriendUI/backBtn", 8);
  EXPECT_FALSE(Guide().IsInGuide());
  EXPECT_TRUE(isOrderMarked()) << "after the way home";

  Guide().PlayGuide(GuideTypeUserHome, true);
  pupil.test.Play(1);
  ASSERT_TRUE(Guide().IsInGuide());
  // Switched off by hand in the middle of the lesson, so the last check can pass only if ending
  // the lesson sets the sign anew.
  Run::Get<TheUI>().Screen()->SetOrderMarking(OrderType::Plane, false);
  Guide().OnClickSkip(false);
  pupil.test.Play(1);
  EXPECT_TRUE(isOrderMarked());
}

TEST(ScriptedGuidesTest, AFirstVisitThatFailsIsTriedAgain) {
  Pupil pupil(4);
  pupil.Begin(kFriends);
  // The server refuses this request until the entry is cleared. The critic is told beforehand, as
  // the complaint that follows is wanted here.
  pupil.test.server.game.refused["friend.asset.get"] = NetWorkErrorCode::StateError;
  pupil.test.critic.Expect("friend.asset.get");
  // The second number is the step within the lesson, counted from 0, so this is the second one.
  const auto choosesFriend = [] { return Guide().IsInGuide(GuideTypeFriend, 1); };
  for (int taps = 0; taps < 10 && !pupil.test.PlayUntil(choosesFriend, 1.5); ++taps) pupil.Obey();
  ASSERT_TRUE(choosesFriend());
  pupil.test.Play(1.5);
  // This is the tap that asks for the visit, and it is refused.
  pupil.Obey();
  pupil.test.Play(3);
  pupil.test.server.game.refused.clear();
  // Follow() insists at its start that the lesson is still running, so this also proves that the
  // refusal has not ended it.
  pupil.Follow(GuideTypeFriend);
  EXPECT_TRUE(GameManager::VisitHomeModule().IsVisitingFriend());
}

TEST(ScriptedGuidesTest, DuringALessonAFriendsWholeRowLeadsToThem) {
  Pupil pupil(4);
  pupil.Begin(kFriends);
  const auto choosesFriend = [] { return Guide().IsInGuide(GuideTypeFriend, 1); };
  for (int taps = 0; taps < 10 && !pupil.test.PlayUntil(choosesFriend, 1.5); ++taps) pupil.Obey();
  ASSERT_TRUE(choosesFriend());
  // Pressed directly and not through a tap on the screen: what counts is where the row leads, not
  // whether the veil lets a finger through.
  pupil.person.Find("FriendDialog/friends/rows/0/rowBtn")->Get<Button>()->onClick.Raise();
  EXPECT_TRUE(pupil.test.PlayUntil([] { return GameManager::VisitHomeModule().IsVisitingFriend(); }, 10));
}

bool ChoosesFriend() { return Guide().IsInGuide(GuideTypeFriend, 1); }

// A failed ASSERT leaves only this helper, not the test that called it, so the test would go on
// with a pupil who is elsewhere.
void LearnToChooseFriend(Pupil& pupil) {
  pupil.Begin(kFriends);
  for (int taps = 0; taps < 10 && !pupil.test.PlayUntil(ChoosesFriend, 1.5); ++taps) pupil.Obey();
  ASSERT_TRUE(ChoosesFriend());
  // Gives the window and the hand time to come to rest, because the tests tap at fixed places
  // next.
  pupil.test.Play(1.5);
}

TEST(ScriptedGuidesTest, TheFriendsWindowCanBeUsedWhileTheFairyExplainsIt) {
  Pupil pupil(4);
  LearnToChooseFriend(pupil);
  Album::Add("lesson-friends");
  // Turning to another page is something else than the lesson asks for, so the fairy must fall
  // silent without holding the player back.
  pupil.Tap("FriendDialog/tabs/2");
  EXPECT_FALSE(Guide().IsInGuide());
  Album::Add("lesson-friends-find");
  pupil.Tap("strangers/rows/0/addBtn");
  // Exactly one request has come through, so the button worked at the first tap.
  EXPECT_EQ(pupil.test.server.social.answered["friend.add"], 1);
  pupil.person.PressBack();
  pupil.test.Play(1);
  EXPECT_FALSE(pupil.person.Sees("FriendDialog"));
  EXPECT_FALSE(Run::Get<TheCamera>().GetCameraStatic()) << "the island is free";
  UserHomeDialog::ShowDialog(UserHomeDialogOpenPage::achievement);
  EXPECT_FALSE(Guide().IsInGuide()) << "she doesn't speak of that window";
  pupil.CloseAll();

  // Opening the window again must bring back the same step, not the beginning of the lesson.
  pupil.Tap("friendBtn");
  EXPECT_TRUE(ChoosesFriend()) << "she goes on where her words make sense";
  pupil.Follow(GuideTypeFriend);
  EXPECT_TRUE(GameManager::VisitHomeModule().IsVisitingFriend());
}

TEST(ScriptedGuidesTest, WhoeverClosesTheFriendsWindowIsTaughtSomethingElse) {
  // Lambdas that capture nothing turn into plain function pointers, so the pupil, who is made anew
  // for each way, is handed in.
  const std::pair<const char*, void (*)(Pupil&)> ways[] = {
      {"the back key", [](Pupil& pupil) { pupil.person.PressBack(); }}, {"a tap beside it", [](Pupil& pupil) {
                                                                           pupil.person.TapAt({20, 500});
                                                                         }}};
  for (const auto& [way, close] : ways) {
    // The level is that of the market lesson, as this is the one to be called next.
    Pupil pupil(GuideTypeGlobalTrade);
    LearnToChooseFriend(pupil);
    close(pupil);
    pupil.test.Play(1);
    pupil.Begin(kMarket);
    EXPECT_FALSE(pupil.person.Sees("FriendDialog")) << way;
    EXPECT_TRUE(Guide().IsGuideUnDo(GuideTypeFriend)) << "that lesson comes another time";
  }
}

// kFriends is not among these: closing its window puts the lesson off, while here the cross ends
// it for good.
TEST(ScriptedGuidesTest, TheCrossOfADarkWindowEndsItsLesson) {
  for (const Call& call : {kAchievements, kFullBarn, kMarket, kClans}) {
    SCOPED_TRACE(call.lesson);
    Pupil pupil(call.lesson);
    pupil.FillBarn();
    pupil.Begin(call);
    pupil.test.Play(1.5);
    // Only a window under the veil makes the check worth anything; elsewhere the cross would be
    // free to tap anyway.
    ASSERT_TRUE(pupil.Step() && pupil.Step()->Template().isVeiled);
    const UI::Dialog* window = GameManager::UIModule().GetTopDialog();
    ASSERT_TRUE(window);
    Album::Add(fmt::format("lesson-cross-{}", int(call.lesson)));
    // The cross is sought below the name of the topmost window, so that no other window's cross is
    // taken for it.
    EXPECT_TRUE(pupil.person.Tap(window->object->name + "/CloseButton"));
    pupil.test.Play(1);
    EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
    EXPECT_FALSE(Guide().IsInGuide());
    // Closing by the cross counts as having learnt it.
    EXPECT_FALSE(Guide().IsGuideUnDo(call.lesson));
    EXPECT_FALSE(Run::Get<TheCamera>().GetCameraStatic()) << "the island is free";
  }
}

TEST(ScriptedGuidesTest, GoodsThatAreLitAreBoughtByTheFirstTap) {
  Pupil pupil(4);
  pupil.Begin(kFriends);
  const auto seesGoods = [&] { return pupil.Step() && pupil.Step()->Template().name == "FirstVisit_5"; };
  for (int steps = 0; steps < 20 && !pupil.test.PlayUntil(seesGoods, 1.5); ++steps) pupil.Obey();
  pupil.test.Play(1.5);
  ASSERT_TRUE(seesGoods());
  const int coins = pupil.Count(kCoinKey);
  // Taken from the step itself, so the tap goes to goods that the fairy has lit.
  const Button* goods = pupil.Offered(pupil.Step()->Template());
  ASSERT_TRUE(goods);
  // One single tap at the middle must do both: end the lesson and buy. If the veil took it, the
  // coins would stay as they are.
  pupil.person.TapAt(Box::Of(goods->object)->OnScreen().Center());
  pupil.test.Play(0.5);
  EXPECT_FALSE(Guide().IsInGuide());
  EXPECT_LT(pupil.Count(kCoinKey), coins);
}

TEST(ScriptedGuidesTest, AGuestWhoHasComeForSomethingElseDoesThat) {
  // Both steps play on the friend's island, where the guest must be able to look round freely.
  for (const std::string_view step : {"FirstVisit_3", "FirstVisit_4"}) {
    SCOPED_TRACE(step);
    Pupil pupil(8);
    pupil.Begin(kFriends);
    const auto isThere = [&] { return pupil.Step() && pupil.Step()->Template().name == step; };
    for (int steps = 0; steps < 20 && !pupil.test.PlayUntil(isThere, 1.5); ++steps) pupil.Obey();
    pupil.test.Play(2);
    ASSERT_TRUE(isThere());
    Album::Add(fmt::format("lesson-free-{}", step));
    // The step is still there, and yet the view must not be held.
    EXPECT_FALSE(Run::Get<TheCamera>().GetCameraStatic());
    const Object* house = FindShown("bakery");
    ASSERT_TRUE(house);
    pupil.LookAt(house->Position());
    pupil.test.Play(1);
    pupil.TapAtThing(*house);
    pupil.test.Play(1);
    Album::Add(fmt::format("lesson-free-{}-tapped", step));
    // The building has answered the tap as it would without a lesson, and that is the end of the
    // lesson.
    EXPECT_TRUE(pupil.person.Sees("BubbleBuildShowPerfab"));
    EXPECT_FALSE(Guide().IsInGuide());
    EXPECT_FALSE(Guide().IsGuideUnDo(GuideTypeFriend)) << "she doesn't say it again";
  }
}

TEST(ScriptedGuidesTest, WhatIsSaidOfTheIslandWaitsBehindAnotherWindow) {
  Pupil pupil(4);
  pupil.Begin(kFriends);
  const auto isAtStall = [&] { return pupil.Step() && pupil.Step()->Template().name == "FirstVisit_4"; };
  for (int steps = 0; steps < 20 && !pupil.test.PlayUntil(isAtStall, 1.5); ++steps) pupil.Obey();
  pupil.test.Play(1.5);
  ASSERT_TRUE(isAtStall());
  const auto seesWords = [&] {
    // Words without a Group cannot be faded, so they count as seen. With one, only full opacity
    // counts, not a moment of fading.
    const auto* words = pupil.Step()->GetChatDialog()->object->Get<Group>();
    return !words || words->alpha == 1;
  };
  EXPECT_FALSE(seesWords()) << "the guest looks round as they like";
  pupil.LookAt(pupil.Step()->GetFocus3dObject()->Position());
  pupil.test.Play(0.5);
  EXPECT_TRUE(seesWords());
  // Opened with no move towards the stall or away from it, so the window alone can be the reason
  // that the words vanish.
  FriendDialog::ShowDialog(FriendPageType::CurrentFriend, true);
  pupil.test.Play(2);
  ASSERT_TRUE(isAtStall()) << "the stall is still to be seen";
  EXPECT_FALSE(seesWords());
  Album::Add("lesson-behind-a-window");
  GameManager::UIModule().CloseAllDialogs();
  pupil.test.Play(1);
  EXPECT_TRUE(seesWords());
}

TEST(ScriptedGuidesTest, TeachesWhatRots) {
  Pupil pupil(5);
  pupil.Unlearn({GuideTypeTmpStashFull});
  // Two rotten things in the temporary stash are what the lesson is about; opening that stash has
  // to start it, as nothing here calls PlayGuide().
  GameManager::StashModule().AddTemporarilyItems({{kRotItemKey, 2}});
  StashDialog::ShowDialog(StashType::TemporarilyStash);
  pupil.Follow(GuideTypeTmpStashFull);
}

TEST(ScriptedGuidesTest, TheHarvestThatBringsALessonCounts) {
  Pupil pupil(5);
  pupil.Unlearn({GuideTypeStashFull});
  const int room = GameManager::StashModule().IsStashMargin(StashType::Crop);
  // Leaves room for just three: with 40 wheat and room for 10, the count becomes 47. The harvest
  // below then fills the barn and so brings the lesson in the midst of its own work.
  pupil.SetCount(kWheat, TaskFarm::Count(kWheat) + room - 3);
  const std::vector<Soil*> plots = Soil::GetSoils();
  pupil.LookAt(plots[0]->object->Position());
  pupil.test.Play(1);
  pupil.person.TapAt(pupil.OnScreen(*plots[0]->object));
  pupil.test.Play(1);
  pupil.DragOver("HarvestDialog/collectButton", plots);
  pupil.test.Play(1);
  EXPECT_EQ(pupil.Differences(), "");
  // Asked of NewGuideModule, because the lesson is only called for at this point and nobody has
  // answered yet.
  EXPECT_TRUE(GameManager::NewGuideModule().IsinNewGuide(GuideTypeStashFull));
}

TEST(ScriptedGuidesTest, TeachesAdvertsOrdersAndRoads) {
  Pupil pupil(GuideTypeAdvertisement);
  pupil.Unlearn({GuideTypeAdvertisement});
  // Closes everything first, so that each look opens the stall afresh and the lesson's conditions
  // are weighed again.
  const auto lookAt = [&](TradingType stall) {
    pupil.CloseAll();
    TradingDialog::ShowDialog(stall);
    pupil.test.Play(1);
  };
  lookAt(TradingType::TraingOther);
  EXPECT_FALSE(Guide().IsInGuide()) << "nobody sells at the stalls of others";
  // Notes all crops and products with their numbers, so that the very same goods can be taken away
  // and given back.
  server::ItemCounts stock;
  for (const StashType warehouse : {StashType::Crop, StashType::Product})
    for (const ItemConf& goods : GameManager::PlayerData().GetProductList(warehouse))
      stock[goods.id] = goods.num;
  pupil.OnServer([&](server::Player& player) { server::PayItems(player, stock); });
  lookAt(TradingType::TraingSelf);
  EXPECT_FALSE(Guide().IsInGuide()) << "there is nothing to sell";
  pupil.OnServer([&](server::Player& player) { server::GiveItems(player, stock); });
  lookAt(TradingType::TraingSelf);
  pupil.Follow(GuideTypeAdvertisement);

  for (const GuideType lesson : {GuideTypeFriendAssistance, GuideTypeDeleteOrderGuide}) {
    // Nobody has 9000 wool, so the order cannot be filled from the barn. Each of the two lessons
    // gets a fresh one.
    pupil.HaveOrders({{kWool, 9000}});
    pupil.Unlearn({lesson});
    PlaneDialog::ShowDialog(OrderPanelType::Self);
    pupil.Follow(lesson);
  }

  constexpr int kRoad = 3205;
  pupil.Unlearn({GuideTypeForRoad});
  RoadEdit::ShowFrame(kRoad);
  pupil.Follow(GuideTypeForRoad);
}

TEST(ScriptedGuidesTest, TheLessonOnHelpWaitsUntilNothingElseHelps) {
  Pupil pupil(8);
  pupil.SetCount(kWheat, 20);
  const struct {
    std::string_view island;
    std::vector<ItemConf> orders;
    bool isTaught;
  } kCases[] = {
      {"an order can be sent", {{kWool, 9000}, {kWheat, 2}, {kEgg, 9000}, {kWheat, 3}}, false},
      {"all that is lacking grows soon", {{kWheat, 30}}, false},
      {"there is no way to the goods", {{kWheat, 30}, {kWool, 9000}}, true},
  };
  for (const auto& [island, orders, isTaught] : kCases) {
    pupil.HaveOrders(orders);
    pupil.Unlearn({GuideTypeFriendAssistance});
    PlaneDialog::ShowDialog(OrderPanelType::Self);
    pupil.test.Play(1.5);
    EXPECT_EQ(Guide().IsInGuide(), isTaught) << island;
    // Only the first case has four orders. The chosen one must be one of the two for wheat, so 18
    // or 17 are left.
    if (orders.size() == 4) {  // and what can be sent is chosen
      pupil.Tap("PlaneDialog/sendSelfOrderBtn", 3);
      EXPECT_LT(pupil.Count(kWheat), 20) << island;
    }
    // The case that is taught comes last and leaves its window open; one added after it would
    // start in the middle of the lesson.
    if (!isTaught) pupil.CloseAll();
  }
}

TEST(ScriptedGuidesTest, TheLessonOnHelpSpeaksOfTheOrderThatHelpWasAskedFor) {
  Pupil pupil(8);
  pupil.SetCount(kWheat, 20);
  pupil.HaveOrders({{kWheat, 9000}, {kWool, 9000}, {kEgg, 9000}});
  pupil.Unlearn({GuideTypeFriendAssistance});
  PlaneDialog::ShowDialog(OrderPanelType::Self);
  pupil.test.Play(1.5);
  const auto* board = GameManager::UIModule().FindDialog<PlaneDialog>();
  const auto orders = [&] {
    std::vector<int> goods;
    // One kind of goods for each order, as HaveOrders() makes them, so the first slot is enough to
    // tell the orders apart.
    for (const ws::UserOrderInfo& order : board->Orders()) goods.push_back(order.slots(0).itemid());
    return goods;
  };
  const auto requests = [] { return GameManager::OrderHelpModule().GetTradingHelpNumber().first; };
  const std::vector<int> shown = orders();
  const int left = requests();
  // The board doesn't keep the order in which they were given. The wool stands first, and this has
  // to be certain before the second one is tapped by its place.
  ASSERT_EQ(shown, (std::vector<int>{kWool, kWheat, kEgg}));

  // The order for wheat, while the lesson is about another. The tap must ask for no help and bring
  // only the hint.
  pupil.person.TapAt(Box::Of(FindShown("PlaneDialog/orderContent/1"))->OnScreen().Center());
  pupil.test.Play(0.5);
  EXPECT_TRUE(Guide().IsInGuide(GuideTypeFriendAssistance, 0)) << "nobody was asked";
  EXPECT_EQ(pupil.person.Read("TipManager/textDescrip"), LanguageHelper::Text("guide_first"));

  pupil.Obey();
  EXPECT_EQ(requests(), left - 1);
  // Obeys until the step with number 4, in which the order is to be sent, or until the lesson ends
  // early.
  while (Guide().IsInGuide() && !Guide().IsInGuide(GuideTypeFriendAssistance, 4)) {
    pupil.test.Play(2);
    // The rows must not change places when help is asked for, or the words would suddenly be about
    // another order.
    EXPECT_EQ(orders(), shown);
    pupil.Obey();
  }
  pupil.test.Play(1.5);
  pupil.Picture("AskFriends-send");
  ASSERT_TRUE(pupil.Offered(pupil.Step()->Template()));
  pupil.Obey();
  pupil.test.Play(3);
  EXPECT_FALSE(Guide().IsInGuide());
  EXPECT_EQ(std::ranges::count(orders(), kWool), 0) << "that one was sent";
  // Had the order for wheat been sent in place of the one for wool, some would be missing here.
  EXPECT_EQ(pupil.Count(kWheat), 20);
}

TEST(ScriptedGuidesTest, TheRoadThatIsTappedInTheLessonIsDrawnWith) {
  Pupil pupil(8);
  pupil.Unlearn({GuideTypeForRoad});
  RoadEdit::ShowFrame(RoadEdit::kRoad);
  const auto mayChoose = [&] { return pupil.Step() && pupil.Step()->Template().name == "Roads_2"; };
  for (int steps = 0; steps < 5 && !pupil.test.PlayUntil(mayChoose, 1); ++steps) pupil.Obey();
  pupil.test.Play(1);
  ASSERT_TRUE(mayChoose());
  // Not the one that the hand points at.
  const Object* street = FindShown("RoadEdit/slots/2/icon");
  // A copy of the name, taken before the tap, because the slots may have changed afterwards.
  const std::string sprite = street->Get<Image>()->sprite;
  pupil.person.TapAt(Box::Of(street)->OnScreen().Center());
  pupil.test.Play(0.5);
  EXPECT_FALSE(Guide().IsInGuide());
  ASSERT_TRUE(pupil.person.Sees("RoadEdit/buildIcon"));
  // The same picture in both places shows that the road chosen is the one tapped, not the one
  // suggested.
  EXPECT_EQ(FindShown("RoadEdit/buildIcon")->Get<Image>()->sprite, sprite);
}

// A ship asks for what the player has, and they tap the harbor.
void EnterHarborWithShip(Pupil& pupil) {
  pupil.SetCount(kWheat, 20);
  pupil.SetCount(kEgg, 5);
  // The ships' orders are found under the type Train.
  const int64_t ship = GameManager::OrderManager().GetOrderList(OrderType::Train).at(0)->orderid();
  pupil.OnServer([ship](server::Player& player) {
    // Three goods and three rewards, one for each. The change is made on the server, and
    // TellOrder() passes it on to the player.
    server::Order& order = server::EditOrder(player, ship);
    order.goods = {{kWheat, 3, 2}, {kEgg, 2, 5}, {kWheat, 4, 3}};
    order.rewards = {{kMaterialCoinKey, 5}, {kMaterialCoinKey, 5}, {kMaterialCoinKey, 5}};
    server::TellOrder(player, order);
  });
  pupil.Unlearn({GuideTypeForHarbor});
  Object* harbor = GameManager::UserResourceManager().GetConstructionAssets(kHarbor).at(0);
  // Clicked directly, so the harbor need not be in view. This comes after Unlearn(), since the
  // click is what starts the lesson.
  harbor->Get<Selectable>()->OnShortClick();
}

TEST(ScriptedGuidesTest, ARefusalInTheMiddleLosesNothing) {
  Pupil pupil(9);
  EnterHarborWithShip(pupil);
  // Refuses every crate that is loaded. The lesson has to reach its end all the same, which
  // Follow() checks.
  pupil.test.server.game.refused["order.slot.place"] = NetWorkErrorCode::StateError;
  pupil.test.critic.Expect("order.slot.place");
  pupil.Follow(GuideTypeForHarbor);
  pupil.test.Play(2);
  EXPECT_EQ(pupil.Differences(), "");
}

TEST(ScriptedGuidesTest, ANewLevelIsCelebratedAfterALessonThatHasBegunBefore) {
  Pupil pupil(9);
  EnterHarborWithShip(pupil);
  pupil.OnServer([](server::Player& player) {
    // The experience is taken from the level list at index 9 and given in one go, which makes the
    // new level fall into the lesson.
    server::GiveItems(player, {{kExpKey, LevelInfo::GetLevelDataList()[9].exp}});
  });
  pupil.test.Play(4);
  // Four seconds have passed without the window: it waits for as long as the lesson runs.
  EXPECT_FALSE(pupil.person.Sees("UpgradeLevelDialog"));
  GameManager::GuideModule().OnClickSkip(false);
  EXPECT_TRUE(pupil.person.WaitFor("UpgradeLevelDialog"));
}

TEST(ScriptedGuidesTest, ALessonEndsWhereGoodsAreMissing) {
  Pupil pupil(9);
  EnterHarborWithShip(pupil);
  // Taken away only after the ship has asked for eggs, so the lesson runs into goods that were
  // there when it began.
  pupil.SetCount(kEgg, 0);
  for (int steps = 0; steps < 8 && !pupil.person.Sees("OrderMaterialPopup"); ++steps) {
    pupil.test.Play(1.5);
    pupil.Obey();
  }
  pupil.test.Play(1);
  EXPECT_TRUE(pupil.person.Sees("OrderMaterialPopup"));
  EXPECT_FALSE(Guide().IsInGuide());
  // The popup lies over the harbor's window, so it is closed first.
  pupil.Tap("OrderMaterialPopup/CloseButton");
  pupil.Tap("HarborDialog/CloseButton");
  EXPECT_FALSE(GameManager::UIModule().HasDialogOpen());
  // The lesson ended by itself when the popup came, and must not begin again at the next visit to
  // the harbor.
  EXPECT_FALSE(Guide().IsGuideUnDo(GuideTypeForHarbor));
}

TEST(ScriptedGuidesTest, ATapBesideTheCrateLeavesWhatTheLessonPointsAt) {
  Pupil pupil(9);
  EnterHarborWithShip(pupil);
  // Goes on until the bubble of a crate is open, with its button as the next thing to tap.
  for (int steps = 0; steps < 5 && !pupil.person.Sees("HarborSlotBubble"); ++steps) {
    pupil.test.Play(1.5);
    pupil.Obey();
  }
  pupil.test.Play(1.5);
  pupil.person.TapAt({100, 500});
  pupil.test.Play(0.5);
  // Elsewhere a tap beside a bubble may close it. Here that would take away the target and leave
  // the pupil with nothing to obey.
  EXPECT_TRUE(pupil.person.Sees("HarborSlotBubble/sendBtn"));
  pupil.Follow(GuideTypeForHarbor);
}

TEST(ScriptedGuidesTest, EveryCrateOfTheFirstShipTakesTheTapThatTheLessonAsksFor) {
  // A fresh pupil for each crate, as the first tap changes what the harbor shows.
  for (const char* crate : {"HarborDialog/crate1", "HarborDialog/crate2"}) {
    Pupil pupil(9);
    EnterHarborWithShip(pupil);
    for (int steps = 0; steps < 5 && !pupil.person.Sees(crate); ++steps) {
      pupil.test.Play(1.5);
      pupil.Obey();
    }
    pupil.test.Play(1.5);
    // Makes sure that the lesson is at the step that asks for a crate, and not already past it.
    ASSERT_EQ(pupil.Step()->Template().name, "HarborTrip_1");
    EXPECT_TRUE(pupil.person.Tap(crate));
    // Whichever crate was tapped, its bubble opens and the rest of the lesson can be followed from
    // there.
    EXPECT_TRUE(pupil.person.WaitFor("HarborSlotBubble", 2)) << crate;
    pupil.Follow(GuideTypeForHarbor);
  }
}

TEST(ScriptedGuidesTest, TheFirstShipSailsAndIsBackForOneGem) {
  Pupil pupil(9);
  // Counted before the lesson, so that all it spends is seen: from 20 gems, 19 must be left.
  const int gems = pupil.Count(kDiamondKey);
  EnterHarborWithShip(pupil);
  pupil.Follow(GuideTypeForHarbor);
  EXPECT_EQ(pupil.Count(kDiamondKey), gems - 1);

  pupil.Unlearn({GuideTypeComBuildMat});
  // The cost is far beyond what the pupil owns, so the window has missing goods to speak of.
  MaterialDialog::ShowDialog({.unitId = kBakery, .costs = {{kMaterialCoinKey, 99999}}});
  pupil.Follow(GuideTypeComBuildMat);
}

TEST(ScriptedGuidesTest, TeachesTheMushroomBed) {
  Pupil pupil(6);
  pupil.Unlearn({GuideTypeMushroom});
  const int house = int(SpecialBuildingUnitId::Mushroom);
  GameManager::UserResourceManager().GetConstructionAssets(house).at(0)->Get<Selectable>()->OnShortClick();
  // The lesson points into this window, so it must be there before Follow() begins to look for
  // targets.
  EXPECT_TRUE(pupil.person.WaitFor("MushRoomMainGameDialog"));
  pupil.Follow(GuideTypeMushroom);
}

TEST(ScriptedGuidesTest, TeachesTheExpedition) {
  Pupil pupil(12);
  pupil.Unlearn({GuideTypeIsland});
  GameManager::IslandModule().EnterIslandGame(7, 1);
  // The journey takes a while, and the lesson begins by itself on arrival; a minute is the limit.
  ASSERT_TRUE(pupil.test.PlayUntil([] { return Guide().IsInGuide(GuideTypeIsland); }, 60));
  pupil.Follow(GuideTypeIsland);
}

TEST(ScriptedGuidesTest, TheIslandsOwnTutorialWaitsMeanwhile) {
  Pupil pupil(9);
  pupil.Unlearn({GuideTypeForHarvest, GuideTypeForHarborNew, GuideTypeLaborUnion});
  const NewGuideModule& own = GameManager::NewGuideModule();
  // The harvest lesson is unfinished as well, yet this one is picked.
  ASSERT_EQ(GameManager::NewGuideModule().AutoPlayGuide(), GuideTypeForHarborNew);
  Guide().PlayGuide(GuideTypeLaborUnion, true);
  EXPECT_FALSE(own.IsinNewGuide());
  pupil.Follow(GuideTypeLaborUnion);
  // It is back without being called again, once the other lesson is over.
  EXPECT_TRUE(own.IsinNewGuide(GuideTypeForHarborNew));
}

TEST(ScriptedGuidesTest, OnlyAVisitThatSucceedsEndsTheIslandsOwnTutorial) {
  Pupil pupil(9);
  pupil.Unlearn({GuideTypeForHarvest, GuideTypeForHarborNew});
  const NewGuideModule& own = GameManager::NewGuideModule();
  ASSERT_EQ(GameManager::NewGuideModule().AutoPlayGuide(), GuideTypeForHarborNew);
  const ws::UserInfo host({.userid = "90002"});
  // The visit is asked for but refused, so the player never leaves and the tutorial has to stay.
  pupil.test.server.game.refused["friend.asset.get"] = NetWorkErrorCode::StateError;
  pupil.test.critic.Expect("friend.asset.get");
  GameManager::VisitHomeModule().CallOnPerson(host);
  pupil.test.Play(3);
  EXPECT_TRUE(own.IsinNewGuide(GuideTypeForHarborNew));
  pupil.test.server.game.refused.clear();
  GameManager::VisitHomeModule().CallOnPerson(host);
  pupil.test.Play(3);
  // The same call, now granted, ends it.
  EXPECT_FALSE(own.IsinNewGuide());
}

TEST(ScriptedGuidesTest, AFeaturesOwnConditionPassesTheStepsOfLaterGuides) {
  // Agrees to every step of every guide, whatever numbers it is asked with.
  struct AtOnce : IGuideCondition {
    bool CheckGuidePass(int, int) override { return true; }
  };
  Pupil pupil(8);
  // The test keeps its own share, as it must name the same object again to take it off the list.
  const auto condition = std::make_shared<AtOnce>();
  Guide().RegisterGuideCondition(condition);
  for (const int guide : {GuideTypeLaborUnion, GuideTypeUserHome}) {
    Guide().PlayGuide(guide, true);
    ASSERT_TRUE(Guide().IsInGuide(guide));
    // Nobody taps in these 20 seconds, so only the condition can have passed the steps.
    EXPECT_TRUE(pupil.test.PlayUntil([] { return !Guide().IsInGuide(); }, 20));
  }
  Guide().UnRegisterGuideCondition(*condition);
  // The same guide once more without the condition: it must now stay, which shows that it really
  // was taken off.
  Guide().PlayGuide(GuideTypeLaborUnion, true);
  pupil.test.Play(3);
  EXPECT_TRUE(Guide().IsInGuide());
}

TEST(ScriptedGuidesTest, NoLessonWaitsForWhatIsDoneAlreadyOrCannotBeDone) {
  Pupil pupil(0);  // a new player, whose plots all bear wheat
  NewGuideModule& lessons = GameManager::NewGuideModule();
  Pupil::Unlearn({0, GuideTypeForSeedNew, GuideTypeForCowNew});
  // Sowing is left out because no plot is empty, and the cow comes next.
  EXPECT_EQ(lessons.AutoPlayGuide(), GuideTypeForCowNew);
  // Without feed the cow cannot be seen to either, so no lesson is left to call.
  for (const ItemConf feed : ItemInfo::GetItemCostList(kMilk)) pupil.SetCount(feed.id, 0);
  lessons.AutoPlayGuide();
  EXPECT_FALSE(lessons.IsinNewGuide());
}

TEST(ScriptedGuidesTest, TheSowingLessonsArrowPointsAtItsField) {
  Pupil pupil(0);
  const std::vector<Soil*> plots = Soil::GetSoils();
  pupil.LookAt(plots.front()->object->Position());
  pupil.person.TapAt(pupil.OnScreen(plots.front()->object->Position()));
  pupil.test.Play(1);
  // Reaps all plots first, as the sowing lesson needs empty ones.
  pupil.DragOver("HarvestDialog/collectButton", plots);
  pupil.test.Play(3);
  pupil.CloseAll();
  Pupil::Unlearn({0, GuideTypeForSeedNew});
  ASSERT_EQ(GameManager::NewGuideModule().AutoPlayGuide(), GuideTypeForSeedNew);
  const Object* arrow = pupil.person.Find("3DArrow(Clone)");
  ASSERT_TRUE(arrow);
  // The tap goes to the arrow, not to the field. It must fall through to the plot below and open
  // the panel for plants.
  pupil.person.TapAt(pupil.OnScreen(arrow->Position() + Vec3(0, 0.6f, 0)));  // as high as it bounces
  pupil.test.Play(1);
  EXPECT_TRUE(pupil.person.Sees("PlantPanel"));
}

TEST(ScriptedGuidesTest, TheFlyingStartIsToldOnceThePlayerHasNothingToLookAt) {
  Pupil pupil(2);
  // Offered before the lessons are set, so that the one on the boost has something to tell of.
  OfferBeginnersBoost();
  Pupil::Unlearn({0, GuideTypeForBuffNew});
  NewGuideModule& lessons = GameManager::NewGuideModule();
  ASSERT_EQ(lessons.AutoPlayGuide(), GuideTypeForBuffNew);
  ASSERT_TRUE(pupil.test.PlayUntil([&] { return !lessons.IsinNewGuide(); }, 30));
  // A coin is spent each second, so there is always something moving to look at, and the bubble
  // has to hold back for all twelve.
  for (int second = 0; second < 12; ++second) {
    GameManager::PlayerData().SubItem(kCoinKey, 1);
    pupil.test.Play(1);
    ASSERT_FALSE(pupil.person.Sees("NewUserBuffBubble"));
  }
  // Now nothing moves any more, and the bubble may come within 20 seconds.
  EXPECT_TRUE(pupil.person.WaitFor("NewUserBuffBubble", 20));
}

TEST(ScriptedGuidesTest, TheLessonOnBreadLeavesThosePlantingWheatAtTheirFields) {
  Pupil pupil(5);
  const auto& camera = Run::Get<CameraPerspective>();
  pupil.SetCount(kWheat, 0);
  pupil.HearTheNews();
  // Twenty to the side of the field, so that a lesson which moved the view back there would be
  // noticed.
  pupil.LookAt(Soil::GetSoils().front()->object->Position() + Vec3(-20, 0, 0));
  const Vec3 fields = camera.FinalOffset();
  Pupil::Unlearn({0, GuideTypeForBreadNew});
  ASSERT_EQ(GameManager::NewGuideModule().AutoPlayGuide(), GuideTypeForBreadNew);
  // Longer than the 12 seconds that the other test waits for a call to leave the view alone.
  pupil.test.Play(13);
  EXPECT_EQ(camera.FinalOffset(), fields);
  pupil.SetCount(kWheat, 9);
  pupil.test.Play(13);
  EXPECT_EQ(camera.FinalOffset(), fields) << "with wheat for a loaf they are about to tap something, too";
}

TEST(ScriptedGuidesTest, TheViewMakesRoomForTheHandThatPoints) {
  Pupil pupil(9);
  const auto& room = Run::Get<BubbleRoom>();
  const Object& post = *GameManager::UserResourceManager().GetConstructionAssets(kFreightStation).front();
  const Vec3 right = Run::Get<TheCamera>().GetFacingRight(), front = Run::Get<TheCamera>().GetFacingFront();
  const float width = Run::Get<Canvases>().Window().x;
  // kBars is measured on a screen 1080 high. If it were 108, a window 720 high would give 648.
  // Heights on the screen grow upwards, so whatever lies above that is under the counters.
  const float bars = Run::Get<Canvases>().Window().y * (1 - BubbleRoom::kBars / 1080);
  const Bounds body = post.Get<Collider>()->GetBounds();
  const Vec3 roof = body.Center() + Vec3(0, body.Size().y / 2, 0);
  pupil.LookAt(post.Position());
  // Moves the view towards the front step by step, which lifts the post on the screen until its
  // roof is under the counters. The check after it tells whether 60 steps were enough.
  for (int way = 0; way < 60 && pupil.OnScreen(roof).y < bars; ++way)
    pupil.LookAt(post.Position() - front * float(way));
  pupil.test.Play(0.1);
  ASSERT_GT(pupil.OnScreen(roof).y, bars);
  EXPECT_EQ(room.WayToRoomFor(post), Vec2(0)) << "under the counters the hand lies over the thing";

  pupil.LookAt(post.Position());
  // Now the same to the side, until the post stands within 6 hundredths of the left edge: 115 on a
  // window 1920 wide. There the hand has no room.
  for (int way = 0; way < 60 && pupil.OnScreen(post).x > width * 0.06f; ++way)
    pupil.LookAt(post.Position() + right * float(way));
  pupil.HearTheNews();
  Pupil::Unlearn({0, GuideTypeActiveTrading});
  // The open window keeps the view where it is while the lesson starts, so the lack of room can be
  // measured before anything moves.
  StashDialog::ShowDialog(StashType::Crop);
  ASSERT_EQ(GameManager::NewGuideModule().AutoPlayGuide(), GuideTypeActiveTrading);
  pupil.test.Play(1);
  EXPECT_GT(glm::length(room.WayToRoomFor(post)), 5);
  const Vec2 before = pupil.OnScreen(post);
  pupil.CloseAll();
  pupil.test.Play(2);
  EXPECT_LT(glm::length(room.WayToRoomFor(post)), 5)
      << before.x << ", " << before.y << " -> " << pupil.OnScreen(post).x << ", " << pupil.OnScreen(post).y;
  // A view that centred the post would move it by almost half the width; making room needs far
  // less.
  EXPECT_LT(glm::distance(before, pupil.OnScreen(post)), width / 4) << "and only as much as it takes";
  Album::Add("room-for-the-hand");
}

TEST(ScriptedGuidesTest, ABrokenConnectionEndsTheLessonAndItComesAgain) {
  Pupil pupil(8);
  pupil.Unlearn({GuideTypeLaborUnion, GuideTypeUserHome});
  Guide().PlayGuide(GuideTypeLaborUnion, true);
  pupil.test.Play(1);
  pupil.test.web.Cut();
  pupil.test.Play(1);
  EXPECT_FALSE(Guide().IsInGuide());
  // After the break it is unknown which lessons are done, and none may start on old knowledge
  // until the player has signed in again.
  EXPECT_FALSE(Run::Get<Situation>().areLessonsKnown);
  ASSERT_TRUE(pupil.person.WaitFor("ReConnectDialog"));
  pupil.Tap("ReConnectDialog/confirmButton");
  EXPECT_TRUE(pupil.test.PlayUntil([] { return Run::Get<Situation>().areLessonsKnown; }, 30));
  pupil.test.Play(1);
  // The broken lesson must be playable from its beginning, through to the end.
  Guide().PlayGuide(GuideTypeLaborUnion, true);
  pupil.Follow(GuideTypeLaborUnion);
}

// A player who doesn't care for a lesson taps anywhere until it is over.
TEST(ScriptedGuidesTest, EachCanBeSkippedAndLeavesNothingBlocked) {
  Pupil pupil(12);
  for (const GuideData& guide : GameManager::ConfigModule().newConfigTable.userBaseConfigData->guideList) {
    // Left out are the ids from GuideTypeForDialogNew on, and the guides without a template, which
    // have nothing to show.
    if (guide.id >= GuideTypeForDialogNew || guide.path.empty()) continue;
    Guide().PlayGuide(guide.id, false);
    EXPECT_TRUE(Guide().IsInGuide(guide.id)) << guide.name;
    for (int taps = 0; taps < 40 && Guide().IsInGuide(); ++taps) {
      pupil.test.Play(0.3);
      // Takes the skip button as soon as it is there; until then the taps go beside everything,
      // which is what brings it.
      if (pupil.person.Sees("GuideCanvas/skipBtn"))
        EXPECT_TRUE(pupil.person.Tap("GuideCanvas/skipBtn"));
      else
        pupil.person.TapAt({100, 500});
    }
    EXPECT_FALSE(Guide().IsInGuide()) << guide.name;
    pupil.test.Play(0.5);
    // An ordinary button must open its window right after the lesson, so no veil has been left
    // behind.
    pupil.Tap("taskButton/button");
    EXPECT_TRUE(pupil.person.Sees("TaskDialog")) << guide.name;
    pupil.CloseAll();
  }
}

TEST(ScriptedGuidesTest, WhoeverTriesToDoSomethingElseMaySkipTheLesson) {
  Pupil pupil(4);
  Person& person = pupil.person;
  // Measured before the first lesson, while the screen is still undisturbed. The place is then
  // used for each way of trying.
  const Vec2 button = Box::Of(person.Find("PlayerUI/settingBtn"))->OnScreen().Center();
  struct Way {
    std::string_view name;
    // How many tries it takes until the skip button shows. With 3 it must be missing before each
    // of the three and be there after the last.
    int most;
    std::function<void()> tryIt;
  };
  const Way ways[] = {
      {"taps on a dark button", 3, [&] { person.TapAt(button); }},
      {"long taps", 3, [&] { person.HoldAt(button, 1); }},
      {"taps that slip", 3, [&] { person.DragAt(button, button + Vec2(-25, -15)); }},
      {"the back key", 1, [&] { person.PressBack(); }},
  };
  for (const auto& [way, most, tryIt] : ways) {
    Guide().PlayGuide(GuideTypeFriend, false);
    pupil.test.Play(1);
    for (int tries = 0; tries < most; ++tries) {
      EXPECT_FALSE(person.Sees("GuideCanvas/skipBtn")) << way << ", " << tries;
      tryIt();
      pupil.test.Play(0.5);
    }
    EXPECT_TRUE(person.Tap("GuideCanvas/skipBtn")) << way;
    pupil.test.Play(0.5);
    EXPECT_FALSE(Guide().IsInGuide()) << way;
    pupil.CloseAll();
  }
}

TEST(ScriptedGuidesTest, AnArrowMayBounceAtTheTargetInPlaceOfTheHand) {
  Pupil pupil(4);
  LearnToChooseFriend(pupil);
  // A Ref and not a bare pointer, because frames are played while the step is watched.
  const Ref<GuideInfo> step = pupil.Step();
  ASSERT_TRUE(step && step->GetIsStartGuideComplete() && step->GetActiveObject());
  step->UpdateArrow(false, -1);
  float lowest = 1e9f, highest = -1e9f;
  // Enough frames to see a whole bounce, with its highest and its lowest point.
  for (int frame = 0; frame < 70; ++frame) {
    pupil.test.Frame();
    const float y = Box::Of(step->arrow->object)->Position().y;
    lowest = std::min(lowest, y), highest = std::max(highest, y);
  }
  // It swings over 80, give or take 2 for points that fall between two frames.
  EXPECT_NEAR(highest - lowest, 80, 2);
  step->FinishGuideDestroyArrow();
  EXPECT_FALSE(step->arrow->object->Active());
}

TEST(ScriptedGuidesTest, TheBackKeyTurnsNoPageBelowAWindow) {
  Pupil pupil(8);
  Guide().PlayGuide(GuideTypeLaborUnion, false);
  pupil.test.Play(1);
  // The Ref turns empty when the page is gone, which is how the checks below tell whether it was
  // turned.
  const Ref<GuideInfo> page = pupil.Step();
  ASSERT_TRUE(page && page->Template().isCanClickNext);
  ReConnectDialog::ShowDialog();
  pupil.test.Play(1);
  // The first press belongs to the window on top and must leave the page alone; only the second
  // one turns it.
  pupil.person.PressBack();
  pupil.test.Play(0.5);
  EXPECT_FALSE(pupil.person.Sees("ReConnectDialog"));
  EXPECT_TRUE(page);
  pupil.person.PressBack();
  pupil.test.Play(0.5);
  EXPECT_FALSE(page);
}

TEST(ScriptedGuidesTest, WhatCannotStartDoesntHoldThePlayerUp) {
  Pupil pupil(4);
  for (const int refused : {0, 3, 8, 19}) Guide().PlayGuide(refused, true);
  EXPECT_FALSE(Guide().IsInGuide());
  // A guide that cannot start is given a level that nobody reaches.
  EXPECT_EQ(GuideModule::GetGuideUnlockLevel(13), INT32_MAX);
  EXPECT_FALSE(GuideModule::GetGuideIsAuto(13));
  // These complaints are wanted here, so they are announced before the guide is played.
  for (const char* complaint : {"path is null", "no template", "prefab is null"})
    pupil.test.critic.Expect(complaint);
  Guide().PlayGuide(13, true);
  EXPECT_FALSE(Guide().IsInGuide());
}

// --- The work of a lesson that is skipped ---

TEST(GuideCompletionTest, FieldsAndBuildingsAreSeenTo) {
  Pupil pupil(6);
  GuideCompletion completion;
  // The work reports its end through the callback, and seconds is the longest wait for it. With 0
  // it has to be done at once, with no time passing.
  const auto complete = [&](int guide, double seconds) {
    bool isDone = false;
    completion.Start(guide, [&] { isDone = true; });
    EXPECT_TRUE(pupil.test.PlayUntil([&] { return isDone; }, seconds)) << guide;
    pupil.test.Play(1);
  };
  complete(GuideTypeForHarvest, 0);
  // GetSoilList(true) lists the plots to be reaped and GetSoilList(false) those to be sown.
  // Reaping comes first, since it makes the empty plots that sowing needs.
  EXPECT_TRUE(Guide().GetSoilList(true).empty());
  complete(GuideTypeForSeed, 0);
  EXPECT_TRUE(Guide().GetSoilList(false).empty());
  const auto Finished = [](int unit) {
    return GameManager::UserResourceManager().GetBuildCompleteBuildNum(unit, BuildState::BuildComplete);
  };
  // Counted beforehand, as some may stand already; exactly one more must be finished afterwards.
  const int houses = Finished(kFarmhouse);
  complete(GuideTypeForResidence, 25);
  EXPECT_EQ(Finished(kFarmhouse), houses + 1);
  complete(GuideTypeForBuild, 1);  // the bakery stands already
  complete(GuideTypeForHarbor, 0);
  EXPECT_EQ(pupil.Differences(), "");
}

TEST(PlotArrowTest, ItWalksAlongTheFirstRowAndBackAlongTheNext) {
  Pupil pupil(4);
  const std::vector<Soil*> way = Guide().GetSoilAll();
  ASSERT_EQ(way.size(), 6u);
  std::vector<int> z;
  for (const Soil* soil : way) z.push_back(soil->GetGridPos().z);
  // The first three rise and, read from the end, so do the last three: z runs like 1, 2, 3 and
  // then 3, 2, 1, with no jump back between the rows.
  EXPECT_TRUE(std::is_sorted(z.begin(), z.begin() + 3));
  EXPECT_TRUE(std::is_sorted(z.rbegin(), z.rbegin() + 3));
  Guide().UpdateArrow(true, way[3], false);
  // The walk starts from the plot that the arrow was last sent to.
  EXPECT_EQ(Guide().GetSoilAll().front(), way[3]);
  // Given the wrong way round and with gaps, so that sorting has something to do and cannot count
  // on neighbours.
  std::vector<Soil*> few{way[4], way[0]};
  PlotArrow::SortAsWalked(few);
  EXPECT_EQ(few, (std::vector{way[0], way[4]}));
}

TEST(PlotArrowTest, ItIsSeenOverTheNextPlotOnceTheFingerIsUp) {
  Pupil pupil(4);
  pupil.test.Play(1);
  // With no empty plot there is something to reap, otherwise something to sow. The test follows
  // whichever the farm offers.
  const bool isCollect = Guide().GetSoilList(false).empty();
  const auto touch = [](InputEvent::Kind kind) {
    // Holds or lifts one finger at the middle of the window.
    Run::Get<Input>().Push(InputEvent::Finger(kind, 0, Run::Get<Canvases>().Window() / 2.f));
  };
  const auto isSeenOver = [](const Soil& plot) {
    // The arrow hangs below the plot that it marks, and its moving part is switched off while it
    // is hidden.
    const Object* arrow = plot.object->Find("3DArrow(Clone)");
    return arrow && arrow->Find("anim")->ActiveSelf();
  };
  Guide().UpdateArrow(isCollect, nullptr, false);
  const std::vector<Soil*> plots = Guide().GetSoilList(isCollect);
  ASSERT_GE(plots.size(), 3u);
  EXPECT_TRUE(pupil.test.PlayUntil([&] { return isSeenOver(*plots[0]); }, 5));
  touch(InputEvent::Kind::FingerDown);
  // As if the finger passed over two more plots: each is named and then let go, and the arrow must
  // show over none of them.
  for (const size_t next : {1, 2}) {
    Guide().UpdateArrow(isCollect, plots[next], false);
    Guide().UpdateArrow(isCollect, nullptr, false);
    pupil.test.Play(0.2);
    for (const Soil* plot : plots) EXPECT_FALSE(isSeenOver(*plot)) << "it would jump along with the finger";
  }
  touch(InputEvent::Kind::FingerUp);
  // It returns over the last plot that was named, not over the first one where it began.
  EXPECT_TRUE(pupil.test.PlayUntil([&] { return isSeenOver(*plots[2]); }, 5));
}

}  // namespace
}  // namespace game
