/*
 * Keeps the map of displayed players in step with the server's records and moves their figures
 * between reports. `upsertPeer` writes a reported position only into the target fields of a player
 * it already knows, and `approachTargets` closes the gap frame by frame. A new player starts on
 * the target, so nothing glides in from elsewhere. Sect and hero ids are resolved on the way in,
 * so a peer already carries the names and colour of its badge.
 */
import { resolveKnownHeroId } from '#adventure/common/known-heroes';
import type { WorldPlayerRecord } from '#adventure/visit/world-messages';
import { worldSects } from '#adventure/world/catalog/sects';
import { BASE_BOUNTY_GOLD } from '#adventure/world/characters/world-character';
import type { PkMode, WorldPoint } from '#adventure/world/state/world-records';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import { say } from '#ui/language/i18n';

/** Another player as displayed. */
export interface WorldPeer extends WorldPoint, SectBadge {
  id: string;
  name: string;
  heroId: string;
  skinId?: string;
  level: number;
  hp: number;
  maxHp: number;
  items?: string[];
  bountyGold?: number;
  killStreak?: number;
  pkMode: PkMode;
  sinValue: number;
  action: string;
  sectId: string | null;
  /** The last reported position, towards which the figure moves. */
  targetX: number;
  targetY: number;
  targetZ: number;
  facing: number;
  flying: boolean;
  /** False for simulated figures. */
  isRealPeer: boolean;
}

interface SectBadge {
  sectNameZh: string;
  sectNameEn: string;
  sectColor: string;
}

const NO_SECT = { nameZh: '散修道友', nameEn: 'Rogue Cultivator', color: '#7dd3fc' };
/**
 * Per second: at 60 frames a second, a figure covers 16 / 60, about 27 %, of the remaining
 * distance in each frame.
 */
const APPROACH_RATE = 16;

export function resolveSectBadge(sectId?: string | null): { nameZh: string; nameEn: string; color: string } {
  const { nameZh, nameEn, color } = worldSects.find(({ id }) => id === sectId) ?? NO_SECT;
  return { nameZh, nameEn, color };
}

export function badgeFields(sectId: string | null): SectBadge & { sectId: string | null } {
  const { nameZh, nameEn, color } = resolveSectBadge(sectId);
  return { sectId, sectNameZh: nameZh, sectNameEn: nameEn, sectColor: color };
}

export function resolvePeerHeroId(heroId: string | undefined): string {
  return resolveKnownHeroId(heroId ?? DEFAULT_HERO_ID);
}

/** A known player moves gradually to the new position and keeps all data not included in the record. */
export function upsertPeer(peers: Map<string, WorldPeer>, record: WorldPlayerRecord): void {
  const { id, x, y, z, pkMode, flying, sectId } = record;
  const known = peers.get(id);
  const peer = known ?? newPeer(record);
  // Handled apart from the other fields because the id has to be resolved; an empty or missing one
  // keeps the known hero.
  if (known && record.heroId) known.heroId = resolvePeerHeroId(record.heroId);
  const { facing, level, sinValue, skinId, hp, maxHp, items, bountyGold, killStreak, action } = record;
  const told = { facing, level, sinValue, skinId, hp, maxHp, items, bountyGold, killStreak, action };
  // An undefined value would overwrite the known one in `Object.assign`, whereas 0 counts as news.
  // For a new peer nothing is copied, since the raw record would undo the defaults of `newPeer`,
  // such as the lowest level of 1.
  const news = Object.entries(known ? told : {}).filter(([, value]) => value !== undefined);
  Object.assign(peer, Object.fromEntries(news), badgeFields(sectId), { pkMode, flying });
  peer.targetX = x;
  peer.targetY = y;
  peer.targetZ = z;
  peers.set(id, peer);
}

export function approachTargets(peers: Iterable<WorldPeer>, dt: number): void {
  // Capped at 1, so a frame of 0.0625 s or longer lands on the target instead of overshooting it.
  const share = Math.min(1, APPROACH_RATE * dt);
  for (const peer of peers) {
    peer.x += (peer.targetX - peer.x) * share;
    peer.y += (peer.targetY - peer.y) * share;
    peer.z += (peer.targetZ - peer.z) * share;
  }
}

function newPeer(record: WorldPlayerRecord): WorldPeer {
  const { id, x, y, z, pkMode, flying, sectId, skinId, items } = record;
  const level = Math.max(1, record.level || 1);
  // Stands in for health missing from the record: 1150 at level 10.
  const usualHp = 700 + 45 * level;
  return {
    id,
    x,
    y,
    z,
    pkMode,
    flying,
    skinId,
    items,
    level,
    ...badgeFields(sectId),
    name: record.name || say('天命者', 'Destined One'),
    heroId: resolvePeerHeroId(record.heroId),
    hp: record.hp ?? usualHp,
    maxHp: record.maxHp ?? usualHp,
    bountyGold: record.bountyGold ?? BASE_BOUNTY_GOLD,
    killStreak: record.killStreak ?? 0,
    sinValue: record.sinValue ?? 0,
    action: record.action ?? 'idle',
    targetX: x,
    targetY: y,
    targetZ: z,
    facing: record.facing ?? 0,
    isRealPeer: true,
  };
}
