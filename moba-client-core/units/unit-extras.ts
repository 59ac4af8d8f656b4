import type { Object3D, Scene, Texture } from 'three';
import type { QualityName } from '#client/render/quality-presets';
import type { Team } from '#core/model/basics';

/** What the unit visuals own and step but do not make. Each factory is handed in; a missing one leaves an empty place. */
export interface UnitExtras {
  createBuffParticles(scene: Scene, quality: QualityName): BuffParticles;
  createRingWalls(root: Object3D): RingWalls;
  /** Weapons, cloth and skin materials of a hero's model from a file; sculpted figures bring their own. */
  dressHero(model: Object3D, heroId: string, envMap: Texture | null): HeroDress;
}

/** One pool for the units' states and for the effects. Places are scene metres. */
export interface BuffParticles {
  beginFrame(): void;
  setUnitAnchor(unitId: number, x: number, y: number, z: number): void;
  removeUnitAnchor(unitId: number): void;
  update(dtSec: number): void;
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
  update(dtSec: number): void;
  dispose(): void;
}

export interface HeroDress {
  /** Null shows the model's own colours. */
  applySkinTint(skinId: string | null): void;
  /** After the animation of every frame. */
  update(dtSec: number, formId: string | undefined): void;
  dispose(): void;
}

const nothing = (): void => {};

export const NO_UNIT_EXTRAS: UnitExtras = {
  createBuffParticles: () => ({
    beginFrame: nothing,
    setUnitAnchor: nothing,
    removeUnitAnchor: nothing,
    update: nothing,
    dispose: nothing,
  }),
  createRingWalls: () => ({ upsert: nothing, update: nothing, dispose: nothing }),
  dressHero: () => ({ applySkinTint: nothing, update: nothing, dispose: nothing }),
};
