// What stands still, as it was painted once: the wind bends it, and what moves throws shadows on it.
uniform sampler2D backdrop;
uniform sampler2D depthMap;
uniform sampler2DShadow stillShadows;
uniform mat4 fromClip, toShadowFromClip, fromMixer;

in vec2 at;
out vec4 color;

#ifdef SHADOWS
// How much of the sunlight that the backdrop shows there is now kept off by what moves.
float ShadeAt(vec3 place) {
  float texel = 1. / float(textureSize(shadowMap, 0).x);
  vec3 a = vec3(.8, .27, 0) * texel, b = vec3(-.27, .8, 0) * texel;
  float lit = texture(shadowMap, place + a) + texture(shadowMap, place - a);
  if (lit > 1.99) return 0.;
  lit += texture(shadowMap, place + b) + texture(shadowMap, place - b);
  float before = texture(stillShadows, place + a) + texture(stillShadows, place - a) +
                 texture(stillShadows, place + b) + texture(stillShadows, place - b);
  return max(before - lit, 0.) * .25;
}

// The light of which Curve makes that colour. There is none for 1.03 and above.
vec3 Uncurved(vec3 x) {
  vec3 a = 2.51 - 2.43 * x, b = .03 - .59 * x;
  return (sqrt(b * b + .56 * a * x) - b) / (2. * a);
}

// What is left of a finished colour where sunlight is kept off: see Lit and Finish, which this takes back.
vec3 Shaded(vec3 seen, float shade, vec4 clip) {
  if (shade <= 0.) return seen;
  vec4 far = fromClip * clip;
  float lamp = texture(lampMap, (far.xz / far.w - lampArea.xy) * lampArea.zw).w * groundLight.w;
  vec3 c = clamp(mat3(fromMixer) * ToLinear(seen), 1e-4, 1.);
  float most = max(c.r, max(c.g, c.b));
  vec3 light = mix(Uncurved(c), c * (Uncurved(vec3(most)).r / most), .5) / skyLight.w;
  vec3 fill = skyLight.rgb + lampLight.rgb * (lamp * 5.3 / (1. + lamp * 1.3));  // as on flat ground
  vec3 albedo = light / (sunLight.rgb * sun.y * .8 + fill);  // few things face the sky fully
  vec3 left = InShade(albedo, 0.) * fill + SkyOnShade(albedo, skyLight.rgb);
  return Finish(mix(light, left, shade));
}
#endif

void main() {
  ivec2 last = textureSize(backdrop, 0) - 1;
  ivec2 pixel = min(ivec2(at * vec2(last + 1)), last);
  vec4 seen = texelFetch(backdrop, pixel, 0);
  float sways = 1. - seen.a;
  float depth = texelFetch(depthMap, pixel, 0).r;
  vec4 clip = vec4(vec3(at, depth) * 2. - 1., 1);
  if (sways > .01) {
    vec4 far = fromClip * clip;
    vec3 place = far.xyz / far.w, way = Sway(place, vec2(1, 255. * sways)) - place;
    vec4 bent = clip / far.w + toClip * vec4(way, 0);
    vec2 from = at - (bent.xy / bent.w - clip.xy) * .5;
    seen = texture(backdrop, from);
    depth = texelFetch(depthMap, clamp(ivec2(from * vec2(last + 1)), ivec2(0), last), 0).r;
  }
#ifdef SHADOWS
  vec4 shadow = toShadowFromClip * clip;
  vec3 gap = toShadow[1].xyz * .11;  // upwards, as far as SHADOW_GAP in plain pictures
  seen.rgb = Shaded(seen.rgb, ShadeAt(shadow.xyz / shadow.w + gap), clip);
#endif
  // Where nothing moves, edges are smooth already. What the wind bends has lost its sharpness.
  color = vec4(seen.rgb, sways > .01 ? .02 : 0.);
  gl_FragDepth = depth;
}
