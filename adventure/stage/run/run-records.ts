import type { PveCc } from '#adventure/common/pve-records';
import type { ComboCast } from '#adventure/stage/catalog/combo-lessons';
import type { StageEnemySpec } from '#adventure/stage/catalog/stage-records';
import type { SkillKey } from '#core/model/basics';
import type { ScenePoint } from '#core/sessions/arena-scene';

/* Who stands in the arena. Metres and seconds; a facing f points along (sin f, cos f). */

/** For heroes with full rules, this is a copy of the sandbox's hero, except for `damageTaken` and `kills`. */
export interface StageRunPlayer extends ScenePoint {
  heroId: string;
  gold: number;
  xp: number;
  /** Total experience required for the next level; 0 at the maximum level. */
  nextXp: number;
  mp: number;
  maxMp: number;
  items: (string | null)[];
  itemCooldowns: number[];
  inShopZone: boolean;
  canUndo: boolean;
  recalling: boolean;
  /** Why the last shop or item order was refused. */
  shopMessageZh: string;
  level: number;
  skillRanks: Record<SkillKey, number>;
  skillPoints: number;
  spells: string[];
  spellCooldowns: number[];
  smiteCharges: number;
  isRanged: boolean;
  facing: number;
  hp: number;
  maxHp: number;
  shield: number;
  ad: number;
  speed: number;
  attackRange: number;
  attackCooldown: number;
  dodgeCooldown: number;
  invulnTimer: number;
  stunTimer: number;
  lifesteal: number;
  cdr: number;
  cooldowns: Record<SkillKey, number>;
  damageTaken: number;
  /** Every completed segment of a drill counts as a kill. */
  kills: number;
}

export interface StageEnemy
  extends ScenePoint,
    Pick<
      StageEnemySpec,
      'kind' | 'name' | 'nameEn' | 'modelId' | 'modelScale' | 'color' | 'speed' | 'range' | 'radius'
    > {
  id: string;
  facing: number;
  hp: number;
  maxHp: number;
  ad: number;
  attackCooldown: number;
  specialCooldown: number;
  stunTimer: number;
  slowTimer: number;
  knockupTimer: number;
  /** Remaining time of extra damage after charging into a pillar. */
  vulnerableTimer: number;
  isBoss: boolean;
  alive: boolean;
}

export interface StageAlly extends ScenePoint {
  id: string;
  name: string;
  heroId: string;
  facing: number;
  hp: number;
  maxHp: number;
  ad: number;
  attackRange: number;
  attackCooldown: number;
  skillCooldown: number;
  stunTimer: number;
  alive: boolean;
}

/** The object to protect in an escort stage. */
export interface StageCauldron extends ScenePoint {
  hp: number;
  maxHp: number;
  radius: number;
}

/** A cast or auto attack of a hero's trial. */
export interface TrialCast extends ComboCast {
  tick: number;
  wave: number;
  /** Ticks since its wave began. */
  waveTick: number;
  /** One entry for each hit. */
  hitIds: string[];
}

/** A hit before armour and shields are applied. */
export interface StageHit {
  damage: number;
  cc?: PveCc;
  ccDuration?: number;
}

/** An enemy that ran into a pillar takes this much more damage. */
export const PILLAR_VULNERABILITY = 0.35;
