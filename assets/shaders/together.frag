// Shows the last pictures of a resting view together, the newest first. Each was drawn a part of a pixel aside. Where
// nothing has moved, whole pixels are laid over each other, which keeps even pictures with fewer pixels than the screen
// sharp.
uniform sampler2D picture0, picture1, picture2, picture3, picture4;
uniform sampler2D around;  // how far the newest one differs from pixel to pixel
uniform sampler2D depthMap;
uniform vec4 asides[5];  // x, y: as a part of the picture; z: 1 where its alpha doesn't tell what sways

in vec2 at;
out vec4 color;

vec4 now;
vec3 range;
ivec2 last;

vec3 Seen(sampler2D picture, vec4 aside) {
  vec4 seen = texelFetch(picture, min(ivec2((at + aside.xy) * vec2(last + 1)), last), 0);
  // Whatever has swayed must be near by in the newest picture, too: no ghost of it stays.
  return mix(seen.rgb, clamp(seen.rgb, now.rgb - range, now.rgb + range), max(max(seen.a, aside.z), now.a));
}

void main() {
  last = textureSize(picture0, 0) - 1;
  ivec2 here = min(ivec2(at * vec2(last + 1)), last);
  now = texelFetch(picture0, here, 0);
  range = texelFetch(around, here, 0).rgb;
  color = vec4(Seen(picture0, asides[0]) + Seen(picture1, asides[1]) + Seen(picture2, asides[2]) +
               Seen(picture3, asides[3]) + Seen(picture4, asides[4]), 0) / 5.;
  gl_FragDepth = texture(depthMap, at + asides[0].xy).r;
}
