/*
 * Surrounds a poisoned body with three circling sheets of vapour and a stream of bubbles. The rig
 * starts hidden, and its pose runs only while the owner keeps the group visible. Clouds and
 * bubbles are placed from the time and their index alone, so no state is carried between frames.
 */
import { PlaneGeometry, type Sprite } from 'three';
import { createRigSprite } from '#client/effects/status/legible';
import {
  createHiddenPartRig,
  createPiece,
  type PartRig,
  putOnCircle,
  resize,
  several,
} from '#client/effects/status/part-rig';
import { DISC_GLSL } from '#client/effects/toolkit/disc-materials';
import { createEffectMaterial, STATUS_LIGHTS } from '#client/effects/toolkit/effect-material';
import { TURN } from '#core/kernel/geometry';

const { PI, sin } = Math;
const BUBBLES = 9;
/** Share of its path after which a bubble swells and bursts. */
const BURSTING = 0.84;

/** Green vapour around the body, with rising bubbles. */
export function createPoisonBodyRig(radiusM = 0.42): PartRig {
  const quad = new PlaneGeometry(0.62, 0.62);
  // The clouds share one quad but not a material, because `uSeed` shifts the noise by 0, 0.37 and
  // 0.74 to make each look different.
  const clouds = several(3, (k) => {
    const vapour = createEffectMaterial({
      name: 'PoisonCloud',
      uniforms: { uTime: 0, uSeed: 0.37 * k },
      drawing: POISON_CLOUD,
    });
    return createPiece(quad, vapour, { order: 30 });
  });
  const bubbles = several(BUBBLES, () => createRigSprite('acid_bubble', 0.085, 0.085, 0.88, 35));

  function floatBubble(bubble: Sprite, k: number, t: number): void {
    const phase = k / BUBBLES;
    // A bubble takes about 1.28 seconds to rise, and the phases spread the bubbles evenly over
    // that path.
    const risen = (0.78 * t + phase) % 1;
    const angle = TURN * phase + 0.34 * (k % 2) + 0.08 * sin(5.2 * t + 12 * phase);
    // Grows from 0.4 to 1.08 at the bursting point, then on to about 1.29 at the top. Both
    // branches give 1.08 where they meet, so the size does not jump.
    const swell =
      risen < BURSTING ? 0.4 + 0.68 * sin((PI / 2) * (risen / BURSTING)) : 1.08 + 1.3 * (risen - BURSTING);
    putOnCircle(bubble, angle, radiusM * (0.58 + 0.2 * (k % 3))).position.y = 0.44 + 1.02 * risen;
    resize(bubble, swell * (0.062 + 0.022 * (k % 3)));
    // Zero at the start and the end of the path, so the return to the bottom is not seen.
    bubble.material.opacity = risen < 0.14 ? risen / 0.14 : risen > BURSTING ? (1 - risen) / 0.16 : 0.86;
  }

  return createHiddenPartRig('vuz_poison_dot_group', [...clouds, ...bubbles], (t) => {
    for (let k = 0; k < clouds.length; k += 1) {
      const angle = (TURN * k) / 3 + (k % 2 === 0 ? 0.55 : -0.45) * t;
      const cloud = putOnCircle(clouds[k]!, angle, 0.48 * radiusM);
      cloud.position.y = 0.76 + 0.15 * k + 0.06 * sin(2.4 * t + k);
      // Turns the quad's front outward. At angle 0 the cloud lies on +x, and a quarter turn about
      // y points its +z side there.
      cloud.rotation.y = PI / 2 - angle;
      cloud.material.uniforms.uTime.value = t;
    }
    for (let k = 0; k < BUBBLES; k += 1) floatBubble(bubbles[k]!, k, t);
  });
}

/**
 * Set when the module loads, so the rig function above must not be called before that has
 * finished.
 */
const POISON_CLOUD = STATUS_LIGHTS.add(/* glsl */ `
uniform float uSeed;
void main() {${DISC_GLSL}
  float waver = texture2D(uNoiseTex, 0.5 * vUv + vec2(uSeed, -0.38 * uTime)).r;
  float fine = texture2D(uNoiseTex, 0.9 * vUv + vec2(0.11 * uTime, uSeed)).a;
  float cloud = fall(0.45, 0.95, r + 0.6 * (waver - 0.5)) * fall(0.85, 1.0, r) * (0.8 + 0.6 * fine);
  float alpha = min(0.52, 0.44 * cloud);
  if (alpha < 0.015) discard;
  vec3 color = mix(picked(0.08, 0.5, 0.24), picked(0.52, 0.8, 0.09), unit(0.6 * fine + 0.6 * (1.0 - r)));
  paint(mix(color, picked(0.85, 0.98, 0.62), rise(0.5, 0.9, fine * (1.0 - r))), alpha, 0.84 * alpha);
}`);
