import type { Camera, Group, Vector3 } from 'three';
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** One effect on a sheet. */
export interface SheetRow {
  name: string;
  /** When the effect is photographed, in seconds after its start. */
  moments?: readonly number[];
  /** Width of the visible ground in metres. */
  spanM?: number;
  /** State of the hero in the middle; null for no hero. */
  unit?: Partial<InterpolatedUnit> | null;
  begin?(site: SheetSite): void;
  /** Called in each frame, after the units. */
  step?(site: SheetSite, sec: number, dtSec: number): void;
}

export interface SheetSite {
  /** The ground in the middle of the picture, in metres. */
  at: Vector3;
  /** Emptied after the row, and its resources released. */
  group: Group;
  particles: BuffParticleSystem;
  hero: InterpolatedUnit;
  camera: Camera;
}
