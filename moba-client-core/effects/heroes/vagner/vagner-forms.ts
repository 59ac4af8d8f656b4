/*
 * Builds the geometries that Vagner's casts are made of, at unit size, so that a cast sets the
 * real size by scaling the mesh. `buildVagnerForm` makes a new geometry on each call; TrackedCasts
 * keeps one per form and disposes of it.
 */
import { type BufferGeometry, CylinderGeometry, PlaneGeometry } from 'three';
import { createSurface, stripIndices } from '#client/effects/toolkit/strip-geometries';

const { cos, sin, PI } = Math;
const SEGMENTS = 24;

const FORMS = {
  quad: () => new PlaneGeometry(2, 2),
  stroke: buildStroke,
  // Moved up by half its height, so that the foot stays on the ground when y is scaled.
  wall: () => new CylinderGeometry(1.045, 1, 1, 80, 1, true).translate(0, 0.5, 0),
  cone: () => new CylinderGeometry(0.66, 1, 1, 32, 8, true).translate(0, 0.5, 0),
  arc: () => buildVagnerRibbonGeometry('arc'),
  link: () => buildVagnerRibbonGeometry('link'),
};

export type VagnerForm = keyof typeof FORMS;

export function buildVagnerForm(form: VagnerForm): BufferGeometry {
  return FORMS[form]();
}

/**
 * One metre long: three strands that twist and narrow toward the back, or two crossed ones that run forward.
 */
export function buildVagnerRibbonGeometry(kind: 'arc' | 'link'): BufferGeometry {
  const isArc = kind === 'arc';
  const positions: number[] = [];
  const uvs: number[] = [];
  const indices: number[] = [];
  for (let strand = 0; strand < (isArc ? 3 : 2); strand += 1) {
    // The offset is the number of vertices so far, so it must be read before this strand adds its
    // own 50.
    indices.push(...stripIndices(SEGMENTS, positions.length / 3));
    for (let station = 0; station <= SEGMENTS; station += 1) {
      const along = station / SEGMENTS;
      const twist = (2 * PI * strand) / 3 + 7 * along;
      const helix = isArc ? 0.19 * (1 - along) : 0;
      const half = isArc ? 0.13 * (1 - 0.75 * along) : 0.16;
      const across = isArc ? twist + PI / 3 : (strand * PI) / 2;
      for (const side of [-1, 1]) {
        const x = helix * cos(twist) + side * half * cos(across);
        const y = helix * sin(twist) + side * half * sin(across);
        // Arcs trail behind the orb on negative z; links run forward, as `span` expects.
        positions.push(x, y, isArc ? -along : along);
        uvs.push(along, (1 + side) / 2);
      }
    }
  }
  const ribbons = createSurface(positions, uvs, indices);
  ribbons.computeVertexNormals();
  return ribbons;
}

/** The path of a hammer that hits the ground in front. */
function buildStroke(): BufferGeometry {
  const stroke = new PlaneGeometry(1, 1, 28, 4);
  const position = stroke.getAttribute('position');
  const uv = stroke.getAttribute('uv');
  for (let k = 0; k < position.count; k += 1) {
    // The angle goes from -0.82 to 1.17 radians. The outer edge, with a reach of 1.76, thus comes
    // down from a height of about 2.94 to 0.03, just above the ground.
    const swing = 1.99 * uv.getX(k) - 0.82;
    const reach = 1.76 - 0.79 * (1 - uv.getY(k));
    position.setXYZ(k, 0.17 * uv.getX(k), 1.65 - reach * sin(swing), 0.04 + reach * cos(swing));
  }
  return stroke;
}
