/*
 * Finds the moving parts of a structure by name and animates them in code, without clips. The
 * parts are looked up when a model is installed, and stepStructure then turns, lifts and scales
 * them in place. A model without a crystal is left still, even if it has rings.
 */
import type { Object3D } from 'three';
import { findFirstNamed } from '#client/units/models/model-copies';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { isAttackState } from '#shared/wire/wire-enums';

/** The parts of a structure that move all the time. */
export interface StructureParts {
  crystal: Object3D;
  /**
   * The floating is added to this height, so it cannot drift.
   */
  crystalBaseY: number;
  ring: Object3D | undefined;
  secondRing: Object3D | undefined;
}

const CRYSTALS = ['CoreCrystal', 'turret_crystal', 'inhibitor_crystal', 'nexus_crystal'];
const RINGS = ['CoreRing', 'nexus_ring'];

export function findStructureParts(model: Object3D): StructureParts | null {
  const crystal = findFirstNamed(model, CRYSTALS);
  if (!crystal) return null;
  const ring = findFirstNamed(model, RINGS);
  const secondRing = model.getObjectByName('CoreRing2');
  // installFigure turns automatic matrices off for the parts of a sculpted figure, so without this
  // they would not move.
  for (const part of [crystal, ring, secondRing]) if (part) part.matrixAutoUpdate = true;
  // In this order, tilted rings rotate about the vertical axis.
  ring?.rotation.reorder('YXZ');
  return { crystal, crystalBaseY: crystal.position.y, ring, secondRing };
}

/** Crystals float and rotate. The crystal of a tower contracts before each shot. */
export function stepStructure(
  { structureParts: parts, lastState, id }: UnitVisualRecord,
  dtSec: number,
  elapsedSec: number,
): void {
  if (!parts) return;
  const { crystal, crystalBaseY, ring, secondRing } = parts;
  const { animState, turretTargetId = 0 } = lastState;
  const isShooting = isAttackState(animState);
  crystal.rotation.y += dtSec * (turretTargetId > 0 ? 3.2 : 0.7);
  // The id shifts the phase, so that structures do not float in step.
  crystal.position.y = crystalBaseY + 0.07 * Math.sin(1.4 * elapsedSec + id);
  // Eases towards 1.3 during an attack: with 1/60 s, the first step goes from 1 to 1.045. The
  // limit of 1 prevents overshooting in long frames.
  const size = crystal.scale.x + ((isShooting ? 1.3 : 1) - crystal.scale.x) * Math.min(1, 9 * dtSec);
  crystal.scale.setScalar(size);
  if (ring) ring.rotation.y -= 0.35 * dtSec;
  if (secondRing) secondRing.rotation.y += 0.5 * dtSec;
}
