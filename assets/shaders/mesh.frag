uniform sampler2D grain;

in vec4 placeAndOpen;
in vec4 outwardAndKind;
in vec4 albedo;
out vec4 color;

void main() {
  vec3 place = placeAndOpen.xyz, normal = normalize(outwardAndKind.xyz);
  float open = placeAndOpen.w, kind = outwardAndKind.w;
  float leaf = 1. - min(abs(kind - 1.), 1.);
  vec3 own = Snowy(albedo.rgb, normal.y * open);
#ifndef GLOSS
  // Plain crowns have few single leaves: lighter clumps of uneven size stand in for the others.
  vec2 patch_ = vec2(dot(place, vec3(.82, 0, .57)), dot(place, vec3(-.38, .75, .54)));  // as it is usually seen
  vec4 clumps = textureLod(grain, patch_ * .6, 2.);
  own *= 1. + leaf * (clamp(clumps.b + clumps.g - .95, 0., .3) * .8 - .04);
#endif
#ifdef LAMPS
  // By lamplight and moonlight, paint shows deeper than by day: a red roof stays red. Leaves turn blue instead.
  float strongest = max(own.r, max(own.g, own.b)), green = own.g - max(own.r, own.b);
  own *= mix(vec3(1), own / max(strongest, .01), groundLight.w * max(.6 - max(green, 0.) * 8. - leaf * own.b, 0.));
#endif
  // The shadow map knows leaves as they are when no wind blows.
  vec3 shadowPlace = (toShadow * vec4(place + normal * SHADOW_GAP, 1)).xyz;
  vec3 light = Lit(own, normal, place, Sunlit(shadowPlace), leaf * .35, open);
#ifdef LAMPS
  float glow = 1. - min(abs(kind - 2.), 1.);
  light = mix(light, (albedo.rgb * .5 + .5) * lampLight.rgb * vec3(3., 1.9, .5), glow * groundLight.w);
#endif
#ifdef GLOSS
  float gloss = 1. - min(abs(kind - 3.), 1.);
  vec3 half_ = normalize(sun.xyz + normalize(eye.xyz - place));
  light += gloss * sunLight.rgb * pow(max(dot(normal, half_), 0.), 48.) * .35;
#endif
  color = Output(light, place, albedo.a);
}
