// The light that a lamp throws on the places round it: how much there is, and how far away the lamp hangs.
uniform sampler2D heightMap;  // seen from above, from 12 units down to the ground

in vec2 away;
in vec2 at;
flat in vec4 source;
out vec4 light;

float HeightAt(vec2 at) {
  vec2 inside = clamp(at, 0., .9999);  // the lamp may stand beyond the map
  return 12. - 12. * texelFetch(heightMap, ivec2(inside * vec2(textureSize(heightMap, 0))), 0).r;
}

void main() {
  float far = length(away), near = 1. - far * far / (source.y * source.y);
  if (near < .1) discard;  // next to nothing arrives there
  // Porches and eaves are near the lamps under them, and don't darken their own floor.
  float high = min(HeightAt(at), source.x - 1.5 + far * 1.4);
  // What is right beside the lamp, such as its own post, throws no shadow: all looks are further away.
  float most = 0., reach = far - .8;
  const float kStep = .12;  // no more than a fence's post is thick, or its shadow would have gaps
  for (float way = kStep; way < reach; way += kStep) {
    float above = HeightAt(at - away * (way / far) * lampArea.zw) - mix(high, source.x, way / far);
    most = max(most, above - max(1.6 - far + way, 0.) * 4.);
  }
  vec3 to = vec3(-away.x, source.x - high, -away.y);
  float amount = 1.25 * near * near * near * source.z / (.5 + dot(to, to) + far * far * .35);
  amount *= mix(1., .08, smoothstep(.1, .8, most));
  light = vec4(-away.x, source.x, -away.y, 1) * amount;
}
