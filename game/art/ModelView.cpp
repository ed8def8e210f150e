/*
 * Turns a model from ModelLibrary into a tree of stage objects below this component's object, and
 * reads from the model's name, parts and points what else it gets, such as clips, smoke, lamps,
 * pen animals, fence arms or a footing. Show drives it: it clears what the last model left,
 * fetches the shape, builds the parts and then adds the behaviour. Both halves share parts_. Its
 * first entry is the root that SetVisible, SetLook and the next Show act on, and points and child
 * parts find their owner in it by index, so it has to keep the model's order.
 */
#include "game/art/ModelView.h"

#include "engine/animation/Animator.h"
#include "engine/core/Run.h"
#include "engine/stage/Accent.h"
#include "engine/stage/Particles.h"
#include "game/art/Catalogue.h"
#include "game/art/land/Surroundings.h"

namespace game {
namespace {

using NamePair = std::pair<std::string_view, std::string_view>;

bool IsBoat(std::string_view name) { return name == "ship" || name == "sailboat" || name == "rowboat"; }

// How something moves is told by its parts.
std::string_view ClipsFor(std::string_view name, const Model& model) {
  // The outer loop walks this table, so with several matching parts the earlier row wins, whatever
  // the order of the model's parts. A model with both ArmLeft and LegLeft gets "Person". Names are
  // compared whole: "RotorA" doesn't match "Rotor".
  constexpr NamePair clips[] = {
      {"RotorA", "Drone"},       {"Rotor", "FeedingRobot"}, {"Aerial", "WalkingRobot"},
      {"Fan", "Station"},        {"ArmLeft", "Person"},     {"LegFrontLeft", "Beast"},
      {"LegLeft", "Bird"},       {"WingLeft", "Flyer"},     {"Sails", "Mill"},
      {"Saw", "Sawmill"},        {"Seat", "Swing"},         {"Propeller", "Plane"},
      {"Horses", "MerryGoRound"}};
  // Comes before the table, because clothes with a part such as ArmLeft would otherwise be
  // animated as a person.
  if (name.starts_with("outfit_")) return {};  // clothes without anybody in them
  if (name == "raccoon") return "Raccoon";
  if (name == "flying_fairy") return "Fairy";
  for (const auto& [part, set] : clips)
    for (const Model::Part& own : model.parts)
      if (own.name == part) return set;
  if (IsBoat(name) || name == "buoy") return "Boat";
  return IsOneOf(Workshops(), name) ? "Workshop" : std::string_view();
}

std::string_view AnimalOf(std::string_view pen) {
  constexpr NamePair animals[] = {
      {"cow_pasture", "cow"},     {"chicken_coop", "hen"}, {"sheep_pasture", "sheep"},
      {"pigsty", "pig"},          {"duck_pond", "duck"},   {"bee_farm", "bee"},
      {"fish_farm", "fish_carp"}, {"otter_pool", "otter"}, {"PropItemPath_216", "dog"}};
  for (const auto& [place, animal] : animals)
    if (place == pen) return animal;
  return "hen";
}

bool Goes(std::string_view name) {
  return IsOneOf(People(), name) || IsOneOf(Animals(), name) || IsOneOf(Vehicles(), name) ||
         IsOneOf(Machines(), name);
}

// What hangs in the air for the player to see, and belongs to no place: its shadow would be a smudge on the
// house that happens to stand there.
bool IsMark(std::string_view name) {
  return name == "idle_mark" || name == "guide_marker" || name == "angle_model";
}

Quat About(float angle) { return glm::angleAxis(angle, Vec3(0, 1, 0)); }

// Somebody always cooks in a home; workshops smoke while they work.
void AddSmoke(Object* body, Vec3 place, std::string_view model) {
  Object* smoke = Object::Create("Smoke", body);
  smoke->SetLocalPosition(place);
  smoke->Add<Particles>(Spray{.shape = Dot::Shape::Puff,
                              .young = palette::White.WithAlpha(0.85f),
                              .old = palette::White.WithAlpha(0),
                              .rate = 1.6f,
                              .life = {2.2f, 2.8f},
                              .size = {0.42f, 0.55f},
                              .growth = 2.4f,
                              .velocity = {0.25f, 0.9f, 0.1f},
                              .scatter = {0.08f, 0.1f, 0.08f}});
  smoke->SetActive(IsOneOf(Homes(), model));
}

}  // namespace

Object* ModelView::Make(std::string_view model, Object* parent, int variant) {
  Object* object = Object::Create(model, parent);
  object->Add<ModelView>()->Show(model, variant);
  return object;
}

void ModelView::Show(std::string_view model, int variant) {
  if (model == model_ && variant == variant_) return;
  // Behaviour goes before the parts, as FenceArms was given the body that is destroyed below. A
  // Ref may have gone empty meanwhile, hence the test.
  for (const Ref<Component>& component : behaviour_)
    if (component) object->Remove(component);
  behaviour_.clear();
  // Destroys just the root, and the other parts go with it because they hang below. A model may
  // therefore have only one part without a parent, its first.
  if (!parts_.empty() && parts_.front()) parts_.front()->DestroyNow();
  parts_.clear();
  model_ = model;
  variant_ = variant;
  size_ = {};
  if (model_.empty()) return;

  // Has to be set before the parts are made: AddPart hands look_ to every Drawable as it is at
  // that moment.
  if (IsMark(model_)) look_.castsShadow = false;
  const game::Model& shape = Run::Get<ModelLibrary>().Get(model, variant);
  size_ = shape.bounds;
  // "picket_fence" is put together from pieces, while "fence_post" and "picket_fence_arm" are
  // plain models. The whole fence is fetched above all the same, for its bounds.
  model_ == "fence" || model_.ends_with("_fence") ? BuildFence() : Build(shape);
  AddBehaviour(shape);
}

Object* ModelView::AddPart(std::string_view name, Object* parent, const std::shared_ptr<Mesh>& mesh) {
  Object* part = Object::Create(name, parent);
  part->layer = object->layer;
  part->SetLocalPosition(Vec3(0));
  part->SetLocalRotation(Quat(1, 0, 0, 0));
  part->SetLocalScale(1);
  if (mesh) part->Add<Drawable>(mesh, look_);
  return part;
}

void ModelView::Build(const game::Model& model) {
  for (const game::Model::Part& part : model.parts) {
    // parts_ holds just the parts before this one, so a model must list a parent ahead of its
    // children.
    Object* joint =
        AddPart(part.name, part.parent < 0 ? object : parts_[size_t(part.parent)].Get(), part.mesh);
    joint->SetLocalPosition(part.pivot);
    parts_.emplace_back(joint);
  }
  Object* body = parts_.front();
  // Boats are built along x, all others with their front to -z.
  if (Goes(model_)) body->SetLocalRotation(About(IsBoat(model_) ? -glm::half_pi<float>() : glm::pi<float>()));
  // The dice are seeded with name and variant, so a plant has the same turn and size whenever it
  // is shown again.
  if (IsOneOf(Plants(), model_)) {
    Dice dice(fmt::format("{} {}", model_, variant_));
    body->SetLocalRotation(About(dice.Between(0, 6.283f)));
    body->SetLocalScale(dice.Between(0.92f, 1.08f));
  }
  // Counts points of every kind, not animals alone. An animal's variant and direction thus depend
  // on where its point stands in the model's list.
  int number = 0;
  for (const ModelParts::Point& point : model.points) AddPoint(point, number++);
  // Has to follow the points, since a model's own "Smoke" point takes the place of this one, which
  // sits over the middle at nine tenths of the height.
  if (IsOneOf(Workshops(), model_) && !body->Find("Smoke")) {
    const Vec3 middle = model.bounds.Center();
    AddSmoke(body, {middle.x, model.bounds.max.y * 0.9f, middle.z}, model_);
  }
}

void ModelView::AddPoint(const ModelParts::Point& point, int number) {
  Object* part = parts_[size_t(point.part)];
  if (point.name == "Smoke") return AddSmoke(part, point.position, model_);
  Object* place;
  if (point.name == "Animal") {
    // The animal is a ModelView of its own with its own clips. Make names the object after the
    // model, so it is renamed to what others look for.
    place = Make(AnimalOf(model_), part, number);
    place->name = point.name;
    place->SetLocalRotation(About(float(number) * 2.1f + 2.8f));  // the first looks out to the front
  } else if (point.name == "Lamp") {
    place = AddPart("Z0Glow_VFX", part, nullptr);  // is switched with the time of the day
    place->Add<Lantern>();
  } else {
    place = AddPart(point.name, part, nullptr);
  }
  place->SetLocalPosition(point.position);
}

// The post and four arms, which are put up and taken down as neighbours come and go.
void ModelView::BuildFence() {
  ModelLibrary& models = Run::Get<ModelLibrary>();
  Object* body = AddPart("Body", object, nullptr);
  parts_.emplace_back(body);
  AddPart("Post", body, models.Get(model_ + "_post").parts[0].mesh);
  // An arm is built from the middle towards +x. The turns of 0, -90, -180 and -270 degrees point
  // the four at +x, +z, -x and -z, in that order.
  for (int side = 0; side < 4; side++)
    AddPart("Arm", body, models.Get(model_ + "_arm").parts[0].mesh)
        ->SetLocalRotation(About(-float(side) * glm::half_pi<float>()));
  behaviour_.emplace_back(object->Add<FenceArms>(body));
}

void ModelView::AddBehaviour(const game::Model& model) {
  if (const std::string_view clips = ClipsFor(model_, model); !clips.empty()) {
    Animator* animator = object->Add<Animator>();
    animator->clips = clips;
    behaviour_.emplace_back(animator);
  }
  if (!Goes(model_) && !IsOneOf(Signs(), model_)) behaviour_.emplace_back(object->Add<Footing>(size_));
}

void ModelView::SetVisible(bool visible) {
  if (!parts_.empty() && parts_.front()) parts_.front()->SetActive(visible);
}

void ModelView::SetLook(const Look& look) {
  look_ = look;
  if (parts_.empty() || !parts_.front()) return;
  parts_.front()->ForEach<Drawable>([&](Drawable* drawable) { return drawable->SetLook(look), true; }, true);
}

Vec3 ModelView::Point(std::string_view name) const {
  if (!model_.empty()) {
    // The way through world space takes in how the part stands at the moment, so a place on a
    // moving part moves too. Of several points with one name the first counts.
    for (const ModelParts::Point& point : Run::Get<ModelLibrary>().Get(model_, variant_).points) {
      if (point.name == name) return object->ToLocal(parts_[size_t(point.part)]->ToWorld(point.position));
    }
  }
  const Vec3 middle = (size_.min + size_.max) / 2.f;
  return {middle.x, size_.max.y, middle.z};
}

}  // namespace game
