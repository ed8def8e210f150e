// A window that is open while the language changes, or while goods arrive, says the same as one that is
// opened afterwards.
// A new window gets a line in this test, or in Windows.cpp if players open it from home.
#include <gmock/gmock.h>

#include "engine/Engine.h"
#include "engine/platform/Window.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Growth.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "game/account/login/BindAccountDialog.h"
#include "game/account/login/DeleteAccountDialog.h"
#include "game/account/login/OptionDialogs.h"
#include "game/account/login/QuitGameDialog.h"
#include "game/config/language/LanguageManager.h"
#include "game/events/RewardDialogs.h"
#include "game/events/leagues/GuildLeagueDialogs.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/guild/clan/HelpItemDialog.h"
#include "game/guild/page/ExampleController.h"
#include "game/guild/views/PlayerInfoDialog.h"
#include "game/items/BuildConditionDialog.h"
#include "game/items/CommonRewardDialog.h"
#include "game/items/ExtensionPopupDialog.h"
#include "game/items/GetResourceDialog.h"
#include "game/items/MaterialDialog.h"
#include "game/items/OrderMaterialPopup.h"
#include "game/items/PeopleConditionDialog.h"
#include "game/items/SlotExpansionDialog.h"
#include "game/map/edit/SellDecorationDialog.h"
#include "game/map/plots/UpAreaDialog.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/minigames/hub/HuaRongDaoDialog.h"
#include "game/minigames/hub/fishing/FishDialog.h"
#include "game/minigames/hub/island/IsLandCardSeasonDialog.h"
#include "game/minigames/hub/island/IsLandProgressRewardDialog.h"
#include "game/minigames/hub/island/IsLandTaskDialog.h"
#include "game/minigames/hub/island/IslandCardConfig.h"
#include "game/minigames/merge/mushroom/EquipDialog.h"
#include "game/minigames/merge/mushroom/MushBookDialog.h"
#include "game/npc/ui/NpcLevelUpTipDialog.h"
#include "game/orders/AddGoodsDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/SellingEditDialog.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/bars/GainRow.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/player/warehouse/StashModule.h"
#include "game/player/warehouse/StashUpTipDialog.h"
#include "game/player/warehouse/StashUpgradeDialog.h"
#include "game/production/decorations/DecorationFactoryDialog.h"
#include "game/production/decorations/DecorationSelectFactoryDialog.h"
#include "game/production/decorations/DecorativeIllustrationsDialog.h"
#include "game/production/factories/PoolDialogs.h"
#include "game/production/fields/PlantPanel.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/socialsdk/WSUtils.h"
#include "game/ui/CloseButton.h"
#include "game/ui/UIModule.h"
#include "game/ui/WindowMotion.h"
#include "game/ui/Words.h"
#include "game/ui/general/ClearWay.h"
#include "game/ui/tips/EventTipMessage.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/production/Workshop.h"
#include "tests/game/ui/Windows.h"

