// Softens stairs along edges in a picture that was drawn with one sample for each pixel.
uniform sampler2D source;
uniform sampler2D openMap;  // half as wide and high
uniform sampler2D before;   // an older picture that was drawn in the same way
uniform float enlarged;     // by that part of its size will the picture grow

in vec2 at;
layout(location = 0) out vec4 color;
#ifdef CORNERS
layout(location = 1) out vec4 range;  // how far its neighbours differ from it
#endif

float Light(vec3 c) { return dot(c, vec3(.3, .59, .11)); }

vec4 plain;                // the pixel as it was drawn
vec3 nearby, least, most;  // its neighbours' average, and between what they are

vec4 Pixel(sampler2D picture, int x, int y) {
  ivec2 last = textureSize(picture, 0) - 1;
  return texelFetch(picture, clamp(ivec2(gl_FragCoord.xy) + ivec2(x, y), ivec2(0), last), 0);
}

vec4 Smoothed() {
  vec4 color = plain = Pixel(source, 0, 0);
  vec4 up = Pixel(source, 0, 1), down = Pixel(source, 0, -1);
  vec4 left = Pixel(source, -1, 0), right = Pixel(source, 1, 0);
  vec4 farUpLeft = Pixel(source, -1, 1), farUpRight = Pixel(source, 1, 1);
  vec4 farDownLeft = Pixel(source, -1, -1), farDownRight = Pixel(source, 1, -1);
  // At the pixel's corners, where four meet.
  vec4 upLeft = color + up + left + farUpLeft, upRight = color + up + right + farUpRight;
  vec4 downLeft = color + down + left + farDownLeft, downRight = color + down + right + farDownRight;
  vec4 around = (upLeft + upRight + downLeft + downRight) / 16.;
  nearby = around.rgb;
  least = min(color.rgb, min(min(up.rgb, down.rgb), min(left.rgb, right.rgb)));
  most = max(color.rgb, max(max(up.rgb, down.rgb), max(left.rgb, right.rgb)));
#ifdef FRAME
  // Only what moves was drawn with one sample for each pixel. What else has some alpha is blurred.
  if (max(color.a, max(max(left.a, right.a), max(up.a, down.a))) < .1)
    return color + (color - around) * (color.a * 40.);
#endif
  float here = Light(color.rgb);
  float nw = Light(upLeft.rgb) * .25, ne = Light(upRight.rgb) * .25;
  float sw = Light(downLeft.rgb) * .25, se = Light(downRight.rgb) * .25;
  float low = min(min(here, min(nw, ne)), min(sw, se)), high = max(max(here, max(nw, ne)), max(sw, se));
  if (high - low < .045) return color;

  // A dark speck with no neighbour is a crack between triangles, or a seam too thin to be a line.
  if (here < min(min(Light(up.rgb), Light(down.rgb)), min(Light(left.rgb), Light(right.rgb))) - .04) {
    return plain = (up + down + left + right) * .25;
  }

  vec2 along = vec2(sw + se - nw - ne, nw + sw - ne - se);
  float faint = max((nw + ne + sw + se) * .03, .008);
  along = clamp(along / (min(abs(along.x), abs(along.y)) + faint), -6., 6.);
  // Up to a pixel along the edge, on both sides. A software renderer mixes what is at hand in a fraction of the time in
  // which it reads a place between pixels.
  vec2 by = abs(along) / 6.;
  vec4 aslant = along.x * along.y > 0. ? farUpRight + farDownLeft : farUpLeft + farDownRight;
  color = mix(mix(color, (left + right) * .5, by.x), mix((up + down) * .5, aslant * .5, by.x), by.y);
#if !defined(CORNERS) && !defined(FRAME)
  // A figure that stands free among sharp widgets gets the best edges: it looks three pixels farther along them.
  along /= vec2(textureSize(source, 0));
  vec4 far = color * .5 + (texture(source, at - along * .5) + texture(source, at + along * .5)) * .25;
  float light = Light(far.rgb);
  if (light >= low && light <= high) color = far;
#endif
  // That has softened it.
  color.rgb += (Light(color.rgb) - Light(around.rgb)) * .45 * color.a;
  return color;
}

// What enlarging is going to take away. Edges that got far brighter or darker than both their sides would have a seam.
#ifdef COMPARED
const float kSharper = 1.2;
#else
const float kSharper = 1.8;  // a moving view mixes its pixels anew each time
#endif
vec3 Sharp(vec3 c) { return clamp(c + (c - nearby) * enlarged * kSharper, least - .05, most + .05); }

void main() {
  color = Smoothed();
#ifdef CORNERS
  color.rgb = Sharp(color.rgb);
  plain.rgb = Sharp(plain.rgb);
  vec2 size = vec2(textureSize(openMap, 0));  // where four texels meet, their average is read
  vec3 shade = mix(vec3(.74, .66, .68), vec3(1), texture(openMap, round(at * size) / size).r);
  color.rgb *= shade;
  plain.rgb *= shade;
#endif
#ifdef FRAME
  color.a = 1.;
#endif
#ifdef CORNERS
  range = vec4(max(color.rgb - least * shade, most * shade - color.rgb), 1);
#ifdef COMPARED
  // Where something has swayed, it will again. What stands still is kept as it was drawn: the pictures that are shown
  // together will smooth it, and leave it sharp.
  vec4 old = Pixel(before, 0, 0);
  vec3 change = abs((old.a > 0. ? color.rgb : plain.rgb) - old.rgb);
  float sways = max(smoothstep(.1, .3, max(change.r, max(change.g, change.b))), old.a - .501);
  if (sways <= 0.) {
    color.rgb = plain.rgb;
    range.rgb = max(color.rgb - least * shade, most * shade - color.rgb);
  }
  color.a = sways;
#else
  color.a = max(range.r, max(range.g, range.b));
#endif
#endif
}
