/*
 * Adds units to stage fights and training, and takes them out again. The tag of a unit decides its
 * kind, and the kind decides the default mass, whether it can be jumped to, whether it gets a
 * monster record and whether it joins the hero lists. removePveUnit looks at the kind again to
 * undo the same list entries, so the kind must not change in between.
 */
import { HERO_LEVEL_CAP } from '#core/combat/rewards';
import { clamp } from '#core/kernel/geometry';
import type { UnitKind } from '#core/model/basics';
import type { MonsterData } from '#core/model/monsters';
import type { PveUnitSpawnOptions, Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { createUnitInternal, finishNewUnit } from '#core/world/spawning/create-unit';

/** Unit kinds by tag of a stage unit; unknown tags become turrets. */
const KIND_BY_TAG: ReadonlyMap<string, UnitKind> = new Map([
  ['enemy_hero_shadow', 'hero'],
  ['ally', 'hero'],
  ['monster', 'monster'],
  ['minion', 'minion'],
  ['summon', 'summon'],
]);

/** Creates units for stage fights and training; they have no skills, spells, runes or trinket. */
export function spawnPveUnit(world: MatchWorld, options: PveUnitSpawnOptions): Unit {
  // A tag such as "gate" is not in the table and yields a turret, which gets infinite mass unless
  // the options name another.
  const kind = KIND_BY_TAG.get(options.tag) ?? 'turret';
  const unit = createUnitInternal(world, {
    kind,
    team: options.team,
    name: options.name,
    x: options.x,
    y: options.y,
    baseStats: options.baseStats,
    resourceType: options.resourceType,
    mass: options.mass ?? defaultMass(kind),
    playerId: options.playerId,
    heroDef: options.heroDef,
    ownerId: options.ownerId,
    jumpTarget: kind === 'hero' || kind === 'minion' || kind === 'monster',
    selectable: options.selectable,
  });
  unit.level = clamp(options.level ?? 1, 1, HERO_LEVEL_CAP);
  unit.customState.pveTag = options.tag;
  if (options.isTrainingDummy) unit.customState.isTrainingDummy = true;
  if (options.isBoss) unit.customState.isBoss = true;
  if (options.isElite) unit.customState.isElite = true;
  // Comes after the flags above, so an entry of the same name in the stage's own state wins.
  // Absent state copies nothing.
  Object.assign(unit.customState, options.customState);
  // Needs the created unit, because the camp id is built from the unit id: unit 7 gets "pve_7".
  if (kind === 'monster') unit.monsterData = createStageMonsterData(unit, options);
  finishNewUnit(world, unit);
  if (kind === 'hero') {
    world.heroes.push(unit);
    if (unit.playerId !== undefined) world.heroByPlayerId.set(unit.playerId, unit);
  }
  world.visionDirty = true;
  return unit;
}

/** Removes a unit from the world's lists without informing other systems. */
export function removePveUnit(world: MatchWorld, unitId: number): boolean {
  const unit = world.unitById.get(unitId);
  if (!unit) return false;
  world.unitById.delete(unitId);
  removeFrom(world.units, unit);
  if (unit.kind === 'hero') {
    removeFrom(world.heroes, unit);
    // Another unit may have been registered for the same player since. The entry then belongs to
    // that unit and has to stay.
    if (unit.playerId !== undefined && world.heroByPlayerId.get(unit.playerId) === unit) {
      world.heroByPlayerId.delete(unit.playerId);
    }
  }
  world.visionDirty = true;
  return true;
}

function removeFrom(list: Unit[], unit: Unit): void {
  const index = list.indexOf(unit);
  // An index of -1 would make splice remove the last unit of the list, so a missing unit must be
  // skipped.
  if (index >= 0) list.splice(index, 1);
}

/**
 * A hero weighs 3, and every other kind except the turret 2.
 */
function defaultMass(kind: UnitKind): number {
  if (kind === 'hero') return 3;
  return kind === 'turret' ? Infinity : 2;
}

/**
 * If both flags are set, boss wins over elite for the monster type. Both count as large, but only
 * a boss is epic.
 */
function createStageMonsterData(unit: Unit, options: PveUnitSpawnOptions): MonsterData {
  const isBoss = options.isBoss === true;
  const isElite = options.isElite === true;
  return {
    campId: `pve_${unit.id}`,
    monsterType: isBoss ? 'baron' : isElite ? 'dragon' : 'wolf_big',
    isLarge: isElite || isBoss,
    isEpic: isBoss,
    spawnX: unit.x,
    spawnY: unit.y,
    leashRadius: 900,
    goldReward: 0,
    xpReward: 0,
    aggroTargetId: null,
    lastDamagedByHeroAt: -99,
    resetting: false,
    resetUntargetableUntil: 0,
    skillTimer1: 0,
    skillTimer2: 0,
    patience: 100,
  };
}
