/*
 * Decides whether the base needs defending, by whom and from where, and writes the answer into the
 * shared team situation. Each inner structure is weighed by the enemy heroes, minions and pioneers
 * around it, and the highest score wins. A serious threat calls for everybody, a smaller one for
 * one or two nearby members. If no structure is threatened, the nexus guards are looked up
 * instead.
 */
import { findNexusGuards } from '#core/bots/command/situation/nexus-guard';
import type { SituationSource, TeamSituation } from '#core/bots/command/situation/team-situation';
import { countWithin, isPersonElsewhere } from '#core/bots/command/team-distances';
import { dist, isWithin, pointTowards } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { LARGE_MINIONS } from '#core/model/minions';
import type { Unit } from '#core/model/unit';

const OUTER_HERO_RANGE = 1400;
const INNER_HERO_RANGE = 1750;
const MINION_RANGE = 1450;
const PIONEER_RANGE = 1700;
const BASE_PRESSURE_RANGE = 4600;

/** Finds the inner structure that is most threatened, and who defends it if not everyone is needed. */
export function assessBaseThreats(source: SituationSource, s: TeamSituation): void {
  const { world, team } = source;
  const home = world.map.nexus[team];
  s.baseMinionPressure =
    s.ownInhibDownLanes.size > 0 && countWithin(s.enemyMinions, home, BASE_PRESSURE_RANGE) > 0;
  // Structures of tier T2 are given up by teams of low tempo skill, and also when the enemy is
  // close to losing, with an exposed nexus or at most three turrets left.
  const ignoresOuter = s.tempoSkill < 0.3 || s.enemyNexusExposed || s.enemyTurretCount <= 3;
  for (const structure of s.ownInnerStructures) {
    if (ignoresOuter && structure.turretData?.tier === 'T2') continue;
    weighThreat(s, structure);
  }

  const threatened = s.threatenedStructure;
  if (!threatened) {
    s.baseDefenders = findNexusGuards(source, s);
    if (s.baseDefenders.length > 0) s.defenseAnchor = defensePoint(world.map, home);
    return;
  }
  s.fullDefense =
    threatened.kind === 'nexus' ||
    threatened.kind === 'inhibitor' ||
    s.threatPioneer ||
    s.threatHeroes >= 2 ||
    s.tempoSkill < 0.25 ||
    s.allyAlive <= 3;
  // In a full defence no defenders are picked and no anchor is set here.
  if (s.fullDefense) return;
  s.defenseAnchor = defensePoint(world.map, threatened);
  const hasBoss = s.dragonUp || s.baronUp;
  // Two or more heroes already mean a full defence, so this sends two members against a single
  // hero and one against minions alone. Each pick is added to the list at once, which keeps the
  // next search from finding the same member.
  for (let i = s.threatHeroes >= 1 ? 2 : 1; i > 0; i--) {
    const defender = nearestDefender(source, s, threatened, hasBoss);
    if (defender) s.baseDefenders.push(defender);
  }
}

function weighThreat(s: TeamSituation, structure: Unit): void {
  const isOuter = structure.turretData?.tier === 'T2';
  const heroes = countWithin(s.visibleEnemies, structure, isOuter ? OUTER_HERO_RANGE : INNER_HERO_RANGE);
  const hasPioneer = countWithin(s.enemySiegePioneers, structure, PIONEER_RANGE) > 0;
  const weight = minionWeight(s.enemyMinions, structure, isOuter) + (hasPioneer ? 4 : 0);
  if (heroes === 0 && weight === 0) return;
  // A lone hero with one large minion, weight 2, is not enough at an outer structure; two heroes
  // or four ordinary minions are.
  if (isOuter && heroes < 2 && weight < 3) return;
  const score = 2 * heroes + weight + (isOuter ? 0 : 2);
  // On equal scores the structure weighed earlier stays. The four fields below change together, so
  // the hero count and the pioneer flag describe the chosen structure.
  if (score <= s.threatScore) return;
  s.threatScore = score;
  s.threatenedStructure = structure;
  s.threatHeroes = heroes;
  s.threatPioneer = hasPioneer;
}

/** Large minions count individually, others only in groups. */
function minionWeight(minions: readonly Unit[], structure: Unit, isOuter: boolean): number {
  let weight = 0;
  let ordinary = 0;
  for (const minion of minions) {
    if (!isWithin(minion, structure, MINION_RANGE)) continue;
    if (LARGE_MINIONS.has(minion.minionData?.minionType)) weight += 2;
    else ordinary++;
  }
  if (isOuter) return weight + (ordinary >= 4 ? 3 : 0);
  // Near an inner structure, two ordinary minions count nothing, three to five count 2, six count
  // 3, and eight or more count 4.
  return weight + (ordinary >= 3 ? Math.min(4, Math.max(2, Math.floor(ordinary / 2))) : 0);
}

const BEFORE_STRUCTURE = 340;

/** A position in front of a threatened structure, towards the middle of the map. */
export function defensePoint({ width, height }: { width: number; height: number }, { x, y }: Vec2): Vec2 {
  const centre = { x: width / 2, y: height / 2 };
  // A place exactly at the centre has no direction towards it, so it is returned as it is.
  return x === centre.x && y === centre.y ? centre : pointTowards({ x, y }, centre, BEFORE_STRUCTURE);
}

/** Extra distance for the jungler, who should stay near the pits while a monster is alive. */
const JUNGLER_EXTRA = 450;

function nearestDefender(
  source: SituationSource,
  s: TeamSituation,
  place: Vec2,
  hasBoss: boolean,
): Unit | undefined {
  let nearest: Unit | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const ally of s.aliveAllies) {
    if (s.baseDefenders.includes(ally)) continue;
    if (isPersonElsewhere(source, ally, place)) continue;
    const isNeeded = hasBoss && source.roleByUnitId.get(ally.id) === 'jungle';
    // While a boss is up, a jungler 1000 away counts as 1450, so a laner at 1400 goes first.
    const way = dist(ally.x, ally.y, place.x, place.y) + (isNeeded ? JUNGLER_EXTRA : 0);
    if (way >= least) continue;
    least = way;
    nearest = ally;
  }
  return nearest;
}
