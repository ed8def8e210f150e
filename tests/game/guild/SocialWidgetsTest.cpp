/*
 * Tries out single widgets away from the pages they belong to. They are built on a canvas of the
 * fixture's own, driven by raising their events or calling them directly, and read through their
 * public fields. Short waits let frames pass where a widget finishes its work later. The link
 * alone is tapped by its place on the screen, because finding the link under the finger is part of
 * what is tested.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/guild/page/AvatarPanel.h"
#include "game/guild/page/ClickRichText.h"
#include "game/guild/page/CostBtn.h"
#include "game/guild/page/TabButtonPanel.h"
#include "game/guild/views/TipsBubbleBase.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "tests/game/guild/Clansman.h"

namespace game {
namespace {

struct SocialWidgetsTest : Clansman {
  template <class T>
  T* Open() {
    return Run::Get<Views>().Open<T>(canvas->object);
  }
  Canvas* canvas = Canvas::Create("widgets", 900);
};

TEST_F(SocialWidgetsTest, TabsFromATemplateShowTheirPageAlone) {
  Object* pattern =
      Run::Get<Views>().Build(*ViewClass::Find("TabButtonPanelAuto"), R"(TabButtonPanelAuto size=900x600
  optionGroup stretch
    tabs top size=900x100 row
      TabEditorOption
      TabEditorOption
    pages bottom size=900x400
      Image name=first
      Image name=second
)",
                              "Tabs.view");
  // The test works on a copy of the pattern, so optionGroup and pages have to lead to the copy's
  // own children.
  auto* tabs = Object::Instantiate(*pattern, canvas->object)->Get<TabButtonPanelAuto>();
  tabs->object->SetActive(true);
  std::vector<int> chosen;
  // Added after the tabs were switched on, yet it hears of tab 0: the first choice is made during
  // the wait that follows. The tap then adds 1.
  tabs->onSelect.Add([&](int index) { chosen.push_back(index); });
  person.Wait(0.1);
  tabs->OnTabCLick(1);
  EXPECT_EQ(chosen, (std::vector{0, 1}));
  EXPECT_FALSE(tabs->pages->Children().At(0)->ActiveSelf());
  EXPECT_TRUE(tabs->pages->Children().At(1)->ActiveSelf());
}

TEST_F(SocialWidgetsTest, APriceIsAskedOnlyOfWhoCanPay) {
  auto* button = Open<CostBtn>();
  int clicks = 0, refusals = 0;
  button->OnClickEvent.Add([&] { ++clicks; });
  const auto refuse = [&] { ++refusals; };
  // A new player can pay 1 coin but not a million, so the first round counts as a click and the
  // second as a refusal.
  for (const int price : {1, 1'000'000}) {
    button->Setup({{kCoinKey, price}}, refuse);
    button->button->onClick.Raise();
  }
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(refusals, 1);
  EXPECT_FALSE(button->freeText->ActiveSelf());
  button->Setup({{kCoinKey, 5}, {kDiamondKey, 1}}, refuse);
  person.Wait(0.1);
  EXPECT_EQ(button->rewardDisplayPanel->GetDisplayItems().size(), 2u);
  // An empty price means free, and the two items of the previous price have to go.
  button->Setup({}, refuse);
  person.Wait(0.1);
  EXPECT_TRUE(button->freeText->ActiveSelf());
  EXPECT_TRUE(button->rewardDisplayPanel->GetDisplayItems().empty());
}

TEST_F(SocialWidgetsTest, BadgesStandInOrderAndLockedOnesStayUnchosen) {
  auto* panel = Open<AvatarPanel>();
  std::string confirmed;
  panel->Setup({.GetSelectedAvatar = [] { return "local://clan_1_10"; },
                .GetAvatarList =
                    [] {
                      return std::vector<AvatarItemVM>{
                          {"local://clan_1_3", true}, {"local://clan_1_10", true}, {"110608", false, true}};
                    },
                .AvatarChangeAction = [&](const std::string& badge) { confirmed = badge; }},
               nullptr);
  person.Wait(0.1);
  // The order shown differs from the list: the badge in use is at 0, the locked one with the red
  // dot at 1 and clan_1_3 at 2. Tapping 1 therefore clears the dot but leaves clan_1_10 selected.
  const auto tap = [&](int index) { panel->avatarItemParent[index]->cell->onClick.Raise(); };
  EXPECT_TRUE(panel->avatarItemParent[1]->redDot->ActiveSelf());
  tap(1);
  EXPECT_EQ(panel->Selected(), "local://clan_1_10");
  EXPECT_FALSE(panel->avatarItemParent[1]->redDot->ActiveSelf()) << "it was looked at";
  tap(2);
  panel->confirmBtn->onClick.Raise();
  EXPECT_EQ(confirmed, "local://clan_1_3");
}

TEST_F(SocialWidgetsTest, ALinkIsExplainedInABubble) {
  Object* line = Box::Create("line", canvas->object, {400, 60})->object;
  auto* text = line->Add<Text>();
  text->Set(Phrase::Markup("<link=\"bubble://clan_join_tip\">clans</link>"));
  line->Add<ClickRichText>();
  // The tap needs a place on the screen, so the text must have been laid out first.
  person.Wait(0.3);
  person.TapAt(text->GetBox().OnScreen().Center());
  EXPECT_EQ(person.Read("CommonInfoBubble/desText"),
            "Members help each other with goods each day, and win chests and prizes together each week.");
}

}  // namespace
}  // namespace game
