import { attempt } from '#client/platform/attempt';
import { cancelSpeech, speak } from '#client/sound/speech';
import { DEFAULT_LOCALE, type Locale } from '#shared/text/locale';

/** Each from 0 to 1. */
export interface BusVolumes {
  master: number;
  bgm: number;
  sfx: number;
  voice: number;
  announcer: number;
  ui: number;
  ping: number;
  muted: boolean;
}

export interface VoiceLinePlayback {
  text: string;
  locale: Locale;
  /** With "subtitle_only" there is no sound. */
  source: 'm4a' | 'tts' | 'subtitle_only';
  /** The requested path, regardless of which file was played. */
  audioPath: string;
}

export interface VoiceLine {
  locale: Locale;
  /** The file of the line, followed by possible replacements. */
  paths: readonly string[];
  text: string;
  pitch: number;
  rate: number;
  channel: 'voice' | 'announcer';
  bypassCooldown?: boolean;
}

/** What the playback of voices needs from the audio engine. */
export interface VoiceStage {
  syncVoiceManifest(): Promise<void>;
  duckBgm(ms: number): void;
  /** Played instead of a line that the platform cannot speak. */
  chirp(pitch: number): void;
}

const COOLDOWN_MS = 450;
const DUCK_MS = 2600;

/** Plays one line at a time: from its file, or else with speech synthesis, or else only as a subtitle. */
export class VoicePlayback {
  /** Of lines for which no other language is requested. */
  locale: Locale = DEFAULT_LOCALE;
  /** Undefined until the manifest has loaded. */
  bundledPaths: ReadonlySet<string> | undefined;
  private playing: { element: HTMLAudioElement; channel: VoiceLine['channel'] } | undefined;
  private lastVoiceMs = -Infinity;
  private hasSpoken = false;

  constructor(
    private readonly stage: VoiceStage,
    private readonly volumes: Readonly<BusVolumes>,
  ) {}

  playBundledOrSpeech(line: VoiceLine): VoiceLinePlayback {
    const isTooSoon = !line.bypassCooldown && performance.now() - this.lastVoiceMs < COOLDOWN_MS;
    if (!isTooSoon) this.lastVoiceMs = performance.now();
    const source = isTooSoon ? 'subtitle_only' : this.play(line);
    return { text: line.text, locale: line.locale, source, audioPath: line.paths[0] ?? '' };
  }

  has({ text, paths }: VoiceLine): boolean {
    return text !== '' || paths.some((path) => this.bundledPaths?.has(path));
  }

  applyVolume(): void {
    if (this.playing) this.playing.element.volume = this.volumeOf(this.playing.channel);
  }

  stop(): void {
    attempt(() => this.playing?.element.pause());
    if (this.hasSpoken) cancelSpeech();
    this.playing = undefined;
    this.hasSpoken = false;
  }

  private play(line: VoiceLine): VoiceLinePlayback['source'] {
    const { locale, paths, text, pitch, rate, channel } = line;
    const volume = this.volumeOf(channel);
    if (volume <= 0.02) return 'subtitle_only';
    if (paths.length > 0 && !this.bundledPaths) {
      void this.stage.syncVoiceManifest().then(() => this.playBundledAudioFile(line));
      return 'subtitle_only';
    }
    if (this.playBundledAudioFile(line)) return 'm4a';
    if (!text) return 'subtitle_only';
    this.stop();
    this.hasSpoken = speak(text, { lang: locale, volume, pitch, rate });
    if (this.hasSpoken) this.stage.duckBgm(DUCK_MS);
    else this.stage.chirp(pitch);
    return this.hasSpoken ? 'tts' : 'subtitle_only';
  }

  /** Returns whether the line has a file that could be started. */
  private playBundledAudioFile({ paths, channel }: VoiceLine): boolean {
    const path = paths.find((candidate) => this.bundledPaths?.has(candidate));
    if (!path || this.volumes.muted) return false;
    const isStarted = attempt(() => {
      this.stop();
      const element = new Audio(urlOfPath(path));
      this.playing = { element, channel };
      this.applyVolume();
      this.stage.duckBgm(DUCK_MS);
      element.play().catch(() => undefined);
      return true;
    });
    return isStarted ?? false;
  }

  private volumeOf(channel: VoiceLine['channel']): number {
    return this.volumes.muted ? 0 : this.volumes.master * this.volumes[channel];
  }
}

export function urlOfPath(path: string): string {
  return path.startsWith('/') ? path : `/${path}`;
}
