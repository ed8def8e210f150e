// Dialogs that stop what can't go ahead yet, say why, and lead to the remedy.
#include "engine/platform/Window.h"
#include "engine/ui/Toggle.h"
#include "game/items/BuildConditionDialog.h"
#include "game/items/GetResourceDialog.h"
#include "game/items/PeopleConditionDialog.h"
#include "game/items/SlotExpansionDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/minigames/hub/island/IslandMaterialDialog.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/rules/ItemIds.h"
#include "game/ui/UIModule.h"
#include "game/ui/dialogs/UpdateVersionDialog.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Production.h"
#include "tests/Album.h"
#include "tests/Person.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Opens dialogs that hold the player up, each for a different reason, and checks what they say and
// what their buttons do. The fixture gives the account a bakery and plenty of coins and gems on
// the server, starts the game and closes whatever is open at home. Tests then show a dialog,
// mostly by calling it directly, run the game for a moment, and touch it through Person. Where
// something is bought, the amounts are noted before the dialog opens and compared after the tap.
class ConditionDialogTest : public testing::Test {
 protected:
  // The account must be complete before Start, so that the client loads it with the first state.
  // PlayToHome may bring up dialogs of its own, and these would lie over the ones under test.
  void SetUp() override {
    test.SignUp();
    test.server.realm.Do([&] {
      server::Player& player = test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()));
      auto& island = player.Edit<server::Island>();
      island.buildings[++island.lastId] = {.unit = kBakery, .cell = {53, 0, 66}};
      server::BeginProduction(player, island.lastId);
      server::GiveItems(player, {{kExpKey, 400}, {kCoinKey, 100000}, {kDiamondKey, 1000}});
    });
    test.game.Start();
    ASSERT_TRUE(test.PlayToHome());
    test.Play(1);
    GameManager::UIModule().CloseAllDialogs();
  }

  TestGame test;
  Album album;
  Person person{[this](double) { test.Frame(); }};
};

TEST_F(ConditionDialogTest, EachConditionSaysWhatIsMissing) {
  // Each row pairs a condition with the words and the picture it must produce. The rows about
  // workers and buildings have no number of people, so their third text is empty.
  const struct {
    BuildConditionDialogContext condition;
    const char *title, *description, *people, *icon;
  } cases[] = {
      {{.type = OperationType::PopulationNumber, .need = 20},
       "More people are needed",
       "People come when there are homes.",
       "People needed: 20",
       "Population"},
      {{.type = OperationType::PopulationCeiling, .need = 30},
       "No room for more people",
       "Community buildings bring people, too.",
       "People needed: 30",
       "Population_Limit"},
      {{.type = OperationType::NpcCondition, .npcs = NpcBuildingCondition({2, 302, 2})},
       "Workers are missing",
       "Maker: 2 of level 3 or higher (0/2)",
       "",
       "bread"},
      {{.type = OperationType::BuildCondition, .need = kBakery},
       "Not yet",
       "First build: Bakery",
       "",
       "bakery"},
  };
  for (const auto& [condition, title, description, people, icon] : cases) {
    bool isSure = false;
    // The table is constant, so the callback is added to a copy.
    BuildConditionDialogContext context = condition;
    // The callback refers to isSure, which lives for one round only. It closes the dialogs itself,
    // so nothing that holds the reference stays on the screen for the next row.
    context.onSure = [&isSure] {
      isSure = true;
      GameManager::UIModule().CloseAllDialogs();
    };
    BuildConditionDialog::ShowDialog(context);
    test.Play(1);
    album.Add(title);
    EXPECT_EQ(person.Read("BuildConditionDialog/title"), title);
    EXPECT_EQ(person.Read("BuildConditionDialog/description"), description);
    EXPECT_EQ(person.Find("BuildConditionDialog/population")->Get<Text>()->text, people);
    EXPECT_EQ(person.Find("BuildConditionDialog/icon")->Get<Image>()->sprite, icon);
    EXPECT_TRUE(person.Tap("BuildConditionDialog/confirm"));
    EXPECT_TRUE(isSure);
    test.Play(1);
  }
}

TEST_F(ConditionDialogTest, TooFewPeopleLeadToMoreHomes) {
  PeopleConditionDialog::ShowDialog();
  test.Play(1);
  album.Add("people");
  ASSERT_TRUE(person.Tap("PeopleConditionDialog/go"));
  test.Play(1);
  EXPECT_FALSE(person.Sees("PeopleConditionDialog"));
  const auto* store = GameManager::UIModule().FindDialog<BuildStoreDialog>();
  ASSERT_TRUE(store);
  // Tab 4 is the one from which the farm tests buy their house.
  EXPECT_TRUE(store->tab[4]->isOn) << "homes";
}

