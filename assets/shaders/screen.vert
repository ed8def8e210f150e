// One triangle that covers the whole target.
uniform mat4 fromClip, toShadowFromClip;

out vec2 at;
flat out mat4 toPlace, toShadowPlace;  // from the screen

void main() {
  Share();
  toPlace = fromClip, toShadowPlace = toShadowFromClip;
  at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.;
  gl_Position = vec4(at * 2. - 1., 0, 1);
}
