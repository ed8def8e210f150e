uniform sampler2D groundMap;
uniform sampler2D grain, grain0, grain1;
uniform vec4 area;

#ifdef RAIN
// Where drops fall, rings widen and fade. Each has a cell for itself, and the next drop there falls elsewhere and is
// larger or smaller. The rows of cells lie aslant and shifted, or one would see them.
float Rings(vec2 at, float time) {
  at = vec2(at.x * .83 - at.y * .56, at.x * .56 + at.y * .83);
  float row = floor(at.y);
  at.x += row * .618;
  float cell = floor(at.x) * 12.7 + row * 31.1, beat = time * .9 + cell * .618;
  vec2 dice = fract(sin(vec2(cell, cell * 1.7) + floor(beat) * vec2(2.3, 4.1)) * 437.585);
  float age = fract(beat), most = .1 + .32 * dice.x * dice.y;
  float far = length(fract(at) - .5 - (fract(dice * 9.) - .5) * (.9 - 2. * most));
  return smoothstep(.045, .015, abs(far - age * most)) * (1. - age) * min(most * 9. - .9, 1.);
}
#endif

in vec3 place;
in vec3 shadowPlace;
flat in vec3 shore, middle, deep;
out vec4 color;

// 1 on a band round `middle`, with soft edges.
float Band(float x, float middle, float halfWidth) {
  return smoothstep(halfWidth + .025, halfWidth, abs(x - middle));
}

void main() {
  float time = eye.w;
  vec2 at = place.xz;
  // The map is coarse: the foam would have corners if small waves didn't bend it.
  vec2 lapping = vec2(Wave(at.y * 3.7 + at.x * 1.3 + time * .6), Wave(at.x * 4.1 - at.y * 1.1 - time * .5)) * .04;
  float off = -texture(groundMap, (at + lapping - area.xy) * area.zw).x;
  vec4 slow = texture(grain0, at / 46. + vec2(time * .0021, time * .0013));
  vec4 quick = texture(grain, at / 17. - vec2(time * .0052, time * .0031));
  vec2 bend = (vec2(slow.g, quick.g) - .5);

  vec3 albedo = mix(shore, middle, smoothstep(.2, 3.2, off + bend.x * 1.6));
  // Out there, banks of sand shimmer through and wide patches lie deeper, or the sea would be an empty sheet.
  float bank = smoothstep(.36, .68, slow.r + bend.y * .25);
  albedo = mix(albedo, deep * (1.08 + bank * .25), smoothstep(2.8, 7.6, off + bend.x * 3.2) * (1. - bank * .5));
  albedo *= vec3(.52, .46, .52) * (.93 + quick.g * .14);
  // Whoever looks along the water sees no ground through it, and not where the ground ends.
  float along = smoothstep(-.66, -.52, forward.y);
  float thick = 1. - smoothstep(2.4, .2, off) * .38 * (1. - along);

  // Light gathers in a soft net in the shallows and is barely seen in the deep.
  float net = texture(grain, (at + bend * 2.2) / 15. + vec2(time * .0025, 0)).b;
  float threads = smoothstep(.13, .0, net) * mix(.18, .28, smoothstep(7., 1., off)) * smoothstep(.3, .6, slow.r);

  // The sea breathes: the foam's edge comes and goes. The water that it leaves behind has an edge of its own.
  float breath = Wave(time * .7 + slow.r * 9.) * .08;
  float ripples = Wave(at.x * 2.2 + Wave(at.y * .9) * 1.6 + time * .5) * .11 +
                  Wave(at.y * 2.6 + at.x * .5 - time * .4) * .10;
  float foam = smoothstep(.34, .27, off + bend.y * .6 + breath + ripples);
  float rim = off + bend.x * .7 + breath * .6 - ripples * .7;
  // What the surf leaves behind is thin, and has waves of its own.
  float fringe = smoothstep(.05, -.05, rim - .50 - slow.g * .25) * .38;
  // Further out short and thin pieces swell and taper off. They keep close to the coast, whose surf they are.
  vec2 swell = smoothstep(vec2(.34, .43), vec2(.56, .59), vec2(quick.r, slow.g * .4 + quick.r * .6));
  float lines = (Band(rim, 1.02, .01 * swell.x) * swell.x +
                 Band(off + bend.x * .7 + breath * 2., 2., .01 * swell.y) * swell.y) *
                smoothstep(0., .07, ripples) * smoothstep(3., 2.3, off) * .5;
  // Few and soft glints come in groups, and more of them towards the sun.
  float sunny = dot(at - eye.xz - forward.xz * forward.w, sun.xz) / forward.w;
  float glint = quick.a * smoothstep(2., 4., off) * smoothstep(.56, .72, slow.r + sunny * .4) * .4;
#ifdef RAIN
  glint = mix(glint, Rings(at * .8, time) * .45, groundShadow.w);
#endif
  float white = max(max(foam, fringe), max(lines * (1. - .5 * night), glint));

  vec3 up = normalize(vec3(bend.x * .16, 1, bend.y * .16));
  albedo *= 1. + threads * (1. - .5 * night);
#ifdef LAMPS
  // At night the water is deep, and where it mirrors the moon, the waves break the moon into pieces.
  vec3 between = sun.xyz + normalize(eye.xyz - place);
  float mirrored = smoothstep(.95, .995, between.y * between.y / dot(between, between));
  // Lamps by the water are mirrored, too, close to where they hang.
  mirrored = max(mirrored, smoothstep(.02, .25, texture(lampMap, (at - lampArea.xy) * lampArea.zw).w));
  vec2 ahead = normalize(forward.xz);
  vec2 chop = vec2(at.x * ahead.y - at.y * ahead.x, dot(at, ahead)) * vec2(.30, .47);
  float pieces = texture(grain1, chop + vec2(time * .011, 0)).g +
                 texture(grain1, vec2(chop.x + chop.y, chop.y - chop.x) * 1.6 - vec2(time * .009, .3)).g;
  // Hardly anywhere they are missing, or crowded: groups with an edge would look like floating ice.
  float dense = mirrored * .16 + (slow.r + slow.g - 1.) * .35;
  pieces = smoothstep(-.02, .26, pieces - 1.32 + dense) * mirrored * min(72. / forward.w, 1.);
  white = max(white, pieces * smoothstep(.7, 2.4, off) * .6 * night);
  albedo *= mix(vec3(1), mix(vec3(.7, .98, .80), vec3(.50, .88, .92), smoothstep(1., 4., off)) *
                             (.8 + slow.r * .4 + mirrored * .25), night);
#endif
  albedo = mix(albedo, vec3(1.12, 1.2, 1.3) * (1. - .48 * night), white);
  float sunlit = mix(.35, 1., SoftlySunlit(shadowPlace));  // some light comes from the water round a shadow
  const vec3 kFarSea = vec3(.22, .58, .92);  // white haze would make it dull
  color = Output(Lit(albedo, up, place, sunlit, 0., 1.), place, max(thick, white), kFarSea);
}
