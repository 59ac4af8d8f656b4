import type { Object3D } from 'three';
import type { StatusVfxState } from '#client/units/unit-status';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { Team } from '#core/model/basics';

/** What the unit visuals own and step but do not make. */
export interface UnitExtras {
  createStatusVisuals(root: Object3D): StatusVisuals;
  createRingWalls(root: Object3D): RingWalls;
}

/** Where a unit stands and how large it is; it follows the unit from frame to frame. */
export type StatusBearer = Readonly<
  Pick<
    UnitVisualRecord,
    'root' | 'lastState' | 'heightM' | 'groundY' | 'slopeX' | 'slopeZ' | 'visionAlpha' | 'procPhase'
  >
>;

/** What glows round units. Rigs and ambiences are stepped between `beginFrame` and `endFrame`. */
export interface StatusVisuals {
  beginFrame(timeSec: number): void;
  createRig(unit: StatusBearer): StatusVfxRig;
  /** Null for all but nexuses, flags and spirit crystals. */
  createAmbience(unit: StatusBearer): UnitAmbience | null;
  endFrame(): void;
  dispose(): void;
}

/** The shields, crowd control, blessings and channels of one unit. */
export interface StatusVfxRig {
  /** The next unit's status is written into the same record. */
  sync(status: Readonly<StatusVfxState>, timeSec: number, dtSec: number): void;
  hideAll(): void;
  dispose(): void;
}

export interface UnitAmbience {
  update(timeSec: number): void;
  dispose(): void;
}

/** A ring that a skill has raised from the ground. Map units. */
export interface RingWall {
  id: number;
  x: number;
  y: number;
  innerRadius: number;
  thickness: number;
  team: Team;
  remainSec: number;
}

export interface RingWalls {
  /** A known wall only moves, and takes the new end. */
  upsert(wall: RingWall): void;
  /** Also dissolves the walls whose time is over. */
  update(dtSec: number): void;
  dispose(): void;
}

const nothing = (): void => {};

export const NO_UNIT_EXTRAS: UnitExtras = {
  createStatusVisuals: () => ({
    beginFrame: nothing,
    createRig: () => ({ sync: nothing, hideAll: nothing, dispose: nothing }),
    createAmbience: () => null,
    endFrame: nothing,
    dispose: nothing,
  }),
  createRingWalls: () => ({ upsert: nothing, update: nothing, dispose: nothing }),
};
