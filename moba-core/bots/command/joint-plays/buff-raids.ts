import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { liveNote } from '#core/bots/awareness/team/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { CommanderTurn, CommittedOrder } from '#core/bots/command/commander-turn';
import { countWithin } from '#core/bots/command/team-distances';
import { isPlayersCamp } from '#core/bots/jungle/camp-queries';
import { wayToNextCamp } from '#core/bots/jungle/jungle-camps';
import { dist, isWithin } from '#core/kernel/geometry';
import type { MapCampSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';

const EVERY_SEC = 60;
const FROM_SEC = 165;
const LEAST_SKILL = 0.4;
const RAIDER_HEALTH = 0.6;
const RAIDER_RANGE = 4000;
/** After a won fight turrets are more important, so only buffs this close to the route are taken. */
const PASSING_RANGE = 2800;
/** If the raider is farther away, for example after a recall, it would be too late. */
const ABANDONED_RANGE = 5500;
/** An enemy buff may be at most this much farther away than an own camp. */
const BUFF_DETOUR = 800;
const COMPANION_RANGE = 3200;
/**
 * The enemy jungler must have been seen this recently and at least this far from the camp; less in the late
 * game, when camps die quickly.
 */
const JUNGLER = { awaySec: 10, range: { laning: 5500, grown: 3000 } };
/** Period in which buffs are assumed to be taken, because every jungler kills them in its first clear. */
const BUFFS_GONE = { fromSec: 210, toSec: 400 };
/** A camp respawns about this long after its buff has expired. */
const BACK_AFTER_WORN_SEC = 200;
const SAFE_DANGER = 1.3;
const GUARD_RANGE = 2200;
/** Time for walking (per map unit) and for killing the camp. */
const RAID_SEC = { way: 1 / 330, fight: 18 };

/** Sends the jungler and an available companion to an enemy buff that cannot be defended. */
export function planBuffRaid(turn: CommanderTurn, { order }: CommittedOrder): void {
  const { now, situation: s, commander, tactical, telemetry } = turn;
  const { blackboard } = tactical!;
  const raid = liveNote(blackboard.buffRaid, now);
  if (raid) {
    const isGuarded = countWithin(s.visibleEnemies, raid.pos, GUARD_RANGE) > raid.participants.length;
    const leader = turn.world.getUnit(raid.participants[0]!);
    const isAbandoned = !leader?.alive || !isWithin(leader, raid.pos, ABANDONED_RANGE);
    if (isGuarded || isAbandoned) blackboard.buffRaid = null;
    return;
  }
  blackboard.buffRaid = null;
  if (now < FROM_SEC || now - commander.lastBuffRaidAt < EVERY_SEC || s.tempoSkill < LEAST_SKILL) return;
  if ((order !== 'LANING' && order !== 'GROUP_FIGHT') || s.ownBuffed || s.laneThreatAny || s.threatScore > 0)
    return;
  // With an open base in front of it, the team has no time for a buff.
  if (s.enemyNexusExposed || s.enemyInhibDownLanes.size > 0) return;
  const isPressing = order === 'GROUP_FIGHT';
  // During the laning phase, killing a buff would take too long.
  if (isPressing && isLaningPhase(turn.world)) return;
  if (liveNote(blackboard.gankCall, now)) return;
  const jungler = findRaider(turn);
  const camp = jungler && findOpenBuff(turn, jungler, isPressing ? PASSING_RANGE : RAIDER_RANGE);
  if (!camp) return;

  const companion = isPressing ? undefined : findCompanion(turn, jungler);
  const participants = companion ? [jungler.id, companion.id] : [jungler.id];
  const { x, y } = camp.pos;
  const expiresAt = now + dist(jungler.x, jungler.y, x, y) * RAID_SEC.way + RAID_SEC.fight;
  blackboard.buffRaid = { campId: camp.id, pos: { x, y }, participants, expiresAt };
  commander.lastBuffRaidAt = now;
  for (const id of participants) telemetry?.incHero(id, 'buffRaidsStarted');
}

/** Human players decide for themselves. */
function isFree({ humanAllyIds }: CommanderTurn, hero: Unit): boolean {
  return !humanAllyIds.has(hero.id) && healthRatio(hero) >= RAIDER_HEALTH;
}

function findRaider(turn: CommanderTurn): Unit | undefined {
  for (const ally of turn.situation.aliveAllies) {
    if (turn.roleByUnitId.get(ally.id) === 'jungle' && isFree(turn, ally)) return ally;
  }
  return undefined;
}

/** The nearest enemy buff that is probably alive, unless an own camp is much closer. */
function findOpenBuff(turn: CommanderTurn, raider: Unit, range: number): MapCampSite | undefined {
  const { world, team, tactical, situation: s } = turn;
  const { knownCampAlive } = world.vision.teams[team];
  let nearest: MapCampSite | undefined;
  let least = Math.min(range, wayToNextCamp(world, raider) + BUFF_DETOUR);
  for (const camp of world.map.camps) {
    if (camp.team === team || (camp.campType !== 'red' && camp.campType !== 'blue')) continue;
    const way = dist(raider.x, raider.y, camp.pos.x, camp.pos.y);
    if (way >= least || !knownCampAlive.get(camp.id) || !isEnemyJunglerFar(turn, camp)) continue;
    if (
      isLikelyTaken(turn, camp.campType) &&
      !world.vision.isPointVisibleToTeam(team, camp.pos.x, camp.pos.y)
    )
      continue;
    if (tactical!.sampleDanger(camp.pos.x, camp.pos.y) >= SAFE_DANGER) continue;
    if (countWithin(s.visibleEnemies, camp.pos, GUARD_RANGE) > 0) continue;
    if (isPlayersCamp(world, team, camp.id)) continue;
    nearest = camp;
    least = way;
  }
  return nearest;
}

/**
 * For the first clears, the time is used. Later camps are unpredictable, so only an enemy carrying the buff
 * counts as evidence.
 */
function isLikelyTaken(turn: CommanderTurn, buff: 'red' | 'blue'): boolean {
  const { now, tactical } = turn;
  if (isLaningPhase(turn.world)) return now > BUFFS_GONE.fromSec && now < BUFFS_GONE.toSec;
  return now - tactical!.enemyBuffSeenAt[buff] < BACK_AFTER_WORN_SEC;
}

function isEnemyJunglerFar(turn: CommanderTurn, { pos }: MapCampSite): boolean {
  const { tactical, now, situation } = turn;
  const range = JUNGLER.range[isLaningPhase(turn.world) ? 'laning' : 'grown'];
  if (situation.enemyJunglerDead) return true;
  for (const sighting of tactical!.sightings) {
    if (!sighting.isJungler) continue;
    return now - sighting.seenAt <= JUNGLER.awaySec && !isWithin(sighting, pos, range);
  }
  return false;
}

/** The support or mid laner, if its lane does not need it. */
function findCompanion(turn: CommanderTurn, raider: Unit): Unit | undefined {
  const { situation, roleByUnitId, tactical } = turn;
  let nearest: Unit | undefined;
  let least = COMPANION_RANGE;
  for (const ally of situation.aliveAllies) {
    const role = roleByUnitId.get(ally.id);
    if ((role !== 'mid' && role !== 'support') || !isFree(turn, ally)) continue;
    if (role === 'mid' && tactical!.getWave('mid').enemyMinions > 2) continue;
    const way = dist(ally.x, ally.y, raider.x, raider.y);
    if (way >= least) continue;
    nearest = ally;
    least = way;
  }
  return nearest;
}
