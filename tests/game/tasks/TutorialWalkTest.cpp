// A stranger's first ten minutes: somebody who does nothing but what the game points at.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/EnumNames.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Toggle.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/net/Underway.h"
#include "game/orders/HomeOrderPanel.h"
#include "game/orders/OrderManager.h"
#include "game/orders/Orders.h"
#include "game/player/NewPlayerData.h"
#include "game/player/Prices.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/scene/Attention.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Soil.h"
#include "game/shell/Reconnection.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskTargets.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideStepPlayer.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/UIUtil.h"
#include "game/ui/WindowMotion.h"
#include "server/features/Guides.h"
#include "server/features/Items.h"
#include "tests/game/events/BeginnersBoost.h"
#include "tests/game/scene/hud/ScreenPieces.h"
#include "tests/game/tasks/Newcomer.h"

namespace game {
namespace {

// What the walk has to teach.
constexpr GuideType kLessons[] = {
    GuideTypeForDialogNew, GuideTypeForTaskNew,      GuideTypeForHarvestNew,   GuideTypeForSeedNew,
    GuideTypeForBuffNew,   GuideTypeForCowNew,       GuideTypeAreaUnlockBread, GuideTypeAreaUnlockComBread,
    GuideTypeForBreadNew,  GuideTypeForTradingNew,   GuideTypeGetTrading,      GuideTypeForUpdateNameNew,
    GuideTypeAreaTenement, GuideTypeAreaComTenement, GuideTypeForBuildLandNew};

// The walks that the tests share. Learn() goes on to the end, LearnUpTo() stops at a sign and
// LearnUntilTheCows() at the start of a lesson. Each of the three begins with Arrive(), so a test
// uses one of them once; to go further from there it calls GoOnTo(), which doesn't arrive again.
class TutorialWalkTest : public testing::Test, protected Newcomer {
 protected:
  TutorialWalkTest() : Newcomer(NewDevice{}) {}

  // Whether the newcomer would press the button: they send the order that they were shown, and buy nothing
  // for the next one.
  bool IsTempting(const Button& button) const override { return button.object->name != "sendSelfOrderBtn"; }

  // From the terms on until the game has shown everything. `meanwhile` comes after each thing that was done,
  // and `pause` is between two of them, in seconds.
  void Learn(const std::function<void()>& meanwhile, double pause = 2.5) {
    ASSERT_NO_FATAL_FAILURE(Arrive());
    // `idle` counts the rounds in a row in which Follow() found nothing to do. Both limits are in
    // seconds of pause, so they hold for any pace: with a pause of 2.5 the walk ends after 12 idle
    // rounds or 150 in all, with 0.5 after 60 or 750.
    for (int idle = 0, steps = 0; idle * pause < 30 && steps * pause < 375; ++steps) {
      test.Play(pause);
      // While the camera moves, places on the screen are still changing, so her words are judged
      // only when it rests.
      if (!Run::Get<CameraPerspective>().GetCameraMove()) LooksAtHer();
      HearsOfOneThing();
      // What has come in this very frame moves others aside in the next.
      for (int frame = 0; frame < 3 && !InTheWay().empty(); ++frame) test.Frame();
      EXPECT_THAT(InTheWay(), testing::IsEmpty()) << Diary();
      // A single thing done sets the count back to 0, so only an unbroken spell of idleness ends
      // the walk.
      idle = Follow() ? 0 : idle + 1;
      if (idle == 0) meanwhile();
    }
    Note("has learned it all");
    for (const GuideType lesson : kLessons)
      EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(lesson)) << EnumName(lesson) << " after\n"
                                                                   << Diary();
  }

  // Follows the game until this object is on the screen.
  void LearnUpTo(std::string_view sign) {
    // A fatal failure in a helper leaves just that helper. The macro round the call makes it end
    // this method too, and the tests wrap their calls for the same reason.
    ASSERT_NO_FATAL_FAILURE(Arrive());
    GoOnTo(sign);
  }
  void GoOnTo(std::string_view sign) {
    // The sign is looked for before each step, so nothing more is pressed once it is there. After
    // 80 rounds, which is 200 seconds of play, the walk gives up.
    for (int steps = 0; steps < 80 && !person.Sees(sign); ++steps) {
      Follow();
      test.Play(2.5);
    }
    ASSERT_TRUE(person.Sees(sign)) << Diary();
  }

  // Until the lesson on feeding cows has just begun.
  void LearnUntilTheCows() {
    ASSERT_NO_FATAL_FAILURE(Arrive());
    const auto begins = [] { return GameManager::NewGuideModule().IsinNewGuide(GuideTypeForCowNew); };
    for (int steps = 0; steps < 40 && !begins(); ++steps) {
      Follow();
      // Stops in the moment the lesson begins instead of playing the full 2.5 seconds, so that the
      // tests get the lesson at its very start.
      test.PlayUntil(begins, 2.5);
    }
    ASSERT_TRUE(begins()) << Diary();
  }

