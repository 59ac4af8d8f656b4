import type { BattleLaunchConfig } from '#battle/launch-config';
import { handToShell, type NativeBattleEndResult } from '#battle/native-bridge';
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

/** For battles on a server. Returns whether the app has accepted it; otherwise it runs in the page. */
export function startNativeBattle(
  launch: BattleLaunchConfig,
  onEnd: (end: NativeBattleEndResult) => void,
): boolean {
  const { localHeroId: hero, wsToken: token } = launch;
  const locale: Locale = isTranslated() ? 'en-US' : 'zh-CN';
  const request = { ...launch, heroId: hero, hero, token, locale };
  return canStartNativeBattle(request) && handToShell(request, onEnd);
}

function canStartNativeBattle(request: NativeBattleRequest): boolean {
  const { modeId, spectate, matchId, wsUrl, heroId = '' } = request;
  if (!nativeBattleModeIds.includes(modeId) || !matchId || !wsUrl) return false;
  return spectate === true || HERO_DATA_TABLE.has(heroId);
}
