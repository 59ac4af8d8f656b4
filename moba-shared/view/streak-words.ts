import type { TextPair } from '#shared/text/text-pair';

const STREAKS: readonly TextPair[] = [
  ['双杀交火', 'Double Kill'],
  ['三杀高光', 'Triple Kill!'],
  ['四杀高光', 'Quadrakill!'],
  ['五杀高光', 'Pentakill!'],
];

/** The announcement for a special kill; undefined for a normal one. */
export function streakWords(kill: { multiKill: number; isFirstBlood?: boolean }): TextPair | undefined {
  if (kill.multiKill >= 2) return STREAKS[Math.min(5, kill.multiKill) - 2];
  return kill.isFirstBlood ? ['一血爆发', 'First Blood'] : undefined;
}
