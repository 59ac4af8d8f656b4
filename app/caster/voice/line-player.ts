import type { CasterEmotion, CasterGender, CasterId } from '#app/caster/desk/personas';
import {
  cancelWebSpeech,
  hasPlatformVoice,
  isWebSpeechRunning,
  speakWithWebSpeech,
} from '#app/caster/voice/platform-speech';
import { languageOf } from '#app/caster/voice/spoken-language';
import { casterVoice } from '#app/caster/voice/voice-service';
import { createCasterVoiceChain } from '#client/battle-audio/broadcast-sounds';
import { clamp } from '#core/kernel/geometry';

/*
 * Plays commentary outside of a battle, as in the previews of the video export. Only one line is played at a
 * time.
 */

export interface CasterSequenceLine {
  id: string;
  text: string;
  speakerId: CasterId;
  emotion: CasterEmotion;
  gender: CasterGender;
  audioUrl?: string;
  /** When the line starts and ends in the exported video. */
  startSec: number;
  endSec: number;
}

interface SpeakOptions extends Partial<Pick<CasterSequenceLine, 'gender' | 'emotion' | 'audioUrl'>> {
  casterId?: CasterId;
  audioCtx?: AudioContext;
}

const SPEECH_RATE = 1.12;
const BREATH_MS = 120;
/** Estimated time per character. Platform voices do not report reliably when they have finished. */
const CHARACTER_MS = { 'zh-CN': 145, 'en-US': 55 };
const SLOW_VOICE = { waitMs: 200, mostWaits: 40 };
/** Voices that are longer than their slot are played slightly faster. */
const SLOT = { leastSec: 2, slack: 1.08, mostRate: 1.1 };

let playing = new AbortController();

export function stopCasterSpeech({ abortPendingTts = false } = {}): void {
  playing.abort();
  playing = new AbortController();
  cancelWebSpeech();
  if (abortPendingTts) casterVoice.abortPending();
}

export async function speakCasterText(
  text: string,
  rate = SPEECH_RATE,
  options: SpeakOptions = {},
): Promise<void> {
  stopCasterSpeech();
  const { signal } = playing;
  const {
    casterId: caster = options.gender === 'female' ? 'lingxi' : 'xuanxiao',
    emotion = 'hype',
    audioCtx,
  } = options;
  const context = audioCtx ?? openContext();
  const voice = context && (await casterVoice.synthesizeCasterVoice(context, { text, caster, emotion }));
  if (context && voice?.buffer) await play(context, { buffer: voice.buffer, caster, rate: 1, signal });
  else if (!signal.aborted) {
    speakWithWebSpeech(
      text,
      rate,
      options.gender ?? (caster === 'lingxi' ? 'female' : 'male'),
      options.audioUrl,
    );
  }
  if (!audioCtx) void context?.close();
}

/**
 * Plays the lines in order and reports the id of the current one to `onLine`, then null at the end. Returns a
 * function that stops the playback.
 */
export function speakCasterSequence(
  lines: readonly CasterSequenceLine[],
  onLine: (id: string | null) => void,
): () => void {
  stopCasterSpeech();
  const { signal } = playing;
  const context = lines.length > 0 ? openContext() : undefined;
  if (!context) return () => {};
  const stop = (): void => {
    if (!signal.aborted) stopCasterSpeech();
  };
  signal.addEventListener('abort', () => {
    onLine(null);
    void context.close();
  });
  for (const line of lines) casterVoice.prefetchCasterVoice(context, requestOf(line));
  const playAll = async (): Promise<void> => {
    for (const line of lines) {
      const { id, text, speakerId: caster, gender, audioUrl, startSec, endSec } = line;
      onLine(id);
      const { buffer } = await casterVoice.synthesizeCasterVoice(context, requestOf(line));
      if (signal.aborted) return;
      if (buffer) {
        const overrun = buffer.duration / Math.max(SLOT.leastSec, endSec - startSec);
        await play(context, {
          buffer,
          caster,
          rate: overrun > SLOT.slack ? Math.min(SLOT.mostRate, overrun) : 1,
          signal,
        });
      } else speakWithWebSpeech(text, SPEECH_RATE, gender, audioUrl);
      await wait(buffer ? BREATH_MS : clamp(text.length * CHARACTER_MS[languageOf(text)], 1800, 5200));
      // Many voices need longer, and would be cut off by the next line.
      const isSpeaking = () => hasPlatformVoice(text) && isWebSpeechRunning();
      for (let waits = 0; waits < SLOW_VOICE.mostWaits && isSpeaking(); waits++)
        await wait(SLOW_VOICE.waitMs);
      if (signal.aborted) return;
    }
  };
  void playAll().finally(stop);
  return stop;
}

function requestOf({ text, speakerId: caster, emotion }: CasterSequenceLine) {
  return { text, caster, emotion };
}

function wait(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

function openContext(): AudioContext | undefined {
  return globalThis.AudioContext ? new AudioContext() : undefined;
}

/** Resolves when the voice has ended or was stopped. */
async function play(
  context: AudioContext,
  {
    buffer,
    caster,
    rate,
    signal,
  }: { buffer: AudioBuffer; caster: CasterId; rate: number; signal: AbortSignal },
): Promise<void> {
  if (context.state === 'suspended') await context.resume().catch(() => {});
  if (signal.aborted) return;
  const source = new AudioBufferSourceNode(context, { buffer, playbackRate: rate });
  source.connect(createCasterVoiceChain(context.destination, caster)[0]);
  source.start();
  await new Promise((resolve) => {
    source.onended = resolve;
    signal.addEventListener('abort', resolve);
  });
  source.stop();
}
