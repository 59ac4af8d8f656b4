import type { SkillData } from '#core/heroes/data/hero-data';
import {
  DEFAULT_SKILL_SPEED,
  missileHalfWidthOf,
  missileReachOf,
  strikeRadiusOf,
} from '#core/heroes/skills/skill-behaviors';

/** The ground that a skill endangers. Metres, radians and seconds. */
export interface CastShape {
  /** A circle, a straight way, or a wedge that opens from the caster. */
  kind: 'field' | 'lane' | 'fan';
  /** A field's radius, half the width of a lane, half the angle of a fan. */
  wide: number;
  /** How far a lane or a fan reaches. */
  longM: number;
  /** Where the caster aimed, not around him. */
  isAimed: boolean;
  windupSec: number;
  /** From the end of the windup until it strikes; a leap takes as long as its way. */
  delaySec: number;
  /** Of a leap or a missile, in metres a second. */
  speed: number;
}

/** From the numbers by which the skill strikes. None for a skill that touches only whom it names, or only friends. */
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
