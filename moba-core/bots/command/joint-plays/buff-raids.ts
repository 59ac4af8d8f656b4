import { LANING_UNTIL_SEC } from '#core/bots/awareness/laning-phase';
import { liveNote } from '#core/bots/awareness/team-notes';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { CommanderTurn, CommittedOrder } from '#core/bots/command/commander-turn';
import { countWithin } from '#core/bots/command/team-distances';
import { wayToNextCamp } from '#core/bots/jungle/camp-timers';
import { dist, isWithin } from '#core/kernel/geometry';
import type { MapCampSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';

const EVERY_SEC = 60;
const FROM_SEC = 165;
const LEAST_SKILL = 0.4;
const RAIDER_HEALTH = 0.6;
const RAIDER_RANGE = 4000;
/** A won fight buys turrets: only a buff that lies by the way is taken along. */
const PASSING_RANGE = 2800;
/** From so far, as after a recall, the raider would come too late. */
const ABANDONED_RANGE = 5500;
/** So much farther than an own camp a buff of the enemy may lie. */
const BUFF_DETOUR = 800;
const COMPANION_RANGE = 3200;
/** The enemy's jungler is far enough when it was seen this far from the camp a moment ago; a grown raider is soon done. */
const JUNGLER = { awaySec: 10, range: { laning: 5500, grown: 3000 } };
/** Every jungler takes its buffs in its first clear, seen or not. */
const BUFFS_GONE = { fromSec: 210, toSec: 400 };
/** A camp is back about so long after its buff has worn off. */
const BACK_AFTER_WORN_SEC = 200;
const SAFE_DANGER = 1.3;
const GUARD_RANGE = 2200;
/** For the way there and for the camp. */
const RAID_SEC = { way: 1 / 330, fight: 18 };

/** Sends the jungler, with a companion who has time, to an enemy buff that nobody can defend. */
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
  const isPressing = order === 'GROUP_FIGHT' && now < commander.groupPurposeUntil;
  // While lanes last a buff takes too long for that.
  if (isPressing && isLaning(turn)) return;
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

function isLaning({ now }: CommanderTurn): boolean {
  return now < LANING_UNTIL_SEC;
}

/** People decide for themselves where they go. */
function isFree({ humanAllyIds }: CommanderTurn, hero: Unit): boolean {
  return !humanAllyIds.has(hero.id) && healthRatio(hero) >= RAIDER_HEALTH;
}

function findRaider(turn: CommanderTurn): Unit | undefined {
  for (const ally of turn.situation.aliveAllies) {
    if (turn.roleByUnitId.get(ally.id) === 'jungle' && isFree(turn, ally)) return ally;
  }
  return undefined;
}

/** The nearest enemy buff that the team believes to be there, unless an own camp is much nearer. */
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
    nearest = camp;
    least = way;
  }
  return nearest;
}

/** The first clears go by the clock; later ones follow no plan, and only a buff that an enemy wears tells of them. */
function isLikelyTaken(turn: CommanderTurn, buff: 'red' | 'blue'): boolean {
  const { now, tactical } = turn;
  if (isLaning(turn)) return now > BUFFS_GONE.fromSec && now < BUFFS_GONE.toSec;
  return now - tactical!.blackboard.enemyBuffSeenAt[buff] < BACK_AFTER_WORN_SEC;
}

function isEnemyJunglerFar(turn: CommanderTurn, { pos }: MapCampSite): boolean {
  const { tactical, now, situation } = turn;
  const range = JUNGLER.range[isLaning(turn) ? 'laning' : 'grown'];
  if (situation.enemyJunglerDead) return true;
  for (const sighting of tactical!.sightings) {
    if (!sighting.isJungler) continue;
    return now - sighting.seenAt <= JUNGLER.awaySec && !isWithin(sighting, pos, range);
  }
  return false;
}

/** The support or the mid laner, when its lane does not need it. */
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
