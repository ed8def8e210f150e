// Turns light into the colours of the screen.
uniform sampler2D lightMap;
uniform sampler2D openMap;  // half as wide and high
uniform sampler2D glowMap;
uniform float bloom;

in vec2 at;
layout(location = 0) out vec4 color;
#ifdef BACKDROP
uniform sampler2D shadeMap;
layout(location = 1) out vec4 shaded;
#endif

void main() {
  vec2 texel = 1. / vec2(textureSize(openMap, 0));
  float open = 0.;
  for (int i = 0; i < 4; ++i) open += texture(openMap, at + (vec2(i & 1, i >> 1) * 2. - 1.) * texel).r * .25;
  vec3 corner = mix(kCornerShade, vec3(1), open), glow = texture(glowMap, at).rgb;
  color = vec4(Finish(mix(texture(lightMap, at).rgb * corner, glow, bloom)), 1);
#ifdef BACKDROP
  shaded = vec4(Finish(mix(texture(shadeMap, at).rgb * corner, glow, bloom)), 1);
  // How calm it is there. Leaves need some room to sway.
  vec2 pixel = 1. / vec2(textureSize(lightMap, 0));
  color.a = texture(lightMap, at).a;
  for (int i = 0; i < 4; ++i) {
    vec2 way = vec2(cos(float(i) * 1.5708), sin(float(i) * 1.5708)) * pixel;
    color.a = min(color.a, min(texture(lightMap, at + way * 2.).a, texture(lightMap, at + way * 5.).a * .5 + .5));
  }
#endif
}
