import { Object3D, type Vector3 } from 'three';
import type { MatchView } from '#client/effects/heroes/hero-look';
import { BACK_SOCKET } from '#client/effects/heroes/lyra/lyra-wings';
import type { ShownUnits } from '#client/effects/heroes/tracked-casts';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import type { Team } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** An object to which a hero's effects can be attached. Its origin is at the hero's feet. */
export function createHeroBody(): Object3D {
  const back = Object.assign(new Object3D(), { name: BACK_SOCKET.name });
  back.position.copy(BACK_SOCKET);
  return new Object3D().add(back);
}

/**
 * Gives the heroes' controllers access to the units of the current frame, and provides an object for each
 * hero to which effects can be attached.
 */
export class ShownMatch implements MatchView {
  units: readonly InterpolatedUnit[] = [];
  dtSec = 0;
  private shown: ShownUnits | undefined;
  private readonly bodies = new Map<number, Object3D>();

  constructor(private readonly stage: EffectStage) {}

  /** Called every frame. */
  follow(units: readonly InterpolatedUnit[], shown: ShownUnits): void {
    this.units = units;
    this.shown = shown;
    for (const [unitId, body] of this.bodies) this.place(body, unitId);
  }

  find(unitId: number | undefined): InterpolatedUnit | undefined {
    return unitId === undefined ? undefined : this.units.find(({ id }) => id === unitId);
  }

  bodyOf(unitId: number): Object3D {
    let body = this.bodies.get(unitId);
    if (!body) {
      body = createHeroBody();
      this.bodies.set(unitId, body);
      this.place(body, unitId);
    }
    return body;
  }

  isHostile(team: Team): boolean {
    return this.stage.isHostile(team);
  }

  isDoomRedSide(team: Team): boolean {
    return this.stage.isDoomMode && team === 'red';
  }

  /** Null for a unit that is not visible, because its figure stays where it was last seen. */
  getUnitMuzzleWorldPosition(unitId: number): Vector3 | null {
    return (this.find(unitId)?.visible && this.shown?.getUnitMuzzleWorldPosition(unitId)) || null;
  }

  /** While the unit is not visible, the object stays where it was last seen. */
  private place(body: Object3D, unitId: number): void {
    const unit = this.find(unitId);
    body.visible = !!unit?.visible && unit.alive;
    if (!unit?.visible) return;
    groundPoint(unit.x, unit.y, 0, body.position);
    body.rotation.y = coreFacingToSceneYaw(unit.facing);
  }
}
