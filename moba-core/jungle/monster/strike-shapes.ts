import type { AreaSpec } from '#core/model/skills';

/** The ground that an attack of a monster hits. Heroes inside `innerRadius` are spared. */
export type StrikeShape = Pick<
  AreaSpec,
  'key' | 'shape' | 'radius' | 'innerRadius' | 'coneAngleRad' | 'length' | 'halfWidth'
>;

/**
 * All other attacks of monsters hit a whole circle. These stand apart from the attacks, so that clients can mark
 * the same ground without knowing the rest.
 */
export const STRIKE_SHAPES = {
  wolfBite: cone('wolf_alpha_bite', 240, 0.45),
  dragonFire: cone('dragon_fire_cone', 480, 0.45),
  dragonGust: cone('dragon_cloud_gust', 450, 0.4),
  dragonSpire: lane('dragon_mountain_spire', 460, 95),
  dragonCyclone: lane('dragon_cloud_cyclone', 500, 105),
  dragonThunder: { key: 'dragon_thunder_ring', shape: 'circle', radius: 430, innerRadius: 160 },
  elderFlame: cone('elder_dragon_flame', 540, 0.4),
  pioneerSwipe: cone('pioneer_swipe', 340, 0.6),
  pioneerCharge: lane('pioneer_swipe_charge', 520, 120),
} as const;

/** `halfTurns` is the full angle of the cone. */
function cone(key: string, radius: number, halfTurns: number) {
  return { key, shape: 'cone', radius, coneAngleRad: halfTurns * Math.PI } as const;
}

function lane(key: string, length: number, halfWidth: number) {
  return { key, shape: 'rect', radius: length, length, halfWidth } as const;
}
