import { BattleAudioSynth, type VoiceHandle } from '#client/battle-audio/battle-audio-synth';
import { SoundFiles } from '#client/battle-audio/sound-files';
import { attempt } from '#client/platform/attempt';
import type { PlatformAdapter, PlatformAudio } from '#shared/platform/platform-adapter';

/** Each from 0 to 1. If `ui`, `ambient` or `ping` is not set, it follows `sfx`. */
export interface AudioVolumes {
  master: number;
  bgm: number;
  sfx: number;
  announcer: number;
  voice: number;
  ui?: number;
  ambient?: number;
  ping?: number;
  muted: boolean;
}

export type SoundPlatform = Pick<PlatformAdapter, 'now' | 'isMiniGame' | 'createAudioElement'>;

export interface ElementHandle extends VoiceHandle {
  element: PlatformAudio;
}

/** Replays that run faster than this play only music. */
const FASTEST_HEARD_RATE = 2;

/**
 * What music, effects, heroes and the announcer share: the clock, the volumes, and the functions that play
 * sounds.
 */
export class SoundDesk {
  readonly synth: BattleAudioSynth | undefined;
  /** Decodes and mixes the files. Without it, the platform's audio elements play them. */
  readonly mixer: BattleAudioSynth | undefined;
  readonly files: SoundFiles;
  readonly volumes: AudioVolumes = {
    master: 0.8,
    bgm: 0.6,
    sfx: 0.8,
    announcer: 0.85,
    voice: 0.75,
    ui: 0.75,
    ambient: 0.55,
    ping: 0.85,
    muted: false,
  };
  playbackRate = 1;
  /** Set while the page is hidden, and after the battle. */
  isResting = false;

  constructor(
    readonly platform: SoundPlatform,
    baseUrl: string,
    synthEnabled: boolean,
  ) {
    this.files = new SoundFiles(baseUrl);
    this.synth = synthEnabled ? new BattleAudioSynth() : undefined;
    this.mixer = platform.isMiniGame ? undefined : this.synth;
  }

  /** Whether effects and voices are currently left out. */
  get isHushed(): boolean {
    return this.volumes.muted || this.isResting || this.playbackRate > FASTEST_HEARD_RATE;
  }

  levelOf(channel: Exclude<keyof AudioVolumes, 'master' | 'muted'>): number {
    const { volumes } = this;
    return volumes.muted ? 0 : volumes.master * (volumes[channel] ?? volumes.sfx);
  }

  /** Plays a file once and calls `onDone` when it has ended or was refused. Without `onDone` it loops. */
  playElement(url: string, volume: number, onDone?: () => void): ElementHandle | undefined {
    return attempt(() => {
      const element = this.platform.createAudioElement?.(url);
      if (!element) return undefined;
      const stop = () =>
        attempt(() => {
          element.onended = null;
          element.pause();
          element.stop?.();
          element.destroy?.();
        });
      const finish = () => {
        if (!onDone) return;
        stop();
        onDone();
      };
      Object.assign(element, { volume: Math.min(1, volume), loop: !onDone, onended: finish });
      Promise.resolve(element.play()).catch(finish);
      return { element, stop };
    });
  }
}
