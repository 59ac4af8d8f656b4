/*
 * Tries the hero's means of rescue in a fixed order and stops at the first that works: its own W,
 * then a stasis item, then Flash. Flash passes through several gates: a chance from health and
 * tier, the roll, a ready slot, a landing that walls do not spoil, and a check that the hero is
 * not lost anyway. After a successful Flash, keepRunning writes the retreat into the bot's memory,
 * which outlasts this call. A result of true means that an order was carried out.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin, findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { castSelfSkill } from '#core/bots/skills/self-casts';
import { castFlash, FLASH_RANGE, flightAngle } from '#core/bots/spells/flash';
import { flashSlot, isReady, stasisItemSlot } from '#core/bots/spells/loadout-slots';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { isPointUnderEnemyTurretUnsafe } from '#core/bots/turrets/turret-cover';
import { cos, sin } from '#core/kernel/deterministic-math';
import { dist, distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/**
 * Applies to threats that are not severe; a severe one is answered at any health.
 */
const LOW_HEALTH = 0.35;
const SHIELD_SKILL = 0.45;

/** Protects the hero from a threat it cannot walk away from: with a shield, stasis or Flash. */
export function tryDefensiveEmergency(
  context: BotActionContext,
  safePoint: Vec2,
  severe: boolean,
  threat?: Vec2,
): boolean {
  const { hero, tier } = context;
  if (!severe && healthRatio(hero) > LOW_HEALTH) return false;
  // W is tried for severe threats alone. If it cannot be cast, the stasis item and Flash still get
  // their turn.
  if (severe && tier.dodgeProb >= SHIELD_SKILL && castSelfW(context)) return true;
  return enterStasis(context) || flashAway(context, safePoint, severe, threat);
}

function castSelfW({ world, hero }: BotActionContext): boolean {
  const skill = hero.skills?.W;
  // A W that needs a target or a point is left alone, since no aim is worked out here.
  if (!skill || skill.rank === 0 || !isReady(skill) || skill.def.targetType !== 'self') return false;
  return castSelfSkill(world, hero, 'W');
}

function enterStasis({ world, hero, tier, rollChance }: BotActionContext): boolean {
  const slot = stasisItemSlot(hero);
  // The slot is checked first, so no random number is drawn without a ready item. A refused order
  // gives false, and Flash is tried next.
  if (slot < 0 || !rollChance(tier.activeItemUseRate)) return false;
  return world.applyUnitCommand(hero, { type: 'UseItem', slot }).ok;
}

// ---------------------------------------------------------------- flash

function flashAway(
  context: BotActionContext,
  safePoint: Vec2,
  severe: boolean,
  threat: Vec2 | undefined,
): boolean {
  const { world, hero, visibleEnemies, takeover, rollChance } = context;
  const chance = flashChance(context, severe);
  // The random decision comes first; the more expensive checks only run if it succeeds.
  if (chance === 0 || !rollChance(chance)) return false;
  const slot = flashSlot(hero);
  if (slot < 0) return false;
  // Stays undefined if the caller names no threat and no enemy is visible; pickLanding then uses
  // safePoint as it is.
  const origin = threat ?? findNearest(visibleEnemies, hero);
  const landing = pickLanding(context, safePoint, origin);
  // During a takeover Flash is not saved, even if the hero is nearly lost.
  if (!landing || (!takeover && isHopeless(context, landing))) return false;

  // Has to be noted before the cast, which moves the hero; keepRunning compares both places.
  const before = { x: hero.x, y: hero.y };
  if (!castFlash(world, hero, slot, landing)) return false;
  keepRunning(context, before, origin);
  return true;
}

/** 0 if Flash is not needed yet. */
function flashChance({ hero, tier, takeover }: BotActionContext, severe: boolean): number {
  const health = healthRatio(hero);
  // A severe threat raises the limit: at 0.5 health Flash is wanted if the threat is severe, but
  // not otherwise. During a takeover both limits are lower.
  const isWanted = health < (takeover ? 0.32 : 0.36) || (severe && health < (takeover ? 0.55 : 0.68));
  if (!isWanted) return 0;
  if (takeover) return 0.45;
  const { dodgeFlashProb } = tier;
  // Under a severe threat below 0.52 health, a tier with 0.1 gets 0.25, while one with 0.6 keeps
  // 0.6. A tier with 0 stays at 0 and never flashes here.
  return severe && health < 0.52 && dodgeFlashProb > 0 ? Math.max(dodgeFlashProb, 0.25) : dodgeFlashProb;
}

