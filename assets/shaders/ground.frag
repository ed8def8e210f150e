uniform sampler2D groundMap;  // how deep a place lies in land, path, sand and soil
uniform sampler2D grain0, grain1;

in vec3 place;
in vec3 outward;
in vec3 shadowPlace;
in vec4 onMap;
flat in vec3 colors[7];
flat in vec4 line;
flat in float cell;
layout(location = 0) out vec4 color;
#ifdef BACKDROP
layout(location = 1) out vec4 shaded;
#endif

vec4 Seen(vec3 albedo, vec3 up, float sunlit) {
  return Output(Lit(InShade(albedo, sunlit), up, place, sunlit, 0., 1.), place, 1.);
}

void main() {
  vec4 depth = texture(groundMap, onMap.xy);
  // These clouds are smooth: one known level of them looks the same as two mixed ones, for half the work.
  vec3 wide = texture(grain0, place.xz / 90.).rgb;
  vec3 fine = texture(grain0, place.xz / 23.).rgb;
  vec4 tufts = texture(grain1, place.xz / 6.1);
  float brush = (fine.g - .5) * 1.1 + (tufts.g - .5) * .3;

  vec3 grass = mix(colors[0], colors[1], smoothstep(.40, .60, wide.r * .45 + fine.r * .55 + brush * .12));
  grass *= mix(vec3(.76, .89, .96), vec3(1), smoothstep(.3, .55, wide.g * .5 + fine.r * .5));
  grass *= vec3(1.08, 1.08, .99);  // sunlight shines through the blades
  vec2 square = step(.5, fract(place.xz * .25));
  grass *= 1. + (square.x == square.y ? .012 : -.012) + (fine.r - .5) * .26 + (tufts.r - .5) * .20 + tufts.a * .10;
  grass *= mix(vec3(1), vec3(.48, .58, .68), night);  // pale lawns would lie like mist over the island
  vec3 path = mix(colors[2], colors[3], smoothstep(.3, .7, fine.r));
  vec3 sand = mix(colors[4], colors[5], smoothstep(.3, .7, fine.g * .6 + wide.g * .4));
  float pale = 1. - .3 * night;  // what is nearly white would outshine the lamps at night
  sand *= (1. - vec3(.50, .46, .22) * night) * (.88 + .2 * smoothstep(.3, .7, fine.r));  // blue by moonlight, not grey
  path *= mix(vec3(1.12, 1.15, 1.25), vec3(.86, .80, .92), night);

  float beach = 2.5 + (wide.g - .5) * 1.6 - depth.x;  // the shore is sandy, here more, there less
  // Grass is lusher where it ends, as if it stood a little higher than the bare ground.
  float bare = max(max(beach, depth.z) + brush, depth.y + brush * .8);
  grass *= mix(vec3(1), vec3(.92, .97, .88), smoothstep(-.7, 0., bare));
  vec3 albedo = mix(grass, sand, smoothstep(-.10, .10, max(beach, depth.z) + brush));
  albedo = mix(albedo, path, smoothstep(-.07, .07, depth.y + brush * .8));
  albedo = mix(albedo, colors[6] * (.9 + .2 * fine.r), smoothstep(-.05, .05, depth.w));
  // Wide hollows, which are blue by day, keep the snow from being a white sheet. So do low drifts, which are white where
  // they face the sun.
  float hollow = smoothstep(.56, .40, wide.g * .45 + fine.r * .45 + tufts.g * .1);
  // Lawns are bluer than roofs, and both stand out against each other.
  float facing = fine.r - texture(grain0, (place.xz + normalize(sun.xz) * .8) / 23.).r;
  vec3 drifts = mix(mix(mix(vec3(.58, .68, .89), vec3(1, .97, .92), smoothstep(-.05, .07, facing)),
                        vec3(.50, .61, .86), hollow * .7),
                    mix(vec3(.82, .88, .95), vec3(.56, .64, .78), hollow), night);
  // Paths are trodden, but no green shows beside them. It lies as far down the beach as the surf lets it: a band of
  // bare sand would look like a stain round the island.
  albedo = Snowy(albedo, min(.95 - max(depth.y + brush * .8, 0.) * 3., depth.x * 2. - brush), drifts);
#ifdef RAIN
  // Bare ground soaks. Where most water stands it is darker still, and shines a little.
  float soaked = groundShadow.w * smoothstep(-.25, .1, max(depth.w, bare)) * (1. - snow);
  albedo *= mix(vec3(1), vec3(.76, .74, .76), soaked);
  float puddle = fine.r * .45 + tufts.g * .55;
  albedo *= 1. - soaked * .10 * smoothstep(.46, .58, puddle);
  albedo = mix(albedo, skyLight.rgb * .7 + .12, soaked * .2 * smoothstep(.55, .66, puddle));
#endif
  // Wet sand.
  albedo *= mix(vec3(1), vec3(.93, .87, .80), smoothstep(.7, .1, depth.x + brush * .5) * pale * (1. - snow));
  // The surf's foam runs up the beach, here farther, there less.
  float seabed = smoothstep(-.3, -1., depth.x);
  float foam = smoothstep(.04, -.02, depth.x - .10 - brush * .5) * (1. - seabed);
  albedo = mix(albedo, vec3(1.12, 1.2, 1.3) * (1. - .48 * night), foam);
  albedo *= mix(vec3(1), vec3(.38, .96, 1.25), seabed);  // turquoise, as seen through water

  vec2 off = abs(fract(onMap.zw) - .5) * cell;
  float onLine = smoothstep(.07, .03, min(off.x, off.y)) * smoothstep(0., .5, depth.x);
  albedo = mix(albedo, line.rgb * (1. - .6 * zenith.w), line.a * onLine);

  vec3 up = normalize(outward + vec3(0, foam * 8., 0));  // foam is as bright as on the water
  color = Seen(albedo, up, SoftlySunlit(shadowPlace));
#ifdef BACKDROP
  shaded = Seen(albedo, up, 0.);
#endif
}
