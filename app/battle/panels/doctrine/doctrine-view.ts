/*
 * Turns a HUD snapshot into what the doctrine window shows, including what the viewer may do.
 */
import { unitName } from '#app/battle/hud/hud-texts';
import { DOCTRINE_LIMITS, forEachLane } from '#core/lanes/commander/doctrine-model';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

export type DoctrineView = NonNullable<ReturnType<typeof doctrineViewOf>>;

export function doctrineViewOf({ minionDoctrine: doctrine, self, viewerTeam }: HudSnapshot) {
  if (!doctrine) return undefined;
  // Without a `self` in the snapshot nobody commands.
  const isCommander = self !== null && self.entityId === doctrine.supportHeroId;
  const { pendingLanes, units, waveNumber, lastSummary } = doctrine;
  // Essence is rounded down and times up: 49.9 essence shows as 49, not as an affordable 50, and
  // 0.2 seconds of cooldown still count as 1.
  return {
    pendingLanes,
    units,
    supportName: unitName(doctrine.supportName),
    waveNumber,
    lastSummary,
    isCommander,
    isRed: viewerTeam === 'red',
    mayCommand: isCommander && self.inBaseDoctrineZone === true,
    canPayInfusion: self !== null && self.gold >= DOCTRINE_LIMITS.infuseGoldCost,
    essence: Math.floor(doctrine.spiritEssence),
    maxEssence: doctrine.maxSpiritEssence,
    nextWaveSec: Math.ceil(doctrine.nextWaveInSec),
    infuseSec: Math.ceil(doctrine.goldInfuseRemainSec),
    cooldowns: forEachLane((lane) => Math.ceil(doctrine.laneSchemeCooldownRemainSec[lane])),
  };
}
