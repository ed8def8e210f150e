layout(location = 0) in vec3 position;
layout(location = 3) in vec3 surface;  // its kind, how far it sways, how open it lies
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
uniform mat4 toMap;

void main() {
  vec4 p = vec4(position, 1);
  vec3 place = vec3(dot(row0, p), dot(row1, p), dot(row2, p));
#ifdef SOLID
  if (surface.x == 1. && place.y < 2.2) place.y = 0.;  // light falls through crops and bushes
#endif
  gl_Position = toMap * vec4(place, 1);
}
