// Turns light into the colours of the screen.
uniform sampler2D lightMap;
uniform sampler2D openMap;  // half as wide and high
uniform sampler2D glowMap;
uniform float bloom;

in vec2 at;
out vec4 color;

void main() {
  vec2 texel = 1. / vec2(textureSize(openMap, 0));
  float open = 0.;
  for (int i = 0; i < 4; ++i) open += texture(openMap, at + (vec2(i & 1, i >> 1) * 2. - 1.) * texel).r * .25;
  vec3 light = texture(lightMap, at).rgb * mix(kCornerShade, vec3(1), open);
  color = vec4(Finish(mix(light, texture(glowMap, at).rgb, bloom)), 1);
}
