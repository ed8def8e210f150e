// Shows the last pictures of a resting view together, the newest first. Each was drawn a part of a pixel aside. Where
// nothing has moved, whole pixels are laid over each other, which keeps even pictures with fewer pixels than the screen
// sharp.
uniform sampler2D picture0, picture1, picture2, picture3, picture4;
uniform sampler2D around;  // how far the newest one differs from pixel to pixel
#ifdef FADES
uniform sampler2D lively;  // alpha: 0 where nothing moves
uniform float strength;
#endif
uniform vec4 asides[5];  // x, y: as a part of the picture

in vec2 at;
out vec4 color;

vec4 now;
vec3 range;
ivec2 last;

// 1 where that alpha stands for something that walks about.
float Walks(float alpha) { return clamp((alpha - kSways) * 2., 0., 1.); }

vec4 Seen(sampler2D picture, vec4 aside) {
  vec4 seen = texelFetch(picture, min(ivec2((at + aside.xy) * vec2(last + 1)), last), 0);
  // Whatever has swayed must be near by in the newest picture, too: no ghost of it stays.
  float sways = min(max(seen.a, now.a) / kSways, 1.);
  return vec4(mix(seen.rgb, clamp(seen.rgb, now.rgb - range, now.rgb + range), sways), 1) * (1. - Walks(seen.a));
}

void main() {
  last = textureSize(picture0, 0) - 1;
  ivec2 here = min(ivec2(at * vec2(last + 1)), last);
  now = texelFetch(picture0, here, 0);
  range = texelFetch(around, here, 0).rgb;
  // What walks about is where the newest picture has it, and the others show what stands behind it.
  vec4 newest = texture(picture0, at + asides[0].xy);
  vec4 behind = Seen(picture0, asides[0]) + Seen(picture1, asides[1]) + Seen(picture2, asides[2]) +
                Seen(picture3, asides[3]) + Seen(picture4, asides[4]) + vec4(newest.rgb, 1) * .001;
  color = vec4(mix(behind.rgb / behind.a, newest.rgb, Walks(newest.a)), 1);
#ifdef FADES
  color.a = strength * (1. - Walks(now.a)) * (1. - texture(lively, at).a);
#endif
}