namespace game {
namespace {

// Puts a long list of windows through the same rules: their words keep up with language and goods,
// their lists stay where they were scrolled, they grow and close without gaps, and their costly
// buttons take no hasty taps. AllWindows gives the functions that open them. Show opens one, lets
// it settle and returns its words, while OpenAlone returns before a frame has passed, so that its
// growth can be watched. Tests that measure pictures need HasScreen first, then paint the dialogs
// alone and count pixels. CostlyButtonsTest builds on this and looks for buttons by path.
struct OpenWindowsTest : Workshop {
  static std::vector<std::function<void()>> AllWindows();
  // Alone on the screen; returns what it says.
  std::multiset<std::string> Show(const std::function<void()>& window);
  // For tests that look at pictures.
  static bool HasScreen() {
    // Uses the window that is already open, or else opens one that nobody sees. False means that
    // there can be no pictures, and the tests that need them stop there.
    auto& screen = engine::Run::Get<engine::Window>();
    return screen.IsOpen() || screen.Open({.size = {640, 360}, .headless = true});
  }
  // Null when that opens no window.
  UI::Dialog* OpenAlone(const std::function<void()>& open) {
    // The half second lets the window before go. After `open` nothing is played, so callers see
    // the new one from its first frame. One that opens only a frame gives null, as just dialogs
    // are asked for.
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
    open();
    return GameManager::UIModule().GetTopDialog();
  }
  void SetUp() override {
    Start();
    // The store's decorations scroll to what is new, until all of it has been shown.
    for (int time = 0; time < 2; ++time) Show([] { BuildStoreDialog::ShowDialog(BuildingType::Garnish); });
  }
};

// Dialogs come before frames. Null when neither is open.
const BaseUI* Top() {
  const UIModule& ui = GameManager::UIModule();
  const BaseUI* dialog = ui.GetTopDialog();
  return dialog ? dialog : ui.GetTopUIFrame();
}

// All that can be read in the window on top.
std::multiset<std::string> Words() {
  // A multiset, since a word that stands there twice has to be there twice afterwards. Where it
  // stands doesn't matter.
  std::multiset<std::string> words;
  // Four kinds of widget carry a text, hence the generic parameter. Returning true lets the search
  // go on.
  const auto read = [&](const auto* widget) {
    if (!widget->text.empty()) words.insert(widget->text.Str());
    return true;
  };
  if (const BaseUI* window = Top()) {
    window->object->ForEach<Text>(read);
    window->object->ForEach<Button>(read);
    window->object->ForEach<Toggle>(read);
    window->object->ForEach<Slider>(read);
  }
  return words;
}

// Those that open from home come first, then those that need arguments or are reached from
// elsewhere. Tests use the position in this list to name a picture, so an entry put in between
// renumbers those behind it.
std::vector<std::function<void()>> OpenWindowsTest::AllWindows() {
  std::vector<std::function<void()>> windows = HomeWindows();
  const std::function<void()> others[] = {
      [] { RechargeStoreDialog::ShowDialog(false, ShopItemType::Gold); },
      [] { StashUpTipDialog::ShowDialog(StashType::Crop); },
      [] { SellDecorationDialog::ShowDialog(kTree, {}); },
      [] { PlantPanel::ShowFrame(*Soil::GetSoils()[0]); },
      [] { AnimalDialog::ShowDialog(UidOf(kBakery)); },
      [] { AnimalDialog::ShowDialog(UidOf(kCoop)); },
      [] {
        OrderMaterialPopup::ShowDialog({.itemList = {{kWheat, 3}}});
      },
      [] {
        SlotExpansionDialog::ShowDialog({.price = {kDiamondKey, 5}});
      },
      [] {
        MaterialDialog::ShowDialog({.unitId = kBakery, .costs = {{kBread, 2}}});
      },
      [] { GetResourceDialog::ShowDialog(kBread, 2, 2); },
      [] { BuildConditionDialog::ShowDialog({.need = 20}); },
      [] { PeopleConditionDialog::ShowDialog(); },
      [] {
        CommonRewardDialog::ShowDialog("", "", {{kWheat, 2}});
      },
      [] { UpAreaDialog::ShowDialog({.areaId = 1}); },
      [] { UI::Show<DecorationFactoryDialog>(); },
      [] {
        DecorationSelectFactoryDialog::ShowDialog({kTree, 60, 1, {{kWheat, 2}}});
      },
      [] {
        DecorativeIllustrationsInfoDialog::ShowDialog({1, {kTree}});
      },
      [] { FishProductDescDialog::ShowDialog(); },
      [] { UI::Show<HuaRongDaoDialog>({GameModuleId::Match}); },
      [] { EquipDialog::ShowDialog(); },
      [] { MushBookDialog::ShowDialog(); },
      [] {
        FishDialog::ShowDialog({{30006, 1}});
      },
      [] { ExampleController::OnConnected(); },
      [] { UI::Show<HelpItemDialog>(); },
      [] { UI::Show<FriendRecDialog>(); },
      [] { UI::Show<FriendApplicationDialog>(); },
      [] { PlayerInfoDialog::ShowDialog(SocialHelper::UserId()); },
      [] { GuildLeagueRoomLevelDialog::ShowDialog(); },
      [] { ProbabilityDialog::ShowDialog(1); },
      [] {
        ResourceWheelOptionalRewardDialog::ShowDialog({{kWheat, 2}, {kEgg, 1}}, 1);
      },
      [] { HarborDialog::ShowDialog(HarborPanelType::Other); },
      [] { NpcLevelUpTipDialog::ShowDialog(kGrace); },
      [] { QualitySettingDialog::ShowDialog(); },
      [] { EnvSettingDialog::ShowDialog(); },
      [] { BindAccountDialog::ShowDialog(); },
      [] { DeleteAccountDialog::ShowDialog("100001"); },
      [] { QuitGameDialog::ShowDialog(); },
      [] { IsLandTaskDialog::ShowDialog(); },
      [] { IsLandCardSeasonDialog::ShowDialog(); },
      [] {
        // Taken from the current configuration, so that it needs no fixed number. The theme must
        // have at least one sub-theme for front().
        const ThemeInfo& season = IslandCardConfig::GetCurMainThemeInfoConfig();
        IsLandSubDialog::ShowDialog(season.subThemeId.front());
      },
      [] { IsLandProgressRewardDialog::ShowDialog(); },
      [] { AddGoodsDialog::ShowDialog({}, StashType::Crop); },
      [] {
        SellingEditDialog::ShowDialog(
            {{.itemId = kEgg, .sellSum = 2, .sellPrice = 20, .expenseItemId = kCoinKey}});
      },
  };
  std::ranges::copy(others, std::back_inserter(windows));
  return windows;
}

// 1.2 seconds are enough for a window to open and settle before its words are read. Whatever was
// open before is closed, so calling this twice with the same window compares an old one with a
// fresh one.
std::multiset<std::string> OpenWindowsTest::Show(const std::function<void()>& window) {
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  window();
  test.Play(1.2);
  return Words();
}

TEST_F(OpenWindowsTest, FollowTheLanguage) {
  const std::vector<std::function<void()>> windows = AllWindows();
  for (size_t i = 0; i < windows.size(); ++i) {
    // The round before has ended in the other language.
    LanguageManager::SelectLang("en");
    const auto english = Show(windows[i]);
    SCOPED_TRACE(Top() ? Top()->object->name : fmt::format("no window {}", i));
    LanguageManager::SelectLang("zh");
    // A single frame: the open window has to follow at once, without being opened again.
    test.Frame();
    const auto switched = Words();
    album.Add(fmt::format("zh-{:02}", i));
    // Without this, a game that ignored the switch would pass the next check. An opener that
    // brings no window fails here too, with two empty sets.
    EXPECT_NE(switched, english);
    EXPECT_THAT(switched, testing::ContainerEq(Show(windows[i])));
    // Asked again, because the comparison has closed the first window and opened another.
    const BaseUI* shown = Top();
    person.PressBack();
    test.Play(1);
    EXPECT_NE(Top(), shown) << "the back key closes it";
  }
}

TEST_F(OpenWindowsTest, LeaveTheirListsWhereThePlayerHasScrolledThem) {
  int moved = 0;
  for (const std::function<void()>& window : AllWindows()) {
    Show(window);
    const BaseUI* shown = Top();
    if (!shown) continue;
    SCOPED_TRACE(shown->object->name);
    std::map<Ref<ScrollView>, Vec2> places;
    for (ScrollView* list : shown->object->GetAllInChildren<ScrollView>()) {
      // Lists that can't be dragged, or whose content fits, have nowhere to go.
      if (!list->draggable || list->Range() == Vec2(0)) continue;
      list->SetOffset(list->Range());
      // Read back instead of taken from the range, so that the comparison is with what the list
      // has really made of it.
      places[list] = list->Offset();
    }
    // A small gift makes open windows refresh what they show. That mustn't send a list back to its
    // start.
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), {{kWheat, 1}, {kDiamondKey, 1}}); });
    test.Play(0.5);
    for (const auto& [list, place] : places) {
      if (list) EXPECT_EQ(list->Offset(), place) << list->object->name;
      ++moved;
    }
  }
  EXPECT_GT(moved, 5);
}

