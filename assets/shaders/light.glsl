// How the sun, the sky and lamps light a surface, and how light becomes a colour on the screen.
uniform sampler2DShadow shadowMap;
uniform sampler2D lampMap;

// 0 by day, 1 by moonlight. Lamps are lit at dusk and in the rain, too. Whoever needs none needn't read it.
#ifdef LAMPS
#define night sunLight.w
#else
const float night = 0.;
#endif

const vec3 kCornerShade = vec3(.46, .38, .45), kShadeTint = vec3(.05, .09, .10);
const vec3 kNightTint = vec3(.010, .030, .046);

#ifdef SHADOWS
// Two looks at the shadows, on both sides of a place. `by` is in the map's pixels.
float SunlitBeside(vec3 place, vec2 by) {
  vec3 aside = vec3(by / float(textureSize(shadowMap, 0).x), 0);
  return (texture(shadowMap, place + aside) + texture(shadowMap, place - aside)) * .5;
}
#endif

float Sunlit(vec3 place) {
#if !defined(SHADOWS)
  return 1.;
#elif SHADOWS > 1
  float lit = 0.;
  for (int i = 0; i < SHADOWS; ++i) {
    float turn = float(i) * 2.39996, reach = sqrt((float(i) + .5) / float(SHADOWS)) * sun.w;
    lit += texture(shadowMap, place + vec3(cos(turn) * reach, sin(turn) * reach, 0));
  }
  return lit / float(SHADOWS);
#elif defined(SOFT_SHADOWS)
  // Where little is drawn, there is time for soft edges. A loop would take much longer.
  return (SunlitBeside(place, vec2(.7, .25)) + SunlitBeside(place, vec2(-.25, .7)) +
          SunlitBeside(place, vec2(1.7, -.9)) + SunlitBeside(place, vec2(.9, 1.7))) * .25;
#else
  // A single look leaves stairs along each edge. Two that are one and a half texels apart fill each other's
  // steps; with whole texels between them they would see the same step.
  return SunlitBeside(place, vec2(.25, .75));
#endif
}

// Where most shadows fall, their edges are soft even in the plain picture.
float SoftlySunlit(vec3 place) {
#if defined(SHADOWS) && SHADOWS == 1
  return (SunlitBeside(place, vec2(.8, .27)) + SunlitBeside(place, vec2(-.27, .8))) * .5;
#else
  return Sunlit(place);
#endif
}

// How much of what is seen here is snow.
float snow = 0.;

vec3 Snowed(vec3 albedo, float part, vec3 tint) {
  snow = mix(snow, 1., part);
  return mix(albedo, SnowColor(night) * tint, part);
}

// What keeps the sun off the ground hides some of the sky, too, and blades of grass shade each other. Sand turns violet:
// the sky's blue would take away just what is warm in it, and leave grey. At night the ground is dark enough.
vec3 InShade(vec3 albedo, float sunlit) {
  float grass = clamp((albedo.g - max(albedo.r, albedo.b)) * 4., 0., 1.);
  vec3 left = mix(vec3(1.08, .83, 1.12), vec3(.62, .76, .58), grass);
  left = mix(left, vec3(1), snow);
  return albedo * mix(vec3(1), left, (1. - sunlit) * (1. - night));
}

// Grass has no blue to throw back. So some of the sky lies on all that is in the shade, or it would be black at
// night.
vec3 SkyOnShade(vec3 albedo, vec3 fill) {
  return max(albedo.g - albedo.b, 0.) * (fill * kShadeTint + kNightTint * night);
}

// Snow lies on what faces the sky: `up` is 1 there.
vec3 Snowy(vec3 albedo, float up, vec3 tint) {
#ifdef SNOW
  return Snowed(albedo, smoothstep(.35, .7, up) * zenith.w, tint);
#else
  return albedo;
#endif
}

