// Where friends are met in person. Who is out isn't met at home: what a guest brings them is left where the
// two build. Who has sat down keeps a seat for the player, also on another island.
#pragma once
#include <functional>
#include <map>
#include <string>

#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/PerSignIn.h"

namespace game_social_sdk {
class SitDown;
class Whereabouts;
}  // namespace game_social_sdk

namespace game {

class Meetings : public PerSignIn {
 public:
  void OnWhereabouts(const ws::Whereabouts& news);
  void OnSitDown(const ws::SitDown& news);
  // The host of the visit stands before their house, unless they are out.
  void ShowHost();
  // To the free seat beside them, wherever that is. Null while there is none.
  std::function<void()> WayToSeat(const ws::UserInfo& sitter);

 private:
  void TakeSeat();  // for which the player has come

  std::map<std::string, ws::UserInfo> hosts_;  // of those who are out
  ws::UserInfo caller_, callersHost_;          // who has kept a seat elsewhere
  double callEnds_ = 0;
  bool comesToSit_ = false;  // the player is on the way there
};

}  // namespace game
