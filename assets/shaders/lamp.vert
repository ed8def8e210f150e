layout(location = 0) in vec4 lamp;  // its place; w: how far it reaches
layout(location = 1) in float strength;

out vec2 away;
out vec3 place;
flat out vec2 heightAndStrength;

void main() {
  away = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
  vec2 at = (lamp.xz + away * lamp.w - lampArea.xy) * lampArea.zw;
  heightAndStrength = vec2(max(lamp.y, .5) / lamp.w, strength);
  gl_Position = vec4(at * 2. - 1., 0, 1);
}