  // Checks that what the fairy says never lies over her face, a field or the place of gains, and that the
  // hand hides no words.
  void LooksAtHer() const {
    constexpr float kAir = 18;  // round what is counted
    EXPECT_THAT(HandsInTheWay(), testing::IsEmpty()) << Diary();
    for (const BubbleGuideTip* tip : AllOnScreen<BubbleGuideTip>()) {
      const bool isSilent = tip->object->Get<Group>()->alpha == 0;  // while gains fly
      // A target outside the screen has no face that could be covered.
      if (isSilent || !IsOnScreen(*tip->Target())) continue;
      // The fairy's words are either open or folded into a cloud; what counts is the shape that is
      // shown now.
      const Box& words = *Box::Of(tip->cloudsObj->ActiveSelf() ? tip->cloudsObj : tip->textBubbleObj);
      const Bounds body = tip->Target()->Get<Collider>()->GetBounds();
      // Shares of the body's height: for a body from 0 to 2 the points lie at 1, 1.6 and 2.2. The
      // last is a little above its top, since mix() goes on past 1.
      for (const float height : {0.5f, 0.8f, 1.1f}) {
        const Vec3 part(body.Center().x, glm::mix(body.min.y, body.max.y, height), body.Center().z);
        EXPECT_FALSE(words.Contains(OnScreen(part))) << height << " after\n" << Diary();
      }
      for (const Soil* plot : Soil::GetSoils())
        EXPECT_FALSE(words.Contains(OnScreen(plot->object->Position()))) << Diary();
      if (GameManager::NewGuideModule().IsinNewGuide(GuideTypeForHarvestNew))
        EXPECT_FALSE(WithAir(words.OnScreen(), -kAir).Overlaps(BubbleRoom::PlaceOfGains()))
            << "they would jump aside as the first wheat is counted";
    }
  }
  // Expects at most one lesson at a time: a fairy's text, or an arrow at an order.
  void HearsOfOneThing() const {
    size_t lessons = AllOnScreen<BubbleGuideTip>().size();
    // The comparison counts as 1 or 0, so each order with an arrow adds one lesson to the fairy's
    // texts.
    for (const HomeOrderItem* order : AllOnScreen<HomeOrderItem>())
      lessons += order->button->object->Find("orderArrow") != nullptr;
    EXPECT_LE(lessons, 1u) << Diary();
  }
};

TEST_F(TutorialWalkTest, TheFairyDoesntSayTheSameAnew) {
  ASSERT_NO_FATAL_FAILURE(LearnUntilTheCows());
  test.Play(1);
  const auto tips = AllOnScreen<BubbleGuideTip>();
  ASSERT_EQ(tips.size(), 1u);
  // Held so that the same bubble can be recognised later. A count of one alone would also be met
  // by a bubble that was taken away and made anew.
  const Ref<Object> words = tips.front()->object;
  GameManager::NewGuideModule().AutoPlayGuide();
  test.Play(0.3);
  EXPECT_TRUE(words && words->Active());
  EXPECT_EQ(AllOnScreen<BubbleGuideTip>().size(), 1u);
}

TEST_F(TutorialWalkTest, TenMinutesTeachAStrangerTheFarm) {
  // The goals are ahead of no lesson.
  Learn([this] {
    // Checked after each thing the newcomer does, not just at the end: a goal that runs ahead of
    // its lesson could be gone again by then.
    for (const TaskCondition& goal : GameManager::TaskModule().TaskConditionInfos) {
      EXPECT_NE(TypeOf(goal), TaskType::MapExpandTip) << Diary();
      if (TypeOf(goal) == TaskType::NewBuild && goal.condneedid() == kPlowland)
        EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(GuideTypeForBuildLandNew)) << Diary();
    }
  });
  EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(GuideTypeForHarvestCowNew)) << Diary();
  // The ten minutes of the test's name, on the test's clock.
  EXPECT_LT(test.clock.RealTime(), 600);
  EXPECT_EQ(OfClient(), OfServer());
  test.game.ReShowSplash();
  test.Play(5);
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(TutorialWalkTest, TheFairyIsCalledOnceTheIslandIsSeen) {
  ASSERT_TRUE(person.WaitFor("AgreeDialog/confirmButton"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("AgreeDialog/confirmButton"));
  ASSERT_TRUE(test.PlayToHome());
  // Checked in the moment home is reached. The request has to come after that, within two seconds,
  // and not while the game is still loading.
  EXPECT_EQ(test.server.game.answered["npc.trigger.dialog"], 0);
  EXPECT_TRUE(test.PlayUntil([this] { return test.server.game.answered["npc.trigger.dialog"] > 0; }, 2));
}

TEST_F(TutorialWalkTest, TheFairyGreetsAlsoWhoIsAtWorkAlready) {
  ASSERT_NO_FATAL_FAILURE(Arrive());
  // The delay keeps the request on its way long enough to be caught there. The end of another
  // guide is then sent into that gap, and the greeting has to come all the same.
  test.web.faults.delay = 0.4;
  ASSERT_TRUE(test.PlayUntil([] { return Underway::Has("npc.trigger.dialog"); }, 5));
  GameManager::GuideModule().SendEndMessageToSever(GuideTypeGlobalTrade);
  EXPECT_TRUE(person.WaitFor("NpcInteractChatDialog", 4));
}

TEST_F(TutorialWalkTest, TheFairyGreetsOnceThoughHerGreetingsEndWasRefused) {
  test.critic.Expect("refused for a test");
  // Set before the walk, so that the end of the greeting meets the refusal too. The single answer
  // counted at the end shows that no second greeting was asked for.
  test.server.game.refused["user.guide.finish"] = NetWorkErrorCode::StateError;
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("Tasks_1"));
  test.Play(8);
  EXPECT_EQ(test.server.game.answered["npc.trigger.dialog"], 1);
}

TEST_F(TutorialWalkTest, TheFairyExplainsOnceHerGreetingHasGoneAndTheButtonsAreBack) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("NpcInteractChatDialog/endHint"));
  // Being there is not enough: the words may exist and be active while their group is still fully
  // transparent.
  const auto speaks = [this] {
    const Object* words = person.Find("Tasks_1");
    return words && words->Active() && words->Get<Group>()->alpha > 0;
  };
  // Looks at each of 90 frames, because words that flash up for a single one would be missed by a
  // check at the end.
  for (int frame = 0; frame < 90; ++frame, test.Frame()) ASSERT_FALSE(speaks()) << "over the greeting";
  ASSERT_TRUE(person.Tap("NpcInteractChatDialog/background"));
  // Stops in the first frame in which she speaks. The two checks below therefore tell how the
  // window and the buttons stood at that moment, not some time later.
  ASSERT_TRUE(test.PlayUntil(speaks, 5));
  EXPECT_FALSE(WindowMotion::IsAnyLeaving());
  EXPECT_EQ(person.Find("PlayerUI")->Get<Group>()->alpha, 1);
}

