/*
 * Checks what each receiver gets to know about a match: units, fog, areas, casts, relics and the
 * score. Most tests set up a scenario, run it so that vision is up to date, and build a new frame
 * for one receiver through look. They then compare the entity ids, whose order is part of the
 * expectation. With fog on, units 300 apart see each other, while those near 5500 are out of sight
 * of a hero at 1000.
 */
import { expect, it } from 'vitest';
import type { PlayTeam } from '#core/model/basics';
import { CC_FLAGS } from '#core/model/crowd-control';
import { type Scenario, scenario } from '#core/testing/scenario';
import { type FrameReceiver, FrameView } from '#shared/projection/frame-view';
import { computeGlobalStats } from '#shared/projection/global-stats';
import { decodeWireBuffs } from '#shared/projection/hud-buffs';
import { HeroTemplateTable } from '#shared/projection/unit-entity';
import { isFogPointVisible } from '#shared/wire/fog-codec';
import { CAST_ZONE_SUBTYPE, RELIC_ZONE_SUBTYPE } from '#shared/wire/template-ids';
import { EntityKind } from '#shared/wire/wire-enums';

/**
 * The default receiver is the blue team without a hero of its own. The view has to be set before
 * gather, which fills the entities that the tests read.
 */
function look({ world }: Scenario, receiver: Partial<FrameReceiver>, view?: FrameView['view']): FrameView {
  const frame = new FrameView(world, new HeroTemplateTable(), {
    heroId: 0,
    team: 'blue',
    spectates: false,
    ...receiver,
  });
  if (view) frame.view = view;
  frame.gather();
  return frame;
}
const idsOf = (frame: FrameView) => frame.entities.map(({ id }) => id);

it('shows a team what it sees, a nearsighted hero what it sees itself, and a spectator everything', () => {
  const match = scenario({ fog: true });
  const hero = match.hero('blue', { x: 1000, y: 1000 });
  const ally = match.hero('blue', { x: 3000, y: 3000 });
  const near = match.hero('red', { x: 1300, y: 1000 });
  const far = match.hero('red', { x: 5500, y: 5500 });
  // Dead from the start and only 200 from the hero, so that its absence is due to its state and
  // not to the distance.
  const fallen = match.place('minion', 'red', { x: 1200, y: 1000, set: { alive: false } });
  match.run(0.5);

  const own = look(match, { heroId: hero.id });
  expect(idsOf(own)).toEqual([hero.id, ally.id, near.id]);
  // Only the receiver's own hero comes with its private details, not even the ally.
  expect(own.entities.map(({ selfDetail }) => !!selfDetail)).toEqual([true, false, false]);
  expect([own.isPointVisible(1300, 1000), own.isPointVisible(5500, 5500)]).toEqual([true, false]);
  const fog = own.refreshFog();
  expect(isFogPointVisible(fog, 1300, 1000, match.world.map)).toBe(true);
  expect(isFogPointVisible(fog, 5500, 5500, match.world.map)).toBe(false);

  const all = look(match, { spectates: true });
  expect(idsOf(all)).toEqual([hero.id, ally.id, near.id, far.id]);
  expect(all.entities.every(({ selfDetail }) => selfDetail)).toBe(true);
  // A spectator who takes the red view loses the blue ally, which no red unit is near, but keeps
  // the blue hero that the near one sees.
  expect(idsOf(look(match, { spectates: true }, 'red'))).toEqual([hero.id, near.id, far.id]);
  expect(idsOf(all)).not.toContain(fallen.id);

  // Nearsight still covers a point 300 away but not the enemy, now moved to 500, and it takes away
  // the sight shared by the ally. A player who plays alone keeps the normal view in spite of it.
  hero.ccMask |= CC_FLAGS.nearsight;
  near.x = 1500;
  const blurred = look(match, { heroId: hero.id });
  expect(idsOf(blurred)).toEqual([hero.id]);
  expect([blurred.isPointVisible(1300, 1000), blurred.isPointVisible(3000, 3000)]).toEqual([true, false]);
  expect(idsOf(look(match, { heroId: hero.id, playsAlone: true }))).toEqual([hero.id, ally.id, near.id]);
});

it('shows a fall in plain sight, whenever the team looked last, and no other', () => {
  // Waiting 0, 1 or 2 ticks shifts the deaths against the rhythm in which vision is refreshed, so
  // the result must not depend on when the last refresh was.
  for (const waitTicks of [0, 1, 2]) {
    const match = scenario({ fog: true });
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const near = match.hero('red', { x: 1300, y: 1000 });
    const far = match.hero('red', { x: 5500, y: 5500 });
    match.run(0.5).ticks(waitTicks);
    for (const target of [near, far]) {
      match.world.dealDamage({ source: hero, target, amount: 1e6, damageType: 'true' });
    }
    match.ticks(1);
    // One tick after both deaths the near enemy is still shown, so that its fall can be seen. The
    // far one is not, as its fall would give away where it was. A second later both are gone.
    expect(idsOf(look(match, {}))).toEqual([hero.id, near.id]);
    expect(idsOf(look(match.run(1), {}))).toEqual([hero.id]);
  }
});

