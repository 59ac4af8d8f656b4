/*
 * Samples a performance at even steps into flat lists of values: one translation for the hips and
 * a rotation for each bone solved.
 */
import type { ModelClip } from '../../files/glb-writer';
import { range } from '../../modelling/shapes';
import type { Performance } from './performances';
import { type Rig, solvePose } from './pose-solver';

/** Converts a performance into the rotations of a rig's bones. */
export function bake(
  rig: Rig,
  { duration, framesPerSec, at }: Performance,
  scale: number,
): ModelClip['tracks'] {
  const steps = Math.ceil(duration * framesPerSec);
  // One frame more than steps, so both ends are sampled: 0.8 seconds at 36 per second give 29
  // steps and 30 frames.
  const frames = range(steps + 1).map((frame) => solvePose(rig, at((duration * frame) / steps)));
  // The first frame names the bones, so later frames must solve the same ones.
  const rotations = [...frames[0]!.rotations.keys()].map((bone) => ({
    bone,
    path: 'rotation' as const,
    values: frames.flatMap((frame) => frame.rotations.get(bone)!.normalize().toArray()),
  }));
  return [
    {
      bone: 'Hips',
      path: 'translation',
      values: frames.flatMap(({ hips }) => hips.multiplyScalar(scale).toArray()),
    },
    ...rotations,
  ];
}
