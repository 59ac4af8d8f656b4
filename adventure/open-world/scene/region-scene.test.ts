/*
 * Checks the region scene against real world state, actors and camera, with only the view around
 * them stubbed. A helper loads the player's region, since an update shows nothing before that, and
 * each test then drives the scene by single frames. One test follows the camera's pitch through
 * take-off and landing, the other the figures and bars of an online duel.
 */
import { MathUtils, Scene } from 'three';
import { expect, test, vi } from 'vitest';
import { DuelRing } from '#adventure/open-world/duels/duel-ring';
import { WorldControls } from '#adventure/open-world/input/world-controls';
import { RegionScene } from '#adventure/open-world/scene/region-scene';
import { upsertPeer, type WorldPeer } from '#adventure/open-world/socket/peers';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { MmoActor, type MmoActorOptions } from '#adventure/world-scene/actors/world-actor';
import type { AdventureView } from '#adventure/world-scene/adventure-view';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import { AssetManager } from '#client/assets/asset-manager';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';

const nothing = () => {};

async function enterRegion() {
  const world = new WorldPlayerState({ now: () => 0 });
  const assets = new AssetManager({ platform: new HeadlessPlatformAdapter() });
  // Holds just the members that the scene reaches in these tests, hence the cast. A map that
  // resolves to true makes the load count as mapped.
  const view = {
    addActor: (options: MmoActorOptions) => new MmoActor(assets, null, options),
    renderer: { scene: new Scene() },
    orbit: new WorldOrbitCamera(),
    showMap: async () => true,
    render: nothing,
    drawPlates: vi.fn(),
  } as unknown as AdventureView;
  const scene = new RegionScene(view, world, undefined);
  await scene.load(world.player.region);
  return { world, view, scene };
}

test('whoever takes off sees the horizon, and tilts the camera separately in flight and on foot', async () => {
  const { world, view, scene } = await enterRegion();
  const { orbit } = view;
  const controls = new WorldControls(world, orbit);
  const pitchWhen = (flying: boolean) => {
    world.player.flying = flying;
    scene.update(controls, { peers: [], telegraphs: [], duel: null }, 1 / 60);
    return orbit.targetPitch;
  };
  const onFoot = pitchWhen(false);
  // With the camera tilted down by less than half its vertical field of view, the horizon is still
  // inside the picture; at 60 degrees the limit would be 30.
  expect(pitchWhen(true)).toBeLessThan(MathUtils.degToRad(orbit.camera.fov / 2));
  orbit.orbitBy(40, 20);
  const inFlight = orbit.targetPitch;
  // The calls run from left to right: landing must bring back the pitch from before take-off, and
  // the next flight the one set by orbiting.
  expect([pitchWhen(false), pitchWhen(true)]).toEqual([onFoot, inFlight]);
  scene.dispose();
});

test("in a duel with another player, his blows are seen, and the bars show the duel's health", async () => {
  const { world, view, scene } = await enterRegion();
  const { x, y, z, pkMode, flying } = world.player;
  const peers = new Map<string, WorldPeer>();
  // The peer stands exactly where the player does, so its nameplate is within reach and gets
  // filled.
  upsertPeer(peers, { id: 'friend', x, y, z, pkMode, flying, sectId: null, action: 'attack' });
  const ring = new DuelRing({ world, findPeer: (id) => peers.get(id), strike: nothing, onEnd: nothing });
  ring.begin({
    ...{ duelId: 'duel', peerId: 'friend', peerName: '', peerHeroId: 'lyra', isOnline: true, aiAttackCd: 0 },
    ...{ centerX: x, centerZ: z, radius: 22, peerX: x, peerZ: z, peerFacing: 0 },
    ...{ myHp: 500, peerHp: 899, maxHp: 1000, peerStunSec: 1 },
  });
  const company = { peers: [...peers.values()], telegraphs: [], duel: ring.duel };
  scene.update(new WorldControls(world, new WorldOrbitCamera()), company, 1 / 60);
  // The opponent must appear once, as a peer moved by the other player, and not as a duelist mob
  // as well.
  expect(scene.mobs.get('friend')).toBeUndefined();
  const { actor, plate } = scene.peers.get('friend')!;
  expect([actor.state, plate.hp, plate.maxHp, plate.stunned]).toEqual(['attack', 899, 1000, true]);
  scene.draw();
  // The player's plate is pushed before all others, so it comes first in the list.
  const [ownPlate] = vi.mocked(view.drawPlates).mock.lastCall![0];
  // The duel counts 500 of 1000, which the bar shows as half of the player's own maximum.
  expect(ownPlate!.hp).toBe(world.player.maxHp / 2);
  scene.dispose();
});
