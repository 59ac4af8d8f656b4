/*
 * Takes the hero out of hostile areas such as circles, cones and rectangles. Each area passes a
 * filter for side, timing and position, then one roll of the dice, and only then is a way out
 * computed. The set of decided areas is kept per hero across calls, so a lost roll is final. If
 * walking out would take too long, a defensive emergency action is tried before the sidestep.
 * Slams of camp monsters are special throughout: a healthy hero may ignore them, and any step must
 * end near the camp.
 */
import { perceivesThreat } from '#core/bots/awareness/enemies/perception';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import {
  isBusyAttacking,
  leftOf,
  pickStep,
  pickStepAlongWall,
  planCounterAttack,
  rolledThreats,
  startSidestep,
} from '#core/bots/dodge/sidestep';
import { isBossOrUltimateZone } from '#core/bots/dodge/threat-kinds';
import { isInsideThreatZone } from '#core/bots/movement/safe-points';
import { tryDefensiveEmergency } from '#core/bots/spells/last-resort';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { dist, distSq, normalize, rotated } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { AreaEffect } from '#core/model/skills';
import type { Unit } from '#core/model/unit';

/**
 * Leaves the first area to which the bot reacts: one that is about to hit, or a powerful one that is still
 * active.
 */
export function dodgeAreas(context: BotActionContext): boolean {
  const { areas } = context.world.primitives;
  if (areas.length === 0) return false;
  const rolled = rolledThreats(context.hero, '_dodgeRolledAreas');
  for (let i = 0; i < areas.length; i++) {
    const area = areas[i]!;
    if (rolled.has(area.id) || !isWorthLeaving(context, area) || isHarmlessSlam(context, area)) continue;
    // Recorded before the roll, so neither a failed roll nor a missing way out is tried again on
    // the next call. Areas rejected above are not recorded and can still become relevant, for
    // example when the hero walks in or loses health.
    rolled.add(area.id);
    if (reactsTo(context, area) && stepOut(context, area)) return true;
  }
  return false;
}

function reactsTo({ hero, tier, telemetry, rollChance }: BotActionContext, area: AreaEffect): boolean {
  telemetry.incHero(hero.id, 'dodgesAttempted');
  // A bot with dodgeProb 0.6 reacts to a major area with a chance of 0.64.
  return rollChance(isMajor(area) ? Math.min(0.98, tier.dodgeProb + 0.04) : tier.dodgeProb);
}

function isMajor({ key, team }: AreaEffect): boolean {
  return isBossOrUltimateZone(key, team);
}

// ---------------------------------------------------------------- which areas matter

const LEAST_BURNING_SEC = 0.3;

function isWorthLeaving(context: BotActionContext, area: AreaEffect): boolean {
  const { world, hero, team, tier } = context;
  if (!area.alive || area.team === team || area.targetFilter === 'ally') return false;
  // A bot does not break off its own attack for a minor area.
  if (!isMajor(area) && isBusyAttacking(hero)) return false;
  // Asked before the timing below, so the reaction time can already run while the area is still
  // too far in the future to matter.
  if (!perceivesThreat(context, area)) return false;
  const now = world.timeSec;
  // The notice is about twice the bot's lead window, kept between 0.32 s and 0.98 s: 300 ms gives
  // 0.63 s, 100 ms gives 0.32 s and 600 ms gives 0.98 s.
  const noticedAhead = Math.min(0.98, Math.max(0.32, (2.1 * tier.dodgeLeadWindowMs) / 1000));
  const isPending = area.startAt > now && area.startAt - now <= noticedAhead;
  const isBurning = area.startAt <= now && area.expireAt - now >= LEAST_BURNING_SEC && isMajor(area);
  return (isPending || isBurning) && isInsideThreatZone(hero, area);
}

const CAMP_SLAMS: ReadonlySet<string> = new Set(['golem_boulder_slam', 'wolf_alpha_bite']);
const FIT_HEALTH = 0.45;
const USUAL_LEASH = 620;

/**
 * A healthy hero accepts a slam at the edge of a camp, because moving farther away would make the monster
 * reset.
 */
function isHarmlessSlam({ world, hero }: BotActionContext, area: AreaEffect): boolean {
  if (!CAMP_SLAMS.has(area.key) || healthRatio(hero) <= FIT_HEALTH) return false;
  // getUnit is handed over as a plain function, so it must work without its world as receiver.
  const camp = findCamp(area, world.getUnit);
  // For a leash of 600 this is 0.72 * 336, about 242 units from the spawn point. Nearer than that,
  // the hero has room to step out and does not accept the slam.
  return (
    camp !== undefined && dist(hero.x, hero.y, camp.x, camp.y) >= 0.72 * Math.min(400, 0.56 * camp.leash)
  );
}

interface Camp extends Vec2 {
  leash: number;
}

/**
 * The camp whose monster created the area. Epic monsters are excluded because they can be fought from a
 * distance.
 */
function findCamp(
  { team, ownerId }: AreaEffect,
  getUnit: (id: number) => Unit | undefined,
): Camp | undefined {
  const monster = team === 'neutral' ? getUnit(ownerId)?.monsterData : undefined;
  if (!monster || monster.isEpic) return undefined;
  // A leash radius of 0 or none at all falls back to the usual one.
  return { x: monster.spawnX, y: monster.spawnY, leash: monster.leashRadius || USUAL_LEASH };
}

// ---------------------------------------------------------------- the step

