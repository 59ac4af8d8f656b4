import type { SelfDetail } from '#shared/wire/self-detail';
import type { AnimState, EntityKind, ShieldType, WireTeam } from '#shared/wire/wire-enums';

/**
 * A unit or battle object in a snapshot frame. Some kinds use general fields for special values: see
 * `packed-status` for structures and monsters, `template-ids` for templates.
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
  /** A related entity: the owner, or the target of a turret, monster or minion. 0 for none. */
  ownerId: number;
  /** Map units, at most 255; for zones and walls, a quarter of the actual size. */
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
  /** 0 if hidden from the receiver. */
  gold: number;
  cs: number;
  /** Item numbers for six inventory slots and the trinket; 0 = empty. */
  items: number[];
  /** 0 idle, cast slot + 1 while casting, or a code for a channel (`channelCastSkillId`). */
  castSkillId: number;
  castRemainDeci: number;
  buffs: WireBuff[];
  /** Only sent to the owning player and spectators. */
  selfDetail?: SelfDetail;
}

/** A status icon. The meaning of the two bytes depends on the range of `iconId` (see `id-tables`). */
export interface WireBuff {
  iconId: number;
  remDeci: number;
  stacks: number;
}

export const WIRE_ITEM_SLOTS = 7;

/** An entity with default values, which are not sent. */
export function blankEntity(): WireEntity {
  return {
    id: 0,
    kind: 0,
    team: 0,
    subType: 0,
    templateIdx: 0,
    ownerId: 0,
    radius: 0,
    alive: true,
    x: 0,
    y: 0,
    z: 0,
    facing: 0,
    hp: 0,
    maxHp: 0,
    mp: 0,
    maxMp: 0,
    shield: 0,
    shieldType: 0,
    ccFlags: 0,
    animState: 0,
    animRate: 1,
    level: 0,
    kills: 0,
    deaths: 0,
    assists: 0,
    respawnDeci: 0,
    gold: 0,
    cs: 0,
    items: [0, 0, 0, 0, 0, 0, 0],
    castSkillId: 0,
    castRemainDeci: 0,
    buffs: [],
    selfDetail: undefined,
  };
}
