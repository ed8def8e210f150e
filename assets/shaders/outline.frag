// Grows a flat picture of things by `reach` and leaves out the things themselves.
uniform sampler2D mask;
uniform vec2 reach;

in vec2 at;
out vec4 color;

void main() {
  vec4 sum = vec4(0);
  float most = 0.;
  for (int i = 0; i < 24; ++i) {
    float angle = float(i) * .5236, part = i < 12 ? 1. : .55;
    vec4 near = texture(mask, at + vec2(cos(angle), sin(angle)) * reach * part);
    sum += vec4(near.rgb, 1) * near.a;
    most = max(most, near.a);
  }
  vec4 here = texture(mask, at);
  if (sum.a <= 0.) discard;
  // A faint outline leaves the things out as well: there the mask is as faint as round them.
  color = vec4(sum.rgb / sum.a, max(most - here.a, 0.));
}
