/*
 * Chooses and blends the animations of one model. Each change goes through start, which crossfades
 * from the previous action, reports the new name and sets the timers. step then counts down: a
 * clip that plays once gives way to "idle", and a long enough "idle" gives way to a random break.
 * Clip names are stored in lower case.
 */
import {
  type AnimationAction,
  type AnimationClip,
  AnimationMixer,
  LoopOnce,
  LoopRepeat,
  type Object3D,
} from 'three';
import { LOOPING_HERO_CLIPS } from '#app/collection/showcase/showcase-tables';

const ENTRANCE_CLIPS = ['showcase', 'victory', 'taunt', 'salute'];
const IDLE_BREAKS = ['idle_break_1', 'idle_break_2'];

/**
 * Plays the animations of a model. After an animation that plays once, "idle" continues, interrupted by a
 * short gesture now and then.
 */
export class ShowcaseClips {
  readonly clipsByName: ReadonlyMap<string, AnimationClip>;
  activeClip = 'idle';
  private readonly mixer: AnimationMixer;
  private activeAction?: AnimationAction;
  /** Seconds until "idle" continues; 0 while a looping animation plays. */
  private oneShotTimer = 0;
  private idleBreakCountdown = 9;

  constructor(
    model: Object3D,
    clips: readonly AnimationClip[],
    private readonly report: (activeClip: string) => void,
  ) {
    this.mixer = new AnimationMixer(model);
    this.clipsByName = new Map(clips.map((clip) => [clip.name.toLowerCase(), clip]));
    // Without "idle" the model's first clip loops instead. A model without clips stays in its rest
    // pose.
    const first = ['idle', ...this.clipsByName.keys()].find(this.has);
    if (first) this.start(first, 0);
    // Applies the first pose at once, so that the model can be measured before the first frame.
    this.mixer.update(0);
  }

  /**
   * An arrow function in a field, so that it can be passed to find and filter without losing
   * "this".
   */
  readonly has = (name: string): boolean => this.clipsByName.has(name);

  /** Plays "idle" if the model does not have the animation. Returns false if it has neither. */
  play(wanted: string, fadeSec: number): boolean {
    const name = [wanted.toLowerCase(), 'idle'].find(this.has);
    if (!name) return false;
    this.start(name, fadeSec, LOOPING_HERO_CLIPS.has(name) ? 0 : Math.max(0.6, this.durationOf(name)));
    return true;
  }

  playEntrance(): void {
    const name = ENTRANCE_CLIPS.find(this.has);
    // Ends 0.14 seconds early, so that the fade to "idle" begins before the clip comes to rest: a
    // clip of 2 seconds gets 1.86. Short clips still get 0.9.
    if (name) this.start(name, 0.18, Math.max(0.9, this.durationOf(name) - 0.14));
  }

  step(dt: number): void {
    this.mixer.update(dt);
    if (this.oneShotTimer > 0) {
      this.oneShotTimer -= dt;
      // Without "idle" the model keeps the last pose of the clip.
      if (this.oneShotTimer <= 0 && this.activeClip !== 'idle' && this.has('idle')) this.start('idle', 0.32);
    } else if (this.activeClip === 'idle') {
      this.idleBreakCountdown -= dt;
      if (this.idleBreakCountdown <= 0) this.takeBreak();
    }
  }

  stop(): void {
    this.mixer.stopAllAction();
  }

  private takeBreak(): void {
    const breaks = IDLE_BREAKS.filter(this.has);
    const name = breaks[Math.floor(Math.random() * breaks.length)];
    if (name) this.start(name, 0.28, Math.max(0.8, this.durationOf(name) - 0.12));
    // Also needed if the model has no breaks, since the countdown would otherwise stay at zero and
    // the search would be repeated in every frame.
    this.idleBreakCountdown = 9 + Math.random() * 3.5;
  }

  private start(name: string, fadeSec: number, onceForSec = 0): void {
    const action = this.mixer.clipAction(this.clipsByName.get(name)!);
    action.reset().setEffectiveWeight(1).setEffectiveTimeScale(1);
    action.setLoop(onceForSec > 0 ? LoopOnce : LoopRepeat, Infinity).clampWhenFinished = true;
    // The mixer returns the same action for the same clip, so a repeated clip restarts without
    // fading against itself.
    if (this.activeAction && this.activeAction !== action) {
      this.activeAction.fadeOut(fadeSec);
      if (fadeSec > 0) action.fadeIn(fadeSec);
    }
    this.activeAction = action.play();
    this.activeClip = name;
    this.oneShotTimer = onceForSec;
    this.idleBreakCountdown = 8.5 + Math.random() * 3.5;
    // The constructor gets here too, so the callback can run before the caller holds the new
    // object.
    this.report(name);
  }

  private durationOf(name: string): number {
    return this.clipsByName.get(name)!.duration;
  }
}
