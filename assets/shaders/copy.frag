// A picture as it is.
uniform sampler2D source;

in vec2 at;
out vec4 color;

void main() {
#ifdef FRAME
  color = vec4(texelFetch(source, ivec2(gl_FragCoord.xy), 0).rgb, 1);  // its alpha told what moves
#else
  color = texture(source, at);
#endif
}
