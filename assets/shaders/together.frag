// Shows the last pictures of a resting view together, the newest first. Each was drawn a part of a pixel aside. Their
// alpha is 0 where nothing has moved: there whole pixels are laid over each other, which keeps even pictures with fewer
// pixels than the screen sharp.
uniform sampler2D picture0, picture1, picture2, picture3, picture4;
#ifdef FADES
uniform sampler2D lively;  // alpha: 0 where nothing moves
uniform float strength;
#endif
uniform vec4 asides[5];  // as a part of the picture; z: 0 for none; w: 0 while all is taken for moved

in vec2 at;
out vec4 color;

vec4 now;
vec3 low, high;
ivec2 last;
float gone = 0.;  // how much of what the older pictures show is no longer near by

vec4 Seen(sampler2D picture, vec4 aside) {
  vec4 seen = texelFetch(picture, min(ivec2((at + aside.xy) * vec2(last + 1)), last), 0);
  // Whatever has moved must be near by in the newest picture, too: no ghost of it stays.
  vec3 near = clamp(seen.rgb, low, high), off = abs(seen.rgb - near);
  gone += max(off.r, max(off.g, off.b));
  return vec4(mix(seen.rgb, near, max(seen.a, now.a)), 1) * aside.z;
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
  vec4 sum = Seen(picture0, asides[0]) + Seen(picture1, asides[1]) + Seen(picture2, asides[2]) +
             Seen(picture3, asides[3]) + Seen(picture4, asides[4]);
  // What is on its way is whole in the newest picture alone. Leaves that sway are smoother in all of them.
  float moves = max(now.a * 2. - 1., 0.) * asides[0].w * smoothstep(.05, .2, gone);
  color = vec4(mix(sum.rgb / sum.a, texture(picture0, at + asides[0].xy).rgb, moves), 1);
#ifdef FADES
  color.a = strength * (1. - now.a) * (1. - texture(lively, at).a);
#endif
}
