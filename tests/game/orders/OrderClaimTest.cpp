// Wherever goods are used up, the player reads that an order which could be sent needs them.
#include "game/items/OrderClaim.h"

#include <regex>

#include "game/map/BuildDataManager.h"
#include "game/npc/NpcModule.h"
#include "game/npc/ui/NpcTaskDialog.h"
#include "game/orders/AddGoodsDialog.h"
#include "game/orders/HarborDialog.h"
#include "game/orders/OrderPromises.h"
#include "game/orders/PlaneDialog.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/production/decorations/DecorationSelectFactoryDialog.h"
#include "game/production/factories/AnimalDialog.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/tasks/TaskInfo.h"
#include "game/tasks/TaskSources.h"
#include "game/ui/Words.h"
#include "server/Directory.h"
#include "server/features/Visitors.h"
#include "server/social/Friendships.h"
#include "tests/game/npc/Villagers.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

// Checks the sign "claim", which warns that using goods would cost the player something else that
// needs them. The tests rewrite what orders ask for, set the stock to just above or below a limit,
// open a window and see whether the sign is there and what it says. Visitor waits for a villager
// with a wish and remembers that wish for the test that builds orders from the stock. Signs and
// Hidden measure whether a sign covers the words or pictures of its window. Windows are closed
// after each case, so that the next one starts from the home screen.
class OrderClaimTest : WithPeople, public Trader {
 protected:
  // One that wishes for wheat.
  std::string Visitor() {
    // A visitor comes in his own time, so the game is played until one shows a wish.
    EXPECT_TRUE(test.PlayUntil([] { return !TaskSources::ShownNpcTasks().empty(); }, 200));
    const ws::TaskCommonInfo& wish = *TaskSources::ShownNpcTasks().front();
    // So much is left that no workshop lacks it: its claim would show, too.
    Have(ConditionOf(wish).condneedid(), ConditionOf(wish).condneednum() + kPlenty);
    // Kept because the order that claims the whole stock must include these goods, too.
    visitorsWish_ = {ConditionOf(wish).condneedid(), ConditionOf(wish).condneednum()};
    return NpcVisitors::GetNpcByTaskId(wish.taskid());
  }

  // The golden signs in the window that say something. Those with a mere number lie on their picture's
  // corner.
  static std::vector<const Object*> Signs(const Object& window) {
    std::vector<const Object*> signs;
    window.ForEach<Text>([&](const Text* text) {
      const auto* plate = text->object->Parent()->Get<Image>();
      // The gold skin may be on the text itself or on the image right around it; anything else
      // gives null and is passed over.
      const Object* sign = text->skin == kSign             ? text->object
                           : plate && plate->skin == kSign ? plate->object
                                                           : nullptr;
      // Tags are cut out first, or the letters inside them would count as words.
      const std::string words = std::regex_replace(text->text.Str(), std::regex("<[^>]*>"), "");
      // More than two letters are needed: "X6" has one and is passed over, "5 wanted for" has
      // nine. The cast to unsigned char is there because isalpha is undefined for negative values.
      if (sign && std::ranges::count_if(words, [](unsigned char c) { return std::isalpha(c); }) > 2)
        signs.push_back(sign);
      return true;
    });
    return signs;
  }

  // How much of the window's words and pictures lies under that sign, as a part of it.
  static float Hidden(const Object& window, const Object& sign) {
    constexpr float kLargestPicture = 200;  // of goods and prizes
    const Rect place = Box::Of(&sign)->OnScreen();
    // Collects the places of words and of smaller pictures in a view, and measures how much of
    // them the sign's rectangle covers. Images without a sprite draw no picture, and very tall
    // ones are backgrounds, so neither counts.
    const auto under = [&](const Object& view) {
      std::vector<Rect> parts;
      AddWords(view, parts);
      view.ForEach<Image>([&](const Image* image) {
        const Rect picture = image->GetBox().OnScreen();
        if (!image->sprite.empty() && picture.height < kLargestPicture) parts.push_back(picture);
        return true;
      });
      return HiddenWords(place, parts);
    };
    // The sign is part of the window, so its own words and pictures are subtracted. Dividing by
    // its area makes the result a share: 1000 under the window, 600 of them the sign's own, on an
    // area of 5000 give 0.08.
    return (under(window) - under(sign)) / (place.width * place.height);
  }

  static constexpr int kPlenty = 40;
  static constexpr std::string_view kSign = "pill/gold";
  ItemConf visitorsWish_;
};

