/*
 * Turns one commander turn into numbers, written by position into an array the caller owns;
 * nothing is returned. Counts and leads are divided by a fixed scale and mostly capped, yes/no
 * facts become 0 or 1, and some values, such as the team score and monster health, are copied as
 * they are. The small helpers below handle flags, spawn times and lane depth. A Float32Array
 * silently drops writes past its end, so an array shorter than 56 would lose the last inputs
 * without an error.
 */
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { CommanderTurn } from '#core/bots/command/commander-turn';
import { clamp } from '#core/kernel/geometry';
import type { LaneId } from '#core/model/basics';

/**
 * Writes the commander's 56 inputs for the neural network. Their order and scale must not change, because
 * networks are trained with them.
 */
export function fillMacroFeatures(turn: CommanderTurn, f: Float32Array): void {
  const { situation: s, commander, now, tactical, team, enemyTeam } = turn;
  const dragons = turn.world.jungle.teamDragonTotal;
  // Reaches 1 after 2100 seconds and stops growing at 1.5, after 3150 seconds.
  f[0] = Math.min(1.5, now / 2100);
  f[1] = s.teamScore;
  // A lead of 5000 gold gives 0.5, and anything beyond 15000 either way stays at 1.5 or -1.5.
  f[2] = clamp(s.goldLead / 10000, -1.5, 1.5);
  f[3] = clamp((s.ownKills - s.enemyKills) / 15, -1.5, 1.5);
  f[4] = clamp(s.turretLead / 8, -1.5, 1.5);
  f[5] = s.allyAlive / 5;
  f[6] = s.enemyAlive / 5;
  f[7] = s.aliveLead / 5;
  f[8] = s.avgHealth;
  f[9] = s.ultReadiness;
  f[10] = s.avgLevel / 18;
  f[11] = s.enemyTurretCount / 11;
  f[12] = s.ownTurretCount / 11;

  f[13] = flag(s.dragonUp);
  f[14] = nearness(s.dragonUp, s.dragonEta);
  f[15] = flag(s.baronUp);
  f[16] = nearness(s.baronUp, s.baronEta);
  f[17] = flag(s.heraldUp);
  f[18] = flag(s.soulPoint);
  f[19] = flag(s.elderAlive);
  f[20] = flag(s.ownBuffed);
  f[21] = flag(s.pioneerCarrier !== undefined);
  f[22] = flag(s.enemyNexusExposed);
  f[23] = flag(s.threatScore > 0);
  f[24] = Math.min(1, s.enemiesAtDragon / 5);
  f[25] = Math.min(1, s.alliesAtDragon / 5);
  f[26] = Math.min(1, s.enemiesAtBaron / 5);
  f[27] = Math.min(1, s.alliesAtBaron / 5);
  f[28] = Math.min(1, s.missingEnemies / 5);

  f[29] = flag(s.compStyle === 'engage');
  // One slot holds two styles: 1 for split, -1 for poke, 0 for the others.
  f[30] = flag(s.compStyle === 'split') - flag(s.compStyle === 'poke');
  // With no ally alive the division would give NaN, which would spread through the network, so the
  // input is 0.
  f[31] = s.allyAlive > 0 ? s.flashReadyAllies / s.allyAlive : 0;
  f[32] = s.enemyFlashDown / Math.max(1, s.enemyHeroCount);
  // Set only during the last 45 seconds before a spawn. It drops to 0 once the monster lives, when
  // slot 13 takes over.
  f[33] = flag(!s.dragonUp && s.dragonEta <= COMING_SEC);
  f[34] = flag(!s.baronUp && s.baronEta <= COMING_SEC);
  f[35] = depth(tactical, 'top');
  f[36] = depth(tactical, 'mid');
  f[37] = depth(tactical, 'bot');
  f[38] = s.threatenedLaneCount / 3;
  f[39] = clamp(s.levelLead / 4, -1.5, 1.5);
  f[40] = clamp((s.ownCs - s.enemyCs) / 120, -1.5, 1.5);
  f[41] = clamp((s.ownWards.length - s.enemyWardsSeen) / 6, -1, 1);

  const isOutnumbered = (s.dragonUp || s.baronUp) && s.aliveLead <= -2;
  f[42] = flag(isOutnumbered && !s.soulPoint && !s.elderAlive);
  f[43] = s.dragonHp;
  f[44] = s.baronHp;
  f[45] = flag(s.enemyBuffed);
  f[46] = flag(s.smiteAtDragon);
  f[47] = flag(s.smiteAtBaron);
  f[48] = flag(s.enemyJunglerDead);
  f[49] = flag(s.aceWindow);
  f[50] = flag(s.targetCrumbling);
  f[51] = flag(s.deepTarget);
  // The later of the two deadlines counts, so one flag covers a stalled dragon and a stalled
  // herald.
  f[52] = flag(now < Math.max(commander.dragonStalemateUntil, commander.heraldStalemateUntil));
  f[53] = Math.min(1, dragons[team] / 4);
  f[54] = Math.min(1, dragons[enemyTeam] / 4);
  f[55] = s.teamSkillElo;
}

const COMING_SEC = 45;
const FAR_SEC = 90;

function flag(value: boolean): number {
  return value ? 1 : 0;
}

/** 1 for a living monster, lower the longer it takes to spawn. */
function nearness(isUp: boolean, eta: number): number {
  // With 45 seconds left the result is 1 - 45/90 = 0.5; from 90 seconds on it is 0.
  return isUp ? 1 : 1 - clamp(eta / FAR_SEC, 0, 1);
}

function depth(tactical: TacticalMap | undefined, lane: LaneId): number {
  // Without a tactical map the lane counts as depth 0, the same as a wave with no push.
  return tactical?.getWave(lane).pushDepth ?? 0;
}
