// All that a player can ask of the servers, as things that they do. EveryRequestTest lets each of them go
// wrong on its way.
//
//   const DeedList kShop({"Shop", {{"shop.daily.gem", [](Doer& me) {
//                            me.Tap({"newShopBtn", "RechargeStoreDialog/tabs/2", "goods/0/price"});
//                            me.Ask("OnSureGemStoreDialog/price");
//                          }}}});
//
// The deeds of a list are done one after the other in one game. Each begins at home, with no window open, and
// ends with what asks the server.
#pragma once
#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

#include "tests/game/npc/Villagers.h"
#include "tests/game/scene/Farm.h"

namespace game {

// A player whom no neighbour disturbs.
class Doer : WithPeople, public Farm {
 public:
  // With a folder, the game that an earlier one has left there goes on.
  explicit Doer(const struct Deeds& deeds, const std::string& folder = "", double time = kStart);
  using Farm::album, Farm::kStart, Farm::Differences, Farm::DragOver, Farm::LookAt, Farm::OnScreen,
      Farm::ServerPlayer, Farm::ServersFacts, Farm::person, Farm::test;

  // Taps one thing after the other.
  void Tap(std::initializer_list<std::string_view> paths);
  void TapBuilding(int unit, float height = 0.6f);
  // Changes the player on the server, which tells the game.
  void OnServer(const std::function<void(server::Player&)>& change);
  void Have(int item, int count);

  // Does what asks the server, such as a tap. Returns when the answer has come or is lost.
  void Ask(std::string_view path);
  void Ask(const std::function<void()>& act) { line(act); }
  // Like Ask, where a second tap would ask for the next thing of a list: TryAgain leaves such taps out.
  void AskForNext(std::string_view path);
  // Carries out what asks the server, and lets something happen to the request on its way.
  std::function<void(const std::function<void()>& act)> line;
  // Does the same taps once more, as far as the game lets them.
  void TryAgain();

  // Closes all windows, and comes back from elsewhere.
  void GoHome();
  // Just away from the windows, to a neighbour's island, or into a small game, by turns.
  void GoAway();

 private:
  void WaitAndAsk(std::string_view path);

  int trips_ = 0;
  std::vector<std::string> way_;  // the taps of this deed
};

struct Deed {
  const char* event;
  void (*play)(Doer&);
};

struct Deeds {
  const char* name;
  std::vector<Deed> deeds;
  void (*prepare)(server::Player&) = nullptr;  // gives what is there at the sign-in
  int level = 12;
  bool withPeople = false;  // workers, villagers and visitors are on the island

  friend void PrintTo(const Deeds& deeds, std::ostream* out) { *out << deeds.name; }
};

struct DeedList {
  explicit DeedList(Deeds deeds) { All().push_back(std::move(deeds)); }  // before main
  static std::vector<Deeds>& All();
};

}  // namespace game
