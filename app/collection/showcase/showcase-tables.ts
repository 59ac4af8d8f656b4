export interface CameraPreset {
  id: string;
  zh: string;
  en: string;
  /** Multiplies the distance from which the whole hero is visible. */
  distMul: number;
  /** Rotation around the hero; 0 is the front. */
  azimRad: number;
  /** Height of the point the camera looks at, as a share of the hero's height. */
  targetYM: number;
  /** How far the camera is above that point. */
  elevY: number;
}

export const HERO_CAMERA_PRESETS: readonly CameraPreset[] = [
  { id: 'threeQuarter', zh: '英姿', en: 'Hero', distMul: 1, azimRad: -0.42, targetYM: 0.42, elevY: 0.42 },
  { id: 'front', zh: '正面', en: 'Front', distMul: 1, azimRad: 0, targetYM: 0.42, elevY: 0.3 },
  { id: 'side', zh: '侧面', en: 'Side', distMul: 1, azimRad: 1.38, targetYM: 0.42, elevY: 0.3 },
  { id: 'back', zh: '背面', en: 'Back', distMul: 1, azimRad: 2.8, targetYM: 0.42, elevY: 0.42 },
  { id: 'closeup', zh: '特写', en: 'Close-up', distMul: 0.42, azimRad: -0.24, targetYM: 0.61, elevY: 0.08 },
];

export const HERO_ANIM_BUTTONS = [
  { id: 'idle', zh: '待机', en: 'Idle' },
  { id: 'showcase', zh: '亮相', en: 'Entrance' },
  { id: 'run', zh: '奔行', en: 'Run' },
  { id: 'attack1', zh: '普攻', en: 'Attack' },
  { id: 'cast_q', zh: '一技能', en: 'Q' },
  { id: 'cast_w', zh: '二技能', en: 'W' },
  { id: 'cast_e', zh: '三技能', en: 'E' },
  { id: 'cast_r', zh: '绝技', en: 'R' },
  { id: 'recall', zh: '回城', en: 'Recall' },
  { id: 'dance', zh: '起舞', en: 'Dance' },
  { id: 'victory', zh: '胜利', en: 'Victory' },
];

export const LOOPING_HERO_CLIPS: ReadonlySet<string> = new Set(['idle', 'run', 'walk', 'dance', 'recall']);

/** Animations offered where there is less room than in the collection. */
export const SHOWCASE_BAR_CLIPS: ReadonlySet<string> = new Set([
  'idle',
  'showcase',
  'attack1',
  'cast_r',
  'victory',
]);

interface Framing {
  /** Height in metres to which the hero is scaled. */
  height: number;
  /** Minimum distance of the camera, in metres and in heights of the hero. */
  leastDistance: number;
  heightsAway: number;
  /** Added to a preset's `targetYM`. */
  lift: number;
}

const GENERIC_FRAMING: Framing = { height: 1.85, leastDistance: 4.78, heightsAway: 2.52, lift: 0 };
const FRAMINGS = new Map<string, Framing>([
  ['pedestal', { ...GENERIC_FRAMING, height: 1.92 }],
  ['lobby', { height: 1.88, leastDistance: 3.85, heightsAway: 2.15, lift: 0.05 }],
  ['codex', { height: 1.85, leastDistance: 5.38, heightsAway: 2.84, lift: 0.14 }],
  ['draft', { ...GENERIC_FRAMING, lift: 0.11 }],
]);

export function framingOf(variant: string): Framing {
  return FRAMINGS.get(variant) ?? GENERIC_FRAMING;
}
