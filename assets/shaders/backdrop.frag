// What stands still, as it was painted once: the wind bends it, and what moves throws shadows on it.
uniform sampler2D backdrop;
uniform sampler2D shaded;  // the same with no sunlight
uniform sampler2D depthMap;
uniform sampler2DShadow livelyShadows;

in vec2 at;
flat in mat4 toPlace, toShadowPlace;
out vec4 color;

#ifdef SHADOWS
// How much of the sunlight is kept off by what moves. It may be in the shade already: then nothing changes.
float ShadeAt(vec3 place) {
  float texel = 1. / float(textureSize(livelyShadows, 0).x);
  vec3 a = vec3(1.05, .35, 0) * texel, b = vec3(-.35, 1.05, 0) * texel;
  return 1. - (texture(livelyShadows, place + a) + texture(livelyShadows, place - a) +
               texture(livelyShadows, place + b) + texture(livelyShadows, place - b)) * .25;
}
#endif

void main() {
  ivec2 last = textureSize(backdrop, 0) - 1;
  ivec2 pixel = min(ivec2(at * vec2(last + 1)), last);
  vec4 seen = texelFetch(backdrop, pixel, 0);
  vec2 from = at;
  float sways = 1. - seen.a;
  float depth = texelFetch(depthMap, pixel, 0).r;
  vec4 clip = vec4(vec3(at, depth) * 2. - 1., 1);
  if (sways > .01) {
    vec4 far = toPlace * clip;
    vec3 place = far.xyz / far.w, way = Sway(place, vec2(1, 255. * sways)) - place;
    vec4 bent = clip / far.w + toClip * vec4(way, 0);
    from = at - (bent.xy / bent.w - clip.xy) * .5;
    seen = texture(backdrop, from);
    depth = texelFetch(depthMap, clamp(ivec2(from * vec2(last + 1)), ivec2(0), last), 0).r;
    clip = vec4(vec3(from, depth) * 2. - 1., 1);  // shade goes with the leaf, not with the lawn behind it
  }
#ifdef SHADOWS
  vec4 shadow = toShadowPlace * clip;
  // Light falls through leaves: without more room, the back of a bush would lie in the shade of whoever passes behind
  // it, and frame its sunny front in black.
  vec3 gap = toShadow[1].xyz * (kShadowGap + min(sways * 2., .6));
  seen.rgb = mix(seen.rgb, texture(shaded, from).rgb, ShadeAt(shadow.xyz / shadow.w + gap));
#endif
  // Where nothing moves, edges are smooth already. What the wind bends has lost its sharpness.
  color = vec4(seen.rgb, sways > .01 ? .02 : 0.);
  gl_FragDepth = depth;
}
