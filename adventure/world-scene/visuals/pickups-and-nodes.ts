/*
 * Builds the meshes for gather nodes and pickups and animates them from the shared clock. Both
 * factories give a RollCall three callbacks: one builds a group and adds it to the stage root, one
 * poses it from the current record, and one hands the group to discard. The parts that move are
 * kept beside their group, so an update needn't search the children. Poses are computed from the
 * time value and never accumulated, so a skipped frame causes no drift.
 */
import {
  BoxGeometry,
  ConeGeometry,
  CylinderGeometry,
  Group,
  Mesh,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  type Object3D,
  SphereGeometry,
} from 'three';
import { mergeGeometries } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import type { MaterialId } from '#adventure/world/catalog/economy';
import type { GatherNode, WorldPickup } from '#adventure/world/state/world-records';
import type { SharedTime } from '#adventure/world-scene/map/map-meta';
import { RollCall } from '#adventure/world-scene/roll-call';
import {
  discard,
  glowMaterial,
  glowRing,
  type Marker,
  standOnGround,
  UNIT_SHAPES,
  type VisualStage,
} from '#adventure/world-scene/visuals/marker-shapes';

/**
 * The satisfies clause makes the build fail if a material has no colour. Lookups take any string,
 * so an unknown id gives undefined and callers need a fallback.
 */
export const gatherMaterialColors: ReadonlyMap<string, string> = new Map(
  Object.entries({
    spirit_herb: '#4ade80',
    demon_core: '#e879f9',
    star_iron: '#93c5fd',
    jade_essence: '#5eead4',
  } satisfies Record<MaterialId, string>),
);

const TREASURE_LIGHT = '#fde047';

interface ShownNode {
  group: Group;
  find: Mesh;
  ring: Marker;
}

export function createGatherNodes(stage: VisualStage, time: SharedTime): RollCall<GatherNode, ShownNode> {
  return new RollCall<GatherNode, ShownNode>({
    create(node) {
      const color = gatherMaterialColors.get(node.materialId) ?? '#34d399';
      const find =
        node.materialId === 'spirit_herb'
          ? createHerb(color)
          : createCrystal(color, { emissiveIntensity: 0.95, metalness: 0.3 });
      find.castShadow = true;
      const ring = glowRing(color, 0.65, { y: 0.08, radius: 1.35 });
      const group = new Group().add(find, ring);
      standOnGround(stage, group, node);
      stage.root.add(group);
      return { group, find, ring };
    },
    update({ find, ring }, { x, available }) {
      const t = time.value;
      // Only the find is hidden when the node is used up. The ring stays, fainter and smaller, to
      // mark the place.
      find.visible = available;
      find.rotation.y = 1.4 * t;
      // Bobs between 0.89 and 1.21. Adding x shifts the phase, so nodes at different x don't move
      // in step.
      find.position.y = 1.05 + 0.16 * Math.sin(2.6 * t + x);
      ring.material.opacity = available ? 0.62 : 0.14;
      ring.scale.setScalar(available ? 1.32 + 0.12 * Math.sin(3 * t) : 0.85);
    },
    remove: ({ group }) => discard(group),
  });
}

interface ShownPickup {
  group: Group;
  spinner: Object3D;
}

export function createPickups(stage: VisualStage, time: SharedTime): RollCall<WorldPickup, ShownPickup> {
  return new RollCall<WorldPickup, ShownPickup>({
    create(pickup) {
      const shown = pickup.kind === 'sky_chest' ? createSkyChest() : createLoot(pickup);
      stage.root.add(shown.group);
      return shown;
    },
    update({ group, spinner }, { kind, x, y, z }) {
      const isChest = kind === 'sky_chest';
      // Loot bobs by 0.22 around its y, ring included, because the whole group moves. A chest
      // keeps its exact height.
      group.position.set(x, y + (isChest ? 0 : 0.22 * Math.sin(4.2 * time.value + x)), z);
      spinner.rotation.y = (isChest ? 1.1 : 2.4) * time.value;
    },
    remove: ({ group }) => discard(group),
  });
}

function createSkyChest(): ShownPickup {
  const gold = new MeshStandardMaterial({
    color: 0xf59e0b,
    emissive: 0xb45309,
    emissiveIntensity: 0.75,
    metalness: 0.78,
    roughness: 0.25,
  });
  const chest = new Mesh(new BoxGeometry(1.55, 1.05, 1.1).translate(0, 0.55, 0), gold);
  // The beam is 26 high and raised by 13, so it starts at the group's origin. It is open at both
  // ends and narrows towards the top.
  const beam = new Mesh(
    new CylinderGeometry(0.42, 0.9, 26, 16, 1, true).translate(0, 13, 0),
    glowMaterial(TREASURE_LIGHT, 0.32),
  );
  const spinner = glowRing(TREASURE_LIGHT, 0.85, { y: 0.16, radius: 2.6 });
  return { group: new Group().add(chest, beam, spinner), spinner };
}

function createLoot(pickup: WorldPickup): ShownPickup {
  // An empty colour string also falls back to the treasure light, which ?? would not do.
  const color = pickup.color || TREASURE_LIGHT;
  const spinner = createCrystal(color, { emissiveIntensity: 1.1, metalness: 0.35 });
  spinner.scale.setScalar(pickup.kind === 'spirit_orb' ? 0.62 : 0.48);
  return { group: new Group().add(spinner, glowRing(color, 0.65, { y: -0.45, radius: 1.05 })), spinner };
}

function createCrystal(color: string, surface: MeshStandardMaterialParameters): Mesh {
  return new Mesh(
    UNIT_SHAPES.crystal,
    new MeshStandardMaterial({ color, emissive: color, roughness: 0.2, ...surface }),
  );
}

/** A bud with nine leaves in two rows. */
function createHerb(color: string): Mesh {
  // Leaves 0 to 5 form the outer row, 60° apart, and 6 to 8 the inner one, 120° apart and turned
  // by 0.5. Each leaf is tilted before it is turned, so that it leans outwards in its own
  // direction.
  const leaves = Array.from({ length: 9 }, (_, k) => {
    const isInner = k >= 6;
    return new ConeGeometry(0.17, isInner ? 0.95 : 1.15, 4)
      .scale(1, 1, 0.3)
      .translate(0, 0.5, 0)
      .rotateX(isInner ? 0.35 : 0.95)
      .rotateY(isInner ? (2 * Math.PI * k) / 3 + 0.5 : (Math.PI * k) / 3);
  });
  const bud = new SphereGeometry(0.16, 8, 6).translate(0, 0.62, 0);
  const shape = mergeGeometries([...leaves, bud]).translate(0, -0.6, 0);
  return new Mesh(
    shape,
    new MeshStandardMaterial({ color, emissive: color, emissiveIntensity: 0.35, roughness: 0.6 }),
  );
}
