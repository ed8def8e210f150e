layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;

uniform vec4 area;
uniform vec4 paint[10];
uniform vec3 gridPlace;
uniform vec4 gridColor;

out vec3 place;
out vec3 outward;
out vec3 shadowPlace;
out vec4 onMap;  // the place on the map of the ground, and on the grid
flat out vec3 colors[7];
flat out vec4 line;  // the grid's colour
flat out float cell;

void main() {
  Share();
  for (int i = 0; i < 7; ++i) colors[i] = paint[i].rgb;
  line = gridColor;
  cell = gridPlace.z;
  place = position;
  outward = normalize(normal);
  shadowPlace = (toShadow * vec4(place + outward * kShadowGap + groundShadow.xyz, 1)).xyz;
  onMap = vec4((place.xz - area.xy) * area.zw, (place.xz - gridPlace.xy) / cell + .5);
  gl_Position = toClip * vec4(place, 1);
}
