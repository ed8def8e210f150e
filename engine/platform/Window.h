// The window with its OpenGL 3.3 context, on a desktop or with no display at all.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Math.h"

namespace engine {

class Window {
 public:
  struct Options {
    std::string title;
    IVec2 size{1280, 720};
    bool headless = false;  // the same drawing, seen by nobody
  };
  Window();
  ~Window();

  // False, with the reason in the log, when there is no way to draw. Call it once.
  bool Open(const Options& options);
  bool IsOpen() const;
  bool IsHeadless() const { return headless_; }

  // Takes in what happened since the last call: input goes to the run's Input, the rest changes the answers
  // below.
  void Poll();
  // In pixels, never 0.
  IVec2 Size() const { return size_; }
  // Headless windows are resized like this, others by people.
  void Resize(IVec2 size);
  // Nobody can see the window: the game should pause.
  bool IsHidden() const { return hidden_; }
  // Somebody closed the window, or the game ends itself. It stays open until it is destroyed.
  bool WantsToClose() const { return wantsToClose_; }
  void AskToClose() { wantsToClose_ = true; }

  // Shows what has been drawn into it, which nobody can read any more.
  void Present();
  // In place of that, when the last picture stays: what the next one lacks is made without a pause.
  void Hurry();
  // 30 or 60, as the player chose.
  void SetFrameRate(int framesPerSecond) { frameRate_ = framesPerSecond; }
  int FrameRate() const { return frameRate_; }
  // Sleeps until the next frame is due and returns the seconds since the last one. Only the program's main
  // loop calls this; tests step the clock themselves. `meanwhile` may use that time: it can ask how many
  // seconds are left, which are less than none when the next frame is late.
  double WaitForNextFrame(
      const std::function<void(const std::function<double()>& secondsLeft)>& meanwhile = {});
  // The part of the last frame's time that its work took; 1 and more when the next one came late.
  double Load() const { return load_; }

  // A locked one is hidden, and stays in the window.
  void LockCursor(bool locked);
  // In the device's browser. False where there is none. Only pages of the web are shown.
  bool OpenPage(const std::string& url);
  std::string Clipboard() const;
  void SetClipboard(const std::string& text);

 private:
  struct Native;
  void Hear(int windowEvent);

  std::unique_ptr<Native> native_;
  std::string ownClipboard_;  // while there is no window
  IVec2 size_{1280, 720};
  bool headless_ = false, hidden_ = false, wantsToClose_ = false;
  int frameRate_ = 60;
  double load_ = 0;
};

}  // namespace engine