TEST_F(TutorialWalkTest, WhoDoesAtOnceWhatIsShownLearnsItAll) {
  // With half a second between steps, many a tap comes soon after the last one. A tap that gets
  // lost costs further rounds, which the limit on the clock brings to light.
  Learn([] {}, 0.5);
  EXPECT_LT(test.clock.RealTime(), 200) << "a tap was lost\n" << Diary();
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(TutorialWalkTest, ASlowHandHarvestsAndLiftsNoField) {
  ASSERT_NO_FATAL_FAILURE(Arrive());
  test.Play(3);
  // Follows the game out of whatever windows are open, for ten rounds at most, because the finger
  // has to reach the field itself.
  for (int steps = 0; steps < 10 && GameManager::UIModule().HasDialogOpen(); ++steps) Follow(), test.Play(2);
  // The finger rests for 0.8 seconds, longer than a quick tap, and this still has to open the
  // harvest.
  person.HoldAt(OnScreen(*Soil::GetSoils().front()->object), 0.8);
  EXPECT_TRUE(person.WaitFor("HarvestDialog")) << Diary();
}

TEST_F(TutorialWalkTest, WhatIsShownAtTheFieldsBringsInAllOfIt) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("Harvest_1/hand"));
  Follow();
  // One Follow() has to leave this list empty, so the single movement that the hand shows must
  // take in all the plots on it.
  EXPECT_TRUE(GameManager::GuideModule().GetSoilList(true).empty()) << Diary();
}

TEST_F(TutorialWalkTest, TheHandThatTakesTheBasketLeavesItsWordsToBeRead) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("Harvest_1/hand"));
  const auto* hand = person.Find("Harvest_1/hand")->Get<GuideHand>();
  const Vec2 basket = Box::Of(person.Find("HarvestDialog/collectIcon"))->OnScreen().Center();
  // The hand need not be at the basket now, so the part of it that is seen is moved there by the
  // way from its position to the basket's middle. From (100, 200) to (160, 180) that is 60 to the
  // right and -20 in height.
  Rect there = hand->Seen();
  there.x += basket.x - hand->object->Position().x, there.y += basket.y - hand->object->Position().y;
  EXPECT_FALSE(there.Overlaps(UIUtil::WrittenPart(*person.Find("HarvestDialog")->GetInChildren<Text>())));
  Album::Add("harvest-hand");
}

TEST_F(TutorialWalkTest, TheHandThatPointsAtBuildLeavesTheButtonBesideInSight) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("AddField_1/pointer"));
  test.Play(1);
  Album::Add("hand-build");
  const Rect seen = person.Find("AddField_1/pointer")->Get<GuideHand>()->Seen();
  const Rect beside = Box::Of(person.Find("PlayerUI/editBtn"))->OnScreen();
  const Vec2 hidden = beside.Intersect(seen).Size();
  // The limit is a tenth of the button's area: of a button of 100 by 100, less than 1000 may be
  // hidden.
  EXPECT_LT(hidden.x * hidden.y, 0.1f * beside.width * beside.height) << "more than a corner, which is empty";
}

TEST_F(TutorialWalkTest, TheHandThatPointsAtTheFieldInTheStoreLiesOnNoTab) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("AddField_2/pointer"));
  test.Play(1);
  Album::Add("hand-field");
  const Rect seen = person.Find("AddField_2/pointer")->Get<GuideHand>()->Seen();
  // Each tab is measured by itself, so a hand that covers a good part of one small tab fails even
  // if the others are free.
  for (const Toggle* tab : person.Find("BuildStoreDialog")->GetAllInChildren<Toggle>()) {
    const Rect place = Box::Of(tab->object)->OnScreen();
    const Vec2 hidden = place.Intersect(seen).Size();
    EXPECT_LT(hidden.x * hidden.y, 0.1f * place.width * place.height) << tab->object->name;
  }
}

TEST_F(TutorialWalkTest, TheButtonThatSendsAnOrderStaysBesideTheBin) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("SendOrder_1/pointer"));
  // The button pulses, so one look could catch it at its smallest. Fifteen looks a tenth of a
  // second apart follow it for a second and a half.
  for (int part = 0; part < 15; ++part) {
    test.Play(0.1);
    EXPECT_THAT(PulsesInTheWay(), testing::IsEmpty());
  }
}

TEST_F(TutorialWalkTest, WhoPlacesAFieldIsShownNothingElse) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("PlaceField_1/pointer"));
  Follow();
  test.Play(2);
  ASSERT_TRUE(person.Sees("BuildEdit")) << "the next field can be placed at once";
  Album::Add("second-field");
  EXPECT_FALSE(person.Sees("NewGuideBubbleArrow"));
  // Amounts are added up by item, since several orders may ask for the same one: 2 and 3 of it
  // make a gift of 5.
  server::ItemCounts goods;  // for the next lesson, which is on orders
  for (const ItemConf& one : AskedBy(GameManager::OrderManager().GetOrderList(OrderType::Plane)))
    goods[one.id] += one.num;
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), goods); });
  // Giving up the second field ends the editing. Only after that, and after a tap on the fairy's
  // words, is the arrow expected.
  ASSERT_TRUE(person.Tap("BuildEdit/cancelButton"));
  test.Play(2);
  ASSERT_TRUE(person.Tap("BubbleGuideTip/textBubbleObj"));
  test.Play(2);
  EXPECT_TRUE(person.Sees("NewGuideBubbleArrow"));
}

