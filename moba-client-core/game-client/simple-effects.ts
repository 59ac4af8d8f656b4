/*
 * Draws projectiles, zones and click marks as instances of three glowing meshes, at map places
 * lifted to the terrain height. Projectiles and zones are written anew from the full list at every
 * sync, while marks are kept here and age in `update`. All three paths write their instances from
 * index 0 through `place`, then call `finish` with the number written, which bounds what is drawn
 * and uploads it.
 */
import {
  AdditiveBlending,
  Color,
  InstancedMesh,
  Matrix4,
  MeshBasicMaterial,
  RingGeometry,
  type Scene,
  SphereGeometry,
} from 'three';
import type { BattleEffects } from '#client/game-client/presentation';
import { coreToScene } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { Team } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';

const MAX_PROJECTILES = 160;
const MAX_ZONES = 48;
const MAX_MARKS = 12;
const FLIGHT_HEIGHT_M = 1.1;
/**
 * A mark fades over this time once its age has passed 0.
 */
const MARK_SEC = 0.45;

const TEAM_COLORS: Readonly<Record<Team, Color>> = {
  blue: new Color(0x8fe6ff),
  red: new Color(0xff9a5c),
  neutral: new Color(0xe9d27a),
};
const MOVE_COLOR = new Color(0x8dffb0);
const ATTACK_COLOR = new Color(0xff6a4d);

interface Mark {
  x: number;
  y: number;
  radius: number;
  ageSec: number;
  color: Color;
}

/** Plain signs of what flies, burns and was clicked: three meshes, drawn in one call each. */
export class SimpleEffects implements BattleEffects {
  private readonly projectiles: InstancedMesh;
  private readonly zones: InstancedMesh;
  private readonly markMesh: InstancedMesh;
  private readonly marks: Mark[] = [];
  private readonly matrix = new Matrix4();
  private readonly color = new Color();
  private readonly scene: Scene;

  constructor(scene: Scene) {
    this.scene = scene;
    this.projectiles = glowing(new SphereGeometry(1, 10, 8), MAX_PROJECTILES, 1);
    // A ring is built upright, facing along z; the turn lays it flat on the ground. Its outer
    // radius of 1 makes the instance's scale its radius in the scene.
    const ring = new RingGeometry(0.9, 1, 40).rotateX(-Math.PI / 2);
    this.zones = glowing(ring, MAX_ZONES, 0.55);
    this.markMesh = glowing(new RingGeometry(0.7, 1, 32).rotateX(-Math.PI / 2), MAX_MARKS, 0.9);
    scene.add(this.projectiles, this.zones, this.markMesh);
  }

  spawnMoveOrderPing(x: number, y: number, attackMove: boolean): void {
    this.mark({ x, y, radius: 55, ageSec: 0, color: attackMove ? ATTACK_COLOR : MOVE_COLOR });
  }

  spawnAttackTargetPulse(x: number, y: number, radius: number): void {
    this.mark({ x, y, radius: radius + 25, ageSec: 0, color: ATTACK_COLOR });
  }

  spawnWorldPing(x: number, y: number): void {
    // The negative age holds the ping at full size and brightness for 0.6 s before it fades, so it
    // lasts 1.05 s in all.
    this.mark({ x, y, radius: 160, ageSec: -0.6, color: TEAM_COLORS.neutral });
  }

  syncProjectiles(projectiles: readonly ClientProjectile[]): void {
    // The instance buffers have a fixed size, so whatever exceeds it goes undrawn.
    const count = Math.min(projectiles.length, MAX_PROJECTILES);
    for (let i = 0; i < count; i++) {
      const { x, y, radius, team } = projectiles[i]!;
      // Radius 52 gives a size of 0.2; radius 26 would give 0.1 and is raised to 0.13, so that
      // small missiles stay visible.
      this.place(this.projectiles, i, {
        x,
        y,
        heightM: FLIGHT_HEIGHT_M,
        sizeM: Math.max(0.13, radius / 260),
      });
      this.projectiles.setColorAt(i, TEAM_COLORS[team]);
    }
    finish(this.projectiles, count);
  }

