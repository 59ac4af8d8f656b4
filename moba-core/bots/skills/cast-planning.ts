import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { pickSkillHealTarget } from '#core/bots/skills/ally-skills';
import { isTargetLockedByCc } from '#core/bots/skills/crowd-control';
import { isCastPointDiveSafe, skillCanCastOn } from '#core/bots/skills/guarded-casts';
import { estimateSkillDamage } from '#core/bots/skills/skill-damage';
import {
  getKitSkillRecord,
  isFormSwitchUseful,
  isSkillReady,
  skillCastRange,
  skillEffectiveRadius,
} from '#core/bots/skills/skills';
import { canUltExecute, isOpenToSkills } from '#core/bots/skills/ultimate';
import type { BotCombatContext } from '#core/bots/turn/bot-contexts';
import { valueAtRank } from '#core/combat/casts';
import type { SkillData } from '#core/heroes/data/hero-data';
import { dist, distSq, normalize } from '#core/kernel/geometry';
import { truncate } from '#core/kernel/reused-list';
import { SKILL_KEYS, type SkillKey, type Vec2 } from '#core/model/basics';
import type { SkillTargetType } from '#core/model/hero-definition';
import { GLOBAL_RANGE } from '#core/model/skills';
import type { SkillSlotState, Unit } from '#core/model/unit';

/** One skill that is worth using now. */
export interface PlannedSkillCast {
  slot: SkillKey;
  aim: 'self' | 'unit' | 'direction' | 'ground';
  /** The target of the skill: the bot itself, an ally or the enemy. */
  recipient: Unit;
  /** Higher priorities are used first. */
  priority: number;
  /** Missile speed; 0 for instant skills. */
  speed: number;
  /** Expected damage. */
  damage: number;
  /** Whether the skill moves its caster. */
  mobility: boolean;
  /** If set, the skill is aimed here instead of at a predicted position. */
  destination?: Vec2 | undefined;
}

const PRIORITY = {
  helpAlly: 120,
  helpSelf: 110,
  heal: 90,
  ring: 85,
  ultimate: 80,
  control: 50,
  damage: 40,
  formSwitch: 30,
  other: 20,
};

/**
 * Result of the last call. Its records are reused, because fights are evaluated with it many times a turn.
 */
const plan: PlannedSkillCast[] = [];
const records: PlannedSkillCast[] = [];

/**
 * Skills worth using against the target, at most one per slot, sorted by priority. The list is overwritten
 * by the next call.
 */
export function planSkillCasts(context: BotCombatContext): readonly PlannedSkillCast[] {
  truncate(plan, 0);
  const { world, hero, target } = context;
  const { skills } = hero;
  if (!skills || !hero.alive || hero.castState?.phase === 'windup' || hero.channelState) return plan;
  const isOpen = isOpenToSkills(world, hero, target);
  const distance = dist(hero.x, hero.y, target.x, target.y);
  for (let i = 0; i < SKILL_KEYS.length; i++) {
    const slot = SKILL_KEYS[i]!;
    if (!isSkillReady(world, hero, slot)) continue;
    const skill = skills[slot];
    if (skill.def.targetType === 'allyUnit') {
      const kitSkill = getKitSkillRecord(hero, slot);
      if (kitSkill?.behavior === 'sanctuary') planProtection(context, slot, kitSkill);
      else planHelp(context, slot, skill, distance);
    } else if (isOpen && skillCanCastOn(world, hero, skill, target)) {
      planAgainstTarget(context, slot, skill, distance);
    }
  }
  return plan;
}

// ---------------------------------------------------------------- helpful skills

const HELP_SELF_HEALTH = 0.55;

function planHelp(
  { world, hero, allies, visibleEnemies }: BotCombatContext,
  slot: SkillKey,
  skill: SkillSlotState,
  distance: number,
): void {
  const { isMobility = false, selfTargetByDefault } = skill.def;
  const ally = pickSkillHealTarget(world, hero, slot, allies, visibleEnemies);
  if (ally) {
    const cast = addCast(slot, ally, PRIORITY.helpAlly);
    cast.aim = 'unit';
    cast.mobility = isMobility;
  } else if (
    selfTargetByDefault &&
    healthRatio(hero) < HELP_SELF_HEALTH &&
    distance <= skillCastRange(skill)
  ) {
    addCast(slot, hero, PRIORITY.helpSelf);
  }
}

