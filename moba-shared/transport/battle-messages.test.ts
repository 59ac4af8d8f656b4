/*
 * Fixes the bytes of the client messages and the objects that server messages are decoded to,
 * including the errors for malformed ones. Frames are written as hex or built with
 * `encodeJsonFrame`, and the first byte is the message's kind.
 */
import { describe, expect, it } from 'vitest';
import {
  type ClientMessage,
  decodeServerMessage,
  encodeClientMessage,
} from '#shared/transport/battle-messages';
import { encodeJsonFrame } from '#shared/wire/json-frame';

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
const bytesOf = (text: string) => new Uint8Array(Buffer.from(text, 'hex'));

describe('client messages', () => {
  // Numbers are adjusted, not refused: progress 99.6 is sent as 100 (0x64), and vote 257 keeps
  // only its low byte, 1. The ping time 299.6 is rounded to 300, whose varint is `ac 02`: 44 with
  // the continuation bit, then 2 * 128.
  it.each<[ClientMessage, string]>([
    [{ t: 'load', progress: 99.6 }, '0264'],
    [{ t: 'load', progress: -3 }, '0200'],
    [
      { t: 'cmd', batch: { sessionEpoch: 2, clientTick: 1, commands: [{ type: 4, seq: 7 }] } },
      '03020100000001040700',
    ],
    [{ t: 'cmd', batch: new Uint8Array([2, 1]) }, '030201'],
    [{ t: 'ack', eventSeq: 17.9 }, '0411'],
    [{ t: 'ping', clientTimeMs: 299.6 }, '05ac02'],
    [{ t: 'vote', voteKind: 257 }, '0601'],
    [{ t: 'chat', channel: 1, text: '龙A' }, '070104e9be9941'],
    [{ t: 'resync' }, '09'],
    [{ t: 'dev_combat_debug', subscription: { enabled: true } }, `0a${hex(Buffer.from('{"enabled":true}'))}`],
  ])('%o', (message, bytes) => {
    expect(hex(encodeClientMessage(message))).toBe(bytes);
  });
});

describe('server messages', () => {
  // In `41 02 0102 03`, the length 2 covers the snapshot and the remaining byte is the events.
  // With nothing left, as in `41 00`, events are null and not an empty array.
  it.each([
    [
      encodeJsonFrame(64, { team: 'red', playerId: 7 }),
      {
        t: 'welcome',
        playerId: '7',
        heroEntityId: 0,
        team: 'red',
        phase: '',
        serverTime: 0,
        sessionEpoch: 0,
      },
    ],
    [bytesOf('4100'), { t: 'frame', snapshot: new Uint8Array(), events: null }],
    [bytesOf('4102010203'), { t: 'frame', snapshot: bytesOf('0102'), events: bytesOf('03') }],
    [bytesOf('42ac0205'), { t: 'pong', clientTimeMs: 300, serverTimeMs: 5 }],
    [
      encodeJsonFrame(67, { code: 'spectate_vision', detail: 5 }),
      { t: 'notice', code: 'spectate_vision', detail: '5' },
    ],
    [encodeJsonFrame(67, { detail: null }), { t: 'notice', code: '' }],
    [encodeJsonFrame(68, { winner: 'red' }), { t: 'over', over: { winner: 'red' } }],
    [encodeJsonFrame(69, { code: 'replaced' }), { t: 'error', code: 'replaced', message: '' }],
    [bytesOf('460700030c'), { t: 'cmd_ack', ack: { seq: 7, code: 3, extra: 12 } }],
    [bytesOf('4702010001410142'), { t: 'chat', channel: 2, senderId: 1, senderName: 'A', text: 'B' }],
  ])('%o', (bytes, message) => {
    expect(decodeServerMessage(bytes)).toEqual(message);
  });

  // A string given to `toThrow` needs to be only a part of the error's message, so `JSON` is
  // enough for the unclosed object `7b`. Channel 3 is refused before the missing sender is read.
  it.each([
    ['', '空 WS 消息'],
    ['05', '未知服务端消息类型 kind=5'],
    ['41', '包长度不足：需要 1 字节，剩余 0'],
    ['410501', 'Frame 快照长度越界：声明 5，剩余 1'],
    ['42010203', 'Pong 帧存在冗余尾字节'],
    ['4703', '非法服务端聊天频道 channel=3'],
    ['4700010001410142ff', 'ChatBroadcast 帧存在冗余尾字节'],
    [hex(encodeJsonFrame(64, [])), 'JSON 载荷必须是对象'],
    [hex(encodeJsonFrame(64, { team: 'neutral' })), 'Welcome 阵营非法：neutral'],
    ['43c3', 'UTF-8 文本无效：第 0 字节 0xc3'],
    ['437b', 'JSON'],
  ])('refuses %s', (bytes, message) => {
    expect(() => decodeServerMessage(bytesOf(bytes))).toThrow(message);
  });
});
