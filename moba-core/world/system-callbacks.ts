/*
 * Turns spawn requests into units and gives the lane, jungle and neutral-object systems their
 * access to the world. Minions and monsters follow one order: createUnitInternal makes the unit,
 * its own data is attached, and finishNewUnit comes last. Pickups skip finishNewUnit and
 * recalculate their stats directly. The getters keep their records on the world, so each world has
 * its own set and repeated calls return the same object.
 */
import { applyHeal } from '#core/combat/heals-and-shields';
import { grantXp } from '#core/combat/rewards';
import { addBuffEntry } from '#core/combat/unit-loadout';
import { modifiersPerStack } from '#core/content/buffs/apply-buff';
import { fixRecordLayout } from '#core/kernel/record-shape';
import { computeDoctrineUnitModifiers } from '#core/lanes/commander/doctrine-model';
import type { DoctrineUnitModifiers } from '#core/model/doctrine';
import { LARGE_MINIONS, type MinionData, type MinionSpawnRequest } from '#core/model/minions';
import type { Unit } from '#core/model/unit';
import type {
  JungleCallbacks,
  MinionCallbacks,
  MonsterSpawnRequest,
  NeutralSpawnRequest,
  SpiritCrystalCallbacks,
  SpiritFruitCallbacks,
} from '#core/model/world-contexts';
import { electSupportCommanders, emitDoctrineNotice, heroRoleLookup } from '#core/world/doctrine-bridge';
import type { MatchWorld } from '#core/world/match-world';
import { bodyStats, createUnitInternal, finishNewUnit } from '#core/world/spawning/create-unit';

/*
 * The lane and jungle systems do not access the world's lists. Through these records they spawn units and
 * call other systems. Each record is created on first use and then reused.
 */

const DOCTRINE_BUFF_ID_OFFSET = 970000;
/**
 * Becomes the maxStacks of the doctrine buff. The tier itself is not limited to it here.
 */
const MAX_DOCTRINE_TIER = 5;

/**
 * The arrow functions read the clock, tick and systems at the moment they are called. Plain
 * entries such as navGrid, spatialHash and telemetry are read once, on first use, so replacing one
 * on the world later would leave this record with the old object.
 */
export function getMinionCallbacks(world: MatchWorld): MinionCallbacks {
  world.cachedMinionCb ??= {
    spawnMinionUnit: (request) => spawnMinionUnit(world, request),
    getDownEnemyInhibitors: (team) => world.structures.getDownEnemyInhibitors(world.units, team),
    hasBaronBuff: (unit) => world.jungle.hasBaronBuff(unit, world.timeSec),
    isTargetVisible: world.isUnitVisibleToTeam,
    consumeLaneDoctrine: (team, lane) => world.minionDoctrine.consumeLaneConfigForWave(team, lane),
    healUnit: (source, target, amount) => {
      applyHeal(source, target, amount, world.timeSec, { events: world.events, tick: world.tick });
    },
    getUnit: world.getUnit,
    navGrid: world.navGrid,
    spatialHash: world.spatialHash,
    telemetry: world.ai.telemetry,
  };
  return world.cachedMinionCb;
}

export function getJungleCallbacks(world: MatchWorld): JungleCallbacks {
  world.cachedJungleCb ??= {
    spawnMonsterUnit: (request) => spawnMonsterUnit(world, request),
    getUnits: world.getUnits,
    getUnit: world.getUnit,
  };
  return world.cachedJungleCb;
}

/**
 * Plants can be selected only if the request says exactly true; a missing value counts as false.
 */
export function getSpiritFruitCallbacks(world: MatchWorld): SpiritFruitCallbacks {
  world.cachedSpiritFruitCb ??= {
    spawnNeutralPlant: (request) => spawnNeutralPickup(world, request, request.selectable === true),
    getUnits: world.getUnits,
    getUnit: world.getUnit,
    navGrid: world.navGrid,
    events: world.events,
  };
  return world.cachedSpiritFruitCb;
}

export function getSpiritCrystalCallbacks(world: MatchWorld): SpiritCrystalCallbacks {
  world.cachedSpiritCrystalCb ??= {
    spawnNeutralCrystal: (request) => spawnNeutralPickup(world, request, false),
    getUnits: world.getUnits,
    getHeroes: world.getHeroes,
    getStructures: world.getStructures,
    // The election runs before each question and the role lookup is built after it, so the answer
    // rests on the present heroes and not on an earlier election.
    canHeroPickup: (hero) => {
      electSupportCommanders(world, world.heroes);
      return world.minionDoctrine.canHeroPickupCrystal(hero, heroRoleLookup(world));
    },
    // The time and tick come from the pickup event, so the record, the time to the next wave and
    // the notice all agree with it. Stats are recalculated after the pickup is recorded, so
    // anything it changed for the collector counts at once.
    onCrystalCollected: ({ collector, essenceGained, now, tick }) => {
      world.minionDoctrine.recordCrystalPickup(collector, essenceGained, {
        timeSec: now,
        nextWaveInSec: world.minions.getNextWaveInSec(now),
        onNotice: (notice) => emitDoctrineNotice(world, notice, tick, now),
      });
      world.recalcUnitStats(collector);
    },
    // The mode's experience multiplier is passed along here, so callers give the plain amount.
    grantHeroXp: (hero, xp) => {
      grantXp(hero, xp, world.events, world.tick, world.timeSec, world.mode.xpMult);
    },
    navGrid: world.navGrid,
    events: world.events,
  };
  return world.cachedSpiritCrystalCb;
}

