import type { ScenePoint } from '#core/sessions/arena-scene';

/** The motions that the shells know. The skills W, E and R follow that of Q. */
export const CLIP = { idle: 0, run: 1, attack: 2, skill: 3, death: 7, recall: 8, dodge: 9 } as const;

/** In the order in which the shells read them; centimetres with y upward, radians, percent. */
export type AdventureUnitRow = [
  id: number,
  kind: FigureKind,
  team: FigureTeam,
  x: number,
  y: number,
  hp: number,
  maxHp: number,
  heroId: string,
  facing: number,
  animState: number,
  level: number,
  alive: boolean,
  z: number,
  subType: 0,
  templateIdx: 0,
  assetId: string,
  scale: number,
  clip: number,
  clipPhase: number,
  visible: true,
  name: string,
];

type FigureKind = 'hero' | 'monster' | 'shrine' | 'npc' | 'gather' | 'pickup';
type FigureTeam = 'blue' | 'red' | 'neutral';

/** Somebody or something that stands on the ground, in metres. */
export interface Figure extends ScenePoint {
  /** Who it is from frame to frame. */
  key: string;
  kind: FigureKind;
  team: FigureTeam;
  assetId: string;
  scale: number;
  hp?: number;
  maxHp?: number;
  level?: number;
  facing?: number;
  clip?: number;
  altitude?: number;
  heroId?: string;
  name?: string;
}

interface Pose {
  id: number;
  clip: number;
  start: number;
}

const CM_PER_M = 100;
/** Of the clips that don't run at the usual pace, cycles a second. */
const CLIP_RATES: ReadonlyMap<number, number> = new Map([
  [CLIP.idle, 0.8],
  [CLIP.run, 1.65],
  [CLIP.recall, 0.72],
]);
const USUAL_RATE = 2.5;
/** The dead stay as they fell. */
const LAST_DEATH_PHASE = 0.75;

/** The shells' ground: centimetres, and their y runs the other way. */
export function toHost({ x, z }: ScenePoint): [x: number, y: number] {
  return [x * CM_PER_M, -z * CM_PER_M];
}

export function fromHost(x: number, y: number): ScenePoint {
  return { x: x / CM_PER_M, z: -y / CM_PER_M };
}

/** Gives everybody a lasting number, and knows since when each moves as it does. */
export class UnitPoses {
  private readonly poses = new Map<string, Pose>();

  rowOf(figure: Figure, time: number): AdventureUnitRow {
    const { key, kind, team, assetId, scale, heroId = '', name = '' } = figure;
    const { hp = 1, maxHp = 1, level = 1, facing = 0, clip = CLIP.idle, altitude = 0 } = figure;
    const pose = this.poseOf(key, clip, time);
    const age = time - pose.start;
    const phase =
      clip === CLIP.death
        ? Math.min(LAST_DEATH_PHASE, age)
        : (age * (CLIP_RATES.get(clip) ?? USUAL_RATE)) % 1;
    const [x, y] = toHost(figure);
    return [
      ...([pose.id, kind, team, x, y, hp, maxHp, heroId, facing - Math.PI / 2, clip, level] as const),
      ...([hp > 0, altitude * CM_PER_M, 0, 0, assetId, scale, clip, phase, true, name] as const),
    ];
  }

  clear(): void {
    this.poses.clear();
  }

  private poseOf(key: string, clip: number, time: number): Pose {
    let pose = this.poses.get(key);
    if (!pose) {
      pose = { id: this.poses.size + 1, clip, start: time };
      this.poses.set(key, pose);
    } else if (pose.clip !== clip) {
      pose.clip = clip;
      pose.start = time;
    }
    return pose;
  }
}
