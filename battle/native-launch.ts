import { type BattleLaunchConfig, fightsBots } from '#battle/launch-config';
import { handToShell, isNativeBattleAvailable, type NativeBattleEndResult } from '#battle/native-bridge';
import { resolveTierSpec } from '#core/bots/difficulty/realms';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { Locale } from '#shared/text/locale';
import { isTranslated } from '#shared/text/translate';

/** The modes that the shells' battle module plays. */
export const nativeBattleModeIds: readonly string[] = [
  'classic_5v5',
  'classic_3v3',
  'classic_1v1',
  'quick_5v5',
  'aram',
  'urf',
  'training',
  'battle_10v10',
  'clone_5v5',
  'doom_bots',
];

/** A launch with the field names of both the page and the battle module. */
type NativeBattleRequest = BattleLaunchConfig & { heroId?: string; hero?: string; token?: string };

/** Returns whether the app has accepted the battle; otherwise it runs in the page. */
export function startNativeBattle(
  launch: BattleLaunchConfig,
  onEnd: (end: NativeBattleEndResult) => void,
): boolean {
  const { localHeroId: hero, wsToken: token, aiTier } = launch;
  const locale: Locale = isTranslated() ? 'en-US' : 'zh-CN';
  const request = { ...launch, heroId: hero, hero, token, aiTier: resolveTierSpec(aiTier).tier, locale };
  return canStartNativeBattle(request) && handToShell(request, onEnd);
}

/**
 * The module plays online battles, watched or not, and local ones with a player. It has no replays and showcases, and
 * no controls for the training ground.
 */
function canStartNativeBattle(request: NativeBattleRequest): boolean {
  const { kind, modeId, spectate, matchId, wsUrl, heroId = '' } = request;
  if (!isNativeBattleAvailable() || !nativeBattleModeIds.includes(modeId)) return false;
  const isWatched = spectate === true;
  if (!isWatched && !HERO_DATA_TABLE.has(heroId)) return false;
  if (kind === 'online') return isWatched || Boolean(matchId && wsUrl);
  return fightsBots(request);
}
