// All that the server knows: the players, and the world that they share.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <typeindex>

#include "game/protocol/GameFwd.h"
#include "server/Records.h"
#include "server/Routes.h"

namespace google::protobuf {
class MessageLite;
}

namespace server {

namespace ws = ::game_social_sdk;

class Realm;

using game::Moment;

// The server's time: when the player asked for what is being done. That is earlier than ClockTime() for a
// request that had to wait for a connection, so what it begins is done as early as the player has seen it.
// Days and limits go by ClockTime(), or whoever says to have waited could use yesterday's again.
Moment Now();
Moment ClockTime();

// How long ago the player asked for what is being done.
struct Delay {
  int64_t seconds = 0;
};

// Thrown while a request is answered: the player gets the code, and what the request has done so far is
// undone.
struct Refusal {
  int code;
  std::string text = {};
};

class Player : public Records {
 public:
  Player(Realm& realm, int id);

  Realm& realm;
  const int id;

  // Sends a message of the game server, or of the social server, once the request at hand has succeeded.
  // Nothing happens while the player isn't there.
  void Push(std::string_view event, const google::protobuf::MessageLite& message);
  void PushSocial(std::string_view event, const google::protobuf::MessageLite& message);
  bool IsOnline() const { return game != nullptr; }
  bool Wants(std::string_view event) const { return wanted.empty() || wanted.contains(std::string(event)); }

  // The connections, and what the player has told when opening the one to the game server.
  std::shared_ptr<Peer> game, social;
  // The numbers of the last requests on them. Before the first one it isn't 0: that would say nothing.
  int64_t heardByGame = 1, heardBySocial = 1;
  std::set<std::string> wanted;  // nothing else is pushed for the request at hand; all when it is empty
  Request signIn;
  std::string event, operation;  // of the request at hand
};

class Realm {
 public:
  // Keeps everything in that file, or only until its end.
  explicit Realm(const std::string& file = "");

  // Refuses when there is nobody with that id, so it may come from a request. Good as long as the realm.
  Player& GetPlayer(int id);
  // Makes the player if there is none with that id.
  Player& AddPlayer(int id);
  // Forgets all that the player has. What their game still sends reaches nobody.
  void RemovePlayer(Player& player);
  bool HasPlayer(int id);
  std::vector<int> PlayerIds();
  // Called first by GetPlayer: this is when neighbours move in.
  void (*onAskedFor)(Realm& realm, int id) = nullptr;

  // Called first when something is told to a player, also to one who isn't connected. May refuse it.
  void (*onTold)(Realm& realm, int id) = nullptr;

  // Believes what the game says, also where nobody can check it, such as who somebody is at an outside
  // service, or where it can't come from playing.
  bool isForDevelopers = false;

  // The records that don't belong to one player.
  Records& World() { return world_; }
  std::map<int, Player>& Players() { return players_; }  // those asked for so far

  // Does something as a whole: what it edits is stored and what it pushes is sent when it has succeeded. When
  // it throws, none of that happens. Within another action it is simply a part of that one.
  void Do(const std::function<void()>& action);
  // Whether the action at hand, or else the last one, has changed anything.
  bool HasChanges() const { return !edited_.empty() || store_.Writes() != writes_; }
  // Changes what is stored, whoever it belongs to; see Store::Rewrite. Only between two requests.
  void Rewrite(const Store::Change& change);
  // The rows that the action at hand adds are there for that player, wherever they lie. One for whom the
  // server keeps more than `most` bytes is refused whatever adds to it.
  void ChargeTo(int player, int64_t most);
  // Adds a last step to the action at hand.
  void Afterwards(std::function<void()> step) { afterwards_.push_back(std::move(step)); }

  // The realm's one T, for what is neither stored nor undone: hooks, indexes, caches.
  template <class T>
  T& Shared() {
    std::shared_ptr<void>& shared = shared_[typeid(T)];
    if (!shared) shared = std::make_shared<T>();
    return *static_cast<T*>(shared.get());
  }

 private:
  friend class Player;
  Player& Load(int id);
  void End(bool keep);

  Store store_;
  std::vector<Records*> edited_;
  Records world_{store_, {}, edited_};
  std::map<int, Player> players_;
  std::vector<std::pair<std::shared_ptr<Peer>, std::string>> pushes_;
  std::vector<std::function<void()>> afterwards_;
  std::map<std::type_index, std::shared_ptr<void>> shared_;
  bool isDoing_ = false;
  int64_t writes_ = 0;               // the store's before the action at hand
  int64_t kept_ = 0, mostKept_ = 0;  // for who is charged: before the action, and at most
};

}  // namespace server
