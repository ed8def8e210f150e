// The home screen of a player who has everything: calm on every screen, in both languages.
#include <gmock/gmock.h>
#include <map>
#include <set>

#include "engine/core/EventBus.h"
#include "engine/platform/Window.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Text.h"
#include "game/account/login/SplashPanel.h"
#include "game/base/kits/TimeKit.h"
#include "game/config/language/LanguageHelper.h"
#include "game/config/language/LanguageManager.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/ActivityModule.h"
#include "game/events/GoldenPassModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/map/store/BuildOffer.h"
#include "game/map/store/BuildRedPoint.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBars.h"
#include "game/player/level/EventModuleUnlock.h"
#include "game/player/level/LevelDialog.h"
#include "game/rules/ItemIds.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/HomeButton.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/time/DateUtil.h"
#include "game/shop/RechargeStoreModule.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/MailModule.h"
#include "game/social/SocialRecordModule.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/UIModule.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "tests/game/scene/Farm.h"
#include "tests/game/scene/hud/ScreenPieces.h"

namespace game {
namespace {

// Plays farms at levels 30, 13 and 2 and checks what their home screen shows: buttons, badges,
// folded menus and hints. Each test first plays to the home screen, and most then close the
// windows that opened by themselves, since those would cover what is examined. State is changed at
// the server, by push messages handed to the modules or in local data, and the result is read as a
// person would see it. Many checks walk over HomeEntry::All(), so an entry added there is judged
// by the same rules.
class HomeScreenTest : public Farm, public testing::Test {
 protected:
  HomeScreenTest() : Farm(Level{30}) {}

