import { Scene } from 'three';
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

test("in a duel with another player, his blows are seen, and the bars show the duel's health", async () => {
  const world = new WorldPlayerState({ now: () => 0 });
  const { x, y, z, region, pkMode, flying } = world.player;
  const nothing = () => {};
  const assets = new AssetManager({ platform: new HeadlessPlatformAdapter() });
  const view = {
    addActor: (options: MmoActorOptions) => new MmoActor(assets, null, options),
    renderer: { scene: new Scene() },
    showMap: async () => true,
    render: nothing,
    drawPlates: vi.fn(),
  } as unknown as AdventureView;
  const scene = new RegionScene(view, world, undefined);
  await scene.load(region);
  const peers = new Map<string, WorldPeer>();
  upsertPeer(peers, { id: 'friend', x, y, z, pkMode, flying, sectId: null, action: 'attack' });
  const ring = new DuelRing({ world, findPeer: (id) => peers.get(id), strike: nothing, onEnd: nothing });
  ring.begin({
    ...{ duelId: 'duel', peerId: 'friend', peerName: '', peerHeroId: 'lyra', isOnline: true, aiAttackCd: 0 },
    ...{ centerX: x, centerZ: z, radius: 22, peerX: x, peerZ: z, peerFacing: 0 },
    ...{ myHp: 500, peerHp: 899, maxHp: 1000, peerStunSec: 1 },
  });
  const company = { peers: [...peers.values()], telegraphs: [], duel: ring.duel };
  scene.update(new WorldControls(world, new WorldOrbitCamera()), company, 1 / 60);
  expect(scene.mobs.get('friend')).toBeUndefined();
  const { actor, plate } = scene.peers.get('friend')!;
  expect([actor.state, plate.hp, plate.maxHp, plate.stunned]).toEqual(['attack', 899, 1000, true]);
  scene.draw();
  const [ownPlate] = vi.mocked(view.drawPlates).mock.lastCall![0];
  expect(ownPlate!.hp).toBe(world.player.maxHp / 2);
  scene.dispose();
});
