/*
 * Converts client messages to binary frames and frames from the server back to objects. Behind the
 * kind byte, a frame holds either a JSON object or binary fields, which have no names and must
 * therefore be read in the order in which they were written. Fields of welcomes, notices and
 * errors are converted to the expected types, while the larger JSON payloads are passed on as
 * parsed.
 */
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineCommand, DoctrineNotice, DoctrineTeamSnapshot } from '#core/model/doctrine';
import type {
  CombatDebugSubscription,
  FogViewMode,
  KnownHero,
  MatchMeta,
  MatchOverInfo,
  SpectateStart,
  WelcomeMessage,
} from '#shared/transport/battle-transport';
import { WireReader, WireWriter } from '#shared/wire/byte-io';
import { COMMAND_MAX_BYTES, decodeCmdAck, encodeCommandBatch } from '#shared/wire/command-codec';
import type { CmdAck, CommandBatch } from '#shared/wire/command-record';
import { decodeJsonFrame, encodeJsonFrame } from '#shared/wire/json-frame';

/*
 * Messages between client and game server. Each one is a binary socket message whose first byte is its
 * type.
 */

export const BATTLE_WS_PATH = '/ws/battle';

/**
 * These numbers are sent over the connection, so client and server must agree on them. A new
 * message needs an unused one.
 */
export const ClientKind = {
  Hello: 1,
  Load: 2,
  Cmd: 3,
  Ack: 4,
  Ping: 5,
  Vote: 6,
  Chat: 7,
  MinionDoctrine: 8,
  Resync: 9,
  CombatDebug: 10,
} as const;

/**
 * Starts at 64, so no kind of one direction is also a kind of the other.
 */
export const ServerKind = {
  Welcome: 64,
  Frame: 65,
  Pong: 66,
  Notice: 67,
  Over: 68,
  Error: 69,
  CmdAck: 70,
  Chat: 71,
  MinionDoctrineState: 72,
  CombatDebug: 73,
} as const;

/** The client's first message. Fields that do not apply are omitted. */
export interface HelloMessage {
  version: number;
  token: string;
  matchId: string;
  spectate?: true;
  spectateStart?: SpectateStart;
  spectateVision?: FogViewMode;
  spectateResume?: SpectateResume;
  reconnect?: true;
  /**
   * The `sessionEpoch` that a client had which now reconnects by itself. If the player has come from another page
   * since, this one must give way.
   */
  returnsTo?: number;
}

/** The spectator's position before the connection was lost. */
export interface SpectateResume {
  /** Tick of the last frame received. */
  tick?: number;
  paused: boolean;
  rate: number;
}

export type ClientMessage =
  | { t: 'hello'; hello: HelloMessage }
  | { t: 'load'; progress: number }
  /** A batch, or the bytes of an encoded one. */
  | { t: 'cmd'; batch: CommandBatch | Uint8Array }
  | { t: 'ack'; eventSeq: number }
  | { t: 'ping'; clientTimeMs: number }
  | { t: 'vote'; voteKind: number }
  | { t: 'chat'; channel: number; text: string }
  | { t: 'minion_doctrine'; action: DoctrineCommand }
  | { t: 'resync' }
  | { t: 'dev_combat_debug'; subscription: CombatDebugSubscription };

export function encodeClientMessage(message: ClientMessage): Uint8Array<ArrayBuffer> {
  switch (message.t) {
    case 'hello':
      return encodeJsonFrame(ClientKind.Hello, message.hello);
    case 'load': {
      // `|| 0` turns NaN into 0, which `Math.min` and `Math.max` would otherwise pass on. The
      // result is a whole number from 0 to 100.
      const percent = Math.min(100, Math.max(0, Math.round(message.progress) || 0));
      return new Uint8Array([ClientKind.Load, percent]);
    }
    case 'cmd':
      return encodeCommands(message.batch);
    case 'ack':
      // A negative number is sent as 0. Unlike the ping time, the value is not rounded here: 17.9
      // goes out as 17.
      return writerOf(ClientKind.Ack).varint(Math.max(0, message.eventSeq)).bytes();
    case 'ping':
      return writerOf(ClientKind.Ping)
        .varint(Math.max(0, Math.round(message.clientTimeMs)))
        .bytes();
    case 'vote':
      return new Uint8Array([ClientKind.Vote, message.voteKind & 255]);
    case 'chat':
      return writerOf(ClientKind.Chat, 64).u8(message.channel).str(message.text).bytes();
    case 'minion_doctrine':
      return encodeJsonFrame(ClientKind.MinionDoctrine, message.action);
    case 'resync':
      return new Uint8Array([ClientKind.Resync]);
    case 'dev_combat_debug':
      return encodeJsonFrame(ClientKind.CombatDebug, message.subscription);
  }
}

