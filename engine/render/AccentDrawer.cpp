/*
 * Packs marks, lines and dots into flat records on the CPU, writes them to a buffer kept for each
 * kind, describes their layout to the vertex array, chooses the program and draws the whole kind
 * in one call. Marks and dots are instanced, one record for each four-cornered strip, while lines
 * become plain triangles through AddLine. The records are rebuilt at each call, and with nothing
 * to draw the buffer is left as it was.
 */
#include "engine/render/AccentDrawer.h"

#include <epoxy/gl.h>

#include "engine/core/Run.h"
#include "engine/render/CloseUp.h"

namespace engine {

namespace {

using enum gl::Attribute::Type;
constexpr Color kColor;
// Layouts below hand a colour over as four floats, so Color has to be as large as Vec4.
static_assert(sizeof kColor == sizeof(Vec4));

struct LineCorner {
  Vec3 position;
  Color color;
};

// Makes a flat ribbon turned towards the eye: each point is widened to both sides, and two
// triangles join it to the point before.
void AddLine(std::vector<LineCorner>& corners, const Line& line, const Eye& eye) {
  const size_t count = line.points.size();
  if (count < 2) return;
  auto at = [&](size_t i) { return line.points[i % count]; };
  // A closed line comes back to its first point: four points make five stops and four stretches.
  const size_t ends = line.closed ? count + 1 : count;
  Vec3 low[2], high[2];
  for (size_t i = 0; i < ends; ++i) {
    const Vec3 before = line.closed ? at(i + count - 1) : at(i ? i - 1 : 0);
    const Vec3 after = line.closed ? at(i + 1) : at(std::min(i + 1, count - 1));
    const Vec3 sight = eye.orthographic ? eye.Forward() : at(i) - eye.position;
    Vec3 side = glm::cross(after - before, sight);
    // Half the width goes to each side. The lower bound prevents a division by zero where the line
    // points straight at the eye.
    side *= line.width / 2 / std::max(glm::length(side), 1e-6f);
    low[i % 2] = at(i) - side, high[i % 2] = at(i) + side;
    if (i == 0) continue;
    const size_t old = (i - 1) % 2, now = i % 2;
    for (Vec3 corner : {low[old], high[old], low[now], low[now], high[old], high[now]})
      corners.push_back({corner, line.color});
  }
}

}  // namespace

void AccentDrawer::DrawMarks(Shaders& shaders, const std::vector<Mark>& marks, std::string_view defines) {
  if (marks.empty()) return;
  struct Record {
    Vec4 centerAndTurn, shape;
    Color fill, edge;
  };
  std::vector<Record> records;
  for (const Mark& m : marks)
    records.push_back(
        {Vec4(m.center, glm::radians(m.turn)), Vec4(m.size, m.corner, m.edgeWidth), m.fill, m.edge});
  marks_.buffer.Write(std::span<const Record>(records));
  marks_.inputs.Attach(marks_.buffer, sizeof(Record),
                       {{0, 4, Float, offsetof(Record, centerAndTurn)},
                        {1, 4, Float, offsetof(Record, shape)},
                        {2, 4, Float, offsetof(Record, fill)},
                        {3, 4, Float, offsetof(Record, edge)}},
                       true);
  shaders.Use("mark", defines);
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(records.size()));
}

void AccentDrawer::DrawLines(Shaders& shaders, const std::vector<Line>& lines, const Eye& eye,
                             std::string_view defines) {
  std::vector<LineCorner> corners;
  for (const Line& line : lines) AddLine(corners, line, eye);
  if (corners.empty()) return;
  lines_.buffer.Write(std::span<const LineCorner>(corners));
  lines_.inputs.Attach(
      lines_.buffer, sizeof(LineCorner),
      {{0, 3, Float, offsetof(LineCorner, position)}, {1, 4, Float, offsetof(LineCorner, color)}});
  shaders.Use("line", defines);
  glDrawArrays(GL_TRIANGLES, 0, GLsizei(corners.size()));
}

void AccentDrawer::DrawDots(Shaders& shaders, const RenderWorld& world, const Eye& eye,
                            std::string_view defines) {
  const Vec4 subject = Run::Get<CloseUp>().SubjectIn(world);
  struct Record {
    Vec3 position;
    // Has to follow position directly: input 0 reads both as one run of four floats.
    float size;
    Color color;
    Vec3 kind;
  };
  std::vector<std::pair<float, const Dot*>> order;
  for (const Dot& dot : world.dots)
    if (!CloseUp::IsBefore(subject, Vec4(dot.position, dot.size), eye.position))
      order.push_back({-glm::dot(dot.position - eye.position, eye.Forward()), &dot});
  if (order.empty()) return;
  // Blending needs the farthest first. The keys are negated depths, so depths 3 and 10 become -3
  // and -10, and 10 is drawn first; equal depths keep the world's order.
  std::ranges::stable_sort(order, {}, &std::pair<float, const Dot*>::first);
  std::vector<Record> records;
  for (auto [distance, d] : order)
    records.push_back({d->position, d->size, d->color, {float(d->shape), d->turn, d->glow}});
  dots_.buffer.Write(std::span<const Record>(records));
  dots_.inputs.Attach(dots_.buffer, sizeof(Record),
                      {{0, 4, Float, offsetof(Record, position)},
                       {1, 4, Float, offsetof(Record, color)},
                       {2, 3, Float, offsetof(Record, kind)}},
                      true);
  shaders.Use("dot", defines);
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(records.size()));
}

}  // namespace engine
