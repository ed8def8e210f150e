// Numbers, keys and colour tags that the views of many features share.
#pragma once
#include <string_view>

namespace game {

// All members are compile-time constants, used without an instance. The string_views point to
// literals, which live as long as the program, so they may be kept freely.
struct Const {
  static constexpr int BuildTimeFinish = 0;
  static constexpr int BattlePassGoodsId = 102;
  static constexpr int StandardScreenWidth = 1920, StandardScreenHeight = 1080;
  // The same length as Duration, in another unit: 5000 milliseconds are 5 seconds. Mixing them up
  // is off by a factor of 1000.
  static constexpr int DelayTime = 5000;  // milliseconds
  static constexpr int Duration = 5;      // seconds
  static constexpr int BpUnlockLevel = 4, NpcCharacterUnlockLevel = 2;

  static constexpr std::string_view NoData = "--";
  static constexpr std::string_view LayerNpcInfoShow = "NpcInfoModel";
  static constexpr std::string_view connectErrorKey = "reconnect";

  // For Phrase::Colored.
  static constexpr std::string_view TextGreenColor = "#2F9300";
  static constexpr std::string_view TextRedColor = "#F53A00";
  // Darker than TextRedColor: its red part is 0xbd, 189, against 0xF5, 245.
  static constexpr std::string_view TextRedColor2 = "#bd431d";
  static constexpr std::string_view TextBrownColor = "#843e0c";
  static constexpr std::string_view NpcShowWhiteColor = "#8f9496";
  static constexpr std::string_view NpcShowGreenColor = "#7daf34";
  static constexpr std::string_view NpcShowPurpleColor = "#9779bd";
  static constexpr std::string_view NpcShowGoldColor = "#e7a312";
  // NpcStealColor has the value of NpcShowGoldColor but is written out separately, so changing one
  // leaves the other as it is.
  static constexpr std::string_view NpcStealColor = "#e7a312", NActivityBubbleColor = "#9A70FA";
};

}  // namespace game
