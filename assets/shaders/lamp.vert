layout(location = 0) in vec4 lamp;  // its place; w: how far it reaches
layout(location = 1) in float strength;

out vec2 away;
out vec2 at;           // on the map
flat out vec4 source;  // how high it hangs, how far it reaches, its strength

void main() {
  away = (vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.) * lamp.w;
  source = vec4(max(lamp.y, 1.), lamp.w, strength, 0);
  at = (lamp.xz + away - lampArea.xy) * lampArea.zw;
  gl_Position = vec4(at * 2. - 1., 0, 1);
}
