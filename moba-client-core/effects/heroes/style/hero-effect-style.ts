import type { BufferGeometry, Vector3 } from 'three';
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
  /** Of whoever shoots. */
  attack?: ShotPlan;
  /** The weapon's own outline, which sweeps through a blow; it reaches a metre ahead of the hand. */
  swing?: BufferGeometry;
  /** Of the weapon; the hero's own colour when absent. */
  swingHex?: number;
  /** Of a missile that comes on top of a skill's own. */
  extraShot?: ShotPlan;
  skills: Partial<Readonly<Record<SkillKey, SkillEffectStyle>>>;
}

export interface SkillEffectStyle {
  /** What its mark on the ground has in it; the hero's family's when absent. */
  figure?: MarkFigure;
  /** Its missile. */
  shot?: ShotPlan;
  /** A line of aim runs from the weapon while it winds up. */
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

/** What flies: a body that is its head, and a trail. */
export interface ShotPlan {
  body: BufferGeometry;
  /** The body's measures times this; 1. */
  size?: number;
  /** How often it turns about its way in a second. */
  spin?: number;
  trail: { longM: number; wideM: number };
  /** It stands upright, and turns about itself. */
  isStanding?: true;
  /** The body has the hero's second colour, and only the trail the first. */
  isAccented?: true;
  /** The body has a colour of its own. */
  bodyHex?: number;
}

/** One moment of a cast. Scene metres; `angle` lies in the map's plane. */
export interface Moment extends Bearer {
  stage: EffectStage;
  heroId: string;
  /** On the ground. */
  at: Vector3;
  /** Where the caster stood. */
  from: Vector3;
  yaw: number;
  angle: number;
  /** How far the blow reaches; of a touch, the size of a body. */
  radiusM: number;
  colorHex: number;
  accentHex: number;
  /** Red for the viewer's enemies, blue for friends. */
  sideHex: number;
  isUltimate: boolean;
}

/** The caster, or the friend that it guards. */
export interface Bearer {
  /** Where it is by now; nothing once it is out of sight. */
  follow(): Vector3 | undefined;
  /** Whether it has a shield now. */
  isShielded(): boolean;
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
