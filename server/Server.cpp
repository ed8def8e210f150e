#include "server/Server.h"

#include <charconv>

#include "engine/core/Run.h"
#include "server/features/Features.h"

namespace server {

Server::Server(const std::string& file) : realm(file) {
  AddFeatures(game, social);
  accounts.AddPages(routes);
  engine::Run::Get<ConfigFiles>().AddPages(routes);

  routes.doors[kGamePath] = [this](const Request& request, std::shared_ptr<Peer> peer) {
    const int player = accounts.Owner(request.Query("token"));
    const bool right = player != 0 && request.Query("sendID") == std::to_string(player);
    return right ? game.Admit(player, request, std::move(peer)) : nullptr;
  };
  routes.doors[kSocialPath] = [this](const Request& request, std::shared_ptr<Peer> peer) {
    const int player = accounts.Owner(request.Query("token"));
    return player != 0 ? social.Admit(player, request, std::move(peer)) : nullptr;
  };
}

}  // namespace server
