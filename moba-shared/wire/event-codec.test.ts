/*
 * Pins the exact bytes of event blocks and checks that decoding restores the events. A table pairs
 * one event of every type with the hex expected after the block header; each row is encoded,
 * compared, decoded and encoded again. The remaining tests cover the order of events, the limiting
 * of values, malformed blocks and a negative number. A small helper wraps an event in a record,
 * with number 1 and tick 0 unless told otherwise.
 */
import { describe, expect, it } from 'vitest';
import { decodeEventBlock, encodeEventBlock } from '#shared/wire/event-codec';
import type { WireEvent } from '#shared/wire/event-record';

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
const record = (event: WireEvent, eventSeq = 1, tick = 0) => ({ eventSeq, tick, event });
const EMOTE: WireEvent = { type: 17, senderId: 2, emoteId: 3 };

describe('event blocks', () => {
  // Encoded, x = 100 and y = 3 are 2c01 and 0900, and a quarter turn is 0040.
  const place = { x: 100, y: 3 };
  // Numbers are little-endian: 2c01 is 300, three steps per unit of position, and 0040 is 0x4000,
  // a quarter of 65536.
  const angle = Math.PI / 2;
  // The first byte of the hex is the type. Amounts are varints, so 300 takes two bytes (ac02) and
  // 5 takes one. The signed -150 is mapped to 299 first, which gives ab02.
  it.each<[WireEvent, string]>([
    [
      { type: 0, targetId: 258, sourceId: 1, amount: 300, damageType: 1, flags: 128 },
      '00' + '02010100ac020180',
    ],
    [{ type: 1, targetId: 258, sourceId: 1, amount: 5, damageType: 2 }, '01' + '020101000502'],
    [
      { type: 2, victimId: 4, killerId: 5, multiKill: 2, streak: 3, flags: 65, ...place },
      '02' + '040005000203412c010900',
    ],
    [{ type: 3, victimId: 4, killerId: 5, assistIds: [6, 258] }, '03' + '040005000206000201'],
    [{ type: 4, casterId: 4, skillId: 101, slot: 4, ...place, angle }, '04' + '04006500042c0109000040'],
    [
      {
        type: 5,
        missileId: 7,
        ownerId: 4,
        vfxId: 513,
        ...place,
        angle,
        speed: 1200,
        maxRange: 1150,
        targetId: 17,
      },
      '05' + '07000400' + '01022c0109000040' + 'b0047e041100',
    ],
    [{ type: 6, missileId: 7, targetId: 17, reason: 3, ...place }, '06' + '07001100032c010900'],
    [{ type: 7, wardId: 8, ownerId: 4, wardKind: 1, team: 1, ...place }, '07' + '0800040001012c010900'],
    [{ type: 8, wardId: 8, killerId: 5, reason: 2, gold: 30, ...place }, '08' + '08000500021e2c010900'],
    [{ type: 9, objectiveKind: 3, team: 1, killerId: 5, subKind: 48, ...place }, '09' + '03010500302c010900'],
    [
      { type: 10, towerId: 9, team: 0, killerId: 5, lane: 2, tier: 4, ...place },
      '0a' + '0900000500' + '02042c010900',
    ],
    [{ type: 11, entityId: 4, level: 18 }, '0b' + '040012'],
    [{ type: 12, entityId: 4, amount: -150, reason: 0, ...place }, '0c' + '0400ab02002c010900'],
    [{ type: 13, senderId: 4, pingType: 2, flags: 0, ...place, targetId: 9 }, '0d' + '040002002c0109000900'],
    [{ type: 14, entityId: 4, phase: 2, ...place }, '0e' + '0400022c010900'],
    [{ type: 15, winner: 1, reason: 0, durationDeci: 18000 }, '0f' + '01005046'],
    [{ type: 16, targetId: 4, sourceId: 5, amount: 1, flags: 6 }, '10' + '040005000106'],
    [EMOTE, '11' + '020003'],
  ])('%o', (event, bytes) => {
    // The tick is a signed varint: 5400 is doubled to 10800, which becomes b054.
    const block = encodeEventBlock([record(event, 5, 5400)]);
    // One event, number 5, tick 5400.
    expect(hex(block)).toBe(`0105b054${bytes}`);
    const [decoded] = decodeEventBlock(block);
    // The angle has passed through 16 bits, so it is compared approximately; the other fields must
    // match exactly.
    expect(decoded).toEqual(
      record({ ...event, ...('angle' in event && { angle: expect.closeTo(angle) }) }, 5, 5400),
    );
    // Equal bytes here mean that decoding and encoding again, as joining blocks does, adds no
    // further rounding.
    expect(hex(encodeEventBlock([decoded!]))).toBe(hex(block));
  });

  it('writes events in the order of their numbers and leaves the given list alone', () => {
    // The two records with number 3 keep their given order although the tick falls from 101 to 99,
    // so the tick difference of -2 must be signed.
    const records = [record(EMOTE, 5, 100), record(EMOTE, 3, 101), record(EMOTE, 3, 99)];
    const block = encodeEventBlock(records);
    expect(decodeEventBlock(block).map(({ eventSeq, tick }) => [eventSeq, tick])).toEqual([
      [3, 101],
      [3, 99],
      [5, 100],
    ]);
    expect(records[0]!.eventSeq).toBe(5);
    expect(hex(encodeEventBlock([]))).toBe('00');
  });

  it('limits values to the range of the format', () => {
    // Ids wrap at 16 bits, so 65537 becomes 1, while the duration stops at 65535. Amounts are
    // rounded and stop at 0, and the assist list is cut to what a one-byte count can state.
    const events: WireEvent[] = [
      { type: 0, targetId: 1, sourceId: 65537, amount: 12.5, damageType: 0, flags: 0 },
      { type: 0, targetId: 1, sourceId: 1, amount: -4, damageType: 0, flags: 0 },
      { type: 12, entityId: 1, amount: Number.NaN, reason: 0, x: -5, y: Infinity },
      { type: 15, winner: 0, reason: 0, durationDeci: 70000 },
      { type: 3, victimId: 1, killerId: 0, assistIds: new Array(300).fill(2) },
    ];
    const decoded = decodeEventBlock(encodeEventBlock(events.map((event) => record(event))));
    expect(decoded.map(({ event }) => event)).toEqual([
      { ...events[0], sourceId: 1, amount: 13 },
      { ...events[1], amount: 0 },
      { ...events[2], amount: 0, x: 0, y: 0 },
      { ...events[3], durationDeci: 65535 },
      { ...events[4], assistIds: new Array(255).fill(2) },
    ]);
  });

  // In order: type 18, one past the last known; an emote followed by a spare byte; an amount of
  // 2^56 - 1, printed as the nearest double; and a huge event count with no events behind it,
  // which fails at the first missing byte.
  it.each([
    ['01010012', '未知事件类型 type=18'],
    ['0101001102000300', '事件包存在 1 字节冗余尾部'],
    ['01010000' + '01000200' + 'ffffffffffffff7f' + '0000', '字段 amount 越界：72057594037927940'],
    ['ffffffffffff7f', '包长度不足：需要 1 字节，剩余 0'],
  ])('refuses %s', (bytes, message) => {
    expect(() => decodeEventBlock(Buffer.from(bytes, 'hex'))).toThrow(new RangeError(message));
  });

  it('refuses to number an event below zero', () => {
    expect(() => encodeEventBlock([record(EMOTE, -1)])).toThrow('事件序号非单调：-1 < 0');
  });
});
