import type { Vector3Tuple } from 'three';
import { type PackedGeometry, packGeometry } from '#client/render/packed-geometry';
import type { RealmMaterials } from '#client/scenery/sky-realm/realm-materials';
import { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import type { CliffStyle } from '#client/scenery/sky-realm/shapes/rock-colours';

export type RealmLook = keyof RealmMaterials;

/**
 * An object of the realm as plain data. It is created in a worker and added to the scene on the page's
 * thread. Parts may share a shape.
 */
export interface RealmPart {
  name?: string;
  at?: Vector3Tuple;
  /** Rotation about x, y and z. */
  turn?: Vector3Tuple;
  scale?: number;
  shape?: PackedGeometry;
  look?: RealmLook;
  ornament?: Ornament;
  parts?: RealmPart[];
}

/** Objects that always rotate, not only in the free camera. */
export type Ornament =
  /** Rotates about its own centre. Speed in radians per second. */
  | { kind: 'halo'; speed: number }
  | { kind: 'orbitSwords' }
  | { kind: 'floatingLanterns' }
  /** 0 is the outermost ring. */
  | { kind: 'armillaryRing'; ring: number };

/** Options that affect all parts of the realm. */
export interface SculptingRules {
  cliffStyle: CliffStyle;
}

/** The pieces of a building, grouped by their role. Roles with the same look become one mesh. */
export class Compound<Role extends string> {
  readonly lists: Readonly<Record<Role, PieceList>>;
  private readonly byLook = new Map<RealmLook, PieceList>();

  constructor(looks: Readonly<Record<Role, RealmLook>>) {
    const lists: Partial<Record<Role, PieceList>> = {};
    for (const role in looks) lists[role] = this.listOf(looks[role]);
    this.lists = lists as Record<Role, PieceList>;
  }

  toParts(): RealmPart[] {
    return [...this.byLook]
      .filter(([, list]) => !list.isEmpty)
      .map(([look, list]) => ({ look, shape: packGeometry(list.build()) }));
  }

  private listOf(look: RealmLook): PieceList {
    let list = this.byLook.get(look);
    if (!list) {
      list = new PieceList(isColoured(look));
      this.byLook.set(look, list);
    }
    return list;
  }
}

/** Whether a look uses the vertex colours of its pieces. */
export function isColoured(look: RealmLook): boolean {
  return look === 'cliffRockMat' || look === 'summitGrassMat' || look === 'foliageMat';
}
