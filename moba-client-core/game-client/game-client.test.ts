/*
 * Tests the whole client on staged battles, from loading through single frames to disposal, and
 * then what players and spectators get: HUD snapshots, team colours, the director and the camera's
 * view. Most tests connect a battle, spy on one part of the client and play some time. The loading
 * tests call the client's own methods instead, so that they can interrupt or observe the order of
 * the steps.
 */
import { Vector3 } from 'three';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { hudIntervalFor, hudIntervalOfCamera } from '#client/game-client/game-client-options';
import { HeadlessPlatformAdapter } from '#client/platform/headless-adapter';
import { FilePlatform } from '#client/testing/file-platform';
import { StagedBattle, type StagedBattleOptions } from '#client/testing/staged-battle';
import { distanceBetween } from '#core/kernel/geometry';

// Spies and fake timers would otherwise leak into the next test, where loading would wait for a
// clock that nobody advances.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe('loading', () => {
  /** Skips the terrain, which takes a second to build and has its own tests. */
  function withoutTerrain(options?: StagedBattleOptions, terrain = Promise.resolve()): StagedBattle {
    const battle = new StagedBattle({ modeId: 'classic_1v1', ...options });
    vi.spyOn(battle.client.mapScene, 'load').mockReturnValue(terrain);
    return battle;
  }

  test('the bar never moves back, and a local match begins with the first frame after it', async () => {
    const { client } = withoutTerrain();
    const told = vi.spyOn(client.session.transport, 'sendLoadProgress');
    const percents: number[] = [];
    await client.init({}, (percent) => percents.push(percent));
    // Equal neighbours are allowed; only a step backwards would change the sorted copy.
    expect(percents).toEqual(percents.toSorted((a, b) => a - b));
    expect([...percents.slice(0, 2), ...percents.slice(-3)]).toEqual([6, 12, 97, 99, 100]);
    // The bar has reached 100 by now, but the transport must not be told so before a frame has
    // run.
    expect(told).not.toHaveBeenCalledWith(100);
    client.stepFrame(0.01);
    // The second frame shows that the message is sent once and not repeated with each frame.
    client.stepFrame(0.01);
    expect(told.mock.calls.filter(([percent]) => percent === 100)).toHaveLength(1);
  });

  test('the first complete picture is ready before the loading screen disappears', async () => {
    const { client } = withoutTerrain();
    const draw = vi.spyOn(client.renderer, 'render');
    const finish = vi.spyOn(client.renderer, 'finish');
    await client.init();
    // Loading itself draws this picture; no frame has been stepped here.
    expect(draw).toHaveBeenCalledOnce();
    expect(finish).toHaveBeenCalledAfter(draw);
  });

  test('a view that is closed while loading reports nothing more, and is silent', async () => {
    // A placeholder for the type checker. The promise runs its callback at once, so the real
    // resolver is in place before the client is created.
    let finishTerrain = (): void => {};
    const terrain = new Promise<void>((resolve) => {
      finishTerrain = resolve;
    });
    const { client } = withoutTerrain({}, terrain);
    const progress = vi.fn();
    const prewarm = vi.spyOn(client.renderer, 'prewarm');
    const silence = vi.spyOn(client.audio, 'dispose');
    const loading = client.init({}, progress);
    // More than two reports mean that loading is under way and now depends on the terrain, which
    // is still held back.
    await vi.waitUntil(() => progress.mock.calls.length > 2);
    client.dispose();
    // Forgets the reports from before the disposal, so that the check below counts only later
    // ones.
    progress.mockClear();
    finishTerrain();
    // Loading must resolve after a disposal, not reject.
    await loading;
    expect(silence).toHaveBeenCalledOnce();
    expect(progress).not.toHaveBeenCalled();
    expect(prewarm).not.toHaveBeenCalled();
  });

  test('nothing heavy begins before a server has answered', async () => {
    const { client } = withoutTerrain();
    // The staged transport is presented as a server connection, because the order tested here
    // concerns online matches.
    Object.defineProperty(client.session.transport, 'mode', { value: 'online' });
    vi.spyOn(client.session, 'connect').mockRejectedValue(new Error('no welcome'));
    const warm = vi.spyOn(client.renderer, 'warmPrograms');
    await expect(client.init()).rejects.toThrow('no welcome');
    expect(warm).not.toHaveBeenCalled();
  });

  test('a mini-game does not start without its models', async () => {
    // The platform is given no files at all, so the first model that is needed fails.
    const { client } = withoutTerrain({ platform: new FilePlatform({}, { isMiniGame: true }) });
    await expect(client.init()).rejects.toThrow(/^缺少战场模型 \w+$/);
  });

  test('the other models come one by one, also when the view was started early, until it is closed', async () => {
    const { client } = withoutTerrain();
    // Swallows the first frame request: its callback is never called.
    vi.spyOn(client.platform, 'requestAnimationFrame').mockReturnValueOnce(0);
    client.start();
    // Loading needs real timers, so the clock is replaced only when the last report arrives. From
    // then on the test controls the delays.
    await client.init({}, (percent) => percent === 100 && vi.useFakeTimers());
    const load = vi.spyOn(client.assets, 'loadModelTemplate').mockRejectedValue(new Error('offline'));
    await vi.advanceTimersByTimeAsync(4499);
    expect(load).not.toHaveBeenCalled();
    // The calls come after 4500, 4850 and 5200 ms, so 701 ms more give three. Each load is
    // rejected, which must not stop the next one.
    await vi.advanceTimersByTimeAsync(1 + 2 * 350);
    expect(load).toHaveBeenCalledTimes(3);
    client.dispose();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(load).toHaveBeenCalledTimes(3);
  });

  test.each([
    [false, 1, 1],
    [true, 0, 2],
  ])('the sound gets the list of its files (mini-game: %s)', async (isMiniGame, prewarms, musicStarts) => {
    const manifest = { bgm: [{ status: 'bundled', path: 'assets/audio/bgm/battle_normal.m4a' }] };
    const platform = new FilePlatform({ '/assets/audio/vo-manifest.json': manifest }, { isMiniGame });
    const battle = new StagedBattle({ platform });
    const audio = {
      registerManifest: vi.spyOn(battle.client.audio, 'registerManifest'),
      prewarmBattleAudio: vi.spyOn(battle.client.audio, 'prewarmBattleAudio'),
      playBgm: vi.spyOn(battle.client.audio, 'playBgm'),
    };
    // Started before connecting, because a frame starts pending mini-game music only while the
    // client is running.
    battle.client.start();
    await battle.connect();
    battle.client.dispose();
    expect(audio.registerManifest).toHaveBeenCalledWith(manifest);
    expect(audio.prewarmBattleAudio).toHaveBeenCalledTimes(prewarms);
    expect(audio.playBgm).toHaveBeenCalledTimes(musicStarts);
  });
});

