// Small movements that say "wait", "look here" or "I live".
#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/View.h"

namespace game {

// Turns its object for ever, whatever the game's time does.
class UGMRotateAnim : public Component {
 public:
  float speed = -75;     // degrees in a second
  bool aboutUp = false;  // like a coin on its edge, instead of like a wheel
  FIELDS(speed, aboutUp)

  void StartAnim() { stopped_ = false; }
  void StopAnim() { stopped_ = true; }
  void Update() override;

 private:
  bool stopped_ = false;
};

// The picture of somebody who breathes.
class Breath : public Component {
 public:
  void Update() override;
};

// One of several pictures of waiting, each an object of that name below it.
enum class LoadingUiType { LightDot, DarkDot, Normal, RunningMan, Clock, Shop };
class UGMLoading : public View {
 public:
  LoadingUiType type = LoadingUiType::Normal;
  std::array<Part<Object>, 6> looks;
  FIELDS(looks)

  void SetLoadingUiType(LoadingUiType newType);
  void OnEnable() override { SetLoadingUiType(type); }
};

// A strip of light that sweeps over the UI object that it lies in, rests, and sweeps again.
class UIScanLight : public Visual {
 public:
  float Speed = 700;    // units in a second
  float Upset = 1500;   // how far it goes on outside on both sides: its rest
  bool Forward = true;  // to the right
  FIELDS(Speed, Upset, Forward)

  void OnEnable() override;
  void Paint(Painter& painter) override;

 private:
  double began_ = 0;
};

struct ImageUtil {
  // A picture of the web, or with "local://" one of the game's own. Nothing happens for an empty path; until
  // the picture is there, and when it can't be had, the other one is shown.
  static void SetWebSpriteAuto(Image& image, std::string_view path) {
    SetWebSpriteAuto(image, path, image.sprite);
  }
  static void SetWebSpriteAuto(Image& image, std::string_view path, const std::string& otherwise);

  // Finds the picture of a path without its "local://"; empty: there is none. It may be replaced.
  using LocalSpriteFunc = std::function<std::string(std::string_view path)>;
  static LocalSpriteFunc& GetLocalSpriteFunc();
  // As it is at first: the game's icons.
  static std::string DefaultLoadSprite(std::string_view path);
};

}  // namespace game
