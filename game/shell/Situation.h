// Where the game is: how far the player has come in, and what goes on. The features named here set it, and
// everybody may ask, also the rooms that know no feature. A sign-in begins with the values below.
#pragma once
#include "engine/core/Run.h"
#include "game/shell/PerSignIn.h"

namespace game {

// HeartBeat: the next state of the player is merged into the running game.
enum class ReconnectType { None, HeartBeat };

// The scene in which a module gets its updates. Common ones get them everywhere.
enum class ModuleType { Common, Farm, Match, Island };

struct Situation : PerSignIn {
  // --- The way in, in this order ---
  // Signed in: the server has sent its configuration. GameManager sets it.
  bool isGetGameConfigResp = false;
  // The modules are initialised, until the next sign-in begins. GameManager and ModuleManager set it.
  bool isInitModule = false;
  // The player's state is applied, and what the server sends is heard. BuildDataManager sets it; Reconnection
  // takes it back when the connection breaks or the state is fetched anew.
  bool isOnGetUserAssets = false;
  // A state was applied since the sign-in, whatever has happened to the connection. BuildDataManager sets it.
  bool dataProcessed = false;
  // And the server has let the player in: the home scene may be shown. GameManager sets it.
  bool canSceneShow = false;
  // Constructions and crops stand on the island. The start-up unit that places them sets it.
  bool isInitBuild = false;
  // The home scene is up. Its last start-up unit sets it.
  bool isMainSceneLoaded = false;
  // Popups and animations are held back. The last start-up unit ends it, a moment after the scene is up.
  bool isLoading = true;

  // How the next state is taken. Reconnection sets it.
  ReconnectType reconnectType = ReconnectType::None;

  // --- What goes on ---
  // The scene that the player is in: the farm or a mini-game. GamePlayScenes sets it.
  ModuleType moduleType = ModuleType::Farm;
  // The tutorial that runs, -1 without one. GuideModule sets it.
  int guideId = -1;
  bool IsInGuide() const { return guideId >= 0; }
  // It is known which tutorials the player hasn't finished; not any more once the connection has broken.
  // GuideModule sets it.
  bool areLessonsKnown = false;
  // The player sees somebody else's island. VisitHomeModule sets it.
  bool isVisitingFriend = false;
};

inline bool IsVisiting() { return Run::Get<Situation>().isVisitingFriend; }

}  // namespace game
