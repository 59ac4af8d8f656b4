import type { BufferGeometry, Vector3 } from 'three';
import { getHeroVfxProfile } from '#client/effects/heroes/hero-effect-profiles';
import type { MarkFigure } from '#client/effects/heroes/telling/mark-shader';
import type { EffectStage } from '#client/effects/system/effect-stage';
import type { SkillKey } from '#core/model/basics';

/**
 * How one hero's attack and skills look: one file of `roster/`. Whose a skill is, and where, how large and when it
 * strikes, is read from its rule and shown without a word here. A telling says what it is: by the figure in its mark, by
 * the outline and the trail of its shot (`bodies`), and by what happens as it leaves the hand and as it strikes (`forms`).
 */
export interface HeroTelling {
  /** Of whoever shoots. */
  attack?: ShotPlan;
  /** The weapon's own outline, which sweeps through a blow; it reaches a metre ahead of the hand. */
  swing?: BufferGeometry;
  /** Of the weapon; the hero's own colour when absent. */
  swingHex?: number;
  /** Of a missile that comes on top of a skill's own. */
  extraShot?: ShotPlan;
  skills: Partial<Readonly<Record<SkillKey, SkillTelling>>>;
}

export interface SkillTelling {
  /** What its mark on the ground has in it; the hero's family's when absent. */
  figure?: MarkFigure;
  /** Its missile. */
  shot?: ShotPlan;
  /** A line of aim runs from the weapon while it winds up. */
  hasSight?: true;
  /** As it leaves the hand, at the caster. */
  leave?(moment: Moment): void;
  /** Over the area where it will strike so much later. */
  loom?(moment: Moment, delaySec: number): void;
  /** Its missile has struck somebody. */
  hit?(moment: Moment): void;
  /** When and where it strikes, or at whoever it guards. */
  strike?(moment: Moment): void;
  /** It has given a friend a shield, too. */
  ward?(moment: Moment): void;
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
