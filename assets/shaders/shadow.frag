#ifdef FAINT
flat in float solid;

// Light falls through what is seen through: between the pixels of its shadow, which are looked at together.
void main() {
  if (solid <= fract(52.983 * fract(dot(gl_FragCoord.xy, vec2(.06711, .00584))))) discard;
}
#else
void main() {}
#endif
