// Gives the parts of a view without a template a place: what is read from the top, in the order of their
// declaration, and a dialog's buttons below.
#pragma once
#include "engine/ui/Box.h"

namespace engine {

class Arrangement {
 public:
  explicit Arrangement(Object& view) : view_(view) {}

  // A part that has a place already keeps it.
  void Add(Object& part);
  // A view without a size becomes as large as its parts need.
  void Finish();
  // A panel or a cell behind everything.
  void AddBack();

 private:
  struct Row {
    std::vector<Box*> parts;
    Vec2 size{0};
  };
  std::vector<Row> Flow(const std::vector<Box*>& parts, float width) const;
  float ChooseWidth() const;
  bool IsWindow() const;

  Object& view_;
  std::vector<Box*> body_, buttons_;
  std::vector<Object*> popups_;
};

}  // namespace engine
