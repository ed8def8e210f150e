/*
 * Collects flaws from two sources, the errors in the log and a walk over all scenes, and turns
 * those that nobody tolerated into test failures when the critic is destroyed. The walk paints
 * what is visible with a Painter that hands texts and pictures to callbacks, and looksAt_ tells
 * these which object is at hand. Every flaw passes through Note into noticed_, and taken_ marks
 * how much of that TakeComplaints has dealt with.
 */
#include "tests/Critic.h"

#include <gtest/gtest.h>

#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/scene/World.h"
#include "engine/ui/Group.h"
#include "engine/ui/Layout.h"
#include "game/art/icons/IconNames.h"
#include "game/player/catalogue/ItemArt.h"
#include "tests/Person.h"

using namespace engine;

namespace {

constexpr int kFramesPerLook = 4;

bool Contains(const std::string& text, const std::string& words) { return text.find(words) != text.npos; }

// An empty picture in place of each icon: drawing the real icons takes time, and nobody looks at them.
Pictures::Drawing Sketch(std::string_view name) {
  return {game::HasIcon(name) ? Bitmap::Missing() : Bitmap()};
}

}  // namespace

// listener_ is the last member, so the lists that it writes to exist before it and outlive it.
Critic::Critic()
    : listener_([this](const LogLine& line) {
        if (line.level >= LogLevel::Error) Note(fmt::format("error at {}: {}", line.where, line.text));
      }) {
  Run::Get<Pictures>().SetMaker(Sketch);
}

Critic::~Critic() {
  // Catches what appeared since the last look. It needs the Run, which therefore has to outlive
  // the critic.
  Look();
  for (const std::string& complaint : TakeComplaints())
    ADD_FAILURE() << complaint
                  << "\n  (where that is meant to be: test.critic.Expect(\"some of its words\"))";
  // Searches all of noticed_, so a flaw that TakeComplaints has already handed out still counts as
  // having come.
  for (const std::string& words : expected_) {
    if (std::ranges::none_of(noticed_, [&](const std::string& flaw) { return Contains(flaw, words); }))
      ADD_FAILURE() << "expected, but never noticed: " << words;
  }
}

void Critic::Expect(std::string words) {
  expected_.push_back(words);
  Tolerate(std::move(words));
}

void Critic::Note(std::string flaw) {
  // A flaw stays listed after it was taken, so the same words are not reported a second time.
  if (std::ranges::count(noticed_, flaw) == 0) noticed_.push_back(std::move(flaw));
}

std::vector<std::string> Critic::TakeComplaints() {
  std::vector<std::string> complaints;
  // Tolerated flaws are passed over for good too.
  for (; taken_ < noticed_.size(); ++taken_) {
    const std::string& flaw = noticed_[taken_];
    if (std::ranges::none_of(tolerated_, [&](const std::string& words) { return Contains(flaw, words); }))
      complaints.push_back(flaw);
  }
  return complaints;
}

// --- The screen ---

void Critic::Watch() {
  if (++frames_ % kFramesPerLook == 0) Look();
}

void Critic::Look() {
  const auto read = [this](const TextLayout& text) {
    if (text.VisibleBytes() < text.Text().size())
      Note(fmt::format("\"{}\" is cut off in {}", text.Text(), PathOf(*looksAt_)));
    if (Contains(text.Text(), "<sprite"))
      Note(fmt::format("\"{}\" is shown as words in {}", text.Text(), PathOf(*looksAt_)));
  };
  const auto see = [this](PictureId picture) {
    if (Run::Get<Pictures>().Get(picture).name == game::ItemArt::kUnknown)
      Note("a question mark stands in for the picture in " + PathOf(*looksAt_));
  };
  Painter painter({.onText = read, .onPicture = see});
  // Pending layouts run first, so that boxes are measured where they belong.
  Run::Get<LayoutQueue>().Run();
  for (const auto& scene : Run::Get<World>().Scenes()) {
    for (Object* root : scene->Roots()) LookAt(*root, painter);
  }
}

void Critic::LookAt(Object& object, Painter& painter) {
  const Group* group = object.GetExact<Group>();
  // Leaving here skips the children as well: nothing below an inactive object or a fully
  // transparent group is seen.
  if (!object.Active() || (group && group->Enabled() && group->alpha <= 0)) return;
  looksAt_ = &object;
  Measure(object);
  for (Component* c = object.FirstComponent(); c; c = c->Next()) {
    if (c->Enabled() && c->Type().hooks & ComponentType::kVisual) static_cast<Visual*>(c)->Paint(painter);
  }
  for (Object* child : object.Children()) LookAt(*child, painter);
}

// What a grid has no room for lies over its neighbours.
void Critic::Measure(const Object& object) {
  constexpr float kTolerance = 2;
  const Layout* layout = object.GetExact<Layout>();
  if (!layout || layout->direction != Layout::Direction::Grid) return;
  const Rect room = Box::Of(&object)->Local();
  for (const Object* child : object.Children()) {
    if (!child->Active()) continue;
    // The lower edge, in the grid's coordinates. With room.y at -30, a cell that reaches down to
    // -31 passes and one that reaches -33 is noted.
    const float middle = child->LocalPosition().y, low = middle + Box::Of(child)->Local().y;
    if (low < room.y - kTolerance) return Note("more than there is room for in " + PathOf(object));
  }
}
