// What a feature adds to the players of all tests, and to the comparison of client and server. It does so in
// a file of its own, tests/game/FEATURE/…Fixture.cpp, which nothing else has to name:
//
//   const FeatureFixture kMail({
//       .equip = [](server::Player& player, int level) { server::SendLetter(player, …); },
//       .ofClient = [](Facts& facts) { for (…) facts.Add("letter {} read {}", letter.id, letter.isRead); },
//       .ofServer = [](server::Player& player, Facts& facts) { … the same lines … },
//   });
#pragma once
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include <fmt/format.h>

namespace server {
class Player;
}

// What client or server says that the player has: a line for each thing, in any order.
class Facts {
 public:
  template <class... Args>
  void Add(fmt::format_string<Args...> format, Args&&... args) {
    lines_.insert(fmt::format(format, std::forward<Args>(args)...));
  }
  std::string Text() const;
  // The lines that `other` lacks, each behind `mark`.
  std::string Beyond(const Facts& other, std::string_view mark) const;
  // The lines that only client or server has; empty when they agree.
  static std::string Difference(const Facts& client, const Facts& server);

 private:
  std::set<std::string> lines_;
};

class FeatureFixture {
 public:
  // A feature may leave out any of these functions. Those with a player are called within Realm::Do.
  struct Hooks {
    // Marks as done whatever would open by itself and lead the player by the hand: the tutorial, a welcome.
    // It is called for every player of a test but one on a new device.
    void (*settle)(server::Player& player) = nullptr;
    // Gives the player what people of that level have of this feature. Level, buildings and goods are there
    // already.
    void (*equip)(server::Player& player, int level) = nullptr;
    // Both functions add the same lines whenever no request is under way. Leave out times: client and server
    // count their own.
    void (*ofClient)(Facts& facts) = nullptr;
    void (*ofServer)(server::Player& player, Facts& facts) = nullptr;
  };
  // Fixtures are constants of a file, so all of them exist before main.
  explicit FeatureFixture(Hooks hooks);

  // --- What all features' functions do together ---
  static void Settle(server::Player& player);
  static void Equip(server::Player& player, int level);
  static Facts OfClient();
  static Facts OfServer(server::Player& player);
};