  void Show(Vec2 size) {
    // The tests run with or without a real window. Without one, only the size that the canvases
    // are laid out for is changed.
    if (Run::Get<Window>().IsOpen())
      Run::Get<Window>().Resize(IVec2(size));
    else
      Run::Get<Canvases>().SetWindow(size);
    test.Play(0.2);
  }
};

TEST_F(HomeScreenTest, TheFirstLookMeetsTheFieldsWhereverTheyAre) {
  test.critic.Expect("there is something at");  // more than one thing, which doesn't matter here
  // Done at the server before the player comes home, so that the island is loaded with its fields
  // moved. A plot at x 50 goes to 26, and those up to 44 stay.
  test.server.realm.Do([&] {
    for (auto& [id, building] : ServerPlayer().Edit<server::Island>().buildings)
      if (building.unit == kPlowland && building.cell.x > 44) building.cell.x -= 24;
  });
  ASSERT_TRUE(test.PlayToHome());
  test.Play(1);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  // One plot in view is enough, because the first look need not hold all of them.
  EXPECT_TRUE(std::ranges::any_of(Soil::GetSoils(), [](const Soil* plot) {
    return Run::Get<BubbleRoom>().Shows(plot->object->Position());
  }));
}

TEST_F(HomeScreenTest, NothingPopsUpBeforeTheStartScreenHasGone) {
  ASSERT_TRUE(test.PlayToHome());
  bool isTold = false;
  Run::Get<SplashPanel>().Show(true, false);
  // Handed over while the start screen is up, so it has to be kept and told later. The flag shows
  // both that it waited and that it wasn't lost.
  GameManager::UIModule().ShowModuleDialogOrCache({"Notice", [&] { isTold = true; }});
  test.Play(5);
  EXPECT_FALSE(isTold);
  Run::Get<SplashPanel>().Hide();
  EXPECT_TRUE(test.PlayUntil([&] { return isTold; }, 5));
}

TEST_F(HomeScreenTest, AWindowThatOpensByItselfTakesNoTapThatWasOnItsWay) {
  ASSERT_TRUE(test.PlayToHome());
  test.Play(2);
  GameManager::UIModule().CloseAllDialogs();
  test.Play(1);
  // Noted while the button is in plain view, so that the later taps can aim at it through the
  // window.
  const Vec2 orders = Box::Of(person.Find("tradingBtn"))->OnScreen().Center();
  GameManager::UIModule().Open({"", [] { UI::Show<LevelDialog>(); }});
  // Long enough for the window to be there, but too short for anybody to have read it. The tap
  // must go through to the button that was meant and leave the window open.
  test.Play(0.4);
  ASSERT_TRUE(person.Sees("LevelDialog"));
  person.TapAt(orders);
  EXPECT_TRUE(person.WaitFor("PlaneDialog", 2));
  // Once the trading window is closed again, the level window has been in sight long enough. The
  // same tap now belongs to it, and the button behind must not get it too.
  person.Wait(2);
  person.PressBack();
  person.Wait(2);
  ASSERT_TRUE(person.Sees("LevelDialog")) << "it is still to be read";
  person.TapAt(orders);
  person.Wait(1);
  EXPECT_FALSE(person.Sees("LevelDialog")) << "a tap beside it closes it now";
  EXPECT_FALSE(person.Sees("PlaneDialog"));
}

TEST_F(HomeScreenTest, NothingOverlapsOnAnyScreenWithEveryButtonThereAndGainsOnTheirWay) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  for (const char* language : {"en", "zh"}) {
    LanguageManager::SelectLang(language);
    // Four sizes in two languages make eight rounds, since both longer words and other proportions
    // can push pieces together.
    for (const Vec2 size : {Vec2(1280, 720), {1920, 1080}, {2400, 1080}, {1024, 768}}) {
      for (const HomeEntry& entry : HomeEntry::All()) {
        // The life tree's button takes the place of the first days' buff.
        if (Object* button = Run::Get<TheUI>().Screen()->Find(entry.name))
          button->SetActive(entry.name != "newUserBuffBtn");
      }
      // Held by name so that the crystals stay shown until the round ends.
      const Hold crystals = PlayerUI::ShowCrystal();
      // The gains start at (300, 300) and are still flying when the pieces are gathered, because
      // Show lets only 0.2 seconds pass.
      GameManager::PlayerData().AddPlayerResources(
          {.itemList = {{kWheat, 1}, {kCloverKey, 1}, {kNpcCurrency1Key, 1}}, .startPos = {300, 300}});
      Show(size);
      album.Add(fmt::format("home-{}-{}", language, size.x));
      const std::vector<Piece> pieces = HomePieces();
      // Guards the checks below, which would all pass on an empty list.
      EXPECT_GT(pieces.size(), 45u);
      const Rect screen{0, 0, size.x, size.y};
      // At a height of 720 this is 1.44 on each side, so boxes that overlap by 1 are let through.
      const float play = size.y / 500;  // round shapes don't fill the corners of their boxes
      // Pairs already reported. One part can have several pieces, and each pair of parts should
      // fail only once per round.
      std::set<std::pair<const Object*, const Object*>> told;
      for (const Piece& a : pieces) {
        const Rect inner{a.place.x + play, a.place.y + play, a.place.width - 2 * play,
                         a.place.height - 2 * play};
        // Two opposite corners suffice, as the box is upright.
        EXPECT_TRUE(screen.Contains({inner.x, inner.y}) && screen.Contains({inner.Right(), inner.Top()}))
            << a.name << " leaves the screen at " << size.x;
        for (const Piece& b : pieces) {
          // Comparing the addresses takes each pair of parts in one order only and leaves out
          // pieces of the same part. The pair is noted last, so only those that really overlap get
          // into the set.
          if (a.part < b.part && inner.Overlaps(b.place) && told.emplace(a.part, b.part).second)
            ADD_FAILURE() << a.name << " lies on " << b.name << " at " << size.x << " in " << language;
        }
      }
      // Lets the gains land before the next round sends new ones.
      test.Play(5);
    }
  }
}

TEST_F(HomeScreenTest, AButtonThatALevelBringsComesAboveThoseThatAreThere) {
  ASSERT_TRUE(test.PlayToHome());
  std::vector<int> levels;  // from top to bottom, without what comes and goes with the days
  for (const HomeEntry& entry : HomeEntry::All())
    if (entry.place == HomeEntry::Right && !entry.icon.empty() && entry.feature != UnlockModuleType::None)
      levels.push_back(GameManager::UnlockControlModule().UnlockLevel(entry.feature));
  // A list of one or none is sorted by nature, so the check below needs some entries to mean
  // anything.
  EXPECT_GT(levels.size(), 3u);
  // The latest level stands on top. 12, 9, 9, 5 passes, since buttons of the same level may stand
  // in either order, and 9, 12 fails.
  EXPECT_TRUE(std::ranges::is_sorted(levels, std::greater())) << fmt::format("{}", fmt::join(levels, " "));
}

TEST_F(HomeScreenTest, NewsMovesNoButtonAndChangesNoMenusOrder) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  PlayerUI& screen = *Run::Get<TheUI>().Screen();
  const auto tellOf = [&](std::string_view name, bool hasNews) {
    // Replaces what the badge listens to by a fixed answer. The flag is captured by value because
    // the badge goes on asking after this call has returned.
    screen.Get(name)->redPoint->Follow([hasNews] { return Waiting{.toCollect = hasNews, .isDot = true}; });
    test.Play(0.3);
  };
  // Everything that can be tapped there, by its place.
  const auto places = [&](std::string_view menu) {
    // Opens one menu and looks for each entry both outside and inside the two bubbles. The path is
    // the key, so a button that moves from the screen into a menu counts as a change too.
    Tap(menu);
    std::map<std::string, std::pair<int, int>> found;
    for (const HomeEntry& entry : HomeEntry::All())
      for (const std::string_view bubble : {"", "MoreBubble/", "SettingBubble/"})
        if (const std::string path = fmt::format("{}{}", bubble, entry.name); person.Sees(path)) {
          const Vec2 middle = Box::Of(person.Find(path))->OnScreen().Center();
          // Whole units, so that tiny fractions of the layout rarely matter when the places are
          // compared.
          found[path] = {int(middle.x), int(middle.y)};
        }
    album.Add(menu);
    // The menu must be closed again, or it would still be open when the next one is looked at.
    person.PressBack();
    test.Play(1);
    return found;
  };
  const std::vector<std::string_view> sides{"mailBtn",     "friendBtn",     "chatBtn",
                                            "activityBtn", "goldenPassBtn", "npcBtn",
                                            "rankingBtn",  "gameplayBtn",   "newShopBtn"};
  // All are silenced first, so that the places compared against are those without any news.
  for (const std::string_view name : sides) tellOf(name, false);
  const auto left = places("settingBtn"), right = places("moreBtn");
  // Makes sure that both menus really opened and have folded buttons in them. Otherwise empty maps
  // would be compared with each other.
  EXPECT_TRUE(left.contains("SettingBubble/friendBtn") && right.contains("MoreBubble/activityBtn"));
  for (const std::string_view name : sides) {
    tellOf(name, true);
    // A folded button can't show its own badge, so one of the two menu buttons has to show it
    // instead.
    EXPECT_TRUE(person.Sees("settingBtn/redCount") || person.Sees("moreBtn/redCount")) << name;
    EXPECT_EQ(places("settingBtn"), left) << name;
    EXPECT_EQ(places("moreBtn"), right) << name;
    tellOf(name, false);
  }
  // An offer that comes or ends moves none of those that are always there.
  const bool hasOffer = right.contains("MoreBubble/giftBtn");
  // Turns the offer to the opposite of what it was, so that either its coming or its going is
  // tried. The offer's own button is in only one of the two maps and so isn't compared.
  screen.Find("giftBtn")->SetActive(!hasOffer);
  for (const auto& [name, place] : places("moreBtn"))
    if (right.contains(name)) EXPECT_EQ(place, right.at(name)) << name;

