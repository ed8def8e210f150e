/*
 * Draws icons by asset path or by plain word and compares the raw bytes of the pictures. A path
 * counts as understood when it gives the same pixels as the word it stands for, and two things
 * count as told apart when their pixels differ. The last two tests hold IconStudio against
 * DrawIcon, and check the colours and the sticker flag of the drawn result.
 */
#include "game/art/icons/Icons.h"

namespace game {
namespace {

using engine::Bitmap;

std::vector<uint8_t> Pixels(std::string_view name) { return DrawIcon(name).image.pixels; }

TEST(IconTest, PathsShowWhatTheirWordsName) {
  const std::pair<std::string_view, std::string_view> same[] = {
      {"Assets/Sprite/Common/Product/wheat.png", "wheat"},
      {"product/wheat", "wheat"},
      {"UIIcon/Icon_BlueCoin.png", "blue_coin"},
      {"UIIcon/Icon_FourlLeafClover.png", "clover"},
      {"Task/Icon/Icon_Task_Chest_3.png", "golden_chest"},
      {"CurrencyIcon/Currency_201.png", "gem"},
      {"GarnishType/4.png", "tree"},  // the file's name alone says nothing
      {"Floor/Road_Brick_01_T.png", "Road_Brick_01_T"},
  };
  // The vectors are compared inside EXPECT_TRUE, so that a failure prints the path and not two
  // whole pictures.
  for (const auto& [path, model] : same) EXPECT_TRUE(Pixels(path) == Pixels(model)) << path;
  // Without this, a painter that gave one picture for every name would pass the loop above.
  EXPECT_FALSE(Pixels("coin") == Pixels("blue_coin"));
}

TEST(IconTest, PeopleAndUnknownThingsAreToldApart) {
  EXPECT_FALSE(Pixels("Avatar/1010110.png") == Pixels("Avatar/1010210.png"));
  EXPECT_TRUE(Pixels("Avatar/1010110.png") == Pixels("Avatar/1010110.png"));
  EXPECT_FALSE(Pixels("UIIcon/Qwertz.png") == Pixels("UIIcon/Asdf.png"));
  EXPECT_FALSE(Pixels("").empty());
}

TEST(IconTest, APointIsNoPieceOfWhatItCountsAndACupNoMedal) {
  EXPECT_FALSE(Pixels("FruitAndVegetable_Icon") == Pixels("pumpkin"));
  EXPECT_FALSE(Pixels("wheat_Icon") == Pixels("wheat"));
  EXPECT_FALSE(Pixels("Medal/harvest_cup_1") == Pixels("Medal/harvest_1"));
  EXPECT_FALSE(Pixels("Medal/harvest_cup_1") == Pixels("Medal/baker_cup_1"));
}

TEST(IconTest, WhatWasDrawnAheadIsTheSame) {
  // One studio serves the whole list, and "coin" comes twice, so a repeated request is checked as
  // well.
  IconStudio studio;
  for (const char* name :
       {"coin", "gem", "UIIcon/coin.png", "wheat", "GrayIcon/Product/wheat.png", "coin", "barn"})
    EXPECT_TRUE(studio.Draw(name).image.pixels == Pixels(name)) << name;
}

TEST(IconTest, LockedThingsHaveNoColoursAndFramesNoWhiteEdge) {
  const Bitmap grey = DrawIcon("GrayIcon/Product/carrot.png").image;
  // Four bytes make a pixel. The first and third may differ by 19 at most, which leaves room for a
  // slight tint.
  for (size_t i = 0; i < grey.pixels.size(); i += 4)
    ASSERT_LT(std::abs(int(grey.pixels[i]) - int(grey.pixels[i + 2])), 20);
  EXPECT_TRUE(DrawIcon("carrot").sticker);
  EXPECT_FALSE(DrawIcon("Button/Btn_Grey_116.png").sticker);
}

}  // namespace
}  // namespace game
