layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 surface;  // its kind, how far it sways, how open it lies, and its snow: see MeshData.h
layout(location = 4) in vec4 row0;
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
layout(location = 7) in vec4 tint;
layout(location = 8) in vec4 wash;
layout(location = 9) in float moves;

// Few, as a software renderer prepares each of them for each triangle.
centroid out vec4 placeAndOpen;  // where it is when no wind blows; below 0 on what has shaken off the snow
centroid out vec4 outwardAndKind;
centroid out vec4 albedo;
#ifdef SNOW
centroid out float blanket;  // of snow: it lies where this is above a half
#endif

void main() {
  vec4 p = vec4(position, 1);
  vec3 rest = vec3(dot(row0, p), dot(row1, p), dot(row2, p));
  float flows = max(surface.x - 4., 0.);
  vec3 outward = vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal));
  outward.y += flows * 3.;  // light shines through water: it has no dark side
  // A washed thing keeps its light and dark parts, or it would be a flat shape.
  vec3 own = ToLinear(color.rgb * tint.rgb);
  vec3 washed = ToLinear(wash.rgb) * (.5 + 1.2 * dot(own, vec3(.3, .59, .11)));
  float ripple = Wave((position.y - length(position.xz)) * 6. + eye.w * 9.);
  own = own * (1. + flows * .3 * ripple) + flows * .3 * max(ripple, 0.);
#ifndef GLOSS
  own = max(own * 1.18 - .07 * dot(own, vec3(.3, .59, .11)), own * .9);  // without gloss paint would be dull
#endif
  albedo = vec4(mix(own, washed, wash.a), color.a * tint.a);
  float open = surface.z / 255. * (1. - 2. * max(max(moves, min(surface.w, 1.)), min(flows, 1.)));
#ifdef SNOW
  // A blanket hides the edges and gaps of the tiles below it, and lies above the shadows that they throw.
  blanket = max(surface.w - 1., 0.) / 254. * zenith.w * (1. - moves);
  if (surface.x == 1.) blanket = .5 + (blanket - .5) * 2.5;  // see MeshData.h
  float thick = smoothstep(.3, .7, blanket);
  open = mix(open, -1., thick);
  outward = mix(outward, vec3(0, 1, 0), thick * .6);
  rest.y += surface.w == 255. ? -zenith.w : thick * .12;
#endif
  placeAndOpen = vec4(rest, open);
#ifdef GLOSS
  placeAndOpen.xyz -= eye.xyz;  // see Place
#endif
  outwardAndKind = vec4(outward, surface.x);
#ifdef BACKDROP
  albedo.a = 1. - surface.y / 255.;  // the wind will bend the finished picture
  gl_Position = toClip * vec4(rest, 1);
#else
  gl_Position = toClip * vec4(Sway(rest, surface.xy), 1);
#endif
}
