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
  albedo *= .82;
  float thick = smoothstep(-.2, 1.6, off) * .35 + .65;

  // Light gathers in a net in the shallows and is barely seen in the deep.
  float net = texture(grain, (at + bend * 2.2) / 15. + vec2(time * .0025, 0)).b;
  float threads = smoothstep(.075, .0, net) * mix(.05, .20, smoothstep(9., 1., off)) * smoothstep(.30, .55, slow.r);

  // The sea breathes: the foam's edge comes and goes. The water that it leaves behind has an edge of its own.
  float breath = Wave(time * .7 + slow.r * 9.) * .12;
  float ripples = Wave(at.x * 1.9 + Wave(at.y * .9) * 1.6 + time * .5) * .12 +
                  Wave(at.y * 2.3 + at.x * .5 - time * .4) * .10;
  float wavy = off + bend.y * .5 + breath * .7 + ripples;
  float foam = smoothstep(.46, .36, wavy);
  float fringe = smoothstep(.86, .78, off + bend.x * .8 + breath * .4 - ripples) * .36;
  // Further out thin lines that swell and taper off. They keep to the coast, whose surf they are.
  vec2 swell = smoothstep(vec2(.40, .47), vec2(.58, .62), vec2(slow.g, quick.r));
  float lines = Band(off + bend.y * .8 + breath * 2., 1.75, .07 * swell.x - .05) * .8 +
                Band(off + bend.x * 1.1 - breath * 2., 3.1, .07 * swell.y - .05) * .7;
  float glint = quick.a * smoothstep(3., 6., off) * smoothstep(.5, .62, slow.r) * .75;  // in groups
  float white = max(max(foam, fringe), max(lines, glint));

  vec3 up = normalize(vec3(bend.x * .16, 1, bend.y * .16));
  albedo *= 1. + threads * 3.;
#ifdef LAMPS
  // At night the water is deep, and the moon breaks into pieces on the waves.
  vec2 chop = at.yx * vec2(2.1, 3.7) + bend * vec2(17., 23.);
  float pieces = Wave(at.x * 9.1 + Wave(chop.x) * 2.2 + time) * Wave(at.y * 11.3 + Wave(chop.y) * 2.6 - time);
  // Most of them lie where the sea mirrors the moon.
  vec3 between = sun.xyz + normalize(eye.xyz - place);
  float mirrored = smoothstep(.955, 1., between.y * between.y / dot(between, between));
  pieces = smoothstep(.5, .65, pieces + (quick.g + slow.r - 1.35 + mirrored * .16) * 3.5);
  white = max(white, pieces * smoothstep(.9, 1.6, off) * (.25 + .3 * mirrored) * groundLight.w);
  albedo *= mix(vec3(1), vec3(.5, .72, .85), groundLight.w);
#endif
  albedo = mix(albedo, vec3(1.12, 1.2, 1.3), white);
  color = Output(Lit(albedo, up, place, SoftlySunlit(shadowPlace), 0., 1.), place, max(thick, white));
}
