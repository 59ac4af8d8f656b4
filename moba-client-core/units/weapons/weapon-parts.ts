import { Matrix4, type Object3D } from 'three';

const MOST_PARTS = 7;

interface WeaponPart {
  node: Object3D;
  /** The number of the part that carries it, or 0 for the weapon itself. */
  carrier: number;
  /** From the weapon to the part as it was built. */
  fromRest: Matrix4;
  /** From the part to the weapon. */
  place: Matrix4;
}

/**
 * The parts of a hero's weapons that move separately. Their vertices belong to the mesh of the weapon, whose
 * shader moves them, because a mesh of its own would take another draw call for a few pixels.
 */
export class WeaponParts {
  /** How each part has moved since it was built, by its number. The first is for all that never moves. */
  readonly moves = { value: Array.from({ length: MOST_PARTS + 1 }, () => new Matrix4()) };
  private readonly parts: WeaponPart[] = [];

  /** `rest` leads from the part to the weapon. Returns the part's number. */
  add(node: Object3D, carrier: number, rest: Matrix4): number {
    if (this.parts.length === MOST_PARTS) throw new Error(`A hero's weapons have over ${MOST_PARTS} parts.`);
    return this.parts.push({ node, carrier, fromRest: rest.clone().invert(), place: new Matrix4() });
  }

  /** Called before a weapon is drawn. Allocates nothing. */
  readonly follow = (): void => {
    const { parts, moves } = this;
    for (let k = 0; k < parts.length; k += 1) {
      const { node, carrier, fromRest, place } = parts[k]!;
      if (carrier === 0) place.copy(node.matrix);
      else place.multiplyMatrices(parts[carrier - 1]!.place, node.matrix);
      moves.value[k + 1]!.multiplyMatrices(place, fromRest);
    }
  };
}
