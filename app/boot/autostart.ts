import { runePageFor } from '#app/collection/inscriptions/inscription-model';
import { botMatchConfig } from '#battle/bot-match';
import type { BattleLaunchConfig } from '#battle/launch-config';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';

/**
 * Creates the match described by the page's address. `autostart` is the mode; `hero`, `side`, `tier` and
 * `seed` are optional. With `spectate`, or as `autostart=spectate`, the match is watched with a delay of
 * `delay` seconds. Watching a seed without a hero shows the same match as `npm run match` with that seed.
 */
export function autostartLaunch(wishes: URLSearchParams): BattleLaunchConfig {
  const name = (wishes.get('autostart') ?? '').toLowerCase();
  const modeId = parseAutostartMode(name);
  const spectate = name === 'spectate' || wishes.has('spectate');
  const localHeroId = DEFAULT_HERO_ROSTER_IDS.find((id) => id === wishes.get('hero'));
  const aiTier = wishes.get('tier') ?? (spectate ? 'hard' : 'normal');
  const wishedSeed = Number.parseInt(wishes.get('seed') ?? '', 10);
  const seed = wishedSeed >= 0 ? wishedSeed : undefined;
  const hostWishes =
    spectate && !localHeroId && seed !== undefined
      ? botMatchConfig({ modeId, seed, tiers: { blue: aiTier, red: aiTier } })
      : { seed, localTeam: wishes.get('side') === 'red' ? ('red' as const) : undefined };
  const broadcastDelaySec = spectate ? Number(wishes.get('delay')) : 0;
  return {
    kind: 'local',
    modeId,
    aiTier,
    localHeroId,
    runePage: runePageFor(localHeroId ?? DEFAULT_HERO_ID),
    spectate,
    hostWishes: { ...hostWishes, broadcastDelaySec },
  };
}

const OWN_NAMES = new Set(['aram', 'urf', 'clone', 'doom', 'training', 'royale']);

function parseAutostartMode(name: string): string {
  const teams = /^(?:bot_|classic_)?(1v1|3v3|10v10)$/.exec(name)?.[1] ?? '5v5';
  return OWN_NAMES.has(name) ? name : `classic_${teams}`;
}
