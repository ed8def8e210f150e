// What is seen above the horizon.
uniform mat4 fromClip;
uniform vec3 zenith;

in vec2 at;
out vec4 color;

void main() {
  vec4 far = fromClip * vec4(at * 2. - 1., 1, 1), near = fromClip * vec4(at * 2. - 1., -1, 1);
  float up = max(normalize(far.xyz / far.w - near.xyz / near.w).y, 0.);
  vec3 light = mix(haze.rgb, zenith, smoothstep(0., .5, up));
#ifdef FINISH
  light = Finish(light);
#endif
  color = vec4(light, 1);
}
