import type { CastTargetKind, CmdRejectCode, WireCommandType } from '#shared/wire/wire-enums';

type Kinds = typeof WireCommandType;
type Targets = typeof CastTargetKind;

/** The target of a Cast command. Positions are map units, angles are radians. */
export type WireCastTarget =
  | { kind: Targets['Self'] }
  | { kind: Targets['Unit']; targetId: number }
  | { kind: Targets['Point']; x: number; y: number }
  | { kind: Targets['Direction']; angle: number }
  | { kind: Targets['Vector']; x1: number; y1: number; x2: number; y2: number };

/** An order of the player; the battle client adds the sequence number. */
export type WireOrder =
  | { type: Kinds['Move']; x: number; y: number; flags: number }
  | { type: Kinds['AttackUnit']; targetId: number; flags: number }
  | { type: Kinds['AttackMove']; x: number; y: number; flags: number }
  | { type: Kinds['Stop'] }
  | { type: Kinds['Hold'] }
  | { type: Kinds['Cast']; slot: number; flags: number; target: WireCastTarget }
  | { type: Kinds['LevelUp']; slot: number }
  | { type: Kinds['UseItem']; slot: number }
  /** `itemId` is the item number in the network format. */
  | { type: Kinds['Buy']; itemId: number }
  | { type: Kinds['Sell']; invSlot: number }
  | { type: Kinds['Undo'] }
  | { type: Kinds['Recall'] }
  | { type: Kinds['Ping']; pingType: number; flags: number; x: number; y: number; targetId: number }
  | { type: Kinds['Emote']; emoteId: number }
  | { type: Kinds['BuyWard']; wardKind: number }
  | { type: Kinds['SwapItem']; slotA: number; slotB: number }
  | { type: Kinds['Surrender']; vote: number }
  | { type: Kinds['Activity'] };

/**
 * An order with the sender's sequence number (16 bits), which is repeated in acknowledgements and frames.
 */
export type WireCommand = WireOrder & { seq: number };
export type WireCommandOf<Type extends WireCommandType> = Extract<WireCommand, { type: Type }>;

export interface CommandBatch {
  /** Taken from the last welcome that the sender received. */
  sessionEpoch: number;
  /** The tick in which the match should hear of the commands, by the clock of the sender. */
  clientTick: number;
  /** One to eight commands. */
  commands: WireCommand[];
}

/** Reply to a command. */
export interface CmdAck {
  seq: number;
  code: CmdRejectCode;
  extra: number;
}

export const MoveFlags = { QUEUE: 1, ANALOG: 2 } as const;
export const AttackUnitFlags = { STICKY: 1, NO_CHASE: 2 } as const;
export const AttackMoveFlags = { CHAMPIONS_ONLY: 1, QUEUE: 2, NEAREST_TO_SELF: 4 } as const;
export const CastFlags = { QUICK: 1, SELF_CAST: 2, FLASH_BUFFER: 4 } as const;

/** Used by the surrender command as well as by the vote message. */
export const SurrenderVote = { Against: 0, For: 1 } as const;
/** How long a vote counts. Afterwards, its player may vote again. */
export const SURRENDER_VOTE_HOLDS_SEC = 60;
