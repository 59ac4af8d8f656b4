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

// Effects shared by hand-written hero kits: crowd control with credit for assists, shields, bonus damage.

export { valueAtRank };

/** Applies a skill's crowd control; between enemy heroes it counts towards kills and assists. */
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

/** Protective or revealing states, which do not count as harm when applied to an enemy. */
const HARMLESS_CC: ReadonlySet<CcType> = new Set<CcType>([
  'invulnerable',
  'untargetable',
  'stasis',
  'spell_shield',
  'stealth',
  'true_sight',
]);

/** Gives a shield against all damage to the hero itself or to the given unit. */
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
 * Deals a skill's damage. Returns false when it missed, was blocked by a spell shield, hit an invulnerable
 * target or triggered a revive.
 */
export function strikeWithSkill(world: World, damage: Omit<DamageRequest, 'isAbility'>): boolean {
  const isImmune = hasCc(damage.target, 'invulnerable');
  const { missed, blockedBySpellShield, triggeredRevive } = world.dealDamage({ ...damage, isAbility: true });
  return !(isImmune || missed || blockedBySpellShield || triggeredRevive);
}

/** Damage of a skill that scales only with ability power. */
export function spellDamage(
  { damages, apRatio }: { damages: readonly number[]; apRatio: number },
  rank: number,
  caster: Unit,
): number {
  return valueAtRank(damages, rank) + apRatio * caster.stats.ap;
}

/** Shows the area of a skill to players; it has no effect itself. */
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

/** Passive of casters whose attacks deal extra magic damage. */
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

/** Deals bonus damage in reaction to a hit; it cannot crit and triggers nothing itself. */
export function dealBonusDamage(
  world: World,
  source: Unit,
  target: Unit,
  bonus: { key: string; amount: number; damageType: DamageType },
): void {
  const { key, amount, damageType } = bonus;
  world.dealDamage({
    source,
    target,
    amount,
    damageType,
    isProc: true,
    canCrit: false,
    sourceKey: key,
  });
}

// ---------------------------------------------------------------- slows

/** Removes slows caused by others; slows that are the cost of the hero's own skills stay. */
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

// ---------------------------------------------------------------- queries

/** Records that a hero supported an ally, which counts towards assists. */
export function creditAllySupport(supporter: Unit, ally: Unit, timeSec: number): void {
  noteAllySupport(supporter, ally, timeSec);
}

/** The unit's current health as a share of its maximum. */
export function healthShareOf(unit: Unit): number {
  return unit.hp / Math.max(1, unit.stats.maxHp);
}

/** In the doom mode, everybody on the red side is stronger, and its skills reach farther. */
export function isDoomRedSide({ mode }: Pick<World, 'mode'>, { team }: Unit): boolean {
  return mode.isDoomMode && team === 'red';
}

/** Maximum health from items, runes and buffs, beyond the hero's own growth. */
export function computeBonusMaxHp(unit: Unit): number {
  const { hp, hpGrowth = 0, growthCurve } = unit.baseStats;
  const own = statAtLevel(hp, hpGrowth, Math.max(1, unit.level), growthCurve);
  return Math.max(0, unit.stats.maxHp - own);
}

/** Absent for neutral units. */
export function playTeamOf(unit: Unit): PlayTeam | undefined {
  return unit.team === 'neutral' ? undefined : unit.team;
}
