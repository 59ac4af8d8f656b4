/*
 * Gives a bot two ways to check a place it cannot see. Skills recognised as scouting skills are
 * tried first, and each attempt with a known outcome goes to telemetry. If none is cast, an
 * ordinary aimed skill may be fired at the place instead, under stricter limits on distance and
 * mana and without a scouting record. Both ways end in the guarded casts, so a refusal there
 * counts as no cast.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { manaRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { castDirectionalSkill, castPointSkill } from '#core/bots/skills/guarded-casts';
import { isScoutingSkillId, isSkillReady, skillCastRange } from '#core/bots/skills/skills';
import { dist } from '#core/kernel/geometry';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { ScoutingOutcome } from '#core/match-facts/telemetry-records';
import type { SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * Differs from the probing order, which starts with Q.
 */
const SCOUTING_ORDER: readonly SkillKey[] = ['E', 'W', 'Q'];
const PROBING_ORDER: readonly SkillKey[] = ['Q', 'W', 'E'];
const FARTHEST_SCOUT = 5200;
const SCOUT_MANA = 0.18;
const FARTHEST_PROBE = 1100;
const PROBE_RANGE = 1050;
const PROBE_MANA = 0.35;

/** Checks a hidden place with a skill that reveals it, or by shooting into it. */
export function castScoutingSkill(
  world: BotWorld,
  hero: Unit,
  x: number,
  y: number,
  _profile: BotDifficultyProfile,
  telemetry?: AiTelemetry,
): boolean {
  const { skills, team, autoAttack } = hero;
  // A hero in the middle of a channel, a cast or an attack windup is left alone, so scouting does
  // not interrupt it.
  if (!skills || !hero.alive || hero.channelState || hero.castState || autoAttack.phase === 'windup') {
    return false;
  }
  // Neutral units skip the vision query, so for them a place counts as unseen.
  const isSeen = team !== 'neutral' && world.vision.isPointVisibleToTeam(team, x, y);
  for (const slot of SCOUTING_ORDER) {
    if (!isScoutingSkillId(skills[slot].def.id)) continue;
    // In a visible place the skill is not cast, but the skip is still recorded for every scouting
    // skill the hero has.
    const outcome = isSeen ? 'skipped_already_covered' : scout(world, hero, slot, x, y);
    if (outcome) record(world, hero, slot, { x, y, outcome }, telemetry);
    if (outcome === 'cast') return true;
  }
  // Also reached when a scouting skill exists but is on cooldown, out of range or refused.
  return !isSeen && probe(world, hero, x, y);
}

/** Undefined if the cast was refused. */
function scout(
  world: BotWorld,
  hero: Unit,
  slot: SkillKey,
  x: number,
  y: number,
): ScoutingOutcome | undefined {
  const skill = hero.skills![slot];
  if (skill.rank <= 0) return 'skipped_not_learned';
  // Reported for any reason that makes the skill unready, not just a cooldown. Testing the rank
  // first keeps unlearned skills apart.
  if (!isSkillReady(world, hero, slot)) return 'skipped_on_cd';
  const { costType, targetType } = skill.def;
  // The reserve matters for skills that cost mana, and not at all in modes where skills are free.
  if (!world.mode.zeroSkillCost && costType === 'mana' && manaRatio(hero) < SCOUT_MANA) {
    return 'skipped_low_resource';
  }
  const isReached = dist(hero.x, hero.y, x, y) <= Math.min(FARTHEST_SCOUT, skillCastRange(skill));
  // A skill aimed at neither ground nor direction gets the same outcome, even if the place is near
  // enough.
  if (!isReached || (targetType !== 'ground' && targetType !== 'direction')) return 'skipped_out_of_range';
  return shoot(world, hero, slot, x, y) ? 'cast' : undefined;
}

/** The first damaging missile skill with enough range. */
function probe(world: BotWorld, hero: Unit, x: number, y: number): boolean {
  const distance = dist(hero.x, hero.y, x, y);
  // Probing demands 35% mana, against 18% for scouting, and does so whatever the skill costs.
  if (distance > FARTHEST_PROBE || manaRatio(hero) < PROBE_MANA) return false;
  for (const slot of PROBING_ORDER) {
    const skill = hero.skills![slot];
    const { targetType, isMobility, id } = skill.def;
    if (targetType !== 'ground' && targetType !== 'direction') continue;
    if (isMobility || isScoutingSkillId(id) || !isSkillReady(world, hero, slot)) continue;
    // The first suitable skill decides: if its cast is refused, later slots are not tried.
    if (distance <= Math.min(PROBE_RANGE, skillCastRange(skill))) return shoot(world, hero, slot, x, y);
  }
  return false;
}

/**
 * No target is passed on, so after a directional shot a visible enemy near the point is looked up
 * for the dodge record.
 */
function shoot(world: BotWorld, hero: Unit, slot: SkillKey, x: number, y: number): boolean {
  return hero.skills![slot].def.targetType === 'ground'
    ? castPointSkill(world, hero, slot, x, y)
    : castDirectionalSkill(world, hero, slot, x, y);
}

function record(
  { tick, timeSec }: World,
  { id, heroId = '', skills }: Unit,
  slot: SkillKey,
  { x, y, outcome }: { x: number; y: number; outcome: ScoutingOutcome },
  telemetry: AiTelemetry | undefined,
): void {
  // Positions are rounded to whole units with halves going up: 2.5 becomes 3 and -2.5 becomes -2.
  telemetry?.recordScouting({
    tick,
    timeSec,
    unitId: id,
    heroId,
    skillId: skills![slot].def.id,
    targetX: Math.floor(x + 0.5),
    targetY: Math.floor(y + 0.5),
    outcome,
  });
}
