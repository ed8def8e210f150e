// Whoever talks on the island is heard, but never two at once.
#include "game/scene/bubbles/OneSpeaker.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/ui/Group.h"
#include "engine/ui/LastPicture.h"
#include "game/app/TipManager.h"
#include "game/npc/ui/NpcBubbles.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/level/UpgradeLevelDialog.h"
#include "game/production/fields/HarvestDialog.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/world/Soil.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "tests/game/scene/bubbles/BubbleFarm.h"

namespace game {
namespace {

// A test puts named objects on one meadow, gives them bubbles and compares the names that Heard()
// returns. What counts is the picture on the screen, so a bubble that is still fading in or out is
// heard as well.
class OneSpeakerTest : public BubbleFarm {
 protected:
  // `beside` moves the object along x from the cell kMeadow. It is also entered in people_, which
  // is where Heard() looks for speakers.
  Object& Somebody(std::string name, float beside) {
    Object* somebody = Object::Create(name);
    somebody->SetPosition(GridUtil::GetCellPositionFromGridCellIndex(kMeadow) + Vec3(beside, 0, 0));
    people_.emplace_back(somebody);
    return *somebody;
  }
  // Whose words are seen, also while they come and go.
  std::vector<std::string> Heard() const {
    std::vector<std::string> heard;
    const Object* canvas = nullptr;
    // An entry becomes null once its object is destroyed, as the last of the talks in
    // EverybodyHasTheirTurn does, so it must be tested before bubbles are asked for.
    for (const Object* somebody : people_) {
      for (const BubblePrefabBase* words :
           somebody ? bubbles.Over(*somebody) : std::vector<BubblePrefabBase*>()) {
        const Group* group = words->object->Get<Group>();
        // Alpha just above zero is enough. If one bubble fades out while the next fades in, both
        // names are listed.
        if (words->object->Active() && group && group->alpha > 0) heard.push_back(somebody->name);
        canvas = words->object->GetInParent<BubbleCanvas>()->object;
      }
    }
    // The canvas is known through a bubble that somebody still has, even a hidden one. Each
    // LastPicture on it adds an entry, so a picture of a bubble that is gone counts as a voice
    // too.
    if (canvas)
      canvas->ForEach<LastPicture>([&](const LastPicture*) { return heard.push_back("who left"), true; });
    const Object* message = person.Find("TipManager/tipCanvasGroup");
    if (message && message->Get<Group>()->alpha > 0) heard.push_back("message");
    return heard;
  }

