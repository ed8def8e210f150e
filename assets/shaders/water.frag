uniform sampler2D groundMap;
uniform sampler2D grain;
uniform vec4 area;
uniform vec4 paint[10];

in vec3 place;
in vec3 shadowPlace;
out vec4 color;

// 1 on a band round `middle`, with soft edges.
float Band(float x, float middle, float halfWidth) {
  return smoothstep(halfWidth + .05, halfWidth, abs(x - middle));
}

void main() {
  float time = eye.w;
  vec2 at = place.xz;
  float off = -texture(groundMap, (at - area.xy) * area.zw).x;
  vec4 slow = textureLod(grain, at / 46. + vec2(time * .0021, time * .0013), 0.);
  vec4 quick = texture(grain, at / 17. - vec2(time * .0052, time * .0031));
  vec2 bend = (vec2(slow.g, quick.g) - .5);

  vec3 albedo = mix(paint[7].rgb, paint[8].rgb, smoothstep(.2, 3.2, off + bend.x * 1.6));
  albedo = mix(albedo, paint[9].rgb, smoothstep(2.8, 7.6, off + bend.x * 3.2));
  albedo *= vec3(.52, .46, .52) * (.93 + quick.g * .14);
  float thick = smoothstep(.2, 2.8, off) * .42 + .58;

  // Light gathers in a soft net in the shallows and is barely seen in the deep.
  float net = texture(grain, (at + bend * 2.2) / 15. + vec2(time * .0025, 0)).b;
  float threads = smoothstep(.12, .0, net) * mix(.14, .45, smoothstep(7., 1., off)) * smoothstep(.25, .6, slow.r);

  // The sea breathes: the foam's edge comes and goes. The water that it leaves behind has an edge of its own.
  float breath = Wave(time * .7 + slow.r * 9.) * .12;
  float ripples = Wave(at.x * 1.9 + Wave(at.y * .9) * 1.6 + time * .5) * .12 +
                  Wave(at.y * 2.3 + at.x * .5 - time * .4) * .10;
  float wavy = off + bend.y * .5 + breath * .7 + ripples;
  float foam = smoothstep(.62, .54, wavy + .16 * groundLight.w);
  float rim = off + bend.x * .8 + breath * .4 - ripples;
  float fringe = max(smoothstep(.90, .82, rim) * .3, Band(rim, .88, .1 * quick.r - .03) * .8);
  // Further out thin lines that swell and taper off. They keep to the coast, whose surf they are.
  vec2 swell = smoothstep(vec2(.40, .47), vec2(.58, .62), vec2(slow.g, quick.r));
  float lines = Band(off + bend.y * .8 + breath * 2., 1.95, .07 * swell.x - .05) * .8 +
                Band(off + bend.x * 1.1 - breath * 2., 3.1, .07 * swell.y - .05) * .7;
  float glint = quick.a * smoothstep(3., 6., off) * smoothstep(.5, .62, slow.r) * .75;  // in groups
  float white = max(max(foam, fringe), max(lines, glint) * (1. - .5 * groundLight.w));

  vec3 up = normalize(vec3(bend.x * .16, 1, bend.y * .16));
  albedo *= 1. + threads * (1. - .6 * groundLight.w);
#ifdef LAMPS
  // At night the water is deep, and the moon breaks into pieces on the waves, which look flat from here.
  vec2 ahead = normalize(forward.xz);
  vec2 chop = vec2(at.x * ahead.y - at.y * ahead.x, dot(at, ahead)) * vec2(.27, .52);
  float pieces = textureLod(grain, chop + vec2(time * .011, 0), 0.).g +
                 textureLod(grain, chop * 1.37 - vec2(time * .009, .3), 0.).g;
  // Most of them lie where the sea mirrors the moon.
  vec3 between = sun.xyz + normalize(eye.xyz - place);
  float mirrored = smoothstep(.95, 1., between.y * between.y / dot(between, between));
  float dense = mirrored * .33 + (slow.r + quick.r - 1.) * .85;
  dense -= max(dense - .2, 0.) * .7;  // groups, but no sheets
  dense -= max(log2(forward.w / 64.), 0.) * .11;  // nor specks all over when the sea fills the view
  albedo *= mix(1., (.55 + slow.r * .9) * (1. + (pieces - 1.) * .9), groundLight.w);  // ripples everywhere
  pieces = smoothstep(0., .12, pieces - 1.35 + dense);
  white = max(white, pieces * smoothstep(.7, 1.4, off) * (.65 + .35 * mirrored) * groundLight.w);
  albedo *= mix(vec3(1), mix(vec3(.7, 1.05, .95), vec3(.55, .8, .95), smoothstep(1., 4., off)), groundLight.w);
#endif
  albedo = mix(albedo, vec3(1.12, 1.2, 1.3) * (1. - .42 * groundLight.w), white);
  float sunlit = mix(.35, 1., SoftlySunlit(shadowPlace));  // some light comes from the water round a shadow
  color = Output(Lit(albedo, up, place, sunlit, 0., 1.), place, max(thick, white));
}
