import { ULTIMATE_LEVEL } from '#core/combat/skill-ranks';
import type { ResourceType, Team, UnitKind } from '#core/model/basics';
import type { TurretTier } from '#core/model/map-layout';
import type { WardKind } from '#core/model/unit';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import type { AnimState } from '#shared/wire/wire-enums';

/**
 * A unit as displayed in one frame. Positions are map units, angles are radians, times are seconds. Records
 * are reused, so copy them to keep them.
 */
export interface InterpolatedUnit {
  id: number;
  kind: UnitKind;
  team: Team;
  heroId?: string;
  skinId?: string;
  name: string;
  /** Variant of the unit: `MinionSubtype`, 1 for a hero's second form, 2 for a training dummy ... */
  subType: number;
  ownerId: number;
  /** Index in the monster or summon templates of `template-visuals`. */
  templateIdx: number;

  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  facing: number;
  radius: number;

  alive: boolean;
  /** False for a unit shown at its last known position. */
  visible: boolean;
  inBush: boolean;

  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  resourceType: ResourceType;
  shield: number;
  shieldType: ViewShieldType;

  /** `WireCcFlags`. */
  ccFlags: number;
  /** The strongest crowd control on a hero. */
  ccDurationSec?: number;
  ccMaxDurationSec?: number;
  animState: AnimState;
  animRate: number;

  level: number;
  kills: number;
  deaths: number;
  assists: number;
  /** 0 while alive. */
  respawnSec: number;
  gold: number;
  cs: number;
  /** Item numbers in the network format, for six inventory slots and the trinket; 0 = empty. */
  items: number[];

  /** Cast slot + 1 while casting (1 to 4: Q to R), or a code for a channel. */
  castSkillId: number;
  castRemainSec: number;
  castMaxSec: number;
  channelKind?: ViewChannelKind;

  // Heroes.
  /** The two summoner spell ids. */
  spells?: string[];
  attackRange?: number;
  formId?: string;
  buffs?: HudBuffEntry[];
  marks?: HudBuffEntry[];
  /** The item that revives its holder recharges. */
  hasSpentRevive?: boolean;
  /** The ultimate cools down or isn't learned; only known of the own team. */
  lacksUltimate?: boolean;
  /** Available for the local hero, and for all heroes when spectating. */
  heroDetail?: HeroDetail;
  /** Totals for the match; only for the free spectator camera. */
  damageToHeroes?: number;
  damageTaken?: number;
  healingDone?: number;

  // Structures.
  turretInvulnerable?: boolean;
  /** The unit it is attacking; 0 for none. */
  turretTargetId?: number;
  turretTier?: TurretTier;
  turretPlates?: number;
  /** 0 to 3; increases with consecutive shots at heroes. */
  turretHeat?: number;

  // Minions.
  minionAggroTargetId?: number;

  // Monsters.
  isEpic?: boolean;
  isLarge?: boolean;
  monsterLeashRadius?: number;
  /** In percent. */
  monsterPatience?: number;
  monsterEngaged?: boolean;
  monsterAggroTargetId?: number;
  monsterResetting?: boolean;
  monsterSoftResetting?: boolean;

  // Wards.
  wardKind?: WardKind;
  wardDisabled?: boolean;
}

/** From 0 to 1. */
export function hpShare({ hp, maxHp }: Pick<InterpolatedUnit, 'hp' | 'maxHp'>): number {
  return hp / Math.max(1, maxHp);
}

/** Whether a hero of the viewer's team can use the ultimate. Only spectators are told its whole cooldown. */
export function isAllyUltimateReady(ally: InterpolatedUnit): boolean {
  const { alive, level, heroDetail: detail, lacksUltimate } = ally;
  const isReady = detail
    ? detail.skillLevels[ULTIMATE_SLOT]! > 0 && detail.cooldownsSec[ULTIMATE_SLOT] === 0
    : !lacksUltimate;
  return alive && level >= ULTIMATE_LEVEL && isReady;
}

export type ViewShieldType = 'none' | 'universal' | 'physical' | 'magic';
export type ViewChannelKind = 'recall' | 'teleport' | 'ability' | 'herald';

/** The details about a hero's skills and stats contained in snapshots. */
export type HeroDetail = SelfHeroHudDetail & { spells?: string[] };
