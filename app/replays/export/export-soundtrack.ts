/*
 * Builds the audio track of a video. `prepare` opens the microphone and the audio context and
 * fetches the voices first, because their lengths decide the layout that `start` and `speak`
 * receive later. `start` wires the game, the voices and the microphone to one shared output, and
 * `speak` then schedules single voices on the context's clock and lowers the game beneath them. An
 * abort closes and clears the context, so that late calls do nothing, while the voices, the
 * reasons for silence and the microphone reference remain for the final report.
 */
import { type CasterVoiceResult, casterVoice } from '#app/caster/voice/voice-service';
import { type CueFitResult, type HighlightExportCue, spanOf } from '#app/replays/export/export-cues';
import type { ExportMissingTrack, HighlightExportOptions } from '#app/replays/export/export-records';
import { createCasterVoiceChain } from '#client/battle-audio/broadcast-sounds';
import { createCompressor, dip } from '#client/sound/audio-graph';
import { createNoise, SILENT } from '#client/sound/tone-kit';

const MASTER = { threshold: -14, ratio: 3.5, attack: 0.005, release: 0.14 };
/**
 * The game plays at `alone` if nobody can speak in the whole video. Otherwise it rests at
 * `withSpeech` and sinks to `underLine` for a caster's line.
 */
const GAME_LEVEL = { alone: 0.95, withSpeech: 0.72, underLine: 0.3 };
const SPEECH_LEVEL = 1.1;
/** It is quieter than other effects with the same noise. */
const WHOOSH_LEVEL = 3 / 3.5;

/**
 * Mixes the sound of a video from the game, the casters and the microphone. Ends when the signal is aborted.
 */
export class ExportSoundtrack {
  readonly voices = new Map<string, AudioBuffer>();
  /**
   * Why a line got no voice, by its id. A line that was never requested has no entry, which
   * `missingTracksOf` reports as an unavailable audio context.
   */
  private readonly silences = new Map<string, CasterVoiceResult['reason']>();
  private context: AudioContext | undefined;
  private microphone: MediaStream | undefined;
  private mix: { master: AudioNode; gameBus: GainNode; voiceBus: GainNode } | undefined;

  constructor(
    private readonly options: HighlightExportOptions,
    private readonly signal: AbortSignal,
  ) {
    signal.addEventListener('abort', () => this.release());
  }

  async prepare(): Promise<void> {
    const { includeCasterVoice, includeMicVoiceover, cues } = this.options;
    if (includeMicVoiceover)
      this.microphone = await navigator.mediaDevices?.getUserMedia({ audio: true }).catch(() => undefined);
    // The export may have been cancelled while the player was being asked for the microphone.
    if (this.signal.aborted) return this.release();
    // Without a context, `voices` stays empty, so the lines keep their own times and are shown as
    // subtitles.
    if (!globalThis.AudioContext || !(includeCasterVoice || this.game || this.microphone)) return;
    const context = new AudioContext();
    this.context = context;
    // A browser may refuse to start sound without a user's gesture. The state is therefore checked
    // before voices are requested.
    await context.resume().catch(() => {});
    if (includeCasterVoice && context.state === 'running')
      await Promise.all(cues.map((cue) => this.synthesize(context, cue)));
  }

  /** Starts the game and the microphone. Returns undefined if the video has no sound. */
  start({ rates }: CueFitResult): MediaStreamTrack | undefined {
    const { context, game, microphone } = this;
    const hasSpeech = rates.size > 0 || microphone !== undefined;
    if (!context || !(hasSpeech || game)) return undefined;
    const destination = context.createMediaStreamDestination();
    const master = createCompressor(destination, MASTER) ?? destination;
    const gameBus = busTo(master, hasSpeech ? GAME_LEVEL.withSpeech : GAME_LEVEL.alone);
    const voiceBus = busTo(master, SPEECH_LEVEL);
    if (game) context.createMediaStreamSource(game).connect(gameBus);
    // The microphone gets its own bus instead of `voiceBus`, because that one may also play on the
    // speakers, where players would hear themselves.
    if (microphone) context.createMediaStreamSource(microphone).connect(busTo(master, SPEECH_LEVEL));
    if (this.options.monitorVoiceLive) voiceBus.connect(context.destination);
    this.mix = { master, gameBus, voiceBus };
    return destination.stream.getAudioTracks()[0];
  }

