// What happens in animal tiles, for whoever shows it or plays its sounds. The rules themselves publish
// nothing, so that a match can be played ahead; BattleController tells what they have done.
//
//   Listen<BoardEvent>([](const BoardEvent& event) { … });
#pragma once
#include <any>

#include "engine/core/EventBus.h"
#include "engine/core/Phrase.h"

namespace game::AnimalMatch {

// The screen over the board. In brackets: what comes with it.
enum class EventUIType {
  GetStar = 0,             // [Vec3] one was taken, from there in the world
  PlayerChooseRevive = 1,  // for the first time in this match
  RefreshPropsNum = 4,
  CloseMainDialog = 9,
  OpenMainDialogMask = 10,  // [OpenMainDialogMaskInfo]
  CloseMainDialogMask = 11,
  StartMatchGame = 16,
  EndMatchGame = 17,
  ShowMatchMask = 18,  // what the level has to say at its beginning
  CloseDialogueMask = 19,
  SetMainDialogProp = 20,      // the bar of props slides in
  SetMainDialogInfoProp = 21,  // that of level and stars
  GameIsCheckout = 22,         // the match is being judged
  GameIsContinue = 23
};

struct OpenMainDialogMaskInfo {
  Phrase tipText;
  bool isClickDisappear = false;  // a tap anywhere closes it
};

// Props that work on the board, and a banner that somebody may answer.
enum class EventLogicType {
  ShowCanGetChess = 8,  // the robotic arm is held out
  HideCanGetChess = 9,
  RebuildAll = 20,
  RebuildOver = 21,
  ClearOver = 28,
  ShowCelebrateEffect = 29,
  AIChangeCelebrateFsm = 30  // [bool]
};

enum class BoardEventType {
  InitBoard = 0,
  ContainerMoveDown = 1,  // `number` rows have left at the front
  CreateChess = 2,        // a piece came back from the row
  WallUnlock = 5
};

// The row below the board.
enum class StagingAreaEventType {
  InitAnimalList = 1,  // a piece came from the board
  ThreeAnimalDisappear = 2,
  BackAnimalList = 3,        // one came back from its balloon
  RemoveFromAnimalList = 4,  // one went back to the board
  UseBalloonEvent = 6,       // `number` pieces were lifted
  InitStagingArea = 7,       // a match begins
  ShowReviveBoardView = 8    // there is one more place, the `number`th
};

enum class PlayerRayCastEventType {
  OpenDialog = 0,  // the board takes no taps until CloseDialog
  CloseDialog = 1,
  CameraIsMove = 2,  // taps wait for CameraMoveToTarget
  CameraMoveToTarget = 3,
  UseRoboticArm = 4,  // holds it out, or puts it away
  FriendFollow = 5    // takes the stack `number` as a tap would
};

enum class CelebrateEventType { ShowCelebrateEffect, HideCelebrateEffect };
enum class CameraEventType { CanNotMoveCamera, CanMoveCamera, MapLevelUpCamera };

namespace EventDefine {
struct EventForUI {
  EventUIType type;
  std::any obj;
  static void SendMessage(EventUIType type, std::any obj = {}) { Publish(EventForUI{type, std::move(obj)}); }
};
struct EventForLogic {
  EventLogicType type;
  std::any obj;
  static void SendMessage(EventLogicType type, std::any obj = {}) {
    Publish(EventForLogic{type, std::move(obj)});
  }
};
}  // namespace EventDefine

using EventDefine::EventForLogic, EventDefine::EventForUI;

struct BoardEvent {
  BoardEventType type;
  int number = 0;
};
struct StagingAreaEvent {
  StagingAreaEventType type;
  int number = 0;
};
struct PlayerRayCastEvent {
  PlayerRayCastEventType type;
  int number = 0;
};
struct CelebrateEvent {
  CelebrateEventType type;
};
struct CameraEvent {
  CameraEventType type;
};

}  // namespace game::AnimalMatch
