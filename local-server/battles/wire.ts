/*
 * Translates between bytes and typed messages, where the first byte of a client's message names
 * its kind. Most kinds with a body are read in binary, while the hello and the minion doctrine
 * carry JSON, which is checked against a schema before anybody sees it. Replies are likewise
 * packed in binary or written as JSON, depending on their type. Nothing is kept between calls.
 */
import * as v from 'valibot';
import {
  ClientKind,
  type ClientMessage,
  ServerKind,
  type ServerMessage,
} from '#shared/transport/battle-messages';
import { type ChatMessage, MAX_CHAT_LENGTH } from '#shared/transport/battle-transport';
import { WireReader, WireWriter } from '#shared/wire/byte-io';
import { decodeCommandBatch, encodeCmdAck } from '#shared/wire/command-codec';
import type { CommandBatch } from '#shared/wire/command-record';
import { decodeJsonFrame, encodeJsonFrame } from '#shared/wire/json-frame';
import { ChatChannel } from '#shared/wire/wire-enums';
import { ID, text, wholeNumber } from '../frame/shapes';
import { withoutTricks } from '../frame/shown-text';

/* Reads clients' messages and writes the server's messages of the battle socket. */

export const FOG_VIEW = v.picklist(['all', 'blue', 'red']);

/**
 * Fields not listed here are dropped, and a wrong type throws. The flags that allow just `true`
 * are either set or absent: `spectate: false` is refused.
 */
const HELLO = v.object({
  version: v.number(),
  token: text(4096),
  matchId: text(64),
  spectate: v.optional(v.literal(true)),
  spectateStart: v.optional(v.picklist(['start', 'live'])),
  spectateVision: v.optional(FOG_VIEW),
  spectateResume: v.optional(
    v.object({ tick: v.optional(wholeNumber()), paused: v.boolean(), rate: v.number() }),
  ),
  reconnect: v.optional(v.literal(true)),
  returnsTo: v.optional(wholeNumber()),
});

const DOCTRINE_COMMAND = v.object({
  kind: ID,
  unitType: v.optional(ID),
  stat: v.optional(ID),
  lane: v.optional(ID),
  composition: v.optional(v.object({ melee: wholeNumber(), ranged: wholeNumber(), mage: wholeNumber() })),
  specialUnit: v.optional(text(64)),
  open: v.optional(v.boolean()),
});

export type Received = Exclude<ClientMessage, { t: 'cmd' }> | { t: 'cmd'; batch: CommandBatch };
/**
 * Without the debug data, so that code which tries to send it does not compile.
 */
export type Sent = Exclude<ServerMessage, { t: 'dev_combat_debug' }>;

/** Throws an error for invalid messages. */
export function decodeClientMessage(bytes: Uint8Array): Received {
  // Reading the kind moves the reader on to the body. The JSON decoder gets the whole message
  // instead, with its kind, and the command decoder a view that starts after the first byte.
  const reader = new WireReader(bytes);
  const kind = reader.u8();
  switch (kind) {
    case ClientKind.Hello:
      return { t: 'hello', hello: v.parse(HELLO, decodeJsonFrame(bytes)) };
    case ClientKind.Load:
      return { t: 'load', progress: reader.u8() };
    case ClientKind.Cmd:
      return { t: 'cmd', batch: decodeCommandBatch(bytes.subarray(1)) };
    case ClientKind.Ack:
      return { t: 'ack', eventSeq: reader.varint() };
    case ClientKind.Ping:
      return { t: 'ping', clientTimeMs: reader.varint() };
    case ClientKind.Vote:
      return { t: 'vote', voteKind: reader.u8() };
    case ClientKind.Chat:
      // Cut last, so that the limit applies to the text that is passed on. Longer messages are
      // shortened, not refused.
      return { t: 'chat', channel: reader.u8(), text: withoutTricks(reader.str()).slice(0, MAX_CHAT_LENGTH) };
    case ClientKind.MinionDoctrine:
      return { t: 'minion_doctrine', action: v.parse(DOCTRINE_COMMAND, decodeJsonFrame(bytes)) };
    case ClientKind.Resync:
      return { t: 'resync' };
    case ClientKind.CombatDebug:
      // Not supported, because the data would reveal what a team cannot see; the content is ignored.
      return { t: 'dev_combat_debug', subscription: {} };
    default:
      throw new RangeError(`Unknown client message, kind=${kind}`);
  }
}

export function encodeServerMessage(message: Sent): Uint8Array {
  switch (message.t) {
    case 'frame': {
      const { snapshot, events } = message;
      const writer = new WireWriter(6 + snapshot.length + (events?.length ?? 0));
      // Only the snapshot is preceded by its length. The events take up the rest of the message,
      // so a reader knows where they start, and that there are none if nothing follows.
      writer.u8(ServerKind.Frame).varint(snapshot.length).raw(snapshot);
      return (events ? writer.raw(events) : writer).bytes();
    }
    case 'pong':
      return writerOf(ServerKind.Pong).varint(message.clientTimeMs).varint(message.serverTimeMs).bytes();
    case 'cmd_ack': {
      const writer = writerOf(ServerKind.CmdAck);
      encodeCmdAck(writer, message.ack);
      return writer.bytes();
    }
    case 'chat': {
      const { channel, senderId, senderName, text } = message;
      return writerOf(ServerKind.Chat).u8(channel).u16(senderId).str(senderName).str(text).bytes();
    }
    case 'over':
      return encodeJsonFrame(ServerKind.Over, message.over);
    case 'minion_doctrine_state':
      return encodeJsonFrame(ServerKind.MinionDoctrineState, message.state);
    default: {
      // Reached by welcome, notice and error. The type becomes the kind and is left out of the
      // body. A new message type needs either its own case or an entry in `PLAIN_KINDS`.
      const { t, ...body } = message;
      return encodeJsonFrame(PLAIN_KINDS[t], body);
    }
  }
}

/**
 * Replaces the name of the channel by its number on the wire; the other fields are passed on as
 * they are.
 */
export function chatMessage({ channel, ...line }: ChatMessage): Sent {
  return { t: 'chat', channel: CHANNELS[channel], ...line };
}

const PLAIN_KINDS = { welcome: ServerKind.Welcome, notice: ServerKind.Notice, error: ServerKind.Error };
const CHANNELS = { team: ChatChannel.Team, all: ChatChannel.All, system: ChatChannel.System };

function writerOf(kind: number): WireWriter {
  return new WireWriter(24).u8(kind);
}
