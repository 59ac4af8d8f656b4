import { type BufferGeometry, Group, type Material, Mesh, type Object3D, PlaneGeometry, Sprite } from 'three';
import { TURN } from '#core/kernel/geometry';

/** An effect that is attached to one unit: the ground is at y = 0, and the unit's back faces -z. */
export interface Part {
  readonly group: Object3D;
  /** Called when the part is hidden. For parts that start from the beginning each time they appear. */
  restart?(): void;
  dispose(): void;
}

/**
 * A part that is animated by time. `update` is called in every frame in which it is shown, and allocates
 * nothing.
 */
export interface PartRig extends Part {
  update(timeSec: number): void;
}

/** Groups the pieces and takes ownership of their geometries and materials. */
export function createPartRig(name: string, pieces: readonly Object3D[], update: PartRig['update']): PartRig {
  const group = groupOf(...pieces);
  group.name = name;
  return { group, update, dispose: () => disposePieces(group) };
}

/** Hidden until its owner shows it. It does not move while it is hidden. */
export function createHiddenPartRig(
  name: string,
  pieces: readonly Object3D[],
  pose: PartRig['update'],
): PartRig {
  const rig = createPartRig(name, pieces, (timeSec) => {
    if (rig.group.visible) pose(timeSec);
  });
  rig.group.visible = false;
  return rig;
}

/** Holds a part that is created when it is first shown, and only hidden after that. */
export class PartSlot<Built extends Part = PartRig> {
  part: Built | null = null;

  constructor(
    private readonly parent: Object3D,
    private readonly build: () => Built,
  ) {}

  /** Returns the part while it is wanted, so that the caller can update it. */
  show(isWanted: boolean): Built | null {
    if (!isWanted) {
      this.hide();
      return null;
    }
    if (!this.part) {
      this.part = this.build();
      this.parent.add(this.part.group);
    }
    this.part.group.visible = true;
    return this.part;
  }

  hide(): void {
    if (!this.part?.group.visible) return;
    this.part.group.visible = false;
    this.part.restart?.();
  }

  dispose(): void {
    this.part?.group.removeFromParent();
    this.part?.dispose();
    this.part = null;
  }
}

/**
 * Releases each geometry and material once. Textures belong to the toolkit, and all sprites share one
 * geometry.
 */
export function disposePieces(root: Object3D, borrowed?: BufferGeometry): void {
  const owned = new Set<BufferGeometry | Material>();
  root.traverse((piece) => {
    const { geometry, material } = piece as Partial<Mesh<BufferGeometry, Material>>;
    if (material) owned.add(material);
    if (geometry && geometry !== borrowed && !(piece instanceof Sprite)) owned.add(geometry);
  });
  for (const resource of owned) resource.dispose();
}

export function groupOf(...pieces: readonly Object3D[]): Group {
  const group = new Group();
  for (const piece of pieces) group.add(piece);
  return group;
}

export interface Pose {
  y?: number;
  /** Rotation about x, y and z. */
  turned?: readonly [number, number, number];
}

export function posed<Piece extends Object3D>(piece: Piece, { y = 0, turned }: Pose): Piece {
  piece.position.y = y;
  if (turned) piece.rotation.set(...turned);
  return piece;
}

export function createPiece<Look extends Material>(
  geometry: BufferGeometry,
  material: Look,
  { order, ...pose }: Pose & { order: number },
): Mesh<BufferGeometry, Look> {
  const mesh = new Mesh(geometry, material);
  mesh.renderOrder = order;
  return posed(mesh, pose);
}

export const LAID_FLAT = [-Math.PI / 2, 0, 0] as const;

/** A horizontal square below the unit. */
export function createFloor<Look extends Material>(
  material: Look,
  { sideM, y, order }: { sideM: number; y: number; order: number },
) {
  return createPiece(new PlaneGeometry(sideM, sideM), material, { y, order, turned: LAID_FLAT });
}

/** Places a piece on a circle around the unit, at an angle from +x toward +z. Its height does not change. */
export function putOnCircle<Piece extends Object3D>(piece: Piece, angle: number, radius: number): Piece {
  piece.position.x = radius * Math.cos(angle);
  piece.position.z = radius * Math.sin(angle);
  return piece;
}

export function resize(sprite: Sprite, size: number): void {
  sprite.scale.set(size, size, 1);
}

/** `make` gets the index of the piece and its angle on a full circle. */
export function several<Piece>(count: number, make: (k: number, angle: number) => Piece): Piece[] {
  return Array.from({ length: count }, (_, k) => make(k, (TURN * k) / count));
}
