import type { SkillKey } from '#core/model/basics';
/**
 * Slots of a "Cast" order: 0-3 are Q, W, E, R; 4 and 5 the summoner spells; 6-11 the actives of item slots
 * 0-5; 12 the trinket.
 */
export const SkillSlotIndex: Readonly<Record<SkillKey, number>> = { Q: 0, W: 1, E: 2, R: 3 };
export const ULTIMATE_SLOT = SkillSlotIndex.R;
export const FIRST_SPELL_SLOT = 4;
export const FIRST_ITEM_SLOT = 6;
export const TRINKET_SLOT = 12;

/** What "BuyWard" buys, by its kind. */
export const WARD_ITEMS: readonly string[] = ['c_vward', 't_yellow', 't_red', 't_blue'];

/** Possible values of `pingType`, counted from 1. */
export const PingKind = {
  normal: 1,
  danger: 2,
  missing: 3,
  onMyWay: 4,
  assist: 5,
  retreat: 6,
  attack: 7,
  rally: 8,
} as const;
export const PING_KINDS = Object.keys(PingKind).length;

export type CastAimKind = 'none' | 'unit' | 'point' | 'direction' | 'vector';

export interface CastCommand {
  type: 'Cast';
  seq?: number;
  slot: number;
  targetKind: CastAimKind;
  targetId?: number;
  x?: number;
  y?: number;
  angle?: number;
  x2?: number;
  y2?: number;
  quick?: boolean;
  selfCast?: boolean;
  flashBuffer?: boolean;
}

export interface MoveCommand {
  type: 'Move';
  seq?: number;
  x: number;
  y: number;
  /** Walk there after the current movement instead of replacing it. */
  queue?: boolean;
  /** Joystick movement: the point is a fixed distance ahead. */
  analog?: boolean;
}

export interface AttackUnitCommand {
  type: 'AttackUnit';
  seq?: number;
  targetId: number;
  sticky?: boolean;
  /** Attack without following the target. */
  noChase?: boolean;
  /** The order has waited for the end of a skill. Its target may have gone out of sight meanwhile. */
  hasWaited?: boolean;
}

export interface AttackMoveCommand {
  type: 'AttackMove';
  seq?: number;
  x: number;
  y: number;
  championsOnly?: boolean;
  queue?: boolean;
  nearestToSelf?: boolean;
}

export interface UseItemCommand {
  type: 'UseItem';
  seq?: number;
  slot: number;
  x?: number;
  y?: number;
  targetId?: number;
}

/** One order to one unit, from a player, a bot or a session. */
export type UnitCommand =
  | MoveCommand
  | AttackUnitCommand
  | AttackMoveCommand
  | CastCommand
  | UseItemCommand
  | { type: 'Stop' | 'Hold' | 'Undo' | 'Recall' | 'Activity'; seq?: number }
  | { type: 'LevelUp'; seq?: number; slot: number }
  | { type: 'Buy'; seq?: number; itemId: string }
  | { type: 'Sell'; seq?: number; invSlot: number }
  | { type: 'Ping'; seq?: number; pingType: number; x: number; y: number; targetId?: number }
  | { type: 'Emote'; seq?: number; emoteId: number }
  | { type: 'BuyWard'; seq?: number; kind: number }
  | { type: 'SwapItem'; seq?: number; a: number; b: number };

export type UnitCommandType = UnitCommand['type'];

export type CommandCode =
  | 'OK'
  | 'E_NO_TARGET'
  | 'E_NOT_VISIBLE'
  | 'E_OUT_OF_RANGE'
  | 'E_DEAD'
  | 'E_STATE'
  | 'E_COOLDOWN'
  | 'E_NO_RESOURCE'
  | 'E_NOT_LEARNED'
  | 'E_NO_POINTS'
  | 'E_NOT_IN_SHOP'
  | 'E_NO_GOLD'
  | 'E_INV_FULL'
  | 'E_NOT_OWNED'
  | 'E_UNDO_EMPTY'
  | 'E_WARD_LIMIT'
  | 'E_FORBIDDEN_MODE'
  | 'E_PING_LIMIT'
  | 'E_BAD_ARG';

export interface CommandResult {
  ok: boolean;
  code: CommandCode;
  /** Shown instead of the generic reason. */
  message?: string;
}

/** An order that is kept until the unit can carry it out. */
export interface BufferedCommand {
  cmd: UnitCommand;
  expireAt: number;
  /** The latest order since then to go, attack, stop or recall, unless the player has let his joystick go after it. */
  next?: UnitCommand;
}

/** A cast that starts when its target is in range. */
export interface PendingCast {
  cmd: CastCommand | UseItemCommand;
  targetId: number;
  castRange: number;
  expireAt: number;
}
