import type { ControlMode } from '#app/settings/client-settings';

const OPENING_CLIPS = ['cast_q', 'cast_w', 'cast_e', 'cast_r', 'attack5', 'dash', 'attack1'];

/** The animations that the showcase button plays one after the other, on a desktop and on a phone. */
export const SHOWCASE_CLIPS = [...OPENING_CLIPS, 'dance', 'salute', 'cheer', 'victory', 'recall', 'idle'];
export const SHOWCASE_CLIPS_FULL = [
  ...OPENING_CLIPS,
  ...['attack2', 'attack3', 'attack4', 'cast1', 'cast2'],
  ...['dance', 'salute', 'cheer', 'taunt', 'victory', 'recall', 'idle'],
];

/** The animations that the model has. If none is known to exist, all are used. */
export function playableClips(cycle: readonly string[], ofModel?: readonly string[]): readonly string[] {
  const known = cycle.filter((clip) => ofModel?.includes(clip));
  return known.length > 0 ? known : cycle;
}

/** How long a hero is shown before the next one appears, and how often the progress is updated. */
export const SHOWCASE_ADVANCE_MS: Record<ControlMode, number> = { pc: 12_000, mobile: 10_000 };
export const SHOWCASE_STEP_MS = 100;
