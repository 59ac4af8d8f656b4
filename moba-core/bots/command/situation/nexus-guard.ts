import { type EnemySighting, ROAMING_SPEED } from '#core/bots/awareness/enemies/enemy-sightings';
import { findOpenNexus } from '#core/bots/awareness/lanes/lane-queries';
import type { SituationSource, TeamSituation } from '#core/bots/command/situation/team-situation';
import { countWithin, isPersonElsewhere } from '#core/bots/command/team-distances';
import { heroAttackDamageOn, minionAttackDamage } from '#core/bots/fight/attack-damage';
import { DEFENCE_TELEPORT_SKILL, RECALL_SEC } from '#core/bots/recall/recall-steps';
import { minionStructureFactor } from '#core/combat/damage/damage-modifiers';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';

/* An open nexus falls to a wave, or to a single hero, within seconds, so somebody has to go home in time. */

/** What a guard needs to stop a wave; and how much more time there must be before he may leave again. */
const WORK_SEC = 8;
const LEAVING_SEC = 5;

/** Enemy heroes so close need a guard each. */
const HERO_RANGE = 3500;

/** The members who must go home now, or stay there: those who are there first. */
export function findNexusGuards(source: SituationSource, s: TeamSituation): Unit[] {
  const nexus = findOpenNexus(source.world, source.team);
  if (!nexus) return [];
  const guards = s.aliveAllies
    .filter((ally) => !isPersonElsewhere(source, ally, nexus))
    .map((hero) => {
      const isCalled = source.commander.getAssignment(hero.id)?.order === 'DEFEND_BASE';
      return { hero, sec: secondsHome(source, hero, nexus), lead: isCalled ? LEAVING_SEC : 0 };
    })
    .sort((a, b) => a.sec - a.lead - (b.sec - b.lead) || a.hero.id - b.hero.id);
  const first = guards[0];
  if (!first || !mayFallWithin(source, s, nexus, first.sec + WORK_SEC + first.lead)) return [];
  return guards.slice(0, 1 + countWithin(s.visibleEnemies, nexus, HERO_RANGE)).map(({ hero }) => hero);
}

function secondsHome({ world, team, profile }: SituationSource, { x, y, stats }: Unit, nexus: Unit): number {
  const speed = Math.max(300, stats.ms);
  const walkSec = dist(x, y, nexus.x, nexus.y) / speed;
  if (!world.mode.allowRecall || profile.tpMacroSkill < DEFENCE_TELEPORT_SKILL) return walkSec;
  const home = world.map.fountain[team];
  return Math.min(walkSec, RECALL_SEC + dist(home.x, home.y, nexus.x, nexus.y) / speed);
}

/** Minions farther away still have to pass the team's own. */
const PUSHED_IN = 6000;

/** Whether the nexus can be destroyed so soon, by the minions and heroes who could go there. */
function mayFallWithin(
  { tactical, now }: SituationSource,
  { enemyMinions, ownInnerStructures }: TeamSituation,
  nexus: Unit,
  seconds: number,
): boolean {
  let damage = 0;
  for (const minion of enemyMinions) {
    const away = dist(minion.x, minion.y, nexus.x, nexus.y);
    if (away > PUSHED_IN) continue;
    const left = seconds - Math.max(0, away - STRIKING_RANGE) / Math.max(1, minion.stats.ms);
    if (left <= 0) continue;
    const factor = minionStructureFactor(minion.minionData?.minionType, false);
    damage += left * minion.stats.as * minionAttackDamage(minion, nexus) * factor;
  }
  let byHidden = 0;
  for (const sighting of tactical?.sightings ?? []) {
    const { hero, isVisible } = sighting;
    const left = seconds - arrivalSec(sighting, nexus, now);
    const dealt = Math.max(0, left) * hero.stats.as * heroAttackDamageOn(hero, nexus);
    if (isVisible) damage += dealt;
    else byHidden = Math.max(byHidden, dealt);
  }
  let health = nexus.hp;
  for (const { turretData, hp } of ownInnerStructures) if (turretData?.tier === 'nexus') health += hp;
  return damage + byHidden >= health;
}

const STRIKING_RANGE = 500;

/** A hidden hero may have been on its way since it was last seen. */
function arrivalSec({ x, y, seenAt }: EnemySighting, nexus: Unit, now: number): number {
  const away = Math.max(0, dist(x, y, nexus.x, nexus.y) - STRIKING_RANGE);
  return Math.max(0, away / ROAMING_SPEED - (now - seenAt));
}
