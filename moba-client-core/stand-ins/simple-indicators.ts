/*
 * Shows where an ability will land, using flat meshes that are created once, kept hidden, and then
 * only moved, scaled, tinted and shown. Setting an aim stores its spec, hides and recolours the
 * aim shapes and lays out the ones its kind needs. The per-frame call repeats that layout around
 * the hero from the stored spec. The range ring keeps its own radius, so a change of aim does not
 * touch it. Input is in map units; one scene unit is 100 of them, and map y becomes negative scene
 * z.
 */
import {
  type BufferGeometry,
  CircleGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  RingGeometry,
  type Scene,
} from 'three';
import type { GroundIndicators } from '#client/game-client/ports/ground-indicators';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { disposeObjectResources } from '#client/render/object-resources';
import type { IndicatorSpec } from '#shared/view/aim-indicator';

type Shape = Mesh<BufferGeometry, MeshBasicMaterial>;

const HEIGHT_M = 0.18;
/** They stand out from pale floors and from grass. */
const TONES = { self: 0x25b4f0, ally: 0x2fd98a, enemy: 0xff4a30, neutral: 0xf0cf6a, disabled: 0x8a9490 };
const GLOBAL_LENGTH = 6500;

/** Rings for reach and landing places, a strip for shots, a fan for cones: enough to aim by. */
export class SimpleIndicators implements GroundIndicators {
  /**
   * Must stay above the shapes: field initialisers run in order, and shape() adds each mesh to
   * this group.
   */
  private readonly root = new Group();
  private readonly rangeRing = this.shape(new RingGeometry(0.985, 1, 72), 0.7);
  private readonly reach = this.shape(new RingGeometry(0.985, 1, 72), 0.6);
  private readonly rim = this.shape(new RingGeometry(0.94, 1, 48), 0.85);
  private readonly disc = this.shape(new CircleGeometry(0.94, 48), 0.2);
  /** Strip and fan lie along +x from their origin, so that they can be turned round it. */
  private readonly strip = this.shape(new PlaneGeometry(1, 1).translate(0.5, 0, 0), 0.42);
  private readonly fan = this.shape(new CircleGeometry(1, 24), 0.42);
  private fanAngle = 0;
  private aim: IndicatorSpec | null = null;
  private ringRadius = 0;

  constructor(scene: Scene) {
    scene.add(this.root);
  }

  setActiveIndicator(spec: IndicatorSpec | null): void {
    this.aim = spec;
    // showAim only ever turns shapes on, so those of the previous kind have to be hidden here
    // first.
    for (const shape of [this.reach, this.rim, this.disc, this.strip, this.fan]) {
      shape.visible = false;
      shape.material.color.setHex(TONES[spec?.tone ?? 'self']);
    }
    if (spec) this.showAim(spec, spec.originX, spec.originY);
  }

  setRangeRing(x: number, y: number, radius = 0, color = TONES.self): void {
    this.ringRadius = radius;
    this.rangeRing.visible = false;
    this.rangeRing.material.color.setHex(color);
    if (radius > 0) place(this.rangeRing, x, y, radius);
  }

  /**
   * The spec's own origin serves only for the first layout. From then on the hero's position
   * replaces it, also as the fallback for a target that the spec leaves out.
   */
  updateFrameTracking(heroX: number, heroY: number): void {
    if (this.ringRadius > 0) place(this.rangeRing, heroX, heroY, this.ringRadius);
    if (this.aim) this.showAim(this.aim, heroX, heroY);
  }

  update(): void {}

  dispose(): void {
    this.root.removeFromParent();
    disposeObjectResources(this.root);
  }

  private showAim(aim: IndicatorSpec, x: number, y: number): void {
    const { kind, angle = 0, range = 0, radius = 120, targetX = x, targetY = y } = aim;
    if (range > 0 && kind !== 'cone') place(this.reach, x, y, range);
    if (kind === 'cone') {
      this.openFan(aim.coneAngleRad ?? 1);
      place(this.fan, x, y, range).rotation.y = angle;
    } else if (kind === 'target' || kind === 'circle') {
      const isRoundHero = range === 0;
      place(this.rim, isRoundHero ? x : targetX, isRoundHero ? y : targetY, radius);
      place(this.disc, isRoundHero ? x : targetX, isRoundHero ? y : targetY, radius);
    } else if (kind === 'vector') {
      // The strip runs from the target to the vector's end. With a target of (1000, 1000) and an
      // end of (1300, 1400), dx is 300 and dy 400, so it is 500 long and turned by about 0.93
      // radians.
      const dx = (aim.vectorEndX ?? targetX) - targetX;
      const dy = (aim.vectorEndY ?? targetY) - targetY;
      this.layStrip(place(this.strip, targetX, targetY, Math.hypot(dx, dy)), Math.atan2(dy, dx));
    } else if (kind !== 'rangeRing') {
      this.layStrip(place(this.strip, x, y, kind === 'global' ? GLOBAL_LENGTH : range), angle);
    }
  }

  private layStrip(strip: Shape, angle: number): void {
    // Runs after place, which has scaled length and width alike. The length is kept at 100 map
    // units or more, and the width is replaced: 120 becomes 1.2.
    strip.scale.x = Math.max(1, strip.scale.x);
    strip.scale.z = (this.aim?.width ?? 120) / 100;
    strip.rotation.y = angle;
  }

  private openFan(angle: number): void {
    if (angle === this.fanAngle) return;
    this.fanAngle = angle;
    this.fan.geometry.dispose();
    // The sector is centred on +x, so rotation.y alone can aim it: an angle of 1 spans -0.5 to
    // 0.5. The old geometry is disposed of first because three.js does not free its GPU buffers by
    // itself.
    this.fan.geometry = new CircleGeometry(1, 24, -angle / 2, angle).rotateX(-Math.PI / 2);
  }

  private shape(outline: BufferGeometry, opacity: number): Shape {
    const material = new MeshBasicMaterial({
      transparent: true,
      opacity,
      depthWrite: false,
      depthTest: false,
    });
    const shape = new Mesh(outline.rotateX(-Math.PI / 2), material);
    shape.visible = false;
    shape.renderOrder = 5;
    this.root.add(shape);
    return shape;
  }
}

/** Place and size in map units. */
function place(shape: Shape, x: number, y: number, size: number): Shape {
  // The terrain is sampled at the centre only, and the shape stays level. A point at (250, 400)
  // lands at x 2.5 and z -4.
  shape.position.set(x / 100, terrainElevationAtCore(x, y) + HEIGHT_M, -y / 100);
  shape.scale.set(size / 100, 1, size / 100);
  shape.visible = true;
  return shape;
}
