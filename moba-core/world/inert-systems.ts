import type { AiTelemetry, BotAgent } from '#core/model/systems';

/*
 * Stand-ins for the systems of lanes, jungle and bots that are not built yet: they do nothing, so that a match
 * can run without them. Whoever builds a system gives its class to the constructor of `MatchWorld`, or its
 * function to the import that names it here, and deletes the stand-in.
 */

const nothing = (): void => {};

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
