/*
 * Picks one monster per camp and describes its leash as a ring for the effects system. Each sync
 * drops the homes of monsters that are dead or gone, finds or recalls the home of each visible
 * monster that doesn't roam, and keeps the most urgent one that is roused or in focus. The leaders
 * then become rings, which are handed on together. Homes last between syncs, while leaders and
 * rings are rebuilt each time.
 */
import type { CampLeashIndicator } from '#client/effects/system/camp-leashes';
import type { GameClient } from '#client/game-client/game-client';
import { clamp01, distanceBetween } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const Template = { LastOfBuffCamps: 4, Gromp: 11, Crab: 12, FirstDragon: 13, Pioneer: 19, Baron: 20 };
const LEASH = { baron: 900, pioneer: 920, dragon: 950, buff: 700, gromp: 620, common: 650 };
/** Monsters with a longer leash wander around and have no camp. */
const ROAMING_LEASH = 1300;
const SEARCH_MARGIN = 400;
const WARNING = { leashShare: 0.92, patience: 98 };
/**
 * Subtracted in isMoreUrgent, so a more urgent state needs a higher number.
 */
const STATE_RANKS = { safe: 0, warning: 1, resetting: 2 };
const CRAB_NAME = /crab|蟹/i;

/**
 * Monsters with the same key share one ring. The key is the id of a pit or camp, or is made from
 * the monster's own id if no site is near.
 */
interface MonsterCampHome extends Vec2 {
  key: string;
  defaultLeash: number;
}

/**
 * Shows how far the monsters of a camp can be pulled away, while they fight or the player has selected one.
 */
export class CampWatch {
  /**
   * Homes must be remembered: if they were worked out anew in each frame, a pulled monster could
   * be given another camp, or a home that moves along with it.
   */
  private readonly monsterHomeCache = new Map<number, MonsterCampHome>();
  /** By camp: the monster whose state the ring shows. */
  private readonly leaders = new Map<string, InterpolatedUnit>();
  private readonly rings: CampLeashIndicator[] = [];

  constructor(private readonly client: GameClient) {}

  syncCampLeashIndicators(units: readonly InterpolatedUnit[], dtSec: number): void {
    const { client, leaders, monsterHomeCache, rings } = this;
    // A monster that comes back after it was gone gets a new home, judged by where it is then.
    // Deleting the current key while iterating over a Map is allowed.
    for (const id of monsterHomeCache.keys())
      if (!client.latestUnitById.get(id)?.alive) monsterHomeCache.delete(id);
    // The first of these that is neither null nor undefined wins, so a selection among the units
    // hides a different locked target.
    const focusId =
      client.units.getSelectedUnitId() ?? client.touch.targets.lockedTargetId ?? client.selectedTargetId;
    for (const unit of units) {
      if (unit.kind !== 'monster' || !unit.alive || !unit.visible || roams(unit)) continue;
      // Looked up before the check for a fight, so that the home is already stored while the
      // monster still stands calmly in its place.
      const home = this.homeOf(unit);
      if (!isRoused(unit) && unit.id !== focusId) continue;
      const leader = leaders.get(home.key);
      if (!leader || isMoreUrgent(unit, leader, home)) leaders.set(home.key, unit);
    }
    rings.length = 0;
    for (const monster of leaders.values()) rings.push(ringOf(monster, this.homeOf(monster)));
    // Leaders left over would compete in the next sync with outdated positions and states, and
    // would keep the rings of camps that have calmed down.
    if (leaders.size > 0) leaders.clear();
    client.vfx.syncCampLeashIndicators(rings, dtSec);
  }

  reset(): void {
    this.monsterHomeCache.clear();
  }

  private homeOf(monster: InterpolatedUnit): MonsterCampHome {
    let home = this.monsterHomeCache.get(monster.id);
    if (!home) {
      home = resolveMonsterCampHome(monster, this.client.mapScene.riftMap);
      this.monsterHomeCache.set(monster.id, home);
    }
    return home;
  }
}

