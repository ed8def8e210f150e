// A piece of animal tiles as it is seen, one unit wide: an animal, a key or a rotating board. What can be
// taken is lit and moves; the others are grey and keep still.
#pragma once
#include "engine/animation/Tween.h"
#include "engine/render/Ambience.h"
#include "engine/stage/Drawable.h"
#include "game/minigames/tilematch/rules/PlaceHolder.h"

namespace game {
class ModelView;
}

namespace game::AnimalMatch {

constexpr float kCameraPitch = 55;  // so steeply the player looks down on the animals

// The sun is so high that each animal stands on its shadow.
Ambience LightOfAnimals();

// An object that shows a model's shape and does nothing by itself.
Object* AddShape(std::string_view model, Object* parent, const Look& look = {});

class AnimalModelView : public Component {
 public:
  static AnimalModelView* Create(const ChessControl& piece, Object* parent);
  static std::string ModelOf(int kind);

  int number = 0;  // of the piece

  // Brings its colours, box, hat and star up to date.
  void Refresh(const ChessControl& piece, bool showsStar);
  // To a place below that parent, in its space. Nothing happens when it stands there already.
  void GoTo(Object* parent, Vec3 place, float size, float seconds, float jump = 0, float delay = 0);
  // Where it is, whatever size it has by then.
  void GrowIn(float seconds);
  void SetBalloon(bool shown);
  // A rotating board works from now on.
  void Spin();
  // The answer to a tap on one that can't be taken now.
  void ShakeHead();
  // It stands in the way of one that was tapped.
  void Hop();
  bool IsLit() const { return lit_; }
  // An animal leaps out of the row onto the path behind it, and runs home along that: after so many seconds
  // all have gone in at the door, the one with the longest way last. Anything else swells, shrinks and is
  // gone.
  void Vanish(float longestWay);
  float WayHome() const { return kDoor.x - object->Position().x; }
  static constexpr float kPath = 58, kPathWidth = 5;  // in z. Whatever stands there leaves room to run.
  static constexpr Vec3 kDoor{18.7f, 0, 60.2f};
  static constexpr float kHomeSeconds = 0.75f, kLeapSeconds = 0.25f;
  static constexpr float kLights = 0.25f;  // in which light comes and goes, also on the tiles

 private:
  void Show(const ChessControl& piece);
  void ShowLight(float light);  // 0 in the dark, 1 lit
  std::vector<Tween> RunHome(float longestWay);
  void Cheer(Vec3 place, int papers);
  Vec3 HeadTop() const;
  // Puts something on, or takes it off. True when it is new.
  bool Wear(Ref<Object>& thing, bool shown, std::string_view model, Vec3 place, float size);

  Ref<ModelView> model_;
  Ref<Object> star_, hat_, balloon_;
  Ref<Object> parent_;
  Vec3 place_{0};
  float size_ = 0, figureSize_ = 1;
  Tween move_, grow_, refusal_, lighting_;
  float light_ = 0;
  bool boxed_ = false, lit_ = false, spins_ = false;
  int id_ = 0;
};

}  // namespace game::AnimalMatch
