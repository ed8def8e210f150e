/*
 * Reads and writes whole zip archives in memory with libzip. ReadZip unpacks into a map, Unzip
 * puts that map on disk after checking the names, and Zip packs a map into bytes. The owning
 * pointers free what libzip hands out on an early return; where a successful call takes an object
 * over, the pointer releases it, or it would be freed twice.
 */
#include "engine/core/Zip.h"

#include <zip.h>

#include <stdexcept>

#include "engine/core/Files.h"

namespace engine {

namespace {

constexpr uint32_t kFastest = 1;          // of the levels of compression
constexpr uint64_t kLargest = 512 << 20;  // unpacked: more than any honest archive of the game

template <auto free>
struct Freer {
  template <class T>
  void operator()(T* object) const {
    free(object);
  }
};
using Archive = std::unique_ptr<zip_t, Freer<zip_discard>>;
using Entry = std::unique_ptr<zip_file_t, Freer<zip_fclose>>;
using Source = std::unique_ptr<zip_source_t, Freer<zip_source_free>>;

struct Error : zip_error_t {
  Error() { zip_error_init(this); }
  ~Error() { zip_error_fini(this); }
};

}  // namespace

// On failure the map keeps what was read before it.
std::string ReadZip(std::string_view bytes, std::map<std::string, std::string>& files) {
  Error error;
  // The 0 leaves the bytes with the caller and uncopied: they have to outlast the archive.
  Source source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error));
  const Archive archive(source ? zip_open_from_source(source.get(), ZIP_RDONLY | ZIP_CHECKCONS, &error)
                               : nullptr);
  if (!archive) return zip_error_strerror(&error);
  (void)source.release();  // now the archive's

  uint64_t total = 0;
  for (zip_int64_t i = 0, count = zip_get_num_entries(archive.get(), 0); i < count; ++i) {
    zip_stat_t entry;
    if (zip_stat_index(archive.get(), zip_uint64_t(i), 0, &entry)) return zip_strerror(archive.get());
    const std::string_view name = entry.name;
    if (name.ends_with('/')) continue;
    // Testing the single size first keeps the sum from wrapping: both parts are at most 512 MiB
    // when added.
    if (entry.size > kLargest || (total += entry.size) > kLargest) return "too large";
    std::string& content = files[entry.name];
    content.resize(entry.size);
    const Entry file(zip_fopen_index(archive.get(), zip_uint64_t(i), 0));
    char beyond;  // the checksum is compared when the end is reached
    // The second read must give 0: 1 means more data than the stated size, -1 a failed check.
    if (!file || zip_fread(file.get(), content.data(), entry.size) != zip_int64_t(entry.size) ||
        zip_fread(file.get(), &beyond, 1) != 0)
      return fmt::format("{} is damaged", name);
  }
  return "";
}

std::string Unzip(std::string_view archive, const std::string& folder) {
  std::map<std::string, std::string> files;
  if (std::string error = ReadZip(archive, files); !error.empty()) return error;
  // A pass of its own, so that a bad last name is found before the first file is written. A failed
  // write below leaves the earlier files in place.
  for (const auto& [name, content] : files)
    if (!Files::Inside(folder, name)) return fmt::format("the name \"{}\" leads out of the folder", name);
  for (const auto& [name, content] : files)
    if (const std::string path = *Files::Inside(folder, name); !Files::Write(path, content))
      return fmt::format("can't write {}", path);
  return "";
}

std::string Zip(const std::map<std::string, std::string>& files) {
  Error error;
  const auto check = [](bool worked, const char* reason) {
    if (!worked) throw std::runtime_error(fmt::format("can't make an archive: {}", reason));
  };
  zip_source_t* const target = zip_source_buffer_create(nullptr, 0, 0, &error);
  check(target, zip_error_strerror(&error));
  Archive archive(zip_open_from_source(target, ZIP_CREATE | ZIP_TRUNCATE, &error));
  check(archive != nullptr, zip_error_strerror(&error));
  // Closing the archive gives up its reference to the buffer; this second one, held by `result`,
  // lets the bytes be read afterwards.
  zip_source_keep(target);  // past the archive's end
  const Source result(target);
  for (const auto& [name, content] : files) {
    // Points into the map's strings without a copy; libzip reads them in zip_close.
    Source source(zip_source_buffer(archive.get(), content.data(), content.size(), 0));
    const zip_int64_t index =
        source ? zip_file_add(archive.get(), name.c_str(), source.get(), ZIP_FL_ENC_UTF_8) : -1;
    check(index >= 0, zip_strerror(archive.get()));
    (void)source.release();
    // The server packs its files at each start: the best level takes three times as long, and saves a tenth.
    zip_set_file_compression(archive.get(), zip_uint64_t(index), ZIP_CM_DEFAULT, kFastest);
    // A DOS date packs years since 1980, month and day: 0 << 9 | 1 << 5 | 1 is 0x21.
    zip_file_set_dostime(archive.get(), zip_uint64_t(index), 0, 0x21,
                         0);  // 1980-01-01, so that no clock shows
  }
  check(zip_close(archive.get()) == 0, zip_strerror(archive.get()));
  (void)archive.release();

  zip_stat_t size;
  check(zip_source_stat(target, &size) == 0 && zip_source_open(target) == 0, "nothing written");
  std::string bytes(size.size, '\0');
  check(zip_source_read(target, bytes.data(), size.size) == zip_int64_t(size.size), "not all was written");
  zip_source_close(target);
  return bytes;
}

}  // namespace engine
