/*
 * Renders the cues, the music and whole fights through the real mixes, measures each recording and
 * returns the results as takes. `renderAll` is put on `window` as the way in, and draws most
 * spectrograms onto the page as it goes. Recordings are made one after another, because `record`
 * swaps global functions and resets counters that all recordings share. The teamfight comes first,
 * since the signal cues are compared with its strengths.
 */
import { channelOfCue, KNOWN_SFX_CUES } from '#client/sound/sound-cues';
import { type AdventureCall, WINDOW_SEC } from './adventure-fights.ts';
import { measureLoudness, truePeakOf } from './loudness.ts';
import { type Clock, MIXES, type Recording, record, SAMPLE_RATE } from './offline-stage.ts';
import { spectrogramOf, strengthsOf } from './spectrogram.ts';
import type { SoundCall } from './teamfight.ts';

export interface Take {
  name: string;
  lufs: number;
  /** In dB. */
  truePeak: number;
  /** Loudness of the loudest 0.4 seconds. */
  loudest: number;
  /**
   * The larger of the first sample and the highest sample of the last millisecond: a high value is heard as a
   * click.
   */
  edge: number;
  leftConnected: number;
  /** The cue with the most similar spectrogram, and the difference in brightness per pixel. */
  nearest?: readonly [name: string, distance: number];
  /** How many dB a signal rises above a teamfight, at the pitch where it is clearest. */
  overFight?: number;
  /** The longest time without music. */
  holeSec?: number;
  /** How many dB the music is below the complete mix. */
  musicBelow?: number;
  /** Important sounds that were not played. */
  dropped?: string[];
  /** 16-bit stereo samples, encoded as base64. */
  pcm: string;
  sampleRate: number;
}

export interface Fights {
  teamfight: SoundCall[];
  bigFight: SoundCall[];
  distantPing: SoundCall[];
  trial: AdventureCall[];
  openWorld: AdventureCall[];
}

/**
 * The part that battle and adventure calls have in common, so that `perform` can replay both.
 */
type Call = Pick<SoundCall, 'atSec' | 'args'> & { name: string };
type Volumes = Parameters<ReturnType<typeof MIXES.battle>['setVolumes']>[0];

/**
 * A cue is recorded for 4.2 seconds so that it can ring out, but its picture shows the first 1.6.
 */
const CUE = { sec: 4.2, shownSec: 1.6, width: 156, height: 84 };
const LONG = { width: 1576, height: 110 };
const FIGHT_SEC = 10;
const MUSIC_SEC = 60;
/** Music is scheduled up to ten seconds ahead, and its last chord sounds for six. */
const RING_OUT_SEC = 17;
/** Music below this is not heard in a quiet room. */
const HOLE_LUFS = -45;
/** How long the page is busy at a time. */
const HANG_SEC = 8;
const FULL: Volumes = { master: 1, bgm: 1, sfx: 1, announcer: 1, ui: 1, ping: 1 };
/**
 * Cues that match get an `overFight` value.
 */
const SIGNALS = /^(ping|turret_warn)/;
/** A call with the full gain is about the player's own hero. */
const isImportant = ({ name, args: [cue, place, gain] }: Call) =>
  name === 'playSfx' && ((place && gain === 1) || /^(ult_|ping|stinger_)/.test(String(cue)));

Object.assign(window, { renderAll });

