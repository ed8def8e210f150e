/*
 * Cuts what can be seen of the buttons, counters, bubbles and lesson screens into pieces, each
 * with its rectangle on the screen and the part it belongs to, and tells in short sentences where
 * one covers another. Collect makes the pieces by walking down from an object, and the functions
 * below choose where it starts and which pairs matter. InTheWay settles the layout before it
 * measures, while the other two checks measure what they find. Pieces point at live objects, so
 * they have to be used up before the scene changes.
 */
#include "tests/game/scene/hud/ScreenPieces.h"

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "game/app/TipManager.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBars.h"
#include "game/scene/bubbles/Bubble.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/tasks/tutorial/GuideStepPlayer.h"
#include "game/ui/UIUtil.h"
#include "game/ui/Words.h"
#include "tests/Person.h"

namespace game {
namespace {

// The part stays the same all the way down, so that a sign on a button is known to belong to that
// button. An object that is switched off, fully transparent or named as a glow ends its branch,
// and its children aren't visited either.
void Collect(const Object& part, const Object& object, std::vector<Piece>& pieces) {
  const Group* group = object.GetExact<Group>();
  // Glows and sparks may touch a neighbour.
  if (!object.Active() || (group && group->alpha <= 0) || object.name == "flash" ||
      object.name == "downVfx" || object.name == "effect")
    return;
  const Text* text = object.Get<Text>();
  // A text without a skin, or with the one for the scene, counts only where its letters stand,
  // since its box may be much larger. With another skin the whole box counts, and the piece is
  // still marked as text.
  if (text && (text->skin.empty() || text->skin == "scene"))
    pieces.push_back({&part, PathOf(object), UIUtil::WrittenPart(*text), true});
  else if (object.Get<Visual>())
    pieces.push_back({&part, PathOf(object), Box::Of(&object)->OnScreen(), text != nullptr});
  for (const Object* child : object.Children()) Collect(part, *child, pieces);
}

// One can appear while a hand is already pointing.
bool IsBadge(const Piece& piece) { return piece.name.ends_with("/redCount"); }

// But for those that are fading away.
std::vector<Piece> BubblePieces() {
  std::vector<Piece> pieces;
  for (const auto& scene : Run::Get<World>().Scenes())
    for (Object* root : scene->Roots())
      for (const auto* bubble : root->GetAllInChildren<BubblePrefabBase>()) {
        const Group* group = bubble->object->GetExact<Group>();
        // A bubble without a group of its own counts as one that takes touches.
        if (bubble->Enabled() && (!group || group->takesTouches))
          Collect(*bubble->object, *bubble->object, pieces);
      }
  return pieces;
}

}  // namespace

std::vector<Piece> HomePieces() {
  std::vector<Piece> pieces;
  for (const auto& place : Run::Get<TheUI>().Screen()->places)
    for (const Object* button : place->Children()) Collect(*button, *button, pieces);
  // The coin bar is only the way in: from it the search climbs to the object that holds all the
  // bars.
  const auto* bars = Run::Get<ResourceAnimController>()
                         .GetResourceBar(ResourceNumberBarType::CoinBar)
                         ->object->GetInParent<ResourceBars>();
  for (const ResourceBarBase* bar : std::initializer_list<const ResourceBarBase*>{
           bars->level.Get(), bars->people.Get(), bars->coin.Get(), bars->diamond.Get(), bars->crystal.Get()})
    Collect(*bar->object, *bar->object, pieces);
  for (const Object* bar : bars->sidebars->object->Children()) Collect(*bar, *bar, pieces);
  return pieces;
}

std::set<std::string> InTheWay() {
  // Layout that is still waiting would leave rectangles from before the last change, so it has to
  // run before anything is measured.
  Run::Get<LayoutQueue>().Run();
  // While the buttons make room for a window, nothing is in their way.
  const bool hasButtons = Run::Get<TheUI>().Screen()->object->GetOrAdd<Group>()->alpha > 0;
  const std::vector<Piece> home = hasButtons ? HomePieces() : std::vector<Piece>(), bubbles = BubblePieces();
  std::set<std::string> found;
  constexpr float kHair = 1;  // in pixels: who stands right beside something doesn't lie on it
  // Pieces of one part may overlap each other freely. The upper one is made smaller by a pixel
  // first: a bubble that ends at x = 200 isn't reported over a button that begins there. The set
  // keeps one entry for each sentence, however many pieces of a part meet the same thing.
  const auto note = [&](const Piece& upper, const Piece& lower) {
    if (upper.part != lower.part && WithAir(upper.place, -kHair).Overlaps(lower.place))
      found.insert(upper.part->name + " lies at " + lower.name);
  };
  for (const Piece& bubble : bubbles) {
    const bool isArrow = bubble.part->name.find("Arrow") != std::string::npos;
    if (isArrow) continue;  // it lies over what it points at
    for (const Piece& piece : home) note(bubble, piece);
    // Each pair comes up in both orders, so two bubbles that overlap are reported once from either
    // side.
    for (const Piece& other : bubbles)
      if (other.part->name.find("Arrow") == std::string::npos) note(bubble, other);
  }
  for (const auto& scene : Run::Get<World>().Scenes())
    for (Object* root : scene->Roots())
      for (const GuideHand* hand : root->GetAllInChildren<GuideHand>())
        for (const Piece& piece : home)
          if (piece.isText && !IsBadge(piece)) note({hand->object, "", hand->Seen(), false}, piece);
  return found;
}

// Makes two checks for each lesson, the fairy's words first and then the hand, and at the end one
// for the bubbles that serve as hand and words. A lesson without a visible hand still has its
// words checked.
std::set<std::string> HandsInTheWay() {
  std::set<std::string> found;
  for (const auto& scene : Run::Get<World>().Scenes())
    for (Object* root : scene->Roots())
      for (const GuideStepPlayer* step : root->GetAllInChildren<GuideStepPlayer>()) {
        if (step->chat->ActiveAndEnabled() && !IsFaded(*step->chat->object)) {
          std::vector<Rect> words;
          for (const Object* canvas : OtherCanvases(*step->object))
            if (!canvas->GetInChildren<TipManager>()) AddWords(*canvas, words);  // messages soon go
          constexpr float kMost = 0.1f;  // of her words' place: some windows are full of words
          const Rect place = Box::Of(step->chat->dialogRect)->OnScreen();
          // Words of 300 by 100 pixels may hide up to 3000 square pixels of other words.
          if (HiddenWords(place, words) > kMost * place.width * place.height)
            found.insert(step->object->name + ": the fairy's words hide others");
        }
        const Group* shown = step->pointer->object->GetExact<Group>();
        const Object* target = step->pointer->ActiveAndEnabled() ? step->GetActiveObject() : nullptr;
        if (!target || (shown && shown->alpha <= 0)) continue;
        // This asks about one point, the position of the pointer's object. The checks below use
        // the whole area in which the hand is seen.
        if (!Box::Of(target)->Contains(Vec2(step->pointer->object->Position())))
          found.insert(step->object->name + ": the hand misses " + PathOf(*target));
        // A button without a text of its own may have its middle covered.
        const auto* button = target->Get<Button>();
        if (button && !button->text.empty() &&
            step->pointer->Seen().Contains(Box::Of(target)->OnScreen().Center()))
          found.insert(step->object->name + ": the hand hides what is on " + PathOf(*target));
        std::vector<Piece> pieces;
        // From the target up to the root, so that words anywhere on its screen are found, not just
        // those beside it.
        const Object* screen = target;
        while (screen->Parent()) screen = screen->Parent();
        Collect(*screen, *screen, pieces);
        for (const Piece& piece : pieces) {
          constexpr float kSeen = 0.9f;  // its finger taps, and is over the edge of a letter for a moment
          const Vec2 hidden = piece.place.Intersect(step->pointer->Seen()).Size();
          // A tenth of the piece may be hidden: for a text of 100 by 20 pixels that is 200 square
          // pixels, and a hand that covers 15 by 14 of it is reported.
          const float most = (1 - kSeen) * piece.place.width * piece.place.height;
          if (piece.isText && !IsBadge(piece) && hidden.x * hidden.y > most)
            found.insert(step->object->name + ": the hand hides " + piece.name);
        }
      }
  const std::vector<Piece> bubbles = BubblePieces();
  for (const Piece& hand : bubbles)
    for (const Piece& words : bubbles) {
      if (hand.part->name.find("Arrow") == std::string::npos || !words.part->Get<BubbleGuideTip>()) continue;
      // The arrow's whole box is used here, whichever of its pieces has come up. Words of 200 by
      // 40 pixels may lose 2000 square pixels, a quarter, before it counts.
      const Vec2 hidden = words.place.Intersect(Box::Of(hand.part)->OnScreen()).Size();
      // Beside the bars at the top there may be no room for both.
      if (words.isText && hidden.x * hidden.y > 0.25f * words.place.width * words.place.height)
        found.insert(hand.part->name + " hides what the fairy says");
    }
  return found;
}

std::set<std::string> PulsesInTheWay() {
  std::set<std::string> found;
  for (const auto& scene : Run::Get<World>().Scenes())
    for (Object* root : scene->Roots())
      for (const GuideStepPlayer* step : root->GetAllInChildren<GuideStepPlayer>()) {
        const Object* target = step->GetActiveObject();
        // Only buttons beside the target, under the same parent, are compared, so a target at the
        // root has none.
        if (!target || !target->Get<Button>() || !target->Parent()) continue;
        const Rect own = Box::Of(target)->OnScreen();
        for (const Object* next : target->Parent()->Children()) {
          if (next == target || !next->Active() || !next->Get<Button>()) continue;
          const Rect area = Box::Of(next)->OnScreen();
          // With two opposite corners inside the other button, the target lies wholly on it, as a
          // small button on a large one does, and that is no collision. A target that reaches from
          // x = 100 to 205 beside a button that begins at 202 is one.
          const bool isOnIt = area.Contains({own.x, own.y}) && area.Contains({own.Right(), own.Top()});
          if (area.Overlaps(own) && !isOnIt) found.insert(PathOf(*target) + " lies over " + next->name);
        }
      }
  return found;
}

}  // namespace game
