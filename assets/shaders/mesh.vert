layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec3 surface;  // its kind, how far it sways, how open it lies
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
layout(location = 7) in vec4 tint;

out vec3 place;
out vec3 outward;
out vec4 albedo;
out vec3 shadowPlace;
out vec2 kindAndOpen;

void main() {
  vec4 p = vec4(position, 1);
  place = Sway(vec3(dot(row0, p), dot(row1, p), dot(row2, p)), surface.y / 255.);
  outward = normalize(vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal)));
  albedo = vec4(ToLinear(color.rgb) * tint.rgb, color.a * tint.a);
  shadowPlace = (toShadow * vec4(place + outward * .04, 1)).xyz;
  kindAndOpen = vec2(surface.x, surface.z / 255.);
  gl_Position = toClip * vec4(place, 1);
}
