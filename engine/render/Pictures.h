// The pictures of the interface by name: files, pictures from memory such as those of the web, and icons that
// the game draws itself. Needs no graphics card.
#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/render/Bitmap.h"

namespace engine {

enum class PictureId : uint32_t { None };

class Pictures {
 public:
  // The same name always has the same id. The picture is fetched when it is first needed: a file of that
  // name, else what the maker draws. Where both have nothing, the name is logged and a placeholder stands in.
  PictureId Find(std::string_view name);

  // A picture from memory, in place of any other of that name. An empty image becomes the placeholder.
  PictureId Add(std::string_view name, Bitmap image);
  // Frees the pixels. When the picture is drawn again, it is fetched again.
  void Forget(PictureId id);

  struct Drawing {
    Bitmap image;         // empty when there is none of that name
    bool sticker = true;  // gets a white edge and a shadow
  };
  void SetMaker(std::function<Drawing(std::string_view name)> maker) { maker_ = std::move(maker); }

  struct Picture {
    std::string name;
    Bitmap image;  // empty until it is needed
    bool sticker = false;
    uint32_t version = 0;  // grows whenever the image changes
  };
  // Nothing can be seen of it while it waits for its turn: see HiddenWork.
  const Picture& Get(PictureId id);

 private:
  struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
  };
  void Fetch(PictureId id);

  std::vector<Picture> pictures_{Picture()};
  std::unordered_map<std::string, PictureId, Hash, std::equal_to<>> ids_;
  std::function<Drawing(std::string_view)> maker_;
};

}  // namespace engine