async function renderAll(fights: Fights): Promise<Take[]> {
  const takes: Take[] = [];
  const add = async (name: string, recording: Recording, extra: Partial<Take> = {}) => {
    show(name, spectrogramOf(recording.channels[0], LONG.width, LONG.height));
    takes.push({ ...(await measure(name, recording)), ...extra });
  };
  // Each battle overwrites this list, so it must be read before the next battle is recorded.
  let dropped: string[] = [];
  const battle = async (calls: readonly Call[], volumes: Volumes = {}) =>
    record(FIGHT_SEC + RING_OUT_SEC, MIXES.battle, (audio, clock) => {
      audio.setVolumes(volumes);
      audio.playBgm('battle_normal');
      dropped = perform(audio, calls, clock);
      // The clock stops here, so no timer fires during the remaining 17 seconds and what is
      // already scheduled rings out.
      clock.waitUntil(FIGHT_SEC);
    });
  const fight = await battle(fights.teamfight);
  // The ring-out is cut off, as its fading sound would lower the fight's average and make the
  // signals seem clearer than they are.
  await renderCues(takes, strengthsOf(fight.channels[0].subarray(0, FIGHT_SEC * SAMPLE_RATE)));

  // `music` returns a recording and its extra figures, which are spread into the last two
  // parameters of `add`.
  for (const id of ['lobby', 'draft', 'battle_normal'])
    await add(`screens_${id}`, ...(await music(MIXES.screens, id)));
  for (const id of ['battle_normal', 'battle_intense']) await add(id, ...(await music(MIXES.battle, id)));
  await add('busy_page', ...(await music(MIXES.screens, 'lobby', true)));

  const distantPing = await record(
    CUE.sec,
    MIXES.battle,
    (audio, clock) => void perform(audio, fights.distantPing, clock),
  );
  // Pushed directly instead of through `add`, so it gets no picture.
  takes.push(await measure('distant_ping', distantPing));

  // The second battle has no calls, which leaves the music alone in the same mix.
  await add('teamfight', fight, { musicBelow: await below(fight, battle([])) });
  await add('teamfight_at_full_volume', await battle(fights.teamfight, FULL));
  const bigFight = await battle(fights.bigFight);
  // `dropped` still belongs to the big fight at this point.
  await add('fight_of_twenty', bigFight, { dropped });
  for (const name of ['trial', 'openWorld'] as const) {
    const adventure = (calls: readonly Call[], volumes: Volumes = {}) =>
      record(WINDOW_SEC + RING_OUT_SEC, MIXES.screens, (audio, clock) => {
        audio.setBusVolumes(volumes);
        audio.playBgm(name === 'trial' ? 'battle_normal' : 'lobby');
        perform(audio, calls, clock);
        clock.waitUntil(WINDOW_SEC);
      });
    const whole = await adventure(fights[name]);
    await add(name, whole, { musicBelow: await below(whole, adventure([])) });
    await add(`${name}_at_full_volume`, await adventure(fights[name], FULL));
  }
  return takes;
}

/** Renders each cue in the mix in which players hear it. */
async function renderCues(takes: Take[], fight: readonly number[]): Promise<void> {
  // The cues are collected first, because the nearest one can be found only when all pictures
  // exist.
  const cues: [Take, ImageData][] = [];
  for (const cue of KNOWN_SFX_CUES) {
    const recording =
      channelOfCue(cue) === 'ui' && cue !== 'ui_error'
        ? await record(CUE.sec, MIXES.screens, (audio) => audio.playSfx(cue))
        : await record(CUE.sec, MIXES.battle, (audio) => audio.playSfx(cue));
    const shown = recording.channels[0].subarray(0, CUE.shownSec * SAMPLE_RATE);
    const take = await measure(cue, recording);
    if (SIGNALS.test(cue)) {
      // Only the first 0.3 seconds count, so a signal has to stand out at its start.
      const strengths = strengthsOf(shown.subarray(0, 0.3 * SAMPLE_RATE));
      // One clear pitch is enough: a cue at -30 dB where the fight has -42 scores 12, even if the
      // fight covers its other pitches.
      take.overFight = Math.max(...strengths.map((db, band) => db - fight[band]!));
    }
    cues.push([take, show(cue, spectrogramOf(shown, CUE.width, CUE.height))]);
  }
  for (const [take, image] of cues) {
    const others = cues.filter(([other]) => other !== take);
    const distances = others.map(([{ name }, other]) => [name, distanceOf(image, other)] as const);
    // Ascending order puts the smallest difference first.
    takes.push({ ...take, nearest: distances.sort((a, b) => a[1] - b[1])[0] });
  }
}

