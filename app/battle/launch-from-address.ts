import type { LocalCoreConfig } from '#battle/launch-config';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { MODE_IDS } from '#core/map/mode-rules';

/** A match against bots; the address can name its mode, hero, difficulty and seed. */
export function launchFromAddress(search: string): LocalCoreConfig {
  const wishes = new URLSearchParams(search);
  const modeId = wishes.get('mode') ?? '';
  const heroId = wishes.get('hero') ?? '';
  const seed = Number.parseInt(wishes.get('seed') ?? '', 10);
  return {
    modeId: MODE_IDS.includes(modeId) ? modeId : 'classic_5v5',
    localHeroId: DEFAULT_HERO_ROSTER_IDS.includes(heroId) ? heroId : undefined,
    aiTier: wishes.get('tier') ?? 'normal',
    seed: Number.isFinite(seed) ? seed : undefined,
    spectate: wishes.has('spectate'),
    waitForLoadReady: true,
    useWorker: !wishes.has('noworker'),
  };
}
