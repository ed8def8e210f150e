// Bubbles that explain what the player has touched.
#include "engine/ui/Group.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/CommonItemBubble.h"
#include "game/orders/HarborSlotBubble.h"
#include "game/orders/OrderManager.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/scene/hud/PeopleInfoBubble.h"
#include "game/ui/bubbles/CommonInfoBubble.h"
#include "game/ui/bubbles/UIBubbleBase.h"
#include "tests/engine/ui/Touch.h"
#include "tests/game/ui/AtHome.h"

namespace game {
namespace {

using Side = CommonBaseBubble::Side;

// Target makes something to touch, and Explain opens a bubble of the wanted kind for it and lets
// it settle for a second. Explain returns a Ref, since a bubble may be closed and gone while the
// test still holds it.
class UIInfoBubbleTest : public AtHome {
 protected:
  // Makes an object at this share of the screen's width and height.
  Object& Target(Vec2 place = Vec2(0.5f)) {
    Box* box = Box::Create("target", canvas->object);
    box->Hang(place, {0, 0}, {100, 100});
    box->object->Add<Image>()->sprite = "wheat";
    box->object->Add<Blocker>();
    return *box->object;
  }
  template <class T, class... Data>
  Ref<T> Explain(Object& target, Data... data) {
    T* bubble = CommonBaseBubble::CreateBubble<T>(target);
    bubble->SetBubbleData(data...);
    test.Play(1);
    return bubble;
  }
};

// Each case names the place of the target, the side asked for and the way the bubble must really
// lie. In the middle and at the lower left the asked side is kept. At the upper right Up turns
// into below, and at the lower right Right turns into left, since there is no room.
TEST_F(UIInfoBubbleTest, ItStandsBesideItsTargetAndInsideTheScreen) {
  const struct {
    Vec2 place;
    Side asked;
    Vec2 way;
  } kCases[] = {{{0.5f, 0.5f}, Side::Up, {0, 1}},    {{0.5f, 0.5f}, Side::Down, {0, -1}},
                {{0.5f, 0.5f}, Side::Left, {-1, 0}}, {{0.5f, 0.5f}, Side::Right, {1, 0}},
                {{0, 0}, Side::Up, {0, 1}},          {{1, 1}, Side::Up, {0, -1}},
                {{1, 0}, Side::Right, {-1, 0}}};
  const Vec2 window = Run::Get<Canvases>().Window();
  for (const auto& [place, asked, way] : kCases) {
    SCOPED_TRACE(fmt::format("side {} at {},{}", int(asked), place.x, place.y));
    Object& target = Target(place);
    auto* bubble = CommonBaseBubble::CreateBubble<CommonInfoBubble>(target, asked);
    bubble->SetBubbleData(
        {"Straw hat", "It keeps the sun off whoever works in the fields all day long.", 564});
    test.Play(0.3);
    const Rect own = PlaceOf(bubble->object), other = PlaceOf(&target);
    EXPECT_FALSE(own.Overlaps(other));
    // Positive when the bubble's centre lies the expected way from the target. For a way of {0,
    // -1} its centre has to be lower, as y grows upwards.
    EXPECT_GT(glm::dot(own.Center() - other.Center(), way), 0);
    EXPECT_TRUE(own.x > 0 && own.y > 0 && own.Right() < window.x && own.Top() < window.y);
    // The long sentence has to wrap at 464 instead of widening the bubble, and the description
    // must begin below the title.
    EXPECT_LE(Box::Of(bubble->desText->object)->Size().x, 464);
    EXPECT_LE(PlaceOf(bubble->desText->object).Top(), PlaceOf(bubble->titleText->object).y);
  }
  Album::Add("bubble-sides");
}

// By default a touch on the bubble itself closes it. Without clickMode that touch is ignored and
// one elsewhere closes it, while sliderMode closes it as soon as the finger lifts, even on the
// bubble.
TEST_F(UIInfoBubbleTest, WhatClosesItDependsOnItsMode) {
  Object& target = Target();
  Ref<CommonItemBubble> bubble = Explain<CommonItemBubble>(target, kWheat);
  person.Tap("CommonItemBubble");
  EXPECT_FALSE(person.Sees("CommonItemBubble")) << "touched itself";

  bubble = Explain<CommonItemBubble>(target, kWheat);
  bubble->clickMode = false;
  person.Tap("CommonItemBubble");
  // The Ref is still set, so the tap on the bubble has not closed it; the next tap, outside, has
  // to.
  ASSERT_TRUE(bubble);
  person.TapAt({900, 300});
  EXPECT_FALSE(person.Sees("CommonItemBubble")) << "touched the island";

  bubble = Explain<CommonItemBubble>(target, kWheat);
  bubble->clickMode = false;
  bubble->sliderMode = true;
  person.Tap("CommonItemBubble");
  EXPECT_FALSE(person.Sees("CommonItemBubble")) << "the finger has lifted";

  bubble = Explain<CommonItemBubble>(target, kWheat);
  target.Destroy();
  test.Play(0.1);
  EXPECT_FALSE(person.Sees("CommonItemBubble")) << "nothing is left to explain";
}

// Places the targets in two rows of three, apart from each other, and checks what differs between
// the kinds.
TEST_F(UIInfoBubbleTest, EachKindHasItsOwnWordsForAnItem) {
  const auto text = [](const char* key) { return LanguageHelper::Text(key).Str(); };
  const auto home = Explain<CommonItemBubble>(Target({0.15f, 0.6f}), kFarmhouse);
  // A house shows its building panel in place of the description. std::stoi throws if the number
  // of people isn't a number.
  EXPECT_TRUE(home->buildInfo->Active() && !home->desText->object->Active());
  EXPECT_GT(std::stoi(home->peopleText->text), 0);
  EXPECT_EQ(Explain<CommonItemBubble>(Target({0.5f, 0.6f}), 107)->nameText->text, text("bp_buff_ui_title"));
  // The ending depends on the item: a count of 3 is written as +3 for 707, while 10 is written as
  // 10% for 107.
  EXPECT_EQ(Explain<PassRewardBubble>(Target({0.85f, 0.6f}), ItemConf{707, 3})->desText->text,
            text("bp_buff_707") + " +3");
  EXPECT_EQ(Explain<PassRewardBubble>(Target({0.15f, 0.2f}), ItemConf{107, 10})->desText->text,
            text("bp_buff_107") + " 10%");
  // The button that leads to an item's source is hidden for the card and shown for wheat.
  EXPECT_FALSE(Explain<SourceItemBubble>(Target({0.5f, 0.2f}), kNpcCardKey)->sourceJumpBtn->object->Active());
  EXPECT_TRUE(Explain<SourceItemBubble>(Target({0.85f, 0.2f}), kWheat)->sourceJumpBtn->object->Active());
  Album::Add("bubble-kinds");
}

TEST_F(UIInfoBubbleTest, APressOnItsButtonLeavesItOpenForTheClick) {
  Explain<SourceItemBubble>(Target(), kWheat);
  int dialogsClosed = 0;
  const Subscription heard = GameManager::UIModule().CloseAllDialogAction.Subscribe([&] { ++dialogsClosed; });
  // Hold presses and then lifts. If the press already closed the bubble, the button would be gone
  // before the click and no dialogs would be closed.
  EXPECT_TRUE(person.Hold("SourceItemBubble/sourceJumpBtn", 0.2));
  EXPECT_GT(dialogsClosed, 0) << "the way to the fields is cleared";
  EXPECT_FALSE(person.Sees("SourceItemBubble"));
}

// Stands in for a real slot: it reports a fixed 14, which the bubble must show, and counts how
// often loading was asked for.
struct CargoSlot : TrainSlotBase {
  int GetExeNumber() const override { return 14; }
  void OnStowageClick() override { ++loaded; }
  int loaded = 0;
};

TEST_F(UIInfoBubbleTest, ACargoSlotTellsWhatIsShortAndIsLoadedFromItsBubble) {
  Object& anchor = Target();
  auto* slot = anchor.Add<CargoSlot>();
  constexpr int64_t kShip = 7;
  ws::PushForOrderInfo ships;
  ws::UserOrderInfo& ship = *ships.add_userorderinfolist();
  // The assignment replaces the whole order, so the slot has to be added after it or it would be
  // lost. The bubble is opened with the same order id, which the order manager must know by then.
  ship = ws::UserOrderInfo({.orderid = kShip, .ordertype = int(OrderType::Train)});
  ship.add_slots();
  GameManager::OrderManager().OnPushAllOrderInfo(ships);
  GameManager::PlayerData().SetItem(kWheat, 4);
  // The stock stays at 4. A need of 5 colours the 4 red, while a need of 4 is met and stays plain.
  // The send button reaches the slot in both cases, hence two loads at the end.
  for (const auto& [need, words] :
       {std::pair{5, "Wheat: <color=#D0370E>4</color>/5"}, std::pair{4, "Wheat: 4/4"}}) {
    HarborSlotBubble::Open(anchor, *slot, {.cargo = {kWheat, need}, .OrderId = kShip});
    test.Play(0.5);
    Album::Add("bubble-harbor");
    EXPECT_EQ(person.Read("itemNumberText"), words);
    EXPECT_EQ(person.Read("itemExeText"), "14");
    EXPECT_FALSE(person.Sees("askHelpBtn")) << "not at this level";
    EXPECT_TRUE(person.Tap("sendBtn"));
    EXPECT_FALSE(person.Sees("HarborSlotBubble"));
  }
  EXPECT_EQ(slot->loaded, 2);
}

TEST_F(UIInfoBubbleTest, ACellTellsMoreWhileItIsHeld) {
  Object& target = Target();
  auto* cell = target.Add<UIBubbleBase>();
  Object* info = Box::Create("info", canvas->object)->object;
  info->SetActive(false);
  std::string heard;
  // The comma joins two steps: noting the call and showing the info. The closing callback just
  // notes its call, so hiding is left to the cell.
  cell->showAction.Add([&] { heard += "show ", info->SetActive(true); });
  cell->closeAction.Add([&] { heard += "close "; });
  person.Tap("target");
  EXPECT_EQ(heard, "") << "it has nothing to show";

  cell->itemInfo = info;
  Touch touch;
  const Vec2 at = PlaceOf(&target).Center();
  touch.Press(at);
  // The info grows from nothing, so right after the press its scale is 0; 0.6 seconds later it has
  // its full size. Lifting hides it at once, without another frame.
  EXPECT_EQ(info->LocalScale(), Vec3(0));
  test.Play(0.6);
  EXPECT_TRUE(info->Active() && info->LocalScale() == Vec3(1));
  touch.Lift(at);
  EXPECT_FALSE(info->Active());
  EXPECT_EQ(heard, "show close ");

  // The finger stays down this time. Switching off the cell must hide the info, as no lift comes
  // to do it.
  touch.Press(at);
  target.SetActive(false);
  EXPECT_FALSE(info->Active()) << "its cell has gone";
}

TEST_F(UIInfoBubbleTest, AHeldCellTellsHowManyPeopleLiveHere) {
  Object& target = Target();
  auto* cell = target.Add<PeopleUIBubble>();
  Object* info = Box::Create("info", canvas->object, {600, 72})->object;
  info->SetActive(false);
  // Nothing listens to showAction here, so the cell itself has to activate the info.
  cell->itemInfo = info;
  // The text sits on the info object itself, which is why its words are read under the name info.
  // The press fills in the current population.
  cell->peopleText = info->Add<Text>();
  test.Play(0.5);
  Touch touch;
  touch.Press(PlaceOf(&target).Center());
  EXPECT_TRUE(info->Active());
  EXPECT_EQ(person.Read("info"),
            LanguageHelper::Format("bubble_popu", GameManager::PlayerData().Population()));
}

}  // namespace
}  // namespace game
