/*
 * Hangs a tube along a smooth curve through sagging points and threads beads onto the same curve,
 * so that they follow the sag.
 */
import { CatmullRomCurve3, OctahedronGeometry, TubeGeometry, Vector3, type Vector3Tuple } from 'three';
import type { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { placedAt } from '#client/scenery/sky-realm/shapes/piece-table';

interface SaggingChain {
  from: Readonly<Vector3Tuple>;
  to: Readonly<Vector3Tuple>;
  sag: number;
  radius: number;
}

const STRETCHES = 12;
const BEADS = 8;

/** A chain between two points. The middle two of its beads glow. */
export function buildSaggingChainGeos(
  lists: Record<'chain' | 'lantern', PieceList>,
  { from, to, sag, radius }: SaggingChain,
): void {
  const start = new Vector3(...from);
  const end = new Vector3(...to);
  const points = Array.from({ length: STRETCHES + 1 }, (_, k) => {
    const point = start.clone().lerp(end, k / STRETCHES);
    // The sine is 0 at both ends, which stay where they are, and 1 at k = 6, where the chain hangs
    // lower by the full `sag`.
    point.y -= sag * Math.sin((Math.PI * k) / STRETCHES);
    return point;
  });
  const curve = new CatmullRomCurve3(points);
  lists.chain.add(new TubeGeometry(curve, 16, radius, 6));
  for (let bead = 1; bead <= BEADS; bead += 1) {
    const isMiddle = bead === 4 || bead === 5;
    // Dividing by 9 puts the beads at 1/9 to 8/9, so none sits on an end.
    const { x, y, z } = curve.getPoint(bead / (BEADS + 1));
    const shape = new OctahedronGeometry(radius * (isMiddle ? 2.1 : 1.55));
    lists[isMiddle ? 'lantern' : 'chain'].add(shape, placedAt(x, y, z));
  }
}
