/*
 * Checks how Pace turns boosts into shorter times for products and buildings, and how a worker's
 * help brings the end of a running job forward. The fixture holds a tiny configuration with one
 * crop and one factory product, and With builds a Pace from it for the boosts at hand. The last
 * test feeds a Pace into UserProduct, which works off a queue by it.
 */
#include "game/rules/Pace.h"

#include <gtest/gtest.h>

#include "game/config/records/BuildingConfig.h"
#include "game/config/records/ItemConfig.h"
#include "game/rules/ProductRecords.h"

namespace game {
namespace {

constexpr int kCorn = 406, kBread = 206, kField = 2105, kOven = 1505;

class PaceTest : public testing::Test {
 protected:
  PaceTest() {
    items_.productConfig.detailList = {
        {.id = kCorn, .type = ItemUseingType::AgriculturalPdt, .buildTime = 10'000},
        {.id = kBread, .type = ItemUseingType::FactoryPdt, .buildTime = 200}};
    items_.Init();
    // These lists tie a product to its maker, which is how a worker at the oven comes to shorten
    // the bread.
    buildings_.buildingDetailV2.detailList = {{.id = kField, .productIdList = {kCorn}},
                                              {.id = kOven, .productIdList = {kBread}}};
  }
  Pace With(Boosts boosts) const { return Pace(items_, buildings_, std::move(boosts)); }

  ItemConfig items_;
  BuildingConfig buildings_;
};

TEST_F(PaceTest, EachBoostShortensWhatItIsFor) {
  // Percentages are added, not multiplied: two blessings of 25 take bread from 200 to 100, where
  // multiplying would leave 112. For corn the last case adds up to 120 percent, which would give a
  // negative time; a rest of 99 has to remain.
  const struct {
    const char* what;
    Boosts boosts;
    int corn, bread, oven;
  } kCases[] = {
      {"none", {}, 10'000, 200, 400},
      {"for beginners", {.everything = 25}, 7500, 150, 300},
      {"the pass", {.crops = 25}, 7500, 200, 400},
      {"blessings", {.blessings = {{25, {}}, {25, {kBread}}}}, 7500, 100, 400},
      {"a planter", {.workers = {{kCorn, {.skill = 50}}}}, 5000, 200, 400},
      {"a baker", {.workers = {{kOven, {.skill = 50}}}}, 10'000, 100, 200},
      {"too much", {.everything = 50, .crops = 70}, 99, 100, 200},
  };
  for (const auto& c : kCases) {
    const Pace pace = With(c.boosts);
    EXPECT_EQ(pace.ProductTime(kCorn), c.corn) << c.what;
    EXPECT_EQ(pace.ProductTime(kBread), c.bread) << c.what;
    EXPECT_EQ(pace.ConstructionTime(kOven, 400), c.oven) << c.what;
  }
}

TEST_F(PaceTest, AJobIsDoneInTheSecondInWhichItsCountdownEnds) {
  // The job runs from 1000 to 1200, so the helper arrives before it, halfway through or five
  // seconds before its end.
  for (const int64_t since : {0, 900, 1100, 1195}) {
    for (const int credited : {0, 7, 150}) {
      const Pace pace = With({.workers = {{kOven, {.rate = 35, .since = since}}}});
      const Pace::Job job{kBread, 200, 1200, credited};
      // Searches second by second for the first moment at which the help covers what is left.
      // Finish has to name that same second without searching.
      int64_t now = 1000;
      while (float(job.finish - now) > pace.Help(job, now)) ++now;
      EXPECT_EQ(pace.Finish(job), now) << since << " " << credited;
    }
  }
}

TEST_F(PaceTest, AHelpedFactoryIsAsFarForWhoLooksOnceAsForWhoWatches) {
  const Pace pace = With({.workers = {{kOven, {.rate = 25, .since = 1}}}});
  UserProduct watched{.output = {{}, {}, {}}, .queue = {{}, {}, {}}};
  for (int i = 0; i < 3; ++i) watched.Queue(kBread, pace.At(1000));
  UserProduct left = watched;
  for (int64_t now = 1000; now <= 1400; ++now) watched.Advance(pace.At(now));
  left.Advance(pace.At(1400));
  // At a rate of 25, 160 seconds of work bring 40 of help, which makes up the 200. Two loaves are
  // done at 1160 and 1320, and the third is under way at 1400. Its finishTime is stored without
  // help, hence 1320 + 200 = 1520.
  for (const UserProduct& oven : {watched, left}) EXPECT_EQ(oven.queue[0].finishTime, 1000 + 2 * 160 + 200);
}

}  // namespace
}  // namespace game
