/*
 * Joins the realm, the accounts, the two services and the served files into one table of routes.
 * The pages from the hooks are copied into it once, after the features have been added, so a page
 * hooked in later isn't served. Each of those pages runs inside Realm::Do. Both websocket doors
 * turn a token into a player's number and refuse 0.
 */
#include "server/Server.h"

#include <sstream>

#include "engine/core/Cipher.h"
#include "engine/core/Files.h"
#include "engine/core/Run.h"
#include "server/AssetVersions.h"
#include "server/content/ContentFiles.h"
#include "server/features/Features.h"

namespace server {

namespace {

struct FileSecret {
  std::string value;
  FIELDS(value)
};

// The secret stays the same, since everyone who has the files would fetch them again otherwise.
void PublishContent(Realm& realm, ConfigFiles& files) {
  realm.Do([&] {
    // Made only while the stored one is empty; later starts read back the same value.
    if (realm.World().Get<FileSecret>().value.empty())
      realm.World().Edit<FileSecret>().value = engine::RandomKey().substr(32);
    files.secret = realm.World().Get<FileSecret>().value;
  });
  Publish(engine::Run::Get<Content>(), files);
}

// No mail leaves this machine: whoever runs the server reads the newest ones in a file.
void KeepMail(const std::string& file, const std::string& address, const std::string& code) {
  constexpr size_t kKeptBytes = 8192;
  const std::string mails =
      fmt::format("To {}: your code is {}\n{}", address, code, engine::Files::Read(file).value_or(""));
  // The newest mail stands first, so the cut drops the oldest. It falls behind the last line break
  // at or before position 8192, which keeps whole lines only; a shorter text stays as it is.
  engine::Files::WritePrivate(file, mails.substr(0, mails.rfind('\n', kKeptBytes) + 1));
}

void ForgetMail(const std::string& file, const std::string& address) {
  std::istringstream mails(engine::Files::Read(file).value_or(""));
  std::string kept;
  for (std::string mail; std::getline(mails, mail);)
    if (!mail.starts_with(fmt::format("To {}: ", address))) kept += mail + "\n";
  engine::Files::WritePrivate(file, kept);
}

}  // namespace

Server::Server(const std::string& file) : realm(file) {
  AddFeatures(game, social);
  for (const auto& [path, write] : realm.Shared<Hooks>().pages) {
    // The function is copied into the page, but the server is held by `this`: it must stay in
    // place as long as its routes are used.
    routes.pages[path] = [this, write = write](const Request& request) {
      Reply reply;
      realm.Do([&] { reply = write(realm, request); });
      return reply;
    };
  }
  accounts.AddPages(routes);
  engine::Run::Get<AssetVersions>().AddPages(routes);
  if (!file.empty()) {
    // A bare file name has an empty parent, so "updates" and "mail.txt" are then looked for in the
    // working directory.
    const std::filesystem::path folder = std::filesystem::path(file).parent_path();
    engine::Run::Get<AssetVersions>().Load(folder / "updates");
    accounts.onMail = std::bind_front(KeepMail, (folder / "mail.txt").string());
    accounts.onForget = std::bind_front(ForgetMail, (folder / "mail.txt").string());
  }
  PublishContent(realm, engine::Run::Get<ConfigFiles>());
  engine::Run::Get<ConfigFiles>().AddPages(routes);

  routes.doors[kGamePath] = [this](const Request& request, std::shared_ptr<Peer> peer) {
    const int player = accounts.Owner(request.Query("token"));
    // The number is compared as text: player 17 has to send "17", and "017" is refused.
    const bool right = player != 0 && request.Query("sendID") == std::to_string(player);
    return right ? game.Admit(player, request, std::move(peer)) : nullptr;
  };
  routes.doors[kSocialPath] = [this](const Request& request, std::shared_ptr<Peer> peer) {
    const int player = accounts.Owner(request.Query("token"));
    return player != 0 ? social.Admit(player, request, std::move(peer)) : nullptr;
  };
}

}  // namespace server