  syncZones(zones: readonly ZoneRecord[]): void {
    const count = Math.min(zones.length, MAX_ZONES);
    for (let i = 0; i < count; i++) {
      const { x, y, radius, team } = zones[i]!;
      this.place(this.zones, i, { x, y, heightM: 0.12, sizeM: radius / 100 });
      this.zones.setColorAt(i, TEAM_COLORS[team]);
    }
    finish(this.zones, count);
  }

  update(dtSec: number): void {
    // Counts the living marks apart from the loop, so that expired ones leave no gap among the
    // instances.
    let count = 0;
    for (const mark of this.marks) {
      mark.ageSec += dtSec;
      if (mark.ageSec >= MARK_SEC) continue;
      // Falls from 1 to 0 with age. A move order of radius 55 thus shrinks from 0.55 to about
      // 0.25.
      const left = 1 - Math.max(0, mark.ageSec) / MARK_SEC;
      this.place(this.markMesh, count, {
        ...mark,
        heightM: 0.15,
        sizeM: (mark.radius / 100) * (0.45 + 0.55 * left),
      });
      // Opacity belongs to the material that all marks share, so a single mark fades by darkening,
      // which additive blending turns into transparency. The copy keeps the shared colour
      // constants unchanged.
      this.markMesh.setColorAt(count, this.color.copy(mark.color).multiplyScalar(left));
      count++;
    }
    finish(this.markMesh, count);
    // Drops expired marks from the front. One that expires behind a longer-lived ping stays in the
    // list, skipped above, until it gets there.
    while (this.marks[0] && this.marks[0].ageSec >= MARK_SEC) this.marks.shift();
  }

  dispose(): void {
    for (const mesh of [this.projectiles, this.zones, this.markMesh]) {
      this.scene.remove(mesh);
      mesh.geometry.dispose();
      (mesh.material as MeshBasicMaterial).dispose();
      mesh.dispose();
    }
  }

  private mark(mark: Mark): void {
    this.marks.push(mark);
    // The oldest mark gives way, so `update` never writes past the mesh's capacity.
    if (this.marks.length > MAX_MARKS) this.marks.shift();
  }

  private place(
    mesh: InstancedMesh,
    index: number,
    { x, y, heightM, sizeM }: { x: number; y: number; heightM: number; sizeM: number },
  ): void {
    const at = coreToScene(x, y);
    // Resets the whole shared matrix, so the position has to be set after it.
    this.matrix.makeScale(sizeM, sizeM, sizeM);
    this.matrix.setPosition(at.x, terrainElevationAtCore(x, y) + heightM, at.z);
    mesh.setMatrixAt(index, this.matrix);
  }
}

function glowing(geometry: SphereGeometry | RingGeometry, count: number, opacity: number): InstancedMesh {
  const material = new MeshBasicMaterial({
    transparent: true,
    opacity,
    blending: AdditiveBlending,
    depthWrite: false,
  });
  const mesh = new InstancedMesh(geometry, material, count);
  // Instances move all over the map, and three.js does not refit the mesh's bounds to them by
  // itself.
  mesh.frustumCulled = false;
  // Creates the colour buffer before the first render, so the material is compiled with instance
  // colours from the start.
  mesh.setColorAt(0, TEAM_COLORS.neutral);
  mesh.count = 0;
  return mesh;
}

function finish(mesh: InstancedMesh, count: number): void {
  mesh.count = count;
  mesh.visible = count > 0;
  // A hidden mesh needs no upload.
  if (count === 0) return;
  mesh.instanceMatrix.needsUpdate = true;
  if (mesh.instanceColor) mesh.instanceColor.needsUpdate = true;
}