// Whatever takes drags in them.
TEST_F(OpenWindowsTest, LetAFingerScrollWhatTheWheelScrolls) {
  int moved = 0;
  for (const std::function<void()>& window : AllWindows()) {
    Show(window);
    const BaseUI* shown = Top();
    if (!shown) continue;
    SCOPED_TRACE(shown->object->name);
    // Collected as Refs before the first drag, since a drag may lead to rows being rebuilt and
    // inner lists destroyed.
    std::vector<Ref<ScrollView>> lists;
    for (ScrollView* list : shown->object->GetAllInChildren<ScrollView>()) lists.emplace_back(list);
    for (const Ref<ScrollView>& list : lists) {
      if (!list || !list->draggable || list->Range() == Vec2(0)) continue;
      const Vec2 middle = list->GetBox().OnScreen().Center();
      const Object* touched = Run::Get<Canvases>().Touched(middle);
      // The finger must meet this very list. If another list lies within it at that point, or
      // something covers it, the drag would go elsewhere.
      if (!touched || touched->GetInParent<ScrollView>() != list.Get()) continue;
      list->SetOffset(Vec2(0));
      // Content follows the finger: 150 to the left or 150 up brings what lies further on into
      // sight, so the offset has to leave 0.
      person.DragAlong({middle, middle + (list->horizontal ? Vec2(-150, 0) : Vec2(0, 150))}, 0.1);
      if (list) EXPECT_NE(list->Offset(), Vec2(0)) << PathOf(*list->object);
      ++moved;
    }
  }
  EXPECT_GT(moved, 5);
}

TEST_F(OpenWindowsTest, CountWhatArrives) {
  server::ItemCounts goods;
  for (const int id : {kWheat, kEgg, kBread, Feed(), kCoinKey, kDiamondKey}) goods[id] = 7;
  for (const std::function<void()>& window : AllWindows()) {
    Show(window);
    SCOPED_TRACE(Top() ? Top()->object->name : "no window");
    // Given while the window is open. Its words are compared with those of the same window opened
    // again after the gift.
    Give(goods);
    test.Play(1.5);  // until the numbers have counted up
    const auto before = Words();
    EXPECT_THAT(before, testing::ContainerEq(Show(window)));
  }
}

