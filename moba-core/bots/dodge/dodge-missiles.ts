/*
 * Sidesteps enemy skillshots that are already in flight. A missile is first judged by its kind and
 * by what the hero is doing, then by its arrival time and its distance from the hero. Once both
 * tests pass, it gets a single roll, remembered per hero in the same set that body-blocking uses.
 * The step goes beside the flight line, preferably to the chosen side, and is followed by a plan
 * to strike back at the shooter. If the hero is too slow, a defensive emergency action is tried
 * first.
 */
import { perceivesThreat } from '#core/bots/awareness/enemies/perception';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { aheadOfMissile, isBeyondRange, leftOfMissile } from '#core/bots/dodge/missile-line';
import {
  chooseSide,
  isBusyAttacking,
  leftOf,
  pickStep,
  pickStepAlongWall,
  planCounterAttack,
  pointsBeside,
  rememberSide,
  rolledThreats,
  startSidestep,
  type ThreatLine,
} from '#core/bots/dodge/sidestep';
import { isMajorSkillshot, isUltimateMissile } from '#core/bots/dodge/threat-kinds';
import { tryDefensiveEmergency } from '#core/bots/spells/last-resort';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { dist, distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Missile } from '#core/model/skills';

/** Moves out of the way of the first skillshot to which the bot reacts. */
export function dodgeMissiles(context: BotActionContext): boolean {
  const { missiles } = context.world.primitives;
  if (missiles.length === 0) return false;
  const rolled = rolledThreats(context.hero, '_dodgeRolledMissiles');
  for (let i = 0; i < missiles.length; i++) {
    const missile = missiles[i]!;
    // isWorthAStep runs before the timing test, so the reaction time can pass while the missile is
    // still far away. A missile that fails either test stays undecided and is tested again on the
    // next call.
    if (rolled.has(missile.id) || !isWorthAStep(context, missile) || !isAboutToHit(context, missile))
      continue;
    // Recorded before the roll, so that a bot does not get a new chance on each call.
    rolled.add(missile.id);
    if (reactsTo(context, missile) && stepAside(context, missile)) return true;
  }
  return false;
}

function reactsTo(
  { hero, tier, telemetry, rollChance }: BotActionContext,
  { key, radius }: Missile,
): boolean {
  telemetry.incHero(hero.id, 'dodgesAttempted');
  const { dodgeProb } = tier;
  return rollChance(isMajorSkillshot(key, radius) ? Math.min(0.98, dodgeProb + 0.03) : dodgeProb);
}

// ---------------------------------------------------------------- which missiles matter

const FIT_HEALTH = 0.65;
const CLUMSY = 0.35;

/** The bot's reaction time starts when a missile first reaches the last condition here. */
function isWorthAStep(context: BotActionContext, missile: Missile): boolean {
  const { hero, team, tier } = context;
  if (!missile.alive || missile.team === team || missile.kind === 'homing' || missile.isTurretShot)
    return false;
  // Major skillshots skip these excuses: the hero breaks off an attack or a trade for them.
  if (!isMajorSkillshot(missile.key, missile.radius)) {
    if (isBusyAttacking(hero) || isTradeWorthMore(context, missile)) return false;
    if (tier.dodgeProb < CLUMSY && healthRatio(hero) > FIT_HEALTH) return false;
  }
  return perceivesThreat(context, missile);
}

const TRADING_HEALTH = 0.52;
const READY_SEC = 0.1;
const REACH_MARGIN = 35;
const FINISHING_HITS = 1.65;

/** In a favourable fight, the bot attacks first if there is time, or if the attack decides the fight. */
function isTradeWorthMore({ world, hero }: BotActionContext, missile: Missile): boolean {
  const { autoAttack, stats } = hero;
  // A trade counts only if the next attack is ready within 0.1 s.
  if (healthRatio(hero) < TRADING_HEALTH || autoAttack.cooldownRemaining > READY_SEC) return false;
  const target = autoAttack.targetId === null ? undefined : world.getUnit(autoAttack.targetId);
  if (!target?.alive || target.kind !== 'hero' || target.team === hero.team) return false;
  const reach = stats.range + hero.radius + target.radius + REACH_MARGIN;
  if (distSq(hero.x, hero.y, target.x, target.y) > reach * reach) return false;
  // With 100 attack damage, a target at 165 health or less is attacked first. Otherwise the
  // missile must leave time for the sidestep and 0.14 s more.
  return (
    target.hp <= FINISHING_HITS * stats.ad ||
    secondsToHit(missile, hero) > sidestepSeconds(missile, hero.radius, stats.ms) + 0.14
  );
}

