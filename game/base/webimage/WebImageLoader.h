// One load of a picture of the web, for whoever wants to hear how it goes. WebImage is the plain way.
//
//   WebImageLoader::Start({.url = address, .into = face, .errorSprite = "person", .onEnd = [this] { Show();
//   }});
#pragma once
#include "engine/ui/Image.h"
#include "game/base/components/MeshPicture.h"

namespace game {

struct WebImageLoader {
  struct Request {
    std::string url;
    // One of the two, of the interface or of the scene. None where onLoaded takes the picture.
    Ref<Image> into;
    Ref<MeshPicture> onto;
    bool setNativeSize = false;
    bool loadingTransparent = false;  // the target is unseen while it has nothing to show
    bool cached = true;               // the picture is kept on the disk
    bool enableLog = false;
    std::string loadingSprite, errorSprite;

    std::function<void()> onDownloaded;  // before it is shown
    std::function<void(const std::string& sprite)> onLoaded;
    std::function<void(const std::string& message)> onError;
    std::function<void()> onCancel;  // a later load has taken its target
    std::function<void()> onEnd;     // after any of the three
  };

  // All of it happens within the call when the picture is at hand.
  static void Start(Request request);
};

}  // namespace game
