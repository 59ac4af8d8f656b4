/*
 * Turns a hero template into a full hero definition with four skills and a passive. The builder
 * looks up the class numbers once and closes over them, so each commit handler receives the same
 * read-only kit beside the cast context. A handler reads the scaling statistic at commit, computes
 * its amounts, gathers targets and sends each hit through one common strike function. Hits that
 * land report back through callbacks, and these feed the passive's stacks, which in turn
 * strengthen the hero and unlock a burst on attacks.
 */
import { formatNum } from '#core/catalogs/number-format';
import { spellPairOf } from '#core/heroes/guest-heroes/catalog-hero';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';
import {
  type TemplateKitNumbers,
  templateKitNumbersOf,
} from '#core/heroes/guest-heroes/template-kit-numbers';
import { giveBuff, stacksOf } from '#core/heroes/kits/kit-buffs';
import {
  giveShield,
  healthShareOf,
  isDoomRedSide,
  playTeamOf,
  valueAtRank,
} from '#core/heroes/kits/kit-effects';
import { isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { dist, pointBetween } from '#core/kernel/geometry';
import type { SkillKey, Vec2 } from '#core/model/basics';
import type { DamageRequest } from '#core/model/damage';
import type { HeroDefinition, SkillCommitContext, SkillDefinition } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { StatModifiers, UnitBaseStats } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';

/*
 * The complete kit of a hero without skills of its own: a piercing line, a shield that damages nearby
 * enemies, a cone that reduces resistance, a burst that stays on the ground, and a passive that builds
 * stacks with every hit. The numbers depend on the hero's class.
 */

export const TEMPLATE_KIT_CONE_HALF_ANGLE = (70 * Math.PI) / 180;

/**
 * Times are in seconds. The stacks share one timer, which every new stack restarts.
 */
const PASSIVE = { maxStacks: 6, stackSec: 5, burstRadius: 180, burstDamage: 22, burstRatio: 0.25 };
const Q = { speed: 1950, radius: 55, muzzleDist: 26, firstHeroMult: 1.25, doomRange: 100 };
/**
 * The heal lasts slightly longer than healTicks × healInterval = 3.5 seconds, so that the seventh
 * tick still falls within the buff. Change these three together, or the ticks no longer add up to
 * the whole heal.
 */
const W = {
  shieldSec: 3,
  healSec: 3.55,
  healTicks: 7,
  healInterval: 0.5,
  boostSec: 4,
  radius: 250,
  rippleRatio: 0.35,
  allyRange: 420,
};
/**
 * Within alwaysInside of the caster the angle is not checked, since the direction to a unit almost
 * on the same spot means little.
 */
const E = { alwaysInside: 25, shredSec: 4, refund: 30, doomRange: 55 };
const R = {
  aimDist: 320,
  radius: 320,
  doomRadius: 360,
  zoneSec: 3,
  zoneInterval: 0.5,
  lowHealth: 0.4,
  lowHealthMult: 1.25,
};

/**
 * What the skill handlers share for one hero. It holds no match state, so heroes built from the
 * same definition do not affect each other through it.
 */
interface TemplateKit {
  readonly template: HeroTemplate;
  readonly numbers: TemplateKitNumbers;
  /** Scales with ability power; else with bonus attack damage. */
  readonly isMagical: boolean;
}

export function buildTemplateHeroKit(template: HeroTemplate): HeroDefinition {
  const numbers = templateKitNumbersOf(template.role);
  // Settled once here, so that all skills and the passive agree on the scaling statistic.
  const kit: TemplateKit = { template, numbers, isMagical: template.damageType === 'magical' };
  const { id, qRange, eRange, rRange } = template;
  // Gives ids such as guest_q, the same strings that the handlers use as source keys of their
  // damage.
  const skill = (slot: SkillKey, rest: Omit<SkillDefinition, 'id' | 'slot' | 'name'>): SkillDefinition => ({
    id: `${id}_${slot.toLowerCase()}`,
    slot,
    name: template.skillNamesZh[slot],
    costType: 'mana',
    ...rest,
  });
  return {
    id,
    name: template.nameZh,
    title: template.titleZh,
    roles: [...template.coreRoles],
    resourceType: 'mana',
    baseStats: baseStatsOf(template),
    skills: {
      Q: skill('Q', {
        targetType: 'direction',
        castRange: qRange,
        indicator: { shape: 'line', range: qRange, width: 2 * Q.radius },
        castTime: 0.14,
        cooldown: numbers.qCd,
        cost: [35],
        flashBufferable: true,
        onCommit: (ctx) => pierceLine(kit, ctx),
      }),
      W: skill('W', {
        targetType: 'self',
        castRange: 0,
        indicator: { shape: 'selfAoe', radius: W.radius },
        castTime: 0.1,
        cooldown: numbers.wCd,
        cost: [45],
        onCommit: (ctx) => protectAndRipple(kit, ctx),
      }),
      E: skill('E', {
        targetType: 'direction',
        castRange: eRange,
        indicator: { shape: 'cone', range: eRange, coneAngleRad: 2 * TEMPLATE_KIT_CONE_HALF_ANGLE },
        castTime: 0.14,
        cooldown: numbers.eCd,
        cost: [40],
        flashBufferable: true,
        onCommit: (ctx) => shredCone(kit, ctx),
      }),
      R: skill('R', {
        targetType: 'ground',
        castRange: rRange,
        indicator: { shape: 'circle', range: rRange, radius: R.radius },
        castTime: 0.22,
        cooldown: numbers.rCd,
        cost: [100],
        maxRank: 3,
        groundPointPolicy: 'clamp',
        onCommit: (ctx) => burstGround(kit, ctx),
      }),
    },
    passive: {
      id: `${id}_p`,
      name: template.passiveNameZh,
      // Runs on hits of basic attacks; the skills add their stacks themselves.
      onHit: (world, attacker, target) => feedPassive(kit, world, attacker, target),
    },
    defaultSpells: spellPairOf(template.build),
  };
}

function baseStatsOf({ stats, ...template }: HeroTemplate): UnitBaseStats {
  // Mostly a renaming of fields. Attack speed growth changes from percent to a fraction, so 2
  // becomes 0.02, and the wider body needs a height above 2, with exactly 2 still getting the
  // smaller one.
  return {
    hp: stats.baseHp,
    hpGrowth: stats.hpPerLevel,
    mp: stats.baseMana,
    mpGrowth: stats.manaPerLevel,
    hpRegen5: stats.hpRegen5,
    hpRegen5Growth: stats.hpRegen5PerLevel,
    mpRegen5: stats.mpRegen5,
    mpRegen5Growth: stats.mpRegen5PerLevel,
    ad: stats.baseAd,
    adGrowth: stats.adPerLevel,
    as: stats.baseAs,
    asGrowth: stats.asGrowthPct / 100,
    armor: stats.baseArmor,
    armorGrowth: stats.armorPerLevel,
    mr: stats.baseMr,
    mrGrowth: stats.mrPerLevel,
    ms: stats.moveSpeed,
    range: template.attackRange,
    rangeType: template.rangeType,
    projectileSpeed: stats.projectileSpeed,
    attackWindupPct: 0.2,
    collisionRadius: template.targetHeightM > 2 ? 70 : 62,
    terrainRadius: 32,
    visionRadius: 1350,
    growthCurve: 'nonlinear',
  };
}

/** The statistic that the whole kit scales with. */
export function getSkillScalingStat(unit: Unit, isMagical: boolean): number {
  // Cut off at zero, so that a negative statistic cannot pull damage, shields or heals below their
  // base values.
  return Math.max(0, isMagical ? unit.stats.ap : unit.stats.bonusAd);
}

/** The turn from one angle to another, between minus and plus half a circle. */
export function angleDelta(from: number, to: number): number {
  // Without the wrap, two directions on either side of the half-circle mark would look far apart:
  // from 170 to -170 degrees the raw difference is -340, which becomes 20.
  let delta = to - from;
  while (delta > Math.PI) delta -= 2 * Math.PI;
  while (delta < -Math.PI) delta += 2 * Math.PI;
  return delta;
}

// ---------------------------------------------------------------- Q

function pierceLine(kit: TemplateKit, ctx: SkillCommitContext): void {
  const { world, caster, rank, angle } = ctx;
  const { template, numbers } = kit;
  // Read when the skill is committed, so a change in the statistic while the missile flies does
  // not alter its damage.
  const scaling = getSkillScalingStat(caster, kit.isMagical);
  const base = valueAtRank(numbers.qDmg, rank);
  const damage = base + numbers.qRatio * scaling;
  // Both flags belong to a single cast and are shared by all hits of its missile.
  let hasHitHero = false;
  let hasLanded = false;
  world.primitives.spawnMissile(world.getPrimCtx(), {
    ownerId: caster.id,
    team: caster.team,
    key: `${template.id}_q_missile`,
    kind: 'line',
    x: caster.x + cos(angle) * Q.muzzleDist,
    y: caster.y + sin(angle) * Q.muzzleDist,
    dirX: cos(angle),
    dirY: sin(angle),
    speed: Q.speed,
    maxDist: template.qRange + (isDoomRedSide(world, caster) ? Q.doomRange : 0),
    radius: Q.radius,
    pierce: true,
    blockable: false,
    targetFilter: 'enemy',
    onHit: (unit) => {
      // Comes before the hero check, so that an invalid target does not use up the bonus for the
      // first hero.
      if (!isValidSkillTarget(caster, unit)) return;
      const isFirstHero = unit.kind === 'hero' && !hasHitHero;
      hasHitHero ||= isFirstHero;
      const amount = isFirstHero ? damage * Q.firstHeroMult : damage;
      const bonus = isFirstHero ? ` × ${Q.firstHeroMult} 首英雄` : '';
      const sum = `(${formatNum(base)} + ${scalingTerm(kit, numbers.qRatio, scaling)})`;
      strike(kit, ctx, unit, {
        amount,
        sourceKey: `${template.id}_q`,
        formula: () => `[Q Lv.${rank}] ${sum}${bonus} = ${formatNum(amount)}`,
        // However many units the line pierces, the cast gives one stack, on the first hit that
        // lands.
        onLanded: () => {
          if (hasLanded) return;
          hasLanded = true;
          applyTemplatePassiveStack(kit, world, caster);
        },
      });
    },
  });
}

// ---------------------------------------------------------------- W

function protectAndRipple(kit: TemplateKit, ctx: SkillCommitContext): void {
  const { world, caster, rank } = ctx;
  const { template, numbers } = kit;
  const scaling = getSkillScalingStat(caster, kit.isMagical);
  // Health beyond the base value. For a tank at rank 1 with 100 bonus attack damage and 500 bonus
  // health, the shield is 110 + 35 + 40 = 185.
  const bonusHp = Math.max(0, caster.stats.maxHp - caster.stats.baseHp);
  const shield =
    valueAtRank(numbers.wShield, rank) +
    numbers.wShieldRatio * scaling +
    numbers.wShieldBonusHpRatio * bonusHp;
  const heal = valueAtRank(numbers.wHeal, rank) + numbers.wHealRatio * scaling;

  protect(kit, ctx, caster, { shield, heal });
  giveBuff(world, caster, {
    key: `${template.id}_w_boost`,
    duration: W.boostSec,
    replaceExpire: true,
    sourceTeam: playTeamOf(caster),
    modifiers: boostOf(template, valueAtRank(numbers.wBoostPct, rank)),
  });
  // Only this class shares the skill. The ally gets the same amounts as the caster, computed from
  // the caster's statistics, but not the speed boost.
  if (template.role === '辅助') {
    const ally = weakestAllyNear(world, caster);
    if (ally) protect(kit, ctx, ally, { shield, heal });
  }

  const base = valueAtRank(numbers.wRipple, rank);
  const amount = base + W.rippleRatio * scaling;
  const formula = () =>
    `[W Lv.${rank}] 基础 ${formatNum(base)} + ${scalingTerm(kit, W.rippleRatio, scaling)} = ${formatNum(amount)}`;
  const damage = { amount, sourceKey: `${template.id}_w`, formula };
  // One stack for the whole ripple if at least one unit was hit, none if nobody stood near.
  if (strikeAll(kit, ctx, unitsAround(ctx, caster, W.radius), damage)) {
    applyTemplatePassiveStack(kit, world, caster);
  }
}

function weakestAllyNear(world: World, { id, team, x, y }: Unit): Unit | undefined {
  const isAllyNear = (hero: Unit) =>
    hero.alive && hero.team === team && hero.id !== id && dist(x, y, hero.x, hero.y) <= W.allyRange;
  const allies = world.getHeroes().filter(isAllyNear);
  // Compares the share of health and not the amount, so 500 of 1000 comes before 400 of 500. The
  // filter has made a new array, so sorting leaves the world's list alone; with no ally near, the
  // result is undefined.
  return allies.sort((a, b) => healthShareOf(a) - healthShareOf(b))[0];
}

function protect(
  { template }: TemplateKit,
  { world, caster }: SkillCommitContext,
  unit: Unit,
  { shield, heal }: { shield: number; heal: number },
): void {
  giveShield(world, caster, { key: `${template.id}_w_shield`, amount: shield, duration: W.shieldSec }, unit);
  // Classes whose heal numbers are zero stop here with the shield alone.
  if (heal <= 0) return;
  // The first tick comes one interval after the cast. A heal of 95 is paid out as seven ticks of
  // about 13.6.
  const hot = {
    interval: W.healInterval,
    nextTickAt: world.timeSec + W.healInterval,
    healPerTick: heal / W.healTicks,
  };
  const buff = { key: `${template.id}_w_hot`, duration: W.healSec, replaceExpire: true, hot };
  giveBuff(world, caster, { ...buff, sourceTeam: playTeamOf(caster) }, unit);
}

function boostOf({ role }: HeroTemplate, boost: number): StatModifiers {
  // A mage at rank 1 with a boost of 0.22 gets 12.1 % movement speed and 11 % attack speed. The
  // remaining classes get the whole boost as attack speed and a fixed 12 % movement speed.
  if (role === '刺客' || role === '法师') return { msPct: boost * 0.55, as: boost * 0.5 };
  return { as: boost, msPct: 0.12 };
}

// ---------------------------------------------------------------- E

function shredCone(kit: TemplateKit, ctx: SkillCommitContext): void {
  const { world, caster, rank, angle } = ctx;
  const { template, numbers, isMagical } = kit;
  const range = template.eRange + (isDoomRedSide(world, caster) ? E.doomRange : 0);
  const scaling = getSkillScalingStat(caster, isMagical);
  const base = valueAtRank(numbers.eDmg, rank);
  const amount = base + numbers.eRatio * scaling;
  const shred = valueAtRank(numbers.eShred, rank);
  const struck = unitsAround(ctx, caster, range).filter(({ x, y }) => {
    if (dist(caster.x, caster.y, x, y) <= E.alwaysInside) return true;
    const turn = angleDelta(angle, atan2(y - caster.y, x - caster.x));
    // The half angle counts to each side, so the cone spans 140 degrees. The test uses the unit's
    // centre, whereas the distance test before it allows for the unit's radius.
    return Math.abs(turn) <= TEMPLATE_KIT_CONE_HALF_ANGLE;
  });
  let hasHitHero = false;
  const hasLanded = strikeAll(kit, ctx, struck, {
    amount,
    sourceKey: `${template.id}_e`,
    formula: () =>
      `[E Lv.${rank}] 基础 ${formatNum(base)} + ${scalingTerm(kit, numbers.eRatio, scaling)} = ${formatNum(amount)}` +
      `（附带 -${formatNum(shred * 100)}% ${isMagical ? '魔抗' : '护甲'}）`,
    // Runs per unit and only for damage that landed, so a strike that fails leaves no shred
    // behind.
    onLanded: (unit) => {
      hasHitHero ||= unit.kind === 'hero';
      const buff = { key: `${template.id}_e_shred`, duration: E.shredSec, replaceExpire: true };
      const modifiers = isMagical ? { mrPct: -shred } : { armorPct: -shred };
      const sourceTeam = playTeamOf(caster);
      giveBuff(world, caster, { ...buff, cleansableSpellDebuff: true, modifiers, sourceTeam }, unit);
    },
  });
  if (hasLanded) applyTemplatePassiveStack(kit, world, caster);
  // Paid once per cast, however many heroes were hit. With a cost of 40 and 30 returned, such a
  // cast costs 10 mana in the end.
  if (hasHitHero && caster.alive) refund(caster, E.refund);
}

// ---------------------------------------------------------------- R

function burstGround(kit: TemplateKit, ctx: SkillCommitContext): void {
  const { world, caster, rank } = ctx;
  const { template, numbers } = kit;
  const scaling = getSkillScalingStat(caster, kit.isMagical);
  const { x, y } = burstCentre(template, ctx);
  const radius = isDoomRedSide(world, caster) ? R.doomRadius : R.radius;
  // Burst and ground damage both keep the scaling from the moment of the cast; the health of the
  // target is looked at anew for each strike.
  const burst = { base: valueAtRank(numbers.rBurst, rank), ratio: numbers.rBurstRatio, scaling };
  const tick = { base: valueAtRank(numbers.rTick, rank), ratio: numbers.rTickRatio, scaling };

  let hasLanded = false;
  for (const unit of unitsAround(ctx, { x, y }, radius)) {
    const { amount, formula } = finishing(kit, unit, burst, `[R Lv.${rank}]`);
    const onLanded = () => {
      hasLanded = true;
    };
    strike(kit, ctx, unit, { amount, formula, sourceKey: `${template.id}_r`, onLanded });
  }
  // The burst gives two stacks at once, regardless of the number of units hit. The later ticks of
  // the ground give none.
  if (hasLanded) applyTemplatePassiveStack(kit, world, caster, 2);

  world.primitives.spawnArea(world.getPrimCtx(), {
    ownerId: caster.id,
    team: caster.team,
    key: `${template.id}_r_zone`,
    shape: 'circle',
    x,
    y,
    radius,
    durationSec: R.zoneSec,
    tickIntervalSec: R.zoneInterval,
    targetFilter: 'enemy',
    onTick: (units) => {
      for (const unit of units) {
        // The area can outlast its caster, and its ticks deal no damage while the caster is dead.
        if (!caster.alive || !isValidSkillTarget(caster, unit)) continue;
        const { amount, formula } = finishing(kit, unit, tick, `[R Lv.${rank} 领域持续]`);
        const sourceKey = `${template.id}_r_持续领域`;
        // Ground damage is magical even for a physical hero, while the burst before it uses the
        // template's own damage type.
        strike(kit, ctx, unit, { amount, formula, sourceKey, isDoT: true, damageType: 'magical' });
      }
    },
  });
}

function burstCentre({ rRange }: HeroTemplate, { caster, targetPos, angle }: SkillCommitContext): Vec2 {
  // Without a target point the burst lands ahead of the caster, no farther than the skill reaches.
  const ahead = Math.min(R.aimDist, rRange);
  const aim = targetPos ?? { x: caster.x + cos(angle) * ahead, y: caster.y + sin(angle) * ahead };
  const distance = dist(caster.x, caster.y, aim.x, aim.y);
  if (distance <= rRange) return aim;
  // Pulls a point that is too far back along the line to the caster. An aim 2000 away with a range
  // of 700 gives the fraction 0.35, so the centre lies at 700. The division cannot meet a zero
  // distance, which has already returned above.
  return pointBetween(caster, aim, rRange / distance);
}

/** Deals more damage to targets with little health. */
function finishing(
  kit: TemplateKit,
  unit: Unit,
  { base, ratio, scaling }: { base: number; ratio: number; scaling: number },
  title: string,
): { amount: number; formula: () => string } {
  // Strictly below 40 %, so a unit at exactly that share takes normal damage. With a base of 195,
  // a ratio of 0.88 and 100 scaling, 283 rises to 353.75.
  const isLow = unit.hp < R.lowHealth * unit.stats.maxHp;
  const amount = (base + ratio * scaling) * (isLow ? R.lowHealthMult : 1);
  const bonus = isLow ? ` × ${R.lowHealthMult} 斩杀(<40%HP)` : '';
  const formula = () =>
    `${title} (${formatNum(base)} + ${scalingTerm(kit, ratio, scaling)})${bonus} = ${formatNum(amount)}`;
  return { amount, formula };
}

// ---------------------------------------------------------------- passive

export function applyTemplatePassiveStack(kit: TemplateKit, world: World, hero: Unit, stacks = 1): void {
  if (!hero.alive) return;
  // The modifiers describe one stack and count once for each stack held, so six stacks of a tank
  // give 24 armour. Further hits at the maximum still restart the timer.
  giveBuff(world, hero, {
    key: stacksKey(kit),
    duration: PASSIVE.stackSec,
    replaceExpire: true,
    sourceTeam: playTeamOf(hero),
    addStacks: stacks,
    maxStacks: PASSIVE.maxStacks,
    modifiers: stackModifiers(kit),
  });
}

/** Bonuses of a single stack. */
function stackModifiers({ template: { role }, isMagical }: TemplateKit): StatModifiers {
  if (role === '坦克') return { armor: 4, mr: 4, adPct: 0.03 };
  if (role === '辅助') return { msPct: 0.05, apPct: 0.05 };
  return isMagical ? { apPct: 0.05, as: 0.04 } : { as: 0.06, adPct: 0.04 };
}

function stacksKey({ template }: TemplateKit): string {
  return `${template.id}_p_stacks`;
}

/** At full stacks every attack deals area damage. */
function feedPassive(kit: TemplateKit, world: World, hero: Unit, target: Unit): void {
  if (!hero.alive || !isValidSkillTarget(hero, target)) return;
  // The stack is added before the count is checked, so the hit that reaches six already bursts.
  // The burst does not use the stacks up, and each later hit bursts again as long as they last.
  applyTemplatePassiveStack(kit, world, hero);
  if (stacksOf(hero, stacksKey(kit)) < PASSIVE.maxStacks) return;
  const scaling = getSkillScalingStat(hero, kit.isMagical);
  const amount = PASSIVE.burstDamage + PASSIVE.burstRatio * scaling;
  const formula = () =>
    `[被动 满6层附伤] ${PASSIVE.burstDamage} + ${scalingTerm(kit, PASSIVE.burstRatio, scaling)} = ${formatNum(amount)}`;
  const by = { world, caster: hero };
  // Centred on the unit attacked, not on the hero, and able to hit others near it. These strikes
  // pass no onLanded, so they add no stacks.
  for (const unit of unitsAround(by, target, PASSIVE.burstRadius)) {
    const sourceKey = `${kit.template.id}_p`;
    strike(kit, by, unit, { amount, formula, sourceKey, damageType: 'magical', isProc: true });
  }
  // Changed directly, because this does not count as a heal.
  if (kit.template.role === '坦克') {
    // With 600 maximum health this is 18 + 9 = 27, capped at the maximum.
    hero.hp = Math.min(hero.stats.maxHp, hero.hp + 18 + 0.015 * hero.stats.maxHp);
  } else if (kit.isMagical) {
    refund(hero, 25);
  }
}

function refund(hero: Unit, amount: number): void {
  // Capped, so mana returned near the maximum is partly lost.
  hero.mp = Math.min(hero.stats.maxMp, hero.mp + amount);
}

// ---------------------------------------------------------------- strikes

interface TemplateStrike extends Pick<DamageRequest, 'amount' | 'sourceKey' | 'isDoT' | 'isProc'> {
  /**
   * Replaces the template's damage type for this strike when given.
   */
  damageType?: DamageRequest['damageType'];
  formula: () => string;
  onLanded?: (unit: Unit) => void;
}

function strike(
  { template }: TemplateKit,
  { world, caster }: Pick<SkillCommitContext, 'world' | 'caster'>,
  unit: Unit,
  { formula, onLanded, ...damage }: TemplateStrike,
): void {
  // The order of the fields matters: the template's damage type is a default that the spread may
  // replace, while source, target and the flags after the spread are fixed. The formula text is
  // built only while combat debugging is active, which spares that work on ordinary hits.
  world.dealDamage({
    damageType: template.damageType,
    ...damage,
    source: caster,
    target: unit,
    isAbility: true,
    isAoE: true,
    rawFormula: world.isCombatDebugActive() ? formula() : undefined,
    onHitSuccess: onLanded && (() => onLanded(unit)),
  });
}

/** Returns whether any unit was hit. */
function strikeAll(
  kit: TemplateKit,
  ctx: SkillCommitContext,
  units: readonly Unit[],
  damage: TemplateStrike,
): boolean {
  let hasLanded = false;
  // Wraps the caller's own callback, so that it still runs for each unit. The result is read right
  // after the loop, hence the callbacks have to run before dealDamage returns.
  const onLanded = (unit: Unit) => {
    hasLanded = true;
    damage.onLanded?.(unit);
  };
  for (const unit of units) strike(kit, ctx, unit, { ...damage, onLanded });
  return hasLanded;
}

function unitsAround(
  { world, caster }: Pick<SkillCommitContext, 'world' | 'caster'>,
  { x, y }: Vec2,
  radius: number,
): Unit[] {
  // A unit counts as soon as its edge touches the circle: with a radius of 250, a unit of radius
  // 62 is included up to 312 away.
  return world
    .getUnits()
    .filter((unit) => isValidSkillTarget(caster, unit) && dist(x, y, unit.x, unit.y) <= radius + unit.radius);
}

function scalingTerm({ isMagical }: TemplateKit, ratio: number, scaling: number): string {
  // Gives texts such as 78%×AP 100 for a ratio of 0.78; it is used for the debug formulas alone
  // and has no effect on damage.
  return `${formatNum(ratio * 100)}%×${isMagical ? 'AP' : '额外AD'} ${formatNum(scaling)}`;
}
