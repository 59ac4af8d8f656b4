import type { Vector3Tuple } from 'three';
import { type PackedGeometry, packGeometry } from '#client/map/procedural/packed-geometry';
import type { RealmMaterials } from '#client/scenery/sky-realm/realm-materials';
import { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import type { CliffStyle } from '#client/scenery/sky-realm/shapes/rock-colours';

export type RealmLook = keyof RealmMaterials;

/**
 * Something of the realm as plain data: it is sculpted off the page's thread, and hung into the scene on it. Parts may
 * share a shape.
 */
export interface RealmPart {
  name?: string;
  at?: Vector3Tuple;
  /** Angles about x, y and z. */
  turn?: Vector3Tuple;
  scale?: number;
  shape?: PackedGeometry;
  look?: RealmLook;
  ornament?: Ornament;
  parts?: RealmPart[];
}

/** What turns in every view. */
export type Ornament =
  /** About its own middle, in radians per second. */
  | { kind: 'halo'; speed: number }
  | { kind: 'orbitSwords' }
  | { kind: 'floatingLanterns' }
  /** 0 is the outermost. */
  | { kind: 'armillaryRing'; ring: number };

/** What every sculptor has to know. */
export interface SculptingRules {
  cliffStyle: CliffStyle;
}

/** A building's pieces by their role in it; roles that look alike become one mesh. */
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

/** Whether a look shows the colours of its pieces. */
export function isColoured(look: RealmLook): boolean {
  return look === 'cliffRockMat' || look === 'summitGrassMat' || look === 'foliageMat';
}
