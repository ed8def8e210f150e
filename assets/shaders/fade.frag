// The last plain picture goes from over the fine one, but for what moved in it, or moves now.
uniform sampler2D plain, marks, lively;  // the latter two have alpha where something moves
uniform float strength;

in vec2 at;
out vec4 color;

void main() {
  float walked = clamp((texture(marks, at).a - kSways) * 2., 0., 1.);
  color = vec4(texture(plain, at).rgb, strength * (1. - walked) * (1. - texture(lively, at).a));
}
