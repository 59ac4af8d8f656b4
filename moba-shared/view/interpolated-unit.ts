import type { ResourceType, Team, UnitKind } from '#core/model/basics';
import type { TurretTier, WardKind } from '#core/model/unit';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import type { AnimState } from '#shared/wire/wire-enums';

/**
 * One unit as the battle client presents it for one display frame. Positions are map units, angles
 * radians, times seconds. Records are reused between frames: whoever keeps one copies it.
 */
export interface InterpolatedUnit {
  id: number;
  kind: UnitKind;
  team: Team;
  heroId?: string;
  skinId?: string;
  name: string;
  /** Variant within the kind: `MinionSubtype`, a hero's second form 1, a training dummy 2 ... */
  subType: number;
  ownerId: number;
  /** Index into the monster or summon templates of `template-visuals`. */
  templateIdx: number;

  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  facing: number;
  radius: number;

  alive: boolean;
  /** False for a unit that is only remembered. */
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
  /** 0 when alive. */
  respawnSec: number;
  gold: number;
  cs: number;
  /** Wire item indexes of six inventory slots and the trinket; 0 = empty. */
  items: number[];

  /** Cast slot + 1 while casting (1 to 4: Q to R), or a channel word. */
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
  /** The local hero's, and every hero's when spectating. */
  heroDetail?: HeroDetail;
  /** Totals of the match; only in the HUD snapshots of the free spectator camera. */
  damageToHeroes?: number;
  damageTaken?: number;
  healingDone?: number;

  // Structures.
  turretInvulnerable?: boolean;
  /** The unit it shoots; 0 for none. */
  turretTargetId?: number;
  turretTier?: TurretTier;
  turretPlates?: number;
  /** 0 to 3; rises with successive shots at heroes. */
  turretHeat?: number;

  // Minions.
  minionAggroTargetId?: number;

  // Monsters.
  isEpic?: boolean;
  isLarge?: boolean;
  monsterLeashRadius?: number;
  /** Percent. */
  monsterPatience?: number;
  monsterEngaged?: boolean;
  monsterAggroTargetId?: number;
  monsterResetting?: boolean;
  monsterSoftResetting?: boolean;

  // Wards.
  wardKind?: WardKind;
  wardDisabled?: boolean;
}

export type ViewShieldType = 'none' | 'universal' | 'physical' | 'magic';
export type ViewChannelKind = 'recall' | 'teleport' | 'ability' | 'herald';

/** What snapshots tell of a hero's skills and stats. */
export type HeroDetail = SelfHeroHudDetail & { spells?: string[] };
