// A picture whose pixels were mixed anew each time that the view moved: this takes the blur away again.
uniform sampler2D source;

in vec2 at;
out vec4 color;

vec4 Pixel(int x, int y) {
  ivec2 size = textureSize(source, 0);
  return texelFetch(source, clamp(ivec2(at * vec2(size)) + ivec2(x, y), ivec2(0), size - 1), 0);
}

void main() {
  color = Pixel(0, 0);
  color += (color * 4. - Pixel(1, 0) - Pixel(-1, 0) - Pixel(0, 1) - Pixel(0, -1)) * .08;
}
