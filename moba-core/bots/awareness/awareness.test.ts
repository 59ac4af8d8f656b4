/*
 * Checks what bots remember and how they read the map: memory defaults, expiring notes, the
 * influence grid, enemy habits, lanes and bushes. The memory and tracking tests use small
 * hand-made states with exact numbers, while the lane and bush tests run on the real map and
 * mostly compare relations, such as order or side.
 */
import { expect, it } from 'vitest';
import { botMemory, heroMark } from '#core/bots/awareness/bot-memory';
import { listBushesNear, pickBushAmbushPoint } from '#core/bots/awareness/places/bushes';
import { isOwnTerritory, laneSideOfPoint } from '#core/bots/awareness/places/map-queries';
import { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { scenario } from '#core/testing/scenario';

/**
 * Built once and shared by the three real-map tests, so a change to this world in one would carry
 * over to the next.
 */
const real = scenario({ map: 'real', structures: true });

it("has default values for a bot's memory, and keeps existing ones", () => {
  const hero = scenario().hero('blue');
  hero.customState._diveCommitUntil = 7;
  const memory = botMemory(hero);
  // The first read fills in -99 for the unwritten field, but the stored 7 wins over its default.
  expect([memory._lastComboCastAt, memory._diveCommitUntil]).toEqual([-99, 7]);
  memory._lastComboCastAt = 3;
  expect(hero.customState._lastComboCastAt).toBe(3);
  expect(botMemory(hero)).toBe(memory);
  // The second call would create 6, but the 5 already stored is returned.
  expect([5, 6].map((value) => heroMark(hero, '_lhRoll_', 1, () => value))).toEqual([5, 5]);
});

it('forgets notes when they expire', () => {
  const note = { expiresAt: 118 };
  // The expiry time itself is excluded: valid at 117.9, gone at 118.
  expect(liveNote(note, 117.9)).toBe(note);
  expect([liveNote(note, 118), liveNote(null, 0)]).toEqual([undefined, undefined]);
});

it('paints influence on the grid only', () => {
  const map = new TacticalMap('blue');
  expect([map.gx(-10), map.gx(20000)]).toEqual([0, 29]);
  map.stampRadius(map.danger, 0, 0, 1, 1);
  expect(map.sampleDanger(0, 0)).toBe(1);
  expect(map.sampleDanger(500, 0)).toBeCloseTo(1 - 1 / 1.8);
  // A stamp in the corner reaches four cells, the corner and its three neighbours; the rest of its
  // square lies off the grid.
  expect(map.danger.filter((value) => value > 0)).toHaveLength(4);
});

it('tracks cooldowns and dodging habits of enemies', () => {
  const map = new TacticalMap('blue');
  map.recordObservedEnemyCast(9, 'flash', 300, 100);
  map.recordObservedEnemyCast(9, 'flash', 10, 100);
  // The first cast gives 100 + 300 = 400. The second would give 110, but a ready time never moves
  // back.
  expect([399.9, 400].map((now) => map.isEnemyFlashOnCd(9, now))).toEqual([true, false]);
  expect(map.isEnemyBothSummonersOnCd(9, 200)).toBe(false);

  map.blackboard.enemyJukeHabits.set(9, { sideBias: 0.6, samples: 2, lastUpdatedAt: 0 });
  // After 70 seconds the factor is 1 - 70 / 140 = 0.5, so 0.6 fades to 0.3. At 100 seconds the
  // habit is past its 90-second life.
  expect(map.getEnemyJukeBias(9, 70)?.sideBias).toBeCloseTo(0.3);
  expect(map.getEnemyJukeBias(9, 100)).toBeNull();
  for (let i = 0; i < 25; i++) map.recordSkillshotFired(9, 1, 0, 0, 0, i);
  // Of 25 shots only the last 24 are kept, so the one fired at 0 is dropped.
  expect(map.pendingJukeProbes.map((probe) => probe.firedAt)).toEqual(
    Array.from({ length: 24 }, (_, i) => i + 1),
  );
});

it('places points on the lanes of the real map', () => {
  const { world } = real;
  const [blue, red] = [new TacticalMap('blue'), new TacticalMap('red')];
  for (const lane of ['top', 'mid', 'bot'] as const) {
    const start = world.map.lanes[lane][0]!;
    // Progress is signed from each team's own view, so the same point gives opposite values.
    expect([blue, red].map((map) => map.computeLaneProgress(world, lane, start.x, start.y))).toEqual([-1, 1]);
    const middle = world.map.lanes[lane][Math.floor(world.map.lanes[lane].length / 2)]!;
    expect(blue.classifyLane(world, middle.x, middle.y)).toBe(lane);
  }
  const home = world.map.fountain.blue;
  expect([home, world.map.fountain.red].map(({ x, y }) => isOwnTerritory(world, 'blue', x, y))).toEqual([
    true,
    false,
  ]);
  // By default an offset of 1100 still counts as mid and 1300 does not; with a width of 0, a
  // difference of 1 is enough to leave mid.
  expect([laneSideOfPoint(0, 1300), laneSideOfPoint(0, 1100), laneSideOfPoint(9, 8, 0)]).toEqual([
    'top',
    'mid',
    'bot',
  ]);
});

it('finds bushes and places in them', () => {
  const { world } = real;
  const { width, height } = world.map;
  const bushes = listBushesNear(world, 'blue', width / 2, height / 2, 4000);
  expect(bushes.length).toBeGreaterThan(2);
  expect(bushes.map(({ d }) => d)).toEqual(bushes.map(({ d }) => d).sort((a, b) => a - b));
  for (const { bush, bushId } of bushes) {
    const point = pickBushAmbushPoint(world, 'blue', bush, width / 2, height / 2, 1);
    // The chosen point must lie in its own bush; `bush.id` only labels a failure.
    expect(world.vision.getBushIdAt(point.x, point.y), bush.id).toBe(bushId);
  }
});

it('hides where enemies often pass, rather than in the nearest bush', () => {
  const { world } = real;
  const beside = { x: 4350, y: 6980 };
  const [nearest, besideWolves] = listBushesNear(world, 'blue', beside.x, beside.y, 900);
  const choice = new TacticalMap('blue').findBestAmbushBush(world, beside.x, beside.y, 900);
  // The first comparison proves that the expected bush is not the nearest, without which the
  // choice would show nothing.
  expect([nearest!.d < besideWolves!.d, choice?.bushId]).toEqual([true, besideWolves!.bushId]);
});
