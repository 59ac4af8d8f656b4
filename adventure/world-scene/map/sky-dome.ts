/*
 * Makes the sky: a sphere seen from inside, shaded from the horizon colour up to the top colour,
 * with a glow round a fixed sun direction.
 */
import { BackSide, Color, type ColorRepresentation, Mesh, ShaderMaterial, SphereGeometry } from 'three';

export function createSkyDome(top: ColorRepresentation, horizon: ColorRepresentation, radius: number): Mesh {
  const material = new ShaderMaterial({
    uniforms: { uTop: { value: new Color(top) }, uHorizon: { value: new Color(horizon) } },
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    side: BackSide,
    depthWrite: false,
  });
  const dome = new Mesh(new SphereGeometry(radius, 32, 18), material);
  dome.name = 'MmoSkyDome';
  // Drawn before other opaque things and without writing depth, so whatever comes later paints
  // over it.
  dome.renderOrder = -10;
  return dome;
}

const VERTEX = /* glsl */ `
varying vec3 vDirection;
void main() {
  vDirection = position;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

/**
 * At d.y = 0, 0.14 to the power 0.62 mixes in about 30 % of the top colour; below d.y = -0.16 the
 * gradient is pure horizon colour.
 */
const FRAGMENT = /* glsl */ `
uniform vec3 uTop;
uniform vec3 uHorizon;
varying vec3 vDirection;
void main() {
  vec3 d = normalize(vDirection);
  vec3 color = mix(uHorizon, uTop, pow(clamp(0.88 * d.y + 0.14, 0.0, 1.0), 0.62));
  float sun = max(0.0, dot(d, normalize(vec3(-0.45, 0.72, 0.52))));
  color += vec3(1.0, 0.95, 0.82) * (0.24 * pow(sun, 18.0) + 0.55 * pow(sun, 180.0));
  gl_FragColor = vec4(color, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
}`;
