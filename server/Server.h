// The stand-in for all services that the game talks to. It keeps each player's state and decides what
// happens; a client that asks for something impossible is refused.
//
//   Server server(file);
//   WebServer web(server.routes);     // reached by sockets, or by a DirectNetwork
//   for (;;) web.Wait(0.1), server.Update();
//
// What the players can do stands in features/, a file for each feature.
#pragma once
#include "server/Accounts.h"
#include "server/ConfigFiles.h"
#include "server/Service.h"

namespace server {

class Server {
 public:
  // Keeps its state in that file, or only until its end.
  explicit Server(const std::string& file = "");

  // Does what is due. Once a frame, or a few times each second.
  void Update() { game.Update(), social.Update(); }

  // The paths of the two websockets. All pages are below "/".
  static constexpr const char* kGamePath = "/game";
  static constexpr const char* kSocialPath = "/social";

  Realm realm;
  Accounts accounts{realm};
  Service game{realm, Service::Kind::Game}, social{realm, Service::Kind::Social};
  Routes routes;
};

}  // namespace server
