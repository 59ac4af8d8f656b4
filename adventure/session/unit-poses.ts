import type { ScenePoint } from '#core/sessions/arena-scene';
import { UNITS_PER_METRE } from '#core/sessions/arena-scene';

/** The animations known to native apps. Those of W, E and R follow that of Q. */
export const CLIP = { idle: 0, run: 1, attack: 2, skill: 3, death: 7, recall: 8, dodge: 9 } as const;

/** In the order expected by native apps: centimetres with y pointing up, radians and percent. */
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

/** A displayed figure. Positions are in metres. */
export interface Figure extends ScenePoint {
  /** Identifies the figure across frames. */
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

/** Cycles per second of animations with a different speed than usual. */
const CLIP_RATES: ReadonlyMap<number, number> = new Map([
  [CLIP.idle, 0.8],
  [CLIP.run, 1.65],
  [CLIP.recall, 0.72],
]);
const USUAL_RATE = 2.5;
/** Dead figures stay in the last pose of their death animation. */
const LAST_DEATH_PHASE = 0.75;

/** Converts a position to the native apps' coordinates: centimetres, with y in the opposite direction. */
export function toHost({ x, z }: ScenePoint): [x: number, y: number] {
  return [x * UNITS_PER_METRE, -z * UNITS_PER_METRE];
}

export function fromHost(x: number, y: number): ScenePoint {
  return { x: x / UNITS_PER_METRE, z: -y / UNITS_PER_METRE };
}

/** Assigns a permanent number to each figure and remembers when its current animation started. */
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
      ...([hp > 0, altitude * UNITS_PER_METRE, 0, 0, assetId, scale, clip, phase, true, name] as const),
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
