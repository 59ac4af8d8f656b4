/*
 * Runs the audio engine against a fake sound platform and a fake clock, then reads from the fake
 * what was started, requested or spoken. Each test gets a fresh engine that already holds a small
 * manifest, so no test has to fetch one. Loading and resuming are asynchronous, so a test lets
 * pending promises finish before it looks at their results.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppAudioEngine } from '#client/interface-audio/app-audio';
import { FakeSound } from '#client/testing/fake-sound';

let sound: FakeSound;
let audio: AppAudioEngine;

beforeEach(() => {
  vi.useFakeTimers();
  sound = new FakeSound();
  for (const [name, value] of Object.entries(sound.globals)) vi.stubGlobal(name, value);
  audio = new AppAudioEngine();
  audio.loadVoiceManifestData({
    sfx: [
      { id: 'ui_click', path: 'click.m4a', status: 'bundled' },
      { id: 'kill', path: 'kill.m4a', status: 'planned' },
    ],
    bgm: [{ id: 'lobby', path: 'lobby.m4a', status: 'bundled' }],
  });
});

afterEach(() => {
  audio.dispose();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/**
 * Advancing by 0 ms moves no cooldown forward but lets promise chains and timers that are already
 * due run.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

test('a listed effect plays at the volume of its channel, and no other is requested', async () => {
  // The click belongs to the ui channel, so effects at 0 do not silence it: 0.6 * 0.25 = 0.15. The
  // master volume is missing here because it acts on a later node.
  audio.setBusVolumes({ sfx: 0, ui: 0.25 });
  audio.playSfx('ui_click', 0.6);
  await settle();
  expect(sound.sources.map(({ output }) => output?.gain.value)).toEqual([0.15]);
  audio.setBusVolumes({ sfx: 0.5 });
  audio.playKill();
  expect(sound.sources.length).toBeGreaterThan(1);
  expect(sound.requests).toEqual(['/click.m4a']);
});

test('with effects at 0 not even a tone sounds', () => {
  audio.setVolume(100, 0);
  audio.playExplosion();
  expect(sound.sources).toEqual([]);
});

test('the requested music is remembered while sound is locked or muted', async () => {
  sound.isGestureAwaited = true;
  audio.playBgm('lobby');
  audio.unlock();
  await settle();
  expect(sound.files).toEqual([]);
  sound.isGestureAwaited = false;
  // The first unlock starts the music, the second finds it playing, the first toggle stops it and
  // the second starts it again, which makes two files.
  for (const step of [audio.unlock, audio.unlock, audio.toggleMute, audio.toggleMute]) {
    step.call(audio);
    await settle();
  }
  expect(sound.files).toEqual(['/lobby.m4a', '/lobby.m4a']);
});

test('music that was muted while the page was hidden starts when sound is turned on', async () => {
  audio.unlock();
  audio.playBgm('lobby');
  await settle();
  audio.toggleMute();
  for (const isHidden of [true, false]) {
    audio.setBackgroundSuspended(isHidden);
    await settle();
  }
  audio.toggleMute();
  await settle();
  expect(sound.files).toEqual(['/lobby.m4a', '/lobby.m4a']);
});

test('a generated melody is soon repeated from a recording', async () => {
  const createStudio = () =>
    Object.assign(new AudioContext(), { startRendering: async () => ({ url: 'recording' }) });
  vi.stubGlobal('OfflineAudioContext', new Proxy(class {}, { construct: createStudio }));
  audio.unlock();
  audio.playBgm('draft');
  const { context } = sound.sources[0]!;
  // The context's clock does not follow the fake timers, so both are moved together, 0.4 s and 400
  // ms at a time.
  for (let currentTime = 0; currentTime < 80; currentTime += 0.4) {
    Object.assign(context, { currentTime });
    await vi.advanceTimersByTimeAsync(400);
  }
  const played = sound.sources.filter((source) => source.context === context).slice(-4);
  expect(played.map(({ buffer }) => buffer?.url)).toEqual([undefined, ...Array(3).fill('recording')]);
});

test('a line waits for its turn, sets the language of the voices, and is not spoken without a text', () => {
  const first = audio.playHeroVoice('lyra', 'pick', { locale: 'en-US' });
  // 300 ms is within the cooldown of 450 ms, so of the next two lines just the one that bypasses
  // it is spoken.
  vi.advanceTimersByTime(300);
  const later = [{}, { bypassCooldown: true }].map((options) => audio.playHeroVoice('orik', 'ult', options));
  const unknown = audio.playHeroVoice('nobody', 'pick', { bypassCooldown: true });
  expect(audio.getVoiceLocale()).toBe('en-US');
  // The player sets the device's clock back.
  vi.setSystemTime(0);
  vi.advanceTimersByTime(500);
  const last = audio.playHeroVoice('orik', 'ult');
  expect([first, ...later, unknown, last].map(({ source }) => source)).toEqual([
    'tts',
    'subtitle_only',
    'tts',
    'subtitle_only',
    'tts',
  ]);
  expect(sound.spoken).toMatchObject([{ text: first.text, pitch: 1.08, lang: 'en-US' }, { pitch: 0.8 }, {}]);
});
