import { aroundBody, bodyOf, placed, plate } from '#client/effects/heroes/style/bodies';
import {
  burst,
  crown,
  guard,
  leapTrail,
  pillar,
  sparks,
  sweep,
  thread,
} from '#client/effects/heroes/style/forms';
import type { Moment } from '#client/effects/heroes/style/hero-effect-style';
import type { SkillData } from '#core/heroes/data/hero-data';

/** Six upright plates around a shielded unit. */
export const GUARD_PLATES = bodyOf(
  aroundBody(
    6,
    placed(
      plate([
        [0, -0.55],
        [-0.34, -0.25],
        [-0.34, 0.35],
        [0, 0.6, 0.8],
        [0.34, 0.35],
        [0.34, -0.25],
      ]),
      { turn: [-Math.PI / 2, 0, 0], move: [0, 1.05, 1.05] },
    ),
  ),
);

/** Shown for skills whose hit the hero's style does not define. */
export function defaultStrike(moment: Moment, skill: SkillData): void {
  sparks(moment);
  if (skill.shieldAmount) guard(moment, GUARD_PLATES, 1.4);
  if (skill.behavior === 'dash' || skill.behavior === 'blink_strike') leapTrail(moment);
  if (skill.behavior === 'targeted') {
    thread(moment);
    burst(moment);
  }
  if (skill.behavior === 'aoe_self') sweep(moment, 0.85 * moment.radiusM);
  if (!moment.isUltimate) return;
  crown(moment);
  pillar(moment);
}

/** Shown when a missile hits: a star in the hero's colour that is not wider than the body. */
export function defaultHit(moment: Moment): void {
  burst(moment);
  sparks(moment, true);
  if (moment.isUltimate) crown({ ...moment, radiusM: 2 });
}
