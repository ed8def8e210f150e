/*
 * Keeps texts in files and, in one index, the second at which each expires. The constructor loads
 * the index and at times starts a sweep of expired entries; a save makes room, notes the expiry,
 * writes the text and then rewrites the whole index. A read asks the index first and opens the
 * file only for an entry that is still good. Writer and Reader share one format, so a change to
 * either needs the same change in the other.
 */
#include "game/net/rest/SimpleCache.h"

#include <limits>

#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"

namespace game {

namespace {

constexpr size_t kMaxCacheFile = 1000;
constexpr char kObject = 2, kNumber = 4;

int Now() { return static_cast<int>(Run::Get<Clock>().Utc()); }

// The index: objects and numbers as bytes, the lowest first.
class Writer {
 public:
  std::string bytes;
  template <class T>
  void Raw(T value) {
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
  }
  void Text(std::string_view text) {
    // The length goes first, seven bits to a byte, with the top bit set while more follow: 300
    // becomes 172, 2.
    for (size_t left = text.size();; left >>= 7) {
      bytes += static_cast<char>((left & 127) | (left > 127 ? 128 : 0));
      if (left <= 127) break;
    }
    bytes += text;
  }
  void Object(size_t count) { bytes += kObject, Raw(static_cast<int32_t>(count)); }
  void Number(std::string_view name, double value) { Text(name), bytes += kNumber, Raw(value); }
};

// Throws where the bytes end too early.
class Reader {
 public:
  explicit Reader(std::string_view bytes) : bytes_(bytes) {}
  std::string_view Take(size_t count) {
    if (count > bytes_.size()) throw std::runtime_error("it ends too early");
    const std::string_view taken = bytes_.substr(0, count);
    bytes_.remove_prefix(count);
    return taken;
  }
  template <class T>
  T Raw() {
    T value;
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
  }
  std::string Text() {
    size_t size = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      const uint8_t byte = Raw<uint8_t>();
      size |= size_t(byte & 127) << shift;
      if (byte < 128) break;
    }
    return std::string(Take(size));
  }
  int32_t Object() { return Expect(kObject), Raw<int32_t>(); }
  int Number() {
    Expect(kNumber);
    // Clamped first, since casting a double outside the range of int is undefined.
    return static_cast<int>(std::clamp<double>(Raw<double>(), INT_MIN, INT_MAX));
  }

 private:
  void Expect(char kind) {
    if (Raw<char>() != kind) throw std::runtime_error("something else stands there");
  }
  std::string_view bytes_;
};

}  // namespace

SimpleCache::SimpleCache() {
  if (!Files::Exists(GetDicFile())) return;
  LoadDic();
  ++loadCount_;
  // Sweeps at loads 1, 11, 21 and so on, or when the index is nearly full. The raised count
  // reaches the disk with the next SaveDic.
  if (loadCount_ % 10 == 1 || cacheFileDic_.size() > 900) Forget(CheckCacheExpired(stop_.Token()));
}

std::string SimpleCache::GetDicFile() { return Files::DataFolder() + "/HttpFileCache/dic"; }

// Named after the key, as far as file systems allow it.
std::string SimpleCache::GetCacheFile(std::string_view key, bool chat) {
  std::string name = ToBase64(key);
  std::ranges::replace(name, '/', '_');
  // Base64 makes four characters of three bytes, so a key of 150 bytes still fits into 200; a
  // longer one is named by its hash.
  if (name.size() > 200) name = Sha256(key);
  return Files::DataFolder() + (chat ? "/Chat/" : "/HttpFileCache/") + name;
}

void SimpleCache::LoadDic() {
  try {
    const std::string bytes = Files::Read(GetDicFile()).value_or("");
    Reader reader(bytes);
    for (int members = reader.Object(); members > 0; --members) {
      // The members may come in either order; one not called loadCount is read as a table of keys
      // and expiries. If the bytes end early, the entries read so far stay.
      if (reader.Text() == "loadCount") {
        loadCount_ = reader.Number();
        continue;
      }
      for (int count = reader.Object(); count > 0; --count) {
        const std::string key = reader.Text();
        cacheFileDic_[key] = reader.Number();
      }
    }
  } catch (const std::exception& error) {
    LogError("the index of the cache can't be read: {}", error.what());
  }
}

void SimpleCache::SaveDic() const {
  Writer writer;
  // Has to equal the number of members written below, as LoadDic counts by it.
  writer.Object(2);
  writer.Text("caches");
  writer.Object(cacheFileDic_.size());
  for (const auto& [key, expiry] : cacheFileDic_) writer.Number(key, expiry);
  writer.Number("loadCount", loadCount_);
  Files::Write(GetDicFile(), writer.bytes);
}

void SimpleCache::SaveCache(const std::string& key, std::string_view data, int lifetime, bool chat) {
  SaveCacheWithExpiredTime(key, data, Now() + lifetime, chat);
}

void SimpleCache::SaveCacheWithExpiredTime(const std::string& key, std::string_view data, int expiry,
                                           bool chat) {
  LruClear(chat);
  cacheFileDic_[key] = expiry;
  if (!data.empty()) Files::Write(GetCacheFile(key, chat), data);
  SaveDic();
}

void SimpleCache::LruClear(bool chat) {
  if (cacheFileDic_.size() <= kMaxCacheFile) return;
  // Picks the entry that expires soonest, however recently it was read.
  const auto first =
      std::ranges::min_element(cacheFileDic_, {}, [](const auto& entry) { return entry.second; });
  // Copies the key, because ClearCache takes it by reference and still needs it after erasing the
  // entry that holds it.
  ClearCache(std::string(first->first), chat);
}

std::optional<std::string> SimpleCache::ReadCache(const std::string& key, bool chat) const {
  if (!IsCacheExpiredOrNotExit(key)) return Files::Read(GetCacheFile(key, chat));
  LogInfo("Cache is expired or not exit!");
  return std::nullopt;
}

bool SimpleCache::IsCacheExpiredOrNotExit(const std::string& key) const {
  const auto entry = cacheFileDic_.find(key);
  // The second of expiry still counts as good: an expiry of 1000 is fresh at 1000 and over at
  // 1001.
  return entry == cacheFileDic_.end() || entry->second < Now();
}

void SimpleCache::ClearCache(const std::string& key, bool chat) {
  cacheFileDic_.erase(key);
  Files::Delete(GetCacheFile(key, chat));
}

// A few files in each frame.
Task<> SimpleCache::CheckCacheExpired(std::stop_token stop) {
  std::vector<std::string> keys;
  // Copied, since ClearCache erases entries and saves can change the map between frames. Each key
  // is therefore checked again when its turn comes.
  for (const auto& [key, expiry] : cacheFileDic_) keys.push_back(key);
  int cleared = 0;
  for (const std::string& key : keys) {
    if (!IsCacheExpiredOrNotExit(key)) continue;
    ClearCache(key);
    if (++cleared % 20 == 0) co_await NextFrame(stop);
  }
}

}  // namespace game
