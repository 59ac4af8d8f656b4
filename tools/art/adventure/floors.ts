import { type BufferGeometry, PlaneGeometry, RingGeometry } from 'three';
import { matte } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import { range } from '../modelling/shapes';

const { PI, sin, cos } = Math;

interface Inlay {
  color: number;
  /** Of the star in its middle. */
  points: number;
  /** Circles about all of it: radius and width. */
  rims: readonly (readonly [radius: number, width: number])[];
}

/** Lines that are let into a level floor: a star within the eight trigrams. */
export function addInlay(s: FigureSculptor, { color, points, rims }: Inlay): void {
  const lay = (shape: BufferGeometry) => layFlat(s, shape, color);
  const bar = (length: number, radius: number, angle: number, shift = 0) =>
    new PlaneGeometry(length, 0.14).translate(shift, radius, 0).rotateZ(angle);
  for (const [radius, width] of [[1.6, 0.12], [5.6, 0.12], [14.6, 0.12], ...rims] as const)
    lay(new RingGeometry(radius - width, radius, 72));
  const half = (PI * Math.max(1, Math.ceil(points / 3))) / points;
  for (const k of range(points)) lay(bar(11 * sin(half), 5.5 * cos(half), (2 * PI * k) / points));
  for (const trigram of range(8)) {
    for (const line of range(3)) {
      const [radius, angle] = [10 + 0.5 * line, (PI * (trigram + 0.5)) / 4];
      if ((trigram >> line) & 1) lay(bar(2.2, radius, angle));
      else for (const shift of [-0.65, 0.65]) lay(bar(0.9, radius, angle, shift));
    }
  }
}

/** A blossom of overlapping circles, within rims. */
export function addRosette(s: FigureSculptor, color: number, petals: number, rims: Inlay['rims']): void {
  const radius = 2.9;
  for (const k of range(petals)) {
    const angle = (2 * PI * k) / petals;
    const petal = new RingGeometry(radius - 0.12, radius, 40).translate(
      radius * sin(angle),
      radius * cos(angle),
      0,
    );
    layFlat(s, petal, color);
  }
  for (const [rim, width] of rims) layFlat(s, new RingGeometry(rim - width, rim, 96), color);
}

/** Marks the ground on which one may shop. */
export function addSupplyRing(
  s: FigureSculptor,
  { x, z, radius }: { x: number; z: number; radius: number },
): void {
  for (const k of range(16)) {
    const dash = new RingGeometry(radius - 0.14, radius, 3, 1, (PI * k) / 8, PI / 12);
    layFlat(s, dash.translate(x, -z, 0.005), 0x60e0b0);
  }
}

function layFlat(s: FigureSculptor, shape: BufferGeometry, color: number): void {
  s.add(shape.rotateX(-PI / 2), matte(color), { at: [0, 0.02, 0] });
}

/** A slow noise about 0, by which floors and paths are worn. */
export function wearAt(x: number, z: number): number {
  return (
    0.6 * sin(0.31 * x + 1.7 * sin(0.23 * z)) * cos(0.27 * z + 1.3 * sin(0.19 * x)) +
    0.3 * sin(0.9 * x + z) * sin(0.8 * z - 0.5 * x)
  );
}
