import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { findSpell } from '#core/bots/command/hero-spells';
import type { SituationSource, TeamSituation } from '#core/bots/command/situation/team-situation';
import { isWithin } from '#core/kernel/geometry';

/** Counts the lanes whose turret an enemy wave threatens unattended. */
export function surveyLanes({ tactical }: SituationSource, s: TeamSituation): void {
  if (!tactical) return;
  for (const lane of LANES) if (tactical.getWave(lane).unattendedTowerThreat) s.threatenedLaneCount++;
  s.laneThreatAny = s.threatenedLaneCount > 0;
}

/** How long before a monster's spawn a ping by a human player is taken into account. */
const PING_AHEAD_SEC = 32;

/** Objectives requested by human players, by pinging a pit or by fighting there. */
export function readHumanRequests({ tactical, now }: SituationSource, s: TeamSituation): void {
  if (!tactical || !s.hasPits) return;
  const intent = liveNote(tactical.blackboard.humanPing, now)?.intent;
  const assists = tactical.blackboard.humanObjectiveAssist?.kind;
  s.humanAsksDragon =
    s.avgHealth >= 0.34 &&
    ((intent === 'objective_dragon' && (s.dragonUp || s.dragonEta <= PING_AHEAD_SEC)) ||
      (assists === 'dragon' && s.dragonUp));
  s.humanAsksBaron =
    s.avgHealth >= 0.36 &&
    ((intent === 'objective_baron' && (s.baronUp || s.baronEta <= PING_AHEAD_SEC)) ||
      (assists === 'baron' && s.baronUp));
  s.humanAsksHerald =
    s.avgHealth >= 0.34 && s.heraldUp && (intent === 'objective_herald' || assists === 'pioneer');
}

const SIGHTING_SEC = 12;
/** If this many enemies are dead for at least this long, they cannot defend their base. */
const ACE = { dead: 3, respawnSec: 18 };
/** Enemies this far from both the fight and the baron cannot arrive in time. */
const ISOLATED_RANGE = 5400;

/** Opportunities and risks from dead, missing and isolated enemies. */
export function judgeChances(source: SituationSource, s: TeamSituation): void {
  const { tactical, now } = source;
  s.missingEnemies = tactical?.blackboard.missingEnemyCount ?? 0;
  s.sneakSuspected =
    s.tempoSkill >= 0.72 &&
    s.missingEnemies >= 3 &&
    s.enemyAlive >= 3 &&
    s.enemyTurretCount > 5 &&
    !s.enemyNexusExposed &&
    s.aliveLead <= 1;
  const jungler = tactical?.blackboard.enemyJunglerSighting;
  const junglerSide = jungler && now - jungler.seenAt <= SIGHTING_SEC ? jungler.side : undefined;
  s.junglerSeenTop = junglerSide === 'top';
  s.junglerSeenBot = junglerSide === 'bot';
  s.aceWindow =
    s.enemyDead >= ACE.dead &&
    s.longestEnemyRespawn >= ACE.respawnSec &&
    s.allyAlive >= Math.min(3, s.rosterSize) &&
    (s.enemyTurretCount <= 6 || s.enemyInhibDownLanes.size > 0 || s.enemyNexusExposed);
  s.isolatedEnemy =
    !s.singleLaneMap &&
    now >= 840 &&
    s.allyAlive >= 4 &&
    s.alliesNearGroup >= 4 &&
    s.threatScore === 0 &&
    !s.enemyElder &&
    hasStray(source, s);
}

function hasStray({ tactical, now }: SituationSource, s: TeamSituation): boolean {
  for (const enemy of s.visibleEnemies) {
    if (findSpell(enemy, 's_tp') && !tactical?.isEnemyTpOnCd(enemy.id, now)) continue;
    if (isWithin(enemy, s.groupAnchor, ISOLATED_RANGE) || isWithin(enemy, s.baronAnchor, ISOLATED_RANGE))
      continue;
    return true;
  }
  return false;
}
