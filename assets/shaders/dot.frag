in vec3 place;
in vec2 at;
flat in vec3 right;
flat in vec3 up;
flat in vec4 tint;
flat in vec3 shapeTurnGlow;
out vec4 color;

void main() {
  int shape = int(shapeTurnGlow.x + .5);
  float turn = shapeTurnGlow.y * 6.2832, soft = fwidth(at.x) * 1.5;
  vec2 p = mat2(cos(turn), sin(turn), -sin(turn), cos(turn)) * at;
  float far = length(at), inside = 0.;
  vec3 albedo = tint.rgb, normal = vec3(0, 1, 0);
  if (shape == 0) {  // a ball of smoke or foam
    inside = smoothstep(1., .72, far);
    normal = right * at.x + up * at.y - forward.xyz * sqrt(max(1. - far * far, 0.));
  } else if (shape == 1) {
    inside = pow(max(1. - far, 0.), 1.5);
  } else if (shape == 2) {  // a star with four thin rays
    vec2 ray = abs(p);
    inside = smoothstep(.06, 0., ray.x * ray.y * 4. / (1.01 - max(ray.x, ray.y))) * smoothstep(1., .7, far);
    inside = max(inside, smoothstep(.3, .1, far));
  } else if (shape == 3) {  // a leaf, pointed at both ends
    float body = .42 * (1. - p.x * p.x) - abs(p.y);
    inside = smoothstep(0., soft, body);
    albedo *= p.y > 0. ? 1.12 : .92;
  } else if (shape == 4) {  // a coin that spins about its upright axis
    float broad = max(abs(cos(turn)), .16);
    vec2 c = vec2(at.x / broad, at.y);
    float r = length(c);
    inside = smoothstep(1., 1. - soft / broad, r);
    albedo *= r > .78 ? 1.25 : r > .70 ? .72 : 1.;
    albedo *= 1. + .5 * smoothstep(.15, .05, abs(at.x + at.y * .5 - cos(turn) * .5));
  } else if (shape == 5 || shape == 8) {  // a drop that falls
    inside = smoothstep(.08, .0, abs(at.x)) * smoothstep(1., .3, abs(at.y));
  } else if (shape == 6) {  // a ring where a drop has fallen, seen from aside
    inside = smoothstep(.16, .04, abs(length(vec2(at.x, at.y / max(abs(forward.y), .2))) - .8));
  } else {  // a spark in the night
    inside = smoothstep(1., .3, far) * groundLight.w;
  }
  if (shape == 6 || shape == 8) inside *= smoothstep(.4, .9, groundShadow.w);  // clouds come before rain
  vec3 light = albedo * (sunLight.rgb * max(dot(normal, sun.xyz) * .7 + .3, 0.) +
                         mix(groundLight.rgb, skyLight.rgb, normal.y * .5 + .5));
  float pale = shape == 0 ? night * .7 : 0.;  // at night smoke would be as blue as the moon
  light = mix(light, dot(light, vec3(.3, .5, .3)) * vec3(1.05, 1.12, 1.4), pale);
  light = mix(light, albedo * 1.6 / skyLight.w, shapeTurnGlow.z);
  color = Output(light, place, tint.a * inside);
  if (color.a < .004) discard;
}
