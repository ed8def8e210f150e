// The light that a lamp throws on the places round it: where it comes from, and how much there is.
uniform sampler2D heightMap;  // seen from above, from 12 units down to the ground

in vec2 away;
flat in vec4 source;
out vec4 light;

void main() {
  vec2 at = gl_FragCoord.xy / vec2(textureSize(heightMap, 0));
  float far = length(away);
  // Porches and eaves are near the lamps under them, and don't darken their own floor.
  float high = min(12. - 12. * texture(heightMap, at).r, source.x - 1.5 + far);
  // Seven looks on the way to the lamp. What is right beside the lamp, such as its own post, throws no shadow.
  float lit = 1.;
  for (int i = 1; i < 8; ++i) {
    float part = float(i) / 8., rest = far * (1. - part);
    float above = 12. - 12. * texture(heightMap, at - away * part * lampArea.zw).r - mix(high, source.x, part);
    lit = min(lit, smoothstep(1., .2, above - max(2.2 - rest, 0.) * 4.));
  }
  vec3 to = vec3(-away.x, source.x - high, -away.y) / source.y;
  float near = max(1. - far * far / (source.y * source.y), 0.);
  light = vec4(normalize(to), 1) * (2. * near * near / (1. + 46. * dot(to.xz, to.xz)) * source.z * lit);
}
