// The one program that draws every shape, picture and letter: a rounded box filled with a part of a texture.
// For plain shapes that part is white.
#pragma once
#include <string_view>

namespace engine {

inline constexpr std::string_view kPainterVertex = R"(
layout(location = 0) in vec4 place;    // centre on the screen; half the box's size
layout(location = 1) in vec4 axes;     // where its x and y point
layout(location = 2) in vec4 corners;  // radii, clockwise from the upper left
layout(location = 3) in vec4 part;     // of the texture: lower left, upper right
layout(location = 4) in vec4 clip;     // centre on the screen, half size
layout(location = 5) in vec4 edge;     // the clip's radius, width of the edge, softness, greyness
layout(location = 6) in vec4 wedge;    // outward normals of the two sides of a slice
layout(location = 7) in vec3 cut;      // their distance from the centre; 1 when only what lies inside both is seen
layout(location = 8) in vec4 top;
layout(location = 9) in vec4 bottom;
uniform vec2 screen;

out vec2 local, pixel, uv;
out vec4 color;
flat out vec2 size;
flat out vec4 boxCorners, clipBox, boxEdge, sides;
flat out vec3 sideCut;

void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
  size = place.zw;
  local = corner * (size + edge.z * .5 + .5);
  pixel = place.xy + local.x * axes.xy + local.y * axes.zw;
  gl_Position = vec4(pixel / screen * 2. - 1., 0, 1);
  vec2 along = local / max(size, .001) * .5 + .5;
  uv = mix(part.xy, part.zw, along);
  color = mix(bottom, top, along.y);
  boxCorners = corners;
  clipBox = clip;
  boxEdge = edge;
  sides = wedge;
  sideCut = cut;
}
)";

inline constexpr std::string_view kPainterFragment = R"(
in vec2 local, pixel, uv;
in vec4 color;
flat in vec2 size;
flat in vec4 boxCorners, clipBox, boxEdge, sides;
flat in vec3 sideCut;
uniform sampler2D picture;
out vec4 result;

float BoxDistance(vec2 p, vec2 halfSize, float radius) {
  vec2 q = abs(p) - halfSize + radius;
  return length(max(q, 0.)) + min(max(q.x, q.y), 0.) - radius;
}

void main() {
  vec2 pair = local.x < 0. ? boxCorners.xw : boxCorners.yz;
  float distance = BoxDistance(local, size, local.y > 0. ? pair.x : pair.y);
  distance = abs(distance + boxEdge.y * .5) - boxEdge.y * .5;
  vec2 beyond = vec2(dot(local, sides.xy), dot(local, sides.zw)) - sideCut.xy;
  distance = max(distance, sideCut.z > .5 ? max(beyond.x, beyond.y) : min(beyond.x, beyond.y));
  float cover = clamp(.5 - distance / boxEdge.z, 0., 1.);
  cover = boxEdge.z > 2. ? cover * cover * (3. - 2. * cover) : cover;
  cover *= clamp(.5 - BoxDistance(pixel - clipBox.xy, clipBox.zw, boxEdge.x), 0., 1.);

  vec4 seen = texture(picture, uv) * vec4(color.rgb, 1.) * color.a;
  seen.rgb = mix(seen.rgb, vec3(dot(seen.rgb, vec3(.3, .6, .1))), boxEdge.w);
  result = seen * cover;
}
)";

}  // namespace engine
