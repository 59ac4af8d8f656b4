import { regionsByMob, worldRegions } from '#adventure/world/catalog/regions';
import { SECT_RULES } from '#adventure/world/catalog/sects';
import { scoreActivityHit, scoreActivityKill } from '#adventure/world/state/activities/activity-runner';
import { ACTIVITY_MOB, MOB_RANKS, mobRank } from '#adventure/world/state/fight/mob-ranks';
import { addStylePoints } from '#adventure/world/state/fight/style';
import { recordPvpKill } from '#adventure/world/state/progress/duels';
import { recordDrillAction } from '#adventure/world/state/progress/quest-drill';
import { recordQuestKill } from '#adventure/world/state/progress/quest-progress';
import { grantReward } from '#adventure/world/state/progress/rewards';
import type { WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

const HIT_STYLE = { plain: 16, critical: 26 };
const FREE_PK_LOOT_MULT = 1.35;
/** Killing strong mobs reduces the sin value gained by killing players. */
const ATONEMENT = { fromLevel: 15, sin: 5 };

export function damageMob(state: WorldState, mob: WorldMob, amount: number, isCrit = false): void {
  if (!mob.alive || !(amount > 0)) return;
  const lost = mob.isTrainingDummy ? amount : Math.min(mob.hp, amount);
  mob.hp = mob.isTrainingDummy && mob.hp - lost <= 1 ? mob.maxHp : mob.hp - lost;
  if (isServersMob(state, mob)) mob.hp = Math.max(1, mob.hp);
  state.style.comboHits++;
  addStylePoints(state, isCrit ? HIT_STYLE.critical : HIT_STYLE.plain);
  scoreActivityHit(state, mob, lost);
  state.pushEventAbove(mob, 1.4 * mob.radius + 0.8, {
    kind: isCrit ? 'crit' : 'damage',
    color: isCrit ? '#fde047' : '#fb923c',
    value: lost,
    targetId: mob.id,
    sourceId: state.player.id,
  });
  if (mob.isWorldBoss) creditBossDamage(state, lost);
  state.struckMobs.add(mob.id);
  if (mob.hp <= 0) killMob(state, mob);
}

/** Whether this device only predicts the mob's health. Its death is reported by the server, once. */
function isServersMob({ onlineAuthoritative, isReferee }: WorldState, mob: WorldMob): boolean {
  return onlineAuthoritative && !isReferee && !mob.activityTag && !mob.isDuelist;
}

function creditBossDamage({ player, bossDamage }: WorldState, lost: number): void {
  const damage = (bossDamage.get(player.id)?.damage ?? 0) + lost;
  bossDamage.set(player.id, { playerId: player.id, playerName: player.name, damage });
}

function killMob(state: WorldState, mob: WorldMob): void {
  mob.alive = false;
  mob.respawnTimer = (mob.activityTag ? ACTIVITY_MOB : MOB_RANKS[mobRank(mob)]).respawnSec;
  state.struckMobs.delete(mob.id);
  // Each player is paid on the own device.
  if (mob.isDuelist || state.isReferee) return;
  if (mob.life !== undefined) state.paidLives.add(mob.life);
  if (state.activeQuestDrill) recordDrillAction(state, mob.isWorldBoss ? 'boss' : 'kill');
  else payForKill(state, mob);
}

export function payForKill(state: WorldState, mob: WorldMob): void {
  const { player } = state;
  // The player may have travelled on before the server could report the death.
  const region = regionsByMob.get(mob.id) ?? worldRegions[player.region];
  const sectMult = 1 + (state.sect.level - 1) * SECT_RULES.expBonusPerLevel;
  const regionMult = region.pvpRule === 'free_pk' ? FREE_PK_LOOT_MULT : 1;
  const styleMult = 1 + state.style.lootBonusPct / 100;
  const stones = Math.round(mob.stoneReward * regionMult * styleMult);
  const exp = Math.round(mob.expReward * sectMult * regionMult * styleMult);
  grantReward(state, { stones, exp, materials: mob.drops });
  addStylePoints(state, MOB_RANKS[mobRank(mob)].killStyle);
  if (player.sinValue > 0 && mob.level >= ATONEMENT.fromLevel)
    player.sinValue = Math.max(0, player.sinValue - ATONEMENT.sin);
  recordQuestKill(state, mob.isWorldBoss, region.id);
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
