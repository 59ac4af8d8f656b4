/*
 * Drives `BattleAudio` against a fake sound platform and a fake clock, then checks what reached
 * the platform: started sources, played files and spoken texts. Each test gets a new `sound` and
 * `audio`, and the fake globals are in place before `BattleAudio` is constructed. `wait` stands in
 * for the frame loop: it lets time pass and then updates the audio once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RESULT_PRIORITY } from '#client/battle-audio/announcer-choice';
import { BattleAudio } from '#client/battle-audio/battle-audio';
import { onSubtitle } from '#client/sound/speech';
import { SynthesizedCues } from '#client/sound/synthesized-cues';
import { FakeSound } from '#client/testing/fake-sound';

let sound: FakeSound;
let audio: BattleAudio;

beforeEach(() => {
  vi.useFakeTimers();
  sound = new FakeSound();
  // Stubbed before `BattleAudio` is constructed, so that its constructor already sees the fakes.
  for (const [name, value] of Object.entries(sound.globals)) vi.stubGlobal(name, value);
  audio = new BattleAudio({ isMiniGame: false, now: Date.now });
});

afterEach(() => {
  // Disposed while the fake globals and timers still exist, so the clean-up does not touch the
  // real ones.
  audio.dispose();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/**
 * However long `ms` is, `update` runs once, after the time has passed. Tests that expect several
 * queued lines therefore call this repeatedly.
 */
async function wait(ms: number): Promise<void> {
  await vi.advanceTimersByTimeAsync(ms);
  audio.update();
}

/**
 * Voice files go under the `bgm` key as well. `listing('bgm/x')` lists `assets/audio/bgm/x.m4a`.
 */
const listing = (...paths: string[]) => ({
  bgm: paths.map((path) => ({ status: 'bundled', path: `assets/audio/${path}.m4a` })),
});
const said = () => sound.spoken.map(({ text }) => text);

// The pair is gain and pan. At 3600 units the cue is still faintly heard, one unit further it is
// not played. Half a turn of the camera moves the same sound from left to right, and an unknown
// cue is dropped before it reaches the synthesizer.
test.each([
  ['kill', 3600, 0, [0.064, 0.85]],
  ['kill', 3601, 0, undefined],
  ['kill', -1100, 0, [0.444, -0.5]],
  ['kill', -1100, Math.PI, [0.444, 0.5]],
  ['danger_ping', 0, 0, [0.68, 0]],
  ['nonsense', 0, 0, undefined],
])('%s at %i with the camera turned by %d is heard as %j', (cue, x, yaw, heard) => {
  const play = vi.spyOn(SynthesizedCues.prototype, 'play');
  audio.setListenerPosition(0, 0, yaw);
  audio.playSfx(cue, { x, y: 0 });
  // Without a call, `placing` is undefined, and so is the expected value of the silent rows.
  const [, gain, placing] = play.mock.calls[0] ?? [];
  expect(placing && [gain, placing.pan]).toEqual(heard?.map((value) => expect.closeTo(value)));
});

test('a burst of the same cue is played once, and in a loud fight the own hero, ultimates and signals remain audible', async () => {
  // Sources are counted after the wait, so that only those started by this cue make a difference.
  const isHeard = async (cue: string, afterMs: number, gain = 0.5) => {
    await wait(afterMs);
    const before = sound.sources.length;
    audio.playSfx(cue, undefined, gain);
    return sound.sources.length > before;
  };
  // The cues come at 0, 59 and 60 ms. The dropped one at 59 ms does not restart the interval, so
  // the third is heard 60 ms after the first.
  expect([await isHeard('hit', 0), await isHeard('hit', 59), await isHeard('hit', 1)]).toEqual([
    true,
    false,
    true,
  ]);
  // Hits 60 ms apart pass the repeat limit checked above, so they can fill the scene. Then `heal`
  // at gain 0.5 is dropped, while `shield_hit` passes at gain 1, and the ultimate and the ping
  // pass at 0.5.
  for (let i = 0; i < 30; i++) await isHeard('hit', 60);
  const heard = [
    await isHeard('heal', 0),
    await isHeard('shield_hit', 0, 1),
    await isHeard('ult_inferno', 0),
  ];
  expect([...heard, await isHeard('ping', 0)]).toEqual([false, true, true, true]);
});

test('the announcer queues the three most urgent lines, and is interrupted only by a far more urgent one', async () => {
  // Each text is the index of its line. While '0' is spoken, '4' with priority 6 has to wait, but
  // 'urgent' with 7 gets in at once: in the queue it would have displaced '2'. Lines '3' and '5'
  // lose their places, and equal priorities keep their order.
  for (const [index, priority] of [5, 5, 5, 4, 6, 4].entries())
    audio.enqueueAnnouncement('ace', priority, `${index}`);
  audio.enqueueAnnouncement('ace', 7, 'urgent');
  for (let i = 0; i < 8; i++) await wait(1000);
  expect(said()).toEqual(['0', 'urgent', '4', '1', '2']);
});

