// Who taps once more where something has just come or gone does nothing by it, and is heard a moment later.
#include "engine/ui/Canvas.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/store/BuildOffer.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/scene/world/RoadEdit.h"
#include "game/ui/CloseButton.h"
#include "tests/game/orders/Trader.h"

namespace game {
namespace {

struct DoubtingHandsTest : Trader {
  static Vec2 PlaceOf(const Object* thing) { return thing ? Box::Of(thing)->OnScreen().Center() : Vec2(0); }
  void TapOn(std::string_view path) {
    tapped = PlaceOf(person.Find(path));
    EXPECT_TRUE(person.Tap(path));
  }
  // Harvests or sows one plot.
  void WorkInTheField() {
    for (; !person.Sees("HarvestDialog") && !person.Sees("PlantPanel"); ++next) {
      ASSERT_LT(next, Soil::GetSoils().size());
      plot = Soil::GetSoils()[next];
      LookAt(plot->object->Position());
      test.Play(1);
      person.TapAt(OnScreen(*plot->object));
      test.Play(1);
    }
    BeginDrag(person.Sees("HarvestDialog") ? "HarvestDialog/collectButton" : "PlantPanel/seeds/0");
    DragTo(*plot);
    Run::Get<Input>().Push(InputEvent::Finger(InputEvent::Kind::FingerUp, 0, OnScreen(*plot->object)));
    test.Frame();
  }
  // Something that takes a while, of what may be built by now.
  void Build() {
    using enum BuildingType;
    for (const BuildingType type : {Factory, Special, Tenement, Community, Till}) {
      for (const int unitId : BuildOffer::Units(type, GarnishType::All)) {
        if (BuildOffer(unitId).state != BuildOffer::State::Open ||
            BuildingInfo::GetBuildTimeById(unitId, 1) < 60)
          continue;
        Run::Get<BuildManager>().StartBuilding(unitId, BuildUseType::Normal);
        test.Play(1);
        return TapOn("BuildEdit/confirmButton");
      }
    }
    FAIL() << "nothing to build";
  }

  Vec2 tapped{0};  // the last touch of the deed
  size_t next = 0;
  Soil* plot = nullptr;
};

TEST_F(DoubtingHandsTest, PressNothingTheyHaveNotSeen) {
  Skip(36'000);
  Have(kWheat, 100);
  Have(kCoinKey, 1'000'000);
  Have(kDiamondKey, 10'000);
  GameManager::UIModule().CloseAllDialogs();
  for (const auto* order : OrderBoard::OwnOrders()) Asking(*order, {{kWheat, 1}});
  std::string pressed;
  const Subscription presses = Run::Get<ButtonPresses>().onDown.Subscribe(
      [&](const Button& button) { pressed += PathOf(*button.object) + " "; });
  const auto again = [&] { return tapped; };
  const struct {
    std::string_view what;
    double unseen;  // so long after the deed a tap does nothing
    std::function<void()> deed;
    std::function<Vec2()> where;  // the finger taps then
  } cases[] = {
      {"an order's card after the work in the field", 1.2, [&] { WorkInTheField(); },
       [&] { return PlaceOf(person.Find("homeOrderPanel/0")); }},
      {"the card beside it", 1.2, [&] { WorkInTheField(); },
       [&] { return PlaceOf(person.Find("homeOrderPanel/1")); }},
      {"an order behind a question", 1.2,
       [&] {
         Tap("tradingBtn");
         Tap("refreshOrderBtn");
         test.Play(0.5);
         // On its left, where a card lies behind.
         tapped = PlaceOf(person.Find("ExtensionPopupDialog/cancelBtn")) - Vec2(90, 0);
         person.TapAt(tapped);
       },
       again},
      {"another paving after the tick", 1.2,
       [&] {
         RoadEdit::ShowFrame(RoadEdit::kRoad);
         test.Play(1);
         Tap("RoadEdit/slots/0/button");
         TapOn("RoadEdit/buildYes");
       },
       again},
      {"what lies behind a window's cross", 1.2,
       [&] {
         StashDialog::ShowDialog(StashType::Crop);
         test.Play(1);
         tapped = PlaceOf(CloseButton::Crosses().front()->object);
         person.TapAt(tapped);
       },
       again},
      {"the price of what was just placed", 1.2, [&] { Build(); },
       [&] { return PlaceOf(person.Find("FinishNowBtn")); }},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    one.deed();
    double passed = 0;
    for (const double moment : {0.2, 0.5, 1.2}) {
      if (moment > one.unseen) continue;
      test.Play(moment - std::exchange(passed, moment));
      pressed.clear();
      EXPECT_FALSE(Run::Get<Pointers>().Counts(one.where())) << "after " << moment;
      person.TapAt(one.where());
      EXPECT_EQ(pressed, "") << "after " << moment;
    }
    album.Add(fmt::format("doubt-{}", one.what));
    test.Play(1.5);
    EXPECT_TRUE(Run::Get<Pointers>().Counts(one.where())) << "it has been seen by now";
    GameManager::UIModule().CloseAllUIDialogAndFrame();
    test.Play(1);
  }
}

}  // namespace
}  // namespace game
