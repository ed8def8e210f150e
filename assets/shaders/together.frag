// Shows the last pictures of a resting view together, the newest first. Each was drawn a part of a pixel aside. Their
// alpha is 0 where nothing has moved.
uniform sampler2D picture0, picture1, picture2, picture3, picture4;
uniform vec4 asides[5];  // as a part of the picture; z: 0 for none

in vec2 at;
out vec4 color;

vec4 now;
vec3 low, high;

vec4 Seen(sampler2D picture, vec4 aside) {
  vec4 seen = texture(picture, at + aside.xy);
  // Whatever has moved must be near by in the newest picture, too: no ghost of it stays.
  return vec4(mix(seen.rgb, clamp(seen.rgb, low, high), max(seen.a, now.a)), 1) * aside.z;
}

void main() {
  vec2 texel = 1. / vec2(textureSize(picture0, 0)), here = at + asides[0].xy;
  now = texture(picture0, here);
  vec3 a = texture(picture0, here + vec2(texel.x, 0)).rgb, b = texture(picture0, here - vec2(texel.x, 0)).rgb;
  vec3 c = texture(picture0, here + vec2(0, texel.y)).rgb, d = texture(picture0, here - vec2(0, texel.y)).rgb;
  low = min(now.rgb, min(min(a, b), min(c, d)));
  high = max(now.rgb, max(max(a, b), max(c, d)));
  vec4 sum = vec4(now.rgb, 1) + Seen(picture1, asides[1]) + Seen(picture2, asides[2]) + Seen(picture3, asides[3]) +
             Seen(picture4, asides[4]);
  color = vec4(sum.rgb / sum.a, 1);
}
