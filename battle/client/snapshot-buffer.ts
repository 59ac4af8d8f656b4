import { blankEntity, type WireBuff, type WireEntity } from '#shared/wire/entity-record';
import type { QuantizedEntity } from '#shared/wire/quantized-entity';
import type { SnapshotDecodeState } from '#shared/wire/snapshot-state';

/** The displayed moment lies between two of these frames. */
const SNAPSHOT_BUFFER_SIZE = 10;

/** One frame as the view keeps it. */
export interface BufferedSnapshot {
  /** On the time scale of the match's ticks, or of the replay. */
  serverTimeMs: number;
  serverTick: number;
  matchTimeSec: number;
  /** New whenever the entities change. */
  revision: number;
  /** The first `count` entries of the list are the frame's; the rest waits for larger frames. */
  count: number;
  entities: BufferedEntity[];
}

export interface BufferedEntity extends WireEntity {
  /** Equal signatures and lengths mean equal buff lists. */
  buffsSig: number;
}

/**
 * The latest frames, oldest first. The decoder modifies its entities, so each frame is copied. Copies are
 * reused, so that nothing is allocated during a match.
 */
export class SnapshotBuffer {
  private snapshots: BufferedSnapshot[] = [];
  private readonly spare: BufferedSnapshot[] = [];
  private revisions = 0;

  get length(): number {
    return this.snapshots.length;
  }

  get oldest(): BufferedSnapshot | undefined {
    return this.snapshots[0];
  }

  get newest(): BufferedSnapshot | undefined {
    return this.snapshots[this.snapshots.length - 1];
  }

  at(index: number): BufferedSnapshot | undefined {
    return this.snapshots[index];
  }

  clear(): void {
    while (this.snapshots.length > 0) this.spare.push(this.snapshots.pop()!);
  }

  /** Adds a copy of what the decoder holds; with `replacesNewest` it takes the newest frame's place. */
  store(
    state: SnapshotDecodeState,
    serverTimeMs: number,
    matchTimeSec: number,
    replacesNewest = false,
  ): void {
    const snapshot = replacesNewest && this.newest ? this.newest : this.append();
    if (!replacesNewest) snapshot.serverTimeMs = serverTimeMs;
    snapshot.serverTick = state.lastTick;
    snapshot.matchTimeSec = matchTimeSec;
    snapshot.revision = ++this.revisions;
    copyEntities(snapshot, state);
  }

  /** Returns the frames, so that they can be restored later. */
  take(): BufferedSnapshot[] {
    const taken = this.snapshots;
    this.snapshots = [];
    return taken;
  }

  putBack(snapshots: BufferedSnapshot[]): void {
    this.clear();
    this.snapshots = snapshots;
  }

  private append(): BufferedSnapshot {
    const isFull = this.snapshots.length >= SNAPSHOT_BUFFER_SIZE;
    const snapshot = (isFull ? this.snapshots.shift() : this.spare.pop()) ?? {
      serverTimeMs: 0,
      serverTick: 0,
      matchTimeSec: 0,
      revision: 0,
      count: 0,
      entities: [],
    };
    this.snapshots.push(snapshot);
    return snapshot;
  }
}

/**
 * Index of an entity in the list, or -1. Entities usually keep their position between frames, so the search
 * starts at the expected one.
 */
export function findEntity({ entities, count }: BufferedSnapshot, id: number, expectedAt: number): number {
  for (let index = expectedAt; index < count; index++) if (entities[index]!.id === id) return index;
  const end = Math.min(expectedAt, count);
  for (let index = 0; index < end; index++) if (entities[index]!.id === id) return index;
  return -1;
}

function copyEntities(snapshot: BufferedSnapshot, { entities, quantized }: SnapshotDecodeState): void {
  let count = 0;
  for (const entity of entities.values()) {
    let copy = snapshot.entities[count];
    if (!copy) {
      copy = blankCopy();
      snapshot.entities.push(copy);
    }
    copyEntity(copy, entity, quantized.get(entity.id)!);
    count++;
  }
  snapshot.count = count;
}

/** Written out, because a spread would give each copy an internal layout of its own, which is slow. */
function blankCopy(): BufferedEntity {
  return Object.assign(blankEntity(), { buffsSig: 0 });
}

function copyEntity(copy: BufferedEntity, entity: WireEntity, known: QuantizedEntity): void {
  // Small integers are stored directly in the record, larger numbers as separate objects.
  const buffsSig = known.buffsSig | 0;
  const hasSameBuffs = copy.buffsSig === buffsSig && copy.buffs.length === entity.buffs.length;
  copy.id = entity.id;
  copy.kind = entity.kind;
  copy.team = entity.team;
  copy.subType = entity.subType;
  copy.templateIdx = entity.templateIdx;
  copy.ownerId = entity.ownerId;
  copy.radius = entity.radius;
  copy.alive = entity.alive;
  copy.x = entity.x;
  copy.y = entity.y;
  copy.z = entity.z;
  copy.facing = entity.facing;
  copy.hp = entity.hp;
  copy.maxHp = entity.maxHp;
  copy.mp = entity.mp;
  copy.maxMp = entity.maxMp;
  copy.shield = entity.shield;
  copy.shieldType = entity.shieldType;
  copy.ccFlags = entity.ccFlags;
  copy.animState = entity.animState;
  copy.animRate = entity.animRate;
  copy.level = entity.level;
  copy.kills = entity.kills;
  copy.deaths = entity.deaths;
  copy.assists = entity.assists;
  copy.respawnDeci = entity.respawnDeci;
  copy.gold = entity.gold;
  copy.cs = entity.cs;
  for (let slot = 0; slot < entity.items.length; slot++) copy.items[slot] = entity.items[slot]!;
  copy.castSkillId = entity.castSkillId;
  copy.castRemainDeci = entity.castRemainDeci;
  copy.selfDetail = entity.selfDetail;
  if (!hasSameBuffs) copyBuffs(copy.buffs, entity.buffs);
  copy.buffsSig = buffsSig;
}

function copyBuffs(copies: WireBuff[], buffs: readonly WireBuff[]): void {
  while (copies.length > buffs.length) copies.pop();
  for (let i = 0; i < buffs.length; i++) {
    const { iconId, remDeci, stacks } = buffs[i]!;
    const copy = copies[i];
    if (copy) {
      copy.iconId = iconId;
      copy.remDeci = remDeci;
      copy.stacks = stacks;
    } else copies.push({ iconId, remDeci, stacks });
  }
}
