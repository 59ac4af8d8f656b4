/*
 * Keeps bots from walking blindly into bushes where missing enemies may hide. Before a walk, the
 * way is searched for a dark bush; the bot then reveals it with a ward or a scouting skill, walks
 * around it, or goes on regardless. The verdict tells the caller whether to walk to the goal, to a
 * detour point or not at all this turn. Cooldowns, the current detour and the decision for each
 * bush live in the bot's memory, so consecutive turns stay consistent.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { isInRiverBand, isOwnTerritory } from '#core/bots/awareness/places/map-queries';
import { hasOwnStealthWardNear, hasOwnWardNear } from '#core/bots/awareness/team/team-wards';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { castScoutingSkill } from '#core/bots/skills/scouting';
import { isScoutingSkillId, isSkillReady, skillCastRange } from '#core/bots/skills/skills';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { hasReadyTrinket, placeWard, stealthWardSlot } from '#core/bots/vision/ward-items';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq, normalize, pointSegmentDistSq } from '#core/kernel/geometry';
import { SKILL_KEYS, type Vec2 } from '#core/model/basics';
import type { MapBush } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import { TRINKET_SLOT } from '#core/model/unit-command';

/** Whether an unchecked bush is on the way. */
export interface FacecheckVerdict {
  /**
   * With `safeGoal`, the bot walks there instead. Without it, the bot has just checked the bush with a
   * skill and waits for this turn.
   */
  blocked: boolean;
  safeGoal?: Vec2;
}

/**
 * Both verdicts are shared by all calls and must not be modified by callers.
 */
const FREE: FacecheckVerdict = { blocked: false };
const PROBED: FacecheckVerdict = { blocked: true };

const LEAST_SKILL = 0.3;
const SHORTEST_WALK = 100;
const AT_DETOUR = 95;

/** Called before a hero walks somewhere while enemies are missing. */
export function checkAntiFacecheck(
  context: BotActionContext,
  goal: Vec2,
  allowDetour = true,
): FacecheckVerdict {
  const { world, hero, tier, tactical } = context;
  if (tier.antiFacecheckSkill < LEAST_SKILL || tactical.blackboard.missingEnemyCount < 1) return FREE;
  if (dist(hero.x, hero.y, goal.x, goal.y) < SHORTEST_WALK) return FREE;
  const { _afDetourPos: detour, _afDetourUntil } = botMemory(hero);
  // A running detour is followed before any new search, so the hero does not switch sides from
  // turn to turn. Once within 95 of its point, the hero falls through to a fresh check.
  if (allowDetour && detour && world.timeSec < _afDetourUntil) {
    if (dist(hero.x, hero.y, detour.x, detour.y) > AT_DETOUR) return { blocked: true, safeGoal: detour };
  }
  const isFragile = isFragileHero(hero);
  const probeRange = scoutingRange(context);
  const bush = findDarkBush(context, goal, isFragile, probeRange);
  if (!bush) return FREE;
  const { x, y } = bush.center;
  const distance = dist(hero.x, hero.y, x, y);
  // A bot that fails this roll walks on as if it had not noticed the bush.
  if (!isChecked(context, bush)) return FREE;
  // A bush this far away was found only because a scouting skill reaches it. If the cast fails,
  // the hero keeps walking, since there is still time to react nearer by.
  if (distance > NEAR) return probe(context, bush) ? PROBED : FREE;
  // A ward is tried before a skill; either one uses up the turn.
  if (wardBush(context, bush, distance)) return PROBED;
  const { hasLongRangeProbe } = getBotHeroProfile(hero.heroId ?? '');
  const isInProbeRange = distance <= probeRange || (hasLongRangeProbe && distance <= LONG_PROBE);
  // The pause must be checked again here: during it probeRange is 0, yet a hero with a long probe
  // would still pass the distance test up to 940.
  if (isInProbeRange && mayProbe(context) && probe(context, bush)) return PROBED;
  // Only fragile heroes without an ally nearby walk around, and only from 680 on. Between 680 and
  // 980 they approach further, which may bring the bush into ward or skill range.
  if (!allowDetour || !isFragile || distance > DETOUR_FROM || hasCompany(context)) return FREE;
  return tactical.sampleFogRisk(x, y) >= DETOUR_RISK ? walkAround(context, goal, bush) : FREE;
}

const HURT = 0.5;

function isFragileHero(hero: Unit): boolean {
  const { archetype, isEngage } = getBotHeroProfile(hero.heroId ?? '');
  if (archetype === 'marksman' || archetype === 'mage' || (archetype === 'support' && !isEngage)) return true;
  return healthRatio(hero) < HURT;
}

// ---------------------------------------------------------------- the bush

const NEAR = 980;
const NEAREST = 120;
const BESIDE_WALK_SQ = 480 * 480;
/**
 * Least fog risk at which a bush counts as dark. A risk of 0.7 concerns a fragile hero, but not
 * the others.
 */
const FOG = { fragile: 0.55, others: 0.9 };

/**
 * The first hidden bush next to the path; if there is none nearby, the nearest one in range of a scouting
 * skill.
 */