  // A folded button must still do its work when it is tapped in the menu.
  Tap("settingBtn");
  Tap("SettingBubble/friendBtn");
  EXPECT_TRUE(person.WaitFor("FriendDialog"));
}

// Only what they count changes here: nobody says that a badge is about it.
TEST_F(HomeScreenTest, EveryBadgeFollowsWhatWaits) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  const auto leagueReward = [] {
    ws::PushLeagueStatusInfo news;
    *news.add_leaguestatusinfo() =
        ws::LeagueStatusInfo({.leaguetype = int(LeagueMatchType::Order), .status = 1});
    ws::Resp push;
    push.mutable_pushdata()->set_data(news.SerializeAsString());
    LeagueMatches().PushPushLeagueStatusInfo(push);
  };
  const auto eventReward = [] {
    ws::ActivityChangePush news;
    const std::vector<int> all = LiveEvents().GetActivityList();
    const auto goal = [](int id) { return LiveEvents().GetTopReward(id).value; };
    // Picks the event whose top reward asks for the highest score and then reports exactly that
    // score, so its last goal is reached.
    const int id = std::ranges::max(all, {}, goal);
    *news.add_activityinfos() = ws::ActivityInfo({.activityid = id, .score = goal(id)});
    LiveEvents().GetActivityChangePush(news);
  };
  const auto mail = [] {
    ws::PushMailBoxInfo news;
    news.add_mailinfo()->set_mailid(900'001);
    // An empty content is enough here, as the mail only has to be there and be counted.
    news.mutable_mailinfo(0)->add_contentmap();
    GameManager::MailModule().OnPushMailBoxInfo(news);
  };
  const auto visit = [] {
    ws::PushNewSocialNotify news;
    *news.mutable_notifyinfo() =
        ws::SocialNotifyInfo({.id = 900'001, .notifytype = int(SocialNotifyType::VisitFarm)});
    GameManager::SocialRecordModule().AcceptSocialNotifyUpdate(news);
  };
  // Sends a single task with the given status. The same push first sets the medal as already taken
  // and later as ready to be taken.
  const auto award = [](ws::MedalStatus status) {
    ws::GetMedalInfoResp news;
    auto& stages = (*news.mutable_medalinfo()->mutable_medalstageinfos())[1];
    auto& tasks = (*stages.mutable_medalstageinfo())[1];
    (*tasks.mutable_medaltaskinfo())[1].set_medaltaskstatus(status);
    ws::Resp push;
    push.mutable_pushdata()->set_data(news.SerializeAsString());
    GameManager::AchievementsDataManager().PushGetMedalInfoResp(push);
  };
  // `opened` says how often the free chest has been taken: 1 for the quiet start, 0 to make it
  // wait again.
  const auto freeChest = [](int opened) {
    ws::PushNpcChestInfo news;
    *news.add_chestlimitlist() = ws::NPCChestLimit({.chestid = int(ChestId::FreeChest), .buynum = opened});
    GameManager::RechargeStoreModule().OnPushNpcChestInfo(news);
  };
  const auto building = [] {
    // Takes the first decoration whose offer is open, because news of a building that can't be had
    // yet might not count.
    const std::vector<int> units = BuildOffer::Units(BuildingType::Garnish, GarnishType::All);
    const auto open =
        std::ranges::find(units, BuildOffer::State::Open, [](int id) { return BuildOffer(id).state; });
    Repeated<ws::UnitLock> news;
    *news.Add() = ws::UnitLock({.unitid = *open, .newlocked = 1});
    NewBuildings().UpdateLockDic(news);
  };
  // What brings each badge its news, by the button's name. An entry that has a badge but no deed
  // here stops the test, so a new badge needs a line of its own.
  const std::map<std::string_view, std::function<void()>> deeds{
      {"settingBtn", [&] { award(ws::Status_CanGet); }},
      {"mailBtn", mail},
      {"friendBtn", [] { ++GameManager::FriendsDataManager().redPoint; }},
      {"chatBtn", visit},
      {"rankingBtn", leagueReward},
      {"goldenPassBtn", [] { ++GoldenPass().UnclaimedAwardCount; }},
      {"activityBtn", eventReward},
      {"npcBtn",
       [] {
         // Gives plenty of what the next step of each worker costs. Those without a next step are
         // left out.
         const NpcDevelopmentModule& workers = GameManager::NpcDevelopmentModule();
         for (const NpcInfoAllData* npc : workers.GetNpcBuffDataList())
           if (const UpgradeCost* next = workers.GetNpcNextLevelPiece(npc->id))
             for (const ItemConf& cost : next->costs) GameManager::PlayerData().SetItem(cost.id, 10'000);
       }},
      {"gameplayBtn", [] { GameManager::CollectModule().huaRongDaoData.IntegralCount = 1'000'000; }},
      {"teamBtn", [] { SocialSdk::SendEventRedDot(SocialSdk::RedDotKey_TeamChat, 1); }},
      {"harborBtn", [] { GameManager::OrderManager().CheckOrderUnLockRedPointToSave(); }},
      {"newShopBtn", [&] { freeChest(0); }},
      {"craftBtn", building}};
  // Quiets what would already be waiting on a grown farm. A deed that repeated the present state
  // would change no badge.
  award(ws::Status_AlGet);
  freeChest(1);
  GameManager::OrderManager().CancelUnlockRedPoint();
  GameManager::PlayerData().SetItem(kNpcCardKey, 0);  // nobody can be hired
  test.Play(0.2);
  const PlayerUI& screen = *Run::Get<TheUI>().Screen();
  for (const HomeEntry& entry : HomeEntry::All()) {
    // Without something to wait for, there is no badge to follow.
    if (!entry.waiting) continue;
    ASSERT_TRUE(deeds.contains(entry.name)) << entry.name << ": what brings it news?";
    HomeButton& button = *screen.Get(entry.name);
    button.object->SetActive(true);
    button.redPoint->Know();
    // The brackets tell a dot without a number from no badge at all: "()" against "". A count of 3
    // gives "(3)".
    const auto shown = [&] {
      const Text& count = *button.redPoint->redCount;
      return count.object->ActiveSelf() ? "(" + count.text + ")" : "";
    };
    // Read anew for each button, since the deeds are never undone and an earlier one may have
    // touched this badge too.
    const std::string before = shown();
    deeds.at(entry.name)();
    test.Play(0.2);
    // Both checks are needed, because a badge that vanished would have changed as well.
    EXPECT_NE(shown(), before) << entry.name;
    EXPECT_NE(shown(), "") << entry.name;
  }
}

TEST_F(HomeScreenTest, ALessonFindsEveryButtonInItsPlaceAndNoMenuOfFoldedOnes) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  const PlayerUI& screen = *Run::Get<TheUI>().Screen();
  for (const char* name : {"mailBtn", "friendBtn", "chatBtn"})
    screen.Get(name)->redPoint->Follow([] { return Waiting{.toCollect = 1, .isDot = true}; });
  test.Play(1);
  ASSERT_TRUE(person.Sees("moreBtn") && person.Sees("settingBtn/redCount"));
  // With 2 against 1 for the others, the chat now has the most news, and the folded menu must wear
  // its picture.
  screen.Get("chatBtn")->redPoint->Follow([] { return Waiting{.toCollect = 2}; });
  test.Frame();
  EXPECT_EQ(person.Find("settingBtn/newsIcon")->Get<engine::Image>()->sprite, "chat") << "it has most";
  GameManager::GuideModule().PlayGuide(GuideTypeUserHome, true);
  test.Play(1);
  ASSERT_TRUE(GameManager::GuideModule().IsInGuide());
  // While the lesson runs, the search must give the button itself and not a menu that hides it, as
  // a lesson points at what it finds.
  EXPECT_EQ(screen.FindInSight("chatBtn"), screen.Find("chatBtn"));
  EXPECT_FALSE(person.Sees("moreBtn"));
  EXPECT_FALSE(person.Sees("settingBtn/newsOf")) << "nothing is folded there";
  // The end of the lesson must fold the buttons again.
  GameManager::GuideModule().GiveUp();
  test.Play(1);
  EXPECT_TRUE(person.Sees("moreBtn"));
}

TEST_F(HomeScreenTest, WhatIsSaidBehindTheButtonsWaitsUntilTheSpeakerIsSeen) {
  ASSERT_TRUE(test.PlayToHome());
  ASSERT_TRUE(test.PlayUntil(PlayerUI::IsInSight, 3)) << "the buttons come after the clouds have gone";
  const PlayerUI& screen = *Run::Get<TheUI>().Screen();
  Run::Get<CameraPerspective>().SetPositionByDistance(CameraPerspective::kTargetDistance);
  // Kept so that the view can return here between the two columns.
  const Vec3 home = Run::Get<CameraPerspective>().FinalOffset();
  for (const HomeEntry::Place column : {HomeEntry::Left, HomeEntry::Right}) {
    const Rect buttons = Box::Of(screen.places[column])->OnScreen();
    const Ray sight = Run::Get<Stage>().MainCamera()->RayThrough(buttons.Center());
    // Follows the ray through the column's middle down to the floor at height 0. From a height of
    // 20 with a slope of -0.5, the quotient is -40, and subtracting it goes 40 along the ray,
    // where the height is 20 - 20 = 0.
    const Vec3 place = sight.origin - sight.direction * (sight.origin.y / sight.direction.y);
    Object* somebody = Object::Create("somebody");
    somebody->SetPosition(place);
    auto* remark = GameManager::BubbleModule().Create<BubbleNpcTipCommon>(*somebody);
    remark->SetLabel(LanguageHelper::Text("Decorative_item_rating_tips"), 0);
    test.Play(0.5);
    album.Add(fmt::format("remark-{}", int(column)));
    // A remark that is still fading in counts as unread, so only full opacity will do.
    const auto isRead = [&] { return remark->object->Active() && remark->object->Get<Group>()->alpha == 1; };
    EXPECT_FALSE(isRead()) << "it would seem to be about a button";
    // Brings the speaker out from behind the buttons, and the same remark must then appear without
    // being made again.
    LookAt(place);
    test.Play(0.5);
    EXPECT_TRUE(isRead());
    // The second column is tried from the same view as the first, and the speaker is removed so
    // that its remark can't get in the way.
    LookAt(home);
    somebody->Destroy();
  }
}

class NewButtonTest : public Farm, public testing::Test {
 protected:
  NewButtonTest() : Farm(Level{13}) {}
  // As if this level had brought it.
  static void MakeNew(const std::string& button) {
    // Buttons in this stored list count as known. Taking one out makes it new, and this has to be
    // written before the event is published, since whoever hears the event looks there. A name
    // that isn't in the list does no harm.
    constexpr std::string_view kKnown = "KnownHomeButtons";
    auto known = GameManager::LocalDataModule().Read<std::map<std::string, bool>>(kKnown);
    known.erase(button);
    GameManager::LocalDataModule().Write(kKnown, known);
    Publish(EventModuleUnlock{13});
  }
};

TEST_F(NewButtonTest, TheIslandIsThePictureNotTheButtons) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  ASSERT_TRUE(test.PlayUntil(PlayerUI::IsInSight, 3));
  test.Play(1);
  const auto buttons = Run::Get<TheUI>().Screen()->object->GetAllInChildren<engine::Button>();
  // Only round buttons that are active and not faded count, so those folded away or hidden behind
  // a fade are left out.
  const auto isSeen = [](const engine::Button* button) {
    return button->skin == "round" && button->object->Active() && !engine::IsFaded(*button->object);
  };
  const auto seen = std::ranges::count_if(buttons, isSeen);
  // Bounded on both sides: too many would cover the island, and too few would mean that the
  // buttons hadn't come at all.
  EXPECT_GE(seen, 4);
  EXPECT_LE(seen, 6);
}

TEST_F(NewButtonTest, NewsOfAnEventWaitsUntilTheCloudsHaveParted) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  CloudMaskUI& clouds = Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(false);
  // Long enough for the hint to come if the clouds didn't hold it back.
  test.Play(9);
  EXPECT_FALSE(person.Sees("ActivityBubble"));
  clouds.CloudOut();
  EXPECT_TRUE(person.WaitFor("ActivityBubble", 8));
}

