layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;

out vec3 place;
out vec3 outward;
out vec3 shadowPlace;

void main() {
  place = position;
  outward = normalize(normal);
  shadowPlace = (toShadow * vec4(place + outward * kShadowGap + groundShadow.xyz, 1)).xyz;
  gl_Position = toClip * vec4(place, 1);
}