test('a frame that fails stops the view and is reported', async () => {
  vi.useFakeTimers();
  const onFrameError = vi.fn();
  const { client } = new StagedBattle({ onFrameError });
  const fault = new Error('no such unit');
  vi.spyOn(client.session, 'update').mockImplementation(() => {
    throw fault;
  });
  client.start();
  // A frame rethrows its error after stopping the loop and reporting it. With fake timers the
  // callback runs inside this call, so the error surfaces here.
  expect(() => vi.advanceTimersByTime(100)).toThrow(fault);
  expect(onFrameError.mock.calls).toEqual([[fault]]);
  expect(client.running).toBe(false);
});

test('a phone shows the fighters with their bars, its controls over them, and fits them when it is turned', async () => {
  const platform = new HeadlessPlatformAdapter({ useRealClock: false });
  const canvas = platform.createCanvas() as HTMLCanvasElement;
  const context = canvas.getContext('2d')!;
  // Returns the same context each time, so that the spy on its text method sees what the client
  // writes.
  canvas.getContext = (() => context) as never;
  const { client } = await new StagedBattle({
    platform,
    cameraMode: 'mobile',
    canvasOverlay: canvas,
    hero: { level: 17 },
  }).connect();
  const written = vi.spyOn(context, 'fillText');
  const draw = vi.spyOn(client.renderer, 'render');
  client.resize(800, 1200);
  client.stepFrame(1 / 30);
  const texts = written.mock.calls.map(([text]) => text);
  // The order matters: the level on the health bar is written first, then the label of a touch
  // button, which therefore lies over it. No separate canvas is given, so both use the overlay.
  expect(texts.filter((text) => ['17', '回城'].includes(text))).toEqual(['17', '回城']);
  expect(draw).toHaveBeenCalledBefore(written);
  // 800 / 1200 = 2 / 3.
  expect(client.camera.camera.aspect).toBe(2 / 3);
  for (const { width } of [canvas, client.renderer, client.mobileHud]) expect(width).toBe(800);
});

