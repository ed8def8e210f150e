// The light that a lamp throws on the places round it: where it comes from, and how much there is.
in vec2 away;
flat in vec2 heightAndStrength;
out vec4 light;

void main() {
  float far = dot(away, away), rest = max(1. - far, 0.);
  float much = rest * rest / (1. + 16. * far) * heightAndStrength.y;
  light = vec4(normalize(vec3(-away.x, heightAndStrength.x, -away.y)), 1) * much;
}
