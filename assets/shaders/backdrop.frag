// What stands still, as it was painted once: the wind bends it, and what moves throws shadows on it.
uniform sampler2D backdrop;
uniform sampler2D depthMap;
uniform sampler2DShadow stillShadows;
uniform mat4 fromClip, toShadowFromClip;

in vec2 at;
out vec4 color;

void main() {
  ivec2 last = textureSize(backdrop, 0) - 1;
  ivec2 pixel = min(ivec2(at * vec2(last + 1)), last);
  vec4 seen = texelFetch(backdrop, pixel, 0);
  float sways = 1. - seen.a;
  float depth = texelFetch(depthMap, pixel, 0).r;
  vec4 clip = vec4(vec3(at, depth) * 2. - 1., 1);
  if (sways > .01) {
    vec4 far = fromClip * clip;
    vec3 place = far.xyz / far.w;
    vec4 calm = toClip * vec4(place, 1), bent = toClip * vec4(Sway(place, vec2(1, 255. * sways)), 1);
    vec2 from = at - (bent.xy / bent.w - calm.xy / calm.w) * .5;
    seen = texture(backdrop, from);
    depth = texelFetch(depthMap, clamp(ivec2(from * vec2(last + 1)), ivec2(0), last), 0).r;
  }
#ifdef SHADOWS
  vec4 shadow = toShadowFromClip * clip;
  vec3 shadowPlace = shadow.xyz / shadow.w;
  float shade = texture(stillShadows, shadowPlace) - texture(shadowMap, shadowPlace);
  seen.rgb *= mix(vec3(1), sqrt(skyLight.rgb / (skyLight.rgb + sunLight.rgb * sun.y)), max(shade, 0.));
#endif
  // Where nothing moves, edges are smooth already. What the wind bends has lost its sharpness.
  color = vec4(seen.rgb, sways > .01 ? .02 : 0.);
  gl_FragDepth = depth;
}
