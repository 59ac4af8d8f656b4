import {
  type BufferGeometry,
  CircleGeometry,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  RingGeometry,
  type Scene,
} from 'three';
import type { GroundIndicators, IndicatorSpec } from '#client/game-client/ports/ground-indicators';
import { coreToScene } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore } from '#client/platform/terrain-height';

const HEIGHT_M = 0.18;
/** Stands out from pale floors and from grass. */
const AIM_COLOR = 0x25b4f0;

/** Rings for reach and landing places, a strip for shots, a fan for cones: enough to aim by. */
export class SimpleIndicators implements GroundIndicators {
  private readonly ring: Mesh;
  private readonly spot: Mesh;
  private readonly strip: Mesh;
  private readonly reach: Mesh;
  private readonly fan: Mesh;
  private fanAngle = 0;
  private readonly scene: Scene;

  constructor(scene: Scene) {
    this.scene = scene;
    this.ring = flat(new RingGeometry(0.985, 1, 72).rotateX(-Math.PI / 2), 0.5);
    this.spot = flat(new RingGeometry(0.9, 1, 40).rotateX(-Math.PI / 2), 0.8);
    // Lies along +x from its origin, so that it can be turned round the hero.
    this.strip = flat(new PlaneGeometry(1, 1).rotateX(-Math.PI / 2).translate(0.5, 0, 0), 0.42);
    this.reach = flat(new RingGeometry(0.985, 1, 72).rotateX(-Math.PI / 2), 0.6);
    this.fan = flat(fanOf(0), 0.42);
    scene.add(...this.meshes());
  }

  setActiveIndicator(spec: IndicatorSpec | null): void {
    this.spot.visible = false;
    this.strip.visible = false;
    this.reach.visible = false;
    this.fan.visible = false;
    if (!spec) return;
    const { kind, originX, originY, angle = 0, range = 600, radius = 120, width = 120 } = spec;
    if (spec.range && kind !== 'global' && kind !== 'cone') place(this.reach, originX, originY, range / 100);
    if (kind === 'cone') {
      this.openFan(spec.coneAngleRad ?? 1);
      place(this.fan, originX, originY, range / 100);
      this.fan.rotation.y = angle;
    } else if (kind === 'target' || kind === 'circle') {
      place(this.spot, spec.targetX ?? originX, spec.targetY ?? originY, radius / 100);
    } else if (kind !== 'rangeRing') {
      place(this.strip, originX, originY, 1);
      this.strip.scale.set(Math.max(100, range) / 100, 1, width / 100);
      this.strip.rotation.y = angle;
    }
  }

  setRangeRing(x: number, y: number, radius: number | undefined): void {
    this.ring.visible = false;
    if (radius && radius > 0) place(this.ring, x, y, radius / 100);
  }

  private openFan(angle: number): void {
    if (angle === this.fanAngle) return;
    this.fanAngle = angle;
    this.fan.geometry.dispose();
    this.fan.geometry = fanOf(angle);
  }

  private meshes(): Mesh[] {
    return [this.ring, this.spot, this.strip, this.reach, this.fan];
  }

  updateFrameTracking(): void {}

  update(): void {}

  dispose(): void {
    for (const mesh of this.meshes()) {
      this.scene.remove(mesh);
      mesh.geometry.dispose();
      (mesh.material as MeshBasicMaterial).dispose();
    }
  }
}

/** Opens round +x. */
function fanOf(angle: number): CircleGeometry {
  return new CircleGeometry(1, 24, -angle / 2, angle).rotateX(-Math.PI / 2);
}

function flat(geometry: BufferGeometry, opacity: number): Mesh {
  const material = new MeshBasicMaterial({
    color: AIM_COLOR,
    transparent: true,
    opacity,
    depthWrite: false,
    depthTest: false,
  });
  const mesh = new Mesh(geometry, material);
  mesh.visible = false;
  mesh.renderOrder = 5;
  return mesh;
}

function place(mesh: Mesh, x: number, y: number, sizeM: number): void {
  const at = coreToScene(x, y);
  mesh.position.set(at.x, terrainElevationAtCore(x, y) + HEIGHT_M, at.z);
  mesh.scale.set(sizeM, 1, sizeM);
  mesh.visible = true;
}
