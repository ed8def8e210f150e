in vec3 place;
in vec4 tint;
out vec4 color;

void main() { color = Output(tint.rgb / skyLight.w * .8, place, tint.a); }
