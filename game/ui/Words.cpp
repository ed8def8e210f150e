/*
 * Gathers the rectangles of what is on the screen, in window pixels, and finds the place among
 * several that hides least of it. Beside builds the lists: crosses, the sights of the other
 * canvases, and the things named to AddFace, which are kept in Run for all later calls. Clearest
 * then weighs the areas that each place would cover. Neither Add nor Beside fills `buttons`;
 * whoever wants them spared adds them with AddButtons.
 */
#include "game/ui/Words.h"

#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "game/ui/CloseButton.h"
#include "game/ui/UIUtil.h"

namespace game {
namespace {

// Holds Refs, so a thing that is destroyed turns null here instead of dangling.
struct Faces {
  std::vector<Ref<const Object>> things;
};

}  // namespace

void AddWords(const Object& view, std::vector<Rect>& words) {
  view.ForEach<Text>([&](const Text* text) {
    if (!text->text.empty() && !IsFaded(*text->object)) words.push_back(UIUtil::WrittenPart(*text));
    return true;
  });
  // The label stands in the middle, beside a picture.
  const auto addLabel = [&](const auto* labelled) {
    // An estimate, where WrittenPart measures: a button of 200 by 80 at (100, 50) gives 140 by 40
    // at (130, 70).
    const Rect all = labelled->GetBox().OnScreen();
    if (!labelled->text.empty() && !IsFaded(*labelled->object))
      words.push_back({all.x + all.width * 0.15f, all.y + all.height / 4, all.width * 0.7f, all.height / 2});
    return true;
  };
  view.ForEach<Button>(addLabel);
  view.ForEach<Toggle>(addLabel);
  view.ForEach<Slider>(addLabel);
}

void AddTitles(const Object& view, std::vector<Rect>& titles) {
  view.ForEach<Text>([&](const Text* text) {
    if (!text->skin.empty() && !text->text.empty()) titles.push_back(text->GetBox().OnScreen());
    return true;
  });
  view.ForEach<Image>([&](const Image* image) {
    if (image->skin == "counter") titles.push_back(image->GetBox().OnScreen());
    return true;
  });
  view.ForEach<View>([&](const View* piece) {  // of a game's board
    // A piece must take both presses and drags, and be open to touches now.
    if (dynamic_cast<const PressTarget*>(piece) && dynamic_cast<const DragTarget*>(piece) &&
        TakesTouches(*piece->object))
      titles.push_back(Box::Of(piece->object)->OnScreen());
    return true;
  });
}

void AddButtons(const Object& view, std::vector<Rect>& buttons) {
  view.ForEach<Button>([&](const Button* button) {
    if (button->interactable && TakesTouches(*button->object)) buttons.push_back(button->GetBox().OnScreen());
    return true;
  });
}

std::vector<const Object*> OtherCanvases(const Object& view) {
  std::vector<const Object*> others;
  // Only the roots of scenes are looked at; a canvas further down comes with its root.
  for (const auto& scene : Run::Get<World>().Scenes())
    for (const Object* root : scene->Roots())
      if (root->Get<Canvas>() && !view.IsChildOf(root)) others.push_back(root);
  return others;
}

float HiddenWords(const Rect& place, const std::vector<Rect>& words) {
  float hidden = 0;
  for (const Rect& text : words) {
    const Rect part = place.Intersect(text);
    // Where two texts overlap, their common part counts twice.
    hidden += part.width * part.height;
  }
  return hidden;
}

void Sights::Add(const Object& view) {
  AddWords(view, words);
  AddTitles(view, kept);
  view.ForEach<Image>([this](const Image* image) {
    if (!image->sprite.empty() && !IsFaded(*image->object)) pictures.push_back(image->GetBox().OnScreen());
    return true;
  });
}

void Sights::AddFace(const Object& thing) {
  auto& things = Run::Get<Faces>().things;
  std::erase(things, nullptr);
  things.emplace_back(&thing);
}

Sights Sights::Beside(const Object& notice) {
  // Must come first: boxes whose layout is still queued would be measured in their old places.
  Run::Get<LayoutQueue>().Run();
  Sights sights;
  for (const Button* cross : CloseButton::Crosses())
    sights.kept.push_back(Box::Of(cross->object)->OnScreen());
  for (const Object* canvas : OtherCanvases(notice)) sights.Add(*canvas);
  // Things that are inactive, or not wholly in front of the camera, are left out.
  for (const Object* thing : Run::Get<Faces>().things)
    if (const auto place = thing && thing->Active() ? PlaceOfThing(thing) : std::nullopt)
      sights.words.push_back(*place);
  return sights;
}

size_t Sights::Clearest(const std::vector<Rect>& places) const {
  // Weights for each hidden pixel, with a word's as 1. Hiding 1500 pixels of pictures costs 75 and
  // so is better than hiding 100 of words. kHair is a pixel of tolerance at the window's edges.
  constexpr float kNever = 1000, kButton = 10, kPicture = 0.05f, kHair = 1;
  const Vec2 window = Run::Get<Canvases>().Window() + kHair;
  size_t best = 0;
  float least = INFINITY;
  // Stops at the first place that hides nothing. Equal costs keep the earlier place, and an empty
  // list gives 0, so the caller must have at least one place before using the number as an index.
  for (size_t i = 0; i < places.size() && least > 0; ++i) {
    const Rect& place = places[i];
    // A place that is cut off isn't ruled out but costs its whole area a thousandfold, so there is
    // an answer even when all of them are.
    const bool isCutOff =
        std::min(place.x, place.y) < -kHair || place.Right() > window.x || place.Top() > window.y;
    const float hidden = HiddenWords(place, words) + kPicture * HiddenWords(place, pictures) +
                         kButton * HiddenWords(place, buttons) +
                         kNever * (HiddenWords(place, kept) + (isCutOff ? place.width * place.height : 0));
    if (hidden < least) least = hidden, best = i;
  }
  return best;
}

std::optional<Rect> PlaceOfThing(const Object* thing) {
  const Camera* camera = Run::Get<Stage>().MainCamera();
  const auto* body = thing ? thing->Get<Collider>() : nullptr;
  if (!camera || !body) return std::nullopt;
  const Bounds box = body->GetBounds();
  // Inside out at first, so that the first corner sets both.
  Vec2 low(INFINITY), high(-INFINITY);
  for (int corner = 0; corner < 8; ++corner) {
    // Each bit of the number picks the low or the high side of one axis: 5, binary 101, is high x,
    // low y, high z.
    const Vec3 side(corner & 1, corner >> 1 & 1, corner >> 2);
    const Vec3 seen = camera->ToWindow(glm::mix(box.min, box.max, side));
    // A corner that isn't in front of the camera has no usable place in the window, and would
    // spoil the whole rectangle.
    if (seen.z <= 0) return std::nullopt;
    low = glm::min(low, Vec2(seen));
    high = glm::max(high, Vec2(seen));
  }
  return Rect{low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace game
