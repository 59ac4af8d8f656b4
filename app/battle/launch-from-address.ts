import { botMatchConfig } from '#battle/bot-match';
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
  const quality = wishes.get('quality') ?? '';
  return {
    match: { ...wishedMatch(wishes), waitForLoadReady: true, useWorker: !wishes.has('noworker') },
    quality: Object.hasOwn(RENDER_QUALITY_PRESETS, quality) ? (quality as QualityName) : undefined,
  };
}

/** Whoever watches a seed, and asks for no hero, sees the match that `npm run match` plays for that seed. */
function wishedMatch(wishes: URLSearchParams): LocalCoreConfig {
  const modeId = MODE_IDS.find((id) => id === wishes.get('mode')) ?? 'classic_5v5';
  const localHeroId = DEFAULT_HERO_ROSTER_IDS.find((id) => id === wishes.get('hero'));
  const aiTier = wishes.get('tier') ?? 'normal';
  const wishedSeed = Number.parseInt(wishes.get('seed') ?? '', 10);
  const seed = Number.isFinite(wishedSeed) ? wishedSeed : undefined;
  const spectate = wishes.has('spectate');
  if (spectate && !localHeroId && seed !== undefined && seed >= 0) {
    return botMatchConfig({ modeId, seed, tiers: { blue: aiTier, red: aiTier } });
  }
  return { modeId, localHeroId, aiTier, seed, spectate };
}
