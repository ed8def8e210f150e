/*
 * Keeps the look of one stack in step with the rules. Refresh reads a PlaceHolder and remembers
 * what it showed last, so that turning over, sinking and repainting start only on a change. It
 * settles the tiles first, since height_ comes from them, and doors, walls, label and Top() stand
 * on that height. The tweens run on after Refresh has returned; of these, IsMoving reports only
 * the slide. DistanceAlong tells how a ray meets the stack, and PlaceLabel brings the number to it
 * in the window.
 */
#include "game/minigames/tilematch/board/PlaceHolderView.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/stage/Camera.h"
#include "engine/stage/MeetShape.h"
#include "engine/ui/Box.h"
#include "game/minigames/tilematch/config/ConfigLoader.h"

namespace game::AnimalMatch {

namespace {

constexpr float kTile = 2 * 2;             // how wide the model is, in units
constexpr float kThickness = 0.27f * 2;    // of one
constexpr float kReverse = 0.6f;           // seconds
constexpr int kEmptied = -1, kBoxed = -2;  // below a key it is light wood, too

Color ColorOf(int material) {
  using namespace palette;
  constexpr Color colors[] = {SunnyGrass, Blossom, SunnySand, Glass, Leaf, Lilac,
                              ShoreWater, Orange,  Coral,     Plum,  Gold, DeepWater};
  if (material == kBoxed) return LightWood;
  if (material < 0) return Lerp(palette::Path, White, 0.25f);
  // Numbers beyond the twelve colours start over: material 14 looks like material 2.
  return Lerp(colors[size_t(material) % std::size(colors)], White, 0.18f);
}

int MaterialOf(const ChessControl* piece) {
  if (!piece || piece->chessData.id == ChessId::kBlank) return kEmptied;
  const ChessConfigData* config = Run::Get<ConfigLoader>().FindChess(piece->chessData.id);
  // A piece without a config is painted like an empty place.
  if (!config) return kEmptied;
  return piece->IsBoxHiden() ? kBoxed : config->PositionMaterialType;
}

// The middle of a tile's side towards its neighbour of that number, and how a fence stands there.
struct Side {
  Vec3 way;
  float turn;
};
// `neighbour` must be 0 to 5. Number 4 lies at 0 degrees, so its way is (1, 0, 0) and its fence is
// turned by 90; number 0 lies at 120, which gives about (-0.5, 0, 0.87) and -30.
Side SideOf(int neighbour) {
  constexpr float degrees[] = {120, 180, 240, 300, 0, 60};  // from x towards z
  const float angle = glm::radians(degrees[neighbour]);
  return {{std::cos(angle), 0, std::sin(angle)}, 90 - degrees[neighbour]};
}

}  // namespace

PlaceHolderView* PlaceHolderView::Create(Object* board, float width, Object* labels) {
  Object* object = Object::Create("Tile", board);
  auto* view = object->Add<PlaceHolderView>();
  view->width_ = width;
  view->tiles_ = Object::Create("Tiles", object);
  Box* label = Box::Create("PipeNum", labels, {34, 34});
  view->label_ = label->object->Add<Text>();
  view->label_->skin = "pill";
  view->label_->font = 25;
  label->object->SetActive(false);
  return view;
}

// The label hangs below `labels`, not below this object, and so has to be removed separately.
void PlaceHolderView::OnDestroy() {
  if (label_) label_->object->Destroy();
}

void PlaceHolderView::SetHeight(int layers) {
  if (layers == layers_) return;
  layers_ = layers;
  const float scale = width_ / kTile;
  while (tiles_->Children().Count() > layers) tiles_->Children().Last()->DestroyNow();
  while (tiles_->Children().Count() < layers) {
    Object* tile = AddShape("match_tile", tiles_);
    tile->SetLocalScale(scale * 0.97f);
    // The new tile is already among the children, hence the -1: the first one lies at 0. On a
    // board with tiles 4 wide, three of them reach up to 1.62.
    tile->SetLocalPosition({0, kThickness * scale * float(tiles_->Children().Count() - 1), 0});
  }
  height_ = kThickness * scale * float(layers);
  // New tiles have no colour yet. Without this, PaintTiles would find the same paint as before and
  // leave them so.
  paint_.reset();
}

void PlaceHolderView::Refresh(const PlaceHolder& stack, AnimalModelView* top) {
  if (stack.hidden && !std::exchange(isGone_, true)) Sink();
  if (stack.HasRock()) return PutRock();
  const ChessControl* piece = stack.GetTopChess();
  // An emptied stack keeps one tile, which ReverseBoard can turn over.
  SetHeight(std::max(1, stack.GetListLength()));

  const bool emptied = !piece || piece->chessData.id == ChessId::kBlank;
  // Comes after SetHeight, whose height_ the leap needs, and before PaintTiles, which shows an
  // emptied place in full light.
  if (emptied && !std::exchange(emptied_, true)) ReverseBoard();
  if (!emptied && std::exchange(emptied_, false)) {
    // A piece is back on an emptied place. A turn or a Sink may still be under way on tiles_, and
    // would go on moving them after they have been put straight.
    Tween::KillAll(tiles_);
    tiles_->SetLocalPosition(Vec3(0));
    tiles_->SetLocalRotation(Quat(1, 0, 0, 0));
    isGone_ = false;
    object->SetActive(true);
  }

  PaintTiles(stack);

  const bool star = piece && piece->IsStar() && piece->isStarActive && !stack.isFirstActiveStar &&
                    (!piece->IsPrison() || piece->isNotHide);
  // Whoever passes `top` must have a piece on the stack, since it is used here unchecked.
  if (top) top->Refresh(*piece, star);
  if (top && stack.isRotateBoardActive) top->Spin();
  ShowDoors(piece && piece->IsTumbleWeed(), piece && piece->isNotHide);
  ShowPrison(stack, piece && piece->IsPrison());

  const bool counts = star && stack.starBlood < 10;
  label_->object->SetActive(stack.CheckIsStack() || counts);
  label_->skin = counts ? "pill/gold" : "pill";
  label_->font = counts ? 36 : 25;  // time runs out
  Box::Of(label_->object)->SetSize(Vec2(counts ? 50 : 34));
  // The piece on top isn't counted: a stack of four shows 3. The taps left to a star come before
  // that number.
  label_->Set(std::to_string(counts ? stack.starBlood : stack.GetListLength() - 1));
}

void PlaceHolderView::PutRock() {
  // Only a bare tiles_ gets the rock, so further calls don't pile up more of them.
  if (tiles_->Children().Count() > 0) return;
  AddShape("Rock_2_2", tiles_)->SetLocalScale(width_ / kTile);
  height_ = width_ / 2;
}

// Each has the colour of whom it bears: a stack shows at its side who comes next.
void PlaceHolderView::PaintTiles(const PlaceHolder& stack) {
  const ChessControl* piece = stack.GetTopChess();
  const bool isLit = piece && (piece->isNotHide || piece->highlighted || piece->temporarilyLightUp);
  const Paint paint{MaterialOf(piece), isLit};
  if (paint_ == paint) return;
  paint_ = paint;

  const float light = isLit || emptied_ ? 1 : 0;
  // The first paint takes its light at once. Later ones fade from the light that is shown now,
  // even if that is halfway through another fade.
  if (colors_.empty()) light_ = light;
  colors_.clear();
  for (size_t number = 0; number < size_t(layers_); ++number)
    colors_.push_back(ColorOf(
        number < stack.handleChessList.size() ? MaterialOf(&stack.handleChessList[number]) : paint.material));
  ShowLight(light_);
  lighting_.Kill();
  if (light_ != light)
    lighting_ = Tween::Value<float>(this, light_, light, AnimalModelView::kLights,
                                    [this](const float& now) { ShowLight(now); });
}

void PlaceHolderView::ShowLight(float light) {
  light_ = light;
  for (size_t number = 0; Object * tile : tiles_->Children()) {
    // There may be more children than colours; those are left as they are.
    if (number == colors_.size()) return;
    // At half light a tile is 15% ink, under a wash with an alpha of 0.25.
    const Look look{.tint = Lerp(colors_[number++], palette::Ink, 0.3f * (1 - light)),
                    .wash = palette::DarkStone.WithAlpha(0.5f * (1 - light))};
    tile->ForEach<Drawable>([&look](Drawable* drawable) {
      drawable->SetLook(look);
      return true;
    });
  }
}

void PlaceHolderView::ShowDoors(bool shown, bool open) {
  if (!shown) {
    for (Ref<Object>& door : doors_) {
      if (door) {
        door->Destroy();
        door = nullptr;
      }
    }
    return;
  }
  const float size = width_ / kTile;
  const auto place = [&](int side, bool apart) {
    return Vec3((side ? 1.f : -1.f) * (apart ? 1.75f : 0.95f) * size, height_, -1.1f * size);
  };
  for (int side = 0; side < 2; ++side) {
    Ref<Object>& door = doors_[side];
    if (!door) {
      door = AddShape("match_door", object);
      door->SetLocalScale(size * 1.5f);
      door->SetLocalRotation(FromEuler({24, 0, 0}));  // towards the camera
      // New doors start closed, even for a piece that is open already, so that they are seen to
      // slide apart.
      door->SetLocalPosition(place(side, doorsOpen_ = false));
    }
    if (open != doorsOpen_) {
      Tween::Move(door, place(side, open), 0.7f);
      Tween::Scale(door, Vec3(open ? 0.3f : 1.5f, 1.5f, 1.5f) * size, 0.7f);
    }
  }
  // Set only after the loop, so that both doors are compared with the old state. Inside it, the
  // second door would stay where it was.
  doorsOpen_ = open;
}

void PlaceHolderView::ShowPrison(const PlaceHolder& stack, bool shown) {
  const float size = width_ / kTile;
  for (int i = 0; i < 6; ++i) {
    Ref<Object>& wall = walls_[i];
    const bool stands = shown && !stack.prisonWallOpen[i];
    if (stands && !wall) {
      wall = AddShape("match_fence", object);
      const Vec3 place = SideOf(i).way * (width_ * 0.44f) + Top(), below(0, -size * 1.4f, 0);
      // A wall that sank earlier rises from below within a second; one that is shown for the first
      // time stands there at once.
      wall->SetLocalPosition(sunk_[i] ? place + below : place);
      if (std::exchange(sunk_[i], false)) Tween::Move(wall, place, 1);
      wall->SetLocalRotation(FromEuler({0, SideOf(i).turn, 0}));
      wall->SetLocalScale(size * 0.95f);
    } else if (!stands && wall) {
      // The tween holds its own reference and removes the wall at the end. walls_ lets go right
      // away, so a new wall can rise on this side while the old one still sinks.
      Tween::Move(wall, wall->LocalPosition() - Vec3(0, size * 1.4f, 0), 1, {.onComplete = [wall = wall] {
                    if (wall) wall->Destroy();
                  }});
      wall = nullptr;
      sunk_[i] = true;
    }
  }
}

// An emptied place leaps up, turns over and sinks into the ground. It shows its edge only once, since that
// looks like a stick.
void PlaceHolderView::ReverseBoard() {
  const Vec3 place = tiles_->LocalPosition();
  // Upside down, the tiles hang below their origin; lifting them by height_ puts them back into
  // the room they had. The half turn in the chain then brings them upright again.
  tiles_->SetLocalRotation(FromEuler({180, 0, 0}));
  tiles_->SetLocalPosition(place + Vec3(0, height_, 0));
  constexpr float kPart = kReverse / 3;
  Tween::Chain(tiles_,
               {Tween::Move(tiles_, place + Vec3(0, 1 + height_, 0), kPart),
                Tween::Turn(tiles_, 180, {1, 0, 0}, kPart), Tween::Move(tiles_, Vec3(0, -0.4f, 0), kPart)});
}

// The last one to be emptied may still be turning over.
void PlaceHolderView::Sink() {
  constexpr float kSeconds = 0.5f;
  // The delay is as long as the three parts of ReverseBoard together, so the place turns over
  // first even when it is emptied and hidden in the same Refresh.
  Tween::Move(tiles_, Vec3(0, -2 * height_, 0), kSeconds,
              {.ease = Ease::InSine, .delay = kReverse, .onComplete = [this] { object->SetActive(false); }});
}

void PlaceHolderView::MoveTo(Vec3 place, float seconds) {
  // place_ is the goal, not where the tile is now. The same goal again leaves a running slide
  // alone instead of starting it afresh.
  if (place == place_) return;
  place_ = place;
  slide_.Kill();
  if (seconds > 0)
    slide_ = Tween::Move(object, place, seconds);
  else
    object->SetLocalPosition(place);
}

void PlaceHolderView::Rest(float seconds) { restsUntil_ = Run::Get<Clock>().Time() + seconds; }
bool PlaceHolderView::IsMoving() const { return slide_.Running() || Run::Get<Clock>().Time() < restsUntil_; }

void PlaceHolderView::PlaceLabel(const Camera& camera) {
  if (!label_->object->ActiveSelf()) return;
  // Before its own animal's feet: those in front stand to the left and right, and the next ones far below.
  const Vec3 seen = camera.ToWindow(object->ToWorld({0, height_, -width_ * 0.25f}));
  Box::Of(label_->object)->MoveTo(Vec2(seen));
}

float PlaceHolderView::DistanceAlong(const Ray& ray) const {
  if (emptied_ || !object->Active()) return -1;
  const float seen = MeetShape(*object, ray);
  if (seen >= 0) return seen;
  // A finger on the seam between two tiles means the nearer one, if nothing else is there.
  constexpr float kReach = 0.6f, kBehindAll = 1000;
  const Vec3 middle = object->ToWorld(Top());
  // Where the ray crosses the level of the top. It must not run level itself, or this divides by
  // zero.
  const Vec3 point = ray.origin + ray.direction * ((middle.y - ray.origin.y) / ray.direction.y);
  const float away = glm::distance(point, middle);
  // Near misses come after whatever is hit within 1000 units, and the closest middle wins among
  // them. With tiles 4 wide the reach is 2.4, and a point 1.5 away gives 1001.5.
  return away < width_ * kReach ? kBehindAll + away : -1;
}

}  // namespace game::AnimalMatch
