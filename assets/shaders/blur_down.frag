// Halves a picture and blurs it.
uniform sampler2D source;
uniform vec2 reach;

in vec2 at;
out vec4 color;

void main() {
  color = texture(source, at) * .5;
  color += (texture(source, at + reach) + texture(source, at - reach)) * .125;
  color += (texture(source, at + vec2(reach.x, -reach.y)) + texture(source, at - vec2(reach.x, -reach.y))) * .125;
}
