import { KNOWN_SFX_CUES } from '#client/sound/sound-cues';
import { type Recording, record, SAMPLE_RATE } from './offline-stage.ts';
import { spectrogramOf } from './spectrogram.ts';
import type { SoundCall } from './teamfight.ts';

export interface Take {
  name: string;
  peak: number;
  /** Loudness of the loudest tenth of a second. */
  loudnessDb: number;
  /**
   * The larger of the first sample and the highest sample of the last millisecond: a high value is heard as a
   * click.
   */
  edge: number;
  leftConnected: number;
  /** The cue with the most similar spectrogram, and the difference in brightness per pixel. */
  nearest?: readonly [name: string, distance: number];
  /** 16-bit stereo samples, encoded as base64. */
  pcm: string;
  sampleRate: number;
}

const CUE = { sec: 4.2, shownSec: 1.6, width: 156, height: 84 };
const LONG = { width: 1576, height: 110 };
const MUSIC_SEC = 60;
const RING_OUT_SEC = 7;

Object.assign(window, { renderAll });

async function renderAll(teamfight: SoundCall[]): Promise<Take[]> {
  const cues: [Take, ImageData][] = [];
  for (const cue of KNOWN_SFX_CUES) {
    const recording = await record(CUE.sec, (audio) => audio.playSfx(cue));
    const shown = recording.channels[0]!.subarray(0, CUE.shownSec * SAMPLE_RATE);
    cues.push([measure(cue, recording), show(cue, spectrogramOf(shown, CUE.width, CUE.height))]);
  }
  const takes = cues.map(([take, image]): Take => {
    const others = cues.filter(([other]) => other !== take);
    const distances = others.map(([{ name }, other]) => [name, distanceOf(image, other)] as const);
    return { ...take, nearest: distances.sort((a, b) => a[1] - b[1])[0] };
  });
  const addLong = async (name: string, seconds: number, script: Parameters<typeof record>[1]) => {
    const recording = await record(seconds + RING_OUT_SEC, script);
    show(name, spectrogramOf(recording.channels[0]!, LONG.width, LONG.height));
    takes.push(measure(name, recording));
  };
  for (const id of ['lobby', 'draft', 'battle_normal', 'battle_intense']) {
    await addLong(`music_${id}`, MUSIC_SEC, (audio, waitUntil) => {
      audio.playBgm(id);
      waitUntil(MUSIC_SEC);
    });
  }
  for (const isFull of [false, true]) {
    await addLong(isFull ? 'teamfight_at_full_volume' : 'teamfight', 10, (audio, waitUntil) => {
      if (isFull) audio.setVolumes({ master: 1, bgm: 1, sfx: 1, announcer: 1 });
      audio.playBgm('battle_normal');
      for (const { atSec, name, args } of teamfight) {
        waitUntil(atSec);
        Reflect.apply(
          audio[name],
          audio,
          args.map((value) => value ?? undefined),
        );
      }
    });
  }
  return takes;
}

function measure(name: string, { channels, leftConnected }: Recording): Take {
  const [left, right] = channels as [Float32Array, Float32Array];
  const peakOf = (samples: Float32Array) =>
    samples.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0);
  const tenth = SAMPLE_RATE / 10;
  let power = 0;
  for (let start = 0; start < left.length; start += tenth / 2)
    power = Math.max(
      power,
      left.subarray(start, start + tenth).reduce((sum, sample) => sum + sample ** 2, 0) / tenth,
    );
  const length = left.findLastIndex((sample) => sample !== 0) + 1;
  const first = left.findIndex((sample) => sample !== 0);
  const pcm = new Int16Array(2 * length).map((_, i) => 32767 * (i % 2 ? right : left)[i >> 1]!);
  const bytes = new Uint8Array(pcm.buffer);
  let text = '';
  for (let i = 0; i < bytes.length; i += 8192)
    text += Reflect.apply(String.fromCharCode, null, bytes.subarray(i, i + 8192));
  return {
    name,
    peak: Math.max(peakOf(left), peakOf(right)),
    loudnessDb: 10 * Math.log10(power),
    edge: Math.max(Math.abs(left[first] ?? 0), peakOf(left.subarray(length - SAMPLE_RATE / 1000, length))),
    leftConnected,
    pcm: btoa(text),
    sampleRate: SAMPLE_RATE,
  };
}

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
  pen.fillText(name, image.width - 3, 11);
  document.body.append(canvas);
  return image;
}
