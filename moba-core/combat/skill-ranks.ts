import { ULTIMATE_SLOT } from '#core/model/unit-command';

export const ULTIMATE_LEVEL = 6;
/** First hero levels of the ultimate's ranks. */
export const ULTIMATE_LEVELS: readonly number[] = [ULTIMATE_LEVEL, 11, 16];
const BASIC_SKILL_RANKS = 5;

/**
 * Whether a hero of this level may learn the next rank of the skill in `slot` (0 to 3 for Q, W, E, R):
 * the ultimate at levels 6, 11 and 16, the others one rank every second level from level 1 on.
 */
export function canRankUpSkill(
  heroLevel: number,
  slot: number,
  rank: number,
  maxRank = slot === ULTIMATE_SLOT ? ULTIMATE_LEVELS.length : BASIC_SKILL_RANKS,
): boolean {
  if (rank >= maxRank) return false;
  if (slot === ULTIMATE_SLOT) return heroLevel >= (ULTIMATE_LEVELS[rank] ?? Number.POSITIVE_INFINITY);
  return rank + 1 <= Math.min(BASIC_SKILL_RANKS, Math.ceil(heroLevel / 2));
}
