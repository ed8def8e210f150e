uniform sampler2D grain;

centroid in vec4 placeAndOpen;
centroid in vec4 outwardAndKind;
centroid in vec4 albedo;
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
  // At night, strong paint shows deeper than by day: a red roof stays red. Wood turns grey, and leaves turn blue.
  vec3 pure = clamp(own / max(max(own.r, max(own.g, own.b)), .01), 0., 1.);
  float green = max(own.g - max(own.r, own.b) - .06, 0.);
  float vivid = min(.7 - min(pure.r, pure.g) + max(.3 - 1.5 * pure.b, 0.), .5);
  own *= mix(vec3(1), pure, groundLight.w * max(vivid * 1.2 - green * 8. - leaf * own.b, 0.));
#endif
  // The shadow map knows leaves as they are when no wind blows. In pictures that are drawn aside, toShadow looks aside
  // as well: where that leads into a slope, the gap grows as much, or the slope would lie in its own shadow.
  float gap = SHADOW_GAP - min(dot(normal, groundShadow.xyz), 0.);
  vec3 shadowPlace = (toShadow * vec4(place + normal * gap, 1)).xyz;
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