// Whatever the player gains or is told meanwhile has a place beside all windows.
TEST_F(OpenWindowsTest, NewsLeaveTheirTitlesAndCrossesToBeSeen) {
  int titles = 0, crosses = 0;
  // How high the gains of the window before lay. The first window has nothing to be compared with.
  std::vector<float> gains;
  for (const std::function<void()>& window : AllWindows()) {
    Show(window);
    const UI::Dialog* shown = GameManager::UIModule().GetTopDialog();
    if (!shown) continue;
    // What must stay readable: titles, crosses, and three of the counters in the bar above.
    std::vector<const Object*> kept;
    for (const Text* text : shown->object->GetAllInChildren<Text>())
      if (text->skin == "title") kept.push_back(text->object), ++titles;
    for (const Button* cross : CloseButton::Crosses()) kept.push_back(cross->object), ++crosses;
    for (const char* counter : {"people", "coin", "crystal"})
      if (const Object* place = person.Find(fmt::format("ResourceBars/{}", counter))) kept.push_back(place);

    GameManager::PlayerData().AddPlayerResources(
        {.itemList = {{kWheat, 1}, {kBread, 1}, {kMaterialCoinKey, 1}, {kCrystalKey, 1}},
         .startPos = {300, 300}});
    ComPopupData::ShowTipMessage(ProductHelpPopupData{kEgg, 3, "Ada", "Avatar/1.png"}, TipType::ProductHelp);
    EventTipMessage::ShowTipMessage("There is no free place in the queue.");
    // Long enough for the news to be in place, short enough for them not to have left again.
    test.Play(0.9);
    album.Add("news-" + shown->object->name);
    std::vector<const Object*> news{person.Find("TipManager/productHelp"),
                                    person.Find("TipManager/layoutRect")};
    for (const Object* counter : person.Find("ResourceBars/sidebars")->Children())
      if (counter->Active()) news.push_back(counter);
    // The two tips fill two entries even if they aren't found, so more than two means that at
    // least one counter has come out at the side.
    EXPECT_GT(news.size(), 2u);
    for (const Object* piece : news)
      for (const Object* part : kept)
        EXPECT_FALSE(piece && Box::Of(piece)->OnScreen().Overlaps(Box::Of(part)->OnScreen()))
            << PathOf(*piece) << " lies over " << PathOf(*part);
    // What is gained is told in the same place over all of them, and over none of what they have.
    Sights others = Sights::Beside(ClearWay::Sky());
    AddButtons(*shown->object, others.buttons);
    std::erase_if(others.buttons, [](const Rect& all) { return all.x <= 0; });  // a tap anywhere goes on
    std::vector<float> places;
    for (const auto* total : ClearWay::Sky().GetAllInChildren<GainTotal>()) {
      const Rect place = Box::Of(total->object)->OnScreen();
      places.push_back(place.y);
      for (const auto* all : {&others.words, &others.kept, &others.buttons})
        EXPECT_EQ(HiddenWords(place, *all), 0) << shown->Name();
    }
    // Four kinds of goods were given, so at least four gains have to be on the screen.
    ASSERT_GE(places.size(), 4u);
    places.resize(4);  // the window before may have given something, too
    if (!gains.empty()) EXPECT_EQ(places, gains);
    gains = places;
    // Lets the news go before the next window gets its own.
    test.Play(2.5);
  }
  EXPECT_GT(titles, 40);
  EXPECT_GT(crosses, 40);
}

// How much of the screen a window covers, and with what colour on average.
struct Coverage {
  // A float, so that one count can be divided by another without a cast.
  float pixels = 0;
  engine::Vec3 colour{0};
};

engine::Bitmap PictureOfWindow() {
  constexpr engine::IVec2 kSize(640, 360);
  // The canvases have to know the size of the picture, so that the window is laid out for it and
  // not for another screen.
  engine::Run::Get<engine::Canvases>().SetWindow(engine::Vec2(kSize));
  const engine::gl::Framebuffer target(kSize, engine::gl::Format::Rgba8);
  auto& painter = engine::Run::Get<engine::Painter>();
  painter.Begin(target, {0, 0, kSize.x, kSize.y});
  // Only what hangs under the parent of the dialogs is painted. Island and buttons are left out,
  // so every covered pixel belongs to a window.
  engine::Run::Get<engine::Canvases>().PaintAlone(GameManager::UIModule().DialogParent(), painter);
  painter.End();
  return target.Read();
}

