import { findFigureMaterials, poseFigure } from '#client/assets/fallback/figure-material';
import { disposeObjectResources } from '#client/render/object-resources';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import { WireCcFlags } from '#shared/wire/wire-enums';

const SHEEP_ASSET = 'polymorph_sheep';
const GAIT = { phase: 0, stride: 0, time: 0, raise: 0 };

/** Shows a sheep in place of whoever is one for the moment. */
export function updatePolymorph(stage: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  const { ccFlags, alive, vx, vy } = record.lastState;
  const isSheep = alive && (ccFlags & WireCcFlags.POLYMORPH) !== 0;
  if (isSheep !== record.sheepVisible) {
    record.sheepVisible = isSheep;
    if (isSheep && !record.sheepModel) {
      record.sheepModel = stage.assets.createSyncFallbackInstance(SHEEP_ASSET, { kind: 'sheep' }).root;
      record.sheepFigure = findFigureMaterials(record.sheepModel);
      record.root.add(record.sheepModel);
    }
    if (record.sheepModel) record.sheepModel.visible = isSheep;
    record.modelHolder.visible = !isSheep;
  }
  if (!isSheep) return;
  const speed = Math.sqrt(vx * vx + vy * vy);
  record.procPhase += dtSec * (speed > 18 ? 12 : 0);
  GAIT.phase = record.procPhase;
  GAIT.stride = speed > 18 ? 0.8 : 0;
  GAIT.time = record.clothSec;
  poseFigure(record.sheepFigure, GAIT);
  record.sheepModel!.position.y = speed > 18 ? 0.12 * Math.abs(Math.sin(record.procPhase)) : 0;
}

export function disposePolymorph({ sheepModel }: UnitVisualRecord): void {
  if (!sheepModel) return;
  sheepModel.removeFromParent();
  disposeObjectResources(sheepModel);
}
