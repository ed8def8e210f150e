// The downloaded manifests and bundles on this device. A file gets its name only once its checksum is right,
// and a manifest is used only once all its bundles are there: whatever goes wrong, what worked goes on.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <set>

#include "engine/core/Task.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/AssetManifest.h"

namespace game {

// One manifest.
struct AssetVersionEntry {
  std::string name, file;
  int64_t size = 0;
  std::string hash;
  int updateType = UpdateType::Required;
  FIELDS(name, file, size, hash, updateType)
};

struct AssetVersionList {
  int64_t timestamp = 0;
  bool encryptionEnabled = false, binaryEnabled = false;
  bool offlineMode = false;  // nothing is to be fetched
  bool autoUpdate = false;
  std::string downloadUrl;
  int clientVersion = 0, assetVersion = 0, battleVersion = 0;
  std::vector<AssetVersionEntry> entries;
  FIELDS(timestamp, encryptionEnabled, binaryEnabled, offlineMode, autoUpdate, downloadUrl, clientVersion,
         assetVersion, battleVersion, entries)

  // The same version, with those manifests alone.
  AssetVersionList Only(int updateType) const;
  AssetVersionList Only(std::string_view name) const;
};

enum class DownloadError { None, Connection, Damaged, Disk, Unsafe };

// Files to fetch, and how far that has come.
struct DownloadBatch {
  std::string url;
  std::vector<AssetBundle> files;               // by their names at that address
  DownloadError refusal = DownloadError::None;  // a manifest makes it pointless to try

  int64_t downloadedBytes = 0;
  int downloadedFiles = 0;
  DownloadError error = DownloadError::None;  // of the last attempt
  std::function<void(const DownloadBatch&)> onUpdate;

  int64_t TotalBytes() const;
  bool IsEmpty() const { return files.empty() && refusal == DownloadError::None; }
};
using Download = std::shared_ptr<DownloadBatch>;

class AssetVersionManager {
 public:
  // "0 B", "1.5 KB"
  static std::string SizeText(int64_t bytes);
  static std::string Folder();

  // What is still missing of the list: its manifests, and the bundles of those manifests that are here.
  Download MissingManifests(const AssetVersionList& list) const;
  Download MissingBundles(const AssetVersionList& list) const;
  // Whether all are here now. Another attempt goes on where this one has ended, also within a file.
  Task<bool> Fetch(Download batch, std::stop_token stop);

  // The list's bundles take the place of the built-in assets: from now on, and at every later start.
  void ApplyChanges(const AssetVersionList& list);
  // Whether the manifests of the list are applied and every file of theirs is as it came. Those that have
  // been damaged go, so that they count as missing.
  Task<bool> IsIntact(AssetVersionList list, std::stop_token stop);
  // What earlier runs have applied. Before the first view is made.
  void LoadVersions();

  // Not over a connection that is paid by the byte. A desktop can't tell.
  bool isOnLocalNetwork = true;

 private:
  Task<DownloadError> FetchFile(Download batch, AssetBundle file, std::stop_token stop);
  void Load(const AssetVersionList& list);

  std::set<std::string> underWay_;  // checksums
};

}  // namespace game
