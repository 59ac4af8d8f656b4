import {
  type AnimationAction,
  type AnimationClip,
  AnimationMixer,
  LoopOnce,
  LoopRepeat,
  type Object3D,
} from 'three';

export type ActorAnimState = 'idle' | 'run' | 'attack' | 'cast' | 'dash' | 'stun' | 'death' | 'fly';

/** What moves an actor's model: its clips, or the poses of a sculpted figure. */
export interface ActorMotion {
  /** From the state's beginning. */
  play(state: ActorAnimState): void;
  update(dtSec: number): void;
  /** Whether the state is a single movement that has not ended yet. */
  readonly isActing: boolean;
  dispose(): void;
}

/** Words in a clip's name, the best first. */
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

/** The states that play once and hold their last frame, with their speed. */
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
