import type { Stuff } from '../../modelling/atlas';
import { fabric, metal } from '../../modelling/fabrics';
import type { Build, Figure } from '../figure';

/** How one hero is built and dressed. */
export interface Look {
  build: Build;
  /** Colour of the sash outside battles, and of all glowing parts. */
  sash: string;
  glow: string;
  dress(f: Figure): void;
}

export const GOLD = metal('#e9b94e');

/** A small plate with a rim on all sides, such as a pauldron or a bracer. */
export function rimmed(of: Stuff, trim: Stuff, pattern?: 'scales' | 'lattice' | 'clouds') {
  return fabric({ of, trim, pattern, cm: [22, 16], borders: [2, 0, 1], size: 128 });
}

/** The shaft of a boot or a greave, with a medallion on the shin. */
export function greave(of: Stuff, trim: Stuff) {
  return fabric({ of, trim, cm: [18, 50], borders: [1.5, 0, 5], emblem: [0.42, 4.2], folds: 1, size: 128 });
}

/** A narrow band with a meander pattern, such as a lapel or a strap. */
export function braid(of: Stuff, trim: Stuff) {
  return fabric({ of, trim, cm: [4.5, 36], borders: [0, 4.5], size: 128 });
}

/** The rim of a belt, a collar or a cuff. */
export function banded(of: Stuff, trim: Stuff) {
  return fabric({ of, trim, pattern: 'lattice', cm: [45, 14], borders: [1.6, 0, 1.6], size: 128 });
}