function findDarkBush(
  context: BotActionContext,
  goal: Vec2,
  isFragile: boolean,
  probeRange: number,
): MapBush | undefined {
  const { world, hero, tactical } = context;
  const leastRisk = isFragile ? FOG.fragile : FOG.others;
  const { bushes } = world.map;
  let far: MapBush | undefined;
  let reach = Math.max(NEAR, probeRange);
  for (let i = 0; i < bushes.length; i++) {
    const bush = bushes[i]!;
    const { x, y } = bush.center;
    const distanceSq = distSq(hero.x, hero.y, x, y);
    // Skips bushes out of range and those the hero practically stands in.
    if (distanceSq > reach * reach || distanceSq < NEAREST * NEAREST) continue;
    // A bush at the destination itself is no obstacle: the bot means to go there.
    if (distSq(goal.x, goal.y, x, y) <= NEAREST * NEAREST) continue;
    if (pointSegmentDistSq(x, y, hero.x, hero.y, goal.x, goal.y) > BESIDE_WALK_SQ) continue;
    // Sturdy heroes care only about bushes around the river.
    if (!isFragile && !isInRiverBand(world, x, y)) continue;
    // The cheaper tests come first; isKnown may go through all units.
    if (tactical.sampleFogRisk(x, y) < leastRisk || isKnown(context, bush)) continue;
    // Any bush within 980 ends the search, so among several near ones the order of the map's list
    // decides, not the distance.
    if (distanceSq <= NEAR * NEAR) return bush;
    far = bush;
    // Shrinks the search radius to this bush, so a later far one replaces it only if it is no
    // farther away. With bushes at 2000 and then 1500, the one at 1500 remains.
    reach = Math.sqrt(distanceSq);
  }
  return far;
}

/**
 * A bush counts as known if its center is visible, a living teammate stands in it, or the team has
 * a ward there.
 */
function isKnown({ world, team }: BotActionContext, { bushId, center: { x, y } }: MapBush): boolean {
  if (world.vision.isPointVisibleToTeam(team, x, y)) return true;
  const { units } = world;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.bushId === bushId && unit.alive && unit.team === team) return true;
  }
  return hasOwnWardNear(units, team, x, y, bushId);
}

const DECISION_SEC = 3;

/** Whether the bot remembers to check the bush; decided once for a few seconds. */
function isChecked({ world, hero, tier }: BotActionContext, { bushId }: MapBush): boolean {
  const memory = botMemory(hero);
  memory._afBushDecisions ??= new Map();
  let decision = memory._afBushDecisions.get(bushId);
  // Without the stored decision, the chance would be rolled again every turn, and even a careless
  // bot would soon notice the bush. With a skill of 0.6, about six rolls in ten succeed and hold
  // for three seconds.
  if (!decision || world.timeSec >= decision.until) {
    const allow = world.rng.ai.next() <= tier.antiFacecheckSkill;
    decision = { allow, until: world.timeSec + DECISION_SEC };
    memory._afBushDecisions.set(bushId, decision);
  }
  return decision.allow;
}

// ---------------------------------------------------------------- checking it with a skill

const WARD_PAUSE_SEC = { early: 28, later: 16, earlyUntil: 115 };
const FARSIGHT_RANGE = 3800;
const WARD_RANGE = 590;
const WARD_FROM_SEC = 48;
const WARD_SPACING = 760;

function wardBush(
  { world, hero, team, telemetry }: BotActionContext,
  bush: MapBush,
  distance: number,
): boolean {
  const now = world.timeSec;
  const memory = botMemory(hero);
  // At 100 seconds the last ward must be 28 seconds old; at 200 seconds, 16 are enough.
  const pause = now < WARD_PAUSE_SEC.earlyUntil ? WARD_PAUSE_SEC.early : WARD_PAUSE_SEC.later;
  if (now - memory._lastFacecheckWardAt < pause) return false;
  let slot = -1;
  // The trinket has priority because it reaches far beyond 590; a stealth ward is considered only
  // when the trinket is not ready or the bush is too far for it.
  if (hasReadyTrinket(world, hero, 't_blue') && distance <= FARSIGHT_RANGE) slot = TRINKET_SLOT;
  else if (distance <= WARD_RANGE && now >= WARD_FROM_SEC) slot = stealthWardSlot(world, hero);
  if (slot < 0) return false;
  const { x, y } = bush.center;
  // No ward is spent on the team's own territory or within 760 of one of its stealth wards.
  if (isOwnTerritory(world, team, x, y) || hasOwnStealthWardNear(world.units, team, x, y, WARD_SPACING)) {
    return false;
  }
  // Time and statistics are recorded only after success, so a failed attempt does not start the
  // pause.
  if (!placeWard(world, hero, slot, x, y)) return false;
  memory._lastFacecheckWardAt = now;
  telemetry.incHero(hero.id, 'wardsPlaced');
  telemetry.incHero(hero.id, 'bushProbes');
  return true;
}

const PROBE_PAUSE_SEC = 4.5;
const LONGEST_PROBE = 5200;
const LONG_PROBE = 940;

