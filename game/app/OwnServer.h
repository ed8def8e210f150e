// A game server for one player alone, in a process of its own that ends with this program.
#pragma once
#include <string>

namespace game {

class OwnServer {
 public:
  // Keeps its state in the folder. One for developers believes more of what the game tells it. Throws when it
  // can't be started.
  explicit OwnServer(const std::string& folder, bool forDevelopers = false);
  ~OwnServer();
  OwnServer(const OwnServer&) = delete;

  // "http://127.0.0.1:1234"
  const std::string& Url() const { return url_; }
  int Process() const { return process_; }

  // Once a frame: starts a server that has died again, at the same address. Throws what to tell the player
  // when that fails, or when it dies again and again.
  void KeepAlive();

 private:
  bool Start(const std::string& port);
  void Stop();

  const std::string folder_;
  const bool forDevelopers_;
  int restarts_ = 0;
  std::string url_;
  int process_ = 0;
  int input_ = -1;  // the server ends when this closes, also when the program is killed
};

// Everything goes to that server from now on. The address is as OwnServer gives it.
void UseServer(const std::string& url);

// Where that data folder has what belongs to a server: a sign-in holds on one only, and no other may get to
// see its token.
std::string FolderOn(const std::string& url, const std::string& data);

}  // namespace game
