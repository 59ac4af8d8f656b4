import type { ModelLod } from '#client/assets/asset-catalog';
import { restartClips, stopAllClips } from '#client/units/animation/clip-playback';
import { restoreMaterials } from '#client/units/models/material-looks';
import { showSheep } from '#client/units/models/polymorph';
import type { UnitAssetSpec } from '#client/units/models/unit-asset-ids';
import { hideStatus } from '#client/units/unit-status';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const MINION_POOL_LIMIT_PER_KEY = 12;

/** The order in which models are reused, by the level of detail that the quality setting prefers. */
const LOD_ORDER = { lod0: ['lod0', 'lod1', 'fallback'], lod1: ['lod1', 'lod0', 'fallback'] } as const;

/** Keeps the models of dead minions for the next waves. */
export class MinionPool {
  private readonly records = new Map<string, UnitVisualRecord[]>();

  /** Returns whether the pool has kept the record. */
  release(record: UnitVisualRecord): boolean {
    if (record.kind !== 'minion' || record.upgradingModel || record.lodSwapPending) return false;
    const key = keyOf(record.assetId, record.team, record.currentLod);
    const kept = this.records.get(key) ?? [];
    if (kept.length >= MINION_POOL_LIMIT_PER_KEY) return false;
    this.records.set(key, kept);
    kept.push(record);
    record.root.removeFromParent();
    stopAllClips(record);
    hideStatus(record);
    showSheep(record, false);
    return true;
  }

  /** A record that is reset for the given minion, or null. */
  acquire(unit: InterpolatedUnit, asset: UnitAssetSpec, preferredLod: ModelLod): UnitVisualRecord | null {
    for (const lod of LOD_ORDER[preferredLod]) {
      const record = this.records.get(keyOf(asset.assetId, unit.team, lod))?.pop();
      if (!record) continue;
      record.takeUnit(unit, asset);
      restoreMaterials(record);
      restartClips(record, unit.alive ? 'idle' : 'death');
      return record;
    }
    return null;
  }

  /** Passes all records to `free` and empties the pool. */
  drain(free: (record: UnitVisualRecord) => void): void {
    for (const kept of this.records.values()) for (const record of kept) free(record);
    this.records.clear();
  }
}

function keyOf(assetId: string, team: string, lod: string): string {
  return `${assetId}:${team}:${lod}`;
}
