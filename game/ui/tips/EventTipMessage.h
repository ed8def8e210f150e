// Short notices, shown by TipManager over everything else.
#pragma once
#include <any>
#include <string>
#include <string_view>

#include "engine/core/Phrase.h"

namespace game {

// A line of text that rises, stays for a moment and fades out. A newer one takes its place.
struct EventTipMessage {
  Phrase Message;
  static void ShowTipMessage(Phrase message);
};
// The text of that key.
void Toast(std::string_view key);

// The same, but dropped while another is on the screen.
struct EventTipMessageOnce {
  Phrase Message;
  static void ShowTipMessage(Phrase message);
};

// A banner for a stage of an achievement that was just reached.
struct AchievementPopup {
  int AchievementTaskId;
  int StarNum;
  static void ShowTipMessage(int achievementTaskId, int stageIndex);
};

// A banner for a medal that has just changed.
struct NewMedalPopup {
  int MedalId;
  static void ShowTipMessage(int medalId);
};

enum class TipType { ProductHelp };

// Any other banner: the popup of that type fills itself from the data.
struct ComPopupData {
  TipType tipType;
  std::any Data;
  static void ShowTipMessage(std::any data, TipType tipType);
};

// Another player has helped with a product, or done something else for the player.
struct ProductHelpPopupData {
  int ItemId = 0;  // 0 when they brought nothing
  int ItemNum = 0;
  std::string FromUserName;
  std::string FromUserIcon;                     // a picture's name
  std::string_view Tip = "Received_help_from";  // the text's key
  std::string Icon = {};                        // in place of an item's
  Phrase Closer = {};                           // what it has brought the two friends, if anything
};

}  // namespace game