const LEAST_SEC = 0.03;
const FRESH_SEC = 0.16;
const NEAR_MISS = 30;

/** Whether it flies towards the hero and is close enough that the hero must move now. */
function isAboutToHit({ hero, tier }: BotActionContext, missile: Missile): boolean {
  const seconds = secondsToHit(missile, hero);
  // The time is negative once the missile has passed, so this rejects those as well.
  if (seconds < LEAST_SEC || isBeyondRange(missile, aheadOfMissile(missile, hero))) return false;
  const { dodgeProb, dodgeLeadWindowMs } = tier;
  const lead = dodgeLeadWindowMs / 1000;
  const sidestep = sidestepSeconds(missile, hero.radius, hero.stats.ms);
  // With a lead window of 600 ms, a minor missile matters from 0.48 s before the hit and a major
  // one from 0.68 s. At speed 1200, a minor one 565 units away (0.47 s) is dodged now, one at 900
  // units (0.75 s) not yet.
  const window = isMajorSkillshot(missile.key, missile.radius)
    ? Math.min(0.68, Math.max(1.35 * lead, sidestep + 0.18))
    : Math.min(0.48, Math.max(0.92 * lead, sidestep + 0.14));
  if (seconds > window) return false;
  const flownSec = missile.traveled / Math.max(1, missile.speed);
  const leastFlownSec = dodgeProb >= 0.65 ? 0 : dodgeProb >= 0.4 ? 0.03 : 0.08;
  // Less skilled bots need to see the missile fly for 0.03 s or 0.08 s, unless it is about to hit.
  if (seconds > FRESH_SEC && flownSec < leastFlownSec) return false;
  return Math.abs(leftOfMissile(missile, hero)) <= missile.radius + hero.radius + NEAR_MISS;
}

function secondsToHit(missile: Missile, hero: Vec2): number {
  return aheadOfMissile(missile, hero) / Math.max(1, missile.speed);
}

/** Time needed to leave the missile's path from its centre. */
function sidestepSeconds(missile: Missile, heroRadius: number, speed: number): number {
  // Assumes a hero in the middle of the path, the longest way out, and a speed of at least 200.
  return (missile.radius + heroRadius + 18) / Math.max(200, speed);
}

// ---------------------------------------------------------------- the step

const LEAST_STEP = 125;
const CLEARANCE = 90;
const SHORT_STEP = 115;

function stepAside(context: BotActionContext, missile: Missile): boolean {
  const { world, hero, telemetry } = context;
  const { id, key, radius, ownerId, dirX, dirY } = missile;
  const offset = leftOfMissile(missile, hero);
  const line: ThreatLine = { dirX, dirY, offset, attackerId: ownerId };
  // The farther the hero already is from the centre line, the shorter the step. With radii of 60
  // and 35, it is 185 on the line and 125, the minimum, at 80 units beside it.
  const distance = Math.max(LEAST_STEP, radius + hero.radius + CLEARANCE - Math.abs(offset));
  // Broken numbers in the missile or hero would otherwise reach the move order.
  if (!Number.isFinite(distance)) return false;

  const left = distance * chooseSide(context, line);
  // Fallback for tight places: a distance of 185 gives 115, and 125 gives about 81.
  const short = Math.sign(left) * Math.min(SHORT_STEP, 0.65 * distance);
  // Both sides are offered, the chosen one first and the short steps last. Only when none fits is
  // a step along the wall tried, on the chosen side.
  const to =
    pickStep(context, [
      ...pointsBeside(hero, line, left),
      ...pointsBeside(hero, line, -left),
      leftOf(hero, line, short),
      leftOf(hero, line, -short),
    ]) ?? pickStepAlongWall(context, pointsBeside(hero, line, left));
  if (!to) return false;

  // Recorded before the emergency action below, which therefore counts as an executed dodge and
  // keeps the planned counterattack.
  context.setLastDodgeAt(world.timeSec);
  rememberSide(hero, line, to);
  planCounterAttack(context, ownerId, isMajorSkillshot(key, radius) ? 2.8 : 2);
  telemetry.incHero(hero.id, 'dodgesExecuted');
  const { ms } = hero.stats;
  const isTooSlow = distance / Math.max(1, ms) > secondsToHit(missile, hero) - 0.04;
  if (isTooSlow && tryDefensiveEmergency(context, to, isUltimateMissile(key), missile)) return true;
  const seconds = dist(hero.x, hero.y, to.x, to.y) / Math.max(180, ms) + 0.03;
  startSidestep(context, {
    to,
    seconds: Math.min(0.36, Math.max(0.16, seconds)),
    threat: { kind: 'missile', id },
  });
  return true;
}
