/*
 * Takes health from a mob for one hit and settles what follows: style, activity score, the
 * floating number, boss credit and, at zero health, death and pay. The health is settled first,
 * because later steps use the amount actually lost. The kill comes last, as it marks the mob dead
 * and removes it from the struck mobs.
 */
import { scoreActivityHit } from '#adventure/world/state/activities/activity-runner';
import { payForKill } from '#adventure/world/state/fight/kill-pay';
import { ACTIVITY_MOB, MOB_RANKS, mobRank } from '#adventure/world/state/fight/mob-ranks';
import { addStylePoints } from '#adventure/world/state/fight/style';
import { recordDrillAction } from '#adventure/world/state/progress/quest-drill';
import type { WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

const HIT_STYLE = { plain: 16, critical: 26 };

export function damageMob(state: WorldState, mob: WorldMob, amount: number, isCrit = false): void {
  if (!mob.alive || !(amount > 0)) return;
  // A mob with 30 health hit for 50 loses 30, so overkill earns no score or boss credit.
  const lost = mob.isTrainingDummy ? amount : Math.min(mob.hp, amount);
  // A dummy left with 1 health or less refills, so it does not reach the kill below.
  mob.hp = mob.isTrainingDummy && mob.hp - lost <= 1 ? mob.maxHp : mob.hp - lost;
  // Staying at 1 keeps the local kill from running.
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
  // Recorded even during a drill, when payForKill does not run.
  if (mob.life !== undefined) state.paidLives.add(mob.life);
  if (state.activeQuestDrill) recordDrillAction(state, mob.isWorldBoss ? 'boss' : 'kill');
  else payForKill(state, mob);
}