it('shows areas and scanners as far as they may be known, each under an id of its own', () => {
  const match = scenario({ fog: true });
  const hero = match.hero('blue', { x: 1000, y: 1000 });
  const foe = match.hero('red', { x: 5500, y: 5500 });
  const { world } = match.run(0.5);
  const area = { key: 'lyra_e_web', radius: 300, startAt: 0, expireAt: 9, dirX: 1, dirY: 0 };
  // The first area is out of sight but belongs to the receiver's team, the second is hostile and
  // in sight, the third hostile and hidden. Area ids wrap at 3000, which is why 3001 is expected
  // as 55001.
  world.primitives.areas.push(
    { ...area, id: 3001, ownerId: hero.id, team: 'blue', x: 5000, y: 5000 } as never,
    { ...area, id: 3002, ownerId: foe.id, team: 'red', x: 1100, y: 1000 } as never,
    { ...area, id: 3003, ownerId: foe.id, team: 'red', x: 5000, y: 5000 } as never,
  );
  world.vision.activateScanner(foe.id, 'red', 6, 800, 0);
  const zones = (frame: FrameView) => frame.entities.filter(({ kind }) => kind === EntityKind.Zone);
  // The red scanner is missing here as well, because its owner is out of sight; the spectator
  // below gets it.
  expect(zones(look(match, {})).map(({ id }) => id)).toEqual([55001, 55002]);
  const all = zones(look(match, { spectates: true }));
  expect(all.map(({ id, subType }) => [id, subType])).toEqual([
    [55001, 38],
    [55002, 38],
    [55003, 38],
    [58000 + foe.id, 7],
  ]);
});

it('tells where a skill is aimed that winds up, to those who see its caster', () => {
  const match = scenario({ fog: true });
  match.hero('blue', { x: 1000, y: 1000 });
  const casters = [
    match.hero('red', { x: 1300, y: 1000, heroId: 'kazar', level: 6 }),
    match.hero('red', { x: 5500, y: 5500, heroId: 'kazar', level: 6 }),
  ];
  match.run(0.5);
  for (const caster of casters) {
    // The rank is set directly, since a skill that has not been learned could not be cast.
    caster.skills!.R.rank = 1;
    match.order(caster, { type: 'Cast', slot: 3, targetKind: 'point', x: caster.x - 2000, y: caster.y });
  }
  // One tick starts the cast and leaves it in its windup, the only phase in which an aim is sent.
  match.ticks(1);
  const aims = look(match, {}).entities.filter(({ kind }) => kind === EntityKind.Zone);
  // The order points 2000 to the left, but the aim is cut to the skill's range: 1300 - 900 = 400.
  // The size of the marked area arrives in hp. The second caster is unseen, so its aim is left
  // out.
  expect(aims).toMatchObject([
    { ownerId: casters[0]!.id, subType: CAST_ZONE_SUBTYPE, x: 400, y: 1000, hp: 420 },
  ]);
});

it('tells only its own team that a hero has no ultimate ready', () => {
  const match = scenario();
  const { R } = match.hero('blue', { x: 1000, y: 1000 }).skills!;
  match.hero('red', { x: 1300, y: 1000 });
  match.run(0.5);
  // The blue hero was placed first and is therefore entity 0 for both teams; without fog, red sees
  // it too.
  const tells = (team: PlayTeam) => decodeWireBuffs(look(match, { team }).entities[0]!.buffs).lacksUltimate;
  // An ultimate is lacking if it has not been learned or is cooling down. Red gets undefined in
  // every case, so it cannot tell one from the other.
  for (const [rank, cooldownRemaining, isToldSo] of [
    [0, 0, true],
    [1, 9, true],
    [1, 0, undefined],
  ] as const) {
    Object.assign(R, { rank, cooldownRemaining });
    expect([tells('blue'), tells('red')]).toEqual([isToldSo, undefined]);
  }
});

it('shows both teams a health relic until somebody takes it', () => {
  const match = scenario({ modeId: 'aram', map: 'real' });
  match.hero('blue', { x: 400, y: 400 });
  const relics = () => look(match, {}).entities.filter(({ subType }) => subType === RELIC_ZONE_SUBTYPE);
  expect(relics()).toEqual([]);
  const [first] = match.world.healthRelicStates;
  // Availability is switched by hand. As each call of relics builds a new frame, no ticks are
  // needed in between.
  for (const relic of match.world.healthRelicStates) relic.available = true;
  expect(relics()).toHaveLength(match.world.healthRelicStates.length);
  first!.available = false;
  expect(relics()).toHaveLength(match.world.healthRelicStates.length - 1);
});

it('counts what the score bar shows', () => {
  const match = scenario({ map: 'real', structures: true });
  match.hero('blue', { set: { kills: 3 } });
  match.hero('blue', { set: { kills: 1 } });
  match.hero('red', { set: { kills: 2 } });
  // With every red structure down, red must count 0 towers while blue keeps its 11.
  for (const structure of match.world.allStructures) if (structure.team === 'red') structure.alive = false;
  const { jungle } = match.world;
  jungle.teamDragonCounts.red.fire = 2;
  const stats = computeGlobalStats({
    units: match.world.units,
    timeSec: 100.5,
    jungle: {
      teamDragonCounts: jungle.teamDragonCounts,
      teamDragonSoul: { blue: null, red: 'fire' },
      hasBaronBuff: (hero) => hero.team === 'red',
      // Respawn times go in as seconds left and come out as a time of the match: 100.5 + 0.2 gives
      // 101 in whole seconds. A value of 0 stays 0 instead of becoming the current time.
      getObjectiveRespawnSec: () => ({ dragonSec: 0.2, baronSec: 0 }),
    },
  });
  expect(stats).toMatchObject({
    blueKills: 4,
    redKills: 2,
    blueTowers: 11,
    redTowers: 0,
    blueDragons: 0,
    redDragons: 2,
    dragonSoulTeam: 2,
    baronTeam: 2,
    dragonNextSpawnSec: 101,
    baronNextSpawnSec: 0,
  });
});
