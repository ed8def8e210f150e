uniform sampler2D grain;

in vec3 place;
in vec3 outward;
in vec4 albedo;
in vec3 shadowPlace;
in vec2 kindAndOpen;
out vec4 color;

void main() {
  vec3 normal = normalize(outward);
  float leaf = 1. - min(abs(kindAndOpen.x - 1.), 1.);
  vec3 own = Snowy(albedo.rgb, normal.y * kindAndOpen.y);
#ifndef GLOSS
  // Plain crowns have few single leaves: lighter clumps of uneven size stand in for the others.
  vec2 patch_ = vec2(dot(place, vec3(.82, 0, .57)), dot(place, vec3(-.38, .75, .54)));  // as it is usually seen
  vec4 clumps = textureLod(grain, patch_ * .6, 2.);
  own *= 1. + leaf * (clamp(clumps.b + clumps.g - .95, 0., .3) * .8 - .04);
#endif
  vec3 light = Lit(own, normal, place, Sunlit(shadowPlace), leaf * .35, kindAndOpen.y);
#ifdef LAMPS
  float glow = 1. - min(abs(kindAndOpen.x - 2.), 1.);
  light = mix(light, (albedo.rgb * .5 + .5) * lampLight.rgb * 1.6, glow * groundLight.w);
#endif
#ifdef GLOSS
  float gloss = 1. - min(abs(kindAndOpen.x - 3.), 1.);
  vec3 half_ = normalize(sun.xyz + normalize(eye.xyz - place));
  light += gloss * sunLight.rgb * pow(max(dot(normal, half_), 0.), 48.) * .35;
#endif
  color = Output(light, place, albedo.a);
}
