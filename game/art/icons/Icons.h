// The pictures that the interface asks for by name. All are portraits of models:
//   "Product/wheat.png", "wheat"       the good itself
//   "UIIcon/Icon_BlueCoin.png"         whatever its words name: a blue coin
//   "Avatar/1010110.png"               where the file's name tells nothing, the folder's does: somebody
//   "GrayIcon/Product/wheat.png", "harvest_1_Locked.png"        without colours
#pragma once
#include <condition_variable>
#include <map>
#include <mutex>
#include <string>
#include <thread>

#include "engine/render/Pictures.h"

namespace game {

// A name of which no word is known is logged, and gets a badge of its own.
engine::Pictures::Drawing DrawIcon(std::string_view name);

// Draws the usual icons ahead, in the background, so that no window waits for them.
class IconStudio {
 public:
  IconStudio();
  // For Pictures::SetMaker.
  engine::Pictures::Drawing Draw(std::string_view name);

 private:
  void DrawAhead(std::stop_token stop);

  std::mutex mutex_;
  std::condition_variable drawn_;
  std::map<std::string, engine::Bitmap, std::less<>> ready_;  // by model
  std::string current_;                                       // is being drawn
  std::jthread worker_;                                       // ends first
};

}  // namespace game
