layout(location = 0) in vec4 positionAndSize;
layout(location = 1) in vec4 paint;
layout(location = 2) in vec3 kind;  // its shape, turn and glow

out vec3 place;
out vec2 at;
flat out vec3 right;
flat out vec3 up;
flat out vec4 tint;
flat out vec3 shapeTurnGlow;

void main() {
  at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
  right = normalize(vec3(toClip[0][0], toClip[1][0], toClip[2][0]));
  up = normalize(vec3(toClip[0][1], toClip[1][1], toClip[2][1]));
  place = positionAndSize.xyz + (right * at.x + up * at.y) * positionAndSize.w * .5;
  tint = vec4(ToLinear(paint.rgb), paint.a);
  shapeTurnGlow = kind;
  gl_Position = toClip * vec4(place, 1);
  // The ground would cut off smoke, mist and rings in a straight line, the sooner the flatter one looks at it.
  float steep = max(abs(forward.y), .4), reach = max(sqrt(1. - steep * steep) / steep, 1.) * 1.1;
  vec4 nearer = toClip * vec4(place - forward.xyz * positionAndSize.w * .5 * reach, 1);
  if ((kind.x < 1.5 || kind.x == 6.) && nearer.w > 0.) gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
