/*
 * Shows where an order landed by pairing a short-lived ground marker with a burst of sparks. The
 * stage hands out the marker, which the functions place and scale on each use, while the sparks
 * depend on particles being available near that spot. Looks and marker kinds are built once while
 * the module loads, so a call only picks one and positions it.
 */
import { type BufferGeometry, Mesh, type ShaderMaterial } from 'three';
import { type Mote, RING, recipe, spark, star, WHITE } from '#client/effects/particles/burst-recipe';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { setLife } from '#client/effects/system/pooled-shapes';
import { SHAPES } from '#client/effects/system/shared-shapes';
import {
  createAttackTargetPulseMaterial,
  createMoveOrderPingMaterial,
} from '#client/effects/toolkit/command-markers';

/** Marks on the ground that confirm the player's orders. */

export function spawnMoveOrderPing(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  isAttackMove = false,
): void {
  const { marker, sparks } = isAttackMove ? ATTACK_MOVE : MOVE;
  const { x, y, z } = groundPoint(coreX, coreY);
  const { root } = stage.take(marker, 0.36);
  root.position.set(x, y + 0.065, z);
  root.scale.setScalar(1.55 / 2);
  // The marker is already placed by now, so a missing particle system costs only the sparks.
  stage.particlesNear(x, z)?.at(x, y, z).play(sparks);
}

export function spawnAttackTargetPulse(
  stage: EffectStage,
  coreX: number,
  coreY: number,
  radiusCore = 65,
): void {
  // Map units become metres at 100 to 1, with a floor that keeps small targets readable: the
  // default 65 gives 0.65 and is raised to 0.72, while 78 gives 0.78.
  const radiusM = Math.max(0.72, radiusCore / 100);
  const { x, y, z } = groundPoint(coreX, coreY);
  const { root } = stage.take(TARGET_PULSE, 0.32);
  root.position.set(x, y + 0.07, z);
  root.scale.setScalar((2.75 * radiusM) / 2);
  stage.particlesNear(x, z)?.at(x, y, z).scaled(radiusM).play(TARGET_SPARKS);
}

/**
 * Must stand above the looks below, because moveLook and TARGET_SPARKS spread it while the module
 * loads. The added eighth of a turn moves the motes off the angles RING gives.
 */
const DIAGONALS = { count: 4, angle: (mote: Mote) => RING(mote) + Math.PI / 4, sizeEnd: 0.03, opacity: 0.94 };

const MOVE = moveLook(0x10d478, 0xd1fae5, 3.4);
const ATTACK_MOVE = moveLook(0xef302a, 0xffd0cc, -3.4);
const TARGET_PULSE = markerKind(31, createAttackTargetPulseMaterial);
const TARGET_SPARKS = recipe({
  ...DIAGONALS,
  form: spark(0.88, 0.26),
  colorA: 0xdc2626,
  colorB: 0xfef08a,
  addMix: 0.42,
  life: 0.26,
  size: 0.22,
  // Follows the scale passed with the burst, so the sparks start further out around a larger
  // target: 1.15 * 0.78 is about 0.9.
  radius: ({ scale }) => 1.15 * scale,
  height: 0.16,
  out: -1.65,
  vy: 0.22,
  drag: 2.2,
});

export const MARKER_KINDS = [MOVE.marker, TARGET_PULSE];

function moveLook(colorA: number, coreHex: number, spin: number) {
  const sparks = recipe(
    {
      ...DIAGONALS,
      form: spark(0.85, 0.28),
      colorA,
      colorB: coreHex,
      addMix: 0.36,
      life: 0.28,
      size: 0.24,
      radius: 0.68,
      height: 0.14,
      out: -2.05,
      vy: 0.24,
      gravity: -1.6,
    },
    {
      form: star(spin),
      colorA,
      colorB: WHITE,
      opacity: 0.92,
      addMix: 0.44,
      life: 0.24,
      size: 0.28,
      sizeEnd: 0.04,
      height: 0.18,
      vy: 0.72,
    },
  );
  return { marker: markerKind(30, () => createMoveOrderPingMaterial(colorA, coreHex)), sparks };
}

function markerKind(
  renderOrder: number,
  createMaterial: () => ShaderMaterial,
): EffectKind<{ root: Mesh<BufferGeometry, ShaderMaterial> }> {
  return {
    spares: 4,
    // The quad is shared, but each marker needs its own material, since pose writes that marker's
    // progress into it every frame.
    create: () => ({ root: ordered(new Mesh(SHAPES.decalQuadGeo, createMaterial()), renderOrder) }),
    pose: ({ root, age }, t) => setLife(root.material, t, age),
  };
}
