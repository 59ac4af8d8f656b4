import type { Material, Mesh, Object3D } from 'three';

/** The meshes and sprites that a frame would draw. If a name is given, only those whose material has it. */
export function drawnMeshes(root: Object3D, materialName?: string): Mesh[] {
  const drawn: Mesh[] = [];
  root.traverseVisible((part) => {
    const material = (part as Partial<Mesh>).material as Material | undefined;
    if (material && (materialName ?? material.name) === material.name) drawn.push(part as Mesh);
  });
  return drawn;
}
