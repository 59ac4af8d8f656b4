/*
 * Checks what a team can see and how wards and camps behave, mostly on a small open map with
 * hand-placed units. Tests change the units or the clock between updates and then read the visible
 * sets, the emitted events or the unit fields. Most viewers stand at (4000, 4000) and their
 * targets on the same horizontal line, so the difference in x is the distance. One placement test
 * uses real maps instead.
 */
import { expect, test } from 'vitest';
import { EventBus } from '#core/kernel/event-bus';
import { getFountainRadius } from '#core/map/fountain';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { MapLayout } from '#core/model/map-layout';
import type { Unit, WardKind } from '#core/model/unit';
import { NavGrid } from '#core/navigation/nav-grid';
import { makeUnit } from '#core/testing/fixtures';
import { box, openMap, roundBush, wall } from '#core/testing/open-map';
import { scenario } from '#core/testing/scenario';
import { VisionSystem } from './vision-system.ts';

/** A vision system on open ground, which the test updates. */
function scene(units: Unit[], parts: Partial<MapLayout> = {}, options = {}) {
  const vision = new VisionSystem(openMap(parts), options);
  const events = new EventBus();
  const getUnit = (id: number) => units.find((unit) => unit.id === id);
  return {
    vision,
    events,
    getUnit,
    // Runs one update at 30 ticks a second and returns only the events since the last call,
    // because draining empties the bus.
    at(timeSec: number, camps?: Parameters<VisionSystem['update']>[5]) {
      vision.update(units, timeSec, Math.round(timeSec * 30), events, getUnit, camps);
      return events.drain();
    },
    sees: (unit: Unit) => vision.getTeamVisibleSet('blue').has(unit.id),
  };
}

const hero = (team: 'blue' | 'red', x: number, y = 4000, set: Partial<Unit> = {}) =>
  makeUnit({ team, x, y, set });

/**
 * The ward fades at 2 seconds and expires at 180. The owner supplies only team and id, so it need
 * not be among the scene's units.
 */
function ward(owner: Unit, kind: WardKind, x: number, y = 4000): Unit {
  const unit = makeUnit({ kind: 'ward', team: owner.team, x, y, base: { hp: 4, visionRadius: 900 } });
  unit.wardData = {
    kind,
    ownerId: owner.id,
    placedAt: 0,
    fadeInvisAt: 2,
    expireAt: 180,
    disabled: false,
    disabledByTeam: null,
    revealerIds: new Set(),
    lastDamagedAt: -999,
    lastEnemySeenAt: 0,
    lastScoreAt: 0,
  };
  return unit;
}

/**
 * Sets both the effect entry and its mask bit, so that the two agree for code that reads either.
 */
function hide(unit: Unit, stealthKind: 'invisibility' | 'camouflage'): Unit {
  unit.ccs.push({
    id: 1,
    type: 'stealth',
    sourceId: unit.id,
    appliedAt: 0,
    expiresAt: 100,
    magnitude: 0,
    stealthKind,
  });
  unit.ccMask |= CC_FLAGS.stealth;
  return unit;
}

const thicket = { bushes: [roundBush(1, 4400, 4000)] };
/**
 * The wall spans x 4150 to 4250, between the viewer at 4000 and an enemy at 4400.
 */
const rampart = { walls: [wall(box(4150, 3000, 4250, 5000))] };
const plateau = {
  visionLayerZones: [{ id: 'high', layer: 2 as const, polygon: box(4300, 3000, 6000, 5000) }],
};
const blueEye = () => hero('blue', 4000);

