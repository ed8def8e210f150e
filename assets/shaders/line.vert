layout(location = 0) in vec3 position;
layout(location = 1) in vec4 paint;

out vec3 place;
out vec4 tint;

void main() {
  place = position;
  tint = vec4(ToLinear(paint.rgb), paint.a);
  gl_Position = toClip * vec4(position, 1);
}
