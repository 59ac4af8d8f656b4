import type { Object3D } from 'three';
import type { Team } from '#core/model/basics';

/** What the unit visuals own and step but do not make. */
export interface UnitExtras {
  createRingWalls(root: Object3D): RingWalls;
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
  createRingWalls: () => ({ upsert: nothing, update: nothing, dispose: nothing }),
};