// The enemy must come first in each list, as the test checks `units[0]`. Distances lie on either
// side of a limit: 900 and 1400 around the hero radius of 1350, and 650 and 750 around the close
// reveal of 700 for camouflage. The invisible enemy stands 800 from the control ward, within its
// 900.
test.each<[string, boolean, Partial<MapLayout>, () => Unit[]]>([
  ['an enemy in the open', true, {}, () => [hero('red', 4900), blueEye()]],
  ['an enemy out of reach', false, {}, () => [hero('red', 5400), blueEye()]],
  ['an enemy behind a wall', false, rampart, () => [hero('red', 4400), blueEye()]],
  ['an enemy on high ground', false, plateau, () => [hero('red', 4400), blueEye()]],
  ['an enemy in a dark bush', false, thicket, () => [hero('red', 4400), blueEye()]],
  ['an enemy in a bush that an ally stands in', true, thicket, () => [hero('red', 4400), hero('blue', 4300)]],
  [
    'an enemy that attacked out of its bush',
    true,
    thicket,
    () => [
      hero('red', 4400, 4000, { bushAttackRevealUntil: 9, bushAttackRevealPos: { x: 4400, y: 4000 } }),
      blueEye(),
    ],
  ],
  ['a camouflaged enemy close by', true, {}, () => [hide(hero('red', 4650), 'camouflage'), blueEye()]],
  ['a camouflaged enemy farther off', false, {}, () => [hide(hero('red', 4750), 'camouflage'), blueEye()]],
  ['an invisible enemy', false, {}, () => [hide(hero('red', 4650), 'invisibility'), blueEye()]],
  [
    'an invisible enemy near a control ward',
    true,
    {},
    () => [hide(hero('red', 4800), 'invisibility'), ward(blueEye(), 'control', 4000)],
  ],
])('%s: visible %s', (_, visible, parts, make) => {
  const units = make();
  const stage = scene(units, parts);
  stage.at(1);
  expect(stage.sees(units[0]!)).toBe(visible);
  // A query for a single unit must give the same answer as the update.
  expect(stage.vision.canTeamSeeUnit('blue', units[0]!, units, 1, stage.getUnit).visible).toBe(visible);
});

// The open enemy is over 4200 units away, far beyond sight, yet visible. The invisible one stays
// hidden at only 200.
test('without fog of war only stealth hides', () => {
  const open = hero('red', 7000, 1000);
  const hidden = hide(hero('red', 4200), 'invisibility');
  const stage = scene([open, hidden, blueEye()], {}, { disableFogOfWar: true });
  stage.at(1);
  expect([stage.sees(open), stage.sees(hidden)]).toEqual([true, false]);
});

test('a seen enemy stays visible for a moment after it enters a bush', () => {
  const enemy = hero('red', 4100);
  const stage = scene([enemy, blueEye()], thicket);
  stage.at(1);
  enemy.x = 4400;
  stage.at(1.1);
  expect(stage.sees(enemy)).toBe(true);
  // The enemy entered the bush after 1 and was in it by 1.1, so at 1.3 at least 0.2 seconds have
  // passed, more than the grace of 0.15.
  const events = stage.at(1.3);
  expect(events).toMatchObject([
    { type: 'LeaveVision', viewerTeam: 'blue', unitId: enemy.id, reason: 'bush' },
  ]);
});

test('a cached view is recalculated when a bush near it is revealed', () => {
  const scout = hero('blue', 7000, 7000);
  const enemy = hero('red', 4700);
  const stage = scene([enemy, blueEye(), scout], thicket);
  // The first update looks from the blue hero at 4000, with the dark bush between it and the enemy
  // at 4700.
  stage.at(1);
  expect(stage.sees(enemy)).toBe(false);
  scout.x = 4400;
  scout.y = 4000;
  // With a radius of 60 the scout cannot see the enemy 300 away itself. It only reveals the bush,
  // so the enemy can become visible only through the other hero, who has not moved.
  scout.visionRadius = 60;
  stage.at(1.1);
  expect(stage.sees(enemy)).toBe(true);
});

