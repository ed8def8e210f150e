// A window that is open while the language changes, or while goods arrive, says the same as one that is
// opened afterwards.
// A new window gets a line in this test, or in Windows.cpp if players open it from home.
#include <gmock/gmock.h>

#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "game/account/login/BindAccountDialog.h"
#include "game/account/login/DeleteAccountDialog.h"
#include "game/account/login/OptionDialogs.h"
#include "game/account/login/QuitGameDialog.h"
#include "game/config/language/LanguageManager.h"
#include "game/events/RewardDialogs.h"
#include "game/events/leagues/GuildLeagueMatchDialog.h"
#include "game/events/wheel/ResourceWheelUI.h"
#include "game/guild/clan/HelpItemDialog.h"
#include "game/guild/page/ExampleController.h"
#include "game/guild/views/PlayerInfoDialog.h"
#include "game/items/BuildConditionDialog.h"
#include "game/items/CommonRewardDialog.h"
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
#include "game/player/warehouse/StashUpTipDialog.h"
#include "game/production/decorations/DecorationFactoryDialog.h"
#include "game/production/decorations/DecorationSelectFactoryDialog.h"
#include "game/production/decorations/DecorativeIllustrationsDialog.h"
#include "game/production/factories/PoolDialogs.h"
#include "game/production/fields/PlantPanel.h"
#include "game/socialsdk/WSUtils.h"
#include "game/ui/UIModule.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/production/Workshop.h"
#include "tests/game/ui/Windows.h"

namespace game {
namespace {

struct OpenWindowsTest : Workshop {
  static std::vector<std::function<void()>> AllWindows();
  // Alone on the screen; returns what it says.
  std::multiset<std::string> Show(const std::function<void()>& window);
  void SetUp() override {
    Start();
    // The store's decorations scroll to what is new, until all of it has been shown.
    for (int time = 0; time < 2; ++time) Show([] { BuildStoreDialog::ShowDialog(BuildingType::Garnish); });
  }
};

const BaseUI* Top() {
  const UIModule& ui = GameManager::UIModule();
  const BaseUI* dialog = ui.GetTopDialog();
  return dialog ? dialog : ui.GetTopUIFrame();
}

// All that can be read in the window on top.
std::multiset<std::string> Words() {
  std::multiset<std::string> words;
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

std::vector<std::function<void()>> OpenWindowsTest::AllWindows() {
  std::vector<std::function<void()>> windows = HomeWindows();
  const std::function<void()> others[] = {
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

std::multiset<std::string> OpenWindowsTest::Show(const std::function<void()>& window) {
  GameManager::UIModule().CloseAllUIDialogAndFrame();
  window();
  test.Play(1.2);
  return Words();
}

TEST_F(OpenWindowsTest, FollowTheLanguage) {
  const std::vector<std::function<void()>> windows = AllWindows();
  for (size_t i = 0; i < windows.size(); ++i) {
    LanguageManager::SelectLang("en");
    const auto english = Show(windows[i]);
    SCOPED_TRACE(Top() ? Top()->object->name : fmt::format("no window {}", i));
    LanguageManager::SelectLang("zh");
    test.Frame();
    const auto switched = Words();
    album.Add(fmt::format("zh-{:02}", i));
    EXPECT_NE(switched, english);
    EXPECT_THAT(switched, testing::ContainerEq(Show(windows[i])));
    const BaseUI* shown = Top();
    person.PressBack();
    test.Play(1);
    EXPECT_NE(Top(), shown) << "the back key closes it";
  }
}

TEST_F(OpenWindowsTest, CountWhatArrives) {
  server::ItemCounts goods;
  for (const int id : {kWheat, kEgg, kBread, Feed(), kCoinKey, kDiamondKey}) goods[id] = 7;
  for (const std::function<void()>& window : AllWindows()) {
    Show(window);
    SCOPED_TRACE(Top() ? Top()->object->name : "no window");
    Give(goods);
    test.Play(1.5);  // until the numbers have counted up
    const auto before = Words();
    EXPECT_THAT(before, testing::ContainerEq(Show(window)));
  }
}

}  // namespace
}  // namespace game
