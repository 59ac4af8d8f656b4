import type { Object3D } from 'three';
import type { ActorAnimState, ActorMotion } from '#adventure/world-scene/actors/actor-clips';
import { beastLooks } from '#adventure/world-scene/actors/beast-looks';
import { type FigureMaterial, findFigureMaterials, poseFigure } from '#client/render/figure-material';
import {
  ATTACK_TRACKS,
  BodyPose,
  CAST_TRACKS,
  type PoseTrack,
  samplePose,
} from '#client/units/animation/figure-pose';

const ACT_SEC = 0.6;
const FALL_SEC = 0.42;
const STEP_RATE = 9.5;
const STIR_RATE = 2.6;
/** By the asset id or the shape of a figure. */
const STYLES = [
  ['lunge', /^(minion|hero)|fiend|bones|puppet|overlord|valkyrie|spirit/],
  ['fists', /golem|_buff|Giant|Ape|construct|treant/],
] as const;
const POSE = new BodyPose();
const GAIT = { phase: 0, stride: 0, time: 0, raise: 0 };

/**
 * Generated figures have no clips. As in a battle, their material animates the steps, and the whole body
 * moves in attacks.
 */
export class SculptedMotion implements ActorMotion {
  private readonly materials: FigureMaterial[];
  private readonly attack: PoseTrack;
  private readonly restY: number;
  private state: ActorAnimState = 'idle';
  private stateSec = 0;
  /** Starts at a random time, so that the figures of a group do not move in step. */
  private ageSec = 10 * Math.random();
  private stride = 0;

  constructor(
    private readonly model: Object3D,
    assetId: string,
  ) {
    this.materials = findFigureMaterials(model);
    this.restY = model.position.y;
    const build = beastLooks.get(assetId)?.shape ?? assetId;
    const style = STYLES.find(([, builds]) => builds.test(build))?.[0] ?? 'bite';
    this.attack = ATTACK_TRACKS[style][0];
  }

  get isActing(): boolean {
    return (this.state === 'attack' || this.state === 'cast') && this.stateSec < ACT_SEC;
  }

  play(state: ActorAnimState): void {
    this.state = state;
    this.stateSec = 0;
  }

  /** Called in every frame; allocates nothing. */
  update(dtSec: number): void {
    const { model, state } = this;
    this.stateSec += dtSec;
    this.ageSec += dtSec;
    this.stride += (Number(state === 'run' || state === 'dash') - this.stride) * Math.min(1, 12 * dtSec);
    POSE.reset();
    if (this.isActing)
      samplePose(state === 'cast' ? CAST_TRACKS.cast2! : this.attack, this.stateSec / ACT_SEC, POSE);
    else if (state === 'stun') POSE.roll = 0.15 * Math.sin(6 * this.ageSec);
    else if (state === 'death') POSE.roll = 0.42 * Math.PI * Math.min(1, this.stateSec / FALL_SEC) ** 2;

    GAIT.phase = STEP_RATE * this.ageSec;
    GAIT.stride = this.stride;
    GAIT.time = STIR_RATE * this.ageSec;
    GAIT.raise = POSE.raise;
    poseFigure(this.materials, GAIT);
    const step = this.stride * Math.sin(GAIT.phase);
    model.position.set(0, this.restY + POSE.lift + 0.1 * Math.abs(step), 1.5 * POSE.forward);
    model.rotation.set(POSE.pitch, POSE.twist + 0.07 * step, POSE.roll + 0.05 * step);
  }

  dispose(): void {}
}