TEST_F(NewButtonTest, OneHintWaitsForTheOther) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  CloudMaskUI& clouds = Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(false);
  // Made new while the clouds are still closed, so that both hints are ready when they open and
  // have to take turns.
  MakeNew("newShopBtn");
  test.Play(9);  // both the event and the button are to be told of
  clouds.CloudOut();
  std::set<std::string> told;
  for (int i = 0; i < 40; ++i) {
    test.Play(0.5);
    // All scenes are searched, because looking for a single bubble by name wouldn't tell whether
    // there are two.
    std::vector<ActivityBubble*> hints;
    for (const auto& scene : Run::Get<engine::World>().Scenes())
      for (engine::Object* root : scene->Roots())
        std::ranges::copy(root->GetAllInChildren<ActivityBubble>(), std::back_inserter(hints));
    ASSERT_LE(hints.size(), 1u);
    // Over 20 seconds the same hint is met many times, and the set counts it once.
    if (!hints.empty()) told.insert(person.Read("ActivityBubble/descText"));
  }
  EXPECT_EQ(told.size(), 2u);
}

TEST_F(NewButtonTest, AnEventThatSoonEndsIsToldWhereItIsFoldedAway) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  const ActivityModule& events = GameManager::ActivityModule();
  const auto ids = events.GetActivityList();
  // An event without a score to reach has no last chance to tell of, so one with a goal is chosen.
  const auto scored = std::ranges::find_if(ids, [&](int id) { return events.GetTopReward(id).value > 0; });
  ASSERT_NE(scored, ids.end());
  const ActivityConf& event = *events.GetActivityConfById(*scored);
  const Phrase title = LanguageHelper::Text(event.title());
  // Leaves 5 hours, or 18,000 seconds, until the end. If 100,000 seconds remain, the clock goes on
  // by 82,000.
  test.clock.Step(event.endtime() - DateUtil::NewDate() - 5 * 3600);
  test.Play(3);
  EXPECT_THAT(events.LastChance().Str(), testing::HasSubstr(title.Str()));
  // The button is asked for its news directly, since it may be folded away and show no badge of
  // its own.
  EXPECT_TRUE(PlayerUI::News(*Run::Get<TheUI>().Screen()->Find("activityBtn")));
}

