import { compileLater } from '#client/render/shader-prewarm';
import { buildRingWallShapes } from '#client/units/ring-walls/ring-wall-parts';
import { RingWallVisual } from '#client/units/ring-walls/ring-wall-visual';
import type { UnitStage } from '#client/units/unit-stage';
import type { Team } from '#core/model/basics';

/** A ring-shaped wall that a skill has created. In map units. */
export interface RingWall {
  id: number;
  x: number;
  y: number;
  innerRadius: number;
  thickness: number;
  team: Team;
  remainSec: number;
}

/** The ring walls of a match, from the first report of each until it has dissolved. */
export class RingWalls {
  private readonly walls = new Map<number, RingWallVisual>();
  private readonly shapes = buildRingWallShapes();
  /**
   * Never visible. It makes the renderer compile the shaders before the first fight and keep them between two
   * walls.
   */
  private readonly keeper = new RingWallVisual(0, this.shapes, { innerM: 1, centreM: 1 }, false);

  constructor(private readonly stage: UnitStage) {
    this.keeper.group.visible = false;
    compileLater(this.keeper.group);
    stage.root.add(this.keeper.group);
  }

  /** A wall that is already known is only moved, and its end time updated. */
  upsert({ id, x, y, innerRadius, thickness, team, remainSec }: RingWall): void {
    const { root, elapsedSec, viewerTeam } = this.stage;
    let wall = this.walls.get(id);
    if (!wall) {
      if (remainSec <= 0) return;
      const size = { innerM: innerRadius / 100, centreM: (innerRadius + thickness / 2) / 100 };
      wall = new RingWallVisual(id, this.shapes, size, team !== viewerTeam);
      this.walls.set(id, wall);
      root.add(wall.group);
    }
    wall.moveTo(x, y);
    wall.expiresAt = elapsedSec + remainSec;
  }

  update(dtSec: number): void {
    for (const [id, wall] of this.walls) {
      if (this.stage.elapsedSec >= wall.expiresAt) wall.dissolve();
      if (wall.animate(dtSec)) continue;
      wall.dispose();
      this.walls.delete(id);
    }
  }

  dispose(): void {
    for (const wall of [this.keeper, ...this.walls.values()]) wall.dispose();
    this.walls.clear();
    for (const shape of Object.values(this.shapes)) shape.dispose();
  }
}
