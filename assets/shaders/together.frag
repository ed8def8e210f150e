// Shows the last pictures of a resting view together, the newest first. Each was drawn a part of a pixel aside.
uniform sampler2D picture0, picture1, picture2, picture3, picture4;
uniform vec4 asides[5];  // in pixels; z: 0 for none

in vec2 at;
out vec4 color;

vec3 low, high;

// What a picture has there, and how much it counts: most where the middle of one of its pixels is near.
vec4 Seen(sampler2D picture, vec4 aside, vec2 size) {
  vec2 place = at * size + aside.xy, off = fract(place) - .5;
  float near = max(1. - 1.8 * dot(off, off), .1);
  return vec4(clamp(texture(picture, place / size).rgb, low, high), 1) * (near * near * aside.z);
}

void main() {
  // Whatever the newest picture hasn't near by has moved on: no ghost of it stays.
  vec2 size = vec2(textureSize(picture0, 0)), texel = 1. / size, here = at + asides[0].xy * texel;
  vec3 a = texture(picture0, here + vec2(texel.x, 0)).rgb, b = texture(picture0, here - vec2(texel.x, 0)).rgb;
  vec3 c = texture(picture0, here + vec2(0, texel.y)).rgb, d = texture(picture0, here - vec2(0, texel.y)).rgb;
  vec3 now = texture(picture0, here).rgb;
  low = min(now, min(min(a, b), min(c, d)));
  high = max(now, max(max(a, b), max(c, d)));
  vec4 sum = Seen(picture0, asides[0], size) + Seen(picture1, asides[1], size) + Seen(picture2, asides[2], size) +
             Seen(picture3, asides[3], size) + Seen(picture4, asides[4], size);
  color = vec4(sum.rgb / sum.a, 1);
}