/**
 * Fields of the minion data that hold whole numbers, passed to fixRecordLayout. Rewards and timers
 * are left out.
 */
const MINION_COUNTS: readonly (keyof MinionData)[] = [
  'waypointIndex',
  'doctrineTier',
  'doctrinePoints',
  'dominantStat',
  'doctrineAttackRank',
  'doctrineRegenRank',
  'scaleCount',
];

/**
 * The minion data and the doctrine buff must be in place before finishNewUnit, which gets the unit
 * as the last step. Large minions and the vanguard have mass 2, the others 1.
 */
function spawnMinionUnit(world: MatchWorld, request: MinionSpawnRequest): Unit {
  const { minionType, lane, unitUpgrade } = request;
  const minion = createUnitInternal(world, {
    kind: 'minion',
    team: request.team,
    name: `${minionType}_${lane}`,
    x: request.x,
    y: request.y,
    baseStats: request.baseStats,
    mass: LARGE_MINIONS.has(minionType) || minionType === 'vanguard' ? 2 : 1,
  });
  // Without an upgrade this stays empty, and the fields below fall back to tier 1 with no points,
  // ranks or dominant stat.
  const doctrine = unitUpgrade && computeDoctrineUnitModifiers(unitUpgrade);
  const data: MinionData = {
    lane,
    minionType,
    waypointIndex: 1,
    goldReward: request.goldReward,
    xpReward: request.xpReward,
    retargetTimer: 0,
    aggroHeroId: null,
    aggroHeroUntil: 0,
    baronEmpowered: false,
    doctrineTier: doctrine?.tier ?? 1,
    doctrinePoints: doctrine?.totalPoints ?? 0,
    dominantStat: doctrine?.dominantStat ?? 0,
    doctrineAttackRank: doctrine?.attackRank ?? 0,
    doctrineRegenRank: doctrine?.regenRank ?? 0,
    scaleCount: request.scaleCount ?? 0,
    formationSlot: undefined,
    healCooldown: undefined,
    castAnimUntil: undefined,
    returningToLane: false,
    aggroOriginX: undefined,
    aggroOriginY: undefined,
    aggroLastAttackAt: undefined,
    leashIgnoreHeroId: undefined,
    leashIgnoreUntil: 0,
    incomingMinionDps: 0,
  };
  minion.minionData = fixRecordLayout(data, MINION_COUNTS);
  // Tier 1 with no points means no bonus, so no buff is added. Tier 1 with a single point still
  // gets one, with one stack.
  if (doctrine && (doctrine.tier > 1 || doctrine.totalPoints > 0)) {
    addDoctrineBuff(minion, doctrine, world.timeSec);
  }
  finishNewUnit(world, minion);
  return minion;
}

/** The buff's stacks display the tier; its modifiers contain the whole bonus. */
function addDoctrineBuff(minion: Unit, doctrine: DoctrineUnitModifiers, now: number): void {
  // The tier is used both as the stack count and as the divisor given to modifiersPerStack; the
  // two must stay equal or the total bonus changes. The id is the offset plus the unit's id, so
  // minion 12 gets 970012 and no two minions share one. With an infinite expiry the buff does not
  // run out in stepUnitBuffs.
  const { modifiers, tier } = doctrine;
  addBuffEntry(minion, {
    id: DOCTRINE_BUFF_ID_OFFSET + minion.id,
    key: 'minion_doctrine_boost',
    sourceId: minion.id,
    appliedAt: now,
    expireAt: Infinity,
    stacks: tier,
    maxStacks: MAX_DOCTRINE_TIER,
    modifiers: modifiersPerStack(modifiers, tier),
  });
}

/**
 * Epic is tested before large, so a monster that is both has mass 10, not 6. The monsterData
 * object of the request is attached as it is, so the requester and the unit share it and see each
 * other's changes.
 */
function spawnMonsterUnit(world: MatchWorld, request: MonsterSpawnRequest): Unit {
  const { monsterData } = request;
  const monster = createUnitInternal(world, {
    kind: 'monster',
    team: 'neutral',
    name: request.name,
    x: request.x,
    y: request.y,
    baseStats: request.baseStats,
    mass: monsterData.isEpic ? 10 : monsterData.isLarge ? 6 : 2,
  });
  monster.monsterData = monsterData;
  finishNewUnit(world, monster);
  return monster;
}

/** Plants, fruit orbs and crystals: objects with one health point. */
function spawnNeutralPickup(world: MatchWorld, request: NeutralSpawnRequest, selectable: boolean): Unit {
  const { durationSec } = request;
  const pickup = createUnitInternal(world, {
    kind: 'summon',
    team: 'neutral',
    name: request.name,
    x: request.x,
    y: request.y,
    baseStats: bodyStats(1, request.radius, 12, 0),
    mass: Infinity,
    selectable,
    jumpTarget: false,
  });
  // A duration of 30 at second 100 expires at 130. A duration that is not finite gives an infinite
  // expiry, so the upkeep step does not remove the pickup by time.
  pickup.summonData = {
    templateId: request.templateId,
    expireAt: Number.isFinite(durationSec) ? world.timeSec + durationSec : Infinity,
  };
  // Health is set after the recalculation, so the pickup starts with exactly one point whatever
  // that step does to hp.
  world.recalcUnitStats(pickup);
  pickup.hp = 1;
  return pickup;
}