  /** Lets the caster of the line speak after this many seconds. */
  speak(cue: HighlightExportCue, inSec: number, { effectiveCues, rates }: CueFitResult): void {
    const { context, mix } = this;
    // Lines that were left out or have no voice have no rate, so they end here and leave the
    // game's volume alone.
    const playbackRate = rates.get(cue.id);
    if (!context || !mix || !playbackRate) return;
    const { master, gameBus, voiceBus } = mix;
    // The span of a voiced line already includes its rate: 3 seconds played at 1.06 span about
    // 2.83.
    const [at, span] = [context.currentTime + inSec, spanOf(cue)];
    const source = new AudioBufferSourceNode(context, { buffer: this.voices.get(cue.id), playbackRate });
    source.connect(createCasterVoiceChain(voiceBus, cue.speakerId)[0]);
    source.start(at);
    // The change begins slightly before the voice, but never in the past. For a 2-second line, the
    // times below are 0.09, 1.9 and 2.18 seconds after its start; the minimum of 0.15 keeps them
    // in order for very short lines.
    gameBus.gain.setValueAtTime(GAME_LEVEL.withSpeech, Math.max(context.currentTime, at - 0.08));
    dip(
      gameBus.gain,
      [GAME_LEVEL.underLine, GAME_LEVEL.withSpeech],
      [at + 0.09, at + Math.max(0.15, span - 0.1), at + span + 0.18],
    );
    // The first climax line that has a voice gets the effect. Lines are compared by identity, so
    // callers must pass the object from `effectiveCues`, not a copy.
    const climax = effectiveCues.find(({ id, emotion }) => emotion === 'climax' && rates.has(id));
    if (cue === climax) playClimaxWhoosh(master, at, Math.min(2.8, span + 0.8));
  }

  missingTracksOf(
    cues: readonly HighlightExportCue[],
    { rates, omitted }: CueFitResult,
  ): ExportMissingTrack[] {
    if (!this.options.includeCasterVoice) return [];
    return cues
      .filter(({ id }) => !rates.has(id))
      .map(({ id, speakerId }) => ({
        cueId: id,
        speakerId,
        reason: omitted.has(id) ? 'duration_limit' : (this.silences.get(id) ?? 'audio_context_unavailable'),
      }));
  }

  get lacksMicrophone(): boolean {
    return this.options.includeMicVoiceover && !this.microphone;
  }

  /**
   * A stream without audio tracks counts as no game sound, because `createMediaStreamSource`
   * throws for it.
   */
  private get game(): MediaStream | undefined {
    const { gameAudioStream } = this.options;
    return gameAudioStream?.getAudioTracks().length ? gameAudioStream : undefined;
  }

  private async synthesize(
    context: AudioContext,
    { id, text, speakerId: caster, emotion }: HighlightExportCue,
  ): Promise<void> {
    const { buffer, reason } = await casterVoice.synthesizeCasterVoice(context, {
      text,
      caster,
      emotion,
      priority: 'export',
    });
    if (buffer) this.voices.set(id, buffer);
    else this.silences.set(id, reason);
  }

  /**
   * May run twice, from the abort listener and from `prepare`. Clearing the context prevents
   * closing it again, and stopping a stopped track has no effect.
   */
  private release(): void {
    for (const track of this.microphone?.getTracks() ?? []) track.stop();
    void this.context?.close();
    this.context = undefined;
  }
}

function busTo(destination: AudioNode, gain: number): GainNode {
  const bus = new GainNode(destination.context, { gain });
  bus.connect(destination);
  return bus;
}

/** Plays rising noise, like a crowd jumping up from its seats. */
function playClimaxWhoosh(destination: AudioNode, at: number, lengthSec: number): void {
  const swell = busTo(destination, SILENT);
  const band = new BiquadFilterNode(destination.context, { type: 'bandpass', Q: 0.85 });
  band.connect(swell);
  band.frequency
    .setValueAtTime(640, at)
    .exponentialRampToValueAtTime(1220, at + 0.55)
    .exponentialRampToValueAtTime(760, at + lengthSec);
  // With a length of 2.8 seconds, the noise peaks after 0.3, drops to 0.18 after 1.4 and then
  // fades out. The length must exceed 0.6 seconds to keep these steps in order.
  swell.gain
    .setValueAtTime(SILENT, at)
    .linearRampToValueAtTime(0.22, at + 0.3)
    .setValueAtTime(0.18, at + lengthSec / 2)
    .exponentialRampToValueAtTime(SILENT, at + lengthSec);
  const noise = createNoise(busTo(band, WHOOSH_LEVEL), 'brown');
  noise.start(at);
  noise.stop(at + lengthSec + 0.05);
}
