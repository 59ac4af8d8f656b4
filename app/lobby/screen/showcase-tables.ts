import type { ControlMode } from '#app/settings/client-settings';

const OPENING_CLIPS = ['cast_q', 'cast_w', 'cast_e', 'cast_r', 'attack5', 'dash', 'attack1'];

/** What the lobby's showcase button steps through, on a desktop and on a phone. */
export const SHOWCASE_CLIPS = [...OPENING_CLIPS, 'dance', 'salute', 'cheer', 'victory', 'recall', 'idle'];
export const SHOWCASE_CLIPS_FULL = [
  ...OPENING_CLIPS,
  ...['attack2', 'attack3', 'attack4', 'cast1', 'cast2'],
  ...['dance', 'salute', 'cheer', 'taunt', 'victory', 'recall', 'idle'],
];

/** The clip after the present one that the model has; all count while it is known to have none of them. */
export function nextShowcaseClip(
  cycle: readonly string[],
  present?: string,
  ofModel?: readonly string[],
): string {
  const known = cycle.filter((clip) => ofModel?.includes(clip));
  const playable = known.length > 0 ? known : cycle;
  return playable[(playable.indexOf(present ?? '') + 1) % playable.length]!;
}

/** How long a hero is shown before the next comes by itself, and in what steps that is counted. */
export const SHOWCASE_ADVANCE_MS: Record<ControlMode, number> = { pc: 12_000, mobile: 10_000 };
export const SHOWCASE_STEP_MS = 100;
