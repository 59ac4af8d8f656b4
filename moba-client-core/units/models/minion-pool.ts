import { restartClips } from '#client/units/animation/model-animation';
import { restoreMaterials } from '#client/units/models/material-looks';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const MINION_POOL_LIMIT_PER_KEY = 12;

/** Models of fallen minions, which the next waves wear. */
export class MinionPool {
  private readonly records = new Map<string, UnitVisualRecord[]>();

  /** Answers whether the pool has taken the record. */
  release(record: UnitVisualRecord): boolean {
    if (record.kind !== 'minion' || record.upgradingModel || record.lodSwapPending) return false;
    const key = keyOf(record.assetId, record.team, record.currentLod);
    const kept = this.records.get(key) ?? [];
    if (kept.length >= MINION_POOL_LIMIT_PER_KEY) return false;
    this.records.set(key, kept);
    kept.push(record);
    record.root.removeFromParent();
    record.mixer?.stopAllAction();
    if (record.sheepModel) record.sheepModel.visible = false;
    record.sheepVisible = false;
    record.modelHolder.visible = true;
    return true;
  }

  /** A record that begins anew as the given minion, or null. */
  acquire(stage: UnitStage, unit: InterpolatedUnit, assetId: string): UnitVisualRecord | null {
    const preferred = stage.assets.getPreferredHighLod();
    const lods = preferred === 'lod0' ? ['lod0', 'lod1', 'fallback'] : ['lod1', 'lod0', 'fallback'];
    for (const lod of lods) {
      const record = this.records.get(keyOf(assetId, unit.team, lod))?.pop();
      if (!record) continue;
      record.takeUnit(unit);
      record.modelHolder.position.set(0, 0, 0);
      record.modelHolder.rotation.set(0, 0, 0);
      restoreMaterials(record);
      restartClips(record, unit.alive ? 'idle' : 'death');
      return record;
    }
    return null;
  }

  /** Hands every record to whoever frees it. */
  drain(free: (record: UnitVisualRecord) => void): void {
    for (const kept of this.records.values()) for (const record of kept) free(record);
    this.records.clear();
  }
}

function keyOf(assetId: string, team: string, lod: string): string {
  return `${assetId}:${team}:${lod}`;
}
