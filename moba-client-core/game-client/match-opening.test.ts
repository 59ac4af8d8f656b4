/*
 * Runs the opening of a match in a staged battle and checks which scenery is visible, who controls
 * the camera and whether the heroes are shown. The match clock is replaced by a variable that only
 * the test moves: `seek` jumps to a time with a single frame, while `play` walks there frame by
 * frame. Each test builds its own battle and disposes of its client at the end.
 */
import { expect, test, vi } from 'vitest';
import { StagedBattle, type StagedBattleOptions } from '#client/testing/staged-battle';

/** A view that shows the opening of a match. The test sets the match time. */
async function watchOpening(options: StagedBattleOptions = {}, startSec = 0) {
  // The options come last, so a test can turn the meteors off.
  const battle = new StagedBattle({ openingMeteorIntroEnabled: true, ...options });
  const { client } = battle;
  let time = startSec;
  // Replaced before connecting, so that whatever reads the match time during the connection
  // already gets `startSec`.
  vi.spyOn(client.session, 'getMatchTimeSec').mockImplementation(() => time);
  await battle.connect();
  // Visible opening objects by short name: `XianxiaOpeningLaneGuide_red` would become
  // `OpeningLaneGuide`.
  const scenery = () =>
    client.mapScene.root.children
      .filter(({ name, visible }) => visible && /Intro|Barrier|Guide/.test(name))
      .map(({ name }) => name.replace(/^Xianxia|_.*/g, ''));
  return {
    battle,
    client,
    scenery,
    // A jump of more than 4 s ahead counts as a leap and skips the intro.
    seek: (to: number) => {
      time = to;
      client.stepFrame(1 / 30);
    },
    // Clock and frames advance together in steps far too small for a leap.
    play: (sec: number) => {
      for (let left = sec; left > 0; left -= 1 / 30) {
        time += 1 / 30;
        client.stepFrame(1 / 30);
      }
    },
  };
}

test('meteors, barriers and the way to the lane follow each other, and nothing of them stays in sight', async () => {
  const { client, scenery, play } = await watchOpening();
  const hero = client.units.records.get(client.session.getLocalHeroId())!;
  const shown: unknown[] = [];
  // These are durations, so the looks are taken at about 5, 11, 26 and 42 s.
  for (const sec of [5, 6, 15, 16]) {
    play(sec);
    shown.push([client.opening.isScene, hero.root.visible, scenery()]);
  }
  expect(shown).toEqual([
    [true, false, ['MeteorArrivalIntro']],
    [false, true, ['FountainStartBarrier']],
    [false, true, ['FountainStartBarrier', 'OpeningLaneGuide']],
    [false, true, []],
  ]);
  client.dispose();
});

test('meteors strike where the heroes stand, and not where they set out from', async () => {
  const { battle, client } = await watchOpening();
  battle.play(1);
  // Comes before the meteors are aimed, at 3.1 s of the intro's time.
  battle.hero.x += 400;
  battle.play(6.8);
  const { x, z } = client.camera.getFocusThree();
  // Map units are divided by 100 and y changes its sign, so the move is 4 in the scene, well
  // beyond the tolerance of 1.
  expect(Math.hypot(x - battle.hero.x / 100, z + battle.hero.y / 100)).toBeLessThan(1);
  client.dispose();
});

test('a paused match holds its meteors in the air', async () => {
  const { battle, client, play, seek } = await watchOpening();
  play(5);
  Object.assign(battle.host, { isPaused: () => true });
  // Ten seconds of frames while the match stands at 5 s. If they counted, the flight would be
  // over.
  for (let frame = 0; frame < 300; frame += 1) seek(5);
  expect(client.opening.isScene).toBe(true);
  client.dispose();
});

test('without the meteors, the barriers are there from the start until the heroes are free', async () => {
  const { client, scenery, seek } = await watchOpening({ openingMeteorIntroEnabled: false });
  // Without the intro the barrier starts at once and lasts longer by the intro's duration, so it
  // still opens with the match's own.
  const shown = [1, 24, 40].map((time) => {
    seek(time);
    return scenery().includes('FountainStartBarrier');
  });
  expect(shown).toEqual([true, true, false]);
  client.dispose();
});

