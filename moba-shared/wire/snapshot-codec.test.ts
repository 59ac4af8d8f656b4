/*
 * Tests snapshot frames from the exact bytes up to the recovery from lost and broken frames. Most
 * tests use `stream`, which joins an encoder's state to a decoder's: `send` passes a frame
 * straight through, while separate calls of `encode` and `decode` let a test drop or damage one.
 * Ticks and states carry over within a test, so the order of its calls matters.
 */
import { describe, expect, it } from 'vitest';
import { blankEntity, type WireEntity } from '#shared/wire/entity-record';
import { createFogGrid } from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import type { SelfDetail } from '#shared/wire/self-detail';
import {
  decodeSnapshotFrame,
  encodeSnapshotFrame,
  SnapshotBaselineMismatchError,
  type SnapshotFrameInput,
} from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState, createSnapshotEncodeState } from '#shared/wire/snapshot-state';
import { EntityKind, WireTeam } from '#shared/wire/wire-enums';

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

/**
 * Holds different values in most fields, so that swapped fields show up in the bytes.
 */
const DETAIL: SelfDetail = {
  skillLevels: [5, 3, 1, 2],
  cooldownsDeci: [0, 200, 15],
  skillPoints: 1,
  ad: 120,
  ap: 0,
  armor: 300,
  mr: 50,
  asCenti: 125,
  ms: 385,
  critPct: 25,
  cdrPct: 40,
  attackRange: 550,
  rangeType: 1,
  undoDepth: 2,
  wardCount: 3,
};

/**
 * 300 kills exceed one byte on purpose; the test of all fields expects what is left of them.
 */
const STATS: GlobalStats = {
  blueKills: 300,
  redKills: 2,
  blueTowers: 1,
  redTowers: 0,
  blueDragons: 3,
  redDragons: 1,
  dragonSoulTeam: 1,
  baronTeam: 2,
  surrenderActive: true,
  surrenderYes: 3,
  surrenderNo: 1,
};

/** A sender and its receiver. The sender remembers what the receiver should have. */
function stream(view: Partial<SnapshotFrameInput> = {}) {
  const sent = createSnapshotEncodeState();
  const held = createSnapshotDecodeState();
  // Advances the sender's state even if the frame is never decoded, which is how tests lose a
  // frame. Options in `more` override those of the whole stream.
  const encode = (serverTick: number, entities: WireEntity[], more: Partial<SnapshotFrameInput> = {}) =>
    encodeSnapshotFrame({ serverTick, ackCmdSeq: 5, matchTimeDeci: 100, entities, ...view, ...more }, sent);
  const decode = (frame: Uint8Array) => decodeSnapshotFrame(frame, held);
  return {
    sent,
    held,
    encode,
    decode,
    send: (...args: Parameters<typeof encode>) => decode(encode(...args)),
  };
}

const minion = (changes: Partial<WireEntity> = {}): WireEntity => ({
  ...blankEntity(),
  id: 1234,
  kind: EntityKind.Minion,
  team: WireTeam.Red,
  subType: 1,
  radius: 48,
  x: 3000,
  y: 4500,
  hp: 300,
  maxHp: 300,
  ...changes,
});
/**
 * Every hero has gold and details, so a test can tell when they were withheld.
 */
const hero = (id: number, team: WireTeam): WireEntity => ({
  ...blankEntity(),
  id,
  team,
  maxHp: 600,
  gold: 500,
  selfDetail: DETAIL,
});

