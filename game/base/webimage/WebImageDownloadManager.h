// Fetches pictures of the web, each once however many ask for it at the same time:
//   image.sprite = co_await Run::Get<WebImageDownloadManager>().Load(url, stop);
#pragma once
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/core/TaskSource.h"

namespace game {

class WebImageDownloadManager {
 public:
  // The name of the picture, as in WebImageCacheManager: at once when it is at hand, else when it has come.
  // "" when it can't be had; the log says why. Whoever stops waiting doesn't stop the download.
  // A file that is older than `expired` seconds (0: a week) is fetched anew. Without `saveCache` none is
  // written.
  engine::Task<std::string> Load(std::string url, std::stop_token stop, bool saveCache = true,
                                 int expired = 0);

 private:
  struct Picture {
    engine::TaskSource<std::string> sprite;
    bool saveCache = false;  // somebody who waits for it wants that
  };
  using Download = std::shared_ptr<Picture>;
  engine::Task<> Fetch(std::string url, Download download);

  std::map<std::string, Download> downloaderDict_;
  std::set<std::string> unsaved_;  // fetched once more for who wants a file
};

}  // namespace game
