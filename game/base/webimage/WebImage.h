// Shows pictures of the web in the Image of its object:
//   face->SetWebSprite(friend.faceUrl);
#pragma once
#include <functional>
#include <string>

#include "engine/core/Fields.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/scene/Component.h"

namespace game {

class WebImage : public engine::Component {
 public:
  std::string defaultSprite;    // while there is no picture; without it nothing is seen
  std::string errorSprite;      // in place of one that can't be had; else the default
  bool aspectFitWidth = false;  // keeps its width and becomes as high as the picture's shape wants
  FIELDS(defaultSprite, errorSprite, aspectFitWidth)

  // The callback hears true once the picture is shown, false when it can't be had or the address is empty.
  // Another address takes its place, and only the newest callback is called. An address that is shown or on
  // its way already isn't loaded again, one that failed is.
  // isRepeatRequest loads it in any case; a file older than `expired` seconds (0: a week) is fetched anew.
  void SetWebSprite(std::string url, std::function<void(bool)> onDownloadComplete = nullptr,
                    bool isRepeatRequest = false, int expired = 0);
  static constexpr int headPortraitsExpired = 86400;

 private:
  engine::Task<> Load(std::string url, int expired, std::stop_token stop);
  void Show(const std::string& sprite);
  void Report(bool shown);

  std::string url_;
  bool isInRequest_ = false;
  std::function<void(bool)> onDownloadComplete_;
  engine::StopScope request_;
};

}  // namespace game