describe('snapshot frames', () => {
  // Command number 5 and match time 100 as 16-bit numbers with the low byte first, then a zero
  // byte.
  const HEAD = '05006400' + '00';

  it('sends a new entity whole, then only what changed, then nothing', () => {
    const { encode } = stream();
    const full = encode(300, [minion()]);
    // The mask 8f04 is 527, the smallest for a new entity. The x of 3000 is sent as 9000 thirds,
    // bytes 2823.
    expect(hex(full)).toBe(`2c01000001${HEAD}01d204234100000000308f042823bc34002c012c01`);
    const delta = encode(301, [minion({ x: 3010, hp: 280 })]);
    // Mask 09 means X and HP. Both follow as signed differences in zigzag form: +30 thirds is 3c,
    // -20 hit points is 27.
    expect(hex(delta)).toBe(`2d0100000001${HEAD}01d20422093c27`);
    // 3010.1 rounds to the same third as 3010, so no entity is listed.
    expect(hex(encode(302, [minion({ x: 3010.1, hp: 280 })]))).toBe(`2e0100000001${HEAD}00`);
  });

  it('writes every field where it belongs', () => {
    // Each value differs from its default, which sets all 18 bits of the mask (ffff0f), and can be
    // encoded without loss, so the decoded entity must be equal.
    const everything = minion({
      z: -1,
      facing: Math.PI,
      animState: 3,
      animRate: 1.5,
      mp: 10,
      maxMp: 20,
      shield: 30,
      shieldType: 3,
      ccFlags: 2147483649,
      level: 7,
      kills: 1,
      deaths: 2,
      assists: 3,
      respawnDeci: 40,
      gold: 300,
      cs: 50,
      items: [0, 9, 0, 0, 0, 0, 258],
      castSkillId: 4176,
      castRemainDeci: 60,
      buffs: [{ iconId: 60005, remDeci: 12, stacks: 15 }],
      selfDetail: DETAIL,
    });
    const { encode, decode, held } = stream();
    const frame = encode(300, [everything], { globalStats: { ...STATS, dragonNextSpawnSec: 90 } });
    expect(hex(frame)).toBe(
      `2c01000005${HEAD}01` +
        'd204' +
        '33' +
        '4100000000' +
        '30' +
        'ffff0f' + // id, head, identity, mask
        '2823bc34' +
        '80' +
        '2c01' +
        '0360' +
        '0a00' +
        '1e0003' +
        '01000080' +
        '05' + // position to height
        '2c01' +
        '1400' +
        '07' +
        '010203' +
        '2800' +
        'ac023200' + // maxima to gold
        '4209000201' +
        '50103c' +
        '0165ea0c0f' + // items, cast, buffs
        '05030102' +
        '0300c8010f' +
        '01' +
        '7800' +
        '0000' +
        '2c01' +
        '3200' +
        '7d00' +
        '8101' +
        '1928' +
        '2602' +
        '93' +
        '2c02010003015931' +
        '5a000000',
    );
    decode(frame);
    expect(held.entities.get(1234)).toEqual(everything);
    // The kill counter keeps its low byte, 300 - 256 = 44, and the spawn time that was left out
    // arrives as 0.
    expect(held.globalStats).toEqual({
      ...STATS,
      blueKills: 44,
      dragonNextSpawnSec: 90,
      baronNextSpawnSec: 0,
    });
  });

  it('tells removed, new and changed entities apart', () => {
    const { send, held } = stream();
    send(1, [minion(), minion({ id: 2 }), minion({ id: 3 })]);
    // Id 2 is missing, 3 has a new owner and therefore a new identity, and 4 is unknown to the
    // receiver.
    const frame = send(2, [minion({ hp: 1 }), minion({ id: 3, ownerId: 9 }), minion({ id: 4 })]);
    expect(frame.removedIds).toEqual([2]);
    expect(frame.addedEntities.map(({ id }) => id)).toEqual([4]);
    // A new target makes the sender transmit the whole entity again, but the receiver already had it.
    expect(frame.updatedEntities.map(({ id }) => id)).toEqual([1234, 3]);
    expect(held.entities.get(3)!.ownerId).toBe(9);
    // 1234 still exists but is not visible, and 3 is gone; the receiver is told to remove both
    // alike.
    const hidden = send(3, [minion(), minion({ id: 4 })], { visibleIds: new Set([4]) });
    expect(hidden.removedIds).toEqual([1234, 3]);
    // A full frame replaces everything held, so it lists no removals although entity 4 disappears.
    expect(send(4, [], { forceFull: true }).removedIds).toEqual([]);
    expect(held.entities.size).toBe(0);
  });

  it('hides gold and details of the other side', () => {
    const { send, held } = stream({ viewerTeam: WireTeam.Blue, viewerHeroId: 1 });
    const heroes = [hero(1, WireTeam.Blue), hero(2, WireTeam.Blue), hero(3, WireTeam.Red)];
    send(1, heroes);
    expect([...held.entities.values()].map(({ gold }) => gold)).toEqual([500, 500, 0]);
    // Details reach only the viewer's own hero, whereas gold is also shown for the teammate.
    expect([...held.entities.values()].map(({ selfDetail }) => !!selfDetail)).toEqual([true, false, false]);
    for (const each of heroes) each.selfDetail = { ...DETAIL, ad: 121 };
    // The details of all three changed, but only the hero whose details are sent counts as
    // updated.
    expect(send(2, heroes).updatedEntities.map(({ id }) => id)).toEqual([1]);
    expect(held.entities.get(1)!.selfDetail!.ad).toBe(121);
  });

  it('sends fog and counters only when they change', () => {
    const { send, held, sent } = stream();
    const fogGrid = createFogGrid().fill(3);
    expect(send(1, [], { fogGrid, globalStats: STATS }).fogUpdated).toBe(true);
    // An empty full frame at tick 1 can be a baseline like any other.
    const same = send(2, [], { fogGrid, globalStats: { ...STATS } });
    // The counters were passed as a new object with equal content, so content decides, not
    // identity.
    expect([same.fogUpdated, same.globalStats]).toEqual([false, undefined]);
    fogGrid[5] = 7;
    expect(send(3, [], { fogGrid, fogVersion: 1 }).fogUpdated).toBe(true);
    expect(held.fogGrid).toEqual(fogGrid);
    expect(held.globalStats!.redKills).toBe(2);
    fogGrid[5] = 8;
    // The grid has changed but its version has not, and the version decides. Whoever edits the
    // grid must raise it.
    expect(send(4, [], { fogGrid, fogVersion: 1 }).fogUpdated).toBe(false);
    expect(send(5, [], { fogGrid, fogVersion: 2 }).fogUpdated).toBe(true);
    expect(sent.lastTick).toBe(5);
  });

  it('carries more entities than its scratch lists begin with', () => {
    const { send, held } = stream();
    const crowd = Array.from({ length: 5000 }, (_, id) => minion({ id }));
    send(1, [minion()]);
    // Id 1234 is already held from the first frame and falls within the crowd, so one fewer is
    // new.
    expect(send(2, crowd).addedEntities.length).toBe(4999);
    expect(held.entities.size).toBe(5000);
  });

  it('refuses more entities than any match has', () => {
    // The ids still fit in 16 bits, so it is the number of entities that is refused.
    const crowd = Array.from({ length: 65_000 }, (_, id) => minion({ id }));
    expect(() => stream().send(1, crowd)).toThrow(RangeError);
  });

  it('survives values that are no numbers', () => {
    const { send, held } = stream();
    const broken = { ...hero(1, WireTeam.Blue), x: Number.NaN, hp: Infinity, gold: Number.NaN, animRate: -1 };
    broken.selfDetail = { ...DETAIL, cooldownsDeci: [Infinity, Number.NaN, -5] };
    send(1, [broken]);
    expect(held.entities.get(1)).toMatchObject({ x: 0, hp: 0, gold: 0, animRate: 0 });
    // Invalid cooldowns turn into 0 but keep their places, so the others do not move to a
    // different slot.
    expect(held.entities.get(1)!.selfDetail!.cooldownsDeci).toEqual([0, 0, 0]);
  });
});

