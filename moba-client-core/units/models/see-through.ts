import { easeToward } from '#client/platform/easing';
import type { UnitStage } from '#client/units/unit-stage';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

interface Body {
  radiusM: number;
  heightM: number;
  /** Less than 1 for slender bodies, which would otherwise hardly be seen. */
  transparency?: number;
}

const DRAGON: Body = { radiusM: 1.2, heightM: 5, transparency: 0.6 };

/** Of everything that heroes can disappear behind, by kind or by model. */
const BODIES: ReadonlyMap<string, Body> = new Map([
  ['turret', { radiusM: 1.7, heightM: 5.3 }],
  ['inhibitor', { radiusM: 1.5, heightM: 3.2 }],
  ['nexus', { radiusM: 2.4, heightM: 6 }],
  ['boss_baron', { radiusM: 2.6, heightM: 6.6 }],
  ['drake_fire', DRAGON],
  ['drake_earth', DRAGON],
  ['drake_water', DRAGON],
  ['drake_wind', DRAGON],
  ['drake_thunder', DRAGON],
  ['drake_elder', DRAGON],
]);
/** How much opacity a unit loses while it hides a hero. */
const TRANSPARENT_SHARE = 0.62;
const FADE_RATE = 9;
/** Slower, because a hero who runs along a wall can be hidden and free again several times a second. */
const SHINE_RATE = 3;
const SETTLED = 0.02;

/** Makes a structure, a dragon or the baron transparent while a hero stands behind it. */
export function fadeBeforeHeroes(stage: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  const body = BODIES.get(record.kind) ?? BODIES.get(record.assetId);
  if (!body) return;
  const goal = record.lastState.alive && hidesHero(stage, record, body) ? (body.transparency ?? 1) : 0;
  record.transparency = fade(record.transparency, goal, dtSec);
}

/** Lets a living hero's figure shine through the rock or the trees that hide most of him. */
export function shineThroughScenery({ sight }: UnitStage, record: UnitVisualRecord, dtSec: number): void {
  if (record.kind !== 'hero') return;
  const goal = record.lastState.alive && sight.isBehindScenery(record.root.position) ? 1 : 0;
  record.shine = fade(record.shine, goal, dtSec, SHINE_RATE);
}

export function opacityOf({ visionAlpha, transparency }: UnitVisualRecord): number {
  return visionAlpha * (1 - TRANSPARENT_SHARE * transparency);
}

function fade(share: number, goal: number, dtSec: number, rate = FADE_RATE): number {
  const next = easeToward(share, goal, rate, dtSec);
  return Math.abs(next - goal) < SETTLED ? goal : next;
}

function hidesHero({ records, sight }: UnitStage, { root: hiding }: UnitVisualRecord, body: Body): boolean {
  if (sight.attentionAt(hiding.position) !== 'shown') return false;
  for (const { kind, lastState, root } of records.values()) {
    if (kind !== 'hero' || !lastState.alive || !root.visible) continue;
    if (sight.isHiddenBy(root.position, hiding.position, body)) return true;
  }
  return false;
}
