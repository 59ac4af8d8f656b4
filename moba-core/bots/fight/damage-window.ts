/*
 * Adds up what basic attacks, Ignite and skills could do to a target in a short window. Attacks
 * and Ignite are estimated here from the distance, while skills are left to the cast planner,
 * which receives its input through one reused record. The sum is not limited to the target's
 * health.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { armorDamageFactor, igniteDamageAt } from '#core/bots/fight/attack-damage';
import { estimateBurstDamage } from '#core/bots/skills/cast-planning';
import { isHurtable } from '#core/bots/skills/crowd-control';
import { isReady } from '#core/bots/spells/loadout-slots';
import { alwaysHappens, type BotCombatContext } from '#core/bots/turn/bot-contexts';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

const WINDOW_SEC = 2.1;
const MOST_ATTACKS = 4;

/**
 * Damage that one unit can deal to another in the next two seconds. Runs several times for each evaluated
 * fight.
 */
export function estimateAttackDamageWindow(
  world: BotWorld,
  attacker: Unit,
  target: Unit,
  attackerAllies: readonly Unit[],
  attackerEnemies: readonly Unit[],
  profile: BotDifficultyProfile,
  tactical?: TacticalMap,
): number {
  if (!attacker.alive || !isHurtable(target)) return 0;
  const distance = dist(attacker.x, attacker.y, target.x, target.y);
  return (
    attackDamage(attacker, target, distance) +
    igniteDamage(attacker, target, distance) +
    skillDamage(world, attacker, target, attackerAllies, attackerEnemies, profile, tactical)
  );
}

/**
 * Counts fractions of attacks. A gap of 210 at speed 350 takes 0.6 seconds, so 1.5 attacks per
 * second give 1.5 * 1.5 = 2.25 attacks.
 */
function attackDamage(attacker: Unit, target: Unit, distance: number): number {
  const { range, ms, ad, as, crit, critMult } = attacker.stats;
  const approachSec = Math.max(0, distance - range - attacker.radius - target.radius) / Math.max(1, ms);
  // The cooldown runs down during the approach, so the longer of the two counts, not their sum.
  const delaySec = Math.max(approachSec, attacker.autoAttack.cooldownRemaining);
  // The limit matters for fast attackers: 2.5 attacks per second without delay would give 5.25,
  // but 4 are counted.
  const attacks = Math.min(MOST_ATTACKS, as * Math.max(0, WINDOW_SEC - delaySec));
  // Critical strikes count at their average: a chance of 0.2 with a multiplier of 2 raises damage
  // by 20 percent.
  return ad * attacks * (1 + crit * (critMult - 1)) * armorDamageFactor(attacker, target);
}

const IGNITE_RANGE = 600;
/**
 * Ignite also reduces healing, but its target may cleanse it or leave the fight, so only this share is
 * counted.
 */
const IGNITE_SHARE = 0.7;

/**
 * Units without spells add nothing, and neither do targets other than heroes.
 */
function igniteDamage({ spells, level }: Unit, target: Unit, distance: number): number {
  if (!spells || distance > IGNITE_RANGE || target.kind !== 'hero') return 0;
  for (let i = 0; i < spells.length; i++) {
    const spell = spells[i]!;
    if (spell.spellId === 's_ignite' && isReady(spell)) return igniteDamageAt(level) * IGNITE_SHARE;
  }
  return 0;
}

/** Shared record for planning casts. */
const fight: { -readonly [Key in keyof BotCombatContext]?: BotCombatContext[Key] } = {
  takeover: false,
  combo: { activeKey: null, step: 0, targetId: null, startedAt: 0, expiresAt: 0 },
  rollChance: alwaysHappens,
};

/**
 * Overwrites the shared record on each call, so nobody may keep it or start another estimate while
 * one is running. Anything else the planner needs must be set here or in the record's initial
 * value, because the cast hides absent fields from the type checker.
 */
function skillDamage(
  world: BotWorld,
  attacker: Unit,
  target: Unit,
  allies: readonly Unit[],
  enemies: readonly Unit[],
  profile: BotDifficultyProfile,
  tactical: TacticalMap | undefined,
): number {
  fight.world = world;
  fight.hero = attacker;
  fight.target = target;
  fight.allies = allies;
  fight.visibleEnemies = enemies;
  fight.tier = profile;
  // Assigned even when undefined; otherwise the map of an earlier call would remain.
  fight.tactical = tactical;
  return estimateBurstDamage(fight as BotCombatContext);
}