TEST_F(TutorialWalkTest, TheHandThatShowsHowToSowMakesRoomForTheFingerThatDoes) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("Sow_1/hand"));
  // The drag is left unfinished while the check is made, because the hand has to go during it and
  // not just after it. EndDrag() lets go afterwards.
  ASSERT_NO_FATAL_FAILURE(BeginDrag("PlantPanel/seeds/0"));
  DragTo(*Soil::GetSoils().front());
  EXPECT_FALSE(person.Sees("Sow_1/hand"));
  EndDrag();
}

TEST_F(TutorialWalkTest, WhoGivesUpANewFieldIsLedToItAgain) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("AddField_1/pointer"));
  const auto goOn = [&] {
    Follow();
    test.Play(2.5);
  };
  // The lesson is broken off at two depths: here after one step, when the store is open, and below
  // after two more, when the field is about to be placed. Both times it has to start again from
  // its first pointer.
  goOn();
  ASSERT_TRUE(person.Tap("BuildStoreDialog/CloseButton"));
  test.Play(1.5);
  EXPECT_TRUE(person.Sees("AddField_1/pointer"));
  goOn();
  goOn();
  ASSERT_TRUE(person.Sees("PlaceField_1/pointer")) << Diary();
  ASSERT_TRUE(person.Tap("BuildEdit/cancelButton"));
  test.Play(1.5);
  EXPECT_TRUE(person.Sees("AddField_1/pointer"));
}

TEST_F(TutorialWalkTest, WhoFollowsALineIsLedToWhatItNames) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("AddField_1/pointer"));
  // The goal is made by hand, so the test doesn't depend on a feed mill being among the hints at
  // this point of the walk.
  TaskCondition mill;
  mill.set_condtype(int(TaskType::NewBuild));
  mill.set_condneedid(kFeedMill);
  GameManager::TaskModule().PerformTask(mill);
  test.Play(2);
  Album::Add("led-to-feed-mill");
  EXPECT_TRUE(person.Sees("BuildStoreDialog/rows/feed_mill")) << Diary();
  EXPECT_TRUE(person.Sees("TaskArrow"));
  EXPECT_FALSE(person.Sees("AddField_2/pointer"));
  ASSERT_TRUE(person.Tap("BuildStoreDialog/CloseButton"));
  // Following a hint puts the lesson off for a while: it has to be still away after this minute
  // and back after five more. AutoPlayGuide() is called before both checks, so that the lesson has
  // its chance to begin and its absence means something.
  test.Play(60);
  GameManager::NewGuideModule().AutoPlayGuide();
  test.Play(2);
  EXPECT_FALSE(person.Sees("AddField_1/pointer")) << "the player has something else in mind";
  test.Play(300);
  GameManager::NewGuideModule().AutoPlayGuide();
  test.Play(2);
  EXPECT_TRUE(person.Sees("AddField_1/pointer"));
}

TEST_F(TutorialWalkTest, ALessonThatIsPassedOverGivesWay) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("AddField_1/pointer"));
  const auto isSeenAfter = [&](double seconds) {
    test.Play(seconds);
    GameManager::NewGuideModule().AutoPlayGuide();  // as after most of what a player does
    test.Play(2);
    return person.Sees("AddField_1/pointer");
  };
  // The two calls add up. The first looks after about 102 seconds and the second after about 204,
  // so the lesson has to last through the first spell and give way during the second.
  EXPECT_TRUE(isSeenAfter(100));
  EXPECT_FALSE(isSeenAfter(100));
}

TEST_F(TutorialWalkTest, TheFirstTapOnAReadyCardSendsTheOrder) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("FillHomeOrder_1/dialogRect"));
  const HomeOrderItem* card = AllOnScreen<HomeOrderItem>().front();
  server::ItemCounts goods;
  // Enough for all the active orders together, so that the tapped card is ready whichever of them
  // it shows.
  for (const ws::UserOrderInfo* order : HomeOrderPanel::ActiveOrders())
    for (const ItemConf& one : ToItemConfs(order->slots())) goods[one.id] += one.num;
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), goods); });
  const size_t before = HomeOrderPanel::ActiveOrders().size();
  test.Play(2);
  // Tapped just once, in the middle of the card and not on its button. The number of active orders
  // has to fall from this alone.
  person.TapAt(Box::Of(card->object)->OnScreen().Center());
  test.Play(2);
  EXPECT_LT(HomeOrderPanel::ActiveOrders().size(), before);
}

TEST_F(TutorialWalkTest, WhoTapsWhatTheHandDragsHasLearnedIt) {
  ASSERT_NO_FATAL_FAILURE(Arrive());
  struct Lesson {
    const char *hand, *dragged;
    GuideType type;
  };
  for (const Lesson& lesson : {Lesson{"FeedCows_1/hand", "AnimalDialog/products/0", GuideTypeForCowNew},
                               Lesson{"Bake_1/hand", "ProductDialog/products/0", GuideTypeForBreadNew}}) {
    SCOPED_TRACE(lesson.hand);
    ASSERT_NO_FATAL_FAILURE(GoOnTo(lesson.hand));
    // Checked before the tap, so that it is the tap, and not something earlier in the walk, that
    // ends the lesson.
    EXPECT_TRUE(GameManager::GuideModule().IsGuideUnDo(lesson.type));
    ASSERT_TRUE(person.Tap(lesson.dragged));
    test.Play(1);
    EXPECT_FALSE(person.Sees(lesson.hand));
    EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(lesson.type));
    EXPECT_EQ(OfClient(), OfServer());
  }
}

