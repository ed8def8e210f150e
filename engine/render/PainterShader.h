// The one program that draws every shape, picture and letter: a rounded box filled with a part of a texture.
// For plain shapes that part is white.
#pragma once
#include <string_view>

namespace engine {

// Places one corner for each gl_VertexID from 0 to 3: in the box's own axes, 0 is the lower left
// and 3 the upper right. The box is grown by half the softness and half a pixel, as the fragment
// stage fades that far beyond the outline: 5.5 at a softness of 10. The softness is a divisor, so
// it must be above 0. Only a box that isn't turned is cut down to the clip, with a pixel to spare.
// The fades leave here unclamped, since clamped values would no longer change evenly. Colours
// leave multiplied by their alpha.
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
layout(location = 10) in vec4 softEdges;   // left, lower, right and upper, on the screen
layout(location = 11) in vec4 softWithin;  // there things fade; 0: they don't
uniform vec2 screen;

// What changes evenly over the shape is worked out here: there are far more pixels than corners.
out vec4 inBox;   // the place in it, and how far beyond the two sides of its slice
out vec4 inClip;  // the place in the clip, and in the texture
out vec4 inSoft;  // how much of it is left by each edge
out vec4 color;
flat out vec4 boxCorners, boxEdge, clipEdge;  // half size, edge, 1 / softness; half size, radius, greyness
flat out float slice;

void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
  vec2 size = place.zw;
  vec2 local = corner * (size + edge.z * .5 + .5);
  // Where there is no graphics card, each pixel that the clip hides would take as long as any other.
  if (axes.yz == vec2(0) && axes.x * axes.w != 0.) {
    vec2 middle = (clip.xy - place.xy) / axes.xw, reach = abs((clip.zw + 1.) / axes.xw);
    local = clamp(local, middle - reach, middle + reach);
  }
  vec2 pixel = place.xy + local.x * axes.xy + local.y * axes.zw;
  gl_Position = vec4(pixel / screen * 2. - 1., 0, 1);
  vec2 along = local / max(size, .001) * .5 + .5;
  inBox = vec4(local, dot(local, wedge.xy) - cut.x, dot(local, wedge.zw) - cut.y);
  inClip = vec4(pixel - clip.xy, mix(part.xy, part.zw, along));
  vec4 inside = vec4(pixel - softEdges.xy, softEdges.zw - pixel);
  inSoft = mix(vec4(1), inside / max(softWithin, .001), vec4(greaterThan(softWithin, vec4(0))));
  color = mix(bottom, top, along.y);
  color.rgb *= color.a;
  boxCorners = corners;
  boxEdge = vec4(size, edge.y * .5, 1. / edge.z);
  clipEdge = vec4(clip.zw - edge.x, edge.x, edge.w);
  slice = cut.z;
}
)";

// Works with signed distances from the outline, below 0 inside. Folding the distance leaves a band
// inwards from the outline: at a width of 4, distances 0 and -4 both give 0, -2 gives -2, and -6
// gives 2, which is outside. So a filled box needs a width of at least its shorter side. Cover is
// one half on the outline and, at a softness of 10, full from 5 inside; above a softness of 2 the
// fade is eased at both ends. Cover scales colour and alpha alike, so the result stays multiplied
// by its alpha.
inline constexpr std::string_view kPainterFragment = R"(
in vec4 inBox, inClip, inSoft, color;
flat in vec4 boxCorners, boxEdge, clipEdge;
flat in float slice;
uniform sampler2D picture;
out vec4 result;

float Distance(vec2 beyond, float radius) {
  return length(max(beyond, 0.)) + min(max(beyond.x, beyond.y), 0.) - radius;
}

void main() {
  vec2 pair = inBox.x < 0. ? boxCorners.xw : boxCorners.yz;
  float radius = inBox.y > 0. ? pair.x : pair.y;
  float distance = Distance(abs(inBox.xy) - boxEdge.xy + radius, radius);
  distance = abs(distance + boxEdge.z) - boxEdge.z;
  distance = max(distance, slice > .5 ? max(inBox.z, inBox.w) : min(inBox.z, inBox.w));
  float cover = clamp(.5 - distance * boxEdge.w, 0., 1.);
  cover = boxEdge.w < .5 ? cover * cover * (3. - 2. * cover) : cover;
  cover *= clamp(.5 - Distance(abs(inClip.xy) - clipEdge.xy, clipEdge.z), 0., 1.);

  vec4 soft = clamp(inSoft, 0., 1.);
  cover *= soft.x * soft.y * soft.z * soft.w;

  vec4 seen = textureLod(picture, inClip.zw, 0.) * color;
  seen.rgb = mix(seen.rgb, vec3(dot(seen.rgb, vec3(.3, .6, .1))), clipEdge.w);
  result = seen * cover;
}
)";

}  // namespace engine