/**
 * Both forms of a batch end up behind the kind byte in a single frame. Bytes that are already
 * encoded are appended as they are.
 */
function encodeCommands(batch: CommandBatch | Uint8Array): Uint8Array<ArrayBuffer> {
  if (batch instanceof Uint8Array)
    return writerOf(ClientKind.Cmd, 1 + batch.length)
      .raw(batch)
      .bytes();
  // The 7 leaves room for the kind and the fields before the first command, for example `03 02
  // 01000000 01` for epoch 2, tick 1 and one command.
  return encodeCommandBatch(batch, writerOf(ClientKind.Cmd, 7 + COMMAND_MAX_BYTES * batch.commands.length));
}

/**
 * Writes the kind at once, so callers append only the body.
 */
function writerOf(kind: number, capacity = 16): WireWriter {
  return new WireWriter(capacity).u8(kind);
}

export interface ChatBroadcast {
  /** `ChatChannel`. */
  channel: number;
  senderId: number;
  senderName: string;
  text: string;
}

/**
 * `events` is null if nothing follows the snapshot, and `detail` is absent if the server sent none
 * or null.
 */
export type ServerMessage =
  | ({ t: 'welcome' } & WelcomeMessage)
  | { t: 'frame'; snapshot: Uint8Array; events: Uint8Array | null }
  | { t: 'pong'; clientTimeMs: number; serverTimeMs: number }
  | { t: 'notice'; code: string; detail?: string }
  | { t: 'over'; over: MatchOverInfo }
  | { t: 'error'; code: string; message: string }
  | { t: 'cmd_ack'; ack: CmdAck }
  | ({ t: 'chat' } & ChatBroadcast)
  | { t: 'minion_doctrine_state'; state: DoctrineTeamSnapshot & { notice?: DoctrineNotice } }
  | { t: 'dev_combat_debug'; payload: CombatDebugPayload };

/** Throws for a malformed message, which the transport then ignores. */
export function decodeServerMessage(bytes: Uint8Array): ServerMessage {
  // Without this check, `bytes[0]` would be undefined in spite of the `!`.
  if (bytes.length === 0) throw new RangeError('空 WS 消息');
  const kind = bytes[0]!;
  switch (kind) {
    case ServerKind.Welcome:
      // The JSON decoder takes the complete frame including its kind, whereas the binary decoders
      // start behind that byte.
      return readWelcome(decodeJsonFrame(bytes));
    case ServerKind.Frame:
      return readFrame(bytes);
    case ServerKind.Pong:
      return readPong(bodyOf(bytes));
    case ServerKind.Notice: {
      const { code, detail } = decodeJsonFrame(bytes);
      const notice = { t: 'notice' as const, code: toText(code) };
      // Leaving `detail` out keeps a missing one distinct from an empty text. A number such as 5
      // becomes '5'.
      return detail === undefined || detail === null ? notice : { ...notice, detail: toText(detail) };
    }
    case ServerKind.Over:
      return { t: 'over', over: decodeJsonFrame(bytes) as unknown as MatchOverInfo };
    case ServerKind.Error: {
      const { code, message } = decodeJsonFrame(bytes);
      return { t: 'error', code: toText(code), message: toText(message) };
    }
    case ServerKind.CmdAck:
      return { t: 'cmd_ack', ack: decodeCmdAck(bytes.subarray(1)) };
    case ServerKind.Chat:
      return readChat(bodyOf(bytes));
    case ServerKind.MinionDoctrineState:
      return { t: 'minion_doctrine_state', state: decodeJsonFrame(bytes) as unknown as DoctrineTeamSnapshot };
    case ServerKind.CombatDebug:
      return { t: 'dev_combat_debug', payload: decodeJsonFrame(bytes) as unknown as CombatDebugPayload };
    default:
      throw new RangeError(`未知服务端消息类型 kind=${kind}`);
  }
}