function mayProbe({ world, hero }: BotActionContext): boolean {
  return world.timeSec - botMemory(hero)._lastBushProbeAt >= PROBE_PAUSE_SEC;
}

/** How far the hero can currently scout with a skill; 0 if it has none. */
function scoutingRange(context: BotActionContext): number {
  const { world, hero } = context;
  const isBusy = hero.channelState || hero.castState || hero.autoAttack.phase === 'windup';
  // A hero that is channeling, casting or winding up an attack counts as having no skill, which
  // also limits the bush search to 980.
  if (!hero.skills || isBusy || !mayProbe(context)) return 0;
  let range = 0;
  for (const key of SKILL_KEYS) {
    // The ultimate is not spent on scouting.
    if (key === 'R' || !isScoutingSkillId(hero.skills[key].def.id)) continue;
    if (isSkillReady(world, hero, key)) range = Math.max(range, skillCastRange(hero.skills[key]));
  }
  return Math.min(LONGEST_PROBE, range);
}

function probe({ world, hero, tier, telemetry }: BotActionContext, { center }: MapBush): boolean {
  // As with wards, a failed cast leaves the pause untouched, so the next turn may try again.
  if (!castScoutingSkill(world, hero, center.x, center.y, tier, telemetry)) return false;
  botMemory(hero)._lastBushProbeAt = world.timeSec;
  telemetry.incHero(hero.id, 'bushProbes');
  return true;
}

// ---------------------------------------------------------------- walking around it

const DETOUR_FROM = 680;
const DETOUR_RISK = 1;
const COMPANY_RADIUS = 850;

function hasCompany({ hero, allies }: BotActionContext): boolean {
  // The hero itself is included in the list.
  return countWithin(allies, hero, COMPANY_RADIUS) > 1;
}

const ASIDE = 560;
const AHEAD = 220;
const CLEAR_OF_BUSH = 420;
const MOST_BACKWARDS = 80;
const DETOUR_SEC = 1.35;
const COUNT_PAUSE_SEC = 4;

function walkAround(context: BotActionContext, goal: Vec2, { center }: MapBush): FacecheckVerdict {
  const { world, hero, telemetry } = context;
  // A vector of length 1, so that the offsets below are real distances.
  const ahead = normalize(goal.x - hero.x, goal.y - hero.y);
  const left = findWayAround(context, center, ahead, ASIDE);
  const right = findWayAround(context, center, ahead, -ASIDE);
  // Undefined if either side has no usable point; the next line then takes whichever exists. On a
  // tie the left side wins.
  const isLeftShorter =
    left && right && distSq(left.x, left.y, goal.x, goal.y) <= distSq(right.x, right.y, goal.x, goal.y);
  const safeGoal = isLeftShorter ? left : (right ?? left);
  if (!safeGoal) return FREE;
  const now = world.timeSec;
  const memory = botMemory(hero);
  // Counts a longer avoidance once rather than for every new detour point, which may come every
  // 1.35 seconds.
  if (now - memory._lastFacecheckAvoidAt > COUNT_PAUSE_SEC) {
    memory._lastFacecheckAvoidAt = now;
    telemetry.incHero(hero.id, 'facecheckAvoids');
  }
  memory._afDetourPos = safeGoal;
  memory._afDetourUntil = now + DETOUR_SEC;
  return { blocked: true, safeGoal };
}

function findWayAround(
  { world, hero, team, isUnsafeUnderEnemyTurret }: BotActionContext,
  center: Vec2,
  ahead: Vec2,
  aside: number,
): Vec2 | undefined {
  // Walking along (1, 0) with 560 aside, the point lies at (220, 560) from the bush: past it and
  // about 602 away. A negative value mirrors it to the other side.
  const point = world.navGrid.clampToWalkable(
    center.x - ahead.y * aside + ahead.x * AHEAD,
    center.y + ahead.x * aside + ahead.y * AHEAD,
    team,
  );
  // Moving the point onto walkable ground can push it back towards the bush; closer than 420 it is
  // useless as a detour.
  if (distSq(point.x, point.y, center.x, center.y) < CLEAR_OF_BUSH * CLEAR_OF_BUSH) return undefined;
  // Progress along the walking direction, negative if the point lies behind the hero. Stepping
  // back up to 80 is accepted; a longer retreat or an unsafe turret rules the side out.
  const forward = (point.x - hero.x) * ahead.x + (point.y - hero.y) * ahead.y;
  return forward < -MOST_BACKWARDS || isUnsafeUnderEnemyTurret(point.x, point.y) ? undefined : point;
}

/** Walks to a point, but avoids or checks hidden bushes on the way. */
export function moveWithAntiFacecheck(
  context: BotActionContext,
  x: number,
  y: number,
  urgent: boolean,
  allowWard = true,
): void {
  // A blocked verdict without a detour point gives no movement order, so the ward or skill just
  // used can take effect first.
  const { blocked, safeGoal } = checkAntiFacecheck(context, { x, y }, allowWard);
  if (!blocked) context.moveTo(x, y, urgent);
  else if (safeGoal) context.moveTo(safeGoal.x, safeGoal.y);
}
