/*
 * Reacts to enemy casts during their windup, before there is a missile or an area to dodge. A
 * visible cast is reduced either to a line from the caster or to a target point, and must come
 * close to the hero. Each cast gets one roll, and severe casts get better odds. A successful roll
 * leads to a step sideways from the line or away from the point, and to a planned counterattack on
 * the caster.
 */
import {
  chooseSide,
  isBusyAttacking,
  pickStep,
  pickStepAside,
  planCounterAttack,
  rememberSide,
  rolledThreats,
  startSidestep,
  type ThreatLine,
} from '#core/bots/dodge/sidestep';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { cos, sin } from '#core/kernel/deterministic-math';
import { dist, distSq, normalize } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { CastState } from '#core/model/skills';
import type { Unit } from '#core/model/unit';

const LEAST_DODGE = 0.42;

/** Moves before a skill is released, if the bot recognises its windup. */
export function dodgeCasts(context: BotActionContext): boolean {
  const { hero, tier, visibleEnemies } = context;
  // Weaker bots do not read windups at all; they are left with dodging what is released.
  if (tier.dodgeProb < LEAST_DODGE) return false;
  for (let i = 0; i < visibleEnemies.length; i++) {
    const enemy = visibleEnemies[i]!;
    const cast = enemy.castState;
    if (!cast || !isReadable(context, enemy, cast)) continue;
    const rolled = rolledThreats(hero, '_dodgeRolledCasts');
    // Combines the caster with the start time in hundredths of a second, so that the same cast is
    // recognised on later calls. Enemy 12 with a start at 34.5 s gives 120003450. The two parts
    // stay apart for start times below 100000 s.
    const castId = enemy.id * 1e7 + Math.round(cast.startTime * 100);
    if (rolled.has(castId)) continue;
    const line = cast.def.targetType === 'direction' ? lineAtHero(hero, enemy, cast) : undefined;
    if (!line && !isAimedNear(hero, cast)) continue;
    // Recorded only once the cast comes near, so one aimed elsewhere is judged again if the hero
    // moves into it.
    rolled.add(castId);
    const isSevere = isSevereCast(enemy, cast);
    const { dodgeProb } = tier;
    // With dodgeProb 0.8, the chance is 0.736 for a severe cast and 0.52 for another.
    if (!context.rollChance(isSevere ? Math.min(0.95, 0.92 * dodgeProb) : 0.65 * dodgeProb)) continue;
    if (stepEarly(context, { enemy, cast, line, isSevere })) return true;
  }
  return false;
}

const ULTIMATE = 3;

function isSevereCast({ heroId = '' }: Unit, { slot, def }: CastState): boolean {
  if (slot === ULTIMATE || (slot === 0 && def.targetType === 'direction')) return true;
  return getBotHeroProfile(heroId).hasHardCc;
}

/** Whether the hero can see the cast, had enough time to recognise it and has enough time left to move. */
function isReadable({ world, hero, tier }: BotActionContext, enemy: Unit, cast: CastState): boolean {
  const { phase, startTime, endTime, slot, def } = cast;
  if (phase !== 'windup' || (def.targetType !== 'direction' && def.targetType !== 'ground')) return false;
  const now = world.timeSec;
  // Better bots recognise a windup sooner: after about 0.11 s with dodgeProb 0.42, and after 0.015
  // s with 1.
  const reactionSec = Math.max(0.015, 0.18 - 0.17 * tier.dodgeProb);
  if (now - startTime < reactionSec || endTime - now < 0.005) return false;
  if (slot !== ULTIMATE && isBusyAttacking(hero)) return false;
  return enemy.alive && world.isUnitVisibleToViewer(hero, enemy);
}

// ---------------------------------------------------------------- whether it will hit

const AT_CASTER = 45;
const USUAL_RANGE = 720;
const RANGE_MARGIN = 90;
const LINE_MARGIN = 95;

