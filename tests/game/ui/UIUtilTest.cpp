/*
 * Checks two helpers of the interface: the choice of a background by the length of a text, and the
 * way from a place in the scene to a place on the canvas. Both tests make a Run first and work on
 * real objects under it.
 */
#include "game/ui/UIUtil.h"

#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/stage/Camera.h"
#include "engine/ui/Box.h"
#include "engine/ui/Canvas.h"

namespace game {
namespace {

TEST(UIUtilTest, TheCountsBackgroundFitsItsLength) {
  engine::Run run;
  Object* parent = Object::Create("cell");
  std::vector<Part<Object>> backgrounds;
  for (int i = 0; i < 4; ++i) backgrounds.emplace_back(Object::Create("background", parent));
  // The index shown is the length less one, held to the last background: "x12" has 3 characters
  // and shows 2, while "x12345" has 6 and still shows 3.
  for (const auto& [text, shown] : {std::pair("7", 0), {"x12", 2}, {"x12345", 3}}) {
    UIUtil::UpdateTmpCountBg(backgrounds, text);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(backgrounds[i]->ActiveSelf(), i == shown) << text;
  }
  UIUtil::DestroyChild(*parent);
  EXPECT_TRUE(parent->Children().Empty());
  EXPECT_FALSE(backgrounds[0]);
}

TEST(UIUtilTest, PlacesOfTheSceneAreFoundOnTheCanvas) {
  engine::Run run;
  run.Get<Canvases>().SetWindow({960, 540});
  Canvas* canvas = Canvas::Create("ui");
  Object* eye = Object::Create("camera");
  eye->Add<Camera>();
  const Vec2 middle = TransformUtility::WordPointToUIPoint(*canvas->object, {0, 0, 10});
  const Vec2 above = TransformUtility::WordPointToUIPoint(*canvas->object, {0, 1, 10});
  EXPECT_NEAR(middle.x, above.x, 0.01f);
  // 54 / 0.577 is about 93.5 canvas units for one scene unit, far more than half the bubble's 50,
  // so the second pointer misses it.
  EXPECT_NEAR(above.y - middle.y, 540 / 10 / std::tan(glm::radians(30.f)), 0.1f);

  // An object of the interface that is shown at a place of the scene is under a pointer at that place.
  Box* bubble = Box::Create("bubble", canvas->object, {50, 50});
  bubble->object->SetLocalPosition({middle, 0});
  Input& input = run.Get<Input>();
  input.Push(InputEvent::Move(TransformUtility::WorldToScreenPoint({0, 0, 10})));
  input.NextFrame();
  EXPECT_TRUE(UIUtil::IsUnderPointer(bubble->object));
  input.Push(InputEvent::Move(TransformUtility::WorldToScreenPoint({0, 1, 10})));
  input.NextFrame();
  EXPECT_FALSE(UIUtil::IsUnderPointer(bubble->object));
}

}  // namespace
}  // namespace game
