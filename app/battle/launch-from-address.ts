import type { LocalCoreConfig } from '#battle/launch-config';
import { type QualityName, RENDER_QUALITY_PRESETS } from '#client/render/quality-presets';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { MODE_IDS } from '#core/map/mode-rules';

export interface BattleLaunch {
  match: LocalCoreConfig;
  /** Instead of the quality of the player's settings. */
  quality?: QualityName;
}

/** A match against bots; the address can name its mode, hero, difficulty, seed and picture quality. */
export function launchFromAddress(search: string): BattleLaunch {
  const wishes = new URLSearchParams(search);
  const modeId = wishes.get('mode') ?? '';
  const heroId = wishes.get('hero') ?? '';
  const seed = Number.parseInt(wishes.get('seed') ?? '', 10);
  const quality = wishes.get('quality') ?? '';
  const match: LocalCoreConfig = {
    modeId: MODE_IDS.includes(modeId) ? modeId : 'classic_5v5',
    localHeroId: DEFAULT_HERO_ROSTER_IDS.includes(heroId) ? heroId : undefined,
    aiTier: wishes.get('tier') ?? 'normal',
    seed: Number.isFinite(seed) ? seed : undefined,
    spectate: wishes.has('spectate'),
    waitForLoadReady: true,
    useWorker: !wishes.has('noworker'),
  };
  return {
    match,
    quality: Object.hasOwn(RENDER_QUALITY_PRESETS, quality) ? (quality as QualityName) : undefined,
  };
}