// `sunlit`: 0 in a shadow. `wrap`: how far light reaches round the surface. `open`: 0 in a deep corner, 1 in the
// open.
vec3 Lit(vec3 albedo, vec3 normal, vec3 place, float sunlit, float wrap, float open) {
  float facing = max((dot(normal, sun.xyz) + wrap) / (1. + wrap), 0.);
  vec3 fill = mix(groundLight.rgb, skyLight.rgb, normal.y * .5 + .5) * mix(kCornerShade, vec3(1), open);
  // Snow throws light into its own shade, which is the same pale blue under the most violet sky.
  fill = mix(fill, dot(fill, vec3(.3, .59, .11)) * vec3(.91, 1.08, 1.38), snow * (1. - night));
  float sunny = facing * sunlit;
  vec3 light = albedo * (sunLight.rgb * sunny + fill);
  // Whole crowns in the shade would be black at night.
  vec3 dim = SkyOnShade(albedo, fill) * (1. + wrap * 2. * night) + albedo * (wrap * .35 * night);
  light += dim * (1. - min(sunny * 2.2, 1.));
#ifdef LAMPS
  // Nights are blue, most of all on leaves and grass.
  float green = max(albedo.g - max(albedo.r, albedo.b), 0.);
  float blue = .16 * night * (1. + green * 1.8);
  light = mix(light, dot(light, vec3(.3, .59, .11)) * vec3(.6, .9, 1.6), blue);
  // The map knows the roof above a wall: the wall has the light that falls before it.
  vec2 before = normal.xz * .4;
  vec4 near = texture(lampMap, (place.xz + before - lampArea.xy) * lampArea.zw);
  // From the ground there to the lamps, and from the place itself, which may be nearer to them.
  vec3 fromGround = near.xyz / max(near.w, .001), to = fromGround + vec3(before.x, -place.y, before.y);
  // Where no lamp reaches, `to` may be 0. Some cards would draw black spots after dividing by its length.
  float square = max(dot(to, to), 1e-6), one = inversesqrt(square);
  float lamp = near.w * min((.5 + dot(fromGround, fromGround)) / (.5 + square), 2.);
  lamp *= min(1.45 + to.y * one, 1.);  // lamps have lids
  // Right above a lamp, a red roof would glow.
  lamp *= 1. - clamp(-to.y * 2., 0., .6) * max(normal.y, 0.) * clamp((albedo.r - albedo.g) * 2., 0., 1.);
  lamp *= max(dot(to, normal) * one + wrap * .3, 0.) * 3.6 + .4 - wrap * .6;
  // Leaves and grass have no red to throw back: a little of their green stands in for it.
  vec3 warm = albedo * vec3(1. - green * 1.4, 1. - green, 1.5) + green * vec3(.05, .02, .10);
  // What isn't a leaf shows lamps from farther away. Lawns do most of all, and are yellow beside them.
  float firm = max(1. - wrap * 3., 0.), lawn = firm * min(green * 4., 1.) * max(normal.y * 4. - 3., 0.);
  warm += lawn * vec3(.055, .030, 0);
  // Blossom throws back so much red that it would glow.
  warm += max(albedo.r - albedo.g, 0.) * albedo.b * vec3(-1.5, .5, 0);
  // Ripe wheat would look like a fire.
  vec2 golden = clamp((albedo.rg - albedo.gb) * vec2(8, 6), 0., 1.);
  warm *= mix(vec3(1), vec3(.35, .8, 1), (1. - firm) * golden.x * golden.y);
  lamp *= 1. + (firm * .3 + lawn * .7) / (1. + lamp * lamp * 2.);
  lamp /= 1. + lamp * .6;  // several together don't glare
  warm = mix(warm, vec3(.56, .70, .74), snow * night);  // cream, where the blue of snow would turn it pink
  warm.g += max(albedo.r - albedo.g - albedo.b, 0.) * lamp * .05;  // red paint is orange right beside a lamp
  // Beside a lamp the eye no longer sees how blue the night is. With that blue, its light would be pink.
  lamp *= groundLight.w * mix(.5, 1., open) * 2.4;
  light *= mix(vec3(1), vec3(1, .98, .66), min(lamp * 1.6, 1.) * night * (1. - snow));
  light += warm * vec3(.95, 1.08, 1.3) * lampLight.rgb * lamp;
#endif
  return light;
}

vec3 Curve(vec3 x) { return x * (2.51 * x + .03) / (x * (2.43 * x + .59) + .14); }

// Half of it by the brightest channel alone, so that strong colours stay what they are.
vec3 Finish(vec3 light) {
  light *= skyLight.w;
  float most = max(max(light.r, light.g), max(light.b, 1e-4));
  vec3 color = mix(Curve(light), light * (Curve(vec3(most)).r / most), .5);
#if !defined(FINISH) || defined(RAIN)
  color = mixer * color;
#endif
  return ToSrgb(clamp(color, 0., 1.));
}

// The haze over what has that tint.
vec3 Hazy(vec3 light, vec3 place, vec3 tint) {
#ifdef PARALLEL
  float depth = dot(place - eye.xyz, forward.xyz);
#else
  float depth = 1. / gl_FragCoord.w;  // the same, without reading where the eye is
#endif
  float beyond = max(depth - forward.w, 0.);
  // It comes up softly, or one would see where it begins, and what is far away isn't lost in it.
  float clear = 1. - haze.w * beyond * beyond / (12. + beyond * (1. + beyond / 30.));
  float near = smoothstep(1., .7, depth / lampLight.w);  // nothing ends at an edge
  return mix(haze.rgb * mix(vec3(1), tint, near), light, clear * near);
}

// What a program writes: the finished colour, or light that is finished later.
vec4 Output(vec3 light, vec3 place, float alpha, vec3 tint) {
  light = Hazy(light, place, tint);
#ifdef FINISH
  light = Finish(light);
#endif
  return vec4(light, alpha);
}

vec4 Output(vec3 light, vec3 place, float alpha) { return Output(light, place, alpha, vec3(1)); }