  std::vector<Ref<Object>> people_;
  Hold gifts_;  // that a window is about to hand over
};

TEST_F(OneSpeakerTest, EverybodyHasTheirTurn) {
  Enter();
  GameManager::UIModule().CloseAllDialogs();
  LookAt(GridUtil::GetCellPositionFromGridCellIndex(kMeadow));
  const auto remark = [this](std::string name, float beside) {
    bubbles.Create<BubbleNpcTipCommon>(Somebody(name, beside))->SetLabel("What a day!", 0, {.seconds = 12});
  };
  const auto say = [] { EventTipMessage::ShowTipMessage("Not yet!"); };
  // The order matters: the messages break into remarks that are still going on, and the last step
  // destroys the fairy, who was created last and so is at the back of people_.
  const std::function<void()> talks[] = {
      [&] { bubbles.Create<BubbleNpcActionState>(Somebody("worker", -9))->detail->Set("Sowing..."); },
      [&] { remark("villager", 0); },
      [&] { remark("hen", 9); },
      say,
      [&] {
        BubbleGuideTip::SetBubbleInfo(Somebody("fairy", 4),
                                      {.key = "GuideTypeForHarvestNew", .confType = SoftGuideType::NewGuide},
                                      nullptr);
      },
      say,
      [&] { people_.back()->Destroy(); },
  };
  std::set<std::string> all;
  for (const auto& talk : talks) {
    talk();
    // The check is made in every frame, because an overlap of two speakers may last for just a few
    // of them.
    for (int frame = 0; frame < 130; ++frame) {
      test.Frame();
      const std::vector<std::string> heard = Heard();
      EXPECT_LE(heard.size(), 1u) << testing::PrintToString(heard);
      all.insert(heard.begin(), heard.end());
    }
    // `talk` is a reference into the array, so the difference of addresses is its index, from 0 to
    // 6.
    album.Add(fmt::format("speaker-{}", &talk - talks));
  }
  // Complete silence would pass the check for at most one speaker, so everyone must also have been
  // heard at some time.
  for (const char* who : {"worker", "villager", "hen", "message", "fairy"})
    EXPECT_TRUE(all.contains(who)) << who;
}

TEST_F(OneSpeakerTest, NobodyTalksToSomebodyWhoLooksAtAWindowOrWorks) {
  Enter();
  GameManager::UIModule().CloseAllDialogs();
  bubbles.Create<BubbleNpcTipCommon>(Somebody("villager", 0))->SetLabel("What a day!", 0, {.seconds = 60});
  // Two windows and a hold on handingOver, which gifts_ keeps until the end of the round.
  const std::function<void()> looks[] = {
      [] { UpgradeLevelDialog::ShowDialog(); },
      [] { HarvestDialog::ShowFrame(*Soil::GetSoils()[0]); },
      [this] { gifts_ = Run::Get<ResourceAnimController>().handingOver.Take(); },
  };
  for (const auto& look : looks) {
    LookAt(GridUtil::GetCellPositionFromGridCellIndex(kMeadow));  // a harvest brings the field into view
    test.Play(1);
    EXPECT_THAT(Heard(), testing::ElementsAre("villager"));
    look();
    // Half a second has to be enough for the fade as well, since Heard() counts a bubble until its
    // alpha is 0.
    test.Play(0.5);
    EXPECT_THAT(Heard(), testing::IsEmpty()) << &look - looks;
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    // This runs after the windows too, where gifts_ was not taken. Were the hold kept, the
    // villager would still be silent when the next round expects to hear him.
    gifts_.End();
  }
}

TEST_F(OneSpeakerTest, WhoIsCutShortGoesOnAfterThat) {
  Enter();
  GameManager::UIModule().CloseAllDialogs();
  // The size is read before Somebody() adds the new object, so the three stand at 0, 5 and 10.
  for (const char* name : {"villager", "hen", "worker"})
    bubbles.Create<BubbleNpcTipCommon>(Somebody(name, 5 * float(people_.size())))
        ->SetLabel("What a day!", 0, {.seconds = 60});
  // Each entry checks by itself that the speaker was really cut short. Otherwise the comparison
  // after it would hold even if nothing had been interrupted.
  const std::function<void()> interruptions[] = {
      [this] {
        UpgradeLevelDialog::ShowDialog();
        test.Play(3);
        EXPECT_THAT(Heard(), testing::IsEmpty());
        GameManager::UIModule().CloseAllUIDialogAndFrame();
      },
      [this] {
        EventTipMessage::ShowTipMessage("Not yet!");
        test.Play(0.5);
        EXPECT_THAT(Heard(), testing::ElementsAre("message"));
      },
  };
  for (const auto& interrupt : interruptions) {
    LookAt(GridUtil::GetCellPositionFromGridCellIndex(kMeadow));
    // Any of the three may have the word. With remarks of 60 seconds, whoever it is has not
    // finished when the interruption comes.
    ASSERT_TRUE(test.PlayUntil([&] { return Heard().size() == 1; }));
    const std::vector<std::string> speaker = Heard();
    interrupt();
    // The message alone also makes a list of one, so it has to be ruled out by name. The size is
    // tested first, which keeps the index valid.
    ASSERT_TRUE(test.PlayUntil([&] { return Heard().size() == 1 && Heard()[0] != "message"; }));
    EXPECT_EQ(Heard(), speaker) << &interrupt - interruptions;
  }
}

TEST_F(OneSpeakerTest, TheEndOfASpeechIsNoticedThoughNobodyElseAsksForTheWord) {
  Enter();
  GameManager::UIModule().CloseAllDialogs();
  auto& speaker = Run::Get<OneSpeaker>();
  Object& words = Somebody("fairy", 0);
  // The word may not be free at once, so it is asked for again until it is granted. After this
  // line nothing here calls MaySpeak(), and the silence below has to come without a further
  // request.
  ASSERT_TRUE(test.PlayUntil([&] { return speaker.MaySpeak(words, OneSpeaker::Rank::Lesson); }, 5));
  EXPECT_FALSE(speaker.IsSilent());
  EXPECT_TRUE(test.PlayUntil([&] { return speaker.IsSilent(); }, 1));
}

TEST_F(OneSpeakerTest, WhatIsCelebratedIsLookedAtFirst) {
  Enter();
  GameManager::UIModule().CloseAllDialogs();
  LookAt(GridUtil::GetCellPositionFromGridCellIndex(kMeadow));
  Object& house = Somebody("house", 0);
  // The hand is no speech, but it is a bubble over the house, so Heard() lists the house beside
  // the villager.
  const BubblePrefabBase& hand = *bubbles.CreateNewGuideBubble(house, {0, 0});
  bubbles.Create<BubbleNpcTipCommon>(Somebody("villager", 5))->SetLabel("What a day!", 0);
  test.Play(1);
  ASSERT_THAT(Heard(), testing::ElementsAre("house", "villager")) << "the hand belongs to the house";
  Celebration::Announce({.text = "As good as new!", .thing = &house});
  test.Play(0.5);
  // While the thing is celebrated even the hand is hidden, though it may otherwise be seen
  // together with a speaker.
  for (int frame = 0; frame < 25; ++frame, test.Frame())
    EXPECT_THAT(Heard(), testing::ElementsAre("message")) << "of what is celebrated";
  test.Play(1);
  // The hand returns while the message is still shown, but the villager has to go on waiting. The
  // names come in the order of people_, with the message last.
  EXPECT_THAT(Heard(), testing::ElementsAre("house", "message"));
  EXPECT_EQ(hand.object->Get<Group>()->alpha, 1);
}

}  // namespace
}  // namespace game
