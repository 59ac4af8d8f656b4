import type { PlayTeam, Vec2 } from '#core/model/basics';
import type {
  DoctrineTeamSnapshot,
  DoctrineTierInfo,
  DoctrineUnitModifiers,
  DoctrineUnitUpgrade,
} from '#core/model/doctrine';
import type { TurretTier } from '#core/model/map-layout';
import type {
  AiTelemetry,
  BotAgent,
  DragonCounts,
  JungleManager,
  MinionDoctrine,
  MinionWaveManager,
  ObjectiveContestTracker,
  SpiritCrystalSpawner,
  SpiritFruitSpawner,
  StructureManager,
  UnitLookup,
} from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import type { DamageCtx } from '#core/model/world-contexts';

/*
 * Stand-ins for the systems of lanes, jungle and bots that are not built yet: they do nothing, so that a match
 * can run without them. Whoever builds a system gives its class to the constructor of `MatchWorld`, or its
 * function to the import that names it here, and deletes the stand-in.
 */

const nothing = (): void => {};

// ---------------------------------------------------------------- lanes

export function inertMinionWaves(): MinionWaveManager {
  return {
    paused: false,
    step: nothing,
    getNextWaveInSec: () => 0,
    getWaveNumber: () => 0,
    onHeroHarmHero: nothing,
    onHeroAttackOrder: nothing,
  };
}

export function inertStructures(): StructureManager {
  return {
    firstTowerKillerTeam: null,
    step: nothing,
    onStructureDestroyed: (structure, _killer, _units, _timeSec, _tick, _events, declareWinner) => {
      if (structure.kind === 'nexus') {
        declareWinner(structure.team === 'blue' ? 'red' : 'blue', 'nexus_destroyed');
      }
    },
    onHeroHarmHero: nothing,
    getDownEnemyInhibitors: () => new Set(),
    getFountainTargetId: () => null,
  };
}

export function inertDoctrine(): MinionDoctrine {
  return {
    syncSupportCommanders: nothing,
    step: nothing,
    applyCommand: () => ({ ok: false, reason: 'support_only' }),
    getTeamSnapshot: (team, _now, nextWaveInSec, waveNumber) =>
      emptyDoctrine(team, nextWaveInSec, waveNumber),
    addEssence: () => 0,
    recordCrystalPickup: () => 0,
    canHeroCommand: () => false,
    canHeroPickupCrystal: () => false,
    consumeLaneConfigForWave: () => ({ laneConfig: defaultLane(), units: {} }),
  };
}

function emptyDoctrine(team: PlayTeam, nextWaveInSec: number, waveNumber: number): DoctrineTeamSnapshot {
  const lanes = () => ({ top: defaultLane(), mid: defaultLane(), bot: defaultLane() });
  const fresh = (): DoctrineUnitUpgrade => ({
    tier: 1,
    stats: { attack: 0, health: 0, defense: 0, regen: 0, attackSpeed: 0, moveSpeed: 0 },
  });
  return {
    team,
    revision: 1,
    supportHeroId: null,
    supportPlayerId: null,
    supportName: '',
    spiritEssence: 0,
    maxSpiritEssence: 600,
    crystalsCollected: 0,
    goldInfuseRemainSec: 0,
    laneSchemeCooldownRemainSec: { top: 0, mid: 0, bot: 0 },
    saveCooldownRemainSec: 0,
    fallbackToDefault: false,
    nextWaveInSec,
    waveNumber,
    activeLanes: lanes(),
    pendingLanes: lanes(),
    units: {
      melee: fresh(),
      ranged: fresh(),
      mage: fresh(),
      healer: fresh(),
      cannon: fresh(),
      warlord: fresh(),
    },
    lastSummary: '',
    lastUpdatedAt: 0,
    lastActorName: '',
  };
}

function defaultLane() {
  return { composition: { melee: 2, ranged: 2, mage: 2 }, specialUnit: 'cannon' as const };
}

export function inertSpiritFruit(): SpiritFruitSpawner {
  return {
    step: nothing,
    spawnPlantAt: (x, y, callbacks) =>
      callbacks.spawnNeutralPlant({
        templateId: 'spirit_fruit_plant',
        name: '甘露灵果',
        x,
        y,
        radius: 58,
        selectable: true,
        durationSec: Infinity,
      }),
    onPlantHarvested: () => [],
  };
}

export function inertSpiritCrystal(): SpiritCrystalSpawner {
  return {
    step: nothing,
    spawnCrystalAt: (x, y, callbacks, lifetimeSec = 180) =>
      callbacks.spawnNeutralCrystal({
        templateId: 'spirit_crystal',
        name: '灵兵晶核',
        x,
        y,
        radius: 42,
        durationSec: lifetimeSec,
      }),
  };
}

// ---------------------------------------------------------------- jungle

export function inertJungle(): JungleManager {
  const noDragons = (): DragonCounts => ({ fire: 0, mountain: 0, ocean: 0, cloud: 0, thunder: 0 });
  const camps = new Map();
  return {
    teamDragonCounts: { blue: noDragons(), red: noDragons() },
    teamDragonTotal: { blue: 0, red: 0 },
    teamDragonSoul: { blue: null, red: null },
    step: nothing,
    setTelemetry: nothing,
    getCampAliveMap: () => camps,
    getObjectiveRespawnSec: () => ({ dragonSec: 0, baronSec: 0 }),
    getLockedSoulElement: () => null,
    onMonsterDeath: nothing,
    onMonsterDamagedByHero: nothing,
    onHeroDealDamage: nothing,
    onHeroTakeHeroDamage: nothing,
    onHeroCastUltimate: nothing,
    grantBlueBuff: nothing,
    grantRedBuff: nothing,
    hasBaronBuff: () => false,
    hasElderBuff: () => false,
    summonSiegePioneer: () => null,
  };
}

