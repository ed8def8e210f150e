layout(location = 0) in vec3 position;
layout(location = 3) in vec3 surface;
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;

void main() {
  vec4 p = vec4(position, 1);
  vec3 place = Sway(vec3(dot(row0, p), dot(row1, p), dot(row2, p)), surface.y / 255.);
  gl_Position = vec4((toShadow * vec4(place, 1)).xyz * 2. - 1., 1);
}
