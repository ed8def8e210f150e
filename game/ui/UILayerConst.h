// What lies over what on the screen: every Canvas::order of the game, from the bottom up. What is on top is
// touched first. OpenThings.h has the rule for windows.
#pragma once
#include <string_view>

namespace game {

struct UILayerConst {
  static constexpr int IslandBubbles = -2;
  static constexpr int HomeScreen = -1;  // and the splash in its place
  static constexpr int Frame = 0;
  // The bars are seen over the dialogs, but touched under them.
  static constexpr int BarsTouched = 1;
  static constexpr int Dialog = 2;  // a small game's own screen, and over it all windows
  static constexpr int Bars = 3;
  static constexpr int UnstackedDialog = 11;  // of DialogUtil
  static constexpr int Splash = 80;           // while the home screen is set up behind it
  // The tutorial's veil, and what it lifts above that.
  static constexpr int GuideLayerLowestDown = 96, GuideLayerLowest = 97, GuideLayerLow = 98, GuideLayer = 99;
  // What no tutorial may cover: its own arrows, a lost connection, a forced update.
  static constexpr int HighLayer = 120;
  static constexpr int UpgradeLevelDialog = 130;
  static constexpr int Flights = 140;  // gains on their way to a counter, over whatever window opens next
  static constexpr int InfoBubble = 150;
  static constexpr int Tips = 200;

  // The tutorial's names for groups of them. The orders alone decide.
  static constexpr std::string_view Default = "Default", GuideHand = "GuideHand", Guide = "Guide",
                                    GuideInfo = "GuideInfo";
};

}  // namespace game
