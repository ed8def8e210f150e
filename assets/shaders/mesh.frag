uniform sampler2D grain1;

centroid in vec4 placeAndOpen;
centroid in vec4 outwardAndKind;
centroid in vec4 albedo;
#ifdef SNOW
centroid in float blanket;
#endif
layout(location = 0) out vec4 color;
#ifdef BACKDROP
layout(location = 1) out vec4 shaded;
#endif

// Some drivers mix up the depths of a pixel's middle and of its visible part, where edges are smoothed. Far from the
// middle of the world that would be seen, unless places are told from the eye on.
vec3 Place() {
#ifdef GLOSS
  return placeAndOpen.xyz + eye.xyz;
#else
  return placeAndOpen.xyz;
#endif
}

// What is orange or golden is ripe: the moon has no light for that, and it would look rotten.
float Ripe(vec3 own) {
  return clamp((own.r - own.b * 2.) * 2. - .6, 0., 1.) * smoothstep(.18, .26, own.g / max(own.r, .01)) * night;
}

#ifdef RAIN
// 1 where rain falls on something firm.
float Wet(vec3 normal) {
  return groundShadow.w * max(1. - outwardAndKind.w, 0.) * smoothstep(.2, .6, normal.y);
}
#endif

vec4 Seen(vec3 own, vec3 normal, float wrap, float sunlit) {
  vec3 place = Place(), light = Lit(own, normal, place, sunlit, wrap, abs(placeAndOpen.w));
  float kind = outwardAndKind.w;
#ifdef LAMPS
  light += own * Ripe(own) * vec3(.28, .24, .16);
  light.r += max(own.r - own.g - own.b, 0.) * .06 * night;  // apples, too
#endif
#if defined(LAMPS) || defined(RAIN) || defined(SNOW)
  // Windows, in the rain too, and behind snow. Marks in the air, which shake that off, need no light by day.
  float glow = 1. - min(abs(kind - 2.), 1.), snowed = placeAndOpen.w > 0. ? zenith.w * .8 : 0.;
  float lit = max(max(groundLight.w, groundShadow.w), snowed);
  light = mix(light, (albedo.rgb * .5 + .5) * lampLight.rgb * vec3(3., 1.9, .5), glow * lit);
#endif
#ifdef RAIN
  // Wet roofs and planks mirror the sky, most of all where one looks along them.
  float along = 1. + dot(forward.xyz, normal), pools = texture(grain1, place.xz * .09).g;
  light += haze.rgb * (Wet(normal) * (.03 + along * along * 1.3) * smoothstep(.3, .7, pools));
#endif
#ifdef GLOSS
  float gloss = 1. - min(abs(kind - 3.), 1.);
  vec3 half_ = normalize(sun.xyz + normalize(eye.xyz - place));
  light += gloss * sunlit * sunLight.rgb * pow(max(dot(normal, half_), 0.), 48.) * .35;
#endif
  return Output(light, place, albedo.a);
}

void main() {
  vec3 place = Place(), normal = normalize(outwardAndKind.xyz);
  float leaf = 1. - min(abs(outwardAndKind.w - 1.), 1.);
  // What isn't higher than a person is worked on, and kept clean.
  float untouched = smoothstep(1.8, 2.6, place.y);
#if defined(SNOW) || !defined(GLOSS)
  vec2 patch_ = vec2(dot(place, vec3(.82, 0, .57)), dot(place, vec3(-.38, .75, .54)));  // as it is usually seen
  // Waves that bend each other are quicker than a look into a picture, which all else in the mesh would pay for, too.
  patch_ *= 9.;
  float clump = Wave(patch_.x + .7 * Wave(patch_.y * .7)) * Wave(patch_.y + .6 * Wave(patch_.x * .6));
#else
  const float clump = 0.;
#endif
  vec3 own = Snowy(albedo.rgb, max(normal.y, 0.) * placeAndOpen.w * untouched, vec3(1));
#ifdef SNOW
  float cover = blanket + leaf * clump * .2;  // on leaves its edge is ragged
  // The blanket's thick edge keeps the light from the tiles below it.
  own *= 1. - smoothstep(.25, .5, cover) * vec3(.40, .36, .26) * (1. - leaf * .6);
  // It is round there, and turns from the sun.
  vec3 rounded = mix(mix(vec3(.30, .44, .78), vec3(1), night), vec3(1), smoothstep(.44, .94, cover));
  own = Snowed(own, smoothstep(.48, .54, cover), mix(rounded, vec3(1), leaf * .7));
#endif
#ifndef GLOSS
  // Plain crowns have few single leaves: lighter clumps of uneven size stand in for the others.
  own *= 1. + leaf * (clamp(clump, 0., .3) * .8 - .04);
#endif
#ifdef LAMPS
  // At night, strong paint shows deeper than by day: a red roof stays red. Wood turns grey, and leaves turn blue.
  vec3 pure = clamp(own / max(max(own.r, max(own.g, own.b)), .01), 0., 1.);
  float green = max(own.g - max(own.r, own.b) - .06, 0.);
  float vivid = min(.7 - min(pure.r, pure.g) + max(.3 - 1.5 * pure.b, 0.), .5);
  vivid *= (1. - Ripe(own)) * smoothstep(.3, .5, max(own.r, max(own.g, own.b) * 2.));  // soil isn't painted, and would look red-hot
  own *= mix(vec3(1), pure, night * max(vivid * 1.2 - green * 8. - leaf * own.b, 0.));
#endif
#ifdef RAIN
  own *= 1. - .3 * Wet(normal);
#endif
  // The shadow map knows leaves as they are when no wind blows. In pictures that are drawn aside, toShadow looks aside
  // as well: where that leads into a slope, the gap grows as much, or the slope would lie in its own shadow.
  float gap = kShadowGap - min(dot(normal, groundShadow.xyz), 0.);
  vec3 shadowPlace = (toShadow * vec4(place + normal * gap, 1)).xyz;
  color = Seen(own, normal, leaf * .35, Sunlit(shadowPlace));
#ifdef BACKDROP
  shaded = Seen(own, normal, leaf * .35, 0.);
#endif
}