/**
 * Only the team can make an otherwise readable welcome fail. Missing texts become empty and
 * missing numbers 0, so `{ team: 'red', playerId: 7 }` is accepted, with player '7' and hero
 * entity 0.
 */
function readWelcome(body: Record<string, unknown>): ServerMessage {
  const { team, matchMeta, knownHeroes } = body;
  if (team !== 'red' && team !== 'blue') throw new RangeError(`Welcome 阵营非法：${String(team)}`);
  const welcome: Extract<ServerMessage, { t: 'welcome' }> = {
    t: 'welcome',
    playerId: toText(body.playerId),
    heroEntityId: toNumber(body.heroEntityId),
    team,
    phase: toText(body.phase),
    serverTime: toNumber(body.serverTime),
    sessionEpoch: toNumber(body.sessionEpoch),
  };
  // The optional fields are added only if they were sent; otherwise the object lacks the property.
  if (matchMeta) welcome.matchMeta = matchMeta as MatchMeta;
  if (knownHeroes) welcome.knownHeroes = knownHeroes as KnownHero[];
  return welcome;
}

function readFrame(bytes: Uint8Array): ServerMessage {
  const reader = bodyOf(bytes);
  const length = reader.varint();
  // A length equal to the remaining bytes is valid and leaves no events. `41 05 01` declares five
  // bytes with one left and is refused.
  if (length > reader.remaining) {
    throw new RangeError(`Frame 快照长度越界：声明 ${length}，剩余 ${reader.remaining}`);
  }
  // `slice` copies the bytes, so the message does not depend on the received buffer. The snapshot
  // must be taken first, since the events are whatever remains.
  const snapshot = reader.take(length).slice();
  return { t: 'frame', snapshot, events: reader.eof ? null : reader.take(reader.remaining).slice() };
}

function readPong(reader: WireReader): ServerMessage {
  // Properties are evaluated in the order written here, which must remain the order in the frame:
  // `42 ac02 05` gives client time 300 and server time 5. Swapping them would swap the values.
  const pong = { t: 'pong' as const, clientTimeMs: reader.varint(), serverTimeMs: reader.varint() };
  if (!reader.eof) throw new RangeError('Pong 帧存在冗余尾字节');
  return pong;
}

function readChat(reader: WireReader): ServerMessage {
  const channel = reader.u8();
  if (channel > 2) throw new RangeError(`非法服务端聊天频道 channel=${channel}`);
  // As in the pong, the order of these properties is the order of reading. `47 02 0100 01 41 01
  // 42` is channel 2, sender 1, name 'A' and text 'B'.
  const chat = {
    t: 'chat' as const,
    channel,
    senderId: reader.u16(),
    senderName: reader.str(),
    text: reader.str(),
  };
  // Bytes left over mean that the frame does not have the expected layout, so the whole message is
  // refused.
  if (!reader.eof) throw new RangeError('ChatBroadcast 帧存在冗余尾字节');
  return chat;
}

/**
 * `subarray` shares memory with the received message; nothing is copied here.
 */
function bodyOf(bytes: Uint8Array): WireReader {
  return new WireReader(bytes.subarray(1));
}

/**
 * Only undefined and null become empty; 0 and false are kept as '0' and 'false'.
 */
function toText(value: unknown): string {
  return value === undefined || value === null ? '' : String(value);
}

/**
 * The second fallback replaces NaN, so 'abc' gives 0 while '12' gives 12.
 */
function toNumber(value: unknown): number {
  return Number(value ?? 0) || 0;
}
