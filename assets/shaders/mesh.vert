layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec3 surface;  // its kind, how far it sways, how open it lies
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
layout(location = 7) in vec4 tint;
layout(location = 8) in vec4 wash;

out vec3 place;
out vec3 outward;
out vec4 albedo;
out vec3 shadowPlace;
out vec2 kindAndOpen;

void main() {
  vec4 p = vec4(position, 1);
  vec3 rest = vec3(dot(row0, p), dot(row1, p), dot(row2, p));
  place = Sway(rest, surface.xy);
  float flows = max(surface.x - 4., 0.);
  outward = normalize(vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal)));
  outward = normalize(outward + vec3(0, flows * 3., 0));  // light shines through water: it has no dark side
  // A washed thing keeps its light and dark parts, or it would be a flat shape.
  vec3 own = ToLinear(color.rgb) * ToLinear(tint.rgb);
  vec3 washed = ToLinear(wash.rgb) * (.5 + 1.2 * dot(own, vec3(.3, .59, .11)));
  float ripple = Wave((position.y - length(position.xz)) * 6. + eye.w * 9.);
  own = own * (1. + flows * .3 * ripple) + flows * .3 * max(ripple, 0.);
  albedo = vec4(mix(own, washed, wash.a), color.a * tint.a);
  // The shadow map knows leaves as they are when no wind blows.
  shadowPlace = (toShadow * vec4(rest + outward * SHADOW_GAP, 1)).xyz;
  kindAndOpen = vec2(surface.x, surface.z / 255.);
  gl_Position = toClip * vec4(place, 1);
}