describe('HUD snapshots', () => {
  // A requested rate is kept between 5 and 30 and, in the crowded mode, to at most 12. The mobile
  // camera's rate of 4 is not subject to the lower limit.
  test.each([
    [hudIntervalFor('classic_5v5'), 18],
    [hudIntervalFor('classic_5v5', 2), 5],
    [hudIntervalFor('classic_5v5', 60), 30],
    [hudIntervalFor('classic_10v10'), 12],
    [hudIntervalFor('classic_10v10', 30), 12],
    [hudIntervalOfCamera('mobile', 'classic_5v5'), 4],
  ])('come every %f s, which is %i times a second', (intervalSec, hz) => {
    expect(1 / intervalSec).toBeCloseTo(hz);
  });

  test('tell a player what to buy, and contain each message for its time', async () => {
    const battle = await new StagedBattle().connect();
    const { client } = battle;
    client.hud.pushHudToast('info', '甲', 'a', 1500);
    client.news.addKill({
      killerName: '',
      victimName: '',
      killerTeam: 'red',
      victimTeam: 'blue',
      multiKill: 1,
    });
    // The toast lasts 1.5 s, so it is still there after 1.4 s. After 4.8 s in total, both messages
    // have expired.
    battle.play(1.4);
    expect(client.getHudSnapshot()).toMatchObject({ hudToast: { messageEn: 'a' }, killFeed: [{ id: 1 }] });
    battle.play(3.4);
    const snapshot = client.getHudSnapshot();
    expect(snapshot).toMatchObject({
      hudToast: null,
      killFeed: [],
      royaleZone: undefined,
      deathRecap: undefined,
    });
    expect(snapshot?.recommendedItems).not.toHaveLength(0);
    expect(snapshot).not.toHaveProperty('recentSkillCasts');
  });

  test('tell a spectator about the ring at the displayed time, and about casts', async () => {
    const battle = await new StagedBattle({ modeId: 'royale', cameraMode: 'free' }).connect();
    const snapshot = battle.client.getHudSnapshot();
    expect(snapshot).toMatchObject({ self: null, recommendedItems: [], recentSkillCasts: [] });
    expect(snapshot?.royaleZone).toMatchObject({ centerX: 7435, phaseIndex: 0 });
    // The snapshot must hold an object of its own, not the one that the ring's clock hands out.
    expect(snapshot?.royaleZone).not.toBe(battle.client.royaleZone);
  });
});

test('a player sees the own side in its colours, and the own spells on the buttons', async () => {
  const spells = ['s_heal', 's_smite'];
  // Connecting passes the team and hero to several parts separately, so each receiver is checked.
  const battle = new StagedBattle({ hero: { team: 'red', spells }, enemy: { team: 'blue' } });
  const { units, vfx, overlay3d, mobileHud } = (await battle.connect()).client;
  const own = { viewerTeam: 'red', localHeroId: battle.hero.id };
  for (const viewer of [units.stage, overlay3d.viewer]) expect(viewer).toMatchObject(own);
  expect(vfx.stage.isHostile('blue')).toBe(true);
  expect(mobileHud.localSpells).toEqual(spells);
});

test('the director controls only the free camera, and rejects a cue that it cannot follow', async () => {
  const battle = await new StagedBattle({ hero: { x: 7000, y: 7000 } }).connect();
  const { client } = battle;
  const cue = { x: 7000, y: 7000, priority: 3, holdWallSec: 4, moveCamera: true };
  // Refused, because the director is enabled only with the free camera.
  expect(client.cueDirectorCommentaryFocus(cue)).toBe(false);
  client.setCameraMode('free');
  // The director learns about the units only from frames in free mode, so one has to run before it
  // can follow a cue.
  battle.play(0.1);
  expect(client.director.getSnapshot()).toMatchObject({ enabled: true, focusHeroId: battle.hero.id });
  expect(client.cueDirectorCommentaryFocus(cue)).toBe(true);
});

// The team alone doesn't decide the side: it also depends on where the two nexuses lie on the map
// and on the camera mode.
test.each([
  ['a red player at the desk', 'below', {}],
  ['a red player on the bridge', 'above', { modeId: 'aram' }],
  ['a red player on a phone', 'above', { cameraMode: 'mobile' }],
  ['a blue player', 'above', { hero: { team: 'blue' }, enemy: { team: 'red' } }],
] as const)('%s sees more ground %s the hero', async (_, side, options) => {
  const battle = new StagedBattle({ hero: { team: 'red' }, enemy: { team: 'blue' }, ...options });
  const { camera } = (await battle.connect()).client;
  // Takes the ground points at the top and bottom edges of the screen, in its middle column. The
  // edge whose point is farther from the hero shows more ground.
  const [above, below] = [0, 1].map((y) => distanceBetween(battle.hero, camera.screenToGroundCore(0.5, y)!));
  expect(below! > above! ? 'below' : 'above').toBe(side);
  // The flight over the map ends here without a jump.
  const { x, y, z } = camera.getStandardGameplayPose(battle.hero).camPos;
  expect(camera.camera.position.distanceTo(new Vector3(x, y, z))).toBeLessThan(0.1);
  // The wheel leaves the hero where he is on the screen.
  const heroY = () => camera.projectCoreToNormalized(battle.hero.x, battle.hero.y)!.y;
  const usualY = heroY();
  // Changes the distance as the wheel does. The hero's height on the screen may differ by less
  // than 0.005 of the normalized range.
  camera.setDistanceMeters(13);
  expect(heroY()).toBeCloseTo(usualY, 2);
});
