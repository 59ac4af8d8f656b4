/*
 * Turns a skill's data record into the function that runs when the skill commits. That function
 * bundles the commit context with precomputed damage and radius into one cast object, which the
 * steps after it share. Dashes, missiles and delayed areas keep this object in their callbacks, so
 * a late hit uses the numbers of the commit but looks at where units are at that later moment.
 * Strikes on enemies from every behaviour end in the same routine, which deals damage first and
 * applies crowd control after it. The clamping helpers for radius, reach and width are exported,
 * so other modules can use the same limits.
 */
import { valueAtRank } from '#core/combat/casts';
import { addShield, applyHeal } from '#core/combat/heals-and-shields';
import { addBuffEntry } from '#core/combat/unit-loadout';
import { SKILL_SHIELD_SEC, type SkillData } from '#core/heroes/data/hero-data';
import { isHeldInPlace, isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { applySkillDataCc } from '#core/heroes/skills/skill-hit-effects';
import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { SkillCommitContext, SkillDefinition } from '#core/model/hero-definition';
import { GLOBAL_RANGE } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';

/*
 * Executes skills described as data: first their effects on the caster and allies, then one of a fixed set
 * of behaviours. Damage is calculated when the skill commits, even if it hits later.
 */

export const DEFAULT_SKILL_SPEED = 1500;
/**
 * Upper limit for a missile's travel, so that skills with a huge range still end somewhere.
 */
const MAX_MISSILE_DIST = 22000;
/** Areas with a shorter delay hit immediately. */
const MIN_DELAY_SEC = 0.05;
/** Buffs of the factory take their ids from these offsets. */
const HASTE_BUFF_ID = 610000;
const ATTACK_SPEED_BUFF_ID = 611000;

/** One cast of a data-driven skill. */
interface SkillCast extends SkillCommitContext {
  key: string;
  data: SkillData;
  /**
   * Raw amount before it is handed to the world's damage handling; zero means the skill only
   * controls.
   */
  damage: number;
  /** Shown by the combat inspector; undefined when none is attached. */
  formula: string | undefined;
  /** Radius of the skill's effect. */
  radius: number;
}

/**
 * Binds the data once and returns a closure used for each cast; rank and stats are read anew at
 * every commit.
 */
export function createSkillCommit(
  key: string,
  data: SkillData,
  damages: readonly number[],
): SkillDefinition['onCommit'] {
  return (ctx) => {
    // A successful switch ends the cast, with no shield, heal, haste or strike. A hero without
    // forms goes on and ends up in the ground strike.
    if (data.behavior === 'transform' && switchForm(ctx)) return;
    const base = valueAtRank(damages, ctx.rank);
    const cast: SkillCast = {
      ...ctx,
      key,
      data,
      damage: computeDamage(data, ctx.caster, base),
      formula: ctx.world.isCombatDebugActive() ? describeDamage(data, ctx, base) : undefined,
      radius: strikeRadiusOf(data),
    };
    giveShieldAndHeal(cast);
    quickenCaster(cast);
    runBehavior(cast);
  };
}

/**
 * A missing or zero radius counts as 220, and smaller values are raised to 120: 50 gives 120, 300
 * stays 300.
 */
export function strikeRadiusOf({ radius }: SkillData): number {
  return Math.max(120, radius || 220);
}

/**
 * A missing or zero range counts as 800, and the result lies between 300 and the missile limit:
 * 200 gives 300.
 */
export function missileReachOf({ range }: SkillData): number {
  return Math.min(MAX_MISSILE_DIST, Math.max(300, range || 800));
}

/**
 * Data holds the full width, missiles need half of it: 200 gives 100. A missing width counts as 80
 * and gives 40, which is also the minimum, so a width of 0 gives 40 too.
 */
export function missileHalfWidthOf({ width }: SkillData): number {
  return Math.max(40, (width ?? 80) / 2);
}

function runBehavior(cast: SkillCast): void {
  switch (cast.data.behavior) {
    // Shield, heal and haste were already given before this switch, so nothing is left to do.
    case 'buff_heal':
    case 'passive':
      break;
    case 'sanctuary':
      healAllies(cast);
      break;
    case 'dash':
      dashAndStrike(cast);
      break;
    case 'blink_strike':
      blinkAndStrike(cast);
      break;
    case 'skillshot':
      launchMissiles(cast, [0]);
      break;
    case 'cone_volley': {
      // The angle is the full opening in degrees, so dividing by 360 both halves it and converts
      // to radians: 45 gives about 0.393, which is 22.5 degrees to each side.
      const half = ((cast.data.angle ?? 45) * Math.PI) / 360;
      launchMissiles(cast, [-half, 0, half]);
      break;
    }
    case 'targeted':
      strikeTarget(cast);
      break;
    // Takes the self-centred and delayed areas as well as any missing or unknown behaviour.
    default:
      strikeGround(cast);
  }
}

// ---------------------------------------------------------------- damage

function computeDamage(data: SkillData, caster: Unit, base: number): number {
  // With base 50, an AD ratio of 1 and 100 AD, this gives 150. The two optional ratios count as
  // zero when absent.
  const { ad, bonusAd, ap } = caster.stats;
  return (
    base +
    data.adRatio * ad +
    (data.bonusAdRatio ?? 0) * bonusAd +
    data.apRatio * ap +
    (data.armorRatio ?? 0) * bonusArmorOf(caster)
  );
}

function bonusArmorOf(unit: Unit): number {
  // Armour reduced below its base value counts as no bonus, so it cannot lower the damage.
  return Math.max(0, unit.stats.armor - unit.stats.baseArmor);
}

function describeDamage(data: SkillData, ctx: SkillCommitContext, base: number): string {
  const { stats } = ctx.caster;
  const terms = [`基础 ${base.toFixed(1)}`];
  const addTerm = (ratio: number | undefined, label: string, value: number) => {
    // Terms with a zero or missing ratio are left out. The percentage is rounded for display only.
    if (ratio) terms.push(`${Math.round(ratio * 100)}%×${label}(${value.toFixed(1)})`);
  };
  addTerm(data.adRatio, 'AD', stats.ad);
  addTerm(data.bonusAdRatio, '额外AD', stats.bonusAd);
  addTerm(data.apRatio, 'AP', stats.ap);
  addTerm(data.armorRatio, '额外护甲', bonusArmorOf(ctx.caster));
  // Uses the real calculation instead of adding up the printed terms, so rounding in the text
  // cannot distort the total.
  const damage = computeDamage(data, ctx.caster, base).toFixed(1);
  return `[${data.slot}Lv.${ctx.rank}] ${terms.join(' + ')} = ${damage}`;
}

/**
 * Skills without damage still apply their crowd control. A spell shield that blocks the damage also blocks
 * everything else.
 */
function strikeUnit(cast: SkillCast, target: Unit, isAoE: boolean): void {
  const { world, caster, key, data, damage } = cast;
  if (damage > 0) {
    const { damageType = 'none' } = data;
    // Damage needs a type here, so a missing one or 'none' is dealt as magical.
    const { blockedBySpellShield } = world.dealDamage({
      source: caster,
      target,
      amount: damage,
      damageType: damageType === 'none' ? 'magical' : damageType,
      isAbility: true,
      isAoE,
      sourceKey: key,
      rawFormula: cast.formula,
    });
    if (blockedBySpellShield) return;
  }
  // Also reached when the damage has just killed the target.
  applySkillDataCc({ world, key, data }, caster.id, target);
}

function strikeAround(cast: SkillCast, x: number, y: number): void {
  const units = cast.world.getUnits();
  // Units created by the hits themselves are not hit.
  const count = units.length;
  for (let i = 0; i < count; i++) {
    const unit = units[i];
    // The list may shrink while hits are processed, so an index can come up empty.
    if (!unit || !isStrikable(cast.caster, unit)) continue;
    // The unit's own radius counts, so touching the edge is enough: with a radius of 220, a unit
    // of radius 30 is hit up to 250 away.
    if (dist(x, y, unit.x, unit.y) <= cast.radius + unit.radius) strikeUnit(cast, unit, true);
  }
}

function isStrikable(caster: Unit, unit: Unit): boolean {
  // Traps are excluded from area strikes and targeted strikes; missiles select by their own filter
  // instead.
  return isValidSkillTarget(caster, unit) && unit.summonData?.isTrap !== true;
}

// ---------------------------------------------------------------- effects on the caster and allies

function giveShieldAndHeal(cast: SkillCast): void {
  const { world, caster, key, data } = cast;
  const { shieldAmount = 0, healAmount = 0 } = data;
  if (shieldAmount <= 0 && healAmount <= 0) return;
  const aimed = cast.targetId === undefined ? undefined : world.getUnit(cast.targetId);
  // A target that is dead, gone or on the other team is no obstacle: the caster receives the
  // effect instead.
  const receiver = aimed?.alive && aimed.team === caster.team ? aimed : caster;
  // The same AP ratio scales damage, shield and heal. A shield of 100 with ratio 0.5 and 80 AP
  // becomes 140.
  const fromPower = data.apRatio * caster.stats.ap;
  const now = world.timeSec;
  if (shieldAmount > 0) {
    const amount = shieldAmount + fromPower;
    addShield(caster, receiver, 'universal', amount, SKILL_SHIELD_SEC, now, `${key}_shield`, reportTo(cast));
  }
  if (healAmount > 0) applyHeal(caster, receiver, healAmount + fromPower, now, reportTo(cast));
}

function healAllies(cast: SkillCast): void {
  const { world, caster, data } = cast;
  if (!data.healAmount) return;
  const amount = data.healAmount + data.apRatio * caster.stats.ap;
  // A range at or above the global constant drops the distance check and reaches living allied
  // heroes anywhere.
  const isGlobal = (data.range ?? 0) >= GLOBAL_RANGE;
  for (const ally of world.getHeroes()) {
    if (!ally.alive || ally.team !== caster.team) continue;
    // Measured to the ally's centre, without the ally's radius, unlike the strikes.
    if (!isGlobal && dist(caster.x, caster.y, ally.x, ally.y) > cast.radius) continue;
    applyHeal(caster, ally, amount, world.timeSec, reportTo(cast));
  }
}

function reportTo({ world }: SkillCast) {
  return { events: world.events, tick: world.tick };
}

function quickenCaster(cast: SkillCast): void {
  const { hasteDuration = 0, hasteAmount = 0, asBoostDuration = 0, asBoostAmount = 0 } = cast.data;
  // Both duration and amount must be positive, so half-filled data gives no buff.
  if (hasteDuration > 0 && hasteAmount > 0) {
    pushCasterBuff(cast, '_haste', HASTE_BUFF_ID, hasteDuration, { msPct: hasteAmount });
  }
  if (asBoostDuration > 0 && asBoostAmount > 0) {
    pushCasterBuff(cast, '_as', ATTACK_SPEED_BUFF_ID, asBoostDuration, { as: asBoostAmount });
  }
}

/** Always adds a new entry, so repeated casts add up. */
function pushCasterBuff(
  { world, caster, key }: SkillCast,
  suffix: string,
  idOffset: number,
  duration: number,
  modifiers: StatModifiers,
): void {
  const now = world.timeSec;
  addBuffEntry(caster, {
    id: Math.floor(now * 1000) + caster.id + idOffset,
    key: key + suffix,
    sourceId: caster.id,
    appliedAt: now,
    expireAt: now + duration,
    stacks: 1,
    maxStacks: 1,
    modifiers,
  });
  // The new modifiers affect the caster's stats, so these are marked as out of date.
  caster.dirtyStats = true;
}

// ---------------------------------------------------------------- behaviours

/** Switches a hero with two forms to the other one; returns false for other heroes. */
function switchForm({ world, caster }: SkillCommitContext): boolean {
  const forms = caster.heroDef?.forms;
  if (!forms) return false;
  // Forms are taken in the order of their keys. A hero currently in neither of the first two goes
  // to the first one.
  const [first, second] = Object.keys(forms);
  if (first !== undefined && second !== undefined) {
    world.switchHeroForm(caster, caster.form === first ? second : first);
  } else {
    world.switchHeroForm(caster, caster.form === 'hammer' ? 'cannon' : 'hammer');
  }
  return true;
}

function dashAndStrike(cast: SkillCast): void {
  const { world, caster, key, data } = cast;
  const goal = destinationOf(cast);
  world.primitives.startDash(caster, {
    sourceSkillId: key,
    targetX: goal.x,
    targetY: goal.y,
    speed: data.speed ?? DEFAULT_SKILL_SPEED,
    ignoresTerrain: data.flags?.includes('ignoresTerrain') ? 'all' : 'none',
    ignoresUnitCollision: true,
    unstoppable: data.flags?.includes('unstoppable') === true,
    dashFlash: 'continue',
    // Strikes around where the caster stands on arrival, which need not be the goal.
    onArrive: () => strikeOnArrival(cast),
  });
}

function blinkAndStrike(cast: SkillCast): void {
  const { world, caster, data } = cast;
  const goal = destinationOf(cast);
  // A missing or zero range counts as 600, and shorter ones are raised to 300.
  const range = Math.max(300, data.range || 600);
  world.primitives.executeBlink(world.getPrimCtx(), caster, goal.x, goal.y, range, true);
  // No callback is needed: the strike follows directly and reads the caster's position after the
  // blink.
  strikeOnArrival(cast);
}

/** A dash skill without damage has no effect on enemies at its end. */
function strikeOnArrival(cast: SkillCast): void {
  if (cast.damage > 0) strikeAround(cast, cast.caster.x, cast.caster.y);
}

function destinationOf(cast: SkillCast): Vec2 {
  const { world, caster, data, angle } = cast;
  // A held caster gets its own position as goal, so the movement leads nowhere while the rest of
  // the skill still runs.
  if (isHeldInPlace(caster)) return { x: caster.x, y: caster.y };
  // Only a blink prefers the living target unit over the aimed point; a dash ignores it.
  if (data.behavior === 'blink_strike' && cast.targetId !== undefined) {
    const target = world.getUnit(cast.targetId);
    if (target?.alive) return { x: target.x, y: target.y };
  }
  if (cast.targetPos) return cast.targetPos;
  // Used only without an aimed point. A missing or zero range counts as 450, and 900 is cut to
  // 600.
  const range = Math.min(data.range || 450, 600);
  return { x: caster.x + cos(angle) * range, y: caster.y + sin(angle) * range };
}

/**
 * Launches one missile for each angle, relative to the aimed direction. Together they hit each unit at most
 * once.
 */
function launchMissiles(cast: SkillCast, turns: readonly number[]): void {
  const { world, caster, key, data, targetPos } = cast;
  // An aimed point takes precedence over the angle of the cast.
  const aimed = targetPos ? atan2(targetPos.y - caster.y, targetPos.x - caster.x) : cast.angle;
  // Shared by the missiles of this cast, because close to the caster their paths overlap and one
  // unit could otherwise be hit three times.
  const struck = new Set<number>();
  for (const turn of turns) {
    world.primitives.spawnMissile(world.getPrimCtx(), {
      ownerId: caster.id,
      team: caster.team,
      key,
      kind: 'line',
      x: caster.x,
      y: caster.y,
      dirX: cos(aimed + turn),
      dirY: sin(aimed + turn),
      speed: data.speed ?? DEFAULT_SKILL_SPEED,
      maxDist: missileReachOf(data),
      radius: missileHalfWidthOf(data),
      pierce: data.behavior === 'cone_volley' || data.flags?.includes('pierce') === true,
      blockable: true,
      targetFilter: 'enemy',
      onHit: (unit) => {
        if (struck.has(unit.id)) return;
        struck.add(unit.id);
        strikeUnit(cast, unit, false);
      },
    });
  }
}

function strikeTarget(cast: SkillCast): void {
  const { world, caster, data, targetId } = cast;
  // Limits only the search below; a target that was named explicitly is not checked for distance
  // here.
  const reach = data.range || 650;
  // Without a named target, the first match in hero order wins, not the nearest.
  const target =
    targetId !== undefined
      ? world.getUnit(targetId)
      : world
          .getHeroes()
          .find((hero) => isStrikable(caster, hero) && dist(caster.x, caster.y, hero.x, hero.y) <= reach);
  // Needed for named targets, which have not been checked yet and may be invalid or a trap.
  if (target && isStrikable(caster, target)) strikeUnit(cast, target, false);
}

function strikeGround(cast: SkillCast): void {
  const { world, caster, key, data, targetPos } = cast;
  // A self-centred area ignores the aimed point; the others fall back to the caster when there is
  // none.
  const centre = (data.behavior !== 'aoe_self' && targetPos) || caster;
  // Copies the coordinates, so a delayed area stays in place when the caster walks on.
  const { x, y } = centre;
  // A delay in the data of any other behaviour has no effect.
  const delaySec = data.behavior === 'aoe_delayed' ? (data.delay ?? 0) : 0;
  if (delaySec <= MIN_DELAY_SEC) {
    strikeAround(cast, x, y);
    return;
  }
  world.primitives.spawnArea(world.getPrimCtx(), {
    ownerId: caster.id,
    team: caster.team,
    key,
    shape: 'circle',
    x,
    y,
    radius: cast.radius,
    delaySec,
    durationSec: 0,
    tickIntervalSec: 1,
    targetFilter: 'enemy',
    // Units are looked up now, so whoever left the circle in time escapes and whoever entered is
    // hit.
    onExpire: () => strikeAround(cast, x, y),
  });
}