TEST_F(OrderClaimTest, EveryPlaceThatTakesGoodsTellsThatAnOrderCouldBeSentWithThem) {
  const std::string visitor = Visitor();
  Have(kWheat, kPlenty);
  // Each plane and ship needs a little wheat, so that their own windows are places that use goods
  // as well.
  for (const OrderType type : {OrderType::Plane, OrderType::Train})
    for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(type))
      Asking(*order, {{kWheat, 1}});
  const ws::UserOrderInfo plane = Order(OrderType::Plane, 0), ship = Order(OrderType::Train, 0);

  // Each entry opens its window afresh, as it is called once for every order below.
  const std::pair<const char*, std::function<void()>> places[] = {
      {"recipe",
       [] { AnimalDialog::ShowDialog(engine::Run::Get<BuildDataManager>().GetUnits(kBakery).front()->uid); }},
      {"stall", [] { AddGoodsDialog::ShowDialog({}, StashType::Crop); }},
      {"warehouse",
       [this] {
         StashDialog::ShowDialog(StashType::Crop);
         Tap("StashDialog/grid/0/cell");
       }},
      {"decoration",
       [] {
         DecorationSelectFactoryDialog::ShowDialog({kTree, 60, 1, {{kWheat, 2}}});
       }},
      {"visitor", [&] { NpcTaskDialog::ShowDialog(visitor); }},
      {"plane", [&] { PlaneDialog::ShowDialog(OrderPanelType::Self, plane.orderid()); }},
      {"all crates", [] { HarborDialog::ShowDialog(HarborPanelType::Self); }},
      {"ship",
       [this] {
         HarborDialog::ShowDialog(HarborPanelType::Self);
         Tap("crate0/button");
       }},
  };
  // The order asks for the full stock of the wished goods and of every crop, so using even one of
  // them anywhere would spoil it.
  std::vector<server::OrderGoods> all{{visitorsWish_.id, Count(visitorsWish_.id)}};
  for (const ItemConf& crop : GameManager::PlayerData().GetProductList(StashType::Crop))
    if (crop.id != visitorsWish_.id) all.push_back({crop.id, Count(crop.id)});
  std::vector<server::OrderGoods> more = all;  // can't be sent, whatever is kept for it
  ++more.front().count;
  // Only the first order is in danger. The second lacks one piece and cannot be sent anyway; the
  // third needs 1 wheat of 40, which leaves enough for every window.
  const std::pair<bool, std::vector<server::OrderGoods>> orders[] = {
      {true, all}, {false, more}, {false, {{kWheat, 1}}}};
  for (const auto& [isWanted, goods] : orders) {
    // This is the second plane order, because the plane window shows the first, and the claim must
    // come from another order.
    Asking(Order(OrderType::Plane, 1), goods);
    for (const auto& [place, open] : places) {
      SCOPED_TRACE(place);
      open();
      test.Play(1);
      EXPECT_EQ(person.Sees("claim"), isWanted);
      const Object& window = *GameManager::UIModule().GetTopDialog()->object;
      for (const Object* sign : Signs(window))  // the harbor has words under the card of a crate
        EXPECT_LT(Hidden(window, *sign), 0.1f) << PathOf(*sign);
      album.Add(fmt::format("claim-{}-{}", place, isWanted));
      GameManager::UIModule().CloseAllUIDialogAndFrame();
      test.Play(0.5);
    }
  }
}

TEST_F(OrderClaimTest, AWorkshopThatCouldBeginKeepsItsGoodsByTheSameRule) {
  constexpr int kAsked = 5;
  // Asks for more wheat than there will be, so that no other order can be sent and raise a claim
  // of its own.
  for (const OrderType type : {OrderType::Plane, OrderType::Train})
    for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(type))
      Asking(*order, {{kWheat, 1000}});
  // Empties the stores, so that the wheat set below is all there is to work with.
  for (const StashType type : {StashType::Crop, StashType::Product})
    for (const ItemConf& goods : GameManager::PlayerData().GetProductList(type)) Have(goods.id, 0);
  const ws::UserOrderInfo order = Order(OrderType::Plane, 0);
  Asking(order, {{kWheat, kAsked}});
  // Takes the first ingredient of bread to be the wheat, and its amount to be what one loaf needs.
  const int forBread = ItemInfo::GetItemCostList(kBread).front().num;
  // If a loaf took 3 wheat, the stocks would be 8, 7 and 4. Sending the order for 5 leaves 3 of 8,
  // enough for bread; it leaves 2 of 7, too few; and with 4 it cannot be sent, so nothing is taken
  // from the bakery.
  const std::tuple<int, bool, const char*> stocks[] = {
      {kAsked + forBread, false, "enough for both"},
      {kAsked + forBread - 1, true, "no bread can be made then"},
      {kAsked - 1, false, "the order can't be sent"}};
  for (const auto& [held, isWanted, why] : stocks) {
    Have(kWheat, held);
    PlaneDialog::ShowDialog(OrderPanelType::Self, order.orderid());
    test.Play(1);
    ASSERT_EQ(person.Sees("claim"), isWanted) << why;
    // The sign names the full need of the bakery, not the part that would be missing.
    if (isWanted) EXPECT_EQ(person.Read("claim/label"), fmt::format("Bakery needs {}", forBread));
    if (isWanted) Picture("claim-workshop");
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
  }
}

