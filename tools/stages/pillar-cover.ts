/*
 * Picks the hero's next move near the closest pillar by trying out three ways: stand, or circle in
 * either direction. Each way is simulated a little over a second ahead by `expectHits`, in which
 * the enemies chase the hero, and the cheapest one becomes the stage input. The choice is made
 * afresh on every call and nothing is kept in between.
 */
import { stageArenaPillars, telegraphDepth } from '#adventure/common/arena-geometry';
import { advanced, directionTo, groundDistance } from '#adventure/common/ground-geometry';
import type { StageInput } from '#adventure/stage/run/input-trace';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { ScenePoint } from '#core/sessions/arena-scene';

/*
 * Beasts run straight at the hero, so a pillar between them holds them up, and it stops arrows. The player walks
 * round it in the direction in which he expects the fewest hits.
 */

type Pillar = (typeof stageArenaPillars)[number];

const ORBIT_M = 2.5;
const NEARBY_M = 5;
const LOOK_AHEAD = { steps: 14, sec: 0.1 };
/** Enemies with at least this range shoot. */
const SHOOTS_FROM_M = 5.5;
const HERO_RADIUS_M = 0.8;
/**
 * Spreads a blow evenly over time: an enemy with 50 `ad` costs 4 per step of 0.1 seconds in reach.
 */
const SECONDS_PER_BLOW = 1.25;
/** Breaks ties in favour of standing still and of distance. */
const TIRING = 0.02;
/**
 * Melee enemies cost a little before they can strike: 0.6 m short of reach adds a fifth of a blow.
 */
const UNEASE = { withinM: 2.6, share: 0.1 };

export function steerBehindPillar(run: StageRun): StageInput {
  const { player } = run;
  const pillar = stageArenaPillars.reduce((nearest, other) =>
    groundDistance(player, other) < groundDistance(player, nearest) ? other : nearest,
  );
  // Too far away for cover, so the hero walks straight to the pillar without weighing hits.
  if (groundDistance(player, pillar) > NEARBY_M) return steer(directionTo(player, pillar));
  const ways = [0, 1, -1].map((turn) => ({
    turn,
    cost: expectHits(run, pillar, turn) + TIRING * Math.abs(turn),
  }));
  // On equal cost the earlier way stays, and standing still is listed first.
  const best = ways.reduce((cheapest, way) => (way.cost < cheapest.cost ? way : cheapest));
  return steer(headingAround(pillar, player, best.turn));
}

function steer({ x, z }: ScenePoint): StageInput {
  return { moveX: x, moveZ: z };
}

/** With `turn` 0, only corrects the distance from the pillar. */
function headingAround(pillar: Pillar, at: ScenePoint, turn: number): ScenePoint {
  const out = directionTo(pillar, at);
  // Positive when the hero is too close: at 2 m it is 0.5, and he is sent outwards.
  const gap = ORBIT_M - groundDistance(at, pillar);
  // Between 2.1 and 2.9 m he stands still, which avoids constant small corrections.
  if (turn === 0) return Math.abs(gap) > 0.4 ? directionTo(at, advanced(at, out, gap)) : { x: 0, z: 0 };
  // A step at right angles to the pillar's direction; the sign of `turn` picks the side. Without
  // the correction below, such steps would lead ever further outwards.
  const along = { x: at.x - out.z * turn, z: at.z + out.x * turn };
  return directionTo(at, advanced(along, out, 1.2 * gap));
}

/** The damage of the next moments, if all enemies keep running at the hero. */
function expectHits(run: StageRun, pillar: Pillar, turn: number): number {
  const { player, telegraphs } = run;
  const { steps, sec } = LOOK_AHEAD;
  // Positions are copied, so the simulation doesn't move the real enemies.
  const foes = run.enemies.filter(({ alive }) => alive).map((enemy) => ({ enemy, at: pointOf(enemy) }));
  let hero = pointOf(player);
  let damage = 0;
  for (let time = sec; time < steps * sec; time += sec) {
    hero = advanced(hero, headingAround(pillar, hero, turn), player.speed * sec);
    for (const telegraph of telegraphs) {
      const left = telegraph.duration - telegraph.elapsed;
      // True in just one step, so a telegraph counts once: with 0.25 seconds left it strikes in
      // the step that ends at 0.3.
      const isDue = !telegraph.fromPlayer && left > time - sec && left <= time;
      if (isDue && telegraphDepth(telegraph, hero.x, hero.z) >= -0.1) damage += telegraph.damage;
    }
    for (const foe of foes) {
      const { enemy } = foe;
      // Timers count from now, so an enemy stunned beyond the simulated time neither moves nor
      // strikes.
      if (Math.max(enemy.stunTimer, enemy.knockupTimer) > time) continue;
      const gap = groundDistance(foe.at, hero) - enemy.range;
      const blow = (enemy.ad * sec) / SECONDS_PER_BLOW;
      const isArcher = enemy.range >= SHOOTS_FROM_M;
      if (!isArcher) damage += blow * UNEASE.share * Math.max(0, UNEASE.withinM - gap);
      // Out of reach an enemy runs on, in reach it strikes. The pillar stops only archers, and
      // their blows count half while the hero circles.
      if (gap > HERO_RADIUS_M) foe.at = chase(run, enemy, { from: foe.at, to: hero, time });
      else if (!isArcher) damage += blow;
      else if (!isCovered(pillar, foe.at, hero)) damage += turn === 0 ? blow : blow / 2;
    }
  }
  return damage;
}

function chase(
  run: StageRun,
  { speed, radius, slowTimer }: StageEnemy,
  { from, to, time }: { from: ScenePoint; to: ScenePoint; time: number },
): ScenePoint {
  const pace = slowTimer > time ? speed / 2 : speed;
  return run.clampToArena(advanced(from, directionTo(from, to), pace * LOOK_AHEAD.sec), radius);
}

function isCovered(pillar: Pillar, from: ScenePoint, to: ScenePoint): boolean {
  const { x, z } = directionTo(from, to);
  const [dx, dz] = [pillar.x - from.x, pillar.z - from.z];
  // How far along the shot the pillar lies. It covers if it is between both ends and the line
  // passes within its radius: for a shot from (0, 0) to (10, 0), a pillar at (5, 1) with radius
  // 1.5 is 1 off the line and covers.
  const along = dx * x + dz * z;
  return along > 0 && along < groundDistance(from, to) && Math.abs(dx * z - dz * x) < pillar.r;
}

function pointOf({ x, z }: ScenePoint): ScenePoint {
  return { x, z };
}
