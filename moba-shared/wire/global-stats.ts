/*
 * Writes the score bar as eight bytes, or twelve when a spawn time is present, and reads it back.
 * Teams and the surrender state share one byte with a bit that announces the times, and both vote
 * counts share another. The comparison tells whether two sets of values are the same, including
 * missing ones.
 */
import type { WireReader, WireWriter } from '#shared/wire/byte-io';
import { clampU16 } from '#shared/wire/quantizers';

/** The values of the score bar. Turrets and dragons count what each team has destroyed or killed. */
export interface GlobalStats {
  blueKills: number;
  redKills: number;
  blueTowers: number;
  redTowers: number;
  blueDragons: number;
  redDragons: number;
  /** 0 none, 1 blue, 2 red. */
  dragonSoulTeam: number;
  /** 0 none, 1 blue, 2 red. */
  baronTeam: number;
  surrenderActive: boolean;
  surrenderYes: number;
  surrenderNo: number;
  /** Match time of the next spawn in seconds; 0 if none is scheduled. */
  dragonNextSpawnSec?: number;
  baronNextSpawnSec?: number;
}

/**
 * Bit 6 of the flag byte. Bits 4-5 hold the soul team, bits 2-3 the baron team and bit 0 the
 * surrender state: soul 1, baron 2, an active vote and times give 64 + 16 + 8 + 1 = 89.
 */
const HAS_SPAWN_TIMES = 64;

export function writeGlobalStats(writer: WireWriter, stats: GlobalStats): void {
  // One known time is enough to send both; the other then goes out as 0 and is read back as 0, not
  // as missing.
  const hasTimes = stats.dragonNextSpawnSec !== undefined || stats.baronNextSpawnSec !== undefined;
  writer.u8(stats.blueKills).u8(stats.redKills);
  writer.u8(stats.blueTowers).u8(stats.redTowers);
  writer.u8(stats.blueDragons).u8(stats.redDragons);
  writer.u8(
    (hasTimes ? HAS_SPAWN_TIMES : 0) |
      ((stats.dragonSoulTeam & 3) << 4) |
      ((stats.baronTeam & 3) << 2) |
      (stats.surrenderActive ? 1 : 0),
  );
  // Four bits per count, so 4 yes and 1 no give 0x41. A count of 16 would wrap to 0.
  writer.u8(((stats.surrenderYes & 15) << 4) | (stats.surrenderNo & 15));
  if (!hasTimes) return;
  writer.u16(clampU16(stats.dragonNextSpawnSec ?? 0)).u16(clampU16(stats.baronNextSpawnSec ?? 0));
}

export function readGlobalStats(reader: WireReader): GlobalStats {
  // The initialisers run in this order, which must match the order of writing.
  const counters = {
    blueKills: reader.u8(),
    redKills: reader.u8(),
    blueTowers: reader.u8(),
    redTowers: reader.u8(),
    blueDragons: reader.u8(),
    redDragons: reader.u8(),
  };
  const flags = reader.u8();
  const votes = reader.u8();
  const stats: GlobalStats = {
    ...counters,
    dragonSoulTeam: (flags >> 4) & 3,
    baronTeam: (flags >> 2) & 3,
    surrenderActive: (flags & 1) !== 0,
    surrenderYes: votes >> 4,
    surrenderNo: votes & 15,
  };
  if ((flags & HAS_SPAWN_TIMES) !== 0) {
    stats.dragonNextSpawnSec = reader.u16();
    stats.baronNextSpawnSec = reader.u16();
  }
  return stats;
}

export function globalStatsEqual(a: GlobalStats | undefined, b: GlobalStats | undefined): boolean {
  if (a === b) return true;
  if (!a || !b) return false;
  return (
    a.blueKills === b.blueKills &&
    a.redKills === b.redKills &&
    a.blueTowers === b.blueTowers &&
    a.redTowers === b.redTowers &&
    a.blueDragons === b.blueDragons &&
    a.redDragons === b.redDragons &&
    a.dragonSoulTeam === b.dragonSoulTeam &&
    a.baronTeam === b.baronTeam &&
    a.surrenderActive === b.surrenderActive &&
    a.surrenderYes === b.surrenderYes &&
    a.surrenderNo === b.surrenderNo &&
    (a.dragonNextSpawnSec ?? -1) === (b.dragonNextSpawnSec ?? -1) &&
    (a.baronNextSpawnSec ?? -1) === (b.baronNextSpawnSec ?? -1)
  );
}
