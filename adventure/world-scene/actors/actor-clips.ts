import {
  type AnimationAction,
  type AnimationClip,
  AnimationMixer,
  LoopOnce,
  LoopRepeat,
  type Object3D,
} from 'three';

export type ActorAnimState = 'idle' | 'run' | 'attack' | 'cast' | 'dash' | 'stun' | 'death' | 'fly';

/** Animates a model, either with its clips or by posing a generated figure. */
export interface ActorMotion {
  /** Starts the animation of a state from the beginning. */
  play(state: ActorAnimState): void;
  update(dtSec: number): void;
  /** Whether an animation that is only played once is still running. */
  readonly isActing: boolean;
  /** The clip that is playing, by which a hero's weapons and cloth move along. */
  readonly clipName?: string | undefined;
  dispose(): void;
}

/** Words in the names of suitable clips, the best match first. */
const CLIP_WORDS: Readonly<Record<ActorAnimState, readonly string[]>> = {
  idle: ['idle', 'stand', 'breath'],
  run: ['run', 'walk', 'move', 'sprint'],
  attack: ['attack1', 'attack2', 'attack', 'slash', 'hit'],
  cast: ['cast1', 'cast2', 'skill', 'spell', 'cast', 'attack1'],
  dash: ['dash', 'roll', 'dodge', 'run'],
  stun: ['stun', 'hit', 'idle'],
  death: ['death', 'die'],
  fly: ['idle', 'recall', 'run'],
};

/** The speed of animations that are played once and then keep their last pose. */
const ONE_SHOT_SPEEDS: Partial<Record<ActorAnimState, number>> = {
  attack: 1.35,
  cast: 1.2,
  dash: 1,
  death: 1,
};
const CROSS_FADE_SEC = 0.12;

export function pickAnimationClip(
  clips: readonly AnimationClip[],
  state: ActorAnimState,
): AnimationClip | undefined {
  for (const word of CLIP_WORDS[state]) {
    const clip = clips.find(({ name }) => name.toLowerCase().includes(word));
    if (clip) return clip;
  }
  return clips[0];
}

export class ClipMotion implements ActorMotion {
  private readonly mixer: AnimationMixer;
  private action: AnimationAction | undefined;

  constructor(
    model: Object3D,
    private readonly clips: readonly AnimationClip[],
  ) {
    this.mixer = new AnimationMixer(model);
  }

  get isActing(): boolean {
    return this.action?.loop === LoopOnce && this.action.isRunning();
  }

  get clipName(): string | undefined {
    return this.action?.getClip().name.toLowerCase();
  }

  play(state: ActorAnimState): void {
    const clip = pickAnimationClip(this.clips, state);
    if (!clip) return;
    const speed = ONE_SHOT_SPEEDS[state];
    const action = this.mixer.clipAction(clip);
    action.setLoop(speed ? LoopOnce : LoopRepeat, Infinity);
    action.clampWhenFinished = speed !== undefined;
    action
      .reset()
      .setEffectiveTimeScale(speed ?? 1)
      .play();
    if (this.action !== action) this.action?.crossFadeTo(action, CROSS_FADE_SEC, false);
    this.action = action;
  }

  update(dtSec: number): void {
    this.mixer.update(dtSec);
  }

  dispose(): void {
    this.mixer.stopAllAction();
  }
}
