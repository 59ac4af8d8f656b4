/*
 * Draws a hero's emblem as one flat quad whose fragment shader calculates the figure from the
 * distance and angle to the middle. spawnCastEmblem takes a piece from the stage and writes the
 * hero's colours and figure number into its uniforms; from then on the pose function of
 * CAST_EMBLEM only ages the material. The list of families and the branches of depthAt in the
 * shader depend on each other's order and must be changed together.
 */
import { type BufferGeometry, Color, Mesh } from 'three';
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { recolor, setLife } from '#client/effects/system/pooled-shapes';
import { SHAPES } from '#client/effects/system/shared-shapes';
import { DISC_GLSL } from '#client/effects/toolkit/disc-materials';
import { createEffectMaterial } from '#client/effects/toolkit/effect-material';
import type { Vec2 } from '#core/model/basics';

/** In the order of the shader's figures; any other family gets the sun. */
const FIGURES = ['frost', 'thunder', 'flame', 'ink', 'hurricane', 'bone'];
/**
 * Seconds. The shader states its fading in shares of uProgress instead: the middle burns away
 * between 0.25 and 0.7, the rim between 0.55 and 1.
 */
const LIFE_SEC = 0.9;

/**
 * Stamps the figure of a hero's family on the ground that a skill has struck, at its full size from the first frame.
 * Six heroes cast in nearly the same cyan: it is the figure that tells them apart.
 */
export function spawnCastEmblem(
  stage: EffectStage,
  heroId: string,
  { x, y }: Vec2,
  radiusCore: number,
): void {
  const { color, secondaryColor, morphology } = getHeroVfxProfile(heroId);
  // The piece comes from a pool and may have served another hero, so place, size, colours and
  // figure are all written anew below.
  const { root } = stage.take(CAST_EMBLEM, LIFE_SEC);
  groundPoint(x, y, 0.05, root.position);
  // A radius of 250 gives a scale of 2.5.
  root.scale.setScalar(radiusCore / 100);
  recolor(root.material, color, 0.92);
  root.material.uniforms.uAccent.value.setHex(secondaryColor);
  // An unlisted family gives -1, which the shader's first test (below -0.5) turns into the sun.
  // "ink" gives 3 and is caught by the test below 3.5. The limits lie halfway between the numbers,
  // so the comparison of floats leaves no doubt.
  root.material.uniforms.uFigure.value = FIGURES.indexOf(morphology);
}

export const CAST_EMBLEM: EffectKind<{
  root: Mesh<BufferGeometry, ReturnType<typeof createEmblemMaterial>>;
}> = {
  spares: 8,
  // Runs when a piece is needed, not while the module loads: the shader text EMBLEM is a constant
  // further down and could not be read yet.
  create: () => ({ root: ordered(new Mesh(SHAPES.decalQuadGeo, createEmblemMaterial()), 15) }),
  // Place and scale stay as spawnCastEmblem set them.
  pose: ({ root, age }, t) => setLife(root.material, t, age),
};

function createEmblemMaterial() {
  // New colours for every material, so that emblems of different heroes can be on the ground
  // together.
  const colors = { uPrimary: new Color(), uAccent: new Color(), uDeep: new Color() };
  return createEffectMaterial({
    name: 'CastEmblem',
    uniforms: { ...colors, uFigure: 0, uOpacity: 1, uProgress: 0 },
    fragment: EMBLEM,
    isOnGround: true,
  });
}

/** A figure answers how deep a place lies within it, in radii. */
const EMBLEM = /* glsl */ `
float zigzag(float x) { return abs(2.0 * fract(x) - 1.0); }
// How far a place is from the nearest of so many spokes.
float offSpoke(float r, float angle, float spokes) { return r * zigzag(angle * spokes / TURN + 0.5) * 0.5 * TURN / spokes; }
float frost(float r, float angle) {
  float off = offSpoke(r, angle, 6.0);
  float twigs = min(0.03 - 0.13 * zigzag((r - off) / 0.26), 0.2 * (1.1 - r) + 0.04 - off);
  return max(0.06 * (1.0 - r) - off, twigs);
}
float thunder(float r, float angle) { return 0.075 * (1.05 - r) - offSpoke(r, angle + 0.4 * zigzag(3.3 * r), 5.0); }
float flame(float r, float angle) { return 0.3 * min(0.98 - r - 0.5 * sqrt(zigzag(9.0 * (angle + 0.25 * sin(7.0 * r)) / TURN)), r - 0.3); }
float ink(float r, float angle) {
  float stroke = fract(angle / TURN + uProgress * 0.15);
  return 0.17 * sqrt(stroke) * fall(0.9, 1.0, stroke) - abs(r - 0.7) - 0.05 * (1.0 - stroke) * zigzag(19.0 * r);
}
float hurricane(float r, float angle) { return 0.5 * r * (1.0 - r) - offSpoke(r, angle + 3.2 * r - 5.0 * uProgress, 4.0); }
float bone(float r, float angle) { return min(0.2 * (r - 0.3), 0.6 * (0.95 - r)) - offSpoke(r, angle + 0.7 * r * r, 7.0); }
float sun(float r, float angle) { return max(min(0.2 * (0.95 - r) - offSpoke(r, angle, 12.0), r - 0.52), 0.035 - abs(r - 0.42)); }
float depthAt(float r, float angle) {
  if (uFigure < -0.5) return sun(r, angle);
  if (uFigure < 0.5) return frost(r, angle);
  if (uFigure < 1.5) return thunder(r, angle);
  if (uFigure < 2.5) return flame(r, angle);
  if (uFigure < 3.5) return ink(r, angle);
  return uFigure < 4.5 ? hurricane(r, angle) : bone(r, angle);
}
void main() {${DISC_GLSL}
  float depth = depthAt(r, atan(at.y, at.x));
  float figure = rise(0.0, 0.012, depth) * fall(0.94, 0.97, r);
  float rim = rise(0.965, 0.98, r);
  // It burns away from the middle, so that whoever stands there is soon seen again.
  float alpha = max(max(figure, rim), 0.2 + 0.35 * bell(depth, 0.03)) * uOpacity * fall(0.25 + 0.3 * r, 0.7 + 0.3 * r, uProgress);
  if (alpha < 0.012) discard;
  // Deeper than the hero's light, which pale stone and water would swallow.
  vec3 body = mix(uPrimary * uPrimary, uAccent * uAccent, 0.85 * rise(0.025, 0.05, depth));
  paint(mix(0.5 * uDeep, body, max(figure, rim)), alpha, alpha);
}`;
