import { computeDoctrineUnitModifiers } from '#core/lanes/commander/doctrine-model';
import { computeMinionStats, type MinionStatsResult } from '#core/lanes/minion-stats';
import type { PendingMinionSpawn } from '#core/lanes/wave-composition';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { MinionCallbacks } from '#core/model/world-contexts';
import type { NavGrid } from '#core/navigation/nav-grid';

/** Sideways distance between two positions of the formation at the start of a lane. */
const SLOT_SPACING = 26;

/** Before this time, a special minion is weaker in waves that would normally have none. */
const FULL_STRENGTH_SEC = 900;
const SPECIAL = {
  onTurn: { gold: 54, goldPerStep: 2, mostGold: 84, xp: 84 },
  between: { gold: 24, goldPerStep: 1, mostGold: 36, xp: 48, hpShare: 0.7, adShare: 0.8 },
};

/**
 * Spawns all minions that are due, from last to first. The order matters, because it determines unit ids,
 * which decide the side on which minions walk.
 */
export function spawnDueMinions(
  pending: PendingMinionSpawn[],
  map: MapLayout,
  now: number,
  callbacks: MinionCallbacks,
): void {
  for (let i = pending.length - 1; i >= 0; i--) {
    const entry = pending[i]!;
    if (entry.spawnAt > now) continue;
    pending.splice(i, 1);
    const lane = map.lanes[entry.lane];
    if (lane && lane.length > 0) spawnMinion(entry, lane, now, callbacks);
  }
}

function spawnMinion(
  entry: PendingMinionSpawn,
  lane: readonly Vec2[],
  now: number,
  callbacks: MinionCallbacks,
): void {
  const { team, minionType, scaleCount, unitUpgrade, formationSlot } = entry;
  const worth = computeMinionStats(minionType, scaleCount);
  if (!worth) return;
  if (entry.isDoctrineWave) adjustSpecialMinion(entry, worth, now);
  const { x, y } = startPoint(entry, lane, callbacks.navGrid);
  const bonusGold = unitUpgrade ? computeDoctrineUnitModifiers(unitUpgrade).bonusGoldReward : 0;
  const minion = callbacks.spawnMinionUnit({
    team,
    lane: entry.lane,
    minionType,
    x,
    y,
    baseStats: worth.baseStats,
    goldReward: worth.gold + bonusGold,
    xpReward: worth.xp,
    unitUpgrade,
    scaleCount,
  });
  if (minion?.minionData) minion.minionData.formationSlot = formationSlot;
}

/**
 * Lanes with a special minion get it in every wave, but only at full strength and value when a cannon
 * minion would be due.
 */
function adjustSpecialMinion(entry: PendingMinionSpawn, worth: MinionStatsResult, now: number): void {
  const { minionType, scaleCount, isCannonWave } = entry;
  if (minionType !== 'cannon' && minionType !== 'warlord' && minionType !== 'healer') return;
  const { gold, goldPerStep, mostGold, xp } = isCannonWave ? SPECIAL.onTurn : SPECIAL.between;
  worth.gold = Math.min(mostGold, gold + goldPerStep * scaleCount);
  worth.xp = xp;
  if (isCannonWave || minionType === 'healer' || now >= FULL_STRENGTH_SEC) return;
  const { baseStats } = worth;
  baseStats.hp = Math.round(baseStats.hp * SPECIAL.between.hpShare);
  baseStats.ad = Math.round(baseStats.ad * SPECIAL.between.adShare * 10) / 10;
}

function startPoint(entry: PendingMinionSpawn, lane: readonly Vec2[], navGrid: NavGrid | undefined): Vec2 {
  const { team, formationSlot } = entry;
  const isRed = team === 'red';
  const start = lane[isRed ? lane.length - 1 : 0]!;
  const next = lane[isRed ? lane.length - 2 : 1] ?? start;
  const dx = next.x - start.x;
  const dy = next.y - start.y;
  const length = Math.sqrt(dx * dx + dy * dy);
  if (formationSlot === 0 || length <= 1) return start;
  const aside = (formationSlot * SLOT_SPACING) / length;
  const x = start.x - dy * aside;
  const y = start.y + dx * aside;
  return !navGrid || navGrid.isWalkable(x, y, team, true) ? { x, y } : start;
}
