import { valueAtRank } from '#core/combat/casts';
import { noteAllySupport, recordDamageCredit } from '#core/combat/combat-credits';
import { applyCc } from '#core/combat/crowd-control-effects';
import { addShield } from '#core/combat/heals-and-shields';
import { statAtLevel } from '#core/combat/stat-growth';
import { isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { cos, sin } from '#core/kernel/deterministic-math';
import type { DamageType, PlayTeam } from '#core/model/basics';
import { type CcEntry, type CcRequest, type CcType, hasCc, rebuildCcMask } from '#core/model/crowd-control';
import type { DamageRequest } from '#core/model/damage';
import type { HeroPassive, SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

// What the skills of hand-written kits have in common: crowd control with its credit, shields, bonus damage.

export { valueAtRank };

/** Crowd control by a hero's skill; between enemy heroes it counts as harm and earns credit. */
export function applyKitCc(
  world: World,
  caster: Unit,
  target: Unit,
  request: CcRequest,
): CcEntry | undefined {
  const applied = applyCc(
    target,
    { ...request, sourceId: caster.id, sourceTeam: playTeamOf(caster) },
    world.timeSec,
  );
  if (!applied) return undefined;
  const harms = caster.kind === 'hero' && target.kind === 'hero' && caster.team !== target.team;
  if (harms && !HARMLESS_CC.has(request.type)) {
    recordDamageCredit(target, caster, 0, world.timeSec);
    world.notifyHeroHarmHero(caster, target);
  }
  return applied;
}

/** States that protect or reveal; putting one on an enemy does not count as harm. */
const HARMLESS_CC: ReadonlySet<CcType> = new Set<CcType>([
  'invulnerable',
  'untargetable',
  'stasis',
  'spell_shield',
  'stealth',
  'true_sight',
]);

/** A shield against every kind of damage, for the hero itself or the unit named. */
export function giveShield(
  world: World,
  hero: Unit,
  { key, amount, duration }: { key: string; amount: number; duration: number },
  receiver = hero,
): void {
  const { timeSec, events, tick } = world;
  addShield(hero, receiver, 'universal', amount, duration, timeSec, key, { events, tick });
}

/**
 * Damage of a skill. True when it reached the target: not on a miss, a spell shield, an invulnerable target or
 * one that this hit sent into its revive.
 */
export function strikeWithSkill(world: World, damage: Omit<DamageRequest, 'isAbility'>): boolean {
  const isImmune = hasCc(damage.target, 'invulnerable');
  const { missed, blockedBySpellShield, triggeredRevive } = world.dealDamage({ ...damage, isAbility: true });
  return !(isImmune || missed || blockedBySpellShield || triggeredRevive);
}

/** Damage of a spell that grows with ability power alone. */
export function spellDamage(
  { damages, apRatio }: { damages: readonly number[]; apRatio: number },
  rank: number,
  caster: Unit,
): number {
  return valueAtRank(damages, rank) + apRatio * caster.stats.ap;
}

/** Shows clients where a spell acts; the mark itself does nothing. */
export function markGround(
  { world, caster, angle }: SkillCommitContext,
  mark: { key: string; x: number; y: number; radius: number; durationSec: number },
): void {
  world.primitives.spawnArea(world.getPrimCtx(), {
    ...mark,
    ownerId: caster.id,
    team: caster.team,
    shape: 'circle',
    dirX: cos(angle),
    dirY: sin(angle),
    tickIntervalSec: 1,
  });
}

/** The passive of casters whose attacks carry some magic. */
export function magicOnHit({
  id,
  numbers,
}: {
  id: string;
  numbers: { damage: number; apRatio: number };
}): Pick<HeroPassive, 'onHit' | 'magicPerHit'> {
  const magicPerHit = ({ stats }: Unit): number => numbers.damage + numbers.apRatio * stats.ap;
  return {
    magicPerHit,
    onHit: (world, attacker, target) => {
      if (!isValidSkillTarget(attacker, target)) return;
      dealBonusDamage(world, attacker, target, {
        key: id,
        amount: magicPerHit(attacker),
        damageType: 'magical',
      });
    },
  };
}

/** Bonus damage that answers a hit: it sets off nothing more and never crits. */
export function dealBonusDamage(
  world: World,
  source: Unit,
  target: Unit,
  bonus: { key: string; amount: number; damageType: DamageType; label?: string },
): void {
  const { key, amount, damageType, label } = bonus;
  world.dealDamage({
    source,
    target,
    amount,
    damageType,
    isProc: true,
    canCrit: false,
    sourceKey: key,
    sourceLabel: label,
  });
}

// ---------------------------------------------------------------- slows

/** Takes away the slows that others put on the unit; it keeps the price of its own skills. */
export function cleanseNonSelfSlows(unit: Unit): void {
  removeSlows(unit, false);
}

export function removeAllSlows(unit: Unit): void {
  removeSlows(unit, true);
}

function removeSlows(unit: Unit, selfSlowsToo: boolean): void {
  let removed = false;
  for (let i = unit.ccs.length - 1; i >= 0; i--) {
    const entry = unit.ccs[i];
    if (entry?.type !== 'slow' || (entry.isSelfSlow && !selfSlowsToo)) continue;
    unit.ccs.splice(i, 1);
    removed = true;
  }
  if (!removed) return;
  rebuildCcMask(unit);
  unit.dirtyStats = true;
}

// ---------------------------------------------------------------- questions

/** Credits a hero for supporting another hero of its team; it then shares in that hero's kills. */
export function creditAllySupport(supporter: Unit, ally: Unit, timeSec: number): void {
  noteAllySupport(supporter, ally, timeSec);
}

/** Share of its health that the unit has left. */
export function healthShareOf(unit: Unit): number {
  return unit.hp / Math.max(1, unit.stats.maxHp);
}

/** The red side of a doom mode has longer ranges and larger areas. */
export function isDoomRedSide(world: World, unit: Unit): boolean {
  return world.mode.isDoomMode === true && unit.team === 'red';
}

/** Health that items, runes and buffs add to the hero's own growth. */
export function computeBonusMaxHp(unit: Unit): number {
  const { hp, hpGrowth = 0, growthCurve } = unit.baseStats;
  const own = statAtLevel(hp, hpGrowth, Math.max(1, unit.level), growthCurve);
  return Math.max(0, unit.stats.maxHp - own);
}

/** Absent for neutral units. */
export function playTeamOf(unit: Unit): PlayTeam | undefined {
  return unit.team === 'neutral' ? undefined : unit.team;
}
