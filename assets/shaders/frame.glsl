// What all programs of a picture share. The same fields, in the same order, as FrameData.
layout(std140) uniform Frame {
  mat4 toClip;
  mat4 toShadow;
  vec4 eye;          // w: seconds
  vec4 forward;      // w: where haze begins
  vec4 sun;          // towards it; w: how far shadows blur, as a part of the shadow map
  vec4 sunLight;     // w: 0 by day, 1 by moonlight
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

// A software renderer reads a uniform anew for each pixel, in the time of a dozen sums, while it has at hand what comes from
// the corners. So programs that cover much of the picture with few triangles get it all from there.
#ifdef WIDE
#ifdef VERTEX
#define FLAT flat out
#else
#define FLAT flat in
#endif
FLAT mat4 toClip_, toShadow_;
FLAT mat3 mixer_;
FLAT vec4 eye_, forward_, sun_, sunLight_, skyLight_, groundLight_, haze_, lampLight_, lampArea_, zenith_, groundShadow_;
#endif

#ifdef VERTEX
void Share() {
#ifdef WIDE
  toClip_ = toClip, toShadow_ = toShadow, mixer_ = mixer;
  eye_ = eye, forward_ = forward, haze_ = haze, zenith_ = zenith, groundShadow_ = groundShadow;
  sun_ = sun, sunLight_ = sunLight, skyLight_ = skyLight, groundLight_ = groundLight;
  lampLight_ = lampLight, lampArea_ = lampArea;
#endif
}
#elif defined(WIDE)
#define toClip toClip_
#define toShadow toShadow_
#define mixer mixer_
#define eye eye_
#define forward forward_
#define sun sun_
#define sunLight sunLight_
#define skyLight skyLight_
#define groundLight groundLight_
#define haze haze_
#define lampLight lampLight_
#define lampArea lampArea_
#define zenith zenith_
#define groundShadow groundShadow_
#endif

// How far out surfaces look for their shade, so that none falls on what throws it: a shadow's soft edge reaches as far
// down a slope. With less, floors have stripes.
const float kShadowGap = .11;

vec3 ToLinear(vec3 c) { return c * (c * (c * .305306 + .682171) + .012523); }

vec3 ToSrgb(vec3 c) {
  vec3 a = sqrt(c), b = sqrt(a), d = sqrt(b);
  return .585122 * a + .783140 * b - .368263 * d;
}

// Moonlight is blue enough: at night it is nearly grey, and so dark that windows outshine it.
vec3 SnowColor(float moonlight) { return mix(vec3(1.16, 1.17, 1.15), vec3(.47, .49, .48), moonlight); }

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