const SHORT_STEP = 250;
const FLIGHT = 380;

/** Prefers the greatest distance. Undefined if a wall would stop the Flash. */
function pickLanding(context: BotActionContext, safePoint: Vec2, threat: Vec2 | undefined): Vec2 | undefined {
  const { world, hero, team } = context;
  // A point this near would waste most of the Flash. A step of 150, for example, becomes a flight
  // of 380 at the angle given by flightAngle.
  if (threat && distSq(hero.x, hero.y, safePoint.x, safePoint.y) <= SHORT_STEP * SHORT_STEP) {
    const angle = flightAngle(hero, world.map.fountain[team], threat);
    const point = { x: hero.x + FLIGHT * cos(angle), y: hero.y + FLIGHT * sin(angle) };
    // If the longer flight ends under a dangerous turret, the nearer safePoint is tried instead.
    // If a wall spoils it, there is no second try.
    if (!isPointUnderEnemyTurretUnsafe(world, team, point.x, point.y, hero.radius)) {
      return leadsAway(context, point) ? point : undefined;
    }
  }
  return leadsAway(context, safePoint) ? safePoint : undefined;
}

/** Whether Flash in this direction covers at least half its range. */
function leadsAway({ world, hero, team }: BotActionContext, { x, y }: Vec2): boolean {
  const { navGrid } = world;
  const landing = navGrid.resolveBlinkPoint(hero.x, hero.y, x, y, FLASH_RANGE, hero.terrainRadius, team);
  // A near point is measured by its own distance: one 300 away needs a landing at least 150 away.
  const wished = Math.min(FLASH_RANGE, dist(hero.x, hero.y, x, y));
  return dist(hero.x, hero.y, landing.x, landing.y) >= 0.5 * wished;
}

const HOPELESS_CAUTION = 0.65;
const HOPELESS_HEALTH = 0.14;

/** Whether the hero is alone and enemies would still reach it after Flash, so that it is better saved. */
function isHopeless(
  { world, hero, team, tier, allies, visibleEnemies }: BotActionContext,
  { x, y }: Vec2,
): boolean {
  // Every condition has to hold. A wall between hero and landing is enough to make Flash
  // worthwhile, because enemies cannot follow in a straight line.
  return (
    tier.retreatCaution >= HOPELESS_CAUTION &&
    healthRatio(hero) < HOPELESS_HEALTH &&
    countWithin(visibleEnemies, hero, 680) >= 3 &&
    countWithin(allies, hero, 900) <= 1 &&
    countWithin(visibleEnemies, { x, y }, 520) > 0 &&
    !world.navGrid.raycastWall(hero.x, hero.y, x, y, team, 'none', hero.terrainRadius).hit
  );
}

/** After using Flash to escape a lost fight, the hero keeps running for a while. */
function keepRunning(context: BotActionContext, before: Vec2, threat: Vec2 | undefined): void {
  const { world, hero, team, allies, visibleEnemies } = context;
  const health = healthRatio(hero);
  // Runs from the old place to the new one, so this has to happen after the Flash.
  const isBehindWall = world.navGrid.raycastWall(
    before.x,
    before.y,
    hero.x,
    hero.y,
    team,
    'none',
    hero.terrainRadius,
  ).hit;
  const isOutnumbered = countWithin(visibleEnemies, hero, 950) > countWithin(allies, hero, 1150);
  // At 0.4 health the hero runs on if it crossed a wall or is outnumbered; at 0.46 only the wall
  // counts. Below 0.32 it runs on in any case.
  if (health >= 0.32 && !(isBehindWall && health < 0.48) && !(isOutnumbered && health < 0.45)) return;
  const memory = botMemory(hero);
  memory._escapeFlashUntil = world.timeSec + (health < 0.28 ? 5.5 : 3.2);
  memory._retreatCommitUntil = memory._escapeFlashUntil;
  // Copies the coordinates, so the remembered place does not move along with the threat. Without a
  // threat, the place the hero fled from serves instead.
  memory._escapeFlashThreatPos = threat ? { x: threat.x, y: threat.y } : before;
  world.applyUnitCommand(hero, { type: 'Stop' });
}
