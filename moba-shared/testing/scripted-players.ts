/*
 * Steers the heroes of both teams through ordinary unit commands. The teams are spawned first, and
 * then playHeroes is meant to run once per tick; a hero decides only on some ticks and follows its
 * earlier order in between. Each decision spends skill points and, where possible, gold, and then
 * settles on retreating, fighting or marching.
 */
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { distSq } from '#core/kernel/geometry';
import { type LaneId, type PlayTeam, SKILL_KEYS, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { castOrderAt } from '#core/testing/cast-order';
import type { MatchWorld } from '#core/world/match-world';

/*
 * Ten heroes that play a match by a few simple rules: walk the lane, fight what stands in the way, go home when hurt
 * and spend their gold there. They fill a match with what real ones are full of, and cost next to nothing.
 */

const LANES: readonly LaneId[] = ['top', 'mid', 'mid', 'bot', 'bot'];
const DECIDES_EVERY_TICKS = 6;
const SIGHT = 900;
const RETREAT_HEALTH = 0.3;

export function spawnTeams(world: MatchWorld): void {
  for (const team of ['blue', 'red'] as const) {
    for (let index = 0; index < world.mode.teamSize; index++) {
      // Blue takes the even offsets and red the odd ones: seed 7 gives 7, 9, 11 to blue and 8, 10,
      // 12 to red. No hero repeats while the roster has at least twice as many entries as a team
      // has members.
      const place = world.rng.seed + index * 2 + (team === 'red' ? 1 : 0);
      const heroId = DEFAULT_HERO_ROSTER_IDS[place % DEFAULT_HERO_ROSTER_IDS.length];
      world.spawnHero({ playerId: `${team}_${index + 1}`, team, heroId });
    }
  }
}

/** Gives the orders of one tick. */
export function playHeroes(world: MatchWorld): void {
  world.heroes.forEach((hero, index) => {
    // Heroes take turns, which spreads the work: index 0 decides on ticks 0, 6 and 12, index 1 on
    // ticks 5, 11 and 17. Index 5 starts again with the first lane.
    if ((world.tick + index) % DECIDES_EVERY_TICKS === 0) decide(world, hero, LANES[index % LANES.length]!);
  });
}

function decide(world: MatchWorld, hero: Unit, lane: LaneId): void {
  learnSkills(world, hero);
  const home = world.map.fountain[hero.team as PlayTeam];
  // Both sides are squared, which makes this a radius of 1000 around the fountain.
  const isHome = distSq(hero.x, hero.y, home.x, home.y) < 1000 * 1000;
  if (isHome || !hero.alive) buyItems(world, hero);
  // A hero busy with a cast, dash or channel gets no order that could interrupt it.
  if (!hero.alive || hero.castState || hero.activeDash || hero.channelState) return;

  const health = hero.hp / hero.stats.maxHp;
  // Two thresholds keep a hurt hero from leaving too early. At 50 % health it fights on in the
  // lane, but at home it waits until it has 90 %.
  if (health < RETREAT_HEALTH || (isHome && health < 0.9)) {
    world.applyUnitCommand(hero, { type: 'Move', ...home });
    return;
  }
  const target = nearestEnemy(world, hero);
  if (target) fight(world, hero, target);
  else if (hero.moveWaypoints.length === 0) world.applyUnitCommand(hero, marchOrder(world, hero, lane));
}

function fight(world: MatchWorld, hero: Unit, target: Unit): void {
  // Anything but a hero is only worth the first skill.
  for (const key of target.kind === 'hero' ? SKILL_KEYS : SKILL_KEYS.slice(0, 1)) {
    const { rank, cooldownRemaining } = hero.skills![key];
    if (rank === 0 || cooldownRemaining > 0) continue;
    // A refused cast moves on to the next key; the first accepted one ends the decision.
    if (world.applyUnitCommand(hero, castOrderAt(hero, key, target)).ok) return;
  }
  if (hero.autoAttack.targetId === target.id) return;
  world.applyUnitCommand(hero, { type: 'AttackUnit', targetId: target.id });
}

/** Heroes before everything else. */
function nearestEnemy(world: MatchWorld, hero: Unit): Unit | undefined {
  let best: Unit | undefined;
  let bestScore = SIGHT * SIGHT;
  for (const unit of world.units) {
    if (!unit.alive || !unit.selectable || unit.team === hero.team || unit.team === 'neutral') continue;
    // The factor applies to the squared distance: a hero 1000 away scores 300,000 and beats
    // another unit 600 away with 360,000. It also stretches the sight limit for heroes to about
    // 1643.
    const score = distSq(hero.x, hero.y, unit.x, unit.y) * (unit.kind === 'hero' ? 0.3 : 1);
    // Visibility is asked last, only for units that would otherwise become the best.
    if (score >= bestScore || !world.vision.getTeamVisibleSet(hero.team as PlayTeam).has(unit.id)) continue;
    best = unit;
    bestScore = score;
  }
  return best;
}

/** To the next corner of the lane, in the direction of the enemy's nexus. */
function marchOrder({ map }: MatchWorld, hero: Unit, lane: LaneId) {
  // Lanes are listed from blue's side. toReversed returns a copy, so the lane in the shared map
  // keeps its order.
  const corners = hero.team === 'blue' ? map.lanes[lane] : map.lanes[lane].toReversed();
  let nearest = 0;
  corners.forEach((corner, index) => {
    if (away(hero, corner) < away(hero, corners[nearest]!)) nearest = index;
  });
  // Of five corners, nearest 2 leads to 3, while nearest 4 stays at 4, the end of the lane.
  const { x, y } = corners[Math.min(nearest + 1, corners.length - 1)]!;
  return { type: 'AttackMove', x, y } as const;
}

function away(hero: Unit, { x, y }: Vec2): number {
  return distSq(hero.x, hero.y, x, y);
}

function learnSkills(world: MatchWorld, hero: Unit): void {
  // Each key gets one try per decision, R first; a point that R does not take is offered to Q.
  for (const key of ['R', 'Q', 'E', 'W'] as const) {
    if (hero.skillPoints === 0) return;
    world.applyUnitCommand(hero, { type: 'LevelUp', slot: SKILL_KEYS.indexOf(key) });
  }
}

function buyItems(world: MatchWorld, hero: Unit): void {
  const held = hero.inventory.map((item) => item?.itemId);
  // Takes the first item of the build order not yet held, so one purchase is tried per decision
  // and nothing once all are held.
  const next = getBotHeroProfile(hero.heroId!).buildOrder.find((itemId) => !held.includes(itemId));
  if (next) world.applyUnitCommand(hero, { type: 'Buy', itemId: next });
}
