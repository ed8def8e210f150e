// Tells the analytics what happens in the game. Each event carries the player's counters, the time and a text
// of its own.
#pragma once
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "game/rules/GameModuleId.h"

namespace game {

// Each Log method picks an event's name and the order of its fields; Send joins them and SendEvent
// adds what all events share. The mini-games' events go through SendOf, which puts the game's name
// before the event's. The joined fields carry no names, so their order and number are all that
// tells them apart: changing either changes the meaning of the event.
class FirebaseAnalyticsUtil {
  using Text = std::string_view;

 public:
  // The text goes out as it is; only Send joins fields.
  static void SendEvent(Text event, Text ext = "");

  // --- What the player opens and taps ---
  static void LogDialogOpenEvent(Text dialog) { Send("DialogOpen", dialog); }
  static void LogFrameUIEvent(Text frame) { Send("FrameUI", frame); }
  static void LogDialogButtonClickEvent(Text dialog, Text button) {
    Send("DialogButtonClick", dialog, button);
  }
  static void LogNpcClickEvent(Text npcType, Text npcId) { Send("NpcClick", npcType, npcId); }
  static void LogBubbleClickEvent(Text bubbleType, Text build) { Send("BubbleClick", bubbleType, build); }
  // A type "Farm", a name "Mill" and a click type 2 become "Farm@Mill@2".
  static void LogBuildOnClickEvent(Text buildType, Text buildName, int clickType) {
    Send("BuildOnClick", buildType, buildName, clickType);
  }
  static void LogTaskPanelClickEvent(Text panel, Text taskType, Text taskName) {
    Send("TaskClick", panel, taskType, taskName);
  }
  // The cast makes the flag 1 or 0; fmt would write a bool as "true" or "false".
  static void LogEditModeClickEvent(int mode, bool enters) { Send("EditModeClick", mode, int(enters)); }
  static void LogTradeEvent(int itemNum, int itemId, int price) {
    // The item's id goes before the number, the other way round than in the parameters: 3 of item
    // 1001 at 50 become "1001@3@50".
    Send("TradePurchase", itemId, itemNum, price);
  }
  // The names of the enumerators.
  static void GuideEvent(Text guideType, Text triggerType) { Send("Guide", triggerType, guideType); }

  // --- Mini-games ---
  static void LogGamePlayOpenUIEvent(GameModuleId game) { SendOf(game, "UIOpen", LevelOf(game)); }
  static void LogGamePlayEnterEvent(GameModuleId game) { SendOf(game, "Enter", LevelOf(game)); }
  static void LogGamePlayLevelOverEvent(GameModuleId game, bool lost) {
    // A lost level ends in 1, a won one in 0: with "12" as the level's text, losing gives "12@1".
    SendOf(game, "LevelOver", fmt::format("{}@{}", LevelOf(game), int(lost)));
  }
  static void LogMergeRefreshOrderEvent(Text order, Text unlockSet) {
    Send("MergeRefreshOrder", order, unlockSet);
  }
  static void LogMergeClaimOrderEvent(Text order, Text unlockSet) {
    Send("MergeClaimOrder", order, unlockSet);
  }
  static void LogMergeCloseEvent(int energy, Text unlockSet, Text order) {
    Send("MergeClose", energy, unlockSet, order);
  }

  // --- The start, and what goes wrong ---
  static void LogLoginEvent(int type, Text eventId) { Send("LoginInfo", type, eventId); }
  static void GameInitErrorEvent(Text unit, Text error) { Send("GameInitErrorEvent", unit, error); }
  static void LogErrorEvent(Text event, Text error) { Send("ErrorEvent", event, error); }
  static void LogServerErrorEvent(Text error) { Send("ServerError", error); }
  static void LogServerTimeOutEvent(Text request) { Send("ServerTimeOut", request); }
  static void LogFixEvent(Text fix) { Send("Fix", fix); }
  // ExceptionHandler sends its collected lines through here, each as a single field, line breaks
  // included.
  static void LogClientErrorEvent(Text error) { Send("ClientError", error); }

 private:
  // The fields become "a@b@c".
  template <class... Fields>
  static void Send(Text event, const Fields&... fields) {
    // Every field leaves an "@" behind it, so "a" and "b" give "a@b@" and the last one is taken
    // off again. At least one field is needed, or there would be nothing to take off. A single
    // empty field ends as an empty text, which SendEvent then leaves out.
    std::string ext;
    ((ext += fmt::format("{}@", fields)), ...);
    ext.pop_back();
    SendEvent(event, ext);
  }
  // Named after the game.
  static void SendOf(GameModuleId game, Text event, Text ext);
  // These two know the features: see game/app/AnalyticsInfo.cpp.
  static std::string GetBasicInfo();
  static std::string LevelOf(GameModuleId game);
};

}  // namespace game
