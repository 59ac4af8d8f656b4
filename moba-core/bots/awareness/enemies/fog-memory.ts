import type { Vec2 } from '#core/model/basics';

/** When and where a bot last noticed an enemy hero. */
export interface FogMemoryEntry extends Vec2 {
  unitId: number;
  vx: number;
  vy: number;
  hp: number;
  seenAt: number;
}

/** By the enemy's unit id; an entry is kept until the next sighting. */
export type FogMemory = ReadonlyMap<number, FogMemoryEntry>;
