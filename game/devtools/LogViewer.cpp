/*
 * Collects log lines through a listener from Awake on, even while hidden, and writes them into one
 * text when there is something new. Toggle makes or destroys the canvas.
 */
#include "game/devtools/LogViewer.h"

#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "game/ui/UILayerConst.h"

namespace game {

void LogViewer::Awake() {
  listener_.emplace([this](const LogLine& line) {
    constexpr size_t kKept = 30;
    lines_.push_back(line);
    if (lines_.size() > kKept) lines_.pop_front();
    hasNews_ = true;
  });
}

void LogViewer::Update() {
  if (Run::Get<Input>().WasPressed(Key::F12)) Toggle();
  // The text is tested first, so news that arrives while hidden isn't used up.
  if (!text_ || !std::exchange(hasNews_, false)) return;
  Phrase all;
  for (const LogLine& line : lines_)
    all += Phrase::Colored(line.level == LogLevel::Info ? "#FFFFFF" : "#FF9A80",
                           fmt::format("{:.160}\n", line.text));
  text_->Set(all);
}

void LogViewer::Toggle() {
  // The parent is the canvas, so it goes together with the text.
  if (text_) return std::exchange(text_, nullptr)->object->Parent()->Destroy();
  Canvas* canvas = Canvas::Create("Log", UILayerConst::Tips);
  Run::Get<World>().Keep(*canvas->object);
  text_ = Box::Create("lines", canvas->object, {1860, 1020})->object->Add<Text>();
  text_->font = 22;
  text_->outline = 3;
  text_->align = {0, 1};
  text_->wrap = text_->ellipsis = false;
  // Makes the lines kept so far appear at once, without waiting for a new one.
  hasNews_ = true;
}

}  // namespace game
