/*
 * Shows a piece as an outer object with a figure inside it. GoTo moves and scales the outer one,
 * while the figure grows, shakes, hops and carries the light, so that both can be in motion at
 * once. Refresh compares the piece with what is remembered and changes just what differs: the
 * figure, the light, the hat or the star. Vanish stops the outer motion, plays the farewell and
 * destroys the object at its end.
 */
#include "game/minigames/tilematch/board/AnimalModelView.h"

#include <filesystem>

#include "engine/animation/Animator.h"
#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "engine/stage/Stage.h"
#include "game/art/ModelView.h"
#include "game/minigames/tilematch/app/SoundManager.h"
#include "game/minigames/tilematch/config/ConfigLoader.h"
#include "game/scene/world/Effects.h"

namespace game::AnimalMatch {

namespace {

// A piece in the row has the size 2.4, so this factor brings it to 3.
constexpr float kGrow = 0.15f, kLarge = 3 / 2.4f;  // of those who leave

const Quat kTowardsCamera = FromEuler({0, 180, 0}) * FromEuler({-46, 0, 0});  // it looks up

// For what has its front on the other side.
const Quat kLeaning = FromEuler({40, 0, 0});

// At its bearer's feet, where the heads of those in front leave a gap, and nearer to the camera than any of
// them: nobody hides it, and it hides no face.
const Vec3 kStarPlace = FromEuler({kCameraPitch, 0, 0}) * Vec3(0, -0.2f, -4);

// What is covered stands in the dark, yet one must tell a pig from a frog.
Look LookOf(float light, bool hasStar) {
  // At light 0 the tint is halfway to ink, the wash has an alpha of 0.25 and the outline is
  // invisible. At light 1 the tint is plain white and the wash is gone.
  return {.tint = Lerp(palette::White, palette::Ink, 0.5f * (1 - light)),
          .wash = palette::DarkStone.WithAlpha(0.25f * (1 - light)),
          .outline = (hasStar ? palette::Gold : palette::White).WithAlpha(light)};
}

// Springs up with a sound, larger than it stays, and swells and shrinks from then on.
void Twinkle(Ref<Object> star) {
  SoundManager::PlaySoundOnce(Sounds::Stars_Bell);
  star->SetLocalRotation(kLeaning);
  // Wear may take the star off between two of these steps, so each later one asks first whether it
  // is still there.
  const auto goOn = [star] {
    if (star)
      Tween::Scale(star, 0.24f, 1, {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
  };
  const auto settle = [star, goOn] {
    if (star) Tween::Scale(star, 0.28f, 0.3f, {.ease = Ease::InOutSine, .onComplete = goOn});
  };
  Tween::Scale(star, 0.36f, 0.4f, {.ease = Ease::OutBack, .onComplete = settle});
}

}  // namespace

Ambience LightOfAnimals() {
  Ambience light = Ambience::Noon();
  light.sunDirection = glm::normalize(Vec3(-0.5f, 1, -0.15f));
  return light;
}

Object* AddShape(std::string_view model, Object* parent, const Look& look) {
  Object* shape = Object::Create(model, parent);
  for (const game::Model::Part& part : Run::Get<ModelLibrary>().Get(model).parts) {
    // All parts hang directly from the shape, at their pivots. One without a mesh still gets its
    // object, but draws nothing.
    Object* piece = Object::Create(part.name, shape);
    piece->SetLocalPosition(part.pivot);
    if (part.mesh) piece->Add<Drawable>(part.mesh, look);
  }
  return shape;
}

AnimalModelView* AnimalModelView::Create(const ChessControl& piece, Object* parent) {
  Object* object = Object::Create("Piece", parent);
  auto* view = object->Add<AnimalModelView>();
  view->number = piece.number;
  // Show reads these fields to choose the model and the light, so they have to be set before it.
  view->id_ = piece.chessData.id;
  view->boxed_ = piece.IsBoxHiden();
  view->lit_ = piece.isNotHide || piece.highlighted;
  view->Show(piece);
  return view;
}

std::string AnimalModelView::ModelOf(int kind) {
  const ChessConfigData* config = Run::Get<ConfigLoader>().FindChess(kind);
  // A kind without a config still gets a figure, the model "question". Otherwise the name is the
  // file's, without folder and extension: animals/pig.prefab gives pig.
  return config ? std::filesystem::path(config->ModelPath).stem().string() : "question";
}

void AnimalModelView::Show(const ChessControl& piece) {
  const std::string model = boxed_ ? "match_box" : ModelOf(id_);
  if (model_) model_->object->DestroyNow();
  Object* figure = Object::Create("Figure", object);
  model_ = figure->Add<ModelView>();
  model_->Show(model);
  // The largest weighted side is brought to 1. A model 1 wide, 2 high and 1 deep gives max(1.05,
  // 1.8, 0.7) = 1.8, hence a scale of 0.56 and a height of 1.11. The 0.01 prevents a division by
  // zero when the model has no size.
  const Vec3 size = model_->Size().max - model_->Size().min;
  // Tall ones may be a little taller, and none hides its neighbour.
  figureSize_ = 1 / std::max({size.x * 1.05f, size.y * 0.9f, size.z * 0.7f, 0.01f});
  figure->SetLocalScale(figureSize_);
  if (!boxed_ && piece.chessData.id >= 0) figure->SetLocalRotation(kTowardsCamera);
  if (!boxed_ && piece.IsKey()) {
    figure->SetLocalRotation(kLeaning);
    Tween::Move(figure, {0, 0.12f, 0}, 1.2f,
                {.ease = Ease::InOutSine, .loops = Tween::kForever, .alternate = true});
  }
  // The new figure gets its full light at once; a fade still running would overwrite that.
  lighting_.Kill();
  ShowLight(lit_ ? 1 : 0);
}

void AnimalModelView::ShowLight(float light) {
  light_ = light;
  model_->SetLook(LookOf(light, bool(star_)));
  // This follows lit_, which changes before the fade starts, so an animal stands still from the
  // first step into the dark and not from the last.
  if (auto* animator = model_->object->Get<Animator>()) animator->SetEnabled(lit_);
}

void AnimalModelView::Refresh(const ChessControl& piece, bool showsStar) {
  const bool lit = piece.isNotHide || piece.highlighted || piece.temporarilyLightUp;
  // Show still finds the old lit_ here. A new figure therefore begins in the old light, and the
  // fade below takes it to the new one.
  if (boxed_ != piece.IsBoxHiden() || id_ != piece.chessData.id) {
    boxed_ = piece.IsBoxHiden();
    id_ = piece.chessData.id;
    Show(piece);
    GrowIn(0.3f);
  }
  if (std::exchange(lit_, lit) != lit) {
    lighting_.Kill();
    // Starts from the present light, so a change of mind halfway makes no jump: at 0.4 it goes
    // back to 0 from 0.4.
    lighting_ = Tween::Value<float>(this, light_, lit ? 1 : 0, kLights,
                                    [this](const float& light) { ShowLight(light); });
    if (lit) Tween::PunchPosition(model_->object, {0, 0.25f, 0}, 0.4f, 2);
  }

  if (Wear(hat_, piece.IsFriend(), "match_hat", HeadTop(), 0.55f))
    hat_->SetLocalRotation(model_->object->LocalRotation());
  const bool hadStar = bool(star_);
  // The size is 0 because Twinkle makes the star spring up from nothing.
  if (Wear(star_, showsStar, "star", kStarPlace, 0)) Twinkle(star_);
  // The outline's colour depends on the star, and without a fade nothing else would paint it anew.
  if (hadStar != showsStar) ShowLight(light_);
}

Vec3 AnimalModelView::HeadTop() const {
  constexpr float kBelowTheEars = 0.92f;
  const Object* head = model_->object->FindDeep("Head");
  // Measured in the model's units, then scaled and turned like the figure, because the hat hangs
  // from the outer object. At a height of 2 and a scale of 0.5 the hat sits at 0.92 before the
  // turn. Without a part called "Head" the depth is 0.
  const Vec3 top(0, model_->Size().max.y * kBelowTheEars, head ? head->LocalPosition().z : 0);
  return model_->object->LocalRotation() * (top * figureSize_);
}

void AnimalModelView::SetBalloon(bool shown) {
  Wear(balloon_, shown, "prop_balloon", {0, 1.05f, 0.3f}, 0.7f);
}

bool AnimalModelView::Wear(Ref<Object>& thing, bool shown, std::string_view model, Vec3 place, float size) {
  // It is as wanted already. The false keeps callers from setting up the same thing twice.
  if (shown == bool(thing)) return false;
  if (!shown) {
    thing->Destroy();
    thing = nullptr;
    return false;
  }
  // Without an outline, the animal's would cross it.
  thing = AddShape(model, object, {.outline = palette::White.WithAlpha(lit_ ? 1 : 0), .castsShadow = false});
  thing->SetLocalPosition(place);
  thing->SetLocalScale(size);
  return true;
}

void AnimalModelView::GoTo(Object* parent, Vec3 place, float size, float seconds, float jump, float delay) {
  // The board names the goal anew at each refresh. Without this test a piece on its way would
  // start its motion over.
  if (parent_ == parent && place_ == place && size_ == size) return;
  const bool isNew = !parent_;
  parent_ = parent;
  place_ = place;
  size_ = size;
  move_.Kill();
  grow_.Kill();
  object->SetParent(parent, !isNew);
  // A new piece has no former place to come from, so it is set down at its goal without a tween.
  if (isNew || seconds == 0) {
    object->SetLocalPosition(place);
    object->SetLocalScale(size);
    return;
  }
  move_ = jump > 0 ? Tween::Jump(object, place, jump, 1, seconds, {.delay = delay})
                   : Tween::Move(object, place, seconds, {.delay = delay});
  grow_ = Tween::Scale(object, size, seconds, {.delay = delay});
}

void AnimalModelView::Spin() {
  // Further calls are ignored, or endless turns would pile up on the same plate.
  if (std::exchange(spins_, true)) return;
  if (Object* plate = object->FindDeep("Plate"))
    Tween::Turn(plate, -360, {0, 1, 0}, 5, {.ease = Ease::Linear, .loops = Tween::kForever});
}

void AnimalModelView::GrowIn(float seconds) {
  // It grows to figureSize_ and not to 1, which would undo the fitting done in Show.
  model_->object->SetLocalScale(0);
  Tween::Scale(model_->object, figureSize_, seconds, {.ease = Ease::OutBack});
}

void AnimalModelView::ShakeHead() {
  // Shares refusal_ with Hop, so one of the two at a time moves the figure; taps during it get no
  // new answer.
  if (!refusal_.Running()) refusal_ = Tween::PunchPosition(model_->object, {0.12f, 0, 0}, 0.4f, 3);
}

void AnimalModelView::Hop() {
  if (!refusal_.Running()) refusal_ = Tween::Jump(model_->object, Vec3(0), 0.4f, 1, 0.35f);
}

void AnimalModelView::Vanish(float longestWay) {
  constexpr float kSmall = 1 / 2.4f;
  move_.Kill();
  grow_.Kill();
  object->SetLocalPosition(place_);  // it may be a frame late
  const bool isAnimal = id_ >= 0 && !boxed_;
  // Anything but an animal takes 0.3 seconds in the row: from 2.4 up to 3, then papers, then down
  // to 1.
  Tween::Chain(object,
               isAnimal ? RunHome(longestWay)
                        : std::vector{Tween::Scale(object, size_ * kLarge, kGrow),
                                      Tween::Call([this] { Cheer(place_, 16); }),
                                      Tween::Scale(object, size_ * kSmall, kGrow)},
               {.onComplete = [object = Ref<Object>(object)] {
                 // Holds the object by a Ref instead of using the view, which is a part of that
                 // object.
                 if (object) object->Destroy();
               }});
}

void AnimalModelView::Cheer(Vec3 place, int papers) {
  Object& board = *object->Parent();
  Effects::Confetti(board, board.ToWorld(place + Vec3(0, 0.6f, 0.8f)), papers, Vec3(1));
}

// They leap into cheers, which hide nobody who comes to the row.
std::vector<Tween> AnimalModelView::RunHome(float longestWay) {
  // This leaves 0.75 - 0.25 - 0.1 = 0.4 seconds for the longest run. Half that way takes 0.2
  // seconds, so the nearer ones are in sooner. A hop covers less than 6 units at most: a way of 15
  // makes int(2.5) + 1 = 3 hops.
  constexpr float kEnter = 0.1f, kRun = kHomeSeconds - kLeapSeconds - kEnter, kTurn = 0.12f;
  const Vec3 start(place_.x, 0, kPath), end(kDoor.x, 0, kPath);
  const float way = end.x - start.x;
  const auto run = [this] {
    auto* animator = model_->object->Get<Animator>();
    // A gait that the model lacks has no length and is passed over. With both present, "Move" is
    // played last.
    for (const std::string_view gait : {"Walk", "Move"})
      if (animator && animator->Seconds(gait) > 0) animator->Play(gait), animator->speed = 1.4f;
  };
  Cheer(start, 48);
  constexpr float kHop = 6, kHeight = 0.8f;
  const Quat ahead = kLeaning * FromEuler({0, 125, 0});  // one still sees its face
  return {Tween::Together(object,
                          {Tween::Jump(object, start, 2.5f, 1, kLeapSeconds),
                           Tween::Scale(object, size_ * kLarge, kLeapSeconds, {.ease = Ease::OutElastic})}),
          Tween::Call(run),
          Tween::Together(object, {Tween::Rotate(model_->object, ahead, kTurn),
                                   Tween::Jump(object, end, kHeight, int(way / kHop) + 1,
                                               kRun * way / longestWay, {.ease = Ease::InSine})}),
          Tween::Together(object, {Tween::Move(object, kDoor, kEnter), Tween::Scale(object, 0, kEnter)})};
}

}  // namespace game::AnimalMatch