// ---------------------------------------------------------------- match facts and bots

export function inertContestTracker(): ObjectiveContestTracker {
  return { reset: nothing, captureEvent: nothing, observeTrackedUnits: nothing };
}

export function inertBots(): BotAgent {
  const telemetry: AiTelemetry = {
    enabled: false,
    incEnv: nothing,
    maxEnv: nothing,
    incHero: nothing,
    log: nothing,
  };
  const midOnly = { classifyLane: () => 'mid' as const };
  return {
    telemetry,
    tacticalMaps: { blue: midOnly, red: midOnly },
    step: nothing,
    getSeat: () => undefined,
    attachBot: (hero, { role = 'mid', tier = 'normal' } = {}) => ({
      playerId: hero.playerId ?? `bot_${hero.id}`,
      role,
      controller: 'BOT',
      tier,
    }),
    trackHumanPlayer: (hero, role = 'mid') => ({
      playerId: hero.playerId ?? `human_${hero.id}`,
      role,
      controller: 'HUMAN',
      tier: 'normal',
    }),
    onHumanCommand: nothing,
    recordHumanActivity: nothing,
    setDoctrineConfigMode: nothing,
    onObservedHeroCast: nothing,
  };
}

// ---------------------------------------------------------------- single rules of lanes and jungle

const TURRET_HP: Record<TurretTier, number> = { T1: 5000, T2: 4000, T3: 3500, nexus: 3000 };

export function buildTurretBaseStats(tier: TurretTier, hpMult = 1): UnitBaseStats {
  return structureStats(Math.round(TURRET_HP[tier] * hpMult), 145, tier === 'T1' ? 182 : 170);
}

export function buildInhibitorBaseStats(): UnitBaseStats {
  return structureStats(4000, 160, 0);
}

export function buildNexusBaseStats(): UnitBaseStats {
  return structureStats(5500, 240, 0);
}

function structureStats(hp: number, radius: number, ad: number): UnitBaseStats {
  return {
    hp,
    mp: 0,
    hpRegen5: 0,
    mpRegen5: 0,
    ad,
    as: 1 / 1.2,
    armor: 40,
    mr: 40,
    ms: 0,
    range: 775,
    rangeType: 'ranged',
    projectileSpeed: 1200,
    attackWindupPct: 0.1,
    collisionRadius: radius,
    terrainRadius: radius,
    visionRadius: 1095,
  };
}

export function getDoomScaling(level = 1) {
  if (level === 9) return { statMult: 1.7, growthPerMin: 0.025, cdrBonus: 0.4 };
  if (level === 3) return { statMult: 1.45, growthPerMin: 0.025, cdrBonus: 0.3 };
  return { statMult: 1.25, growthPerMin: 0.025, cdrBonus: 0.2 };
}

export function checkDuelWinCondition(
  units: readonly Unit[],
  firstBloodTeam: PlayTeam | null,
  firstTowerTeam: PlayTeam | null,
): { winner: PlayTeam; reason: string } | null {
  if (firstBloodTeam) return { winner: firstBloodTeam, reason: 'duel_first_blood' };
  if (firstTowerTeam) return { winner: firstTowerTeam, reason: 'duel_first_tower' };
  const farmer = units.find((unit) => unit.kind === 'hero' && unit.team !== 'neutral' && unit.cs >= 100);
  return farmer ? { winner: farmer.team as PlayTeam, reason: 'duel_100_cs' } : null;
}

export function getDoctrineTierInfo(_tier: number): DoctrineTierInfo {
  return {
    essenceCost: 0,
    titleZh: '',
    maxStatPoints: 0,
    hpPctBonus: 0,
    adPctBonus: 0,
    armorBonus: 0,
    mrBonus: 0,
    bonusKillGold: 0,
  };
}

export function computeDoctrineUnitModifiers(upgrade: DoctrineUnitUpgrade): DoctrineUnitModifiers {
  return {
    modifiers: { hpPct: 0, adPct: 0, armor: 0, mr: 0, hpRegen5: 0, as: 0, msPct: 0 },
    bonusGoldReward: 0,
    visualScale: 1,
    totalPoints: 0,
    dominantStat: 0,
    tier: upgrade.tier,
    attackRank: upgrade.stats.attack,
    regenRank: upgrade.stats.regen,
  };
}

export function isInDoctrineBaseZone(
  hero: Unit,
  fountainPos: Record<PlayTeam, Vec2>,
  isTrainingMode: boolean,
): boolean {
  if (isTrainingMode || !hero.alive) return true;
  if (hero.team === 'neutral') return false;
  const { x, y } = fountainPos[hero.team];
  return (hero.x - x) * (hero.x - x) + (hero.y - y) * (hero.y - y) <= 2400 * 2400;
}

export function isSpiritFruitUnit(unit: Unit): boolean {
  const template = unit.summonData?.templateId;
  return template === 'spirit_fruit_plant' || template === 'spirit_fruit_orb';
}

export function isSpiritCrystalUnit(unit: Unit): boolean {
  return unit.summonData?.templateId === 'spirit_crystal';
}

export function applyTurretAggroForSummonDamage(
  _units: readonly Unit[],
  _summon: Unit,
  _owner: Unit | undefined,
  _hero: Unit,
  _isVisible: unknown,
  _timeSec: number,
  _getUnit: UnitLookup,
  _telemetry?: AiTelemetry,
): void {}

export function applySiegePioneerRearEyeProc(
  _summon: Unit,
  _hero: Unit,
  _timeSec: number,
  _damageCtx: DamageCtx,
  _telemetry?: AiTelemetry,
): void {}
