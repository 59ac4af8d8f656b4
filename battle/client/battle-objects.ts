import { type BufferedSnapshot, findEntity } from '#battle/client/snapshot-buffer';
import { entityToWall, entityToZone } from '#shared/projection/battle-objects';
import type { WallRecord, ZoneRecord } from '#shared/view/battle-objects';
import type { WireEntity } from '#shared/wire/entity-record';
import { EntityKind } from '#shared/wire/wire-enums';

/**
 * Skill areas, scanners and walls of the displayed frame. They use the frame's time, so that an area ends
 * exactly when its hit is shown. Records exist as long as their objects and are updated in place.
 */
export class BattleObjects {
  readonly zones: ZoneRecord[] = [];
  readonly walls: WallRecord[] = [];
  private revision = -1;

  /** Every display frame; most show the same frame again. */
  show(frame: BufferedSnapshot): void {
    if (frame.revision === this.revision) return;
    this.revision = frame.revision;
    dropMissing(this.zones, frame, EntityKind.Zone);
    dropMissing(this.walls, frame, EntityKind.Wall);
    for (let i = 0; i < frame.count; i++) {
      const entity = frame.entities[i]!;
      if (entity.kind === EntityKind.Zone) refresh(this.zones, entity, entityToZone);
      else if (entity.kind === EntityKind.Wall) refresh(this.walls, entity, entityToWall);
    }
  }

  clear(): void {
    this.revision = -1;
    this.zones.length = 0;
    this.walls.length = 0;
  }
}

/** Also removes an object whose id has been reused. */
function dropMissing(records: (ZoneRecord | WallRecord)[], frame: BufferedSnapshot, kind: EntityKind): void {
  for (let i = records.length - 1; i >= 0; i--) {
    const { id, ownerId } = records[i]!;
    const entity = frame.entities[findEntity(frame, id, 0)];
    if (entity?.kind !== kind || entity.ownerId !== ownerId) records.splice(i, 1);
  }
}

function refresh<Kind extends ZoneRecord | WallRecord>(
  records: Kind[],
  entity: WireEntity,
  toRecord: (entity: WireEntity) => Kind,
): void {
  for (let i = 0; i < records.length; i++) {
    const record = records[i]!;
    if (record.id !== entity.id) continue;
    record.x = entity.x;
    record.y = entity.y;
    record.facing = entity.facing;
    record.remainSec = entity.mp / 10;
    record.maxSec = entity.maxMp / 10;
    return;
  }
  records.push(toRecord(entity));
}