const NEEDY_HEALTH = 0.72;
/** Ultimates are only used for allies below this health. */
const NEEDY_HEALTH_FOR_ULTIMATE = 0.45;

/** Shields and heals cast at the hero's own position; a sanctuary also protects allies nearby. */
function planProtection({ hero, allies }: BotCombatContext, slot: SkillKey, kitSkill: SkillData): void {
  const limit = slot === 'R' ? NEEDY_HEALTH_FOR_ULTIMATE : NEEDY_HEALTH;
  const isSanctuary = kitSkill.behavior === 'sanctuary';
  const reach = sanctuaryReach(kitSkill);
  let needy = healthRatio(hero) < limit ? hero : undefined;
  for (let i = 0; isSanctuary && i < allies.length && !needy; i++) {
    const ally = allies[i]!;
    if (!ally.alive || healthRatio(ally) >= limit) continue;
    if (distSq(hero.x, hero.y, ally.x, ally.y) <= reach * reach) needy = ally;
  }
  if (!needy) return;
  const cast = addCast(slot, needy, PRIORITY.heal);
  // This kind of skill without a heal gives only one shield, which goes to the hero unless an ally is
  // targeted.
  if (needy !== hero && !kitSkill.healAmount) cast.aim = 'unit';
}

function sanctuaryReach({ range = 0, radius }: SkillData): number {
  return range >= GLOBAL_RANGE ? Number.POSITIVE_INFINITY : Math.max(120, radius || 220);
}

// ---------------------------------------------------------------- damaging skills

function planAgainstTarget(
  context: BotCombatContext,
  slot: SkillKey,
  skill: SkillSlotState,
  distance: number,
): void {
  const { hero, target, tier } = context;
  const { def } = skill;
  const kitSkill = getKitSkillRecord(hero, slot);
  const behavior = kitSkill?.behavior;
  if (def.isFormSwitch || behavior === 'transform') {
    if (target.kind === 'hero' && isFormSwitchUseful(hero, distance)) {
      addCast(slot, hero, PRIORITY.formSwitch);
    }
    return;
  }
  if (skill.recastKey && !kitSkill) return;
  const isShield = !!(kitSkill?.healAmount || kitSkill?.shieldAmount);
  if (kitSkill && (behavior === 'sanctuary' || (behavior === 'buff_heal' && isShield))) {
    planProtection(context, slot, kitSkill);
    return;
  }
  if (def.id === 'vagner_e' && kitSkill) {
    const { radius = 0, width = 0 } = kitSkill;
    if (distance < radius - width - target.radius || distance > radius + target.radius) return;
    addCast(slot, target, PRIORITY.ring).damage = estimateSkillDamage(hero, target, skill, kitSkill, tier);
    return;
  }
  // A buff without a shield is for the hero's own attacks, so it reaches as far as they do.
  const reach = behavior === 'buff_heal' ? hero.stats.range : skillEffectiveRadius(hero, skill, kitSkill);
  if (distance > reach || def.targetType === 'vector') return;
  if (slot === 'R' && !canUltExecute(context)) return;
  if (def.id === 'vagner_r') planSwap(context, slot, skill, kitSkill);
  else planStrike(context, slot, skill, kitSkill);
}

/** A skill that pulls enemies to the hero's position and teleports the hero away. */
function planSwap(
  { world, hero, target, tier }: BotCombatContext,
  slot: SkillKey,
  skill: SkillSlotState,
  kitSkill: SkillData | undefined,
): void {
  const range = skillCastRange(skill);
  const away = normalize(hero.x - target.x, hero.y - target.y);
  const destination = { x: hero.x + away.x * range, y: hero.y + away.y * range };
  if (!isCastPointDiveSafe(world, hero, slot, destination.x, destination.y, target)) return;
  const cast = addCast(slot, target, PRIORITY.ultimate);
  cast.aim = 'direction';
  cast.destination = destination;
  cast.mobility = true;
  cast.damage = estimateSkillDamage(hero, target, skill, kitSkill, tier);
}