Coverage CoveredByWindow() {
  const engine::Bitmap seen = PictureOfWindow();
  Coverage covered;
  // Four bytes make a pixel, the last of them its opacity. Anything less than half opaque counts
  // as not covered, which keeps soft edges and faint shadows out.
  for (size_t at = 0; at < seen.pixels.size(); at += 4) {
    if (seen.pixels[at + 3] < 128) continue;
    ++covered.pixels;
    for (int channel = 0; channel < 3; ++channel) covered.colour[channel] += seen.pixels[at + channel];
  }
  // With nothing covered the divisor is 1 and the colour stays 0, instead of a division by zero.
  covered.colour /= std::max(covered.pixels, 1.f);
  return covered;
}

// A window takes a while to build. That mustn't use up the time in which it is to be seen opening. What grows
// is the whole window with all that is in it, and nothing else of it is seen.
TEST_F(OpenWindowsTest, AreSeenToGrowAsAWhole) {
  ASSERT_TRUE(HasScreen());
  for (const std::function<void()>& open : AllWindows()) {
    const UI::Dialog* window = OpenAlone(open);
    if (!window || WindowMotion::FillsScreen(*window->object)) continue;
    SCOPED_TRACE(window->Name());
    // Sorted by the part of its size that the window has reached. Equal parts overwrite each
    // other, so the number of entries is the number of different sizes seen, and the last entry is
    // the largest.
    std::map<float, Coverage> sizes;
    // The first step stands for the time that building takes. If it counted as part of the
    // movement, the window would be at its full size at once and too few sizes would be seen.
    for (const double seconds : {1.2, 0.05, 0.05, 0.05, 0.05, 0.05, 0.05, 0.05}) {
      engine::Run::Get<engine::Engine>().Step(seconds);
      // Without a Growth the window has its full size, so it counts as 1.
      const auto* growth = window->object->Get<engine::Growth>();
      sizes[growth ? growth->part : 1] = CoveredByWindow();
    }
    EXPECT_GE(sizes.size(), 4u);
    const Coverage whole = sizes.rbegin()->second;
    for (const auto& [part, covered] : sizes) {
      // Width and height both shrink, so the area goes with the square: at half its size a window
      // covers a quarter of the pixels, and between 0.2 and 0.3 is accepted.
      EXPECT_NEAR(covered.pixels / whole.pixels, part * part, 0.05f);
      // At 0 nothing is covered, and there is no colour to compare. Otherwise the average has to
      // stay nearly the same, which it wouldn't if parts of the content came later.
      if (part > 0)
        EXPECT_LT(glm::distance(covered.colour, whole.colour), 20) << "at " << part << " of its size";
    }
  }
}

// Shade, blur and what makes room on the screen are a part of the window's movement: without it, the island
// is as it was. The signs over it fade with it, and take no step aside.
TEST_F(OpenWindowsTest, CoverTheIslandOnlyAsTheyGrow) {
  ASSERT_TRUE(HasScreen());
  const Group& mask = *person.Find("Mask/UIMask")->Get<Group>();
  const engine::Object& buttons = *engine::Run::Get<TheUI>().Screen()->object;
  const engine::Object& money =
      *engine::Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar)->object;
  // A group fades everything below it, so all parents are looked at and not only the part itself.
  const auto isWhole = [](const engine::Object* part) {
    for (; part; part = part->Parent())
      if (const auto* group = part->GetExact<Group>(); group && group->alpha < 1) return false;
    return true;
  };
  for (const std::function<void()>& open : AllWindows()) {
    const UI::Dialog* window = OpenAlone(open);
    if (!window || WindowMotion::FillsScreen(*window->object)) continue;
    SCOPED_TRACE(window->Name());
    // Taken before the first frame of the window, as what comes later is compared with it.
    const std::vector<Rect> signs = GameManager::BubbleModule().SignPlaces();
    std::vector<float> sizes;
    // Twelve steps of 0.04 make nearly half a second, time enough for the window to open.
    for (int frame = 0; frame < 12; ++frame) {
      engine::Run::Get<engine::Engine>().Step(0.04);
      EXPECT_EQ(GameManager::BubbleModule().SignPlaces(), signs);
      const float seen = CoveredByWindow().pixels;
      // Each picture has either some of the window in it, and its size is noted, or none, and then
      // shade, buttons and money must look as if no window were coming.
      if (seen > 0)
        sizes.push_back(seen);
      else
        EXPECT_TRUE(mask.alpha == 0 && isWhole(&buttons) && isWhole(&money)) << "in picture " << frame;
    }
    ASSERT_FALSE(sizes.empty());
    // The first sight of it has to be small. Otherwise it would have appeared at once instead of
    // growing.
    EXPECT_LT(sizes.front(), 0.25f * sizes.back());
    if (window->IfOpenShowDialogMask())
      EXPECT_TRUE(mask.alpha > 0.9f && engine::Run::Get<engine::Stage>().blurred);
  }
}

