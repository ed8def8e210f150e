// What is seen above the horizon.
uniform sampler2D grain;

in vec2 at;
flat in mat4 toPlace;
out vec4 color;

float Stars(vec3 way) {
  vec3 cell = floor(way * 90.), inside = fract(way * 90.) - .5;
  float chance = fract(sin(dot(cell, vec3(12.9898, 78.233, 37.719))) * 43758.5453);
  return smoothstep(.3, .1, length(inside)) * smoothstep(.93, 1., chance);
}

void main() {
  vec4 far = toPlace * vec4(at * 2. - 1., 1, 1), near = toPlace * vec4(at * 2. - 1., -1, 1);
  vec3 way = normalize(far.xyz / far.w - near.xyz / near.w);
  float up = max(way.y, 0.);
  vec3 light = mix(haze.rgb, zenith.rgb, smoothstep(0., .28, up));
  light += Stars(way) * smoothstep(.1, .02, zenith.g) * smoothstep(.02, .2, up);
  vec2 above = way.xz / (up + .2) * .11 + eye.w * .0003;
  float cloud = smoothstep(.55, .64, texture(grain, above).r * .7 + texture(grain, above * 3.7).g * .3);
  light = mix(light, skyLight.rgb + sunLight.rgb * .5, cloud * smoothstep(.02, .2, up) * .85);
#ifdef FINISH
  light = Finish(light);
#endif
  color = vec4(light, 1);
}