async function music(
  openMix: () => { playBgm(id: string): void },
  id: string,
  isBusy = false,
): Promise<[Recording, Partial<Take>]> {
  const recording = await record(MUSIC_SEC + RING_OUT_SEC, openMix, (audio, clock) => {
    audio.playBgm(id);
    // Hangs end at 8, 16 and so on up to 56 seconds. A timer that is due fires once after each,
    // however many ticks it missed, so the music has to be scheduled further ahead than one hang.
    if (isBusy) for (let sec = HANG_SEC; sec < MUSIC_SEC; sec += HANG_SEC) clock.hangUntil(sec);
    clock.waitUntil(MUSIC_SEC);
  });
  const { moments } = await measureLoudness(recording.channels);
  let quiet = 0;
  let longest = 0;
  // There are ten moments per second. The ring-out is left out, since its silence would count as a
  // hole.
  for (const lufs of moments.slice(0, 10 * MUSIC_SEC)) {
    // Counts moments in a row and starts again at the first audible one: 25 quiet moments make a
    // hole of 2.5 seconds.
    quiet = lufs < HOLE_LUFS ? quiet + 1 : 0;
    longest = Math.max(longest, quiet);
  }
  return [recording, { holeSec: longest / 10 }];
}

/** Returns the important sounds that were not played. */
function perform(audio: object, calls: readonly Call[], clock: Clock): string[] {
  // Calls must be sorted by `atSec`, because `waitUntil` sets the clock to the given time even if
  // that is earlier.
  return calls.flatMap((call) => {
    clock.waitUntil(call.atSec);
    const before = clock.dropped;
    // Null becomes undefined, so that default parameters apply to arguments left empty.
    const args = call.args.map((value) => value ?? undefined);
    Reflect.apply(Reflect.get(audio, call.name), audio, args);
    // The counter is compared around this one call, so ticks that ran during the wait are not
    // blamed on it.
    return clock.dropped > before && isImportant(call) ? [String(call.args[0])] : [];
  });
}

async function below(whole: Recording, music: Promise<Recording>): Promise<number> {
  const [all, part] = await Promise.all(
    [whole, await music].map(({ channels }) => measureLoudness(channels)),
  );
  // Positive when the whole mix is louder than the music: -16 against -24 LUFS gives 8.
  return all!.lufs - part!.lufs;
}

async function measure(name: string, { channels, leftConnected }: Recording): Promise<Take> {
  const [left, right] = channels;
  const { lufs, moments } = await measureLoudness(channels);
  // Silence after the left channel's last sound is cut from both channels. If the left channel is
  // silent throughout, the length is 0 and no samples are encoded.
  const length = left.findLastIndex((sample) => sample !== 0) + 1;
  const first = left.findIndex((sample) => sample !== 0);
  // Left and right alternate: index 5 is the right sample of frame 2. Values are clamped first, as
  // a 16-bit array would wrap louder ones round to the opposite sign.
  const pcm = new Int16Array(2 * length).map(
    (_, i) => 32767 * Math.max(-1, Math.min(1, (i % 2 ? right : left)[i >> 1]!)),
  );
  const bytes = new Uint8Array(pcm.buffer);
  let text = '';
  // Encoded in pieces, because engines limit the number of arguments of one call.
  for (let i = 0; i < bytes.length; i += 8192)
    text += Reflect.apply(String.fromCharCode, null, bytes.subarray(i, i + 8192));
  // One millisecond is 32 samples.
  const end = left.subarray(length - SAMPLE_RATE / 1000, length);
  return {
    name,
    lufs,
    truePeak: truePeakOf(channels),
    loudest: Math.max(...moments),
    edge: end.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), Math.abs(left[first] ?? 0)),
    leftConnected,
    pcm: btoa(text),
    sampleRate: SAMPLE_RATE,
  };
}

/**
 * Compares the red values alone, which rise with loudness until they saturate. Both images must
 * have the same size.
 */
function distanceOf({ data: a }: ImageData, { data: b }: ImageData): number {
  let sum = 0;
  for (let i = 0; i < a.length; i += 4) sum += Math.abs(a[i]! - b[i]!);
  return sum / (a.length / 4);
}

function show(name: string, image: ImageData): ImageData {
  const canvas = Object.assign(document.createElement('canvas'), {
    width: image.width,
    height: image.height,
  });
  canvas.style.cssText = 'float: left; margin: 1px';
  const pen = canvas.getContext('2d')!;
  pen.putImageData(image, 0, 0);
  Object.assign(pen, { fillStyle: '#fff', font: '11px sans-serif', textAlign: 'right' });
  // The name is drawn after the image, since `putImageData` replaces the pixels below it.
  pen.fillText(name, image.width - 3, 11);
  document.body.append(canvas);
  return image;
}