/** The nearest pit or camp. If none is close, the place where the monster was first seen. */
function resolveMonsterCampHome(monster: InterpolatedUnit, { pits, camps }: MapLayout): MonsterCampHome {
  const { id, x, y, templateIdx } = monster;
  // Pits and camps are searched separately, so a dragon near a camp is never assigned to it.
  const isOfPit = monster.isEpic || templateIdx >= Template.FirstDragon;
  const baronPitLeash = templateIdx === Template.Pioneer ? LEASH.pioneer : LEASH.baron;
  const sites = isOfPit
    ? pits.map((pit) => ({
        ...pit.center,
        key: pit.id,
        defaultLeash: pit.id === 'pit_dragon' ? LEASH.dragon : baronPitLeash,
      }))
    : camps.map((camp) => ({ ...camp.pos, key: camp.id, defaultLeash: leashOfCamp(camp.campType) }));
  let home: MonsterCampHome = { x, y, key: `monster_${id}`, defaultLeash: leashOfTemplate(templateIdx) };
  // Sites beyond the leash plus the margin don't count. A leash of 620 gives 1020, so a camp 1000
  // away is taken and one 1100 away is not. Each hit lowers the limit to its own distance.
  let nearest = leashOf(monster, home) + SEARCH_MARGIN;
  for (const site of sites) {
    const distance = distanceBetween(monster, site);
    if (distance > nearest) continue;
    nearest = distance;
    home = site;
  }
  return home;
}

function leashOfCamp(campType: string): number {
  if (campType === 'blue' || campType === 'red') return LEASH.buff;
  return campType === 'gromp' ? LEASH.gromp : LEASH.common;
}

/**
 * The order of the template numbers matters: 13 to 18 get the dragon leash and 1 to 4 the buff
 * leash. Numbers without a rule, such as 0, get the common one.
 */
function leashOfTemplate(template: number): number {
  if (template === Template.Baron) return LEASH.baron;
  if (template === Template.Pioneer) return LEASH.pioneer;
  if (template >= Template.FirstDragon && template < Template.Pioneer) return LEASH.dragon;
  if (template >= 1 && template <= Template.LastOfBuffCamps) return LEASH.buff;
  return template === Template.Gromp ? LEASH.gromp : LEASH.common;
}

/**
 * A radius of 0 counts as unknown, just like a missing one, and gives way to the default of the
 * home.
 */
function leashOf({ monsterLeashRadius }: InterpolatedUnit, home: MonsterCampHome): number {
  return monsterLeashRadius || home.defaultLeash;
}

function roams({ templateIdx, name, monsterLeashRadius = 0 }: InterpolatedUnit): boolean {
  return templateIdx === Template.Crab || monsterLeashRadius >= ROAMING_LEASH || CRAB_NAME.test(name);
}

function isRoused(monster: InterpolatedUnit): boolean {
  const { monsterEngaged, monsterAggroTargetId = 0, monsterResetting, monsterSoftResetting } = monster;
  return Boolean(monsterEngaged || monsterAggroTargetId > 0 || monsterResetting || monsterSoftResetting);
}

/**
 * Missing patience counts as full, so it can't cause a warning by itself.
 */
function patienceOf({ monsterPatience = 100 }: InterpolatedUnit): number {
  return monsterPatience;
}

function stateOf(monster: InterpolatedUnit, home: MonsterCampHome): CampLeashIndicator['state'] {
  if (monster.monsterResetting) return 'resetting';
  // With a leash of 700, the warning starts beyond 644 units from home.
  const isStrained = distanceBetween(monster, home) > WARNING.leashShare * leashOf(monster, home);
  return monster.monsterSoftResetting || isStrained || patienceOf(monster) < WARNING.patience
    ? 'warning'
    : 'safe';
}

/**
 * Each difference counts only if those before it are 0: state, size, less patience, then distance
 * from home. If both warn and only a is large, 1 - 0 puts a ahead. On a full tie the result is
 * false, and the earlier leader stays.
 */
function isMoreUrgent(a: InterpolatedUnit, b: InterpolatedUnit, home: MonsterCampHome): boolean {
  const lead =
    STATE_RANKS[stateOf(a, home)] - STATE_RANKS[stateOf(b, home)] ||
    sizeRankOf(a) - sizeRankOf(b) ||
    patienceOf(b) - patienceOf(a) ||
    distanceBetween(a, home) - distanceBetween(b, home);
  return lead > 0;
}

function sizeRankOf({ isEpic, isLarge }: InterpolatedUnit): number {
  return isEpic ? 2 : isLarge ? 1 : 0;
}

/**
 * Only the leash is converted to meters, 700 units to 7. The positions stay in map units.
 */
function ringOf(monster: InterpolatedUnit, home: MonsterCampHome): CampLeashIndicator {
  return {
    id: home.key,
    homeX: home.x,
    homeY: home.y,
    leashRadiusM: leashOf(monster, home) / 100,
    state: stateOf(monster, home),
    monsterX: monster.x,
    monsterY: monster.y,
    patienceRatio: clamp01(patienceOf(monster) / 100),
  };
}