// A question is answered, and the window behind it is back: between the two there is always something.
// It goes on to the next window. A second one beside it would fade by itself.
TEST_F(OpenWindowsTest, HaveOneFrameEach) {
  for (const std::function<void()>& window : AllWindows()) {
    Show(window);
    const UI::Dialog* shown = GameManager::UIModule().GetTopDialog();
    // Stays empty when there is no dialog or it has no such images. front() is only asked for
    // inside the loop over the frames, so it has an entry then.
    std::vector<Rect> frames;
    if (shown)
      for (const Image* image : shown->object->GetAllInChildren<Image>())
        if (image->skin == "panel" || image->skin == "card") frames.push_back(image->GetBox().OnScreen());
    for (const Rect& frame : frames)
      EXPECT_TRUE(frames.front().Contains(frame.Center())) << shown->object->name;
  }
}

TEST_F(OpenWindowsTest, LeaveNoHoleBetweenOneAndTheNext) {
  ASSERT_TRUE(HasScreen());
  for (const std::function<void()>& open : AllWindows()) {
    UI::Dialog* window = OpenAlone(open);
    if (!window) continue;
    SCOPED_TRACE(window->Name());
    test.Play(0.5);
    // What the window covers by itself, before the question comes over it.
    const float whole = CoveredByWindow().pixels;
    ExtensionPopupDialog::ShowDialog(
        "Really?", 0, [](int, bool) {}, "A question");
    test.Play(0.5);
    UI::Dialog* question = GameManager::UIModule().GetTopDialog();
    // Where the question hasn't come to the top, there is no change from one to the other to look
    // at.
    if (question->Name() != "ExtensionPopupDialog") continue;
    // 70 percent of the smaller of the two: if the window covers 100,000 pixels and the picture
    // with the question 60,000, no picture may fall to 42,000.
    const float least = std::min(whole, CoveredByWindow().pixels) * 0.7f;
    question->Close();
    // Six steps of 0.05 look closely at the 0.3 seconds in which one goes and the other returns.
    for (int frame = 0; frame < 6; ++frame) {
      engine::Run::Get<engine::Engine>().Step(0.05);
      EXPECT_GT(CoveredByWindow().pixels, least) << frame;
    }
  }
}

// Its mark, its page and all that is on that.
TEST_F(OpenWindowsTest, ShowWhatBelongsToATabInOnePicture) {
  ASSERT_TRUE(HasScreen());
  int turned = 0;
  for (const std::function<void()>& window : AllWindows()) {
    Show(window);
    const UI::Dialog* shown = GameManager::UIModule().GetTopDialog();
    if (!shown) continue;
    SCOPED_TRACE(shown->Name());
    for (const Toggle* tab : shown->object->GetAllInChildren<Toggle>()) {
      const Vec2 at = Box::Of(tab->object)->OnScreen().Center();
      const Object* touched = Run::Get<Canvases>().Touched(at);
      // Only a tab that is off, belongs to a group and can be reached by a finger is worth a tap.
      // A toggle by itself is a switch and turns no page.
      if (tab->isOn || !tab->object->GetInParent<engine::ToggleGroup>() || touched != tab->object) continue;
      person.TapAt(at);
      // Painted right after the tap, then again when everything has had a second to settle. The
      // two should hardly differ.
      const engine::Bitmap first = PictureOfWindow();
      test.Play(1);
      const engine::Bitmap last = PictureOfWindow();
      int changed = 0;
      // Counts single colour values, not pixels. 640 * 360 * 4 gives 921,600, so fewer than 9,216
      // of them may differ by more than 60. That leaves room for small things that move by
      // themselves.
      for (size_t i = 0; i < first.pixels.size(); ++i)
        changed += std::abs(first.pixels[i] - last.pixels[i]) > 60;
      EXPECT_LT(changed, first.pixels.size() / 100) << PathOf(*tab->object);
      ++turned;
      // One tab for each window. The toggles were collected before the tap, and the page may have
      // changed since.
      break;
    }
  }
  EXPECT_GT(turned, 5);
}

// --- One tap too many costs nothing ---

// A button that spends something, or gives something away for good, takes a tap only once the player can have
// seen what it would do. Nothing that the other buttons do at once costs anything.
struct CostlyButtonsTest : OpenWindowsTest {
  void SetUp() override {
    // Plenty of everything, so that the buttons have something to spend and don't ask for what is
    // missing.
    server::ItemCounts gifts{{kExpKey, 100'000}, {kCoinKey, 1'000'000}, {kDiamondKey, 100'000}};
    for (const int id : {kWheat, kEgg, kBread}) gifts[id] = 50;
    Start(gifts);
    test.critic.Tolerate("isn't made now");  // the chosen decoration is another one each time
    // This SetUp takes the place of the one in OpenWindowsTest and has to fill its own list. The
    // store is added once for each of three kinds of goods.
    windows = AllWindows();
    std::ranges::copy(InnerWindows(), std::back_inserter(windows));
    for (const auto type : {ShopItemType::Default, ShopItemType::Gold, ShopItemType::NpcDevelop})
      windows.emplace_back([type] { RechargeStoreDialog::ShowDialog(false, type); });
  }