TEST_F(TutorialWalkTest, TheWordsInAWorkshopHideNoneOfItsOwn) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("BuyBreadTime_1/pointer"));
  test.Play(1.5);
  Album::Add("lesson-bread");
  const Rect words = Box::Of(person.Find("BuyBreadTime_1/dialogRect"))->OnScreen();
  // The part with writing is compared and not the whole box, so the fairy's words may lie on the
  // empty rest of a text's box. Texts that are not active are left out.
  for (const Text* text : person.Find("ProductDialog")->GetAllInChildren<Text>())
    if (text->object->Active()) EXPECT_FALSE(words.Overlaps(UIUtil::WrittenPart(*text))) << text->text.Str();
}

TEST_F(TutorialWalkTest, ImpatientTapsThroughTheGreetingMeetNoButtonBehindIt) {
  ASSERT_NO_FATAL_FAILURE(Arrive());
  ASSERT_TRUE(person.WaitFor("NpcInteractChatDialog/background", 10));
  const Vec2 pencil = Box::Of(person.Find("editBtn"))->OnScreen().Center();
  int tapsOnPencil = 0;
  // Goes on until two taps have met the pencil itself and not something in front of it, with 200
  // taps as the limit.
  for (int taps = 0; taps < 200 && tapsOnPencil < 2; ++taps) {
    // Asked before the tap, because the tap may change what lies at this point.
    const Object* there = Run::Get<Canvases>().Touched(pencil);
    tapsOnPencil += there && there->name == "editBtn";
    person.TapAt(pencil);
    test.Play(0.2);
    // Holds for the taps that do meet the pencil as well: whoever is still tapping the greeting
    // away must not find themselves editing the farm.
    ASSERT_FALSE(person.Sees("BuildEdit"));
  }
  EXPECT_EQ(tapsOnPencil, 2);
}

TEST_F(TutorialWalkTest, WhoFollowsAHintIsNotCalledAwayByALesson) {
  auto& camera = Run::Get<CameraPerspective>();
  ASSERT_NO_FATAL_FAILURE(LearnUntilTheCows());
  TaskCondition repair;
  repair.set_condtype(int(TaskType::AreaUnlock));
  // The goal names the region, not the building, so the id is taken from the area that belongs to
  // the bakery.
  repair.set_condneedid(GameManager::AreaModule().GetAreaBuVantorId(kBakery)->mapArea.regionId);
  GameManager::TaskModule().PerformTask(repair);
  test.Play(1.5);
  EXPECT_TRUE(person.Sees("BubbleArrow")) << "the lesson's own hand is elsewhere";
  // Noted when the hint has had 1.5 seconds to send the view to the bakery. The lesson on cows
  // then has eight more seconds in which it could draw the view back, and must not.
  const Vec3 bakery = camera.FinalOffset();
  test.Play(8);
  EXPECT_EQ(camera.FinalOffset(), bakery);
}

TEST_F(TutorialWalkTest, ALessonsWordsFoldOnlyOnceTheyHaveBeenInSight) {
  constexpr float kCelebrated = 12;  // longer than it takes to read them
  ASSERT_NO_FATAL_FAILURE(LearnUntilTheCows());
  const Object& pasture = *GameManager::UserResourceManager().GetConstructionAssets(kCowPasture).front();
  test.Play(2);
  LookAt(pasture.Position() + Vec3(-40, 0, 0));
  // The hush starts when the pasture is already out of view, and the check comes a second after it
  // has ended. Time that passes meanwhile must not count as time in which the words were read.
  Run::Get<Attention>().Hush(kCelebrated);
  test.Play(kCelebrated + 1);
  EXPECT_TRUE(person.Sees("BubbleGuideTip/textBubbleObj")) << "nobody has read them yet";
}

