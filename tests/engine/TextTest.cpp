#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/render/TextLayout.h"

using namespace engine;

namespace {

// What each line shows, joined by '|'. Lines are told apart by where the caret stands.
std::string Lines(const TextLayout& layout) {
  std::string lines;
  float y = layout.CaretAt(0).y;
  for (size_t at = 0; at < layout.VisibleBytes();) {
    const size_t next = layout.PositionAfter(at);
    if (layout.CaretAt(at).y < y) lines += '|', y = layout.CaretAt(at).y;
    lines += layout.Text().substr(at, next - at);
    at = next;
  }
  return lines;
}

class Text : public testing::Test {
 protected:
  engine::Run run_;
};

}  // namespace

TEST_F(Text, Probe) {
  for (const char* t : {"Sell 12 wheat now", "木の小屋を建てる。まだ早い", "e\u0301te\u0301 co\u0302te\u0301", "我们的农场很好", "Привет, мир ∞"}) {
    TextLayout l(t, {.size = 20}, {90, 0});
    printf("%s  %g x %g signs %zu\n", Lines(l).c_str(), l.Size().x, l.Size().y, l.Signs().size());
    for (auto& s : l.Signs()) printf("%d:%u ", s.font, s.index);
    puts("");
  }
}
