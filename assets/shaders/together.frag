// Shows the last pictures of a resting view together, the newest first. Each was drawn a part of a pixel aside. Their
// alpha is 0 where nothing has moved: there whole pixels are laid over each other, which keeps even pictures with fewer
// pixels than the screen sharp.
uniform sampler2D picture0, picture1, picture2, picture3, picture4;
uniform vec4 asides[5];  // as a part of the picture; z: 0 for none

in vec2 at;
out vec4 color;

vec4 now;
vec3 low, high;
vec2 size;

vec4 Seen(sampler2D picture, vec4 aside) {
  vec2 there = (at + aside.xy) * size;
  vec4 seen = texture(picture, mix(floor(there) + .5, there, now.a) / size);
  // Whatever has moved must be near by in the newest picture, too: no ghost of it stays.
  return vec4(mix(seen.rgb, clamp(seen.rgb, low, high), max(seen.a, now.a)), 1) * aside.z;
}

void main() {
  ivec2 last = textureSize(picture0, 0) - 1, here = min(ivec2(at * vec2(last + 1)), last);
  size = vec2(last + 1);
  now = texelFetch(picture0, here, 0);
  vec3 a = texelFetch(picture0, min(here + ivec2(1, 0), last), 0).rgb;
  vec3 b = texelFetch(picture0, max(here - ivec2(1, 0), ivec2(0)), 0).rgb;
  vec3 c = texelFetch(picture0, min(here + ivec2(0, 1), last), 0).rgb;
  vec3 d = texelFetch(picture0, max(here - ivec2(0, 1), ivec2(0)), 0).rgb;
  low = min(now.rgb, min(min(a, b), min(c, d)));
  high = max(now.rgb, max(max(a, b), max(c, d)));
  vec4 sum = Seen(picture0, asides[0]) + Seen(picture1, asides[1]) + Seen(picture2, asides[2]) +
             Seen(picture3, asides[3]) + Seen(picture4, asides[4]);
  color = vec4(sum.rgb / sum.a, 1);
}
