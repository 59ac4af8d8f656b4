/*
 * Feeds hand-made frames to `WorldWatch.sync` and checks which effects, texts, sounds and rings
 * come out. `stage` connects a battle, resets the watch and hands out `show`, which plays one
 * frame, and `news`, which lists what the spies have recorded. Changes count against the frame
 * before, so a plain frame often comes first. The healing test plays a whole battle instead, with
 * a real cast.
 */
import { expect, test, vi } from 'vitest';
import { StagedBattle } from '#client/testing/staged-battle';
import type { ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState, CastTargetKind, WireCcFlags as CC, WireCommandType } from '#shared/wire/wire-enums';

type Change = Partial<InterpolatedUnit>;

/** A real view with frames built by the test. Units are modified copies of the player's hero. */
async function stage() {
  const { client, platform } = await new StagedBattle().connect();
  const hero = { ...client.getLocalHeroRenderState()!, x: 5000, y: 5000, radius: 65, hp: 500, maxHp: 2000 };
  client.camera.snapFocus(hero.x, hero.y);
  // The staged hero does not continue from what the watch saw while connecting.
  client.worldWatch.reset();
  const texts = vi.spyOn(client.overlay3d, 'spawnFloatingText');
  const effects = vi.spyOn(client.vfx, 'playLibraryEffect');
  // If `playSfx` was mocked before, `spyOn` returns that same mock with its old calls.
  const sounds = vi.spyOn(client.audio, 'playSfx').mockClear();
  return {
    client,
    // Each call is a complete frame: a unit left out has disappeared, and a field left out is back
    // at the hero's value.
    show(dtSec: number, ...changes: Change[]): void {
      const units = changes.map((change) => ({ ...hero, ...change }));
      client.latestUnitById.clear();
      for (const unit of units) client.latestUnitById.set(unit.id, unit);
      platform.advanceTime(1000 * dtSec);
      client.worldWatch.sync(units, dtSec);
    },
    // Grouped by effects, texts and sounds, not by time, so expected lists must follow that order.
    news: () => [
      ...effects.mock.calls.map(([key]) => key),
      ...texts.mock.calls.map(([{ kind, label, value }]) => label ?? `${kind} ${value}`),
      ...sounds.mock.calls.map(([cue]) => `♪${cue}`),
    ],
  };
}

/**
 * At 0.125 s a frame, a step of 12.5 is 100 health per second: 13 frames add 162.5, of which the
 * numbers 50 and 100 report 150. A step of 1 stays silent.
 */
const rising = (step: number, frames: number) =>
  Array.from({ length: frames }, (_, frame) => ({ hp: 500 + step * (frame + 1) }));
const haste = { category: 'haste', color: '#112233' } as NonNullable<Change['buffs']>[number];

// Shield numbers tell the growth, here 70 - 30 = 40. A level raises health and maximum by the same
// 100, which is no healing.
test.each<[string, Change[], string[]]>([
  ['regeneration', rising(12.5, 13), ['heal_regen_strong', 'heal_regen_strong', 'heal 50', 'heal 100']],
  ['a trickle', rising(1, 30), []],
  ['a level', [{ hp: 600, maxHp: 2100 }], []],
  ['a revival', [{ hp: 1500 }], []],
  ['what happened in the fog', [{ visible: false }, { hp: 900, shield: 90, ccFlags: CC.STUN }], []],
  [
    'a stun with a root, then a silence',
    [{ ccFlags: CC.STUN | CC.ROOT }, { ccFlags: CC.SILENCE }],
    ['cc_root', '眩晕', '♪cc_stun'],
  ],
  ['unstoppable', [{ ccFlags: CC.UNSTOPPABLE | CC.BLIND }], ['unstoppable 1']],
  [
    'a frozen turret',
    [{ kind: 'turret', ccFlags: CC.FREEZE }, { kind: 'turret' }],
    ['cc_frozen', '♪freeze', '♪ice_shatter'],
  ],
  ['haste out of a slow', [{ ccFlags: CC.SLOW }, { buffs: [haste] }], ['cc_slow', 'cleanse', 'buff_haste']],
  ['a small shield and a larger', [{ shield: 30 }, { shield: 70 }], ['shield_barrier', 'shield 40']],
  ['the edge of a bush', [{ inBush: true }, {}, { inBush: true }], ['♪bush_enter']],
])('%s', async (_, frames, expected) => {
  const { show, news } = await stage();
  for (const frame of [{}, ...frames]) show(0.125, frame);
  expect(news()).toEqual(expected);
});

