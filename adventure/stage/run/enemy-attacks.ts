import type { PveTelegraph } from '#adventure/common/pve-records';

/** A heavy attack, announced on the ground. A circle falls on the player; the other shapes start at the enemy. */
export interface WarnedAttack
  extends Pick<
    PveTelegraph,
    | 'shape'
    | 'radius'
    | 'length'
    | 'angleRad'
    | 'duration'
    | 'cc'
    | 'ccDuration'
    | 'color'
    | 'labelZh'
    | 'isCharge'
  > {
  /** Multiplied by the enemy's attack damage. */
  damageMult: number;
}

export const LUNGE: WarnedAttack = {
  labelZh: '妖狼冲扑',
  shape: 'line',
  radius: 1.5,
  length: 8.5,
  angleRad: 0,
  duration: 1.15,
  damageMult: 1.4,
  cc: 'none',
  ccDuration: 0,
  color: '#ff541c',
};

export const EXAM_LUNGE: WarnedAttack = { ...LUNGE, labelZh: '换向冲扑' };

const CHARGE: WarnedAttack = {
  labelZh: '蛮力冲锋（可引撞石柱破防）',
  shape: 'line',
  isCharge: true,
  radius: 2.3,
  length: 14,
  angleRad: 0,
  duration: 1.15,
  damageMult: 2.2,
  cc: 'knockup',
  ccDuration: 0.9,
  color: '#f97316',
};

const BOSS_SLAM: WarnedAttack = {
  labelZh: '震地重锤',
  shape: 'circle',
  radius: 6.2,
  length: 0,
  angleRad: 2 * Math.PI,
  duration: 1.25,
  damageMult: 2.1,
  cc: 'knockup',
  ccDuration: 0.85,
  color: '#e879f9',
};

const ELITE_SLAM: WarnedAttack = { ...BOSS_SLAM, radius: 4.4, damageMult: 1.6 };

const FAN: WarnedAttack = {
  labelZh: '裂空扇斩',
  shape: 'cone',
  radius: 10.5,
  length: 0,
  angleRad: 0.45 * Math.PI,
  duration: 1.2,
  damageMult: 1.85,
  cc: 'slow',
  ccDuration: 1.8,
  color: '#fb7185',
};

/** Chooses a special attack of a boss or elite enemy by a random number. Only bosses can charge. */
export function chooseSpecial(isBoss: boolean, draw: number): WarnedAttack {
  if (isBoss && draw < 0.34) return CHARGE;
  if (draw < 0.68) return isBoss ? BOSS_SLAM : ELITE_SLAM;
  return FAN;
}
