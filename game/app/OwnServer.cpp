#include "game/app/OwnServer.h"

#include <filesystem>
#include <stdexcept>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "game/config/ConfigManager.h"

namespace game {

namespace {

// It stands beside this program.
std::string Program() {
  return std::filesystem::read_symlink("/proc/self/exe").replace_filename("island-server");
}

std::string ReadLine(int file) {
  std::string line;
  for (char letter; read(file, &letter, 1) == 1 && letter != '\n';) line += letter;
  return line;
}

}  // namespace

OwnServer::OwnServer(const std::string& folder) {
  int input[2], output[2];
  if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0)
    throw std::runtime_error("no pipes for the server");
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, input[0], STDIN_FILENO);
  posix_spawn_file_actions_adddup2(&files, output[1], STDOUT_FILENO);
  std::string program = Program(), option = "--data", value = folder;
  char* const arguments[] = {program.data(), option.data(), value.data(), nullptr};
  const int error = posix_spawn(&process_, program.c_str(), &files, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&files);
  close(input[0]);
  close(output[1]);
  input_ = input[1];
  if (error == 0) url_ = ReadLine(output[0]);
  close(output[0]);
  if (!url_.empty()) return;
  close(input_);
  if (error == 0) waitpid(process_, nullptr, 0);
  throw std::runtime_error("the server doesn't start: " + program);
}

OwnServer::~OwnServer() {
  close(input_);
  waitpid(process_, nullptr, 0);
}

void UseServer(std::string url) {
  while (url.ends_with('/')) url.pop_back();
  const std::string sockets = "ws" + url.substr(std::min(url.size(), std::string_view("http").size()));
  auto& servers = ConfigManager::CurrentConfig();
  servers.baseUrl = servers.emailUrl = url;
  servers.ipWsUrl = sockets + "/game";
  servers.chatWsUrl = sockets + "/social";
  servers.offlineNotifyUrl = url + "/notify";
  servers.translateUrl = url + "/translate";
}

}  // namespace game
