import type { PlayTeam } from '#core/model/basics';
import type { DoctrineTeamSnapshot, DoctrineUnitUpgrade } from '#core/model/doctrine';
import type {
  AiTelemetry,
  BotAgent,
  MinionDoctrine,
  SpiritCrystalSpawner,
  SpiritFruitSpawner,
} from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/*
 * Stand-ins for the systems of lanes, jungle and bots that are not built yet: they do nothing, so that a match
 * can run without them. Whoever builds a system gives its class to the constructor of `MatchWorld`, or its
 * function to the import that names it here, and deletes the stand-in.
 */

const nothing = (): void => {};

// ---------------------------------------------------------------- lanes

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

// ---------------------------------------------------------------- bots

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

export function isSpiritFruitUnit(unit: Unit): boolean {
  const template = unit.summonData?.templateId;
  return template === 'spirit_fruit_plant' || template === 'spirit_fruit_orb';
}

export function isSpiritCrystalUnit(unit: Unit): boolean {
  return unit.summonData?.templateId === 'spirit_crystal';
}
