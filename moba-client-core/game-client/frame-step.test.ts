/*
 * Runs staged battles for a moment and checks that one display frame carries the state of the
 * match to the parts that show it: effects, fog, aim, sound and the ring of a royale. The session
 * is mocked or a unit is moved, then frames are played and the drawn meshes or recorded calls are
 * examined.
 */
import { expect, test, vi } from 'vitest';
import { drawnMeshes } from '#client/testing/drawn-meshes';
import { StagedBattle } from '#client/testing/staged-battle';
import type { WallRecord, ZoneRecord } from '#shared/view/battle-objects';

test('a frame shows the areas and walls that the match has reported last', async () => {
  const battle = await new StagedBattle().connect();
  const { session, vfx } = battle.client;
  const place = {
    id: 1,
    ownerId: 1,
    x: battle.hero.x,
    y: battle.hero.y,
    facing: 0,
    remainSec: 4,
    maxSec: 4,
    team: 'red',
  } as const;
  const zone: ZoneRecord = { ...place, subType: 0, radius: 350 };
  // A line, because a frame also passes walls in the shape of a ring to the units.
  const wall: WallRecord = { ...place, shape: 'line', innerRadius: 0, length: 500, thickness: 50 };
  const zones = vi.spyOn(session, 'getZones').mockReturnValue([zone]);
  const walls = vi.spyOn(session, 'getWalls').mockReturnValue([wall]);
  const shown = () => {
    battle.play(0.1);
    return ['AreaFloor', 'WindCurtain'].map((name) => drawnMeshes(vfx.stage.root, name).length > 0);
  };
  expect(shown()).toEqual([true, true]);
  // The spies stay in place and now report empty lists, so the meshes have to disappear without
  // any event.
  for (const list of [zones, walls]) list.mockReturnValue([]);
  expect(shown()).toEqual([false, false]);
});

test('where a hero walks, the fog lifts on the ground and on the map; his aim and what he hears go with him', async () => {
  const battle = await new StagedBattle({ cameraMode: 'mobile' }).connect();
  const { client, hero } = battle;
  const fog = vi.spyOn(client.mapScene, 'updateFogFromBitmap');
  const aim = vi.spyOn(client.indicators, 'updateFrameTracking');
  const ear = vi.spyOn(client.audio, 'setListenerPosition');
  Object.assign(hero, { x: 7400, y: 7400 });
  battle.play(0.5);
  expect(fog).toHaveBeenCalled();
  // Compared by identity: the map and the touch HUD must get the same grid from one update.
  expect(client.mobileHud.fogGrid).toBe(fog.mock.lastCall?.[0]);
  for (const { mock } of [aim, ear]) expect(mock.lastCall?.slice(0, 2)).toEqual([7400, 7400]);
});

test('the ring of a royale closes in on the ground as the match goes on', async () => {
  const battle = await new StagedBattle({ modeId: 'royale' }).connect();
  const shown = vi.spyOn(battle.client.mapScene, 'updateRoyaleZone');
  const radiusAt = (timeSec: number) => {
    // Spying again on the same method only replaces the time that it returns.
    vi.spyOn(battle.client.session, 'getMatchTimeSec').mockReturnValue(timeSec);
    battle.play(0.1);
    return shown.mock.lastCall![0]!.currentRadius;
  };
  const first = radiusAt(1);
  expect(radiusAt(600)).toBeLessThan(first);
});