/** The line of the expected shot; undefined if it does not come close to the hero. */
function lineAtHero(hero: Unit, enemy: Unit, { angle, def }: CastState): ThreatLine | undefined {
  const dirX = cos(angle);
  const dirY = sin(angle);
  const dx = hero.x - enemy.x;
  const dy = hero.y - enemy.y;
  const along = dx * dirX + dy * dirY;
  // Signed distance of the hero from the line; the sign tells the side. For a hero 600 units
  // towards -x, the angle 2.5 gives along = 481 and offset = 359, which is too far aside.
  const offset = dy * dirX - dx * dirY;
  // A skill with range 900 counts up to 990 units, one with range 500 up to 810.
  if (along < AT_CASTER || along > Math.max(USUAL_RANGE, firstRange(def)) + RANGE_MARGIN) return undefined;
  if (Math.abs(offset) > hero.radius + LINE_MARGIN) return undefined;
  return { dirX, dirY, offset, attackerId: enemy.id };
}

function firstRange({ castRange = 0 }: SkillDefinition): number {
  // For a list of ranges, the first entry stands for all; an empty list gives 0, and the usual
  // range applies.
  return typeof castRange === 'number' ? castRange : (castRange[0] ?? 0);
}

const POINT_MARGIN = 230;

function isAimedNear({ x, y, radius }: Unit, { def, targetPos }: CastState): boolean {
  if (def.targetType !== 'ground' || !targetPos) return false;
  return dist(x, y, targetPos.x, targetPos.y) <= radius + POINT_MARGIN;
}

// ---------------------------------------------------------------- the step

const STEP = 175;
const LEAST_STEP_SQ = 55 * 55;

interface ReadCast {
  enemy: Unit;
  cast: CastState;
  /** Undefined for skills aimed at a point. */
  line: ThreatLine | undefined;
  isSevere: boolean;
}

function stepEarly(context: BotActionContext, { enemy, cast, line, isSevere }: ReadCast): boolean {
  const { world, hero, telemetry } = context;
  // Without a line, the cast has passed isAimedNear, which requires a target position. The
  // assertion below depends on that check.
  const to = line
    ? pickStepAside(context, line, STEP * chooseSide(context, line))
    : pickStep(context, pointsAwayFrom(cast.targetPos!, hero, enemy));
  // A tiny step would not leave the danger, so it is not worth an order.
  if (!to || distSq(hero.x, hero.y, to.x, to.y) < LEAST_STEP_SQ) return false;
  const now = world.timeSec;
  context.setLastDodgeAt(now);
  if (line) rememberSide(hero, line, to);
  planCounterAttack(context, enemy.id, isSevere ? 2.8 : 2);
  // Both counters rise together, because an attempt counts here only when a step was found.
  telemetry.incHero(hero.id, 'dodgesAttempted');
  telemetry.incHero(hero.id, 'dodgesExecuted');
  // The step lasts until 0.24 s after the release, at most 0.42 s: with 0.1 s of windup left, 0.34
  // s. It names no threat, since none has been spawned yet.
  startSidestep(context, { to, seconds: Math.min(cast.endTime + 0.24 - now, 0.42) });
  return true;
}

const AT_POINT = 8;

/** Directly away from the point, and diagonally to both sides. */
function pointsAwayFrom(target: Vec2, hero: Unit, enemy: Unit): Vec2[] {
  const distance = dist(hero.x, hero.y, target.x, target.y);
  // On top of the target point there is no direction away from it, so the hero moves away from the
  // caster.
  const from = distance <= AT_POINT ? enemy : target;
  const { x, y } = normalize(hero.x - from.x, hero.y - from.y);
  // With a hero radius of 35 and a distance of 100, the step is 180; from 140 on, the minimum
  // applies. The factors 0.72 and 0.69 below turn the direction by about 44 degrees.
  const step = Math.max(140, hero.radius + 245 - distance);
  return [
    { x: hero.x + step * x, y: hero.y + step * y },
    { x: hero.x + step * (0.72 * x - 0.69 * y), y: hero.y + step * (0.69 * x + 0.72 * y) },
    { x: hero.x + step * (0.72 * x + 0.69 * y), y: hero.y + step * (0.72 * y - 0.69 * x) },
  ];
}
