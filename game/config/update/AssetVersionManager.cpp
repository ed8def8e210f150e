/*
 * Fetches asset manifests and the bundles they name, checks them by size and MD5, and maps asset
 * names to the files on disk. The calls build on each other: MissingManifests and Fetch come
 * first, since bundles are known only from a manifest that is here, then MissingBundles and Fetch,
 * then ApplyChanges. What has been applied is kept in versions.json, from which LoadVersions
 * rebuilds the path table. Files are stored under their checksum, so manifests that share a bundle
 * share one copy.
 */
#include "game/config/update/AssetVersionManager.h"

#include <filesystem>

#include "engine/core/AssetPatches.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/net/Network.h"

namespace game {
namespace {

// 256 MB. Files are read into memory whole for their checksum, so this bounds that too.
constexpr int64_t kLargestFile = 256 << 20;

std::string AssetVersionsFile() { return AssetVersionManager::Folder() + "/versions.json"; }
std::string PathOf(const AssetBundle& file) { return AssetVersionManager::Folder() + "/" + file.hash; }
AssetBundle FileOf(const AssetVersionEntry& entry) { return {entry.file, entry.hash, entry.size}; }

// The checksum becomes the name of a file.
bool IsSound(const AssetBundle& file) {
  // Exactly 32 lowercase hex digits leave no room for a slash or dots that would lead out of the
  // folder.
  return file.hash.size() == 32 && file.hash.find_first_not_of("0123456789abcdef") == std::string::npos &&
         file.size >= 0 && file.size <= kLargestFile;
}

// Only assets under these folders can be replaced. One other name, or one like "Sound/../x", makes
// ReadManifest refuse the whole manifest.
bool MayBeReplaced(std::string_view asset) {
  return (asset.starts_with("views/") || asset.starts_with("clips/") || asset.starts_with("Sound/")) &&
         asset.find("..") == asset.npos;
}

// Compares the size alone, which is cheap; IsIntact does the hashing. For a missing file file_size
// gives the largest uintmax_t, which can't equal a size that IsSound has let through.
bool IsHere(const AssetBundle& file) {
  std::error_code missing;
  return IsSound(file) && std::filesystem::file_size(PathOf(file), missing) == uintmax_t(file.size);
}

// Nothing for one that is missing, broken, or names what it has no business with.
std::optional<AssetManifest> ReadManifest(const AssetVersionEntry& entry) {
  AssetManifest manifest;
  if (!IsHere(FileOf(entry)) || !FromJson(Files::Read(PathOf(FileOf(entry))).value_or(""), manifest).empty())
    return std::nullopt;
  for (const AssetBundle& bundle : manifest.bundles) {
    if (!IsSound(bundle) || !MayBeReplaced(bundle.name)) return std::nullopt;
  }
  return manifest;
}

AssetVersionList ReadApplied() {
  AssetVersionList applied;
  // No file, as before the first update, is no error and gives an empty list.
  const std::optional<std::string> text = Files::Read(AssetVersionsFile());
  if (text && !FromJson(*text, applied).empty()) LogWarning("versions.json is damaged");
  return applied;
}

}  // namespace

AssetVersionList AssetVersionList::Only(int updateType) const {
  AssetVersionList part = *this;
  std::erase_if(part.entries, [&](const AssetVersionEntry& entry) { return entry.updateType != updateType; });
  return part;
}

AssetVersionList AssetVersionList::Only(std::string_view name) const {
  AssetVersionList part = *this;
  std::erase_if(part.entries, [&](const AssetVersionEntry& entry) { return entry.name != name; });
  return part;
}

int64_t DownloadBatch::TotalBytes() const {
  int64_t total = 0;
  for (const AssetBundle& file : files) total += file.size;
  return total;
}

std::string AssetVersionManager::SizeText(int64_t bytes) {
  constexpr std::pair<double, const char*> kUnits[] = {
      {1 << 30, "GB"}, {1 << 20, "MB"}, {1 << 10, "KB"}, {1, "B"}};
  // Takes the largest unit that fits: 1536 bytes give "1.5 KB". Rounding comes after that choice,
  // so 1048575 bytes give "1024 KB". Zero and negative sizes match no unit.
  for (const auto& [size, unit] : kUnits) {
    if (double(bytes) >= size)
      return fmt::format("{:g} {}", std::round(double(bytes) / size * 100) / 100, unit);
  }
  return "0 B";
}

std::string AssetVersionManager::Folder() { return Files::DataFolder() + "/Bundles"; }

// --- Fetching ---

Download AssetVersionManager::MissingManifests(const AssetVersionList& list) const {
  auto batch = std::make_shared<DownloadBatch>();
  batch->url = list.downloadUrl;
  for (const AssetVersionEntry& entry : list.entries) {
    // One refused entry spoils the batch: Fetch starts with the refusal as its error and so
    // downloads nothing.
    if (!IsSound(FileOf(entry)) || !Files::Inside(Folder(), entry.file))
      batch->refusal = DownloadError::Unsafe;
    else if (!IsHere(FileOf(entry)))
      batch->files.push_back(FileOf(entry));
  }
  return batch;
}

Download AssetVersionManager::MissingBundles(const AssetVersionList& list) const {
  auto batch = std::make_shared<DownloadBatch>();
  batch->url = list.downloadUrl;
  std::set<std::string> listed;
  for (const AssetVersionEntry& entry : list.entries) {
    // A manifest that isn't here is skipped without a sign, so an empty batch means complete only
    // when MissingManifests is empty too.
    if (!IsHere(FileOf(entry))) continue;
    const std::optional<AssetManifest> manifest = ReadManifest(entry);
    if (!manifest) {
      batch->refusal = DownloadError::Unsafe;
      continue;
    }
    for (const AssetBundle& bundle : manifest->bundles) {
      // Several manifests may name the same bundle; it is fetched and counted once. The server
      // offers bundles under their checksum, which therefore stands in for the name.
      if (!IsHere(bundle) && listed.insert(bundle.hash).second)
        batch->files.push_back({bundle.hash, bundle.hash, bundle.size});
    }
  }
  return batch;
}

Task<bool> AssetVersionManager::Fetch(Download batch, std::stop_token stop) {
  batch->downloadedBytes = batch->downloadedFiles = 0;
  // A new attempt forgets the last error but not a refusal. The batch still lists all its files;
  // those that have arrived are passed over below and count as downloaded.
  batch->error = batch->refusal;
  for (size_t i = 0; i < batch->files.size() && batch->error == DownloadError::None; ++i) {
    const AssetBundle file = batch->files[i];
    const int64_t before = batch->downloadedBytes;
    while (underWay_.contains(file.hash)) co_await NextFrame(stop);  // for another batch
    // Looked up after the wait, because the other batch may have brought the file. If that one
    // failed, this batch fetches it itself.
    if (!IsHere(file)) batch->error = co_await FetchFile(batch, file, stop);
    if (batch->error != DownloadError::None) break;
    ++batch->downloadedFiles;
    // Set from the value before the file, since the progress callback has moved the counter
    // meanwhile. This also counts files that needed no download.
    batch->downloadedBytes = before + file.size;
    if (batch->onUpdate) batch->onUpdate(*batch);
  }
  co_return batch->error == DownloadError::None;
}

Task<DownloadError> AssetVersionManager::FetchFile(Download batch, AssetBundle file, std::stop_token stop) {
  // IsHere looks for the final name, so a partial file never passes for a finished one. It stays
  // after a lost connection, for the next attempt to resume.
  const std::string unchecked = PathOf(file) + ".unchecked";
  HttpRequest request{.url = batch->url + (batch->url.ends_with('/') ? "" : "/") + file.name,
                      .file = unchecked,
                      .resume = true,
                      .largest = file.size};
  request.progress = [batch, before = batch->downloadedBytes, size = file.size](int64_t done, int64_t) {
    // Capped at the listed size, so that a longer reply can't push the progress past this file's
    // share.
    batch->downloadedBytes = before + std::min(done, size);
    if (batch->onUpdate) batch->onUpdate(*batch);
  };
  HttpReply reply;
  underWay_.insert(file.hash);
  try {
    reply = co_await Network::Get().Fetch(std::move(request), stop);
  } catch (...) {
    // Must go on this way out as well: a checksum left behind would keep other batches with the
    // same file waiting in Fetch.
    underWay_.erase(file.hash);
    throw;
  }
  underWay_.erase(file.hash);
  if (!reply.Ok()) {
    LogWarning("bundle {}: status {} {}", file.hash, reply.status, reply.errorText);
    co_return reply.error == HttpError::File ? DownloadError::Disk
    : reply.error == HttpError::TooLong      ? DownloadError::Damaged
                                             : DownloadError::Connection;
  }
  if (const std::string bytes = Files::Read(unchecked).value_or("");
      Md5(bytes) != file.hash || std::ssize(bytes) != file.size) {
    LogWarning("bundle {} has come damaged", file.hash);
    // Resuming would build on the bad bytes, so the next attempt has to start from nothing.
    Files::Delete(unchecked);
    co_return DownloadError::Damaged;
  }
  co_return Files::Move(unchecked, PathOf(file)) ? DownloadError::None : DownloadError::Disk;
}

// --- Using ---

void AssetVersionManager::ApplyChanges(const AssetVersionList& list) {
  const AssetVersionList before = ReadApplied();
  // An older list changes nothing; one of the same version is accepted, as when its manifests are
  // applied one after another.
  if (list.entries.empty() || list.assetVersion < before.assetVersion) return;
  AssetVersionList applied = list;
  // The list may be a part made by Only, so manifests it doesn't name are carried over: A and B
  // before, then B and C, give the new B and C, then the old A.
  for (const AssetVersionEntry& entry : before.entries) {
    if (list.Only(entry.name).entries.empty()) applied.entries.push_back(entry);
  }
  Files::Write(AssetVersionsFile(), ToJson(applied));
  Load(applied);
}

Task<bool> AssetVersionManager::IsIntact(AssetVersionList list, std::stop_token stop) {
  constexpr int64_t kBytesPerFrame = 4 << 20;
  const AssetVersionList applied = ReadApplied();
  std::vector<AssetBundle> files;
  for (const AssetVersionEntry& wanted : list.entries) {
    // Matched by name alone; the files are then checked against the checksums that were applied,
    // not those in the list.
    const auto entry = std::ranges::find(applied.entries, wanted.name, &AssetVersionEntry::name);
    if (entry == applied.entries.end() || !IsSound(FileOf(*entry))) co_return false;
    files.push_back(FileOf(*entry));
    if (const auto manifest = ReadManifest(*entry))
      files.insert(files.end(), manifest->bundles.begin(), manifest->bundles.end());
  }
  bool isIntact = true;
  int64_t bytes = 0;
  for (const AssetBundle& file : files) {
    if (Md5(Files::Read(PathOf(file)).value_or("")) != file.hash) {
      LogWarning("bundle {} has been damaged", file.hash);
      Files::Delete(PathOf(file));
      isIntact = false;
    }
    // Spreads the hashing over frames: after two files of 2 MB the sum reaches 4 MB and the next
    // frame is awaited. A single file is never split.
    if ((bytes += file.size) < kBytesPerFrame) continue;
    bytes = 0;
    co_await NextFrame(stop);
  }
  // Drops the paths of deleted files from the table. The manifests they belong to fail the check
  // in Load and are left out whole.
  if (!isIntact) LoadVersions();
  co_return isIntact;
}

void AssetVersionManager::LoadVersions() { Load(ReadApplied()); }

void AssetVersionManager::Load(const AssetVersionList& list) {
  auto& patches = Run::Get<AssetPatches>().paths;
  patches.clear();
  for (const AssetVersionEntry& entry : list.entries) {
    const std::optional<AssetManifest> manifest = ReadManifest(entry);
    if (!manifest || !std::ranges::all_of(manifest->bundles, IsHere)) continue;
    // The first path for a name stays, so entries of the newest list, which ApplyChanges puts
    // first, win over those carried over.
    for (const AssetBundle& bundle : manifest->bundles) patches.try_emplace(bundle.name, PathOf(bundle));
  }
}

}  // namespace game
