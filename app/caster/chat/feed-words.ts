import { zoneNameAt } from '#app/caster/facts/zones';
import type { ChatScript } from '#app/caster/script/script';
import type { MapLayout } from '#core/model/map-layout';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';

/* Describes entries of the kill feed for the simulated chats. */

export function epicNameOf({ kind, victimName }: KillFeedEntry): string {
  if (victimName.includes('先锋')) return '裂隙先锋';
  if (victimName.includes('远古')) return '远古巨龙';
  return kind === 'baron' ? '九渊大龙' : '元素灵龙';
}

/** Inhibitors are listed among the towers. */
export function structureOf({ crowdWords }: ChatScript, { victimName }: KillFeedEntry): string {
  return victimName.includes('水晶') ? crowdWords.inhibitor : crowdWords.turret;
}

export function zoneOf(map: MapLayout, { coreX: x, coreY: y }: KillFeedEntry): string | undefined {
  return x === undefined || y === undefined ? undefined : zoneNameAt(map, { x, y });
}

/** Only heroes are praised for a kill, not turrets or minions. */
export function isHeroKill({ kind = 'kill', killerTeam, killerHeroId }: KillFeedEntry): boolean {
  return kind === 'kill' && killerTeam !== 'neutral' && Boolean(killerHeroId);
}
