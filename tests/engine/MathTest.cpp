using namespace engine;

TEST(Color, ReadsHexAndRefusesTheRest) {
  Color c;
  EXPECT_TRUE(Color::Parse("#FF8000", c));
  EXPECT_EQ(c, Color::Hex(0xFF8000));
  EXPECT_TRUE(Color::Parse("FF800000", c));
  EXPECT_EQ(c.a, 0);
  for (auto bad : {"", "#FFF", "#GG0000", "#12345 ", "red"}) EXPECT_FALSE(Color::Parse(bad, c)) << bad;
}
