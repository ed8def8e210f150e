// What all programs of a picture share. The same fields, in the same order, as FrameData.
layout(std140) uniform Frame {
  mat4 toClip;
  mat4 toShadow;
  vec4 eye;          // w: seconds
  vec4 forward;      // w: where haze begins
  vec4 sun;          // towards it; w: how far shadows blur, as a part of the shadow map
  vec4 sunLight;     // w: how much of its colour moonlight leaves
  vec4 skyLight;     // w: exposure
  vec4 groundLight;  // w: 0 to 1, how far lamps are lit
  vec4 haze;         // w: density
  vec4 lampLight;    // w: how far the eye sees
  vec4 lampArea;     // x, z, and one divided by the size
  mat3 mixer;
  vec4 zenith;       // w: 0 to 1, how deep snow lies
  vec4 groundShadow; // how much farther aside shadows lie on flat ground, where nothing stands in its own;
                     // w: 0 to 1, how wet it is
};

// How far out surfaces look for their shade, so that none falls on what throws it: a shadow's soft edge reaches as far
// down a slope. With less, floors have stripes.
const float kShadowGap = .11;

vec3 ToLinear(vec3 c) { return c * (c * (c * .305306 + .682171) + .012523); }

vec3 ToSrgb(vec3 c) {
  vec3 a = sqrt(c), b = sqrt(a), d = sqrt(b);
  return .585122 * a + .783140 * b - .368263 * d;
}

// As good as a sine for what sways, and much quicker on machines without a graphics card.
float Wave(float x) {
  x = fract(x * .159155) * 2. - 1.;
  return 4. * x * (abs(x) - 1.);
}

// Gusts run over the island: leaves and branches of a place bend together, and cloth flutters. `surface` is its
// kind, and how far it sways.
vec3 Sway(vec3 place, vec2 surface) {
  float haste = surface.x == 4. ? 4. : 1., sway = surface.y / 255.;
  float way = dot(place.xz, vec2(.31, .23)), phase = (way - eye.w * 1.5) * haste;
  float gust = .7 + .3 * Wave(way * .4 - eye.w * .6);
  return place + sway * gust * vec3(Wave(phase) + .3 * Wave(phase * 2.1 + 1.), 0, .6 * Wave(phase * 1.3 + 1.)) * .14;
}
