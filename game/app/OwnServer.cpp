/*
 * Runs the game server as a child process and points the game's configuration at a server. Two
 * pipes tie the processes together: the child's first line of output is its address, and the end
 * of its input is its signal to stop. Start sets address, process and input together, KeepAlive
 * starts the child again after a death, and Stop undoes it.
 */
#include "game/app/OwnServer.h"

#include <filesystem>
#include <stdexcept>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "game/config/ConfigManager.h"

namespace game {

namespace {

// The server's program lies beside this one.
std::string Program() {
  return std::filesystem::read_symlink("/proc/self/exe").replace_filename("island-server");
}

std::string ReadLine(int file) {
  std::string line;
  for (char letter; read(file, &letter, 1) == 1 && letter != '\n';) line += letter;
  return line;
}

}  // namespace

OwnServer::OwnServer(const std::string& folder, bool forDevelopers)
    : folder_(folder), forDevelopers_(forDevelopers) {
  if (!Start("0")) throw std::runtime_error("the server doesn't start: " + Program());
}

OwnServer::~OwnServer() { Stop(); }

void OwnServer::KeepAlive() {
  constexpr int kMostRestarts = 5;
  // With WNOHANG, waitpid returns 0 while the child still runs.
  if (process_ != 0 && waitpid(process_, nullptr, WNOHANG) == 0) return;
  // The child has been reaped, so Stop must only close the pipe and not wait for it.
  process_ = 0;
  Stop();
  LogWarning("the game's own server has died");
  // Reuses the port behind the last colon, so addresses handed out earlier stay valid. The count
  // is never reset: the sixth death throws.
  if (++restarts_ > kMostRestarts || !Start(url_.substr(url_.rfind(':') + 1)))
    throw std::runtime_error(
        "The game's server has stopped. Your island is kept: please start the game again.");
}

bool OwnServer::Start(const std::string& port) {
  int input[2], output[2];
  // O_CLOEXEC keeps the child from inheriting our ends. Holding the writing end of its own input,
  // it would never see that input close.
  if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0)
    throw std::runtime_error("no pipes for the server");
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, input[0], STDIN_FILENO);
  posix_spawn_file_actions_adddup2(&files, output[1], STDOUT_FILENO);
  std::string words[] = {
      Program(), "--data", folder_, "--port", port, "--developer", forDevelopers_ ? "yes" : "no"};
  char* arguments[std::size(words) + 1] = {};
  for (size_t i = 0; i < std::size(words); ++i) arguments[i] = words[i].data();
  if (posix_spawn(&process_, arguments[0], &files, nullptr, arguments, environ) != 0) process_ = 0;
  posix_spawn_file_actions_destroy(&files);
  close(input[0]);
  // Unless our copy of the writing end is closed, ReadLine would wait forever for a child that
  // died without a word.
  close(output[1]);
  input_ = input[1];
  url_ = ReadLine(output[0]);
  close(output[0]);
  if (url_.empty()) Stop();
  return !url_.empty();
}

void OwnServer::Stop() {
  // Closing comes first, since the wait below lasts until the child has ended.
  if (input_ >= 0) close(std::exchange(input_, -1));
  if (process_ != 0) waitpid(std::exchange(process_, 0), nullptr, 0);
}

void UseServer(const std::string& url) {
  // Only "http" is replaced, so "https" becomes "wss".
  const std::string sockets = "ws" + url.substr(std::string_view("http").size());
  auto& servers = ConfigManager::CurrentConfig();
  servers.baseUrl = servers.emailUrl = url;
  servers.ipWsUrl = sockets + "/game";
  servers.chatWsUrl = sockets + "/social";
  servers.offlineNotifyUrl = url + "/notify";
  servers.translateUrl = url + "/translate";
}

std::string FolderOn(const std::string& url, const std::string& data) {
  return data + "/servers/" + Md5(url);
}

}  // namespace game
