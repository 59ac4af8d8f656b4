/*
 * Checks which core events `convertCoreEvents` passes on to a receiver and what the resulting
 * records contain. Each test starts with a blue hero and two red units far away, and sends partial
 * events through `convert` or `told`, which fill in the time and build a viewer. The blue viewer
 * sees only its hero and points with x below 2000, while the view `all` stands for a spectator.
 * Since `source` carries the next event number, successive conversions within a test continue the
 * same count.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { type Scenario, scenario } from '#core/testing/scenario';
import {
  convertCoreEvents,
  type EventSource,
  encodeSkillMissileVfxId,
} from '#shared/projection/match-events';
import { HeroTemplateTable } from '#shared/projection/unit-entity';
import type { FogViewMode } from '#shared/transport/battle-transport';

let match: Scenario;
let source: EventSource;
let hero: Unit;
let foe: Unit;
let minion: Unit;

beforeEach(() => {
  match = scenario();
  // Made anew for each test, so numbering starts at 7 every time.
  source = { getUnit: match.world.getUnit, heroTemplates: new HeroTemplateTable(), nextEventSeq: 7 };
  hero = match.hero('blue', { x: 1000, y: 1000 });
  foe = match.hero('red', { x: 5000, y: 5000, set: { killStreak: 4 } });
  minion = match.place('minion', 'red', { x: 5000, y: 5000 });
});

/**
 * The events that a client receives: either the player of the blue hero, who sees no enemy, or a spectator.
 */
function convert(view: FogViewMode, ...events: object[]) {
  return convertCoreEvents(stamped(events), viewerOf(view), source);
}
const viewerOf = (view: FogViewMode) => ({
  view,
  visibleIds: new Set([hero.id]),
  isPointVisible: (x: number) => x < 2000,
});
/**
 * The event is spread last and may override the time. The cast admits partial events, so the
 * compiler won't notice a missing field.
 */
const stamped = (events: object[]) =>
  events.map((event) => ({ tick: 9, timeSec: 0.3, ...event }) as MatchEvent);
const told = (view: FogViewMode, ...events: object[]) => convert(view, ...events).map(({ event }) => event);

