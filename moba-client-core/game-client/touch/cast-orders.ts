import type { GameClient } from '#client/game-client/game-client';
import { pickBestUnitByFilter, type TargetFilter } from '#client/touch-hud/targeting/cast-targets';
import type { Vec2 } from '#core/model/basics';
import type { Steered } from '#shared/input/tap-aim';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireCastTarget } from '#shared/wire/command-record';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

/** From this deflection on, the joystick gives the direction of what is tapped. */
const STICK_AIMS = 0.15;

export const ON_SELF: WireCastTarget = { kind: CastTargetKind.Self };
export const onUnit = ({ id }: InterpolatedUnit): WireCastTarget => ({
  kind: CastTargetKind.Unit,
  targetId: id,
});
export const onPoint = ({ x, y }: Vec2): WireCastTarget => ({ kind: CastTargetKind.Point, x, y });
export const inDirection = (angle: number): WireCastTarget => ({ kind: CastTargetKind.Direction, angle });

export function orderCast(client: GameClient, slot: number, target: WireCastTarget, flags = 0): void {
  // An earlier tap on the same button that still waits would cast it again.
  client.touch.waitingSlots.delete(slot);
  client.sendCommand({ type: WireCommandType.Cast, slot, flags, target });
  client.vibrate(15);
}

/** The best unit of the given kind, by the player's locked target and priority. */
export function findBestUnit(
  client: GameClient,
  hero: InterpolatedUnit,
  filter: TargetFilter,
  range: number,
): InterpolatedUnit | null {
  const lockedId = client.touch.targets.lockedTargetId;
  const priority = client.mobileHud.displayConfig.targetPriority;
  return pickBestUnitByFilter(hero, client.latestUnits, { filter, range, lockedId, priority });
}

/** Where a tap without an aim leads. */
export function steeredHero({ touch }: GameClient, hero: InterpolatedUnit): Steered {
  return { hero, stick: touch.movement.heldDirection(STICK_AIMS) };
}
