import type { BufferGeometry, Object3D, Vector3 } from 'three';
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import type { MarkFigure } from '#client/effects/heroes/style/mark-shader';
import type { EffectStage } from '#client/effects/system/effect-stage';
import type { SkillKey } from '#core/model/basics';

/**
 * The visual style of one hero's attack and skills; each hero has a file in `roster/`. Position, size and
 * timing of a skill are taken from its data and shown automatically. The style defines its character: the
 * figure in the ground mark, the shape and trail of its missile (`bodies`), and additional effects when it
 * is cast and when it hits (`forms`).
 */
export interface HeroEffectStyle {
  /** The missile of a ranged basic attack. */
  attack?: ShotPlan;
  /**
   * The shape of the weapon, shown along the swing of a basic attack. It reaches one metre beyond the hand.
   */
  swing?: BufferGeometry;
  /** Colour of the swing. Defaults to the hero's own colour. */
  swingHex?: number;
  /** A missile that a skill shoots in addition to its own. */
  extraShot?: ShotPlan;
  skills: Partial<Readonly<Record<SkillKey, SkillEffectStyle>>>;
}

export interface SkillEffectStyle {
  /** The figure in the skill's ground mark. Defaults to that of the hero's particle style. */
  figure?: MarkFigure;
  /** Its missile. */
  shot?: ShotPlan;
  /** Shows a line of aim from the weapon during the windup. */
  hasSight?: true;
  /** Shown at the caster when the skill is released. */
  release?(moment: Moment): void;
  /** Shown over the area before a delayed hit. */
  beforeHit?(moment: Moment, delaySec: number): void;
  /** Shown when its missile hits a unit. */
  missileHit?(moment: Moment): void;
  /** Shown when it hits, or at the protected ally. */
  strike?(moment: Moment): void;
  /** Shown when it also gives an ally a shield. */
  shieldAlly?(moment: Moment): void;
}

/** A missile: its shape and its trail. */
export interface ShotPlan {
  body: BufferGeometry;
  /** Scale of the shape. Defaults to 1. */
  size?: number;
  /** Rotations about its direction of flight, per second. */
  spin?: number;
  trail: { longM: number; wideM: number };
  /** It stands upright and rotates about its own axis. */
  isStanding?: true;
  /** The shape has the hero's second colour, and only the trail has the first. */
  isAccented?: true;
  /** A colour for the shape that replaces the hero's. */
  bodyHex?: number;
}

/** The data of one cast for its effects. In scene metres; `angle` is in the plane of the map. */
export interface Moment extends Bearer {
  stage: EffectStage;
  heroId: string;
  /** On the ground. */
  at: Vector3;
  /** Where the caster stood. */
  from: Vector3;
  yaw: number;
  angle: number;
  /** The range of the hit. For skills that hit a single unit, the size of a body. */
  radiusM: number;
  colorHex: number;
  accentHex: number;
  /** Red for the viewer's enemies, blue for friends. */
  sideHex: number;
  isUltimate: boolean;
}

/** The caster, or the ally that is shielded. */
export interface Bearer {
  /** The current position, or undefined if the unit is out of sight. */
  follow(): Vector3 | undefined;
  /** Whether it has a shield now. */
  isShielded(): boolean;
  /** Follows the unit outside a match, for effects that are attached to it. */
  body?: Object3D;
}

const FIGURES: ReadonlyMap<string, MarkFigure> = new Map<string, MarkFigure>([
  ['frost', 'frost'],
  ['thunder', 'thunder'],
  ['flame', 'flame'],
  ['ink', 'ink'],
  ['hurricane', 'wind'],
  ['bone', 'bone'],
]);

export function familyFigureOf(heroId: string): MarkFigure {
  return FIGURES.get(getHeroVfxProfile(heroId).morphology) ?? 'sun';
}
