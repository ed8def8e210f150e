layout(location = 0) in vec3 position;

uniform vec4 paint[10];

out vec3 place;
flat out vec3 shore, middle, deep;
out vec3 shadowPlace;

void main() {
  Share();
  shore = paint[7].rgb, middle = paint[8].rgb, deep = paint[9].rgb;
  place = position;
  // Each picture shows the water anew. Shadows that moved aside from one to the next would flicker on it.
  shadowPlace = (toShadow * vec4(place - groundShadow.xyz, 1)).xyz;
  gl_Position = toClip * vec4(place, 1);
}