// The fairy's words, the hand and what they are about.
TEST_F(TutorialWalkTest, ALessonOutOfSightCallsAndLeavesTheViewWhereItIs) {
  auto& camera = Run::Get<CameraPerspective>();
  ASSERT_NO_FATAL_FAILURE(LearnUntilTheCows());
  const Object& pasture = *GameManager::UserResourceManager().GetConstructionAssets(kCowPasture).front();
  test.Play(2);
  LookAt(pasture.Position() + Vec3(-40, 0, 0));
  // Noted after the view was moved away by hand. The same offset has to be found some 20 seconds
  // later, so the lesson may call but not fetch the player.
  const Vec3 before = camera.FinalOffset();
  test.Play(1);
  Album::Add("lesson-calls");
  EXPECT_TRUE(person.Sees("BubbleGuideTip/textBubbleObj")) << "her words are at the screen's edge";
  test.Play(20);
  Album::Add("lesson-cloud");
  EXPECT_TRUE(person.Sees("BubbleGuideTip/cloudsObj")) << "they have been read";
  EXPECT_FALSE(person.Sees("NewGuideBubbleArrow"));
  EXPECT_EQ(camera.FinalOffset(), before);
  // While the words are folded into the cloud, the hints have to offer a way to the cows too.
  const auto leadsThere = [](const TaskCondition& hint) { return TypeOf(hint) == TaskType::FeedCount; };
  EXPECT_TRUE(std::ranges::any_of(GameManager::TaskModule().TaskConditionInfos, leadsThere));

  // A tap on the cloud is the player's own wish to go there, so now the view does move, and the
  // words and the hand come back.
  EXPECT_TRUE(person.Tap("BubbleGuideTip/cloudsObj"));
  test.Play(2);
  EXPECT_TRUE(Run::Get<BubbleRoom>().Shows(pasture.Position()));
  EXPECT_TRUE(person.Sees("BubbleGuideTip/textBubbleObj"));
  EXPECT_TRUE(person.Sees("NewGuideBubbleArrow"));
  EXPECT_FALSE(person.Sees("BubbleGuideTip/goArrow")) << "the player is there";

  const Vec3 right = Run::Get<TheCamera>().GetFacingRight(), front = Run::Get<TheCamera>().GetFacingFront();
  for (const Vec2 way : {Vec2(1, 0), {-1, 0}, {0, 1}, {0, -1}})
    for (const float distance : {45.f, 90.f}) {
      // The view is moved against `way`, which leaves the pasture lying in the direction of `way`
      // on the screen: for (1, 0) the view goes 45 or 90 to the left, and the arrow has to point
      // right.
      LookAt(pasture.Position() - (right * way.x + front * way.y) * distance);
      test.Play(0.7);
      Album::Add(fmt::format("lesson-beyond-{}-{}-{}", way.x, way.y, distance));
      ASSERT_TRUE(person.Sees("BubbleGuideTip/goArrow")) << way.x << ", " << way.y << " from " << distance;
      // The arrow's own x axis, turned as the arrow is, gives the direction it shows. A product
      // above 0.3 lets it stray by up to about 72 degrees, as it points at the pasture from
      // wherever it sits.
      const Vec2 shown(person.Find("BubbleGuideTip/goArrow")->LocalRotation() * Vec3(1, 0, 0));
      EXPECT_GT(glm::dot(shown, way), 0.3f) << way.x << ", " << way.y << " from " << distance;
    }

  LookAt(pasture.Position());
  test.Play(0.7);
  EXPECT_TRUE(person.Sees("NewGuideBubbleArrow"));
  // The bars are measured on a screen 1080 high, so their share is carried over to this window:
  // were they 108, a window 720 high would give 648.
  const float counters = Run::Get<Canvases>().Window().y * (1 - BubbleRoom::kBars / 1080);
  // Draws the view back in half steps and stops as soon as the pasture has risen to that line. It
  // is then behind the counters but not far out of the screen, which is the case to be tested.
  for (float way = 0; way < 60 && OnScreen(pasture.Position()).y < counters; way += 0.5f)
    LookAt(pasture.Position() - front * way);
  test.Play(0.7);
  Album::Add("lesson-behind-counters");
  EXPECT_FALSE(person.Sees("NewGuideBubbleArrow")) << "the counters would hide half of the hand";
  EXPECT_TRUE(person.Sees("BubbleGuideTip/goArrow"));
}

TEST_F(TutorialWalkTest, ATapThatMeetsALessonsFlightDoesNothing) {
  const auto& camera = Run::Get<CameraPerspective>();
  ASSERT_NO_FATAL_FAILURE(Arrive());
  // Offered before the walk goes on, because the sign that GoOnTo() waits for belongs to this
  // offer.
  OfferBeginnersBoost();
  ASSERT_NO_FATAL_FAILURE(GoOnTo("NewUserBuffBubble"));
  const Object& pasture = *GameManager::UserResourceManager().GetConstructionAssets(kCowPasture).front();
  // With the pasture out of the middle, the lesson has a way to fly once the window is closed.
  LookAt(pasture.Position() + Vec3(-40, 0, 0));
  test.Play(1);
  person.PressBack();
  ASSERT_TRUE(test.PlayUntil([&] { return camera.GetCameraMove(); }, 0.8)) << "it follows the window's end";
  const auto tapPasture = [&] {
    // The place is worked out anew for each tap, since the flight has changed where the pasture is
    // on the screen.
    person.TapAt(OnScreen(pasture.Position()));
    test.Play(0.1);
  };
  // The first tap comes right as the flight ends and must be ignored. The second, a little over a
  // second later, must work, which shows that taps are held back for a moment and not for good.
  ASSERT_TRUE(test.PlayUntil([&] { return !camera.GetCameraMove(); }, 3));
  tapPasture();
  test.Play(1);
  EXPECT_FALSE(person.Sees("AnimalDialog")) << "the finger was on its way to what was there before";
  tapPasture();
  EXPECT_TRUE(person.WaitFor("AnimalDialog", 2));
}

