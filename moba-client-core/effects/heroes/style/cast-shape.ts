import type { SkillData } from '#core/heroes/data/hero-data';
import {
  DEFAULT_SKILL_SPEED,
  missileHalfWidthOf,
  missileReachOf,
  strikeRadiusOf,
} from '#core/heroes/skills/skill-behaviors';

/** The area that a skill can hit. In metres, radians and seconds. */
export interface CastShape {
  /** A circle, a straight lane, or a sector that opens from the caster. */
  kind: 'field' | 'lane' | 'fan';
  /** The radius of a field, half the width of a lane, or half the angle of a fan. */
  wide: number;
  /** Length of a lane or a fan. */
  longM: number;
  /** The area is at the aimed point instead of around the caster. */
  isAimed: boolean;
  windupSec: number;
  /** Time from the end of the windup until the hit. For a leap it also depends on the distance. */
  delaySec: number;
  /** Speed of a leap or a missile, in metres per second. */
  speed: number;
}

/**
 * Derived from the numbers that the match itself uses. Undefined for skills that only affect a chosen target
 * or allies.
 */
export function castShapeOf(skill: SkillData | undefined): CastShape | undefined {
  if (!skill || !(skill.damage > 0)) return undefined;
  const common = {
    longM: 0,
    isAimed: false,
    windupSec: skill.castTime ?? 0.2,
    delaySec: 0,
    speed: (skill.speed ?? DEFAULT_SKILL_SPEED) / 100,
  };
  const radiusM = strikeRadiusOf(skill) / 100;
  switch (skill.behavior) {
    case 'skillshot':
      return {
        ...common,
        kind: 'lane',
        wide: missileHalfWidthOf(skill) / 100,
        longM: missileReachOf(skill) / 100,
      };
    case 'cone_volley': {
      const wide = ((skill.angle ?? 45) * Math.PI) / 360;
      return { ...common, kind: 'fan', wide, longM: missileReachOf(skill) / 100 };
    }
    case 'aoe_self':
      return { ...common, kind: 'field', wide: radiusM };
    case 'dash':
    case 'blink_strike':
      return { ...common, kind: 'field', wide: radiusM, isAimed: true };
    case 'targeted':
    case 'buff_heal':
    case 'sanctuary':
    case 'transform':
    case 'passive':
      return undefined;
    default:
      return {
        ...common,
        kind: 'field',
        wide: radiusM,
        isAimed: true,
        delaySec: Math.max(0, skill.delay ?? 0),
      };
  }
}
