import { botMemory } from '#core/bots/awareness/bot-memory';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { pacedRolls } from '#core/bots/jungle/combo-pace';
import { tryCombo } from '#core/bots/skills/combo';
import { type BotActionContext, combatContextOf } from '#core/bots/turn/bot-contexts';
import { clamp, dist, distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapCrabSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/**
 * The river crab runs up and down the river without fighting back, so the bot has to search for it and
 * catch it.
 */

// ---------------------------------------------------------------- the search

/** Where a jungler searches for the crab of a site. */
export interface CrabTrail extends Vec2 {
  /** Set if the team sees it. */
  crab: Unit | undefined;
  /** Whether the hero is already attacking it. */
  isEngaged: boolean;
}

const HURT = 0.98;
const HUNTED_SEC = 6.5;
const HUNT_RADIUS = 1750;
const MEMORY_SEC = 5;
const AT_MEMORY = 140;
const SWEEP_RADIUS = 1500;

/** The crab's position, its last known one, or a search position along the river. */
export function trackCrab({ world, hero }: BotActionContext, { id, pos }: MapCrabSite): CrabTrail {
  const now = world.timeSec;
  const memory = botMemory(hero);
  const crab = findVisibleCrab(world, hero, id);
  if (crab) {
    rememberCrab(hero, crab, id, now);
    const isHunted = healthRatio(crab) < HURT && now - crab.monsterData!.lastDamagedByHeroAt < HUNTED_SEC;
    const isEngaged = isHunted && dist(hero.x, hero.y, crab.x, crab.y) <= HUNT_RADIUS;
    return { x: crab.x, y: crab.y, crab, isEngaged };
  }
  const last = memory._crabLastSeenPos;
  if (last && memory._crabLastSeenId === id && now - memory._crabLastSeenAt <= MEMORY_SEC) {
    if (dist(hero.x, hero.y, last.x, last.y) > AT_MEMORY) {
      return { x: last.x, y: last.y, crab: undefined, isEngaged: false };
    }
  }
  const end = sweepRiver(hero, id, pos);
  const isNear = dist(hero.x, hero.y, pos.x, pos.y) <= SWEEP_RADIUS;
  const { x, y } = isNear ? end : pos;
  return { x, y, crab: undefined, isEngaged: false };
}

export function findVisibleCrab({ units, vision }: World, { team }: Unit, siteId: string): Unit | undefined {
  if (team === 'neutral') return undefined;
  const visibleIds = vision.getTeamVisibleSet(team);
  return units.find((unit) => unit.alive && unit.monsterData?.campId === siteId && visibleIds.has(unit.id));
}

function rememberCrab(hero: Unit, { x, y }: Unit, siteId: string, now: number): void {
  const memory = botMemory(hero);
  memory._crabLastSeenId = siteId;
  memory._crabLastSeenPos = { x, y };
  memory._crabLastSeenAt = now;
}

const SWEEP = 650;
const AT_END = 220;

/** Walks to one end of the crab's route, then to the other. */
function sweepRiver(hero: Unit, siteId: string, site: Vec2): Vec2 {
  const memory = botMemory(hero);
  memory._crabSweepDirs ??= new Map();
  const dir = memory._crabSweepDirs.get(siteId) ?? 1;
  const end = sweepEnd(site, dir);
  if (dist(hero.x, hero.y, end.x, end.y) > AT_END) return end;
  const back = dir === 1 ? -1 : 1;
  memory._crabSweepDirs.set(siteId, back);
  return sweepEnd(site, back);
}

/** The river runs diagonally from corner to corner. */
function sweepEnd({ x, y }: Vec2, dir: 1 | -1): Vec2 {
  const step = SWEEP * Math.SQRT1_2 * dir;
  return { x: x + step, y: y - step };
}

// ---------------------------------------------------------------- the hunt

const FLUENT_RATE = 0.5;
const LEAST_PACE = 0.35;
const WALKING_SPEED = 35;

/** Attacks a river crab or runs to where it will be; always performs an action. */
export function chaseScuttleCrab(context: BotActionContext, crab: Unit): void {
  const { world, hero, tier, moveTo, attackUnit } = context;
  rememberCrab(hero, crab, crab.monsterData!.campId, world.timeSec);
  const rollChance = pacedRolls(context, FLUENT_RATE, LEAST_PACE);
  if (rollChance && tryCombo(combatContextOf(context, crab, rollChance))) return;

  const { phase, cooldownRemaining } = hero.autoAttack;
  const speedSq = crab.vx * crab.vx + crab.vy * crab.vy;
  const reactionSec = clamp(1 / Math.max(3, tier.decisionHz), 0.1, 0.2);
  const mayLead = phase !== 'windup' && speedSq > WALKING_SPEED * WALKING_SPEED;
  if (mayLead && (cooldownRemaining > reactionSec || isSlippingAway(world, hero, crab))) {
    const { x, y } = leadPoint(world, hero, crab);
    moveTo(x, y, true);
  } else {
    attackUnit(crab.id);
  }
}

const JUST_HIT_SEC = 5;
const FLEEING_SPEED = 80;

/** Whether a melee hero's next attack would just fail to reach the fleeing crab. */
function isSlippingAway({ timeSec }: World, hero: Unit, crab: Unit): boolean {
  const { vx, vy, radius, monsterData } = crab;
  if (hero.stats.rangeType !== 'melee' || timeSec - monsterData!.lastDamagedByHeroAt >= JUST_HIT_SEC) {
    return false;
  }
  if (vx * vx + vy * vy <= FLEEING_SPEED * FLEEING_SPEED) return false;
  const reach = hero.stats.range + hero.radius + radius;
  const distance = dist(hero.x, hero.y, crab.x, crab.y);
  if (distance <= reach - 52 || distance > reach + 12) return false;
  return (crab.x - hero.x) * vx + (crab.y - hero.y) * vy > 0;
}

const LEAD_SEC = 0.42;
const TOO_CLOSE_SQ = 48 * 48;
const CLOSE_LEAD = 165;

function leadPoint({ navGrid }: World, hero: Unit, { x, y, vx, vy }: Unit): Vec2 {
  const lead = { x: x + LEAD_SEC * vx, y: y + LEAD_SEC * vy };
  if (distSq(hero.x, hero.y, lead.x, lead.y) <= TOO_CLOSE_SQ) {
    const scale = CLOSE_LEAD / Math.sqrt(vx * vx + vy * vy);
    lead.x = x + vx * scale;
    lead.y = y + vy * scale;
  }
  return navGrid.isWalkable(lead.x, lead.y, hero.team) ? lead : { x, y };
}
