/*
 * Makes stones in two steps: one function cuts a sphere into a rough body, the other smooths a
 * solid and colours it by slope. Chance comes from seeds and indices instead of a running stream,
 * so the order of calls does not matter.
 */
import { BufferAttribute, type BufferGeometry, Color, IcosahedronGeometry, MathUtils, Vector3 } from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import { randomAt } from '#client/assets/tiling-noise';
import { range } from '../modelling/shapes';

export interface StoneLook {
  /** Colour of what is level enough for plants or dust. */
  top: number;
  rock: number;
}

const CUTS = 13;

/** A rock of about this radius with a few broad faces. More detail makes the edges between them sharper. */
export function rockBody(radius: number, seed: number, detail: number): BufferGeometry {
  const cuts = range(CUTS).map((k) => {
    // Heights run evenly from 0.92 down to -0.92 while each cut turns by roughly the golden angle,
    // so the faces spread over all sides.
    const y = 1 - (2 * (k + 0.5)) / CUTS;
    const angle = 2.4 * k + 5 * randomAt(seed, k);
    const level = Math.sqrt(1 - y * y);
    const facing = new Vector3(level * Math.sin(angle), y, level * Math.cos(angle));
    return { facing, reach: 0.62 + 0.38 * randomAt(seed + 1, k) };
  });
  const geometry = new IcosahedronGeometry(1, detail);
  const position = geometry.getAttribute('position');
  const corner = new Vector3();
  for (const i of range(position.count)) {
    corner.fromBufferAttribute(position, i);
    // How far this direction goes before it meets the cut: a reach of 0.7 at a cosine of 0.8 gives
    // 0.875. Cuts that face away get a huge value and so never win the minimum.
    const reaches = cuts.map(({ facing, reach }) => reach / Math.max(0.01, facing.dot(corner)));
    corner.multiplyScalar(radius * Math.min(1.12, ...reaches));
    position.setXYZ(i, ...corner.toArray());
  }
  return geometry;
}

/** Rounds the edges of a rock, and covers whatever is level. */
export function weather(solid: BufferGeometry, look: StoneLook): BufferGeometry {
  // Corners merge only if all their attributes match, so these two have to go first. This changes
  // the geometry that was passed in.
  for (const name of ['uv', 'normal']) solid.deleteAttribute(name);
  const geometry = mergeVertices(solid, 0.001);
  geometry.computeVertexNormals();
  const normal = geometry.getAttribute('normal');
  const [top, rock, tone] = [new Color(look.top), new Color(look.rock), new Color()];
  const colors = range(normal.count).flatMap((i) => {
    const patch = randomAt(3, i);
    // The patch shifts the limit a little, which frays the border of the cover. At a patch of 0.5,
    // a normal with y = 0.7 is half covered.
    const cover = MathUtils.smoothstep(normal.getY(i) + 0.3 * (patch - 0.5), 0.55, 0.85);
    return tone
      .lerpColors(rock, top, cover)
      .multiplyScalar(0.82 + 0.35 * patch)
      .toArray();
  });
  return geometry.setAttribute('color', new BufferAttribute(new Float32Array(colors), 3));
}
