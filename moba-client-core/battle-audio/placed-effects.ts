/*
 * Plays short effects with a loudness and stereo position that depend on where they happen
 * relative to the listener. `play` drops sounds that are hushed, repeated, too distant or too
 * faint, then tries the mixer, an audio element and finally the synthesizer. The listener's
 * position and the time of each cue's last playback are kept between calls.
 */
import type { SoundDesk } from '#client/battle-audio/sound-desk';
import { channelOfCue, normalizeSfxCue, UNJITTERED_SFX_CUES } from '#client/sound/sound-cues';
import { MAX_PAN } from '#client/sound/synthesized-cues';
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

const SFX_MAX_DISTANCE = 3600;
const SFX_PAN_DISTANCE = 2200;
const FAINTEST = 0.01;
/** Many hits in the same instant are played as one. */
const REPEAT_MS = 60;

/** Short sounds, heard from the point that the camera looks at. */
export class PlacedEffects {
  /**
   * `rightX` and `rightY` form a unit vector that points to the right of the screen, used for
   * panning.
   */
  private readonly listener = { x: 7435, y: 7435, rightX: 1, rightY: 0 };
  private readonly lastPlayedMs = new Map<string, number>();
  private activeSfxCount = 0;

  constructor(private readonly desk: SoundDesk) {}

  moveListener(x: number, y: number, yawRad: number): void {
    const { listener } = this;
    listener.x = x;
    listener.y = y;
    listener.rightX = Math.cos(yawRad);
    listener.rightY = Math.sin(yawRad);
  }

  play(cue: string, at: Vec2 | undefined, gain: number): void {
    const { desk, listener } = this;
    if (desk.isHushed || this.hasPlayedWithin(cue, REPEAT_MS)) return;
    // A sound without a place counts as being at the listener: full importance and no panning.
    const dx = at ? at.x - listener.x : 0;
    const dy = at ? at.y - listener.y : 0;
    const distance = Math.hypot(dx, dy);
    // Written as a negation so that a NaN distance is refused too.
    if (!(distance <= SFX_MAX_DISTANCE)) return;
    const known = normalizeSfxCue(cue);
    const name = known ?? cue;
    // Falls linearly with the distance, but not below a tenth: 1800 units away leaves half of the
    // gain, and from 3240 units on a tenth remains.
    const importance = gain * Math.max(0.1, 1 - distance / SFX_MAX_DISTANCE);
    const level = desk.levelOf(channelOfCue(name)) * importance;
    if (level <= FAINTEST) return;
    // Noted only now, so that a distant or faint sound doesn't suppress an audible one right after
    // it. The key is the cue as given, which `hasPlayedWithin` also expects.
    this.lastPlayedMs.set(cue, desk.platform.now());
    // The dot product is the offset along the screen's right: 1100 units to the right give 0.5
    // before the limit applies.
    const pan = clamp((dx * listener.rightX + dy * listener.rightY) / SFX_PAN_DISTANCE, -MAX_PAN, MAX_PAN);
    const url = desk.files.effect(name) ?? desk.files.effect(cue);
    const jitter = UNJITTERED_SFX_CUES.has(name) ? 0 : 0.045;
    if (url && (desk.mixer?.playBufferSfx(url, level, { pan, jitter }) || this.playElement(url, level)))
      return;
    if (known) desk.synth?.playSfx(known, level, { pan, importance });
  }

  /** Returns false if the clock has gone backwards. */
  hasPlayedWithin(cue: string, ms: number): boolean {
    const since = this.desk.platform.now() - (this.lastPlayedMs.get(cue) ?? -Infinity);
    return since >= 0 && since < ms;
  }

  private playElement(url: string, level: number): boolean {
    const maxConcurrentSfx = this.desk.platform.isMiniGame ? 8 : 24;
    if (this.activeSfxCount >= maxConcurrentSfx) return false;
    // The callback runs when the element ends or is refused, and frees its place in the count.
    const isPlaying = this.desk.playElement(url, level, () => this.activeSfxCount--) !== undefined;
    if (isPlaying) this.activeSfxCount++;
    return isPlaying;
  }
}
