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
  vec3 light = Lit(own, normal, place, shadowPlace, leaf * .35, kindAndOpen.y);
#ifdef LAMPS
  float glow = 1. - min(abs(kindAndOpen.x - 2.), 1.);
  light = mix(light, (albedo.rgb * .5 + .5) * lampLight.rgb * 1.6, glow * groundLight.w);
#endif
#ifdef GLOSS
  float gloss = max(kindAndOpen.x - 2., 0.);
  vec3 half_ = normalize(sun.xyz + normalize(eye.xyz - place));
  light += gloss * sunLight.rgb * pow(max(dot(normal, half_), 0.), 48.) * .35;
#endif
  color = Output(light, place, albedo.a);
}
