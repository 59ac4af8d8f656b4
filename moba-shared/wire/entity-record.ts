import type { SelfDetail } from '#shared/wire/self-detail';
import type { AnimState, EntityKind, ShieldType, WireTeam } from '#shared/wire/wire-enums';

/**
 * One unit or battle object of a snapshot frame, as producers give it and as the decoder rebuilds it.
 * Some kinds put values of their own into the general fields: see `packed-status` for structures and
 * monsters, `template-ids` for templates.
 */
export interface WireEntity {
  /** Unsigned 16-bit. */
  id: number;
  kind: EntityKind;
  team: WireTeam;
  /** Variant within the kind, 0 to 63. */
  subType: number;
  /** Template within the kind. */
  templateIdx: number;
  /** A related entity: owner, or the current target of turrets, monsters and minions. 0 for none. */
  ownerId: number;
  /** Map units, at most 255; a quarter of the size for zones and walls. */
  radius: number;
  alive: boolean;
  x: number;
  y: number;
  z: number;
  /** Radians. */
  facing: number;
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  shield: number;
  shieldType: ShieldType;
  /** `WireCcFlags`, unsigned. */
  ccFlags: number;
  animState: AnimState;
  /** 1 = normal speed. */
  animRate: number;
  level: number;
  kills: number;
  deaths: number;
  assists: number;
  /** Tenths of a second until respawn. */
  respawnDeci: number;
  /** 0 for receivers from whom it is hidden. */
  gold: number;
  cs: number;
  /** Wire item indexes of six inventory slots and the trinket; 0 = empty. */
  items: number[];
  /** 0 idle, cast slot + 1 while casting, or a channel word (`channelCastSkillId`). */
  castSkillId: number;
  castRemainDeci: number;
  buffs: WireBuff[];
  /** What only the owning player and spectators see. */
  selfDetail?: SelfDetail;
}

/** A status icon. What the two bytes mean depends on the range of `iconId` (see `buff-icons`). */
export interface WireBuff {
  iconId: number;
  remDeci: number;
  stacks: number;
}

export const WIRE_ITEM_SLOTS = 7;
