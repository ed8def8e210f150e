// Turns light into the colours of the screen.
uniform sampler2D lightMap;
uniform sampler2D openMap;  // half as wide and high
uniform sampler2D glowMap;
uniform float bloom;

in vec2 at;
out vec4 color;

void main() {
  vec3 light = texture(lightMap, at).rgb * CornerShade(openMap, at, kCornerShade);
  color = vec4(Finish(mix(light, texture(glowMap, at).rgb, bloom)), 1);
}