  // Unlike Show it plays nothing after opening, so a test can tap a button in the moment it
  // appears.
  void Open(const std::function<void()>& window) {
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
    window();
  }
  // Where a finger meets the button, if it does.
  std::optional<Vec2> PlaceOf(const std::string& path) const {
    // Nothing when the path leads nowhere or something else lies over the centre. Otherwise the
    // point at which a tap would arrive.
    const Object* button = person.Find(path);
    if (!button) return std::nullopt;
    const Vec2 at = Box::Of(button)->OnScreen().Center();
    const Object* touched = Run::Get<Canvases>().Touched(at);
    return touched && touched->IsChildOf(button) ? std::optional(at) : std::nullopt;
  }
  // One of each kind that is on the screen and takes taps.
  std::vector<std::string> Buttons(bool costly) {
    std::vector<std::string> paths;
    for (const engine::Canvas* canvas : Run::Get<engine::Canvases>().InOrder(true)) {
      for (const Button* button : canvas->object->GetAllInChildren<Button>()) {
        const std::string path = PathOf(*button->object);
        // Without its digits the path names a kind: "rows/1/buy" and "rows/2/buy" both become
        // "rows//buy", and only the first is tried.
        std::string kind = path;
        std::erase_if(kind, [](char sign) { return std::isdigit(sign); });
        // The insertion comes last, so a button that is covered or can't be tapped doesn't use up
        // its kind. A later window can still offer one that works.
        if (button->interactable && button->costs == costly && PlaceOf(path) && known.insert(kind).second)
          paths.push_back(path);
      }
    }
    return paths;
  }
  // Whether a tap there is taken by the button.
  bool TakesTap(const std::string& path, Vec2 at) {
    bool isTaken = false;
    // The subscription lasts as long as this variable, so it has to have a name and live until
    // after the tap. Comparing paths leaves out other buttons that might take the tap instead.
    const Subscription presses = Run::Get<ButtonPresses>().onDown.Subscribe(
        [&](const Button& button) { isTaken |= PathOf(*button.object) == path; });
    person.TapAt(at);
    return isTaken;
  }

  std::vector<std::function<void()>> windows;
  // Kinds that Buttons has already returned. It fills up over a whole test, so a kind is tried in
  // the first window that shows it. Every test starts with a new fixture and an empty set.
  std::set<std::string> known;
};

TEST_F(CostlyButtonsTest, TakeATapOnceTheyHaveBeenSeen) {
  int tried = 0;
  for (const auto& window : windows) {
    Open(window);
    test.Play(1.2);
    for (const std::string& path : Buttons(true)) {
      SCOPED_TRACE(path);
      // Opened anew, since the search has let the window settle and this is about the first moment
      // of the button.
      Open(window);
      // A button that was on the screen before has nothing to prove here, so only a new one must
      // refuse the first tap.
      const bool wasThere = person.Sees(path);
      if (!person.WaitUntil([&] { return PlaceOf(path).has_value(); }, 3)) continue;
      if (!wasThere) EXPECT_FALSE(TakesTap(path, *PlaceOf(path))) << "it has just appeared";
      test.Play(1.2);
      const Ref<Object> button = person.Find(path);
      if (!button || !PlaceOf(path)) continue;
      const Vec2 at = *PlaceOf(path);
      Box& box = *Box::Of(button);
      // Four ways in which something else comes to lie under the finger. Each leaves the button at
      // `at` in the end, so the same tap can be tried after every one of them.
      const std::pair<std::string_view, std::function<void()>> changes[] = {
          {"it has just moved there",
           [&] {
             const Vec2 place = box.Position();
             box.SetPosition(place + Vec2(0, 2 * box.Size().y));
             test.Play(1.2);
             box.SetPosition(place);
           }},
          {"it slides there",
           [&] {
             const Vec2 place = box.Position();
             // Starts one width to the side and comes closer by a twentieth of it in each frame,
             // then covers the last fifth at once. The tap follows a single frame later.
             for (float way = 1; way > 0.2f; way -= 0.05f) {
               box.SetPosition(place + Vec2(way * box.Size().x, 0));
               test.Frame();
             }
             box.SetPosition(place);
             test.Frame();
           }},
          {"it goes on with something else",
           [&] {
             // The number goes up with each button, so the topic is a new one each time. It also
             // counts how many buttons have been through the test.
             box.about = {"another", ++tried};
           }},
          {"a window has just gone that lay over it", [&] {
             QuitGameDialog::ShowDialog();
             test.Play(1.2);
             GameManager::UIModule().GetTopDialog()->Close();
             test.Play(0.1);
           }}};
      for (const auto& [what, change] : changes) {
        change();
        EXPECT_FALSE(TakesTap(path, at)) << what;
        // Lets the button recover, so that the next refusal is due to the next change alone. After
        // the last change these 0.9 seconds are also all it gets before it has to take the tap.
        test.Play(0.9);
      }
      EXPECT_TRUE(TakesTap(path, at));
    }
  }
  EXPECT_GT(tried, 10);
}

