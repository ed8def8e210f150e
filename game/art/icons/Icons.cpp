/*
 * Draws the picture that a path asks for. Resolve turns the path into a Request, Draw builds its
 * model and takes the portrait, and Finish drains the color where asked and adds a flag for how
 * the picture is shown. DrawIcon runs these steps directly, while IconStudio has a thread draw
 * whole families of models ahead into ready_, from which its own Draw takes them. mutex_ guards
 * ready_ and current_, the model now being drawn, and drawn_ tells waiting callers that it is
 * done.
 */
#include "game/art/icons/Icons.h"

#include "engine/core/Log.h"
#include "game/art/Catalogue.h"
#include "game/art/icons/IconNames.h"
#include "game/art/icons/Portrait.h"
#include "game/art/kit/Emblem.h"

namespace game {
namespace {

constexpr int Size = 160;  // pixels; seldom is an icon larger

// An open chest fills the middle of the window.
int SizeOf(std::string_view model) {
  return model.ends_with("chest_opened") || model.ends_with("chest_opening") ? 2 * Size : Size;
}

// Squeezes brightness into a pale range with a warm tint: black becomes (70, 67, 65) and white
// (253, 243, 238). Alpha, the fourth byte, stays as it was.
void DrainColor(Bitmap& image) {
  for (size_t i = 0; i < image.pixels.size(); i += 4) {
    uint8_t* p = &image.pixels[i];
    const float light = float(p[0]) * 0.3f + float(p[1]) * 0.55f + float(p[2]) * 0.15f;
    const Vec3 tint(1, 0.96f, 0.94f);
    for (int c = 0; c < 3; c++) p[c] = uint8_t(std::min(255.f, (70 + light * 0.72f) * tint[c]));
  }
}

constexpr int kRim = 6;  // pixels

// The picture with a dark line round it, and larger by that.
Bitmap Rimmed(const Bitmap& picture) {
  Bitmap rimmed{picture.size + 2 * kRim, {}};
  rimmed.pixels.resize(size_t(rimmed.size.x) * size_t(rimmed.size.y) * 4);
  const auto pixel = [&](int x, int y) -> const uint8_t* {
    const bool isInside = x >= 0 && y >= 0 && x < picture.size.x && y < picture.size.y;
    return isInside ? &picture.pixels[(size_t(y) * size_t(picture.size.x) + size_t(x)) * 4] : nullptr;
  };
  // The strongest alpha within reach, weighted by distance: full up to 5.5 pixels, fading to
  // nothing at 6.5, which gives the line a soft outer edge.
  const auto ink = [&](int x, int y) {
    float most = 0;
    for (int down = -kRim; down <= kRim; ++down) {
      for (int right = -kRim; right <= kRim; ++right) {
        const float near = std::clamp(float(kRim) - glm::length(Vec2(right, down)) + 0.5f, 0.f, 1.f);
        const uint8_t* there = near > 0 ? pixel(x + right, y + down) : nullptr;
        if (there) most = std::max(most, near * float(there[3]) / 255);
      }
    }
    return most;
  };
  for (int y = 0; y < rimmed.size.y; ++y) {
    for (int x = 0; x < rimmed.size.x; ++x) {
      const uint8_t* own = pixel(x - kRim, y - kRim);
      // The line only fills what the picture leaves uncovered, so the two together can't exceed 1.
      const float shown = own ? float(own[3]) / 255 : 0, rim = ink(x - kRim, y - kRim) * (1 - shown);
      // Leaves the pixel at the zeros from resize, and keeps the division below from being one by
      // zero.
      if (shown + rim <= 0) continue;
      const Vec3 color = (own ? Vec3(own[0], own[1], own[2]) / 255.f * shown : Vec3(0)) +
                         Vec3(palette::Ink.r, palette::Ink.g, palette::Ink.b) * rim;
      uint8_t* into = &rimmed.pixels[(size_t(y) * size_t(rimmed.size.x) + size_t(x)) * 4];
      // The colors were summed by weight, so dividing by the total alpha brings them back to full
      // strength.
      for (int c = 0; c < 3; ++c) into[c] = uint8_t(color[c] / (shown + rim) * 255 + 0.5f);
      into[3] = uint8_t((shown + rim) * 255 + 0.5f);
    }
  }
  return rimmed;
}

// Two mirrored rows of leaves, placed from 168 degrees to 66 in steps of 17 and getting lighter on
// the way.
void Laurels(MeshBuilder& m) {
  constexpr int kLeaves = 7;
  for (const float side : {-1.f, 1.f}) {
    for (int leaf = 0; leaf < kLeaves; ++leaf) {
      auto round = m.Tilted({0, 0.34f, 0.12f}, {0, 0, side * (168 - 17 * float(leaf))});
      auto stalk = m.Tilted({0, 0.48f, 0}, {0, 0, side * 38});
      m.Ball({0, 0.07f, 0}, {0.055f, 0.13f, 0.03f},
             Lerp(palette::Leaf, palette::SunnyGrass, float(leaf) / kLeaves));
    }
  }
}

// A medal for each stage of an achievement, and a cup for those of the profile, with what it was won by. The
// second picture, "…_02", is the one to be proud of.
void BuildAward(MeshBuilder& m, std::string_view emblem, std::string_view words) {
  if (words.ends_with("_02")) Laurels(m);
  const bool isCup = words.find("_cup") != words.npos;
  // The stage is looked for as "_1" or "_2"; an ending "_01" or "_02" contains neither, so it
  // doesn't change the metal.
  const std::string_view metal = words.find("_1") != words.npos   ? "bronze_"
                                 : words.find("_2") != words.npos ? "silver_"
                                                                  : "";
  Build(m, fmt::format("{}{}", metal, isCup ? "trophy" : "medal"));
  if (isCup) return BuildEmblem(m, emblem, {0, 0.62f, -0.4f}, 0.44f);
  auto face = m.At({0, 0.13f, -0.14f}, 0, 0.44f);
  Build(m, emblem);
}

// What a name asks for.
struct Request {
  std::string path, model;
  bool isMedal = false, isScore = false, isGrey = false;
  bool IsFrame() const { return IsOneOf(Frames(), model); }
  // People and badges are told apart by whose they are.
  bool IsUnique() const {
    return isMedal || isScore || model == "person" || model == "face_visitor" || model == "badge" ||
           IsNumbered();
  }
  // "cow/2" is the second cow of a herd.
  bool IsNumbered() const { return path.starts_with(model + "/"); }
  // Every other one looks the other way.
  bool LooksBack() const { return IsNumbered() && path.back() % 2; }
};

Request Resolve(std::string_view path) {
  Request request{std::string(path), ModelOfIcon(path)};
  if (request.model.empty()) {
    LogError("no icon is called {}: a badge stands in", path);
    request.model = "badge";
  }
  // Unlike in ModelOfIcon, an extension stays in these words. The endings tested here and in
  // BuildAward are therefore only seen in paths without one.
  const std::string all = WordsOfIcon(path);
  request.isMedal = path.find("Medal/") != path.npos;
  request.isScore = path.ends_with("_Icon");  // of a league
  request.isGrey = !request.IsFrame() && (all.find("gray") != all.npos || all.ends_with("locked"));
  return request;
}

Bitmap Draw(const Request& request) {
  const bool isFine = IsOneOf(People(), request.model) || IsOneOf(Wardrobe(), request.model) ||
                      IsOneOf(Animals(), request.model);
  MeshBuilder m(request.IsUnique() ? request.path : request.model, isFine ? Detail::Fine : Detail::Full);
  if (request.isMedal)
    BuildAward(m, request.model, WordsOfIcon(request.path));
  else if (request.isScore) {
    Build(m, "score_token");
    BuildEmblem(m, request.model, {0, 0.5f, -0.16f}, 0.8f);
  } else
    Build(m, request.model);
  const PortraitView view =
      request.IsFrame() ? PortraitView{0, 0} : PortraitView{.turn = request.LooksBack() ? -22.f : 22.f};
  // The pointing hand is white, and so is much of what it lies over.
  if (request.model == "hand") return Rimmed(Portrait(m.Finish().Whole(), Size - 2 * kRim, view));
  return Portrait(m.Finish().Whole(), SizeOf(request.model), view);
}

// Color is drained only here, after drawing, so a picture drawn ahead in full color can serve a
// grey request too.
Pictures::Drawing Finish(const Request& request, Bitmap image) {
  if (request.isGrey) DrainColor(image);
  // What grows in the mushroom bed stands there, and isn't stuck on.
  return {std::move(image), !request.IsFrame() && !IsOneOf(MushroomBed(), request.model)};
}

}  // namespace

Pictures::Drawing DrawIcon(std::string_view path) {
  const Request request = Resolve(path);
  return Finish(request, game::Draw(request));
}

// The thread may use mutex_, ready_, current_ and drawn_ at once, so they have to be declared
// before worker_.
IconStudio::IconStudio() : worker_([this](std::stop_token stop) { DrawAhead(stop); }) {}

void IconStudio::DrawAhead(std::stop_token stop) {
  for (const auto family : {Prizes, Symbols, Signs, Harvest, Food, Wares, Homes, Workshops, Community,
                            Landmarks, Pens, Garden, Plants, Expedition}) {
    for (const ModelEntry& entry : family()) {
      if (stop.stop_requested()) return;
      const std::string name(entry.name);
      {
        const std::lock_guard lock(mutex_);
        if (ready_.contains(name)) continue;
        // Set under the same lock as the check, so that Draw sees the model either as in progress
        // or as not begun.
        current_ = name;
      }
      // Drawn without the lock, so that callers wanting other models needn't wait.
      Bitmap image = game::Draw({name, name});
      const std::lock_guard lock(mutex_);
      ready_.emplace(name, std::move(image));
      // Cleared only once the picture is in ready_, so a caller that wakes up finds it there.
      current_.clear();
      drawn_.notify_all();
    }
  }
}

Pictures::Drawing IconStudio::Draw(std::string_view path) {
  const Request request = Resolve(path);
  if (request.IsUnique()) return Finish(request, game::Draw(request));
  {
    std::unique_lock lock(mutex_);
    // Waits only if the thread is busy with this very model, which saves drawing it twice.
    drawn_.wait(lock, [&] { return current_ != request.model; });
    // The caller keeps the picture, so none stays here.
    if (auto found = ready_.extract(request.model)) return Finish(request, std::move(found.mapped()));
  }
  // Reached when the model wasn't drawn ahead or its picture was already handed out; the lock is
  // released by now.
  return Finish(request, game::Draw(request));
}

}  // namespace game
