layout(location = 0) in vec3 position;
layout(location = 3) in vec3 surface;
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
layout(location = 8) in vec4 wash;

flat out vec4 tint;

void main() {
  vec4 p = vec4(position, 1);
  tint = wash;
  gl_Position = toClip * vec4(Sway(vec3(dot(row0, p), dot(row1, p), dot(row2, p)), surface.xy), 1);
}
