/*
 * Counts, checks and spends a character's skill points. The points are not stored: they result
 * from the level minus the sum of all ranks, so the two can never drift apart. Every change goes
 * through levelCharacterSkill, which needs a free point and a level that permits the next rank.
 * WorldCharacter is imported only as a type, because world-character itself imports functions from
 * here.
 */
import type { WorldCharacter } from '#adventure/world/characters/world-character';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { BotHeroProfiles } from '#core/heroes/profiles/bot-hero-profiles';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';

type Learner = Pick<WorldCharacter, 'heroId' | 'level' | 'skillRanks'>;

export function perSkill<Value>(of: (key: SkillKey) => Value): Record<SkillKey, Value> {
  return { Q: of('Q'), W: of('W'), E: of('E'), R: of('R') };
}

export function spentSkillPoints(skillRanks: Learner['skillRanks']): number {
  return skillRanks.Q + skillRanks.W + skillRanks.E + skillRanks.R;
}

export function unspentSkillPoints({ level, skillRanks }: Omit<Learner, 'heroId'>): number {
  // At level 3 with two ranks, one point is free. More ranks than levels give 0, not a negative
  // number.
  return Math.max(0, level - spentSkillPoints(skillRanks));
}

/** Whether the hero's level allows the next rank, regardless of skill points. */
export function levelAllowsRank({ heroId, level, skillRanks }: Learner, key: SkillKey): boolean {
  // For a hero missing from the registry, maxRank is undefined and the decision is left to
  // canRankUpSkill.
  const maxRank = sharedHeroRegistry.get(heroId)?.skills[key].maxRank;
  return canRankUpSkill(level, SKILL_KEYS.indexOf(key), skillRanks[key], maxRank);
}

export function canLevelCharacterSkill(character: Learner, key: SkillKey): boolean {
  return unspentSkillPoints(character) > 0 && levelAllowsRank(character, key);
}

export function levelCharacterSkill(
  character: WorldCharacter,
  key: SkillKey,
  nowMs = character.updatedAt,
): boolean {
  // A refused upgrade leaves ranks and timestamp untouched.
  if (!canLevelCharacterSkill(character, key)) return false;
  character.skillRanks[key]++;
  character.updatedAt = nowMs;
  return true;
}

/** Spends all skill points, first on the ultimate. Returns the improved skills in order. */
export function autoSpendSkillPoints(character: WorldCharacter, nowMs = character.updatedAt): SkillKey[] {
  const preference: SkillKey[] = [
    'R',
    ...(BotHeroProfiles.get(character.heroId)?.skillOrder ?? []),
    ...SKILL_KEYS,
  ];
  const raised: SkillKey[] = [];
  for (;;) {
    // The search itself does the upgrade: find stops at the first skill that could be raised. Each
    // round starts again at R and uses up one point, so the loop ends when no points are left or
    // no skill may be raised.
    const key = preference.find((candidate) => levelCharacterSkill(character, candidate, nowMs));
    if (!key) return raised;
    raised.push(key);
  }
}
