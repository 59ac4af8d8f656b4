import type { AiTelemetry, BotAgent, SpiritCrystalSpawner, SpiritFruitSpawner } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/*
 * Stand-ins for the systems of lanes, jungle and bots that are not built yet: they do nothing, so that a match
 * can run without them. Whoever builds a system gives its class to the constructor of `MatchWorld`, or its
 * function to the import that names it here, and deletes the stand-in.
 */

const nothing = (): void => {};

// ---------------------------------------------------------------- lanes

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