const DEFAULT_MISSILE_SPEED = 1500;

function planStrike(
  { world, hero, target, tier }: BotCombatContext,
  slot: SkillKey,
  skill: SkillSlotState,
  kitSkill: SkillData | undefined,
): void {
  const { targetType, castTime, isMobility } = skill.def;
  const aim = AIM_OF_TARGET_TYPE[targetType] ?? 'self';
  const mobility =
    isMobility === true || kitSkill?.behavior === 'dash' || kitSkill?.behavior === 'blink_strike';
  if (mobility && aim !== 'self') {
    if (!isCastPointDiveSafe(world, hero, slot, target.x, target.y, target, true)) return;
  }
  const speed = kitSkill?.speed ?? (targetType === 'direction' && !mobility ? DEFAULT_MISSILE_SPEED : 0);
  const controls = kitSkill !== undefined && holdsItsTarget(kitSkill);
  if (controls) {
    const flightSec = speed > 0 ? dist(hero.x, hero.y, target.x, target.y) / speed : 0;
    if (isTargetLockedByCc(target, world.timeSec, tier, castTime + flightSec)) return;
  }
  const damage = estimateSkillDamage(hero, target, skill, kitSkill, tier);
  const cast = addCast(slot, target, priorityOf(slot, controls, damage));
  cast.aim = aim;
  cast.speed = speed;
  cast.damage = damage;
  cast.mobility = mobility;
}

const AIM_OF_TARGET_TYPE: Readonly<Partial<Record<SkillTargetType, PlannedSkillCast['aim']>>> = {
  enemyUnit: 'unit',
  anyUnit: 'unit',
  direction: 'direction',
  ground: 'ground',
};

function holdsItsTarget(skill: SkillData): boolean {
  return !!(
    skill.stunDuration ||
    skill.knockupDuration ||
    skill.rootDuration ||
    skill.charmDuration ||
    skill.tauntDuration
  );
}

function priorityOf(slot: SkillKey, controls: boolean, damage: number): number {
  if (slot === 'R') return PRIORITY.ultimate;
  if (controls) return PRIORITY.control;
  return damage > 0 ? PRIORITY.damage : PRIORITY.other;
}

// ---------------------------------------------------------------- the result list

/**
 * Equal priorities keep the order of slots. Fills in the values of an instant cast; the caller changes what
 * differs.
 */
function addCast(slot: SkillKey, recipient: Unit, priority: number): PlannedSkillCast {
  let place = plan.length;
  let cast = records[place];
  if (!cast) {
    cast = { slot, aim: 'self', recipient, priority, speed: 0, damage: 0, mobility: false };
    records.push(cast);
  }
  cast.slot = slot;
  cast.aim = 'self';
  cast.recipient = recipient;
  cast.priority = priority;
  cast.speed = 0;
  cast.damage = 0;
  cast.mobility = false;
  cast.destination = undefined;
  for (; place > 0 && plan[place - 1]!.priority < priority; place--) plan[place] = plan[place - 1]!;
  plan[place] = cast;
  return cast;
}

// ---------------------------------------------------------------- expected damage

const BURST_SEC = 2.5;
const RESOURCE_SLACK = 0.0001;

/** Total damage of the planned skills that the bot can afford and cast within a short time. */
export function estimateBurstDamage(context: BotCombatContext): number {
  const { world, hero } = context;
  const casts = planSkillCasts(context);
  const isFree = hero.resourceType === 'none' || world.mode.zeroSkillCost;
  let mana = isFree ? Number.POSITIVE_INFINITY : hero.mp;
  let time = BURST_SEC;
  let total = 0;
  for (let i = 0; i < casts.length; i++) {
    const { slot, damage } = casts[i]!;
    const { def, rank } = hero.skills![slot];
    const cost = valueAtRank(def.cost, rank);
    if (cost > mana + RESOURCE_SLACK || def.castTime > time) continue;
    mana -= cost;
    time -= def.castTime + (def.recovery ?? 0);
    total += damage;
    if (def.isFormSwitch) break;
  }
  return total;
}
