/*
 * Turns the state of the two pit camps into facts for the commander: which monster is up, how long
 * until the next one, how many heroes stand near and how many a fight needs. surveyPits writes its
 * results into the shared TeamSituation and relies on earlier steps for rosterSize, elderAlive,
 * objectiveSkill and the hero lists. Within it the order matters: hasPits must be set before
 * timePits, which returns at once without it, and the anchors must be set before the counts that
 * measure from them.
 */
import { hasSpellWithin } from '#core/bots/command/hero-spells';
import type { SituationSource, TeamSituation } from '#core/bots/command/situation/team-situation';
import { countWithin } from '#core/bots/command/team-distances';
import { isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapPit } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { CampAliveInfo } from '#core/model/vision-records';
import type { World } from '#core/model/world-api';

const ENEMY_RANGE = 1450;
const ALLY_RANGE = 1850;
const IN_PIT_RANGE = 980;
const SMITE_RANGE = 880;
const SMITE_READY_SEC = 1;

/**
 * The state of the epic monsters: alive or when they spawn, and who is there. The pioneer uses the baron's
 * pit before the baron does.
 */
export function surveyPits(source: SituationSource, s: TeamSituation): void {
  // The anchors and counts below are computed even if hasPits is false; just the spawn timing is
  // skipped.
  const { world, team, enemyTeam } = source;
  s.hasPits = !s.singleLaneMap && world.map.pits.length > 0;
  timePits(source, s);
  s.dragonAnchor = pitAnchor(world, 'pit_dragon') ?? s.dragonAnchor;
  s.baronAnchor = pitAnchor(world, 'pit_baron') ?? s.baronAnchor;
  // At least two heroes, but not more than the roster has. Five heroes give ceil(3.75) = 4 here
  // and ceil(2.75) = 3 for the dragon; a roster of one gives 1 for both.
  s.baronQuorum = Math.min(s.rosterSize, Math.max(2, Math.ceil(0.75 * s.rosterSize)));
  s.dragonQuorum = Math.min(s.rosterSize, Math.max(2, Math.ceil(0.55 * s.rosterSize)));
  s.soulPoint = Math.max(world.jungle.teamDragonTotal[team], world.jungle.teamDragonTotal[enemyTeam]) >= 3;
  // Adding 0.5 before floor rounds to the nearest whole second. Skill 0.5 gives 27, or 31 with a
  // soul point or a living elder dragon.
  s.setupLead = Math.floor(23 + 7 * s.objectiveSkill + (s.soulPoint || s.elderAlive ? 4 : 0) + 0.5);

  s.enemiesAtDragon = countWithin(s.visibleEnemies, s.dragonAnchor, ENEMY_RANGE);
  s.enemiesAtBaron = countWithin(s.visibleEnemies, s.baronAnchor, ENEMY_RANGE);
  s.alliesAtDragon = countWithin(s.aliveAllies, s.dragonAnchor, ALLY_RANGE);
  s.alliesAtBaron = countWithin(s.aliveAllies, s.baronAnchor, ALLY_RANGE);
  // This radius lies inside ENEMY_RANGE, so an enemy counted here is also part of enemiesAtDragon.
  s.enemiesInDragonPit = countWithin(s.visibleEnemies, s.dragonAnchor, IN_PIT_RANGE);
  s.enemiesInBaronPit = countWithin(s.visibleEnemies, s.baronAnchor, IN_PIT_RANGE);
  s.smiteAtDragon = hasSmiteAt(s.aliveAllies, s.dragonAnchor);
  s.smiteAtBaron = hasSmiteAt(s.aliveAllies, s.baronAnchor);
}

function timePits({ world, now }: SituationSource, s: TeamSituation): void {
  if (!s.hasPits) return;
  const { dragonFirstSpawnSec, pioneerFirstSpawnSec, baronFirstSpawnSec } = world.mode;
  const camps = world.jungle.getCampAliveMap();
  const dragon = camps.get('pit_dragon');
  const baron = camps.get('pit_baron');
  s.dragonUp = dragon?.alive ?? false;
  // While the dragon lives, dragonEta stays infinite, so read dragonUp first. Without a known
  // respawn time the first spawn applies, which gives 0 once that moment has passed.
  if (dragon && !dragon.alive) s.dragonEta = Math.max(0, (respawnOf(dragon) || dragonFirstSpawnSec) - now);
  if (!baron) return;

  // Both monsters share the camp pit_baron, so its alive flag alone does not tell which one is
  // there; the clock decides. In the last 15 seconds before the baron's first spawn neither flag
  // is set, even if the camp is alive.
  s.baronUp = baron.alive && now >= baronFirstSpawnSec;
  s.heraldUp = baron.alive && now >= pioneerFirstSpawnSec && now < baronFirstSpawnSec - 15;
  if (!s.baronUp && now >= baronFirstSpawnSec - 180) {
    // A respawn time at or before the baron's first spawn does not count as the baron's own. With
    // a first spawn at 1200 and now at 1100, baronEta is 100 whatever the camp reports.
    const isKnown = now >= baronFirstSpawnSec && respawnOf(baron) > baronFirstSpawnSec;
    s.baronEta = Math.max(0, (isKnown ? respawnOf(baron) : baronFirstSpawnSec) - now);
  }
  const isHeraldTime = now >= pioneerFirstSpawnSec - 32 && now < baronFirstSpawnSec - 60;
  if (!s.heraldUp && !s.baronUp && isHeraldTime) {
    s.heraldEta = Math.max(0, (respawnOf(baron) || pioneerFirstSpawnSec) - now);
  }
}

/** 0 if the camp's respawn time is unknown. */
function respawnOf({ respawnAt }: CampAliveInfo): number {
  return respawnAt !== undefined && respawnAt > 0 ? respawnAt : 0;
}

const TOWARDS_MOUTH = 0.28;

/** A point inside the pit, slightly towards its entrance. */
function pitAnchor({ map }: World, id: MapPit['id']): Vec2 | undefined {
  for (const pit of map.pits) {
    if (pit.id !== id) continue;
    const { center, mouthTarget } = pit;
    // A weighted mean of 72 % centre and 28 % mouth target: x values of 1000 and 2000 give 1280.
    return {
      x: center.x * (1 - TOWARDS_MOUTH) + mouthTarget.x * TOWARDS_MOUTH,
      y: center.y * (1 - TOWARDS_MOUTH) + mouthTarget.y * TOWARDS_MOUTH,
    };
  }
  return undefined;
}

function hasSmiteAt(heroes: readonly Unit[], pit: Vec2): boolean {
  for (const hero of heroes) {
    // One and the same hero must be near and have the spell; two heroes who each meet half of this
    // do not count.
    if (isWithin(hero, pit, SMITE_RANGE) && hasSpellWithin(hero, 's_smite', SMITE_READY_SEC)) return true;
  }
  return false;
}
