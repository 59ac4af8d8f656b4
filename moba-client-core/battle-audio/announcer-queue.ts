/*
 * Plays the announcer's lines so that they do not overlap. A new line either interrupts a clearly
 * less urgent one or joins a short queue, which the pump empties once the current line has ended
 * and the minimum spacing has passed. Playback prefers a recorded file and falls back to a
 * synthesized stinger with the platform's speech. Both ways write the end time into the active
 * record, and that time decides when the next line may start.
 */
import {
  announcementToStingerCue,
  normalizeAnnouncerId,
  RESULT_PRIORITY,
} from '#client/battle-audio/announcer-choice';
import { resolveAnnouncementText } from '#client/battle-audio/announcer-texts';
import type { VoiceHandle } from '#client/battle-audio/battle-audio-synth';
import type { PlacedEffects } from '#client/battle-audio/placed-effects';
import type { SoundDesk } from '#client/battle-audio/sound-desk';
import type { SfxCue } from '#client/sound/sound-cues';
import { cancelSpeech, speak } from '#client/sound/speech';
import { clamp } from '#core/kernel/geometry';

interface AnnouncerQueueEntry {
  id: string;
  priority: number;
  textOverride: string | undefined;
}

interface ActiveAnnouncement {
  priority: number;
  endsAtMs: number;
  /** Undefined while the platform's speech synthesis is speaking. */
  voice?: VoiceHandle;
}

const LONGEST_QUEUE = 3;
const PRIORITY_TO_INTERRUPT = 2;
const START_SPACING_MS = 800;
const RECENT_STINGER_MS = 900;
const DUCKING = { duckBgm: 0.44, duckSfx: 0.76 };
const STINGER_GAINS: Partial<Record<SfxCue, number>> = {
  victory: 0.92,
  defeat: 0.92,
  announcer_loss_toll: 0.52,
  announcer_match_horn: 0.66,
};

/** Plays one announcement at a time, the most urgent first, and drops outdated ones. */
export class AnnouncerQueue {
  private queue: AnnouncerQueueEntry[] = [];
  private active: ActiveAnnouncement | undefined;
  private lastAnnouncerStartMs = -Infinity;

  constructor(
    private readonly desk: SoundDesk,
    private readonly effects: PlacedEffects,
  ) {}

  enqueue(id: string, priority: number, textOverride?: string): void {
    // The last hits of a match are reported while its result is already being announced.
    if (this.desk.isHushed || this.active?.priority === RESULT_PRIORITY) return;
    const entry = { id: normalizeAnnouncerId(id), priority, textOverride };
    // While a line of priority 5 plays, a 7 interrupts it and a 6 has to wait. An interrupting
    // line also ignores the spacing between starts.
    if (this.active && priority >= this.active.priority + PRIORITY_TO_INTERRUPT) {
      this.interrupt();
      this.playNow(entry);
      return;
    }
    // Sorting is stable, so equal priorities keep their order of arrival. When the queue
    // overflows, the least urgent entry is dropped, and among equals the newest.
    this.queue = [...this.queue, entry].sort((a, b) => b.priority - a.priority).slice(0, LONGEST_QUEUE);
    this.pump();
  }

  /** Called every frame. */
  pump(): void {
    if (this.isSpeaking()) return;
    this.active = undefined;
    // The entry stays in the queue, and a later frame tries again.
    if (this.desk.platform.now() - this.lastAnnouncerStartMs < START_SPACING_MS) return;
    const next = this.queue.shift();
    if (next) this.playNow(next);
  }

  isSpeaking(): boolean {
    return this.active !== undefined && this.desk.platform.now() < this.active.endsAtMs;
  }

  silence(): void {
    this.queue = [];
    this.interrupt();
  }

  /**
   * The platform's speech synthesis may currently be used by a commentator, so it is only interrupted if the
   * announcer is speaking.
   */
  private interrupt(): void {
    if (this.active?.voice) this.active.voice.stop();
    else if (this.active) cancelSpeech();
    this.active = undefined;
  }

  private playNow({ id, priority, textOverride }: AnnouncerQueueEntry): void {
    const { desk, effects } = this;
    const url = desk.files.announcerLine(id);
    const level = desk.levelOf('announcer');
    const stinger = announcementToStingerCue(id);
    const wantsStinger = level > 0.01 && !effects.hasPlayedWithin(stinger, RECENT_STINGER_MS);
    this.lastAnnouncerStartMs = desk.platform.now();
    // Lines still waiting would otherwise be read out after the result.
    if (priority === RESULT_PRIORITY) this.queue = [];
    const active = { priority, endsAtMs: 0 };
    this.active = active;
    if (url && this.playFile(url, active)) {
      if (wantsStinger) effects.play(stinger, undefined, STINGER_GAINS[stinger] ?? 0.68);
      return;
    }
    if (wantsStinger) desk.synth?.playSfx(stinger, Math.min(1, 0.72 * level));
    this.speakAnnouncement((textOverride ?? resolveAnnouncementText(id, desk.files.locale)).trim(), active);
  }

  private playFile(url: string, active: ActiveAnnouncement): boolean {
    const { desk } = this;
    const level = desk.levelOf('announcer');
    const lastFor = (ms: number) => {
      // Changes the record of this line instead of `this.active`, so that a late callback of an
      // interrupted line cannot end its successor.
      active.endsAtMs = desk.platform.now() + ms;
    };
    const end = () => lastFor(0);
    const mixed = desk.mixer?.playBufferVoice(url, {
      gain: Math.min(1.25, 1.12 * level),
      bus: 'announcer',
      delaySec: 0.09,
      ...DUCKING,
      // Replaces the provisional length once the real one is known: 500 ms are held for 900, and
      // 2000 ms for 2120.
      onResolvedDurationMs: (ms) => lastFor(Math.max(900, ms + 120)),
      onEnded: end,
      onFailed: end,
    });
    active.voice = mixed ?? desk.playElement(url, level, end);
    // A provisional length, so that the line counts as speaking while its file is still loading.
    // If there is no voice at all, the speech fallback overwrites it.
    lastFor(mixed ? 3200 : 2600);
    return active.voice !== undefined;
  }

  private speakAnnouncement(text: string, active: ActiveAnnouncement): void {
    const { synth, platform, files } = this.desk;
    const volume = Math.min(1, this.desk.levelOf('announcer'));
    // The length is estimated from the text: 10 characters give 2100 ms, 3 are raised to 1150, and
    // 13 or more are cut to 2500.
    const ms = clamp(700 + 140 * text.length, 1150, 2500);
    active.endsAtMs = platform.now() + ms;
    // The end time is already set, so a line that cannot be spoken still takes up its time.
    if (!synth || !text || volume <= 0.005) return;
    speak(text, {
      lang: files.locale,
      volume,
      pitch: 0.96,
      rate: files.locale === 'zh-CN' ? 1.05 : 1.02,
    });
  }
}
