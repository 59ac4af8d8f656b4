import { zoneNameAt } from '#app/caster/facts/zones';
import type { MapLayout } from '#core/model/map-layout';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';

/* An entry of the kill feed as the chats speak of it. */

export function epicNameOf({ kind, victimName }: KillFeedEntry): string {
  if (victimName.includes('先锋')) return '裂隙先锋';
  if (victimName.includes('远古')) return '远古巨龙';
  return kind === 'baron' ? '九渊大龙' : '元素灵龙';
}

export function zoneOf(map: MapLayout, { coreX: x, coreY: y }: KillFeedEntry): string | undefined {
  return x === undefined || y === undefined ? undefined : zoneNameAt(map, { x, y });
}

/** Nobody praises a turret or a minion. */
export function isHeroKill({ kind = 'kill', killerTeam, killerHeroId }: KillFeedEntry): boolean {
  return kind === 'kill' && killerTeam !== 'neutral' && Boolean(killerHeroId);
}