TEST_F(OrderClaimTest, TheSignOnAnOrderTellsWhatTheOtherIsSentFor) {
  constexpr int kAsked = 5, kShovel = 3406;
  for (const OrderType type : {OrderType::Plane, OrderType::Train})
    for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(type))
      Asking(*order, {{kWheat, 1000}});
  // Nine wheat suffice for either order of 5 but not for both: sending one leaves 4.
  Have(kWheat, 2 * kAsked - 1);
  const int64_t chosen = Order(OrderType::Plane, 0).orderid(), other = Order(OrderType::Plane, 1).orderid();
  test.server.realm.Do([&] {
    server::EditOrder(ServerPlayer(), other).rewards = {{kShovel, 6}, {kCoinKey, 100}};
  });
  for (const int64_t order : {chosen, other})
    Asking(*GameManager::OrderManager().GetOrderById(order), {{kWheat, kAsked}});
  PlaneDialog::ShowDialog(OrderPanelType::Self, chosen);
  test.Play(1);
  EXPECT_EQ(person.Read("claim/label"), "5 wanted for");
  // Of the two rewards, the sign shows the six of kShovel and not the hundred coins.
  EXPECT_EQ(person.Find("claim/payIcon")->Get<Image>()->sprite, ItemArt::GetItemSprite(kShovel));
  EXPECT_EQ(person.Read("claim/payText"), "6");
  Picture("claim-pay");
}

TEST_F(OrderClaimTest, WhatIsPromisedToAFriendIsKeptThoughSomeIsYetToBeMade) {
  constexpr int kPromised = 5, kCaptain = 90002, kBaker = 90003;
  test.server.realm.Do([&] {
    for (const int id : {kCaptain, kBaker}) server::Befriend(test.server.realm, ServerPlayer().id, id);
  });
  // The friendships were made on the server, and the client needs the friends before it can name
  // one on a sign.
  GameManager::FriendsDataManager().RefreshAllFriendInfo();
  test.Play(2);
  for (const OrderType type : {OrderType::Plane, OrderType::Train})
    for (const ws::UserOrderInfo* order : GameManager::OrderManager().GetOrderList(type))
      Asking(*order, {{kWheat, 1000}});
  Asking(Order(OrderType::Plane, 0), {{kWheat, 1}});
  // The baker gets hers, too. The captain's order happens to have the number of the player's own.
  const int64_t number = Order(OrderType::Plane, 0).orderid(), until = DateUtil::NewDate() + 3600;
  OrderPromises::Add({std::to_string(kBaker), 1, 0, until, {{kWheat, 1}}});
  // Shares its number with the player's own order on purpose: the promise must not be taken for
  // the order in the window and left out.
  OrderPromises::Add({std::to_string(kCaptain), number, 0, until, {{kWheat, kPromised}}});
  const std::string words = "5 promised to " + server::GetPerson(test.server.realm, kCaptain).name;
  // The order takes 1 wheat and the promises need 5 and 1. Of 7 wheat 6 remain, which is enough;
  // of 6 only 5 remain. With 2 the captain's promise cannot be met yet, but it still claims what
  // there is, unlike an order that cannot be sent.
  for (const auto& [held, isWanted] : {std::pair(kPromised + 2, false), {kPromised + 1, true}, {2, true}}) {
    Have(kWheat, held);
    PlaneDialog::ShowDialog(OrderPanelType::Self, Order(OrderType::Plane, 0).orderid());
    test.Play(1);
    ASSERT_EQ(person.Sees("claim"), isWanted) << held;
    if (isWanted) EXPECT_EQ(person.Read("claim/label"), words);
    Picture(fmt::format("claim-promise-{}", held));
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
  }
}

TEST_F(OrderClaimTest, AVisitorsPayIsToldBesideThatOfOrders) {
  constexpr int kShovel = 3406;
  const std::string npcId = Visitor();
  // Gives the visitor's coins something to be compared with: an order for the same goods.
  Asking(Order(OrderType::Plane, 0), {{kWheat, 10}});
  const std::tuple<const char*, int, ItemConf, std::string> offers[] = {
      {"generous", 3, {kCoinKey, 900}, "more coins than orders"},
      {"poor", 3, {kCoinKey, 1}, "fewer coins than orders"},
      {"tool", 3, {kShovel, 1}, "You have 4"}};
  // The offer of a tool is judged by how many the player owns, and this is the 4 in the expected
  // words.
  Have(kShovel, 4);
  for (const auto& [name, wheat, pay, words] : offers) {
    SCOPED_TRACE(name);
    // The two are named anew in the capture because not every compiler lets a lambda capture
    // structured bindings directly.
    test.server.realm.Do([&, wheat = wheat, pay = pay] {
      // Overwrites the wish of the first waiting visitor, so one must be waiting on the server.
      ServerPlayer().Edit<server::Visitors>().waiting.begin()->second = {{kWheat, wheat}, pay};
      // Without this the client would go on showing the wish from before.
      server::TellVisitors(ServerPlayer());
    });
    test.Play(1);
    NpcTaskDialog::ShowDialog(npcId);
    test.Play(1);
    EXPECT_THAT(person.Read("NpcTaskDialog/meritText"), testing::HasSubstr(words));
    album.Add(fmt::format("visitor-pays-{}", name));
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(0.5);
  }
}

}  // namespace
}  // namespace game
