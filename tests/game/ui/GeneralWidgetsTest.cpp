// The widgets that wait for their first window, under real fingers.
#include "engine/core/Random.h"
#include "engine/ui/Toggle.h"
#include "game/player/warehouse/StashWidgets.h"
#include "game/ui/general/AdjustScreenSafeArea.h"
#include "game/ui/general/Shine.h"
#include "game/ui/general/TabBar.h"
#include "game/ui/general/TabBarController.h"
#include "game/ui/general/UGMAnimUtil.h"
#include "game/ui/general/UGMBtnInteract.h"
#include "game/ui/general/UGMCopyComponent.h"
#include "game/ui/general/UGMLayouts.h"
#include "game/ui/general/UGMTextPlus.h"
#include "game/ui/widgets/Typewriter.h"
#include "tests/game/ui/AtHome.h"

namespace game {
namespace {

// Make puts a named box under a parent and returns the component added to it, so that a test can
// set up the widget directly and have a finger find it by its name.
class GeneralWidgetsTest : public AtHome {
 protected:
  template <class T>
  T* Make(std::string_view name, Object* parent, Vec2 size = {200, 72}) {
    return Box::Create(name, parent, size)->object->template Add<T>();
  }
};

// A bare page, given to Init twice by its name so that each of the two tabs has one.
struct SwipedPage : TabPageBase {
  int PageType() const override { return 1; }
};
VIEW(SwipedPage, TabPageBase)

TEST_F(GeneralWidgetsTest, PagesFollowTheirTabsAndTabsFollowASwipe) {
  auto* pages = Open<TabBarController>();
  // Both tabs are put in place before Init. Their order gives the indices 0 and 1 that the checks
  // below count on.
  const Toggle* first = Make<Toggle>("first", pages->tabButtons);
  const Toggle* second = Make<Toggle>("second", pages->tabButtons);
  pages->Init({"SwipedPage", "SwipedPage"});
  int taps = 0, repeated = 0;
  const Subscription hearing = engine::Run::Get<ToggleTaps>().onTap.Subscribe([&](Toggle&) { ++taps; });
  // Adds the index and not 1, so the sum tells which tab was repeated. The first tap on the second
  // tab selects it, the next one repeats it: two taps, and a sum of 1.
  pages->RepeatClick.Add([&](int index) { repeated += index; });
  person.Wait(0.3);
  for (int again = 0; again < 2; ++again) {
    ASSERT_TRUE(person.Tap("TabBarController/second"));
    person.Wait(0.5);
    EXPECT_TRUE(second->isOn && !first->isOn);
  }
  EXPECT_EQ(taps, 2);
  EXPECT_EQ(repeated, 1);
  const Rect pager = PlaceOf(pages->scrollRect->object);
  // A drag to the right by 0.4 of the pager's width brings back the page before. The index, the
  // toggles and the active pages must all agree afterwards.
  person.DragAt(pager.Center(), pager.Center() + Vec2(pager.width * 0.4f, 0));
  person.Wait(0.5);
  EXPECT_EQ(pages->SelectedIndex(), 0);
  EXPECT_TRUE(first->isOn && pages->Page(0)->object->Active() && !pages->Page(1)->object->Active());
}

TEST_F(GeneralWidgetsTest, ATapBesideAListClosesItsPopups) {
  auto* closer = Make<CloseOn>("closer", canvas->object);
  closer->target = Make<Image>("panel", canvas->object)->object;
  closer->container = Make<Image>("list", canvas->object)->object;
  // The popup lies inside a row of the list and not directly in it, so the search for popups has
  // to go deeper than the children of the container.
  const Object* popup = Make<Image>("Popup", Make<Image>("row", closer->container)->object)->object;
  // As the last sibling it lies above the panel and the list, and so receives the tap.
  closer->object->SetAsLastSibling();
  ASSERT_TRUE(person.Tap("closer"));
  EXPECT_FALSE(closer->target->Active() || popup->Active());
  EXPECT_TRUE(closer->container->Active());
}

TEST_F(GeneralWidgetsTest, AFullWarehouseTellsWhereToGetItsMaterials) {
  auto* capacity = Make<Capacity>("capacity", canvas->object);
  capacity->hint = Make<Text>("hint", canvas->object, {600, 72});
  // One object serves as both the hint and the panel. It begins hidden, so the tap has to open it
  // as well as fill in the words.
  capacity->upgradePanel = capacity->hint->object;
  capacity->upgradePanel->SetActive(false);
  ASSERT_TRUE(person.Tap("capacity"));
  EXPECT_EQ(person.Read("hint"), "Upgrade materials are available from ***");
}

TEST_F(GeneralWidgetsTest, AWindowPopsUpAndGoesOnWobbling) {
  engine::Run::Get<Random>().seed(1);  // the window wobbles another way each time
  const Object* window = Make<PopUpAnim>("window", canvas->object)->object;
  test.Frame();
  EXPECT_LT(window->LocalScale().x, 0.5f);
  person.Wait(2);
  // The wobble may pass through its resting size in a single frame, so the largest distance from
  // scale 1 over 30 frames is judged: enough to be seen, but small.
  float most = 0;
  for (int frame = 0; frame < 30; ++frame) {
    test.Frame();
    most = std::max(most, glm::distance(window->LocalScale(), Vec3(1)));
  }
  EXPECT_GT(most, 0.02f);
  EXPECT_LT(most, 0.2f);
}

TEST_F(GeneralWidgetsTest, TheChosenTabOfABarIsWider) {
  auto* bar = Open<TabBar>();
  std::vector<Box*> tabs;
  for (const char* name : {"a", "b", "c"}) tabs.push_back(&Make<TabButton>(name, bar->object)->GetBox());
  bar->SetSelection(0);
  tabs[0]->object->SetActive(false);  // a hidden tab keeps its number
  person.Wait(0.2);
  ASSERT_TRUE(person.Tap("TabBar/b"));
  // The numbers fit b at 296 wide, from -344 to -48 around its middle at -196, with c at 196 wide
  // following up to 148. The hidden tab takes no room, yet goes back to the narrow size once b is
  // chosen.
  EXPECT_EQ(Box::Of(bar->selectImgRect)->Position().x, -196);
  EXPECT_EQ(tabs[0]->Size().x, 196);
  EXPECT_EQ(tabs[2]->Position().x + tabs[2]->Size().x / 2, 148);
}

// Changes one grid step by step, so each expectation builds on the settings before it and the
// order of the lines matters. Cells lie 100 apart: five of them in a width of 300 make a row of
// three and a row of two.
TEST_F(GeneralWidgetsTest, AGridBeginsInAnyCorner) {
  auto* grid = Make<UGMGridLayoutGroup>("grid", canvas->object, {300, 200});
  for (int i = 0; i < 5; ++i) Box::Create("cell", grid->object);
  const auto placeOf = [&](int cell) {
    // Gives the layout time to run with the changed settings before the position is read.
    person.Wait(0.1);
    return Box::Of(grid->object->Children().At(cell))->Position();
  };
  EXPECT_EQ(placeOf(3), Vec2(0, -100));
  grid->fromRight = true;
  EXPECT_EQ(placeOf(0), Vec2(200, 0));
  EXPECT_EQ(placeOf(3), Vec2(200, -100));
  grid->align.x = 0.5f;
  // The last row holds two cells and leaves 100 free. Half of that moves cell 3 from 200 to 150.
  EXPECT_EQ(placeOf(3), Vec2(150, -100)) << "a short last row has its own middle";
  grid->fromRight = false;
  grid->columnsFirst = true;
  grid->fixedRows = 2;
  // Filled by columns of two, cells 0 and 1 come first, so cell 3 is the lower one of the second
  // column.
  EXPECT_EQ(placeOf(3), Vec2(100, -100));
  grid->fromBottom = true;
  // Cell 4 begins the third column, and from the bottom that means the lower row.
  EXPECT_EQ(placeOf(4), Vec2(200, -100));
  grid->left = 10;
  grid->fitWidth = grid->fitHeight = true;
  grid->fixedRows = 0;
  // Without fixed rows the five cells make columns of three and two. The size is then 10 + 2 * 100
  // wide and 3 * 100 high, and cell 0 lies at the bottom of the first column.
  EXPECT_EQ(placeOf(0), Vec2(10, -200));
  EXPECT_EQ(Box::Of(grid->object)->Size(), Vec2(210, 300));
}

TEST_F(GeneralWidgetsTest, ATextIsTypedByLettersNeverByHalvesOfTags) {
  Text* text = Make<Text>("typed", canvas->object, {400, 60});
  bool isDone = false;
  std::stop_source stop;
  // The tag in the plain phrase is ordinary text and is typed sign by sign, while the colour adds
  // no signs of its own. The Chinese letter takes several bytes in UTF-8 but has to appear in one
  // piece.
  Forget(AIDetectiveUtil::TaskShowSliceDesLabel(
      text, stop.get_token(), Phrase("1<b> ") + Phrase::Colored("red", "好a"), 200, [&] { isDone = true; }));
  std::vector<std::string> seen;
  while (!isDone && seen.size() < 10) {
    // The loop looks more often than letters arrive, so a text is kept just when it differs from
    // the last one.
    if (seen.empty() || seen.back() != text->Layout().Text()) seen.push_back(text->Layout().Text());
    person.Wait(0.05);
  }
  EXPECT_EQ(seen, (std::vector<std::string>{"1", "1<", "1<b", "1<b>", "1<b> ", "1<b> 好", "1<b> 好a"}));

  // The first run left this true. Now the text is destroyed while it is being typed, and the
  // callback for a finished text must not come.
  isDone = false;
  Forget(AIDetectiveUtil::TaskShowSliceDesLabel(text, stop.get_token(), "cut short", 200,
                                                [&] { isDone = true; }));
  text->object->DestroyNow();
  person.Wait(3);
  EXPECT_FALSE(isDone);
}

TEST_F(GeneralWidgetsTest, EachLineOfATextIsUnderlinedAndItsHeightCapped) {
  Text* text = Make<Text>("text", canvas->object, {400, 200});
  text->Set("one\nand another");
  auto* lines = text->object->Add<UGMTextPlus>();
  ASSERT_EQ(lines->Underlines().size(), 2u);
  EXPECT_LT(lines->Underlines()[0].width, lines->Underlines()[1].width);
  lines->customLineIndexArray = {{7, 4}, {0, 0}};
  EXPECT_EQ(lines->Underlines().size(), 2u);
  auto* cap = text->object->Add<UGMLayoutMaxController>();
  cap->maxHeight = 120;
  person.Wait(0.1);
  EXPECT_EQ(text->GetBox().Size(), Vec2(400, 120));
  // The cap is an upper limit and not a fixed height: after being switched off and on it must let
  // a shorter text fall below 120.
  cap->SetEnabled(false);
  cap->SetEnabled(true);
  text->Set("short");
  EXPECT_LT(text->GetBox().Size().y, 120);
}

TEST_F(GeneralWidgetsTest, RoomBetweenLettersMovesThemAndWidensTheLine) {
  Text* text = Make<Text>("text", canvas->object, {400, 200});
  // Aligned to the left, so a wider line doesn't move its first letter and the shift of the fourth
  // can be compared.
  text->align = {0, 1};
  text->Set("abcd");
  const TextLayout plain = text->Layout();
  text->wordSpace = 5;
  // Three gaps lie before the fourth letter, 3 * 5 = 15. The width grows by 4 * 5 = 20, since the
  // last letter is followed by its space too.
  EXPECT_NEAR(text->Layout().Signs()[3].pen.x, plain.Signs()[3].pen.x + 15, 0.01f);
  EXPECT_NEAR(text->Layout().Size().x, plain.Size().x + 20, 0.01f);
}

TEST_F(GeneralWidgetsTest, APanelKeepsClearOfWhatTheScreenHides) {
  auto* safe = Make<AdjustSafeArea>("panel", canvas->object, Vec2(0));
  const float height = engine::Run::Get<Canvases>().Window().y;
  safe->ApplySafeArea(fmt::format("0,{},0,0", height / 10));
  EXPECT_NEAR(PlaceOf(safe->object).y, height / 10, 1);
  // A new area replaces the former one. If the two added up, the panel would still lack a tenth of
  // the window's height.
  safe->ApplySafeArea("0,1,0,0");
  EXPECT_NEAR(PlaceOf(safe->object).height, height, 1);
}

TEST_F(GeneralWidgetsTest, ALongPressOffersToCopyAndATapBesideItDeclines) {
  auto* button = Make<UGMBtnInteract>("message", canvas->object);
  auto* copy = Open<UGMCopyComponent>();
  // The button just reports the long press; this listener is what opens the bubble. The tap at 20,
  // 20 then lands in a corner, away from the copy button.
  button->OnLongPressEvent.Add([copy] { copy->ShowBubble(); });
  ASSERT_TRUE(person.Hold("message", 0.8));
  EXPECT_TRUE(person.Sees("UGMCopyComponent/copyButton"));
  person.Wait(0.3);
  person.TapAt({20, 20});
  person.Wait(0.5);
  EXPECT_FALSE(person.Sees("UGMCopyComponent/copyButton"));
}

TEST_F(GeneralWidgetsTest, AButtonMayBeHeldBackWithoutBeingSwitchedOff) {
  auto* pay = Make<UGMBtnInteract>("pay", canvas->object);
  int paid = 0;
  pay->OnClickEvent.Add([&] { ++paid; });
  // Held back comes first: the tap still reaches the grey button but adds nothing, so the running
  // total is 0 and then 1, which is what int(mayPay) gives. The other order would break that sum.
  for (const bool mayPay : {false, true}) {
    pay->SetInteractable(mayPay);
    EXPECT_EQ(pay->Btn().grey, !mayPay);
    ASSERT_TRUE(person.Tap("pay"));
    person.Wait(0.5);
    EXPECT_EQ(paid, int(mayPay));
  }
}

TEST_F(GeneralWidgetsTest, AButtonThatWaitsForAnAnswerWaitsNoLongerForATap) {
  auto* ask = Make<UGMButton>("ask", canvas->object);
  ask->DisableButtonForSeconds();
  ASSERT_TRUE(person.Tap("ask"));
  // The two waits put the end of the pause between 1 and 2.2 seconds after the tap.
  person.Wait(1);
  EXPECT_FALSE(ask->interactable);
  person.Wait(1.2);
  EXPECT_TRUE(ask->interactable);
}

TEST_F(GeneralWidgetsTest, PicturesOfTheGamesOwnNeedNoWeb) {
  auto* image = Make<Image>("face", canvas->object);
  const auto shown = [&](std::string_view path) {
    ImageUtil::SetWebSpriteAuto(*image, path, "gem");
    return image->sprite;
  };
  EXPECT_EQ(shown("local://coin"), "coin");
  // The coin from the line before stays, where an unknown name would have brought the gem.
  EXPECT_EQ(shown(""), "coin");
  EXPECT_EQ(shown("local://nothing"), "gem");
  // The coin is put back between the two rounds, so the second request for the same address has to
  // set the gem again instead of leaving the old picture.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(shown("http://127.0.0.1:1/face"), "gem") << "on its way, the second time as well";
    EXPECT_EQ(shown("local://coin"), "coin");
  }
  // Comes last because it replaces the lookup for local names. An empty answer counts as not
  // found, so even coin now falls back to the gem.
  ImageUtil::GetLocalSpriteFunc() = [](std::string_view path) { return path == "icons/a" ? "bread" : ""; };
  EXPECT_EQ(shown("local://icons/a"), "bread");
  EXPECT_EQ(shown("local://coin"), "gem");
}

TEST_F(GeneralWidgetsTest, WaitingHasOneLookAtATime) {
  auto* loading = Open<UGMLoading>();
  for (const LoadingUiType type : {LoadingUiType::Clock, LoadingUiType::DarkDot}) {
    // The value of the type is the index of its look. Two types in a row show that the former look
    // is switched off again.
    loading->SetLoadingUiType(type);
    for (size_t i = 0; i < loading->looks.size(); ++i)
      EXPECT_EQ(loading->looks[i]->ActiveSelf(), i == size_t(type)) << i;
  }
}

}  // namespace
}  // namespace game