TEST_F(TutorialWalkTest, WhoHasPaidForTheBakerySeesWhatBecomesOfIt) {
  const auto& camera = Run::Get<CameraPerspective>();
  const auto& room = Run::Get<BubbleRoom>();
  ASSERT_NO_FATAL_FAILURE(LearnUntilTheCows());
  const AreaSelectable& area = *GameManager::AreaModule().GetAreaBuVantorId(kBakery);
  const Vec3 bakery = area.object->Position();
  const Vec3 cows = GameManager::UserResourceManager().GetConstructionAssets(kCowPasture).front()->Position();
  test.Play(2);
  // Moves the view from the bakery straight away from the cows, one unit further each time, and
  // stops as soon as they are out of sight. Stopping early keeps the bakery in view, and the two
  // checks below make sure of both.
  for (int way = 0; way < 20 && room.Shows(cows); ++way)
    LookAt(bakery + glm::normalize(bakery - cows) * float(way));
  ASSERT_FALSE(room.Shows(cows));
  ASSERT_TRUE(room.Shows(bakery));
  const Vec3 before = camera.FinalOffset();
  GameManager::AreaModule().UnLockArea(area.mapArea.regionId);
  ASSERT_TRUE(person.WaitFor("MaterialDialog/confirm"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("MaterialDialog/confirm"));
  // `area` is a reference, so the state is read afresh each time and the wait ends when the
  // building itself is finished.
  ASSERT_TRUE(test.PlayUntil([&] { return area.mapArea.state == BuildState::BuildFinish; }, 20));
  EXPECT_EQ(camera.FinalOffset(), before) << "the cows can wait";
}

TEST_F(TutorialWalkTest, ALessonThatAGameInterruptsIsShownAgainWhole) {
  ASSERT_NO_FATAL_FAILURE(LearnUntilTheCows());
  const std::vector<std::string> signs{"BubbleGuideTip/textBubbleObj", "NewGuideBubbleArrow"};
  const auto areSeen = [&] {
    return std::ranges::all_of(signs, [&](auto& sign) { return person.Sees(sign); });
  };
  ASSERT_TRUE(test.PlayUntil(areSeen));
  // One object makes scene enough, as the test is just about leaving the island and coming back.
  Run::Get<World>().DefineScene("Yard", [] { Object::Create("Yard"); });
  // The second round loads the data anew while the player is away, and the lesson has to survive
  // that as well.
  for (const bool hasNews : {false, true}) {
    SCOPED_TRACE(hasNews);
    Run::Get<GamePlayScenes>().EnterGamePlayScene({.moduleType = ModuleType::Match, .scenePath = "Yard"});
    // On the island two spells of 100 seconds make a lesson give way, as
    // ALessonThatIsPassedOverGivesWay shows. Time spent in a game must not count towards that.
    test.Play(200);  // nobody passes it over meanwhile
    if (hasNews) Run::Get<Reconnection>().ReloadData();
    test.Play(1);
    EXPECT_FALSE(person.Sees(signs[0]));
    Run::Get<GamePlayScenes>().BackMainScene(true);
    test.Play(2);
    Run::Get<GamePlayScenes>().LiftClouds();  // as each game does once the island is ready
    EXPECT_TRUE(test.PlayUntil(areSeen, 5));
  }
}

TEST_F(TutorialWalkTest, WhatIsOfferedFreeStaysFreeUntilItIsTaken) {
  ASSERT_NO_FATAL_FAILURE(Arrive());
  struct Offer {
    const char *sign, *price, *button;
    int building;
    GuideType advice;
  };
  for (const Offer& offer : {Offer{"BuyCowTime_1/pointer", "AnimalDialog/slots/0/finishCost/costText",
                                   "AnimalDialog/slots/0/finishButton", kCowPasture, GuideTypeForAcCowNew},
                             Offer{"BuyBreadTime_1/pointer", "ProductDialog/finishCost/costText",
                                   "ProductDialog/finishButton", kBakery, GuideTypeForAcBreadNew}}) {
    ASSERT_NO_FATAL_FAILURE(GoOnTo(offer.sign));
    // The offer has been seen but not taken, which is the state that the rest of the round depends
    // on.
    GameManager::UIModule().CloseAllDialogs();
    test.Play(2);
    EXPECT_GT(Prices::GetTimeDiamondCost(600), 0) << "all else keeps its price";
    // The newcomer waits instead, takes what is ready, and begins anew.
    const Uid uid = Run::Get<BuildDataManager>().GetUnits(offer.building).front()->uid;
    ASSERT_TRUE(test.PlayUntil(
        [uid] { return GameManager::BuildTimeManager().GetProduct(uid)->Has(SlotStatus::Complete); }, 200));
    ProductModule& work = GameManager::productModule();
    // Walks over a copy, so that TakeIn() may change the output without upsetting the loop.
    for (const ProductSlot& slot : std::vector(GameManager::BuildTimeManager().GetProduct(uid)->output))
      if (slot.state == SlotStatus::Complete) EXPECT_TRUE(work.TakeIn(uid, slot, nullptr));
    // New work gives the offer something to speed up again. In the pen it goes into place 0, the
    // one whose price and button are read below.
    if (offer.building == kCowPasture)
      work.MakeInPen(uid, kMilk, 0);
    else
      work.MakeInFactory(uid, BuildingInfo::GetProductIdList(kBakery).front());
    // Counted after the new work has begun, so that a difference could come only from finishing
    // it.
    const int gems = GameManager::PlayerData().GetItemNum(kDiamondKey);
    TaskTargets::FirstOf(offer.building)->Get<Selectable>()->OnShortClick();
    test.Play(3);
    EXPECT_EQ(person.Read(offer.price), "Free") << Diary();
    EXPECT_TRUE(person.Tap(offer.button));
    test.Play(2);
    EXPECT_EQ(GameManager::PlayerData().GetItemNum(kDiamondKey), gems);
    EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(offer.advice)) << Diary();
  }
}

TEST_F(TutorialWalkTest, WhoPaysForOneCowIsNotAskedToPayForTheNext) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("BuyCowTime_1/pointer"));
  test.Play(1);
  Album::Add("lesson-cow-time");
  const Rect words = Box::Of(person.Find("BuyCowTime_1/dialogRect"))->OnScreen();
  for (const char* cow : {"AnimalDialog/slots/0", "AnimalDialog/slots/2"})
    EXPECT_FALSE(words.Overlaps(Box::Of(person.Find(cow))->OnScreen())) << "she speaks of them";
  const int gems = GameManager::PlayerData().GetItemNum(kDiamondKey);
  // Another lesson is set off while the offer is open. It must not take the free price away.
  GameManager::NewGuideModule().TriggerGuide(GuideTypeAreaUnlockComBread);  // the bakery opens meanwhile
  test.Play(0.5);
  EXPECT_EQ(person.Read("AnimalDialog/slots/0/finishCost/costText"), "Free");
  EXPECT_FALSE(person.Sees("AnimalDialog/slots/1/finishButton")) << "only the first one is free";
  const auto middle = [this](const char* part) { return Box::Of(person.Find(part))->OnScreen().Center(); };
  const Vec2 offer = middle("AnimalDialog/slots/0/finishButton");
  // The step from one cow to the next carries the place of the first button over to the others:
  // with cows at 300 and 500 the taps fall at the button, 200 beyond it and 400 beyond it.
  const Vec2 next = middle("AnimalDialog/slots/1") - middle("AnimalDialog/slots/0");
  // The three taps follow each other with no Play() between them, as from an impatient finger. The
  // first takes the free offer, and the others fall where the next buttons are about to appear.
  for (const float cow : {0, 1, 2}) person.TapAt(offer + cow * next);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kDiamondKey), gems) << "nobody has seen those prices yet";
  test.Play(2);
  // Checked after two seconds, when the price of the next cow can be read: from then on it is a
  // real one.
  EXPECT_NE(person.Read("AnimalDialog/slots/1/finishCost/costText"), "Free");
  EXPECT_FALSE(person.Sees("BuyCowTime_1/pointer")) << Diary();
  EXPECT_TRUE(person.Sees("CollectMilk_1/hand")) << Diary();
  Album::Add("milk-of-one-cow");
  Follow();
  test.Play(2);
  for (const GuideType lesson : {GuideTypeForAcCowNew, GuideTypeForHarvestCowNew})
    EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(lesson)) << EnumName(lesson) << Diary();
}

