// What an animator can play: clips, each of which moves some values of an object and of those below it.
//
// They are written in text files, assets/clips/NAME.clips:
//
//   Chest                              the set's name; its clips stand below it
//     Closed                           moves nothing: everything stands as its view or model left it
//     Shake loop
//       turn 0:0 0.1:8 0.3:-8 0.4:0    what moves, and its value after so many seconds
//     Open on=Claimed next=Glow
//       lid/turn 0:0 OutBack 0.4:-70   of the object "lid" below; an ease holds for the values after it
//       glow/active 0:false 0.3:true
//       call 0.3:ShowCoins             tells the animator's listeners
//     Glow seconds=2
//
// A clip's words: seconds=N when it lasts longer than its values, loop, next=CLIP that follows it, on=SWITCH
// that starts it (see Animator.h), name="..." for a name with spaces.
//
// What can move: move=X,Y[,Z], turn=DEGREES (or X,Y,Z) and scale=N (or X,Y[,Z]), which add to how the object
// stands by itself; active; alpha; color; and the other numbers, switches and colours that templates can set.
#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Ease.h"
#include "engine/core/Math.h"

namespace engine {

struct Clip {
  struct Key {
    float time;
    Vec4 value;
    Ease ease = Ease::InOutSine;  // of the way to this key
  };
  struct Curve {
    std::string object;  // its path below the animator's object; empty for that itself
    std::string value;   // "move", "alpha", ...
    bool steps = false;  // jumps from key to key
    std::vector<Key> keys;

    // Stands still before the first key and after the last.
    Vec4 At(float time) const;
  };
  struct Call {
    float time;
    std::string name;
  };

  std::string name;
  float seconds = 0;
  bool loop = false;
  std::string next, on;
  std::vector<Curve> curves;
  std::vector<Call> calls;  // by time
};

struct ClipSet {
  std::vector<Clip> clips;

  // Null when there is none of that name.
  const Clip* Find(std::string_view name) const;
  // Null, with the cause in the log, when the text is broken.
  static std::shared_ptr<const ClipSet> Parse(std::string_view text, std::string_view file);
};

// The sets that ship with the game, each read once.
class ClipSets {
 public:
  // Null, with the cause in the log, when there is no such file or it is broken.
  std::shared_ptr<const ClipSet> Get(const std::string& name);

 private:
  std::map<std::string, std::shared_ptr<const ClipSet>> sets_;
};

}  // namespace engine