test('stealth wards fade, are held down by control wards and come back', () => {
  const blue = blueEye();
  const red = hero('red', 7000, 7000);
  const hidden = ward(blue, 'stealth', 4000);
  // The two wards are 850 apart, within the control ward's radius of 900.
  const watcher = ward(red, 'control', 4850);
  const stage = scene([blue, red, hidden, watcher]);
  expect(stage.at(1).filter((event) => event.type === 'WardDisabled')).toMatchObject([{ disabled: true }]);
  stage.at(2);
  // The fade still happens on time while the ward is disabled, so red sees it through the control
  // ward and not for lack of stealth. The revealer recorded is the owner of the control ward, not
  // the ward.
  expect(hidden.ccMask & CC_FLAGS.stealth).not.toBe(0);
  expect(hidden.wardData?.revealerIds).toEqual(new Set([red.id]));
  expect(stage.vision.getTeamVisibleSet('red').has(hidden.id)).toBe(true);
  // Once the control ward is dead, the stealth ward works again and its stealth hides it from red.
  watcher.alive = false;
  expect(stage.at(3)).toContainEqual(expect.objectContaining({ type: 'WardDisabled', disabled: false }));
  expect(stage.vision.getTeamVisibleSet('red').has(hidden.id)).toBe(false);
});

test('a damaged control ward heals a point a second after five quiet seconds', () => {
  const post = ward(blueEye(), 'control', 4000);
  post.hp = 2;
  post.wardData!.lastDamagedAt = 100;
  const stage = scene([post]);
  // Damage at 100 makes 105 the first healing time. The half second to 105.5 adds nothing, 106
  // brings the fourth point, and 107 shows that healing stops at the base health of 4.
  const health = [104.9, 105, 105.5, 106, 107].map((time) => {
    stage.at(time);
    return post.hp;
  });
  expect(health).toEqual([2, 3, 3, 4, 4]);
});

test('each owner keeps a limited number of wards', () => {
  const { vision } = scene([]);
  const owner = blueEye();
  const place = (id: number, kind: WardKind) => vision.registerWardAndEnforceCap(owner, id, kind);
  // The call returns the ids of wards that must give way, oldest first in line: the fourth stealth
  // ward displaces ward 1, and the second control ward displaces ward 5.
  expect([1, 2, 3, 4].map((id) => place(id, 'stealth'))).toEqual([[], [], [], [1]]);
  expect([5, 6].map((id) => place(id, 'control'))).toEqual([[], [5]]);
  expect([7, 8].map((id) => place(id, 'farsight'))).toEqual([[], []]);
  // Wards 2, 3 and 4 count at this point. Without ward 2 there is room for ward 9, which also
  // shows that ward 1 no longer counts.
  vision.unregisterWard(owner.id, 2, 'stealth');
  expect(place(9, 'stealth')).toEqual([]);
});

test('wards land in reach, outside the enemy fountain and beside structures', () => {
  const turret = makeUnit({ kind: 'turret', team: 'red', x: 4500, y: 4000, base: { collisionRadius: 88 } });
  const { vision } = scene([turret]);
  const grid = new NavGrid(openMap());
  const from = (owner: Unit, x: number, y: number) =>
    vision.resolveWardPlacement(owner, x, y, 600, grid, [turret]);
  // The aim is 651 away with a range of 600, so there is no placement. An aim that is not a number
  // gives null too.
  expect(from(blueEye(), 4651, 4000)).toBeNull();
  expect(from(blueEye(), Number.NaN, 4000)).toBeNull();
  const beside = from(blueEye(), 4500, 4000)!;
  // An aim at the turret's centre is moved out to its collision radius of 88 plus the 15 that a
  // ward needs.
  expect(Math.hypot(beside.x - 4500, beside.y - 4000)).toBeCloseTo(103);
  const atFountain = from(hero('blue', 6300, 7600), 6600, 7600)!;
  // The aim lies 1000 from the fountain at (7600, 7600) and is pushed out to 1115.
  expect(Math.hypot(atFountain.x - 7600, atFountain.y - 7600)).toBeCloseTo(1115);
});

