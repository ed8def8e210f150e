/*
 * Keeps pictures in a list whose index is the id, with a map from names to it. Pixels are fetched
 * at the first Get and again after Forget. Each change of the pixels raises the version, by which
 * a user can tell that its copy is stale.
 */
#include "engine/render/Pictures.h"

#include <filesystem>

#include "engine/core/Files.h"
#include "engine/core/HiddenWork.h"
#include "engine/core/Log.h"

namespace engine {

PictureId Pictures::Find(std::string_view name) {
  if (const auto known = ids_.find(name); known != ids_.end()) return known->second;
  const auto id = static_cast<PictureId>(pictures_.size());
  pictures_.push_back({std::string(name)});
  ids_.emplace(name, id);
  return id;
}

PictureId Pictures::Add(std::string_view name, Bitmap image) {
  const PictureId id = Find(name);
  Picture& picture = pictures_[size_t(id)];
  picture.image = image.IsEmpty() ? Bitmap::Missing() : std::move(image);
  picture.sticker = false;
  ++picture.version;
  return id;
}

void Pictures::Forget(PictureId id) {
  // Name and id stay. A picture that came through Add is then looked for as a file or from the
  // maker, like any other.
  Picture& picture = pictures_[size_t(id)];
  picture.image = {};
  ++picture.version;
}

const Pictures::Picture& Pictures::Get(PictureId id) {
  if (pictures_[size_t(id)].image.IsEmpty()) {
    HiddenWork& work = Run::Get<HiddenWork>();
    if (!work.HasTime()) {
      work.lacks = true;
      // One clear pixel at version 0; a fetched picture has a higher version.
      static const Picture kNothing{"", {IVec2(1), {0, 0, 0, 0}}};
      return kNothing;
    }
    Fetch(id);
  }
  // The maker may have asked for other pictures, which moves this one.
  return pictures_[size_t(id)];
}

void Pictures::Fetch(PictureId id) {
  // A copy, because the maker may call Find, which can move the list and its names. For the same
  // reason the picture is looked up only after the drawing is done.
  const std::string name = pictures_[size_t(id)].name;
  const auto file = std::filesystem::path(Files::Project("assets")) / name;  // or a whole path
  Drawing drawing{{}, false};
  if (std::error_code none; std::filesystem::is_regular_file(file, none)) {
    drawing.image = Bitmap::Load(file);
  } else if (maker_) {
    drawing = maker_(name);
  }
  if (drawing.image.IsEmpty()) {
    LogError("no picture {}: a placeholder stands in", name);
    drawing = {Bitmap::Missing(), false};
  }
  Picture& picture = pictures_[size_t(id)];
  picture.image = std::move(drawing.image);
  picture.sticker = drawing.sticker;
  ++picture.version;
}

}  // namespace engine