test('healing that was reported as an event is not reported again', async () => {
  const battle = await new StagedBattle({
    hero: { spells: ['s_flash', 's_heal'], x: 7400, y: 7400 },
  }).connect();
  battle.hero.hp = 200;
  battle.play(1);
  // Spied on only now, so that texts from the preparation do not count. A second "heal" would mean
  // that the rise in health was told besides the event.
  const texts = vi.spyOn(battle.client.overlay3d, 'spawnFloatingText');
  battle.client.sendCommand({
    type: WireCommandType.Cast,
    slot: 5,
    flags: 0,
    target: { kind: CastTargetKind.Self },
  });
  battle.play(1.5);
  expect(texts.mock.calls.map(([{ kind }]) => kind)).toEqual(['heal']);
});

const turretAt = (distance: number): Change => ({
  id: 900,
  kind: 'turret',
  team: 'red',
  radius: 145,
  hp: 2000,
  x: 5000 + distance,
});
/**
 * Keeps the hero's team and stands 380 from the turret at 5980, inside its ring, which makes the
 * hero "safe".
 */
const MINION: Change = { id: 901, kind: 'minion', x: 5600 };

// The ring's 9.85 m are 985 units: at 980 the hero is inside, at 1000 just outside. Without a
// state, no ring may appear.
test.each<[Change[], string | undefined, number?]>([
  [[turretAt(980)], 'danger', 1],
  [[turretAt(1000)], 'caution', 1],
  [[turretAt(1300)], 'caution', 0.358],
  [[turretAt(1410)], undefined],
  [[{ ...turretAt(1150), turretInvulnerable: true }], undefined],
  [[{ ...turretAt(500), team: 'blue' }], undefined],
  [[turretAt(980), MINION], 'safe', 1],
])('the ring of turret %#', async (units, state, alpha) => {
  const { client, show } = await stage();
  const rings = vi.spyOn(client.vfx, 'syncTurretRangeIndicators');
  show(0.1, {}, ...units);
  expect(rings.mock.lastCall?.[0]).toMatchObject(
    state ? [{ radiusM: 9.85, state, alpha: expect.closeTo(alpha!, 2) }] : [],
  );
});

test('a turret warns once each time it targets the hero, and its line disappears with its target', async () => {
  const { client, show, news } = await stage();
  const cleared = vi.spyOn(client.vfx, 'clearTurretLockLine');
  const heroId = client.session.getLocalHeroId();
  // The repeated target stays silent, and the return from 901 warns again. The line must still be
  // cleared at 0, although `skipAhead` comes first: it does not reset the structures.
  for (const turretTargetId of [heroId, heroId, 901, heroId, 0]) {
    // The target may also disappear while the player is away.
    if (!turretTargetId) client.worldWatch.skipAhead();
    show(0.1, {}, { ...turretAt(700), turretTargetId }, MINION);
  }
  expect(news()).toEqual(['♪turret_warn', '♪turret_warn']);
  expect(cleared.mock.calls).toEqual([[900]]);
});