function stepOut(context: BotActionContext, area: AreaEffect): boolean {
  const { world, hero, telemetry } = context;
  const { id, ownerId, startAt } = area;
  const distance = stepDistance(area, hero);
  const to = pickWayOut(context, area, distance);
  if (!to) return false;

  const now = world.timeSec;
  const { ms } = hero.stats;
  // The hero's own cast has to finish first, so its remaining time counts both for getting out and
  // for the length of the sidestep.
  const castingSec = hero.castState ? Math.max(0, hero.castState.endTime - now) : 0;
  const exitSec = exitDistance(area, hero, distance) / Math.max(1, ms) + castingSec;
  // An area that is already active is never too slow to leave, since its first hit can no longer
  // be avoided. For a pending one, 0.5 s to get out with 0.4 s left is too slow, because 0.5 >
  // 0.36.
  const isTooSlow = startAt > now && exitSec > Math.max(0.05, startAt - now) - 0.04;
  // These records come before the emergency action, so that it counts as a dodge too.
  context.setLastDodgeAt(now);
  telemetry.incHero(hero.id, 'dodgesExecuted');
  telemetry.incHero(hero.id, 'telegraphDodges');
  if (isTooSlow && tryDefensiveEmergency(context, to, isSevere(area), area)) return true;
  if (area.team !== 'neutral') planCounterAttack(context, ownerId, isMajor(area) ? 2.6 : 1.8);
  const seconds = castingSec + dist(hero.x, hero.y, to.x, to.y) / Math.max(160, ms) + 0.05;
  startSidestep(context, {
    to,
    seconds: Math.min(0.85, Math.max(0.24, seconds)),
    threat: { kind: 'area', id },
  });
  return true;
}

const SEVERE_PREFIXES = ['baron_', 'dragon_', 'elder_', 'pioneer_'];

function isSevere({ key }: AreaEffect): boolean {
  return key === 'yufu_r_deluge' || SEVERE_PREFIXES.some((prefix) => key.startsWith(prefix));
}

function isRound({ shape }: AreaEffect): boolean {
  return shape === 'circle' || shape === 'ring';
}

const CONE_STEP = 230;

function stepDistance(area: AreaEffect, hero: Unit): number {
  // The step ends 64 units clear of the edge. For a circle of radius 150, a hero of radius 35 and
  // 50 units between the centres, it is 249 - 50 = 199 long. Near the edge the minimum of 95
  // applies.
  const reach = area.radius + hero.radius + 64;
  if (isRound(area)) return Math.max(95, reach - dist(hero.x, hero.y, area.x, area.y));
  if (area.shape === 'cone') return CONE_STEP;
  return area.shape === 'rect' ? area.halfWidth + hero.radius + 72 : reach;
}

/** Distance to the nearest point outside the area. */
function exitDistance(area: AreaEffect, hero: Unit, stepLength: number): number {
  // Shorter than the step itself, because the hero is out of danger before the step ends.
  if (!isRound(area)) return Math.max(40, stepLength - 48);
  return Math.max(20, area.radius + hero.radius + 10 - dist(hero.x, hero.y, area.x, area.y));
}

/** Heroes fighting a camp stay near it. */
function pickWayOut(context: BotActionContext, area: AreaEffect, distance: number): Vec2 | undefined {
  const points = waysOut(context, area, distance);
  const camp = findCamp(area, context.world.getUnit);
  if (camp) {
    // A leash of 600 allows points up to 360 units from the spawn. If none of them suits, the hero
    // stays, without a try along the walls.
    const radius = Math.min(420, 0.6 * camp.leash);
    return pickStep(
      context,
      points.filter(({ x, y }) => distSq(x, y, camp.x, camp.y) <= radius * radius),
    );
  }
  const way = pickStep(context, points);
  // The first three points are the most direct ones, so the order in waysOut matters here.
  return way ?? (area.team === 'neutral' ? undefined : pickStepAlongWall(context, points.slice(0, 3)));
}

const AT_CENTRE = 8;
/**
 * Angles in radians, alternating between the sides and growing to about 120 degrees.
 */
const TURNS = [0, 0.7, -0.7, 1.4, -1.4, 2.1, -2.1];

function waysOut({ world, hero, team }: BotActionContext, area: AreaEffect, distance: number): Vec2[] {
  const { x, y, dirX, dirY } = area;
  if (area.shape === 'cone' || area.shape === 'rect') {
    // The last two points also go back against the area's direction: a distance of 230 gives about
    // 152 back and 173 to the side.
    const back = 0.66 * distance;
    const nearer = { x: hero.x - back * dirX, y: hero.y - back * dirY };
    return [
      leftOf(hero, area, distance),
      leftOf(hero, area, -distance),
      leftOf(nearer, area, 0.75 * distance),
      leftOf(nearer, area, -0.75 * distance),
    ];
  }
  const home = world.map.fountain[team];
  // At the centre, the direction away from it is undefined or arbitrary, so the hero heads for its
  // own fountain.
  const isAtCentre = distSq(hero.x, hero.y, x, y) <= AT_CENTRE * AT_CENTRE;
  const away = isAtCentre ? normalize(home.x - hero.x, home.y - hero.y) : normalize(hero.x - x, hero.y - y);
  return TURNS.map((turn) => rotated(away, turn)).map((way) => ({
    x: hero.x + distance * way.x,
    y: hero.y + distance * way.y,
  }));
}
