import type { QualityName } from '#client/render/quality-presets';
import type { GlowPalette } from '#client/scenery/glow-palette';
import type { PlayTeam } from '#core/model/basics';

/**
 * Times and spiral of the meteor that belongs to one seat of the team. Times are seconds of the intro; angles
 * are in radians and distances in metres.
 */
export interface MeteorArrivalSlot {
  /** The camera follows the heroes of the second group. */
  batch: 1 | 2;
  startSec: number;
  /** When it leaves the spiral. */
  splitSec: number;
  impactSec: number;
  helixPhaseRad: number;
  helixRadiusM: number;
}

export const INTRO_SEC = 10;
/** When the camera has reached the landing and moves on to the position of the player's camera. */
export const HAND_BACK_SEC = 7.85;
/** The longest time step of the intro. After a long frame it runs slower instead of jumping ahead. */
export const LONGEST_STEP_SEC = 0.08;
/** Players who join the match later than this do not see the intro. */
export const LATE_MATCH_SEC = 11;
export const LAUNCH_CUE_SEC = 1.15;
/** The seat of the player's own hero, which lands last. */
export const LOCAL_SLOT = 2;

// biome-ignore format: a table
export const METEOR_SCHEDULE: readonly MeteorArrivalSlot[] = [
  { batch: 1, startSec: 0.08, splitSec: 3.2, impactSec: 6, helixPhaseRad: 0, helixRadiusM: 9.2 },
  { batch: 2, startSec: 0.14, splitSec: 4.18, impactSec: 7.26, helixPhaseRad: 1.25, helixRadiusM: 6.8 },
  { batch: 2, startSec: 0.16, splitSec: 4.35, impactSec: 7.62, helixPhaseRad: 2.51, helixRadiusM: 5.4 },
  { batch: 1, startSec: 0.1, splitSec: 3.34, impactSec: 6.22, helixPhaseRad: 3.77, helixRadiusM: 8.6 },
  { batch: 1, startSec: 0.12, splitSec: 3.48, impactSec: 6.44, helixPhaseRad: 5.02, helixRadiusM: 9.6 },
];

export const METEOR_PALETTES: Readonly<Record<PlayTeam, GlowPalette>> = {
  blue: { deep: '#067985', mid: '#1CE5E0', bright: '#F2FFFF', gold: '#FFD866' },
  red: { deep: '#B82E14', mid: '#FF6D2A', bright: '#FFF6DC', gold: '#FFD96B' },
};

export interface IntroDetail {
  trailSegments: number;
  mist: number;
  /** Counts for each meteor. */
  sparks: number;
  droplets: number;
}

export const INTRO_DETAIL: Readonly<Record<QualityName, IntroDetail>> = {
  ultra: { trailSegments: 24, mist: 84, sparks: 56, droplets: 56 },
  high: { trailSegments: 24, mist: 84, sparks: 56, droplets: 56 },
  medium: { trailSegments: 16, mist: 52, sparks: 34, droplets: 36 },
  low: { trailSegments: 12, mist: 28, sparks: 18, droplets: 18 },
};