TEST_F(CostlyButtonsTest, AreAllThatSpendSomething) {
  // A reference, so it follows the player's goods. What is to be compared later needs a copy.
  const ItemCounts& counts = GameManager::PlayerData().Counts();
  int tried = 0;
  for (const auto& window : windows) {
    Open(window);
    test.Play(1.2);
    for (const std::string& path : Buttons(false)) {
      // The taps before may have closed the window or changed it, so each button gets a fresh one.
      Open(window);
      test.Play(1.2);
      const std::optional<Vec2> at = PlaceOf(path);
      if (!at) continue;
      const ItemCounts before = counts;
      const int coins = Count(kCoinKey);
      person.TapAt(*at);
      // A short time on purpose: it is about what the tap does at once, not about what follows
      // from it later.
      test.Play(0.3);
      ++tried;
      if (Count(kCoinKey) > coins) continue;  // whoever sells something is paid for it
      // Only goods that were there before are looked at. Anything new is a gain and can't have
      // been spent.
      for (const auto& [id, count] : before) EXPECT_GE(counts.Get(id), count) << path << " spends " << id;
    }
  }
  EXPECT_GT(tried, 100);
}

// It asked whether to buy what is missing, and gives away what has come.
TEST_F(CostlyButtonsTest, TakeNoTapThatWasForWhatIsMissing) {
  // SetUp gives 50 eggs, so a price of 60 leaves some missing.
  const ItemConf eggs{kEgg, 60};
  const auto tools = GameManager::StashModule().GetUpgradeCost(StashType::Crop);
  struct Case {
    std::string path;
    std::function<void()> open;
    std::vector<ItemConf> missing;
  };
  const Case cases[] = {
      {"Canvas/DialogParent/MaterialDialog/confirm",
       [&] { MaterialDialog::ShowDialog({.unitId = kBakery, .costs = {eggs}}); },
       {eggs}},
      {"Canvas/DialogParent/StashUpgradeDialog/upgrade",
       [] { StashUpgradeDialog::ShowDialog(StashType::Crop); }, tools},
  };
  for (const auto& [path, open, missing] : cases) {
    SCOPED_TRACE(path);
    Open(open);
    test.Play(1.2);
    const Button* button = person.Find(path)->Get<Button>();
    const Vec2 at = *PlaceOf(path);
    // As long as goods are missing, the button merely asks and is not marked as costly. The same
    // button changes its meaning when they arrive.
    EXPECT_FALSE(button->costs);
    server::ItemCounts goods;
    for (const ItemConf& one : missing) goods[one.id] = one.num;
    test.server.realm.Do([&] { server::GiveItems(ServerPlayer(), goods); });
    ASSERT_TRUE(person.WaitUntil([&] { return button->costs; }));
    // The finger was on its way to the question. A tap at that spot right after the change must
    // not pay, and 0.9 seconds later it may.
    EXPECT_FALSE(TakesTap(path, at));
    test.Play(0.9);
    EXPECT_TRUE(TakesTap(path, at));
  }
}

// The answer pays, and has to be seen. Whoever only opens the question takes taps as quickly as all others.
TEST_F(CostlyButtonsTest, AreNoneThatAskFirst) {
  const ItemCounts& counts = GameManager::PlayerData().Counts();
  for (const auto& window : windows) {
    Open(window);
    test.Play(1.2);
    for (const std::string& path : Buttons(true)) {
      Open(window);
      test.Play(1.2);
      const std::optional<Vec2> at = PlaceOf(path);
      if (!at) continue;
      // The window in which the button lies, if there is one. Only a different one on top
      // afterwards can be a question.
      const UI::Dialog* asked = GameManager::UIModule().GetTopDialog();
      const ItemCounts before = counts;
      person.TapAt(*at);
      test.Play(0.3);
      const UI::Dialog* top = GameManager::UIModule().GetTopDialog();
      // One kind of goods that has become fewer is enough. A button that pays and then opens a
      // window, with a reward for example, is rightly marked as costly.
      const bool spends =
          std::ranges::any_of(before, [&](const auto& item) { return counts.Get(item.first) < item.second; });
      // Fails only when a new window has come and nothing was paid, because then the button has
      // just asked and shouldn't make the player wait.
      EXPECT_TRUE(!top || top == asked || spends) << path << " opens " << top->Name();
    }
  }
}

}  // namespace
}  // namespace game
