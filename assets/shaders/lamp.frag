// The light that a lamp throws on the places round it: how much there is, and how far away the lamp hangs.
uniform sampler2D heightMap;  // seen from above, from 12 units down to the ground

const int kLooks = 32;  // on the way to the lamp

in vec2 away;
in vec2 at;
flat in vec4 source;
out vec4 light;

void main() {
  float far = length(away);
  if (far > source.y) discard;
  // Porches and eaves are near the lamps under them, and don't darken their own floor.
  float high = min(12. - 12. * texture(heightMap, at).r, source.x - 1.5 + far);
  // What is right beside the lamp, such as its own post, throws no shadow.
  float lit = 1.;
  for (int i = 1; i < kLooks; ++i) {
    float part = float(i) / float(kLooks), rest = far * (1. - part);
    float above = 12. - 12. * texture(heightMap, at - away * part * lampArea.zw).r - mix(high, source.x, part);
    lit = min(lit, smoothstep(.5, .1, above - max(1.6 - rest, 0.) * 4.));
  }
  float near = 1. - far * far / (source.y * source.y);
  vec3 to = vec3(-away.x, source.x - high, -away.y);
  float amount = near * near * near * source.z * mix(.08, 1., lit) / (.5 + dot(to, to));
  light = vec4(-away.x, source.x, -away.y, 1) * amount;
}
