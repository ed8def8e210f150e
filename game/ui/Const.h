// Numbers, keys and colour tags that the views of many features share.
#pragma once
#include <string_view>

namespace game {

struct Const {
  static constexpr int BuildTimeFinish = 0;
  static constexpr int BattlePassGoodsId = 102;
  static constexpr int StandardScreenWidth = 1920, StandardScreenHeight = 1080;
  static constexpr int DelayTime = 5000;  // milliseconds
  static constexpr int Duration = 5;      // seconds
  static constexpr int BpUnlockLevel = 4, NpcCharacterUnlockLevel = 2;

  static constexpr std::string_view NoData = "--";
  static constexpr std::string_view LayerNpcInfoShow = "NpcInfoModel";
  static constexpr std::string_view connectErrorKey = "reconnect";

  // Opening tags of rich text.
  static constexpr std::string_view TextGreenColor = "<color=#2F9300>";
  static constexpr std::string_view TextRedColor = "<color=#F53A00>";
  static constexpr std::string_view TextRedColor2 = "<color=#bd431d>";
  static constexpr std::string_view TextBrownColor = "<color=#843e0c>";
  static constexpr std::string_view NpcShowWhiteColor = "<color=#8f9496>";
  static constexpr std::string_view NpcShowGreenColor = "<color=#7daf34>";
  static constexpr std::string_view NpcShowPurpleColor = "<color=#9779bd>";
  static constexpr std::string_view NpcShowGoldColor = "<color=#e7a312>";
  // Formats of one text.
  static constexpr std::string_view NpcStealColor = "<color=#e7a312>{0}</color>";
  static constexpr std::string_view NActivityBubbleColor = "<color=#9A70FA>{0}</color>";
};

}  // namespace game
