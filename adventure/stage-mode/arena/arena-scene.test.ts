/*
 * Builds a real run and a real ArenaScene without a browser, changes two enemies' timers by hand,
 * and checks after one update that the matching effect groups are visible in the three.js scene.
 * No step of the run is simulated.
 */
import { Scene } from 'three';
import { expect, test } from 'vitest';
import { createRunFromTicket } from '#adventure/stage/run/run-from-ticket';
import { buildStartLoadout } from '#adventure/stage/run/stage-loadout';
import { ArenaControls } from '#adventure/stage-mode/arena/arena-controls';
import { ArenaScene } from '#adventure/stage-mode/arena/arena-scene';
import { MmoActor, type MmoActorOptions } from '#adventure/world-scene/actors/world-actor';
import type { AdventureView } from '#adventure/world-scene/adventure-view';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';
import { AssetManager } from '#client/assets/asset-manager';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';

test('frost surrounds the figure of a slowed enemy, and stars the head of one that was thrown up', () => {
  const stageId = 'c1_s1';
  const heroId = 'pk_jianxian';
  const build = buildStartLoadout(stageId, heroId);
  const run = createRunFromTicket({ kind: 'campaign', stageId, heroId, floor: 1, seed: 1, build });
  const scene = new Scene();
  const assets = new AssetManager({ platform: new HeadlessPlatformAdapter() });
  const addActor = (options: MmoActorOptions) => new MmoActor(assets, null, options);
  // A stub is enough because the constructor, update and dispose use nothing of the view but
  // addActor and the renderer's scene. A test that calls draw would need more of it.
  const arena = new ArenaScene({ addActor, renderer: { scene } } as unknown as AdventureView, run, undefined);
  const [slowed, thrown] = run.enemies;
  // The run needs at least two enemies here. One timer is set on each, so frost and stars must
  // come from different figures.
  slowed!.slowTimer = thrown!.knockupTimer = 1;
  arena.update(new ArenaControls(run, new WorldOrbitCamera()), 1 / 60);
  for (const name of ['vuz_slow_frost_group', 'vuz_overhead_cc_group'])
    expect(scene.getObjectByName(name)).toMatchObject({ visible: true });
  arena.dispose();
});
