/*
 * Checks each curve at its two ends and a selection at one point between or beyond them. Callers
 * may pass t outside 0 to 1, and results may leave that range too.
 */
#include "engine/animation/Ease.h"

using namespace engine;

TEST(Ease, CurvesHaveTheirShape) {
  // InOutBounce has to stay the last curve in the enum, or those after it are skipped.
  for (int i = 0; i <= int(Ease::InOutBounce); ++i) {
    EXPECT_NEAR(Eased(Ease(i), 0), 0, 1e-6f) << i;
    EXPECT_NEAR(Eased(Ease(i), 1), 1, 1e-6f) << i;
  }
  const struct {
    Ease ease;
    float t, value;
  } cases[] = {
      {Ease::OutSine, 0.5f, 0.70711f},        {Ease::InQuad, 1.5f, 2.25f},
      {Ease::OutCubic, 0.5f, 0.875f},         {Ease::InOutQuart, 0.25f, 0.03125f},
      {Ease::InOutExpo, 0.25f, 0.015625f},    {Ease::OutCirc, 0.5f, 0.86603f},
      {Ease::InBack, 0.5f, -0.08770f},        {Ease::OutBack, 0.5f, 1.08770f},
      {Ease::InOutBack, 0.25f, -0.09968f},    {Ease::OutElastic, 0.5f, 1.015625f},
      {Ease::InOutElastic, 0.25f, 0.01196f},  {Ease::OutBounce, 0.5f, 0.765625f},
      {Ease::InOutBounce, 0.25f, 0.1171875f},
  };
  for (const auto& c : cases) EXPECT_NEAR(Eased(c.ease, c.t), c.value, 1e-4f) << int(c.ease);
}
