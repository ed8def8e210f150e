/*
 * Turns folders of asset files into two versions for clients to download, the released one and the
 * coming one. Load picks the highest number of each sort, Read writes a manifest for each group
 * folder, and Keep stores manifests and files alike under their hash in files_, from which the
 * page of AddPages answers. Announce puts both versions into a client's config, as the last Load
 * found them.
 */
#include "server/AssetVersions.h"

#include <set>

#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "game/rules/AssetManifest.h"

namespace server {
namespace {

namespace fs = std::filesystem;

// What is in the folder, sorted so that the same files make the same manifest. Nothing when there is no such
// folder.
template <class Walk = fs::directory_iterator>
std::set<fs::path> Within(const fs::path& folder) {
  // Given an error code, the iterator doesn't throw for a missing folder but equals the end, which
  // makes an empty set.
  std::error_code none;
  return {Walk(folder, none), Walk()};
}

}  // namespace

void AssetVersions::Load(const std::string& folder) {
  std::map<int, fs::path> released, coming;
  for (const fs::path& version : Within(folder)) {
    const std::string name = version.filename();
    // The number is read up to the first character that isn't a digit, so "12" and "12-coming"
    // both give 12; a name that doesn't begin with a number gives 0 and is passed over.
    if (const int number = std::atoi(name.c_str()); number > 0)
      (name.ends_with("-coming") ? coming : released)[number] = version;
  }
  const auto newest = [this](const std::map<int, fs::path>& versions) {
    return versions.empty() ? Version() : Read(versions.rbegin()->second, versions.rbegin()->first);
  };
  // Has to come before the two reads, which fill files_ again through Keep.
  files_.clear();
  current_ = newest(released);
  coming_ = newest(coming);
}

AssetVersions::Version AssetVersions::Read(const fs::path& folder, int number) {
  using game::UpdateType;
  constexpr std::pair<const char*, int> kKinds[] = {{"required", UpdateType::Required},
                                                    {"optional", UpdateType::Optional},
                                                    {"games", UpdateType::OnDemand}};
  Version version;
  version.set_assetversion(number);
  version.set_timestamp(number);  // clients only ask which of two is newer
  for (const auto& [kind, updateType] : kKinds) {
    for (const fs::path& group : Within(folder / kind)) {
      game::AssetManifest manifest;
      for (const fs::path& file : Within<fs::recursive_directory_iterator>(group)) {
        if (!fs::is_regular_file(file)) continue;
        const std::string bytes = engine::Files::Read(file).value_or("");
        manifest.bundles.push_back({file.lexically_relative(group), Keep(bytes), std::ssize(bytes)});
      }
      const std::string text = engine::ToJson(manifest);
      auto& entry = *version.add_data();
      entry.set_name(group.filename().string());
      entry.set_hash(Keep(text));
      entry.set_file(entry.hash());
      entry.set_size(int(text.size()));
      entry.set_updatetype(updateType);
    }
  }
  return version;
}

// The same bytes give the same key, so a file found in several groups or in both versions is held
// once.
std::string AssetVersions::Keep(std::string bytes) {
  std::string hash = engine::Md5(bytes);
  files_[kPath + hash] = std::make_shared<std::string>(std::move(bytes));
  return hash;
}

void AssetVersions::AddPages(Routes& routes) const {
  routes.pages[kPath] = [this](const Request& request) { return files_.Answer(request); };
}

void AssetVersions::Announce(const std::string& host, ::game_social_sdk::GameConfig& config) const {
  if (files_.empty()) return;
  // Takes a copy, so that the host of one call doesn't stay in the stored version.
  const auto at = [&](Version version) {
    version.set_downloadurl("http://" + host + kPath);
    return version.SerializeAsString();
  };
  (*config.mutable_clientexcfg())["startHotUpdate"] = "1";
  config.set_gameassetdownload(at(current_));
  config.set_gameassetpreload(at(coming_));
}

}  // namespace server
