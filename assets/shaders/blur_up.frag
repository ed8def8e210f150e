// Doubles a picture and blurs it.
uniform sampler2D source;
uniform vec2 reach;

in vec2 at;
out vec4 color;

void main() {
  color = vec4(0);
  for (int i = -1; i <= 1; i += 2) {
    float side = float(i);
    color += texture(source, at + vec2(2. * side, 0) * reach) + texture(source, at + vec2(0, 2. * side) * reach);
    color += 2. * (texture(source, at + vec2(side, 1) * reach) + texture(source, at + vec2(side, -1) * reach));
  }
  color /= 12.;
}
