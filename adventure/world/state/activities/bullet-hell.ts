/*
 * Queues ground attacks at a shrinking interval and scatters orbs around the activity's centre.
 * Two independent countdowns on the world state drive each step, one for the next attack and one
 * for the next orb. An attack is only announced here as a telegraph; stepTelegraphs ages it,
 * detonates it and counts how the player fared.
 */
import { facingTo, facingVector, pointAround } from '#adventure/common/ground-geometry';
import type { PveTelegraph, TelegraphArea } from '#adventure/common/pve-records';
import { type ActivityRules, centreOf } from '#adventure/world/state/activities/activity-rules';
import { spawnLootOrb } from '#adventure/world/state/activities/pickups';
import type { WorldActivityRun } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { cos, sin } from '#core/kernel/deterministic-math';
import type { ScenePoint } from '#core/sessions/arena-scene';

type Pattern = Pick<PveTelegraph, keyof TelegraphArea | 'duration' | 'color'>;

/**
 * The gap is 1.18 seconds at the start, 0.98 after 20 seconds and stays at 0.68 from second 50 on.
 * Warnings last 1.05 to 1.2 seconds, so later ones overlap.
 */
const SPACING = { firstSec: 1.18, shrinkPerSec: 0.01, leastSec: 0.68 };
const DAMAGE_SHARE = 0.14;
const ORBS = { everySec: 2.6, nearest: 4.5, spread: 8.5, firstValue: 120, value: 140 };
const BEAM = { turn: 0.72, length: 28 };

/** Different attack patterns follow each other ever faster, while the player collects orbs. */
export const BULLET_HELL: ActivityRules = {
  begin(state) {
    const { x, z } = state.player;
    spawnLootOrb(state, { x: x + 5, z: z - 5 }, { kind: 'spirit_orb', value: ORBS.firstValue });
  },

  step(state, run, dt) {
    state.activitySpawnTimer -= dt;
    state.activityOrbTimer -= dt;
    if (state.activitySpawnTimer <= 0) warn(state, run);
    // This return has to stay below the attack check, or attacks would wait for the orb timer.
    if (state.activityOrbTimer > 0) return;
    state.activityOrbTimer = ORBS.everySec;
    const spot = pointAround(
      centreOf(run),
      state.rand() * 2 * Math.PI,
      ORBS.nearest + state.rand() * ORBS.spread,
    );
    spawnLootOrb(state, spot, { kind: 'spirit_orb', value: ORBS.value });
  },

  outlast: (_state, run) => `存活通关！极限闪避 ${run.perfectDodges}次 · 灵珠 ${run.orbsCollected}颗`,
};

function warn(state: WorldState, run: WorldActivityRun): void {
  const { player } = state;
  const elapsed = run.durationSec - run.timeRemainingSec;
  state.activitySpawnTimer = Math.max(SPACING.leastSec, SPACING.firstSec - SPACING.shrinkPerSec * elapsed);
  state.telegraphs.push({
    id: state.nextId('bh'),
    sourceId: 'bullet_hell',
    fromPlayer: false,
    ...pattern(++state.activityPatternStep, centreOf(run), player),
    y: player.groundY,
    elapsed: 0,
    damage: Math.round(DAMAGE_SHARE * player.maxHp),
    cc: 'none',
    ccDuration: 0,
  });
}

/**
 * Cycles through line, cone and circle by the running count. Place and direction are taken once,
 * when the warning appears, so the shape does not follow a player who moves on.
 */
function pattern(count: number, centre: ScenePoint, { x, z }: ScenePoint): Pattern {
  if (count % 3 === 1) {
    // Beams come every third count, so each is turned 2.16 radians, about 124 degrees, from the
    // previous one. Its anchor lies 14 behind the centre, half the length, to make the beam cross
    // the middle.
    const angle = BEAM.turn * count;
    return {
      shape: 'line',
      ...pointAround(centre, angle, -BEAM.length / 2),
      dirX: cos(angle),
      dirZ: sin(angle),
      radius: 1.9,
      length: BEAM.length,
      angleRad: 0,
      duration: 1.15,
      color: '#f43f5e',
    };
  }
  if (count % 3 === 2) {
    const direction = facingVector(facingTo(centre, { x, z }));
    return {
      shape: 'cone',
      ...centre,
      dirX: direction.x,
      dirZ: direction.z,
      radius: 14.5,
      length: 0,
      angleRad: 0.42 * Math.PI,
      duration: 1.2,
      color: '#fb923c',
    };
  }
  return {
    shape: 'circle',
    x,
    z,
    dirX: 0,
    dirZ: 1,
    radius: 3.6,
    length: 0,
    angleRad: 2 * Math.PI,
    duration: 1.05,
    color: '#a78bfa',
  };
}