TEST_F(NewButtonTest, WhatALessonsLevelBringsIsInTheMenusRightAfterTheLesson) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  GameManager::GuideModule().PlayGuide(GuideTypeUserHome, true);
  test.Play(1);
  ASSERT_TRUE(GameManager::GuideModule().IsInGuide());
  // The button comes in the middle of the lesson, when no menus are folded. Once the lesson is
  // given up, it must be in its menu without any further event.
  MakeNew("chatBtn");
  test.Play(1);
  GameManager::GuideModule().GiveUp();
  test.Play(1);
  Tap("settingBtn");
  EXPECT_TRUE(person.Sees("SettingBubble/chatBtn"));
}

class FirstButtonsTest : public Farm, public testing::Test {
 protected:
  // One level below the first that the test brings, so that each step is a real rise.
  FirstButtonsTest() : Farm(Level{2}) {}
};

// Level by level, for as long as a level takes at least.
TEST_F(FirstButtonsTest, EachThatALevelBringsIsPointedAtInItsTurnAndItsBadgeCountsFromThenOn) {
  constexpr int kLast = 14;
  constexpr double kLevelTakes = 200, kLook = 0.5;  // seconds
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  const PlayerUI& screen = *Run::Get<TheUI>().Screen();
  // By a lesson, the window of an offer, or whoever invites to a team.
  const std::set<std::string_view> explainedElsewhere{"friendBtn", "harborBtn", "giftBtn", "teamBtn"};
  std::map<std::string, double> told;  // by what was said, and when
  for (int level = 3; level <= kLast; ++level) {
    SCOPED_TRACE(level);
    // Small gifts, counted again after each one, stop as soon as the level is reached instead of
    // running past it.
    test.server.realm.Do([&] {
      while (server::CountItem(ServerPlayer(), kLevelKey) < level)
        server::GiveItems(ServerPlayer(), {{kExpKey, 10}});
    });
    // The server has raised the level, and the game has to learn of it and show its window before
    // anything else goes on.
    ASSERT_TRUE(person.WaitFor("UpgradeLevelDialog/confirm", 20));
    test.Play(4);
    Tap("UpgradeLevelDialog/confirm");
    // 200 seconds in steps of 0.5 give 400 looks per level, close enough together that no hint
    // slips by between two.
    for (double played = 0; played < kLevelTakes; played += kLook, test.Play(kLook)) {
      // Lessons and windows are sent away at each look, because a hint might wait for as long as
      // one is there.
      GameManager::GuideModule().GiveUp();
      if (GameManager::UIModule().HasDialogOpen()) GameManager::UIModule().CloseAllDialogs();
      const std::string words = person.Sees("ActivityBubble") ? person.Read("ActivityBubble/descText") : "";
      // Only the first time is kept when the same words are seen again.
      if (!words.empty()) told.try_emplace(words, test.clock.RealTime());
      for (const HomeEntry& entry : HomeEntry::All()) {
        const Object& button = *screen.Find(entry.name);
        const std::string purpose = entry.Purpose().Str();
        // What follows holds only for buttons that are there and have a purpose nobody has told
        // yet. Their badges must stay off until the hint has come.
        if (purpose.empty() || told.contains(purpose) || !button.ActiveSelf()) continue;
        EXPECT_TRUE(HomeEntry::HaveMenus()) << entry.name << " is there, and nobody says what for";
        if (const auto* badge = button.Get<HomeButton>())
          EXPECT_FALSE(badge->redPoint->redCount->object->ActiveSelf()) << entry.name;
      }
    }
    // At the end of each level, a button it brought without words of its own must be on the list
    // of those explained elsewhere, and any shown button that has words must have been told of.
    for (const HomeEntry& entry : HomeEntry::All()) {
      const bool isBrought = GameManager::UnlockControlModule().UnlockLevel(entry.feature) == level;
      if (isBrought && entry.Purpose().empty())
        EXPECT_TRUE(explainedElsewhere.contains(entry.name)) << entry.name;
      if (entry.IsShown() && !entry.Purpose().empty())
        EXPECT_TRUE(told.contains(entry.Purpose().Str())) << entry.name;
    }
  }
  std::vector<double> times;
  for (const auto& [words, time] : told) times.push_back(time);
  // The map is ordered by the words, so the times have to be sorted before neighbours can be
  // compared.
  std::ranges::sort(times);
  EXPECT_GT(times.size(), 8u);
  // More than 60 between any two hints, so that the player is never told of two things at once.
  for (size_t i = 1; i < times.size(); ++i) EXPECT_GT(times[i] - times[i - 1], 60);
}

