/*
 * Animates five snowflake sprites that loop backwards from a unit, each with its own offset in
 * time, and computes everything from the clock alone, so no state is kept between frames.
 */
import { createRigSprite } from '#client/effects/status/legible';
import { createHiddenPartRig, type PartRig, resize } from '#client/effects/status/part-rig';

/**
 * The phases are a fifth of a loop apart, so that the flakes are spread evenly over time.
 */
const FLAKES = [
  { side: -0.17, back: 0.18, span: 0.44, height: 0.09, size: 0.145, phase: 0, spin: 1 },
  { side: 0.16, back: 0.2, span: 0.46, height: 0.12, size: 0.135, phase: 0.2, spin: -1 },
  { side: -0.05, back: 0.22, span: 0.48, height: 0.1, size: 0.155, phase: 0.4, spin: 1 },
  { side: 0.19, back: 0.17, span: 0.42, height: 0.14, size: 0.125, phase: 0.6, spin: -1 },
  { side: -0.14, back: 0.21, span: 0.45, height: 0.11, size: 0.14, phase: 0.8, spin: 1 },
] as const;

/** Snowflakes that drift back from the feet of a slowed unit. */
export function createSlowFrostRig(sizeM = 0.68): PartRig {
  const reach = Math.max(0.75, sizeM / 0.68);
  const sprites = FLAKES.map(({ size }) => createRigSprite('snowflake', size, size, 0.9, 33));

  return createHiddenPartRig('vuz_slow_frost_group', sprites, (t) => {
    for (let k = 0; k < sprites.length; k += 1) {
      const { side, back, span, height, size, phase, spin } = FLAKES[k]!;
      const sprite = sprites[k]!;
      // Runs from 0 to 1 in about 1.39 seconds. With a phase of 0.6, it is 0.32 at second 1.
      const drifted = (0.72 * t + phase) % 1;
      // Zero at both ends of the loop, so that a flake is invisible when it jumps back to its
      // start.
      const swell = Math.sin(Math.PI * drifted);
      const sway = 0.045 * Math.sin(2.5 * t + 6.28 * phase);
      resize(sprite, size * (0.72 + 0.34 * swell));
      sprite.position.set(reach * (side + sway), height + 0.17 * swell, -reach * (back + drifted * span));
      sprite.material.opacity = 0.9 * swell;
      sprite.material.rotation = 1.2 * t * spin + 6.28 * phase;
    }
  });
}
