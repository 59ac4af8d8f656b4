/*
 * Plays the spoken lines of heroes. A request first has to pass the checks for silence, spacing
 * and the announcer, then a file is sought for the line and for its fallback. A file goes to the
 * mixer or, if that gives no handle, to an audio element; without a file the text is synthesized.
 */
import type { AnnouncerQueue } from '#client/battle-audio/announcer-queue';
import type { VoiceHandle } from '#client/battle-audio/battle-audio-synth';
import type { SoundDesk } from '#client/battle-audio/sound-desk';
import { speak } from '#client/sound/speech';
import { clamp } from '#core/kernel/geometry';
import { spokenHeroLine, VOICE_LINE_FALLBACKS } from '#shared/voice/hero-voice-lines';

const LINE_SPACING_MS = 1100;
const EMPHATIC_LINES: ReadonlySet<string> = new Set(['ult', 'pick', 'victory', 'spawn']);

/** Only one hero speaks at a time: from a file, or with speech synthesis if the line has a text. */
export class HeroVoices {
  private active: VoiceHandle | undefined;
  /**
   * Starts at -Infinity so that the first line passes the spacing check.
   */
  private lastHeroVoMs = -Infinity;

  constructor(
    private readonly desk: SoundDesk,
    private readonly announcer: AnnouncerQueue,
  ) {}

  /**
   * Returns whether the line has started. `force` skips the spacing and the announcer check here,
   * but `speak` still gives way to the announcer.
   */
  play(heroId: string, line: string, force: boolean): boolean {
    const { desk } = this;
    const now = desk.platform.now();
    if (!heroId || desk.isHushed) return false;
    if (!force && (this.announcer.isSpeaking() || now - this.lastHeroVoMs < LINE_SPACING_MS)) return false;
    const fallback = VOICE_LINE_FALLBACKS.get(line) ?? line;
    // The exact line is preferred to its fallback. Emphasis depends on the line that was asked
    // for, even if the fallback's file is played.
    const url = desk.files.heroLine(heroId, line) ?? desk.files.heroLine(heroId, fallback);
    const hasStarted = url ? this.playFile(url, EMPHATIC_LINES.has(line)) : this.speak(heroId, fallback);
    // Only a line that has started delays the next one, so a failed attempt doesn't cost the hero
    // 1100 ms of silence.
    if (hasStarted) this.lastHeroVoMs = now;
    return hasStarted;
  }

  stop(): void {
    this.active?.stop();
    this.active = undefined;
  }

  private playFile(url: string, isEmphatic: boolean): boolean {
    const { desk } = this;
    const gain = clamp(desk.levelOf('voice'), 0, 1.2);
    const ducking = isEmphatic ? { duckBgm: 0.62, duckSfx: 0.88 } : { duckBgm: 0.84, duckSfx: 1 };
    const onEnded = () => {
      this.active = undefined;
    };
    // The old voice has to end before `active` is overwritten, because its handle is the only
    // means to stop it.
    this.stop();
    this.active =
      desk.mixer?.playBufferVoice(url, { gain, bus: 'voice', ...ducking, onEnded }) ??
      desk.playElement(url, gain, onEnded);
    return this.active !== undefined;
  }

  /** There is only one synthetic voice, and the announcer takes precedence. */
  private speak(heroId: string, line: string): boolean {
    const { desk } = this;
    const lang = desk.files.locale;
    const spoken = spokenHeroLine(heroId, line, lang);
    const volume = desk.levelOf('voice');
    if (!spoken || !desk.synth || volume <= 0.005 || this.announcer.isSpeaking()) return false;
    this.stop();
    return speak(spoken.text, { lang, volume, pitch: spoken.pitch, rate: spoken.rate });
  }
}
