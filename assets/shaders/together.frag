// Shows the last pictures of a resting view together, the newest first. Each was drawn a part of a pixel aside. Where
// nothing has moved, whole pixels are laid over each other, which keeps even pictures with fewer pixels than the screen
// sharp.
uniform sampler2D picture0, picture1, picture2, picture3, picture4;
#ifdef FADES
uniform sampler2D lively;  // alpha: 0 where nothing moves
uniform float strength;
#endif
uniform vec4 asides[5];  // as a part of the picture; z: 0 for none; w: how many there are yet to come

in vec2 at;
out vec4 color;

vec4 now;
vec3 low, high;
ivec2 last;

// 1 where that alpha stands for something that walks about.
float Walks(float alpha) { return clamp((alpha - kSways) * 2., 0., 1.); }

vec4 Seen(sampler2D picture, vec4 aside) {
  vec4 seen = texelFetch(picture, min(ivec2((at + aside.xy) * vec2(last + 1)), last), 0);
  // Whatever has swayed must be near by in the newest picture, too: no ghost of it stays.
  float sways = min(max(seen.a, now.a) / kSways, 1.);
  return vec4(mix(seen.rgb, clamp(seen.rgb, low, high), sways), 1) * aside.z * (1. - Walks(seen.a));
}

void main() {
  last = textureSize(picture0, 0) - 1;
  ivec2 here = min(ivec2(at * vec2(last + 1)), last);
  now = texelFetch(picture0, here, 0);
  vec3 a = texelFetch(picture0, min(here + ivec2(1, 0), last), 0).rgb;
  vec3 b = texelFetch(picture0, max(here - ivec2(1, 0), ivec2(0)), 0).rgb;
  vec3 c = texelFetch(picture0, min(here + ivec2(0, 1), last), 0).rgb;
  vec3 d = texelFetch(picture0, max(here - ivec2(0, 1), ivec2(0)), 0).rgb;
  low = min(now.rgb, min(min(a, b), min(c, d)));
  high = max(now.rgb, max(max(a, b), max(c, d)));
  // What walks about is where the newest picture has it, and the others show what stands behind it. The newest also
  // stands in for those to come: whole pixels of a few would be a coarse picture between two smooth ones.
  vec4 newest = texture(picture0, at + asides[0].xy);
  vec4 behind = Seen(picture0, asides[0]) + Seen(picture1, asides[1]) + Seen(picture2, asides[2]) +
                Seen(picture3, asides[3]) + Seen(picture4, asides[4]) + vec4(newest.rgb, 1) * (asides[0].w + .001);
  color = vec4(mix(behind.rgb / behind.a, newest.rgb, Walks(newest.a)), 1);
#ifdef FADES
  color.a = strength * (1. - min(now.a / kSways, 1.)) * (1. - texture(lively, at).a);
#endif
}