test.each(['classic_5v5', 'classic_3v3'])(
  'no ward lands in the corner behind the enemy fountain: %s',
  (modeId) => {
    const match = scenario({ modeId, map: 'real', structures: true });
    const { map, vision, navGrid, units } = match.world;
    const { x, y } = map.fountain.red;
    const owner = match.hero('blue', { x: x - 1800, y: y - 1800 });
    const radius = getFountainRadius(map);
    // Aims in twelve directions, 0 to 5.5 radians, at points inside the fountain's circle. The
    // owner stands about 2546 from its centre, so the range of 4000 reaches all of them.
    for (let angle = 0; angle < 6; angle += 0.5) {
      const [aimX, aimY] = [x + 0.6 * radius * Math.cos(angle), y + 0.6 * radius * Math.sin(angle)];
      const ward = vision.resolveWardPlacement(owner, aimX, aimY, 4000, navGrid, units)!;
      expect(Math.hypot(ward.x - x, ward.y - y)).toBeGreaterThan(radius);
      // Being outside the circle is not enough: the spot must also be walkable ground.
      expect(navGrid.isWalkable(ward.x, ward.y, 'neutral', true)).toBe(true);
    }
  },
);

test('a team learns of a cleared camp when it sees the place', () => {
  const scout = hero('blue', 1500, 4000);
  const stage = scene([scout]);
  const camp = {
    alive: true,
    isEpic: false,
    x: 5000,
    y: 4000,
    respawnAt: undefined as number | undefined,
    clearedAt: 0,
  };
  const camps = new Map([['wolves', camp]]);
  const known = () => stage.vision.getCampSnapshotsForTeam('blue', camps)[0];
  stage.at(1, camps);
  // Changes the same object that the map holds, so the next update gets the cleared camp. The
  // scout is still 3500 away, and blue goes on believing that the camp is alive.
  Object.assign(camp, { alive: false, respawnAt: 120, clearedAt: 2 });
  stage.at(2.1, camps);
  expect(known()).toMatchObject({ alive: true });
  scout.x = 4500;
  expect(stage.at(30, camps)).toContainEqual({
    type: 'CampCleared',
    tick: 900,
    timeSec: 30,
    viewerTeam: 'blue',
    campId: 'wolves',
    seqInTick: 0,
  });
  // Seeing the empty place tells blue that the camp is gone but not when it returns. The view for
  // 'all' does include the time.
  expect(known()).toMatchObject({ alive: false, respawnAt: undefined });
  expect(stage.vision.getCampSnapshotsForTeam('all', camps)[0]).toMatchObject({ respawnAt: 120 });
});

test('a nearsighted hero sees neither far allies nor far enemies', () => {
  const viewer = hero('blue', 4000, 4000, { ccMask: CC_FLAGS.nearsight });
  const units = [viewer, hero('blue', 4450), hero('red', 4350)];
  const stage = scene(units);
  stage.at(1);
  const answers = units.map((unit) =>
    stage.vision.canSpecificViewerSeeUnit(viewer, unit, units, 1, stage.getUnit),
  );
  // Nearsight cuts the radius to 400: the viewer sees itself and the enemy at 350, but not the
  // ally at 450.
  expect(answers).toEqual([true, false, true]);
});

test('forgets units that the world has removed', () => {
  const units = [hero('blue', 4000), hero('red', 4300), hero('red', 4400)];
  const stage = scene(units);
  stage.at(0);
  stage.at(0.1);
  // Removes the unit from the array that the scene also holds. The other enemy moves from index 2
  // to 1 and must stay visible, so nothing remembered may depend on a unit's position in the list.
  const [gone] = units.splice(1, 1) as [Unit];
  for (const timeSec of [0.2, 0.3]) {
    stage.at(timeSec);
    expect([stage.sees(gone), stage.sees(units[1]!)]).toEqual([false, true]);
  }
});
