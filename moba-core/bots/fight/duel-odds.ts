import type { FightStance } from '#core/bots/awareness/bot-memory';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { armorDamageFactor, igniteDamageAt, minionAttackDamage } from '#core/bots/fight/attack-damage';
import { KEEN_AWARENESS } from '#core/bots/fight/trade';
import { estimateSkillDamage } from '#core/bots/skills/skill-damage';
import { getKitSkillRecord } from '#core/bots/skills/skills';
import { readySpellSlot } from '#core/bots/spells/loadout-slots';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { valueAtRank } from '#core/combat/casts';
import { getShieldTotal } from '#core/combat/heals-and-shields';
import { clamp01 } from '#core/kernel/geometry';
import { isInTurretReach } from '#core/lanes/structures/turret-reach';
import { SKILL_KEYS } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * The first death decides a duel, and whoever hesitates in a fight loses it. So skilled duellists weigh who
 * would die first, and then either fight with all they have or leave.
 */
export function isKeenDuellist(world: World, tier: BotDifficultyProfile): boolean {
  return world.mode.duelWinConditions && tier.tradeAwareness >= KEEN_AWARENESS;
}

/** Odds at which a duellist begins a fight, and below which it leaves the one that it is in. */
const BEGIN = 1.35;
const STAY = 0.85;
/** During this time, duellists accept worse and worse odds, so that the duel ends. */
const PATIENT_UNTIL_SEC = 300;
const IMPATIENT_FROM_SEC = 450;
const RISK = 0.5;

export function judgeDuel(
  context: BotActionContext,
  enemy: Unit,
  stance: FightStance,
  isHit: boolean,
): FightStance {
  const waited = context.world.timeSec - PATIENT_UNTIL_SEC;
  const risk = RISK * clamp01(waited / (IMPATIENT_FROM_SEC - PATIENT_UNTIL_SEC));
  const odds = weighDuel(context, enemy);
  if (odds >= (stance === 'press' ? STAY : BEGIN) - risk) return 'press';
  if (odds >= STAY - risk) return 'even';
  return isHit ? 'flee' : 'wary';
}

/**
 * How much faster the enemy would die than the hero; 1 is even. Less cautious duellists underestimate the
 * enemy. Allocates nothing.
 */
function weighDuel(context: BotActionContext, enemy: Unit): number {
  const { hero, tier } = context;
  const own = damageOf(context, hero, enemy) / (enemy.hp + getShieldTotal(enemy));
  const theirs = damageOf(context, enemy, hero) / (hero.hp + getShieldTotal(hero));
  return own / Math.max(0.01, theirs * tier.retreatCaution);
}

const FIGHT_SEC = 5;
/** Skills that are ready by then count. */
const SOON_SEC = 2.5;
/** Shares of the possible damage that a moving opponent takes. */
const ATTACKS = 0.75;
const SKILLS = 0.7;
const MINIONS = 0.8;
const IGNITE = 0.8;
const TURRET_SHOTS = 3;

/** What a duellist, its minions and its turret can do to the other one in a short fight. */
function damageOf({ world, tier }: BotActionContext, hero: Unit, target: Unit): number {
  const { ad, as, crit, critMult } = hero.stats;
  let damage =
    ATTACKS * FIGHT_SEC * ad * as * (1 + crit * (critMult - 1)) * armorDamageFactor(hero, target) +
    MINIONS * FIGHT_SEC * minionHarm(world, target);
  let mana = hero.resourceType === 'none' ? Number.POSITIVE_INFINITY : hero.mp;
  for (let i = 0; hero.skills && i < SKILL_KEYS.length; i++) {
    const slot = SKILL_KEYS[i]!;
    const skill = hero.skills[slot];
    const cost = valueAtRank(skill.def.cost, skill.rank);
    if (skill.rank === 0 || skill.cooldownRemaining > SOON_SEC || cost > mana) continue;
    mana -= cost;
    damage += SKILLS * estimateSkillDamage(hero, target, skill, getKitSkillRecord(hero, slot), tier);
  }
  if (readySpellSlot(hero, 's_ignite') >= 0) damage += IGNITE * igniteDamageAt(hero.level);
  for (let i = 0; i < world.allStructures.length; i++) {
    const turret = world.allStructures[i]!;
    if (turret.kind !== 'turret' || !turret.alive || turret.team !== hero.team) continue;
    if (isInTurretReach(turret, target)) damage += TURRET_SHOTS * turret.stats.ad;
  }
  return damage;
}

const HELP_RADIUS = 600;

/** Damage per second of the minions that would defend their hero against this one. */
function minionHarm({ spatialHash, ai }: BotActionContext['world'], target: Unit): number {
  const around = ai.spatialScratch;
  const count = spatialHash.queryRadius(target.x, target.y, HELP_RADIUS, around);
  let harm = 0;
  for (let i = 0; i < count; i++) {
    const minion = around[i]!;
    if (minion.kind !== 'minion' || !minion.alive || minion.team === target.team) continue;
    harm += minionAttackDamage(minion, target) * minion.stats.as;
  }
  return harm;
}
