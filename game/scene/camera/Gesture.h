// How fingers or the mouse move the view in this frame, also when they have gone before its end. What came
// down on a button doesn't count.
#pragma once
#include "engine/platform/Input.h"

namespace game {

// What a drag does to the view.
enum class InputMap { Translate, Rotate, None };

class Gesture {
 public:
  // What is down. The left mouse button is a finger.
  enum class Device { Nothing, OneFinger, TwoFingers, MiddleButton, RightButton } device = Device::Nothing;

  // A finger or button has just come down, or the wheel turns.
  bool begins = false;

  // One finger, or the left or middle mouse button.
  bool drags = false;
  Vec2 start{0};        // where it came down, or the middle between two; all in window pixels
  Vec2 from{0}, to{0};  // this frame's step
  bool isOver = false;  // the finger has been lifted after it

  // Two fingers or the right mouse button.
  float zoom = 1;   // above 1: the distance grows
  float twist = 0;  // degrees that the island turns, counter-clockwise
  float tilt = 0;   // upwards, in pixels of a screen that is 1080 high

  float wheel = 0;  // the logarithm of what it makes of the distance
  Vec2 wheelAt{0};  // the pointer, when the wheel was turned

  // Of this frame, which comes after `last`.
  static Gesture Read(const Gesture& last);

 private:
  // What is down: a finger, or a mouse button by its number as a pointer.
  struct Contact {
    int pointer = 0;
    Vec2 at{0};
  };
  void AddContact(int pointer, Vec2 at);
  bool GoesOnFrom(const Gesture& last) const;
  void ReadContacts(const Gesture& last);
  void ReadDrag(const Gesture& last);
  void ReadTurn(const Gesture& last);
  void ReadPinch(const Gesture& last);
  void ReadWheel();

  Vec2 pressed_{0};  // where a finger has last come down, be it on a button
  int count_ = 0;
  Contact contacts_[2];  // the first ones
};

}  // namespace game
