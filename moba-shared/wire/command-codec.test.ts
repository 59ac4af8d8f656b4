/*
 * Fixes the command format byte by byte. The first table sends one command per row through
 * encoding, decoding, a second encoding and translation into a core order, and compares the bytes
 * with hand-written hex. The second table feeds malformed batches to the decoder and expects a
 * particular error message for each. The last test does the same job for acknowledgements,
 * including the short form without the optional number.
 */
import { describe, expect, it } from 'vitest';
import { translateV4ToCoreCommand } from '#shared/projection/unit-commands';
import { WireWriter } from '#shared/wire/byte-io';
import {
  decodeCmdAck,
  decodeCommandBatch,
  encodeCmdAck,
  encodeCommandBatch,
} from '#shared/wire/command-codec';
import type { WireCommand } from '#shared/wire/command-record';
import { itemIdToWireIndex } from '#shared/wire/id-tables';

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
const batchOf = (...commands: WireCommand[]) => ({ sessionEpoch: 1, clientTick: 300, commands });
/**
 * The header that `batchOf` leads to for a single command: epoch 01, tick 300 (0x12c) as the four
 * bytes 2c 01 00 00, then the count 01. The tables append only the bytes of the command itself.
 */
const HEAD = '012c01000001';

describe('command batches', () => {
  // The expected Buy bytes below put 00 in the high byte, so that row holds only while this index
  // is below 256.
  const boots = itemIdToWireIndex('i_boot_tabi')!;
  // Each row holds a command, its bytes after the header, and the core order without `seq`.
  // Positions travel in thirds of a unit: 14870 becomes 44610 (0xae42, written 42ae), and 100.2
  // becomes 301, which is read back as 301 / 3. The Stop row uses sequence number 65543 to show
  // that only the low 16 bits are sent, which leaves 7.
  it.each<[WireCommand, string, object | undefined]>([
    [
      { type: 1, seq: 7, x: 14870, y: 100.2, flags: 2 },
      '01070042ae2d0102',
      { type: 'Move', x: 14870, y: 301 / 3, queue: false, analog: true },
    ],
    [
      { type: 2, seq: 7, targetId: 513, flags: 3 },
      '020700010203',
      { type: 'AttackUnit', targetId: 513, sticky: true, noChase: true },
    ],
    [
      { type: 3, seq: 7, x: 3, y: 6, flags: 5 },
      '0307000900120005',
      { type: 'AttackMove', x: 3, y: 6, championsOnly: true, queue: false, nearestToSelf: true },
    ],
    [{ type: 4, seq: 65543 }, '040700', { type: 'Stop' }],
    [{ type: 5, seq: 7 }, '050700', { type: 'Hold' }],
    [
      { type: 6, seq: 7, slot: 5, flags: 1, target: { kind: 0 } },
      '060700050100',
      { type: 'Cast', slot: 5, targetKind: 'none', quick: true, selfCast: false, flashBuffer: false },
    ],
    [
      { type: 6, seq: 7, slot: 0, flags: 0, target: { kind: 1, targetId: 9 } },
      '0607000000010900',
      {
        type: 'Cast',
        slot: 0,
        targetKind: 'unit',
        targetId: 9,
        quick: false,
        selfCast: false,
        flashBuffer: false,
      },
    ],
    [
      { type: 6, seq: 7, slot: 12, flags: 2, target: { kind: 2, x: 1, y: 2 } },
      '0607000c020203000600',
      {
        type: 'Cast',
        slot: 12,
        targetKind: 'point',
        x: 1,
        y: 2,
        quick: false,
        selfCast: true,
        flashBuffer: false,
      },
    ],
    [
      { type: 6, seq: 7, slot: 1, flags: 4, target: { kind: 3, angle: -Math.PI / 2 } },
      '06070001040300c0',
      {
        type: 'Cast',
        slot: 1,
        targetKind: 'direction',
        angle: 1.5 * Math.PI,
        quick: false,
        selfCast: false,
        flashBuffer: true,
      },
    ],
    [
      { type: 6, seq: 7, slot: 2, flags: 0, target: { kind: 4, x1: 1, y1: 2, x2: 3, y2: 4 } },
      '06070002000403000600' + '09000c00',
      {
        type: 'Cast',
        slot: 2,
        targetKind: 'vector',
        x: 1,
        y: 2,
        x2: 3,
        y2: 4,
        quick: false,
        selfCast: false,
        flashBuffer: false,
      },
    ],
    [{ type: 7, seq: 7, slot: 3 }, '07070003', { type: 'LevelUp', slot: 3 }],
    [{ type: 8, seq: 7, slot: 6 }, '08070006', { type: 'UseItem', slot: 6 }],
    [
      { type: 9, seq: 7, itemId: boots },
      `090700${boots.toString(16).padStart(2, '0')}00`,
      { type: 'Buy', itemId: 'i_boot_tabi' },
    ],
    [{ type: 9, seq: 7, itemId: 60000 }, '09070060ea', undefined],
    [{ type: 10, seq: 7, invSlot: 2 }, '0a070002', { type: 'Sell', invSlot: 2 }],
    [{ type: 11, seq: 7 }, '0b0700', { type: 'Undo' }],
    [{ type: 12, seq: 7 }, '0c0700', { type: 'Recall' }],
    [
      { type: 13, seq: 7, pingType: 8, flags: 0, x: 1, y: 2, targetId: 0 },
      '0d07000800030006000000',
      { type: 'Ping', pingType: 8, x: 1, y: 2 },
    ],
    [{ type: 14, seq: 7, emoteId: 4 }, '0e070004', { type: 'Emote', emoteId: 4 }],
    [{ type: 15, seq: 7, wardKind: 3 }, '0f070003', { type: 'BuyWard', kind: 3 }],
    [{ type: 16, seq: 7, slotA: 1, slotB: 5 }, '1007000105', { type: 'SwapItem', a: 1, b: 5 }],
    [{ type: 17, seq: 7, vote: 1 }, '11070001', undefined],
    [{ type: 18, seq: 7 }, '120700', { type: 'Activity' }],
  ])('%o', (command, bytes, order) => {
    const encoded = encodeCommandBatch(batchOf(command));
    expect(hex(encoded)).toBe(HEAD + bytes);
    const decoded = decodeCommandBatch(encoded);
    // The second encoding is compared as bytes, not as objects, because rounding changes the
    // values: 100.2 is decoded as 301 / 3, and an angle of -π/2 as 1.5π. Values that have been
    // rounded once must encode to the same bytes again.
    expect(hex(encodeCommandBatch(decoded))).toBe(HEAD + bytes);
    // Rows with `undefined` decode normally but have no core order: the unknown item 60000 and the
    // surrender vote. For the others, `seq` is added here, so that the table needs no copy of it.
    expect(translateV4ToCoreCommand(decoded.commands[0]!)).toEqual(order && { ...order, seq: 7 });
  });

  // The rows cover the count on both sides of its range (0 and 9), a surplus byte, an unknown
  // command type, values just above their limits, and a Move that ends after its x coordinate.
  // Each input breaks one rule only, so that the expected message shows which check refused it.
  it.each([
    ['012c010000' + '00', '批量指令数越界：0'],
    ['012c010000' + '09', '批量指令数越界：9'],
    [`${HEAD}04070000`, '批量指令包存在 1 字节冗余尾部'],
    [`${HEAD}130700`, '未知指令类型 cmdType=0x13'],
    [`${HEAD}060700050105`, '未知施法目标类型 kind=5'],
    [`${HEAD}0d070009`, '非法信号类型 pingType=9'],
    [`${HEAD}0f070004`, '非法守卫购买类型 wardKind=4'],
    [`${HEAD}11070002`, '非法投降投票值 vote=2'],
    [`${HEAD}0107000900`, '包长度不足：需要 2 字节，剩余 0'],
  ])('refuses %s', (bytes, message) => {
    expect(() => decodeCommandBatch(Buffer.from(bytes, 'hex'))).toThrow(new RangeError(message));
  });
});

it('carries acknowledgements', () => {
  const ack = { seq: 65535, code: 14, extra: 300 } as const;
  const writer = new WireWriter();
  encodeCmdAck(writer, ack);
  // 300 takes two varint bytes: the low seven bits are 44, which with the continuation bit give
  // ac, and the remaining 2 follows as 02.
  expect(hex(writer.bytes())).toBe('ffff0eac02');
  expect(decodeCmdAck(writer.bytes())).toEqual(ack);
  // Three bytes are a complete acknowledgement; the missing number is read as 0.
  expect(decodeCmdAck(new Uint8Array([1, 0, 3]))).toEqual({ seq: 1, code: 3, extra: 0 });
});
