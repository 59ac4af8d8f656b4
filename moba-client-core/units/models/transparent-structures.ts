/*
 * Decides how much a turret, inhibitor or nexus gives way to a hero standing behind it. The fade
 * state lives on the structure's record as a transparency from 0 to 1, which is eased toward its
 * goal step by step. The opacity is then derived from that value together with the vision fade, so
 * the two effects multiply.
 */
import { easeToward } from '#client/platform/easing';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';
import type { UnitKind } from '#core/model/basics';

const BODIES: Partial<Record<UnitKind, { radiusM: number; heightM: number }>> = {
  turret: { radiusM: 1.7, heightM: 4.6 },
  inhibitor: { radiusM: 1.5, heightM: 3.2 },
  nexus: { radiusM: 2.4, heightM: 6 },
};
/** How much opacity a structure loses while it hides a hero. */
const TRANSPARENT_SHARE = 0.62;
const FADE_RATE = 9;
/**
 * Easing only creeps toward its goal, so the last 0.02 is skipped and the value rests at exactly 0
 * or 1.
 */
const SETTLED = 0.02;

/** Makes a structure transparent while a hero stands behind it. */
export function fadeBeforeHeroes(stage: UnitStage, structure: UnitVisualRecord, dtSec: number): void {
  const body = BODIES[structure.kind];
  if (!body) return;
  const goal = structure.lastState.alive && hidesHero(stage, structure, body) ? 1 : 0;
  const next = easeToward(structure.transparency, goal, FADE_RATE, dtSec);
  structure.transparency = Math.abs(next - goal) < SETTLED ? goal : next;
}

export function opacityOf({ visionAlpha, transparency }: UnitVisualRecord): number {
  // With full vision and transparency 1 this gives 1 - 0.62 = 0.38, and at half vision 0.19.
  return visionAlpha * (1 - TRANSPARENT_SHARE * transparency);
}

function hidesHero(
  { records, sight }: UnitStage,
  structure: UnitVisualRecord,
  body: { radiusM: number; heightM: number },
): boolean {
  if (sight.attentionAt(structure.root.position) !== 'shown') return false;
  for (const { kind, lastState, root } of records.values()) {
    if (kind !== 'hero' || !lastState.alive || !root.visible) continue;
    if (sight.isHiddenBy(root.position, structure.root.position, body)) return true;
  }
  return false;
}