test('a red player on a phone gets the rotated view after the flight', async () => {
  const { client, play } = await watchOpening({
    cameraMode: 'mobile',
    hero: { team: 'red' },
    enemy: { team: 'blue' },
  });
  const { position } = client.camera.camera;
  const hero = client.getLocalHeroRenderState()!;
  play(5);
  expect(position.y).toBeGreaterThan(40);
  play(5.2);
  expect(client.camera.yawRad).toBe(Math.PI);
  // Half a turn puts the camera on the other side of the hero, at a smaller z.
  expect(position.z).toBeLessThan(-hero.y / 100 - 5);
  client.dispose();
});

// Each row gives a starting time, the time jumped to and the scenery that may be left there.
test.each([
  ['a match joined late', 300, 300, []],
  ['a playhead moved out of the flight', 3, 15, ['FountainStartBarrier']],
  ['a match that has begun without its viewer', 0, 15, ['FountainStartBarrier']],
  ['a playhead moved back to the open gates', 60, 26, ['OpeningLaneGuide']],
])('%s does not show an opening that is already over', async (_, from, to, left) => {
  const { client, scenery, seek } = await watchOpening({}, from);
  // Gives the opening a frame at the old time, against which the jump is measured.
  seek(from);
  seek(to);
  seek(to + 0.1);
  expect([client.opening.isScene, scenery()]).toEqual([false, left]);
  client.dispose();
});

test('barriers and the way to the lane fade out even if the playhead has left them behind', async () => {
  const { client, scenery, play, seek } = await watchOpening({}, 20);
  play(5);
  expect(scenery()).toEqual(['FountainStartBarrier', 'OpeningLaneGuide']);
  seek(300);
  // Fading needs frames, and the opening does not end while any of its scenery is still shown.
  play(12);
  expect(scenery()).toEqual([]);
  client.dispose();
});

test('a mode without a waiting time shows the barriers on request', async () => {
  const { client, scenery, play } = await watchOpening({
    modeId: 'training',
    openingLaneGuideDurationSec: 8,
  });
  play(8);
  expect(scenery()).toEqual(['MeteorArrivalIntro']);
  play(6);
  expect(scenery()).toEqual(['OpeningLaneGuide']);
  client.dispose();
});

// `look` says whether the camera films the arrival and whether the hero is visible. Heroes who are
// already free stay visible, and the player keeps the camera.
test.each([
  ['to heroes who still wait, as an arrival', 12, [true, false]],
  ['in the midst of a match, above a hero who fights on', 300, [false, true]],
])('an opening is shown again %s', async (_, at, look) => {
  const { client, scenery, seek, play } = await watchOpening();
  seek(at);
  client.replayOpeningCinematics('mid');
  play(5);
  const hero = client.units.records.get(client.session.getLocalHeroId())!;
  expect([client.opening.isScene, hero.root.visible]).toEqual(look);
  expect(scenery()).toContain('MeteorArrivalIntro');
  // The last look comes at 33 s of match time in the first case and at 311 s in the second.
  play(at === 300 ? 6 : 16);
  expect(scenery()).toEqual(['OpeningLaneGuide']);
  client.dispose();
});

test('heroes do not arrive before a delayed broadcast begins', async () => {
  const { client, play } = await watchOpening({ cameraMode: 'free' });
  // While this is true the scenery gets a frame time of 0, so the intro is still at its start
  // after 12 s and can be filmed once the broadcast begins.
  const awaits = vi.spyOn(client.session, 'awaitsBroadcast', 'get').mockReturnValue(true);
  play(12);
  expect(client.opening.isScene).toBe(false);
  awaits.mockReturnValue(false);
  play(1);
  expect(client.opening.isScene).toBe(true);
  client.dispose();
});

test('a spectator who steers keeps the camera', async () => {
  const { client, play } = await watchOpening({ cameraMode: 'free' });
  play(1);
  expect(client.opening.isScene).toBe(true);
  // A free camera is only led while the director is enabled, so this input has to end its lead.
  client.notifyManualCameraInput();
  play(1);
  expect(client.opening.isScene).toBe(false);
  client.dispose();
});