test('nothing is announced after the result of a match', async () => {
  // 'ace' is still waiting when the result arrives and is never spoken, and the last line comes
  // too late.
  for (const id of ['first_blood', 'ace', 'victory', 'nexus_under_attack']) {
    audio.enqueueAnnouncement(id, id === 'victory' ? RESULT_PRIORITY : 8);
    await wait(50);
  }
  for (let i = 0; i < 4; i++) await wait(1000);
  expect(said()).toEqual(['率先破敌！', '胜利！']);
});

// The rows hold functions because `audio` does not exist yet when the table is evaluated.
test.each<[string, () => void]>([
  ['muted', () => audio.setVolumes({ muted: true })],
  ['in a fast replay', () => audio.setReplayPlaybackRate(4)],
  ['on a hidden page', () => audio.setBackgroundSuspended(true)],
  ['after its end', () => audio.dispose()],
])('nothing is heard %s', async (_, hush) => {
  hush();
  audio.playSfx('kill');
  audio.enqueueAnnouncement('ace', 5);
  // Forced, so the silence cannot come from waiting for another line.
  audio.playHeroVo('lyra', 'ult', true);
  await wait(1000);
  expect([sound.sources, sound.spoken]).toEqual([[], []]);
});

test('the announcer yields to casters whose voices play, and is subtitled without a voice', () => {
  const subtitle = vi.fn();
  const stop = onSubtitle(subtitle);
  audio.setLocale('en-US');
  audio.setSuppressAnnouncer(true);
  // This line is discarded, not postponed: it does not return when the casters lose their audio.
  audio.enqueueAnnouncement('ace', 5);
  audio.setCasterAudioAvailable(false);
  audio.enqueueAnnouncement('ann_multi_6', 5);
  stop();
  expect([said(), subtitle.mock.calls]).toEqual([['Penta kill!'], [['Penta kill!']]]);
});

test('a sound that has just been played is not repeated with its line', () => {
  const play = vi.spyOn(SynthesizedCues.prototype, 'play');
  audio.playSfx('victory');
  audio.enqueueAnnouncement('victory', 10);
  // Only the sound is left out the second time. The text is still spoken.
  expect([play.mock.calls.length, said()]).toEqual([1, ['胜利！']]);
});

test('a hero falls back to another line, from its file or spoken', async () => {
  audio.registerManifest(listing('vo/zh-CN/heroes/lyra_kill'));
  // Only the `kill` file is listed, so it serves for `victory`. The other hero is refused directly
  // afterwards, and later speaks `cheer` with the platform's voice because no file is listed for
  // it.
  expect(audio.playHeroVo('lyra', 'victory')).toBe(true);
  expect(audio.playHeroVo('orik', 'kill')).toBe(false);
  await wait(1100);
  expect([audio.playHeroVo('orik', 'move1'), audio.playHeroVo('orik', 'cheer')]).toEqual([false, true]);
  expect(sound.files).toEqual(['/assets/audio/vo/zh-CN/heroes/lyra_kill.m4a']);
  expect(sound.spoken).toMatchObject([{ pitch: 0.8 }]);
});

test('music starts with the first user input, and changes to its file if there is one', async () => {
  sound.isGestureAwaited = true;
  audio.playBgm('battle_intense');
  audio.playSfx('kill');
  audio.prewarmBattleAudio('lyra');
  await wait(2000);
  expect([sound.sources, sound.requests]).toEqual([[], []]);
  sound.isGestureAwaited = false;
  // `playBgm` is not called again: the music requested before the first input starts by itself.
  audio.unlock();
  await wait(0);
  expect(sound.sources.map(({ frequency }) => frequency.value)).toEqual(
    expect.arrayContaining([587.33, 293.665, 146.83, 220, 105]),
  );
  // The same music now has a different URL, so `catchUp` replaces the generated version.
  audio.registerManifest(listing('bgm/battle_intense'));
  await wait(5000);
  expect(sound.sources.at(-1)?.buffer?.url).toBe('/assets/audio/bgm/battle_intense.m4a');
});

test('a battle that starts on a hidden page gets its music when the page becomes visible', async () => {
  audio.setBackgroundSuspended(true);
  audio.playBgm('battle_normal');
  await wait(2000);
  expect(sound.sources).toEqual([]);
  // The earlier request was remembered, so becoming visible is enough to start the music.
  audio.setBackgroundSuspended(false);
  await wait(0);
  expect(sound.sources).not.toEqual([]);
});

test('a missing music file is replaced by generated music, and ambient sound starts after unmuting', async () => {
  sound.missingUrls.add('/assets/audio/bgm/battle_normal.m4a');
  audio.setVolumes({ muted: true });
  audio.registerManifest(listing('bgm/battle_normal', 'bgm/ambience_rift'));
  audio.playBgm('battle_normal');
  audio.startAmbience();
  // While muted, `startAmbience` only remembers the id. Unmuting calls `catchUp`, which starts the
  // file.
  audio.setVolumes({ muted: false });
  await wait(1000);
  expect(sound.files).toEqual(['/assets/audio/bgm/ambience_rift.m4a']);
  expect(sound.sources.some(({ frequency }) => frequency.value === 587.33)).toBe(true);
});