describe('match events on the wire', () => {
  it('numbers what it tells and nothing else', () => {
    const levelUp = { type: 'LevelUp', level: 2 };
    const events = [{ ...levelUp, unitId: foe.id }, { type: 'CampCleared' }, { ...levelUp, unitId: hero.id }];
    expect(convert('blue', ...events)).toEqual([
      { eventSeq: 7, tick: 9, event: { type: 11, entityId: hero.id, level: 2 } },
    ]);
    // Number 7 went to the single event told above; the two withheld ones used none up. The
    // spectator gets both level-ups as 8 and 9, but still no `CampCleared`.
    expect(convert('all', ...events).map(({ eventSeq }) => eventSeq)).toEqual([8, 9]);
  });

  it('keeps only deaths from a player who is alone in the match', () => {
    const events = stamped([
      { type: 'LevelUp', level: 2, unitId: foe.id },
      { type: 'Kill', victimId: minion.id, killerId: foe.id, assisterIds: [] },
      { type: 'GameOver', winner: 'red' },
    ]);
    // With `hearsAll` the level-up of the unseen foe gets through, although the view is still
    // `blue`. The minion's death stays hidden.
    const records = convertCoreEvents(events, { ...viewerOf('blue'), hearsAll: true }, source);
    expect(records.map(({ event }) => event)).toEqual([{ type: 11, entityId: foe.id, level: 2 }]);
  });

  it('hides where and by what an unseen hero died', () => {
    const kill = {
      type: 'Kill',
      victimId: foe.id,
      killerId: hero.id,
      assisterIds: [hero.id],
      isFirstBlood: true,
      multiKill: 2,
      lethalCauseKind: 'skill',
      lethalSkillSlot: 1,
    };
    // The victim stands at x 5000, outside blue's sight. The killer is blue's own hero, so its id
    // may remain in the record.
    const death = { type: 2, victimId: foe.id, killerId: hero.id, multiKill: 2, streak: 1, x: 5000, y: 5000 };
    expect(told('all', kill)).toEqual([
      { ...death, flags: 1 | (2 << 5) },
      { type: 3, victimId: foe.id, killerId: hero.id, assistIds: [hero.id] },
    ]);
    // For blue the position becomes 0, the bits from `2 << 5` vanish and 8 is set, so the flags go
    // from 65 to 9. The separate assist record is missing too.
    expect(told('blue', kill)).toEqual([{ ...death, flags: 1 | 8, x: 0, y: 0 }]);
    // Without a killer, both `killerId` and `streak` are expected to be 0.
    expect(told('blue', { ...kill, killerId: null, isExecuted: true })).toEqual([
      { ...death, killerId: 0, streak: 0, flags: 1 | 4 | 8 | 16, x: 0, y: 0 },
    ]);
    expect(told('blue', { ...kill, victimId: minion.id, killerId: foe.id })).toEqual([]);
  });

  it('tells the fall of an epic monster without the unseen killer, and of a crab only to who may know', () => {
    const fall = { type: 'ObjectiveKill', objectiveType: 'baron', killerId: foe.id, killerTeam: 'red' };
    const evidence = { killerTeam: 'red', isContested: true, isSteal: true };
    const kill = { ...fall, objectivePosition: { x: 4000, y: 4500 }, objectiveEvidence: evidence };
    // `subKind` 48 is 16 + 32, expected here with both a contest and a steal in the evidence. Blue
    // gets 0 instead, yet still learns the kind and the team.
    const event = { type: 9, objectiveKind: 3, team: 1, killerId: foe.id, subKind: 48, x: 4000, y: 4500 };
    expect(told('all', kill)).toEqual([event]);
    expect(told('blue', kill)).toEqual([{ ...event, killerId: 0, subKind: 0, x: 0, y: 0 }]);
    expect(told('blue', { ...kill, objectiveType: 'crab' })).toEqual([]);
  });

  it('describes casts by their aim', () => {
    const cast = { type: 'Cast', casterId: hero.id, slot: 'R', skillId: 'x' };
    const event = { type: 4, casterId: hero.id, skillId: 4, slot: 3, x: 1000, y: 1000, angle: hero.facing };
    // The target point replaces the caster's position. It lies 30 units along y from the hero at
    // (1000, 1000), hence the angle of a quarter turn.
    const flash = { ...event, skillId: 101, slot: 4, y: 1030, angle: Math.PI / 2 };
    // The three casts cover the sources of the angle in turn: the hero's facing when there is no
    // aim, the direction to a point, and an explicit angle.
    expect(
      told('blue', cast, { ...cast, slot: 4, skillId: 's_flash', x: 1000, y: 1030 }, { ...cast, angle: 2 }),
    ).toEqual([event, flash, { ...event, angle: 2 }]);
  });

  it('names the look of missiles, and shows those that come out of the fog without their owner', () => {
    const missile = {
      missileId: 5,
      ownerId: foe.id,
      team: 'red',
      key: 'lyra_q_thread',
      radius: 60,
      maxDist: 900.4,
    };
    // The missile is at x 1500, which blue sees, while its owner is not. The velocity (0, -1200)
    // yields speed 1200 and angle -π/2, and `maxDist` 900.4 is rounded to 900.
    const flight = { ...missile, x: 1500, y: 0, vx: 0, vy: -1200, targetId: foe.id };
    const spawn = {
      type: 5,
      missileId: 5,
      ownerId: foe.id,
      x: 1500,
      y: 0,
      angle: -Math.PI / 2,
      maxRange: 900,
    };
    const event = { ...spawn, speed: 1200, targetId: foe.id, vfxId: 11 | (3 << 8) | (8 << 11) };
    expect(encodeSkillMissileVfxId(1, 'lyra_q_thread', 60)).toBe(event.vfxId);
    // Must be set before the first `told`, where the converter is expected to reach the same
    // `vfxId` as the direct call above.
    foe.heroId = 'lyra';
    expect(told('blue', { ...flight, type: 'MissileSpawn' })).toEqual([event]);
    // A missile that emerges from the fog must reveal neither owner nor target: the owner becomes
    // 0 and the target is left out.
    const { targetId: _, ...emerged } = { ...event, ownerId: 0 };
    const appear = { ...flight, type: 'ProjectileAppear', viewerTeam: 'blue' };
    expect(told('blue', appear)).toEqual([emerged]);
    expect(told('all', appear)).toEqual([]);
    expect(told('blue', { ...flight, type: 'MissileSpawn', x: 3000 })).toEqual([]);
    const shot = { ...flight, type: 'MissileSpawn', ownerId: minion.id, vy: 100 };
    // A velocity of only 100 is expected as speed 300. `toMatchObject` compares just the fields
    // named here.
    expect(told('all', shot)).toMatchObject([{ vfxId: 2, speed: 300 }]);
  });

  it('tells where every missile ends that strikes nobody', () => {
    // The end point at x 4000 and the owner are both unseen by blue, yet the record is expected.
    // Only the second event, which names a target blue can't see, is dropped.
    const end = { type: 'MissileHit', missileId: 5, ownerId: foe.id, x: 4000, y: 300, reason: 'expired' };
    const event = { type: 6, missileId: 5, targetId: 0, reason: 1, x: 4000, y: 300 };
    expect(told('blue', { ...end, targetId: 0 }, { ...end, targetId: minion.id })).toEqual([event]);
  });

  it('keeps gold, pings and wards to those whom they concern', () => {
    const gold = { type: 'Gold', amount: 20.6, reason: 'ambient' };
    const ping = { type: 'Ping', pingType: 2, x: 1, y: 2 };
    const ward = { type: 'WardPlace', wardId: 9, wardKind: 'control', x: 3000, y: 0 };
    // Hero and foe send the same three events, so blue must receive exactly its own half. Its ward
    // at x 3000 is told although that point is out of sight.
    const events = [hero, foe].flatMap(({ id, team }) => [
      { ...gold, unitId: id },
      { ...ping, senderId: id, team },
      { ...ward, ownerId: id, team },
    ]);
    expect(told('blue', ...events)).toEqual([
      { type: 12, entityId: hero.id, amount: 21, reason: 0, x: 1000, y: 1000 },
      { type: 13, senderId: hero.id, pingType: 2, flags: 0, x: 1, y: 2, targetId: 0 },
      { type: 7, wardId: 9, ownerId: hero.id, wardKind: 1, team: 0, x: 3000, y: 0 },
    ]);
    expect(told('all', ...events).length).toBe(6);
  });

  it('tells everybody of fallen structures', () => {
    const { world } = scenario({ map: 'real', structures: true });
    // Ids must resolve in this new world, not in the one from `beforeEach`, or the structures
    // wouldn't be found.
    source = { ...source, getUnit: world.getUnit };
    const inhibitor = world.allStructures.find(({ inhibitorData }) => inhibitorData?.lane === 'bot')!;
    const turret = world.allStructures.find(({ turretData }) => turretData?.tier === 'nexus')!;
    const events = told(
      'red',
      { type: 'InhibitorDestroy', inhibitorId: inhibitor.id, team: 'blue' },
      { type: 'TowerDestroy', turretId: turret.id, team: turret.team, killerId: 3 },
      { type: 'TowerDestroy', turretId: 9999, team: 'red', killerId: null },
    );
    // An inhibitor is expected as tier 4 and a nexus turret as tier 5. The unknown id 9999 still
    // yields a record, with lane 1, tier 1 and a fixed position as fallback.
    expect(events).toMatchObject([
      { type: 10, towerId: inhibitor.id, team: 0, killerId: 0, lane: 2, tier: 4, x: inhibitor.x },
      { type: 10, towerId: turret.id, killerId: 3, lane: 1, tier: 5, x: turret.x },
      { type: 10, towerId: 9999, team: 1, killerId: 0, lane: 1, tier: 1, x: 7435, y: 7435 },
    ]);
  });
});
