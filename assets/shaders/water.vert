layout(location = 0) in vec3 position;

out vec3 place;
out vec3 shadowPlace;

void main() {
  place = position;
  // Each picture shows the water anew. Shadows that moved aside from one to the next would flicker on it.
  shadowPlace = (toShadow * vec4(place - groundShadow.xyz, 1)).xyz;
  gl_Position = toClip * vec4(place, 1);
}