TEST_F(NewButtonTest, CallsAndSaysWhatItIsForUntilItHasBeenTapped) {
  ASSERT_TRUE(test.PlayToHome());
  GameManager::UIModule().CloseAllDialogs();
  // The event's hint has to pass first, or it would be taken for the one about the button.
  test.Play(12);  // an event is told of
  const PlayerUI& screen = *Run::Get<TheUI>().Screen();
  EXPECT_FALSE(screen.Get("npcBtn")->flash->Active()) << "who has played before knows it";
  MakeNew("rankingBtn");
  ASSERT_TRUE(person.WaitFor("ActivityBubble", 20));
  test.Play(0.5);
  album.Add("new-button");
  EXPECT_EQ(person.Read("ActivityBubble/descText"), LanguageHelper::Text("home_for_trophy").Str());
  EXPECT_TRUE(screen.Get("rankingBtn")->flash->Active());
  // The words go away by themselves, even if nobody has tapped the button.
  test.Play(6);
  EXPECT_FALSE(person.Sees("ActivityBubble"));
  Tap("rankingBtn");
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  // The same event as before, but this time the button has been tapped and counts as known.
  // Neither the words nor the flash may return.
  Publish(EventModuleUnlock{13});
  test.Play(3);
  EXPECT_FALSE(person.Sees("ActivityBubble"));
  EXPECT_FALSE(screen.Get("rankingBtn")->flash->Active());
}

}  // namespace
}  // namespace game
