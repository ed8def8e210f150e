/*
 * Checks helpers that size and place boxes, store lists of numbers as settings, show counts on
 * badges, fit the canvas to the window and compute curves. Each test starts with a run of its own
 * and a box of 200 x 100. The expected values are worked out by hand from sizes, scales and the
 * shape of the window.
 */
#include "game/base/kits/VantorKit.h"

#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/render/Pictures.h"
#include "engine/ui/Canvas.h"
#include "game/base/kits/AnimationKit.h"
#include "game/base/kits/ScreenKit.h"
#include "game/base/reddot/RedDotManager.h"
#include "game/base/reddot/RedDotNodeUI.h"

using namespace game;

namespace {

struct VantorKitTest : testing::Test {
  // Must stand before the box, which is created inside this run.
  engine::Run run;
  Box* box = Box::Create("box", nullptr, {200, 100});
};

}  // namespace

TEST_F(VantorKitTest, AnImageTakesItsPicturesSizeWithinLimits) {
  Image* image = box->object->Add<Image>();
  image->sprite = "wide";
  engine::Run::Get<Pictures>().Add("wide", {{400, 200}, std::vector<uint8_t>(400 * 200 * 4)});
  // The picture is shrunk by the tighter limit and never enlarged: for 100 x 100 the factor is 100
  // / 400 = 1/4, for 1000 x 20 it is 20 / 200 = 1/10.
  const std::pair<Vec2, Vec2> cases[] = {
      {{1000, 1000}, {400, 200}}, {{100, 100}, {100, 50}}, {{1000, 20}, {40, 20}}};
  for (const auto& [limit, size] : cases) {
    VantorKit::SetNativeSize(*image, limit);
    EXPECT_EQ(box->Size(), size);
  }
}

TEST_F(VantorKitTest, ANewPivotLeavesTheBoxInPlace) {
  box->object->SetLocalScale(2);
  const Rect before = box->OnScreen();
  VantorKit::SetPivot(*box, {0, 0});
  // The pivot goes from the middle to a corner, half of 200 x 100 away. Doubled by the scale that
  // is 200 and 100, so the scale has to be counted in.
  EXPECT_EQ(box->Position(), Vec2(-200, -100));
  EXPECT_EQ(box->OnScreen(), before);
}

TEST_F(VantorKitTest, ListsOfNumbersAreSettings) {
  EXPECT_THAT(VantorKit::GetPrefsIntList("a"), testing::IsEmpty());
  VantorKit::SetPrefsIntList("a", {3, 14, -15});
  EXPECT_EQ(engine::Run::Get<SettingsStore>().GetString("a"), "3,14,-15");
  EXPECT_THAT(VantorKit::GetPrefsIntList("a"), testing::ElementsAre(3, 14, -15));
  // An empty list removes the setting instead of storing an empty text.
  VantorKit::SetPrefsIntList("a", {});
  EXPECT_FALSE(engine::Run::Get<SettingsStore>().Has("a"));
}

TEST_F(VantorKitTest, ABadgeShowsItsCount) {
  Text* number = Box::Create("number", box->object)->object->Add<Text>();
  RedDotManager manager;
  manager.SetRedDotNodeCallback("home", nullptr, std::make_shared<RedDotNodeUI>(box->object, number));
  EXPECT_FALSE(box->object->ActiveSelf());
  // The badge is bound to "home", and the count set one level below reaches it.
  manager.SetInvoke("home.mail", 3);
  EXPECT_TRUE(box->object->ActiveSelf());
  EXPECT_EQ(number->text, "3");
}

TEST_F(VantorKitTest, TheCanvasFollowsTheScreensShape) {
  // The canvas is at least 1920 x 1080 and grows on one side to match the window's shape. The
  // field of view keeps the width that 60 degrees show at 16:9: for the square window tan(30°) *
  // 16 / 9 = 1.026, an angle of 45.75 degrees to each side.
  const struct {
    Vec2 window, canvas;
    float fieldOfView;
  } cases[] = {{{960, 540}, {1920, 1080}, 60},
               {{2400, 1080}, {2400, 1080}, 49.6f},
               {{1080, 1080}, {1920, 1920}, 91.5f}};
  for (const auto& c : cases) {
    engine::Run::Get<Canvases>().SetWindow(c.window);
    Canvas* canvas = Canvas::Create("canvas");
    EXPECT_EQ(ScreenKit::GetCanvasSize(), c.canvas);
    EXPECT_EQ(Box::Of(canvas->object)->Size(), c.canvas);
    EXPECT_NEAR(ScreenKit::AdjustFieldOfView(60), c.fieldOfView, 0.1f);
  }
}

TEST_F(VantorKitTest, AnObjectsPlaceIsCountedFromTheMiddleOfTheCanvas) {
  engine::Run::Get<Canvases>().SetWindow({960, 540});
  Box* corner = Box::Create("corner", Canvas::Create("canvas")->object);
  corner->Hang({1, 1}, {0, 0}, {200, 100});
  // The canvas is 1920 x 1080, twice the window, so its corner lies at 960, 540 from the middle.
  // The box ends there and starts at 960 - 200 = 760 and 540 - 100 = 440.
  EXPECT_EQ(ScreenKit::GetScreenRect(*corner), (Rect{760, 440, 200, 100}));
}

TEST_F(VantorKitTest, CurvesEndWhereTheyShould) {
  const auto path = AnimationKit::Bezier2Path({0, 0, 0}, {5, 10, 0}, {10, 0, 0});
  // The path has five points and leaves the start out, so path[1] is at t = 2/5: x = 4 and y = 2 *
  // 0.4 * 0.6 * 10 = 4.8.
  EXPECT_LT(glm::length(path[1] - Vec3(4, 4.8f, 0)), 1e-4);
  EXPECT_EQ(path[4], Vec3(10, 0, 0));
}