describe('lost and broken frames', () => {
  it('accepts no delta frame but the next', () => {
    const { send, encode, decode, held } = stream();
    send(10, [minion()]);
    // This frame is never decoded. The sender now assumes tick 11, while the receiver stays at 10.
    encode(11, [minion({ hp: 5 })]);
    const late = encode(12, [minion({ hp: 6 })]);
    const error = catchError(() => decode(late));
    expect(error).toBeInstanceOf(SnapshotBaselineMismatchError);
    expect(error).toMatchObject({ expectedTick: 10, receivedTick: 11 });
    // The mismatch is found before any entity is touched.
    expect(held.entities.get(1234)!.hp).toBe(300);
    send(13, [minion({ hp: 7 })], { forceFull: true });
    // A delta may have the same tick as the full frame it builds on.
    expect(send(13, [minion({ hp: 8 })]).baseTick).toBe(13);
  });

  it('accepts nothing but a full frame after a frame that failed halfway, even at the same tick', () => {
    const { send, encode, decode, held } = stream();
    send(10, [minion(), minion({ id: 2 })]);
    // Without its last byte the frame fails at the second entity, when the first has already been
    // read.
    const broken = encode(10, [minion({ hp: 5 }), minion({ id: 2, hp: 5 })]).slice(0, -1);
    expect(() => decode(broken)).toThrow('包长度不足：需要 1 字节，剩余 0');
    // Its base tick 10 equals the last tick held, so comparing ticks alone would accept it. The
    // failed frame must have made the state unusable.
    const next = encode(10, [minion({ hp: 6 })]);
    expect(() => decode(next)).toThrow(SnapshotBaselineMismatchError);
    send(11, [minion({ hp: 7 })], { forceFull: true });
    send(12, [minion({ hp: 8 })]);
    expect([...held.entities.values()]).toEqual([minion({ hp: 8 })]);
  });

  it('sends a full frame after one that could not be encoded', () => {
    const { send, encode, held } = stream();
    send(1, [minion(), minion({ id: 2 })]);
    // A fog grid of the wrong size makes encoding fail. The sender cannot know what the receiver
    // has, so the next frame is full without `forceFull`.
    expect(() => encode(2, [minion({ hp: 5 })], { fogGrid: new Uint8Array(3) })).toThrow('收到 3');
    expect(send(3, [minion({ hp: 5 })]).isFull).toBe(true);
    expect([...held.entities.values()]).toEqual([minion({ hp: 5 })]);
    expect(() => encode(2, [])).toThrow('增量帧 serverTick(2) 小于 baseTick(3)');
  });

  // In order: a delta without a state to apply it to, a full frame with one byte too many, and a
  // full frame that refers to entity 77 (4d00) without introducing it.
  it.each([
    ['2c010000' + '00' + '01' + '05006400' + '00' + '00', '解码增量快照帧必须提供 SnapshotDecodeState'],
    ['2c010000' + '01' + '05006400' + '00' + '00' + 'ff', '快照帧存在 1 字节冗余尾部'],
    ['2c010000' + '01' + '05006400' + '00' + '01' + '4d00' + '20' + '00', '增量快照引用了未登记的实体 id=77'],
  ])('refuses %s', (bytes, message) => {
    expect(() => decodeSnapshotFrame(Buffer.from(bytes, 'hex'))).toThrow(message);
  });
});

/**
 * Returns the error so that its class and its properties can be checked separately. If nothing is
 * thrown the result is undefined, and those checks fail.
 */
function catchError(act: () => void): unknown {
  try {
    act();
  } catch (error) {
    return error;
  }
  return undefined;
}
