/*
 * Stretches one beam from a unit along its facing on each call, and returns it so that the next
 * call can reshape the same beam.
 */
import type { CastShape } from '#client/effects/heroes/style/cast-shape';
import type { Lifetime } from '#client/effects/system/effect-pool';
import { type EffectStage, groundPoint } from '#client/effects/system/effect-stage';
import { ENERGY_BEAM, stretchBetween } from '#client/effects/system/energy-beam';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const HEIGHT_M = 1.25;

export type LineOfAim = ReturnType<(typeof ENERGY_BEAM)['create']> & Lifetime;

/** A thin line from the weapon along the shot's range, in the team's colour. It gets wider until the shot. */
export function aimLine(
  stage: EffectStage,
  line: LineOfAim | undefined,
  { x, y, facing, team }: InterpolatedUnit,
  { longM }: CastShape,
  share: number,
): LineOfAim {
  // Without a `line`, each call takes another beam from the stage, so the result has to be kept
  // and passed back in.
  const beam = line ?? stage.take(ENERGY_BEAM, Infinity);
  // Unit positions are in hundredths of a metre, so a `longM` of 8 gives a reach of 800.
  const reach = 100 * longM;
  // Squaring the share puts most of the widening near the end: 0.1 at share 0, 0.15 at 0.5 and 0.3
  // at 1.
  beam.width = 0.1 + 0.2 * share * share;
  beam.root.material.color.setHex(stage.rimColorOf(team));
  const end = groundPoint(x + reach * Math.cos(facing), y + reach * Math.sin(facing), HEIGHT_M);
  stretchBetween(beam.root, groundPoint(x, y, HEIGHT_M), end);
  return beam;
}
