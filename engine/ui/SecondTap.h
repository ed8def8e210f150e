// Two quick taps are meant for one thing. When the first takes a row from a list, another row moves up under
// the finger: the list calls this for the rows that it shows, before they change. Where no tap has just
// ended, as when a list gets shorter by itself under a moving mouse, the next tap counts.
#pragma once
#include "engine/core/Run.h"
#include "engine/platform/Input.h"
#include "engine/ui/Box.h"
#include "engine/ui/Pointer.h"

namespace engine {

inline void SpareFromSecondTap(const Object& row) {
  const Rect area = Box::Of(&row)->OnScreen();
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    const bool endsTap = event.kind == InputEvent::Kind::MouseUp || event.kind == InputEvent::Kind::FingerUp;
    if (endsTap && area.Contains(event.position)) Run::Get<Pointers>().KeepBusy(area);
  }
}

}  // namespace engine
