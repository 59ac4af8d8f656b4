import { DOCTRINE_LIMITS, getDoctrineTierInfo, totalStatPoints } from '#core/lanes/commander/doctrine-model';
import type { LaneId } from '#core/model/basics';
import type {
  DoctrineAction,
  DoctrineMinionType,
  DoctrineStat,
  DoctrineTeamState,
  DoctrineUnitUpgrade,
} from '#core/model/doctrine';
import type { DoctrineNoticeContext } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/** A team's spirit essence: income, purchases, and the notices about both. */

/** Returns the amount actually added; essence has an upper limit. */
export function addEssence(state: DoctrineTeamState, amount: number): number {
  if (!(amount > 0)) return 0;
  const before = state.spiritEssence;
  state.spiritEssence = Math.min(DOCTRINE_LIMITS.maxEssence, Math.round(before + amount));
  if (state.spiritEssence !== before) state.revision++;
  return state.spiritEssence - before;
}

/** Price of the type's next tier; infinite at the highest one. */
export function nextTierCost({ tier }: DoctrineUnitUpgrade): number {
  return tier < DOCTRINE_LIMITS.maxTier ? getDoctrineTierInfo(tier + 1).essenceCost : Infinity;
}

/** The caller has checked the tier and the price. */
export function buyTier(state: DoctrineTeamState, type: DoctrineMinionType): void {
  const unit = state.units[type];
  state.spiritEssence -= nextTierCost(unit);
  unit.tier++;
  state.revision++;
}

export function hasFreeStatPoint({ tier, stats }: DoctrineUnitUpgrade): boolean {
  return totalStatPoints(stats) < getDoctrineTierInfo(tier).maxStatPoints;
}

/** The caller has checked the rank, the tier's cap and the price. */
export function buyStatRank(state: DoctrineTeamState, type: DoctrineMinionType, stat: DoctrineStat): void {
  state.spiritEssence -= DOCTRINE_LIMITS.statRankCost;
  state.units[type].stats[stat]++;
  state.revision++;
}

export interface Announcement {
  lane?: LaneId;
  action: DoctrineAction;
  summary: string;
}

/** Stores the text for the panel and sends it to everyone. */
export function announce(
  state: DoctrineTeamState,
  hero: Unit,
  { lane, action, summary }: Announcement,
  context: DoctrineNoticeContext,
): void {
  state.lastSummary = summary;
  state.lastUpdatedAt = context.timeSec;
  state.lastActorName = hero.name;
  context.onNotice({
    team: state.team,
    actorId: hero.id,
    actorName: hero.name,
    lane: lane ?? 'all',
    action,
    summary,
    nextWaveSec: Math.ceil(Math.max(0, context.nextWaveInSec)),
  });
}