TEST_F(TutorialWalkTest, WhoWaitsForTheBreadIsShownWhereItIs) {
  ASSERT_NO_FATAL_FAILURE(LearnUpTo("BuyBreadTime_1/pointer"));
  // Nobody takes the offer to hurry. The bread is expected to be ready within this time, so the
  // pointer at the button has to go and one at the bread has to take its place.
  test.Play(125);
  EXPECT_FALSE(person.Sees("BuyBreadTime_1/pointer"));
  ASSERT_TRUE(person.Sees("CollectBread_1/pointer"));
  Follow();
  test.Play(1);
  EXPECT_FALSE(GameManager::GuideModule().IsGuideUnDo(GuideTypeForHarvestBreadNew)) << Diary();
}

TEST_F(TutorialWalkTest, GoesOnWhereverItWasLeft) {
  std::set<GuideType> left;
  Learn([this, &left] {
    // insert() tells whether this lesson is new to the set, so each one is broken off once. Doing
    // it after each step would start the game over again and again and use up the rounds that
    // Learn() allows.
    if (!left.insert(GameManager::NewGuideModule().GetCurrentGuideType()).second) return;
    test.game.ReShowSplash();
    test.Play(1);
    ASSERT_TRUE(test.PlayToHome());
  });
  EXPECT_EQ(OfClient(), OfServer());
}

TEST_F(TutorialWalkTest, WhoLeavesDuringTheGreetingIsGreetedAgain) {
  ASSERT_NO_FATAL_FAILURE(Arrive());
  ASSERT_TRUE(person.WaitFor("NpcInteractChatDialog", 10));
  // The greeting is on the screen but not finished, so the server must not take it for done: the
  // new start has to bring it again.
  test.game.ReShowSplash();
  test.Play(1);
  ASSERT_TRUE(test.PlayToHome());
  EXPECT_TRUE(person.WaitFor("NpcInteractChatDialog", 10));
}

TEST_F(TutorialWalkTest, ALessonOfALevelThatWasCutShortComesAgain) {
  ASSERT_NO_FATAL_FAILURE(Arrive());
  // Guides and stars are changed in one go and the splash follows with no Play() between, so the
  // game gets no time to show the new level's lesson before it starts over.
  test.server.realm.Do([&] {
    server::FinishGuides(ServerPlayer(), 2);
    server::GiveItems(ServerPlayer(), {{kExpKey, 100}});  // level 3, which brings friends
  });
  test.game.ReShowSplash();
  test.Play(1);
  ASSERT_TRUE(test.PlayToHome());
  EXPECT_TRUE(test.PlayUntil([] {
    // The condition also acts: each time it is asked it closes the windows that are open, so that
    // none of them holds the lesson back.
    GameManager::UIModule().CloseAllDialogs();
    return GameManager::NewGuideModule().IsinNewGuide(GuideTypeFriend);
  }));
}

TEST_F(TutorialWalkTest, SeveralLevelsAtOnceBringTheLessonsOfAll) {
  ASSERT_NO_FATAL_FAILURE(Arrive());
  test.server.realm.Do([&] { server::FinishGuides(ServerPlayer(), 2); });
  test.game.ReShowSplash();
  test.Play(1);
  ASSERT_TRUE(test.PlayToHome());
  test.Play(3);
  // One gift lifts the player over several levels, so the lessons of the levels between are due
  // together with the last.
  test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kExpKey, 1100}}); });  // from 1 to 7
  test.Play(1);
  GameManager::UIModule().CloseAllDialogs();
  NewGuideModule& guide = GameManager::NewGuideModule();
  // The lessons are expected in this order, one at a time: ending one and calling AutoPlayGuide()
  // has to bring the next.
  for (const GuideType lesson : {GuideTypeFriend, GuideTypeLaborUnion, GuideTypeUserHome}) {
    EXPECT_TRUE(guide.IsinNewGuide(lesson)) << lesson;
    guide.EndGuide(lesson);
    guide.AutoPlayGuide();
  }
}

// In each tutorial the line is cut once, and then the server refuses what it teaches.
TEST_F(TutorialWalkTest, LosesNothingWithABadLine) {
  test.critic.Expect("refused for a test");
  std::map<GuideType, int> troubles;
  Learn([this, &troubles] {
    // Lifts the refusals of the last step, so that each lasts just until the newcomer has done the
    // next thing and can be tried again after it.
    test.server.game.refused.clear();
    // A tutorial that is new to the map starts at 0 and the old count decides: its first step cuts
    // the line, its second brings the refusals, and from the third on nothing is disturbed, so
    // that the lesson can be finished.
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
  // Gives the last messages time to arrive before the two sides are compared.
  test.Play(3);
  EXPECT_EQ(OfClient(), OfServer());
}

}  // namespace
}  // namespace game
