/*
 * Shows one piece of the yard: its figure, mat, dust, stars, key and signs, with the clips, tweens
 * and sounds for what it does. Create builds the lasting parts; afterwards callers set the pose
 * and ask for effects, and no rule of the game is decided here. Bumps, shakes and lifts move the
 * figure inside its object, whereas SetPose moves the object, so the two don't disturb each other.
 * LateUpdate keeps key and signs in view of the camera.
 */
#include "game/minigames/merge/puzzle/scene/ChessPiecesMono.h"

#include "engine/animation/Animator.h"
#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"

namespace game {
namespace {

constexpr std::string_view kWalker = "Character_1", kWalkerModel = "EthanShepherd";
constexpr float kWalkerSize = 1.5f;  // his hat is as wide as what must not touch him
constexpr float kSunk = -1.94f;      // only a lift's top is seen then
constexpr float kLiftTime = 1;
constexpr float kJolt = 2, kDrop = 0.1f;  // of a lift that somebody has run into
constexpr float kWalksOff = 0.35f;        // seconds, out at the exit
constexpr Vec3 kAhead{0, 0, 1};

Spray Dust() {
  return {.shape = Dot::Shape::Puff,
          .young = palette::SunnyPath.WithAlpha(0.8f),
          .old = palette::SunnyPath.WithAlpha(0),
          .rate = 14,
          .life = {0.4f, 0.8f},
          .size = {0.7f, 1.2f},
          .growth = 2,
          .area = {3, 0.2f, 1},
          .velocity = {0, 1, -1.5f},
          .scatter = {1, 0.5f, 1}};
}
// A single burst: with a rate of 0 nothing follows the first 7, which fly up and are pulled down
// again.
Spray Stars() {
  return {.shape = Dot::Shape::Star,
          .young = palette::Gold,
          .old = palette::Grain.WithAlpha(0),
          .rate = 0,
          .burst = 7,
          .seconds = 0.1f,
          .life = {0.4f, 0.7f},
          .size = {0.5f, 0.9f},
          .area = {2.4f, 0.4f, 1},
          .velocity = {0, 3, 0},
          .scatter = {3, 1.5f, 3},
          .pull = {0, -5, 0},
          .spin = 1,
          .glow = 0.6f};
}

// Lies on the yard's floor, `size` in cells.
Object* LayMat(Object* parent, Vec2 size, Color color) {
  // The seam leaves a line between neighbours: a mat of 1 by 3 cells is drawn as 0.86 by 2.86.
  constexpr float kSeam = 0.14f, kHeight = 0.06f;
  Object* mat = ModelView::Make("ChessboardBase", parent);
  mat->SetLocalPosition({0, kHeight, 0});
  mat->SetLocalScale({size.x - kSeam, 1, size.y - kSeam});
  mat->Get<ModelView>()->SetLook({.tint = color, .castsShadow = false});
  return mat;
}

// A striped way on which somebody walks.
void LayCrossing(Object* parent, const ChessPiece& walker) {
  constexpr float kStripe = 0.5f, kWide = 1;  // cells
  const Cell size = walker.Size();
  const bool isUpright = IsUpright(walker.chessPiecesMove);
  // From units to cells, and one stripe further at each end than the walker's middle gets.
  const float reach = PuzzleYard::ReachOf(walker) / PuzzleBoard::kCell + kStripe;
  Object* crossing = Object::Create("Crossing", parent);
  crossing->SetLocalPosition(PuzzleBoard::WorldOf(walker.currentPosition, size));
  // Steps of two stripes leave gaps as wide as a stripe: a reach of 1.5 puts them at -1.5, -0.5,
  // 0.5 and 1.5.
  for (float at = -reach; at <= reach; at += 2 * kStripe) {
    Object* stripe =
        LayMat(crossing, isUpright ? Vec2(kWide, kStripe) : Vec2(kStripe, kWide), palette::Coral);
    // Added to the position from LayMat, which holds the height over the floor.
    stripe->SetLocalPosition(stripe->LocalPosition() +
                             (isUpright ? Vec3(0, 0, at) : Vec3(at, 0, 0)) * PuzzleBoard::kCell);
  }
}

}  // namespace

ChessPiecesMono* ChessPiecesMono::Create(const ChessPiece& piece, bool isKey, Object* parent) {
  const std::string& name = piece.chessPiecesInfoData.prefabName;
  Object* object = Object::Create(name, parent);
  auto* view = object->Add<ChessPiecesMono>();
  view->type_ = piece.Type();
  view->heading_ = piece.chessPiecesMove;
  view->isMovable_ = piece.IsMovable();
  view->animal_ = AnimalOf(piece);
  // It is enough that the prefab's name contains the text: all such pieces share one model, while
  // others use the model of their own name.
  const bool walks = name.find(kWalker) != name.npos;
  view->figure_ = ModelView::Make(walks ? kWalkerModel : std::string_view(name), object);
  if (walks) view->figure_->SetLocalScale(kWalkerSize);

  const Vec3 size = piece.chessPiecesInfoData.chessPiecesSize;
  if (walks) {
    // Belongs to the parent, not to the walker, or it would move along with him.
    LayCrossing(parent, piece);
    view->figure_->Get<ModelView>()->SetLook({.outline = palette::Coral});
  } else if (view->type_ != CellState::LiftBarricade) {
    // Walkers and lifts get no mat, so whoever uses mat_ has to check it. A lift gets a coloured
    // plate from SetLift instead.
    view->mat_ =
        LayMat(object, {size.x, size.z}, isKey ? palette::Gold : Lerp(palette::Pine, palette::Leaf, 0.3f));
  }
  Object* tail = Object::Create("pawnTailGas", object);
  tail->SetLocalPosition({0, 0.5f, -size.z});
  view->dust_ = tail->Add<Particles>(Dust(), false);
  Object* nose = Object::Create("preCollision", object);
  nose->SetLocalPosition({0, 3, size.z - 1});
  view->stars_ = nose->Add<Particles>(Stars(), false);
  if (isKey) {
    Object* key = ModelView::Make("match_key", object);
    key->SetLocalScale(1.6f);
    view->key_ = key;
    key->Get<ModelView>()->SetLook({.castsShadow = false});
    view->figure_->Get<ModelView>()->SetLook({.outline = palette::Gold});
    Tween::Scale(key, 1.85f, 0.7f, {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
  }
  // Needs the figure and the type, so it comes after both are set.
  view->PlayIde();
  return view;
}

// Empty for whatever is no animal, which also keeps it from crying and, unless it is a walker,
// from showing a mood.
std::string_view ChessPiecesMono::AnimalOf(const ChessPiece& piece) {
  constexpr std::pair<std::string_view, std::string_view> kinds[] = {
      {"2_3", "sheep"}, {"2_4", "pig"}, {"2_5", "cow"}};
  for (const auto& [model, animal] : kinds)
    if (piece.chessPiecesInfoData.prefabName == model) return animal;
  return {};
}

void ChessPiecesMono::SetPose(const PuzzlePose& pose) {
  object->SetLocalPosition(pose.place);
  object->SetLocalRotation(FromEuler({0, pose.yaw, 0}));
}

// People have numbers for what they do.
void ChessPiecesMono::PlayIde() { Play(type_ == CellState::RoadNpc ? "0" : "Idle01", 1); }
void ChessPiecesMono::PlayMove(float speed) { Play(type_ == CellState::RoadNpc ? "1" : "Move", speed); }

void ChessPiecesMono::Play(std::string_view clip, float speed) {
  auto* animator = figure_->Get<Animator>();
  if (!animator) return;
  // Kept apart from the animator's own speed, which SetPaused puts to 0 and later restores from
  // here.
  speed_ = animator->speed = speed;
  // Hurt starts afresh each time and goes back to idle by itself. Any other clip that already
  // plays just takes the new speed, so repeated calls don't make it start over.
  if (clip == "Hurt")
    animator->Play(clip, {.fade = 0.1f, .onEnd = [this] { PlayIde(); }});
  else if (animator->Playing() != clip)
    animator->Play(clip, {.fade = 0.1f});
}

void ChessPiecesMono::SetPaused(bool paused) {
  if (std::exchange(paused_, paused) == paused) return;
  if (auto* animator = figure_->Get<Animator>()) animator->speed = paused ? 0 : speed_;
  dust_->Pause(paused);
  // Silenced rather than stopped, so that the loop needn't be started again afterwards.
  hooves_.SetVolume(paused ? 0 : 1);
}

// --- Sounds ---

void ChessPiecesMono::PlayCurCarSound() {
  if (!GameManager::SoundModule().CanPlaySound()) return;
  if (const Sound* sound = Run::Get<Speaker>().Find("Assets/halcyraartresource/Sound/run_sound.mp3"))
    hooves_.Play(*sound, {.loops = true});
}

void ChessPiecesMono::LeaveBoard() {
  // It marks the place in the yard, and as a child of the piece it would travel along the road.
  if (mat_) mat_->Destroy();
  SetEmoji(EmojiType::Emoji0);
  PlayCry();
}

void ChessPiecesMono::PlayCry() const {
  if (!animal_.empty())
    GameManager::SoundModule().PlaySound(
        fmt::format("Assets/halcyraartresource/Sound/{}.mp3", std::string(animal_) + "_sound"));
}

// --- Moods ---

void ChessPiecesMono::SetEmoji(EmojiType emoji) {
  if (animal_.empty() && type_ != CellState::RoadNpc) return;  // a cart has no face
  // Looked up by the value of the mood, so a new EmojiType needs an entry here; several share a
  // sign.
  constexpr std::string_view signs[] = {"heart", "anger", "drops", "anger", "drops", "drops"};
  constexpr float kSize = 1.3f, kAbove = 1.2f, kRise = 3;
  // The last tween below destroys whatever emoji_ holds by then. An old sign has to go at once,
  // with its tweens, or its end would take the new one away.
  if (emoji_) emoji_->DestroyNow();
  emoji_ = ModelView::Make(signs[int(emoji)], object);
  const Vec3 place = stars_->object->LocalPosition() + Vec3(0, kAbove, 0);  // over its own head
  emoji_->SetLocalPosition(place);
  emoji_->SetLocalScale(kSize);
  const auto fade = [view = emoji_->Get<ModelView>()](float alpha) {
    Look look;
    look.tint = look.tint.WithAlpha(alpha);
    look.castsShadow = false;
    view->SetLook(look);
  };
  fade(1);
  // Stands for a second, then rises and fades: it is gone after 1.3 seconds.
  Tween::Chain(emoji_, {Tween::Pause(1),
                        Tween::Together(emoji_, {Tween::Move(emoji_, place + Vec3(0, kRise, 0), 0.2f),
                                                 Tween::Value<float>(emoji_, 1, 0, 0.3f, fade)}),
                        Tween::Call([this] { emoji_->Destroy(); })});
}

void ChessPiecesMono::LateUpdate() {
  const Camera* camera = emoji_ || key_ || sign_ ? Run::Get<Stage>().MainCamera() : nullptr;
  if (!camera) return;
  // Turned before anything is moved, as bringForward works out the key's middle with its rotation.
  // The lift's sign isn't turned: it lies flat.
  for (const Ref<Object>& sign : {emoji_, key_})
    if (sign) sign->SetRotation(camera->object->Rotation());
  // Its middle before whoever stands there, where it hides nobody else.
  const auto bringForward = [camera](Object* sign, Vec3 place, Vec3 middle = Vec3(0)) {
    if (!sign) return;
    // Goes 7% of the way to the camera, then shifts so that the middle, not the origin, is there:
    // with the origin at 5 and the middle at 6 the origin moves to 2 * 5 - 6 = 4, which puts the
    // middle at 5. A middle of zero changes nothing.
    sign->SetPosition(glm::mix(place, camera->object->Position(), 0.07f));
    sign->SetPosition(2.f * sign->Position() - sign->ToWorld(middle));
  };
  const float top = figure_->Get<ModelView>()->Size().max.y;  // no wool swallows the key
  if (key_) bringForward(key_, object->ToWorld({0, top, 0}), key_->Get<ModelView>()->Size().Center());
  // Over a corner of the barrier while somebody stands there.
  const float aside = isFree_ ? 0 : 2;
  // Measured from the figure, not the object, so that the sign rises and sinks with the lift.
  bringForward(sign_, figure_->ToWorld({aside, top, -aside}));
}

// --- Bumps ---

void ChessPiecesMono::PlaySloshingEffect(ChessPiecesMove way) {
  if (type_ == CellState::Normal || type_ == CellState::Shelter)
    GameManager::SoundModule().PlaySound("Assets/halcyraartresource/Sound/ImpactSound.mp3");
  if (type_ == CellState::Normal) SetEmoji(EmojiType::Emoji1);
  // Ends a shake or a lift's move that still runs, which would otherwise pull at the figure
  // together with the new one.
  Tween::KillAll(figure_);
  if (type_ == CellState::LiftBarricade) {
    // The barrier may have been moving when it was hit, and ends at its proper height.
    Tween::Chain(figure_, {Tween::Move(figure_, {0, kJolt, 0}, kLiftTime, {.ease = Ease::OutSine}),
                           Tween::Move(figure_, {0, isUp_ ? 0 : kSunk, 0}, kDrop, {.ease = Ease::InSine})});
    return;
  }
  if (!isMovable_) return;  // a rock
  // Away from whoever came, and back.
  using enum ChessPiecesMove;
  // The tilt is about the piece's own length, so its sign depends on the heading too: a push to
  // the right gives 1 for a piece heading Up and -1 for one heading Down, which leans both the
  // same way in the yard.
  Shake((way == Up || way == Right) == (heading_ == Up || heading_ == Left) ? 1.f : -1.f);
}

void ChessPiecesMono::Shake(float side) {
  const float tilt = 20 * side, back = -5 * side;
  Tween::KillAll(figure_);
  // The turns below are relative and add up to zero: 20, then -25 to reach -5, then 5. A shake
  // that was cut short would leave its tilt for good if the next didn't start upright.
  figure_->SetLocalRotation(Quat(1, 0, 0, 0));
  Tween::Chain(figure_,
               {Tween::Turn(figure_, tilt, kAhead, 0.1f), Tween::Turn(figure_, back - tilt, kAhead, 0.2f),
                Tween::Turn(figure_, -back, kAhead, 0.1f)});
}

void ChessPiecesMono::SetLift(bool isUp, bool isFree, int moves) {
  // Both states are stored before the early return, so LateUpdate and a later bump find the
  // present ones. With nothing changed the call does no work.
  const bool wasFree = std::exchange(isFree_, isFree);
  if (std::exchange(isUp_, isUp) != isUp) {
    // A jolt that still runs would end at the old height.
    Tween::KillAll(figure_);
    Tween::Move(figure_, {0, isUp ? 0 : kSunk, 0}, kLiftTime, {.ease = Ease::OutSine});
  } else if (moves_ == moves && wasFree == isFree) {
    return;
  }
  moves_ = moves;
  // Height, room and number all show in these two, so they are built anew on each change. The old
  // ones go at once, or both would be seen together.
  for (const Ref<Object>& part : {plate_, sign_})
    if (part) part->DestroyNow();
  // From above its height alone would tell nothing.
  const float digit = isFree ? 1.2f : 0.8f;
  const Color color = isUp ? palette::Coral : palette::Water;
  plate_ = LayMat(figure_, Vec2(1.6f), color);
  plate_->SetLocalPosition({0, figure_->Get<ModelView>()->Size().max.y, 0});
  sign_ = Object::Create("sign", figure_);
  // Over an occupied lift the sign hangs aside, away from the plate, and brings a ground of its
  // own.
  if (!isFree) LayMat(sign_, Vec2(1.15f), color);
  // There is one model for each number, so moves has to be one that has a model.
  Object* number = ModelView::Make(fmt::format("digit_{}", moves), sign_);
  auto* view = number->Get<ModelView>();
  // Laid flat, the digit reaches from its foot along z, and half its scaled height brings it to
  // the middle: 2 high at 0.8 it moves by -0.8.
  number->SetLocalPosition({0, 0.2f, -view->Size().max.y * digit / 2});
  number->SetLocalRotation(FromEuler({90, 0, 0}));
  number->SetLocalScale(digit);
  view->SetLook({.outline = palette::Ink, .castsShadow = false});
}

Object* ChessPiecesMono::DrawArrow(ChessPiecesMove way) {
  constexpr float kGap = 0.6f, kLength = 7, kHead = 1.5f, kHeight = 4;  // over whoever stands there
  // The arrow starts beyond the mat, or near the middle of a piece that has none.
  const float nose = mat_ ? mat_->LocalScale().z : 0;
  const Vec3 tip(0, kHeight, nose + kLength);
  Object* arrow = Object::Create("Arrow", object);
  // Drawn ahead of the piece and turned as a whole. Any way but the heading counts as backwards,
  // so only ways along its axis make sense here.
  arrow->SetLocalRotation(FromEuler({0, way == heading_ ? 0.f : 180.f, 0}));
  const auto draw = [arrow](std::vector<Vec3> points) {
    auto* ribbon = arrow->Add<Ribbon>();
    ribbon->line = {.points = std::move(points), .width = 0.45f, .color = palette::Coral};
    ribbon->isLocal = true;
  };
  draw({{0, kHeight, nose + kGap}, tip});
  draw({tip + Vec3(-kHead, 0, -kHead), tip, tip + Vec3(kHead, 0, -kHead)});
  return arrow;
}

void ChessPiecesMono::AskForRoom(const std::vector<ChessPiecesMove>& ways) {
  constexpr float kSeen = 1.2f;
  Shake(1);
  SetEmoji(EmojiType::Emoji5);
  for (const ChessPiecesMove way : ways) {
    Object* arrow = DrawArrow(way);
    // Each arrow removes itself, so none has to be remembered, and a second call may overlap the
    // first.
    Tween::Chain(arrow, {Tween::Pause(kSeen), Tween::Call([arrow] { arrow->Destroy(); })});
  }
}

void ChessPiecesMono::WalkOff(float pace) {
  constexpr float kFar = 8;
  StopLoopSound();
  // Goes along the parent's z, whichever way the piece faces. A pace of 3 shortens 0.35 seconds to
  // about 0.12; it must not be 0.
  Tween::Move(object, object->LocalPosition() + Vec3(0, 0, kFar), kWalksOff / pace,
              {.ease = Ease::Linear, .onComplete = [object = Ref<Object>(object)] {
                 // Held as a Ref, as the object may be destroyed by somebody else before the tween
                 // ends.
                 if (object) object->Destroy();
               }});
}

}  // namespace game
