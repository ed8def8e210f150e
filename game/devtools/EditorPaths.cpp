/*
 * Finds the art folder by asking git for the submodules of the assets project and derives the
 * other paths from the first one. ExecuteGit starts git as a child process, waits for it and
 * returns what it printed; PathsIn picks the names out of that. A failure of git ends as an empty
 * list, and so as the folder "Assets".
 */
#include "game/devtools/EditorPaths.h"

#include <ranges>

#include <fcntl.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace game {
namespace {

// A file in memory, which never fills up as a pipe does.
class Output {
 public:
  // The descriptor itself closes when git starts. The copies made by dup2 don't have that flag, so
  // git keeps them as its output and errors.
  explicit Output(const char* name) : file_(memfd_create(name, MFD_CLOEXEC)) {}
  ~Output() { close(file_); }
  Output(const Output&) = delete;

  int File() const { return file_; }
  std::string Text() const {
    std::string text(size_t(std::max<off_t>(lseek(file_, 0, SEEK_END), 0)), '\0');
    // Reads from the start whatever the file's position is, since git's writing and the lseek
    // above have moved it. A failure gives -1 and ends as empty text.
    const ssize_t length = pread(file_, text.data(), text.size(), 0);
    text.resize(size_t(std::max<ssize_t>(length, 0)));
    return text;
  }

 private:
  int file_;
};

}  // namespace

// Members are initialised in the order of their declaration, so the root paths have to be declared
// before those that are built from them.
EditorPaths::EditorPaths(const std::string& firstModule)
    : FirstModule(firstModule),
      ArtResourceRootPath("Assets/" + firstModule + "/"),
      ArtUnitFbxPath(ArtResourceRootPath + "/Fbx/BattleUnit"),
      ArtBuildingFbxPath(ArtResourceRootPath + "/Fbx/Building"),
      ArtEffectPath(ArtResourceRootPath + "/Effects"),
      EditableAssetsPath("Assets/" + firstModule + "/ArtTools/ResourceCheck/EditableAssets"),
      SpriteCheckAsset(EditableAssetsPath + "/sprite检查.asset"),
      UnitFbxCheckAsset(EditableAssetsPath + "/单位Fbx检查.asset"),
      BuildingFbxCheckAsset(EditableAssetsPath + "/建筑Fbx检查.asset"),
      EffectCheckAsset(EditableAssetsPath + "/特效检查.asset") {}

std::optional<std::string> EditorPaths::ExecuteGit(const std::string& folder,
                                                   std::vector<std::string> arguments) {
  // Joined before "git -C" and the folder are put in front, so the log names only what the caller
  // asked for.
  const std::string asked = fmt::format("{}", fmt::join(arguments, " "));
  arguments.insert(arguments.begin(), {"git", "-C", folder});
  std::vector<char*> words;
  // These point into the strings of arguments, which must not change until git has been started.
  // The null after them ends the list.
  for (std::string& argument : arguments) words.push_back(argument.data());
  words.push_back(nullptr);

  const Output output("git output"), errors("git errors");
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
  posix_spawn_file_actions_adddup2(&files, output.File(), STDOUT_FILENO);
  posix_spawn_file_actions_adddup2(&files, errors.File(), STDERR_FILENO);
  pid_t process = 0;
  const bool begun = posix_spawnp(&process, "git", &files, nullptr, words.data(), environ) == 0;
  posix_spawn_file_actions_destroy(&files);
  int status = -1;
  // Blocks the caller until git has ended; only then are both outputs complete.
  if (begun) waitpid(process, &status, 0);
  if (begun && WIFEXITED(status) && WEXITSTATUS(status) == 0) return output.Text();
  LogError("{} 执行ExitCode : {}\n{}", asked, begun ? WEXITSTATUS(status) : -1, errors.Text());
  return std::nullopt;
}

std::vector<std::string> EditorPaths::GetSubmodulePaths() {
  return PathsIn(ExecuteGit(Files::Project("assets"), {"submodule", "foreach", "pwd"}).value_or(""));
}

// From "Entering 'art'" and the line of pwd after it, only "art" is taken: lines that don't begin
// with the word are passed over.
std::vector<std::string> EditorPaths::PathsIn(std::string_view output) {
  constexpr std::string_view kBefore = "Entering", kSpaces = " \t\r'";
  std::vector<std::string> paths;
  for (const auto part : std::views::split(output, '\n')) {
    std::string_view line(part.begin(), part.end());
    // A blank line gives npos, which min turns into the length, so the line becomes empty instead
    // of being cut out of range.
    line.remove_prefix(std::min(line.find_first_not_of(kSpaces), line.size()));
    if (!line.starts_with(kBefore)) continue;
    std::string path(line.substr(kBefore.size()));
    std::erase(path, '\'');
    path.erase(0, path.find_first_not_of(kSpaces));
    path.erase(path.find_last_not_of(kSpaces) + 1);
    paths.push_back(std::move(path));
  }
  return paths;
}

std::string EditorPaths::GetFirstSubmodule() {
  const std::vector<std::string> paths = GetSubmodulePaths();
  return paths.empty() ? "Assets" : paths.front();
}

}  // namespace game