TEST_F(ConditionDialogTest, OneMoreSlotIsPaidOnceThePlayerIsSure) {
  const Uid bakery = engine::Run::Get<BuildDataManager>().GetUnits(kBakery)[0]->uid;
  // Asks again on each call, so the same lambda gives the count before the offer, while it is open
  // and after it is paid.
  const auto slots = [&] { return GameManager::BuildTimeManager().GetProduct(bakery)->slotCount; };
  const int before = slots();
  // The price comes from the same module that extends the slots, so the test holds whatever the
  // price is and whichever item pays it.
  const ItemConf price = ProductModule::GetSlotOffer(bakery).price;
  const int held = GameManager::PlayerData().GetItemNum(price.id);
  GameManager::productModule().ExtendWaitSlot(bakery);
  test.Play(1);
  album.Add("slot");
  // Asking for the slot only opens the offer. With two slots it must still be two here, and three
  // only after the tap on ok.
  EXPECT_EQ(slots(), before);
  ASSERT_TRUE(person.Tap("SlotExpansionDialog/ok"));
  test.Play(1);
  EXPECT_EQ(slots(), before + 1);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(price.id), held - price.num);
}

TEST_F(ConditionDialogTest, AnOfferMayDoWithoutAPicture) {
  // The offer names a price and a type but no picture, and the icon must then be hidden.
  SlotExpansionDialog::ShowDialog({.price = {kDiamondKey, 3}, .popupType = PopupType::Feed});
  test.Play(1);
  EXPECT_FALSE(person.Sees("SlotExpansionDialog/icon"));
  album.Add("slot-plain");
}

TEST_F(ConditionDialogTest, OneMissingThingIsSoldAtOnce) {
  constexpr int kWanted = 5;
  const int held = GameManager::PlayerData().GetItemNum(kWheat), gems = GameManager::PlayerData().Diamond();
  // The dialog gets both the missing amount and the total: a player with 6 wheat lacks 5 of 11.
  GetResourceDialog::ShowDialog(kWheat, kWanted, held + kWanted);
  test.Play(1);
  album.Add("resource");
  // The price is read from the button as the player sees it, and exactly this many gems must be
  // gone afterwards. std::stoi throws if there is no number at its start.
  const int price = std::stoi(person.Read("GetResourceDialog/cost/costText"));
  ASSERT_TRUE(person.Tap("GetResourceDialog/buyButton"));
  test.Play(2);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kWheat), held + kWanted);
  EXPECT_EQ(GameManager::PlayerData().Diamond(), gems - price);
}

TEST_F(ConditionDialogTest, OfMaterialCoinsOnlyTheMissingOnesAreSoldAndCountAtOnce) {
  const int held = GameManager::PlayerData().GetItemNum(kMaterialCoinKey);
  // The call names the whole amount needed, and the popup must work out the gap: with 40 coins
  // held, 50 are needed and 10 are offered.
  MissingResources::MissingResourcesJump(kMaterialCoinKey, held + 10);
  test.Play(1);
  EXPECT_EQ(person.Read("OrderMaterialPopup/items/0/count"), "10");
  ASSERT_TRUE(person.Tap("OrderMaterialPopup/buy"));
  // Checked right after the tap, before the test plays on, as the coins must count at once. The
  // same check two seconds later makes sure that they aren't added a second time.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kMaterialCoinKey), held + 10);
  test.Play(2);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kMaterialCoinKey), held + 10);
}

// The activity sends the request that finishes the building, with what was bought for it.
TEST_F(ConditionDialogTest, TheIslandActivityBuysItsMaterialsItself) {
  // Declared before the subscription, whose callback writes to it, so it is destroyed after the
  // subscription.
  std::vector<ItemConf> bought;
  IslandModule& island = GameManager::IslandModule();
  test.critic.Expect("construction not found id:7");  // nothing stands there
  const auto paid =
      island.OnGoodsStateChangedAction.Subscribe([&](int id, const std::vector<ItemConf>& goods) {
        EXPECT_EQ(id, 7);
        bought = goods;
      });
  const int held = GameManager::PlayerData().GetItemNum(kWheat);
  // The wheat is two short, the egg needs nothing and the milk is missing altogether, so just two
  // wheat and three milk are to be bought. The callback fails the test if the dialog calls it.
  IslandMaterialDialog::ShowDialog(7, {{kWheat, held + 2}, {kEgg, 0}, {kMilk, 3}}, [] { FAIL(); });
  test.Play(1);
  album.Add("island");
  ASSERT_TRUE(person.Tap("IslandMaterialDialog/confirm"));
  test.Play(1);
  ASSERT_TRUE(person.Tap("OrderMaterialPopup/buy"));
  test.Play(1);
  EXPECT_THAT(bought, testing::ElementsAre(ItemConf{kWheat, 2}, ItemConf{kMilk, 3}));
  // What was bought goes to the activity and not into the player's store, so the wheat count stays
  // as it was.
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kWheat), held);
  EXPECT_FALSE(person.Sees("IslandMaterialDialog"));
}

TEST_F(ConditionDialogTest, ThereIsNoWayPastANewerVersion) {
  const Window& window = engine::Run::Get<Window>();
  UpdateVersionDialog::ShowDialog(200);
  test.Play(1);
  album.Add("version");
  // A touch near the corner of the window must neither dismiss the dialog nor close the game.
  person.TapAt({20, 20});
  test.Play(1);
  EXPECT_TRUE(person.Sees("UpdateVersionDialog"));
  EXPECT_FALSE(window.WantsToClose());
  ASSERT_TRUE(person.Tap("UpdateVersionDialog/confirm"));
  // Confirming asks the window to close, and that is the only way on which this dialog offers
  // here.
  EXPECT_TRUE(window.WantsToClose());
}

}  // namespace
}  // namespace game
