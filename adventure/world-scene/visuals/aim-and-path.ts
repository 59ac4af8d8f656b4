import { Group, Mesh } from 'three';
import {
  glowMaterial,
  type Marker,
  markerMaterial,
  standOnGround,
  UNIT_SHAPES,
  type VisualStage,
} from '#adventure/world-scene/visuals/marker-shapes';
import { clamp, lerp } from '#core/kernel/geometry';

const LEAST_AIM_M = 1.8;
const MOVE_MARKER_SEC = 0.55;
const MOST_PATH_DOTS = 14;
const SHORTEST_PATH_M = 4;

export type GroundPoint = { x: number; z: number };

export interface AimedSkill {
  radiusM: number;
  rangeM: number;
  color: string;
}

/** Marks that only concern the player: the destination, the aim of a skill, and the way to a quest. */
export class GuideMarks {
  private readonly moveMarker = new Mesh(UNIT_SHAPES.ring, markerMaterial(0x38bdf8, 0.85));
  private readonly aimRing = new Mesh(UNIT_SHAPES.ring, markerMaterial(0x67e8f9, 0.42));
  private readonly aim = new Group().add(
    this.aimRing,
    new Mesh(UNIT_SHAPES.disc, markerMaterial(0x38bdf8, 0.14)),
  );
  private readonly rangeRing = new Mesh(UNIT_SHAPES.ring, markerMaterial(0x67e8f9, 0.42));
  private readonly dots: Marker[] = Array.from(
    { length: MOST_PATH_DOTS },
    () => new Mesh(UNIT_SHAPES.disc, glowMaterial(0xfde047, 0)),
  );
  private moveMarkerSec = 0;

  constructor(private readonly stage: VisualStage) {
    const path = new Group().add(...this.dots);
    path.name = 'MmoQuestPath';
    for (const dot of this.dots) dot.scale.setScalar(0.45);
    for (const mark of [this.moveMarker, this.aim, this.rangeRing, ...this.dots]) mark.visible = false;
    stage.root.add(path, this.moveMarker, this.aim, this.rangeRing);
  }

  showMoveMarker(x: number, z: number): void {
    standOnGround(this.stage, this.moveMarker, { x, z }, 0.12);
    this.moveMarkerSec = MOVE_MARKER_SEC;
  }

  /** Shows the aim and range of a skill. Without a position, hides them. */
  aimSkill({ radiusM, color, rangeM }: AimedSkill, from: GroundPoint, at: GroundPoint | null): void {
    if (at) this.setAimPreview(at.x, at.z, Math.max(LEAST_AIM_M, radiusM), color, from.x, from.z, rangeM);
    else this.setAimPreview(0, 0, 0);
  }

  /** A radius of 0 hides it. */
  setAimPreview(
    x: number,
    z: number,
    radius: number,
    color?: string,
    fromX?: number,
    fromZ?: number,
    range = 0,
  ): void {
    const { aim, rangeRing, stage } = this;
    aim.visible = radius > 0;
    rangeRing.visible = false;
    if (!aim.visible) return;
    aim.position.set(x, stage.groundY(x, z) + 0.14, z);
    aim.scale.setScalar(radius);
    if (color) this.aimRing.material.color.set(color);
    if (fromX === undefined || fromZ === undefined || range <= 1) return;
    rangeRing.visible = true;
    rangeRing.position.set(fromX, stage.groundY(fromX, fromZ) + 0.12, fromZ);
    rangeRing.scale.setScalar(range);
  }

  /** Dots that move towards the goal and fade on the way. */
  setPathTrail(fromX: number, fromZ: number, toX: number | null, toZ: number | null, timeSec: number): void {
    for (const dot of this.dots) dot.visible = false;
    if (toX === null || toZ === null) return;
    const distance = Math.hypot(toX - fromX, toZ - fromZ);
    if (distance < SHORTEST_PATH_M) return;
    const count = clamp(Math.floor(distance / 3.5), 3, MOST_PATH_DOTS);
    for (let k = 0; k < count; k += 1) {
      const dot = this.dots[k]!;
      const share = (k + ((2.2 * timeSec) % 1)) / count;
      const x = lerp(fromX, toX, share);
      const z = lerp(fromZ, toZ, share);
      dot.visible = true;
      dot.position.set(x, this.stage.groundY(x, z) + 0.18, z);
      dot.material.opacity = 0.72 * (1 - 0.45 * share);
    }
  }

  update(dtSec: number): void {
    const { moveMarker } = this;
    this.moveMarkerSec = Math.max(0, this.moveMarkerSec - dtSec);
    const progress = 1 - this.moveMarkerSec / MOVE_MARKER_SEC;
    moveMarker.visible = progress < 1;
    moveMarker.scale.setScalar(0.35 + 1.15 * progress);
    moveMarker.material.opacity = 0.85 * (1 - progress);
  }
}
