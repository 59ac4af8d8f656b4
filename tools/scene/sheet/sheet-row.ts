import type { Camera, Group, Vector3 } from 'three';
import type { BuffParticleSystem } from '#client/effects/particles/buff-particle-system';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** One effect on a sheet. */
export interface SheetRow {
  name: string;
  /** Seconds after its beginning at which it is photographed. */
  moments?: readonly number[];
  /** The width of ground that a picture shows. */
  spanM?: number;
  /** The condition of the hero who stands in the middle; null for nobody. */
  unit?: Partial<InterpolatedUnit> | null;
  begin?(site: SheetSite): void;
  /** Every frame, after the units. */
  step?(site: SheetSite, sec: number, dtSec: number): void;
}

export interface SheetSite {
  /** The ground in the middle of the picture, in scene metres. */
  at: Vector3;
  /** Emptied and freed after the row. */
  group: Group;
  particles: BuffParticleSystem;
  hero: InterpolatedUnit;
  camera: Camera;
}
