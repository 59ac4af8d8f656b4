import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  IcosahedronGeometry,
  MeshStandardMaterial,
} from 'three';

export const BUSH_CLUMP = 'prop_bush_clump';
export const LANTERN = 'prop_stone_lantern';
/** The fog of war does not darken the pines on cliffs. */
export const FOGLESS = 'map_cliff_pine';

const BUSHES = new Set([BUSH_CLUMP, 'map_bush_cluster']);
/**
 * Exact names; the list of prefixes below covers families whose members differ in their endings.
 * Bushes are included as a set, so a new bush kind is kept as well.
 */
const KEPT = new Set([
  ...BUSHES,
  LANTERN,
  'prop_archway',
  'map_mid_bridge',
  'map_jungle_rock_wall',
  'prop_rock_cluster',
  'map_rune_stele',
  'prop_bamboo',
]);
const KEPT_FAMILIES = ['map_wall_', 'fountain_sanctum_', 'map_buff_shrine_'];

export function isBush(kind: string): boolean {
  return BUSHES.has(kind);
}

/** Landmarks are shown at any density. */
export function isAlwaysKept(kind: string): boolean {
  return KEPT.has(kind) || KEPT_FAMILIES.some((family) => kind.startsWith(family));
}

/**
 * Blocking comes from the map's metadata, while the named kinds qualify even if the metadata does
 * not mark them.
 */
export function usesWallFog(kind: string, isBlocking: boolean): boolean {
  return isBlocking || kind === LANTERN || kind === 'map_jungle_rock_wall' || kind.startsWith('map_wall_');
}

export interface PropPart {
  geometry: BufferGeometry;
  material: MeshStandardMaterial;
}

/** A simple shape for a kind without a model, with its foot at the origin. */
export function createFallbackPropGeometry(type: string): PropPart {
  // Solids from three are centred on the origin, so upM is normally half the height: the cone of
  // 4.8 is raised by 2.4.
  const made = (geometry: BufferGeometry, upM: number, color: number, roughness: number) => ({
    geometry: geometry.translate(0, upM, 0),
    material: new MeshStandardMaterial({ color, roughness }),
  });
  switch (type) {
    case BUSH_CLUMP:
      // No lift, because the blades already start at height 0.
      return made(buildBushClump(), 0, 0x3b7a57, 0.85);
    case 'prop_pine_tree':
    case 'prop_bamboo':
      return made(new ConeGeometry(1.3, 4.8, 7), 2.4, 0x2e5b3f, 0.84);
    case 'prop_archway':
      return made(new BoxGeometry(7.2, 5.2, 1.1), 2.6, 0xd4dde5, 0.65);
    case LANTERN:
      return made(new CylinderGeometry(0.28, 0.42, 2.2, 6), 1.1, 0x9ca3a8, 0.78);
    default:
      // The lift of 0.7 is less than the radius of 1.1, so the stone is partly sunk into the
      // ground.
      return made(new IcosahedronGeometry(1.1), 0.7, 0x6e7377, 0.88);
  }
}

const FRONDS = 5;

/**
 * Five blades with one triangle each. The first texture coordinates identify the blade, the second run along
 * it.
 */
function buildBushClump(): BufferGeometry {
  const corners: number[] = [];
  const uvs: number[] = [];
  for (let frond = 0; frond < FRONDS; frond += 1) {
    const angle = (frond / FRONDS) * Math.PI * 2;
    const sin = Math.sin(angle);
    const cos = Math.cos(angle);
    const height = frond % 2 === 0 ? 1.15 : 1.37;
    // The middle of the blade's fifth: 0.1, 0.3, 0.5, 0.7 and 0.9.
    const u = (frond + 0.5) / FRONDS;
    // Two corners on the ground and a tip that leans 0.16 sideways. Blade 0 runs from x -0.28 to
    // 0.28 and ends at height 1.15 and z 0.16.
    corners.push(-0.28 * cos, 0, -0.28 * sin, 0.28 * cos, 0, 0.28 * sin, -0.16 * sin, height, 0.16 * cos);
    uvs.push(u, 0, u, 0, u, 1);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(corners), 3));
  geometry.setAttribute('uv', new BufferAttribute(new Float32Array(uvs), 2));
  // The triangles share no vertices, so each blade gets one flat normal.
  geometry.computeVertexNormals();
  return geometry;
}