// `x` is an offset from the camp: 560 of the leash's 600 gives the warning. Several monsters share
// one ring, where patience 40 beats 90, and going home beats patience 10.
test.each<[string, Change[], object[]]>([
  ['at rest', [{ monsterEngaged: false }], []],
  ['in a fight', [{}], [{ state: 'safe', leashRadiusM: 6 }]],
  ['pulled far', [{ x: 560 }], [{ state: 'warning' }]],
  [
    'the most urgent of many',
    [{ monsterPatience: 90 }, { monsterPatience: 40 }, { isLarge: true }],
    [{ patienceRatio: 0.4 }],
  ],
  ['one going home', [{ monsterPatience: 10 }, { monsterResetting: true }], [{ state: 'resetting' }]],
  ['a crab', [{ templateIdx: 12 }], []],
])('the leash of a camp: %s', async (_, monsters, expected) => {
  const { client, show } = await stage();
  const rings = vi.spyOn(client.vfx, 'syncCampLeashIndicators');
  const { pos } = client.mapScene.riftMap.camps[0]!;
  const monster: Change = {
    kind: 'monster',
    templateIdx: 5,
    monsterEngaged: true,
    monsterLeashRadius: 600,
    y: pos.y,
  };
  show(
    0.1,
    ...monsters.map((change, index) => ({
      ...monster,
      ...change,
      id: 900 + index,
      x: pos.x + (change.x ?? 0),
    })),
  );
  expect(rings.mock.lastCall?.[0]).toMatchObject(expected);
});

test('a scanner follows its owner, and pings a ward now and then', async () => {
  const { client, show, news } = await stage();
  // The zone lies at 0, 0, but the ward is 300 from the hero, so it is only within the radius of
  // 600 if the sweep is centred on the owner.
  const zone = {
    id: 1,
    subType: 7,
    ownerId: client.session.getLocalHeroId(),
    team: 'blue',
    x: 0,
    y: 0,
    radius: 600,
    remainSec: 3,
    maxSec: 6,
  };
  const zones = vi.spyOn(client.session, 'getZones').mockReturnValue([zone as ZoneRecord]);
  const pulses = vi.spyOn(client.vfx, 'spawnScannerDetectPulse');
  for (let frame = 0; frame < 15; frame++)
    show(0.1, {}, { id: 900, kind: 'ward', team: 'red', wardKind: 'stealth', x: 5300 });
  expect(pulses).toHaveBeenCalledTimes(3);
  expect(news()).toEqual(['♪sweeper_activate', '♪sweeper_detect', '♪sweeper_detect']);
  expect(client.worldWatch.scanners.getScannerZones()).toMatchObject([{ x: 5000, remainRatio: 0.5 }]);
  zones.mockReturnValue([]);
  show(0.1, {});
  expect(client.worldWatch.scanners.getScannerZones()).toBeUndefined();
});

test('a pause adds no smoke and no trails to those that hang in the air', async () => {
  const { client, show } = await stage();
  const trails = vi.spyOn(client.vfx, 'spawnDashTrail');
  const smoke = vi.spyOn(client.vfx, 'spawnTurretDamageWisp');
  const scene: Change[] = [{ animState: AnimState.Dash }, { id: 99, kind: 'turret', hp: 1 }];
  // `splice(0)` empties the record, so the paused round counts from zero. At pace 1 each frame of
  // 0.05 s exceeds the 0.04 s between trails, hence 8.
  const counts = [1, 0].map((pace) => {
    client.session.pace = pace;
    for (let frame = 0; frame < 8; frame++) show(0.05, ...scene);
    return [trails, smoke].map(({ mock }) => mock.calls.splice(0).length);
  });
  expect(counts).toEqual([
    [8, 1],
    [0, 0],
  ]);
});

// In the first case the blows add up to 600, more than the 500 last shown, but five of them are
// already in that number: 500 - 100 leaves the monster alive.
test.each([
  ['goes out of sight in a long fight lives on', 100, 0],
  ['disappears with the blow that takes its last health has fallen', 500, 1],
])('a monster that %s', async (_, lastBlow, falls) => {
  const { client, show } = await stage();
  const felled = vi.spyOn(client.units, 'markUnitDead');
  const monster = { id: 900, kind: 'monster' } as const;
  // Takes the unit as last shown, so it must run before the frame that contains the damage.
  const strike = (damage: number) =>
    client.worldWatch.falls.noteHit(client.latestUnitById.get(monster.id)!, 1, damage);
  show(0.1, { ...monster, hp: 1000 });
  for (const hp of [900, 800, 700, 600, 500]) {
    strike(100);
    show(0.1, { ...monster, hp });
  }
  strike(lastBlow);
  show(0.1);
  expect(felled).toHaveBeenCalledTimes(falls);
});
