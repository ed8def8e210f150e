// A picture as it is.
uniform sampler2D source;

in vec2 at;
out vec4 color;

void main() {
  color = texture(source, at);
}
