/*
 * Reads, replaces and lists files, and finds the folders that the program works with. Write and
 * WritePrivate both go through Replace, which fills a file beside the target and renames it at the
 * end, so readers meet the old content or the new. Errors of the system are gathered as error
 * codes and end in Report, which logs them and turns them into the returned bool.
 */
#include "engine/core/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/core/Log.h"
#include "engine/core/Run.h"

namespace engine {

namespace {

namespace fs = std::filesystem;

// The ending of a file that isn't whole yet. What a crash has left of one is overwritten the next time.
constexpr const char* kUnfinished = ".unfinished";

// Programs lie in build/KIND of the project, wherever that was moved to.
const fs::path& ProgramFolder() {
  // The link leads to the running program itself, so the working folder doesn't matter. It is read
  // once.
  static const fs::path folder = fs::read_symlink("/proc/self/exe").parent_path();
  return folder;
}

// Only a folder that DataFolder made itself is in temporary, and only that is removed at the end.
// One given to UseFolder is in path alone and stays.
struct RunsFolder {
  std::string path, temporary;
  ~RunsFolder() {
    std::error_code ignored;
    if (!temporary.empty()) fs::remove_all(temporary, ignored);
  }
};

bool Report(const char* what, const std::string& path, const std::error_code& error) {
  if (error) LogError("can't {} {}: {}", what, path, error.message());
  return !error;
}

// Must come right after the call that failed, as a later one may change errno.
std::error_code LastError() { return {errno, std::generic_category()}; }

// A single write may take only a part: of 10 bytes it may take 6, and the loop goes on with the
// last 4. One that a signal interrupted is tried again.
std::error_code WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) return LastError();
    bytes.remove_prefix(size_t(written));
  }
  return {};
}

// Writes beside the file and then puts the new one in its place.
bool Replace(const std::string& path, std::string_view bytes, bool isPrivate) {
  std::error_code error;
  const fs::path folder = fs::path(path).parent_path();
  if (!folder.empty()) fs::create_directories(folder, error);
  const std::string beside = path + kUnfinished;
  // Opened for this user only, so that private bytes are at no moment readable by others. What
  // lies there is emptied, but a symbolic link isn't followed.
  const int file =
      error ? -1 : open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW | O_CLOEXEC, 0600);
  if (file < 0) return Report("write", path, error ? error : LastError());
  // The mode given to open is ignored for a file left from before and narrowed by the umask for a
  // new one, so it is set here for both.
  if (fchmod(file, isPrivate ? 0600 : 0644)) error = LastError();
  if (!error) error = WriteAll(file, bytes);
  // The bytes must reach the disk before the rename gives them the final name.
  if (!error && isPrivate && fsync(file)) error = LastError();
  // Closes after an error too, but keeps the first error, which tells the cause.
  if (close(file) && !error) error = LastError();
  if (!error && rename(beside.c_str(), path.c_str())) error = LastError();
  if (error) unlink(beside.c_str());
  return Report("write", path, error);
}

}  // namespace

const std::string& Files::DataFolder() {
  auto& folder = Run::Get<RunsFolder>();
  if (folder.path.empty()) {
    // mkdtemp writes the real name over the X's in this string, so it needs the string's own
    // buffer.
    std::string made = (fs::temp_directory_path() / "island-XXXXXX").string();
    if (!mkdtemp(made.data()))
      throw fs::filesystem_error("no folder for this run", std::error_code(errno, std::generic_category()));
    folder.path = folder.temporary = made;
  }
  return folder.path;
}

void Files::UseFolder(std::string data) { Run::Get<RunsFolder>().path = std::move(data); }

std::string Files::Project(std::string_view path) {
  // From build/KIND, two steps up lead to the project.
  return ProgramFolder().parent_path().parent_path() / path;
}

std::optional<std::string> Files::BuiltIn(std::string_view name) {
  // The project's assets come before those beside the program, so a file in both is read from the
  // project.
  for (const std::string& folder : {Project("assets"), (ProgramFolder() / "assets").string()})
    if (const auto path = Inside(folder, name); path && Exists(*path)) return Read(*path);
  return std::nullopt;
}

std::optional<std::string> Files::Read(const std::string& path) {
  std::error_code error;
  const uintmax_t size = fs::file_size(path, error);
  if (error) {
    if (error != std::errc::no_such_file_or_directory && error != std::errc::is_a_directory)
      Report("read", path, error);
    return std::nullopt;
  }
  std::string bytes(size, '\0');
  std::ifstream in(path, std::ios::binary);
  in.read(bytes.data(), std::streamsize(size));
  // Also fails when the file has shrunk since its size was taken; a part is not returned as if it
  // were the whole.
  if (!in) {
    Report("read", path, std::make_error_code(std::errc::io_error));
    return std::nullopt;
  }
  return bytes;
}

bool Files::Write(const std::string& path, std::string_view bytes) { return Replace(path, bytes, false); }
bool Files::WritePrivate(const std::string& path, std::string_view bytes) {
  return Replace(path, bytes, true);
}

bool Files::Move(const std::string& from, const std::string& to) {
  std::error_code error;
  fs::rename(from, to, error);
  return Report("move", from, error);
}

bool Files::Delete(const std::string& path) {
  std::error_code error;
  fs::remove_all(path, error);
  return Report("delete", path, error);
}

bool Files::Exists(const std::string& path) {
  std::error_code error;
  return fs::is_regular_file(path, error);
}

std::vector<std::string> Files::Names(const std::string& folder) {
  std::vector<std::string> names;
  std::error_code error;
  // With error codes nothing is thrown here, and a folder that is missing gives an empty list.
  // Unfinished files of Replace are left out.
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
    if (entry->is_regular_file(error) && entry->path().extension() != kUnfinished)
      names.push_back(entry->path().filename().string());
  std::sort(names.begin(), names.end());
  return names;
}

std::optional<std::string> Files::Inside(std::string_view folder, std::string_view name) {
  size_t start = 0;
  while (start <= name.size()) {
    const size_t end = std::min(name.find('/', start), name.size());
    const std::string_view part = name.substr(start, end - start);
    // Splits at "/" and checks each part. An empty part means an empty name or a slash at the
    // start, at the end or doubled: "a/" has the parts "a" and "", and gives nothing, as does
    // "a/../b".
    if (part.empty() || part == "." || part == ".." ||
        part.find_first_of(std::string_view("\\\0", 2)) != part.npos)
      return std::nullopt;
    start = end + 1;
  }
  return fmt::format("{}/{}", folder, name);
}

}  // namespace engine
