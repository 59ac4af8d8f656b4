/*
 * Works out the pay for one killed mob, grants it, then updates style, sin, quest progress and
 * activity or duel records. Loot is computed before the kill's own style points are added, so
 * these cannot raise it. Every call pays in full, so a death must lead to one call only.
 */
import { regionsByMob, worldRegions } from '#adventure/world/catalog/regions';
import { SECT_RULES } from '#adventure/world/catalog/sects';
import { scoreActivityKill } from '#adventure/world/state/activities/activity-runner';
import { MOB_RANKS, mobRank } from '#adventure/world/state/fight/mob-ranks';
import { addStylePoints } from '#adventure/world/state/fight/style';
import { recordPvpKill } from '#adventure/world/state/progress/duels';
import { recordQuestKill } from '#adventure/world/state/progress/quest-progress';
import { grantReward } from '#adventure/world/state/progress/rewards';
import type { WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

const FREE_PK_LOOT_MULT = 1.35;
const BOSS_DROPS = { demon_core: 2, jade_essence: 2, star_iron: 2 };
/** Killing strong mobs reduces the sin value gained by killing players. */
const ATONEMENT = { fromLevel: 15, sin: 5 };

export function payForKill(state: WorldState, mob: WorldMob): void {
  const { player } = state;
  // The player may have travelled on before the server could report the death.
  const region = regionsByMob.get(mob.id) ?? worldRegions[player.region];
  // Level 1 gives a factor of 1. The sect raises experience, not stones.
  const sectMult = 1 + (state.sect.level - 1) * SECT_RULES.expBonusPerLevel;
  const regionMult = region.pvpRule === 'free_pk' ? FREE_PK_LOOT_MULT : 1;
  const styleMult = 1 + state.style.lootBonusPct / 100;
  // With a reward of 100, a 20% style bonus and a free_pk region, 100 * 1.35 * 1.2 gives 162
  // stones.
  const stones = Math.round(mob.stoneReward * regionMult * styleMult);
  const exp = Math.round(mob.expReward * sectMult * regionMult * styleMult);
  grantReward(state, { stones, exp, materials: mob.isWorldBoss ? BOSS_DROPS : { [mob.dropMaterial]: 1 } });
  addStylePoints(state, MOB_RANKS[mobRank(mob)].killStyle);
  if (player.sinValue > 0 && mob.level >= ATONEMENT.fromLevel)
    player.sinValue = Math.max(0, player.sinValue - ATONEMENT.sin);
  recordQuestKill(state, mob.isWorldBoss, region.id);
  // Scoring runs for every kill. Only when no activity claims it does a mob with a hero model
  // count as a duel won.
  if (!scoreActivityKill(state, mob) && mob.modelId.startsWith('hero_'))
    recordPvpKill(state, mob.stoneReward);
  state.pushEventAbove(mob, 1.8, {
    kind: 'kill',
    value: stones,
    targetId: mob.id,
    color: '#fde047',
    label: `+${stones} 灵石 · +${exp} 修为`,
  });
}
