import type { GameClient } from '#client/game-client/game-client';

const MANIFEST_PATH = '/assets/audio/vo-manifest.json';
const BATTLE_MUSIC_PATH = 'assets/audio/bgm/battle_normal.m4a';

interface VoiceManifest {
  bgm?: { status?: string; path?: string }[];
}

/** Tells the sound which files the release has. Without the list it makes every sound itself, so nothing here fails. */
export async function loadBundledVoManifest(client: GameClient): Promise<void> {
  const { audio, platform } = client;
  try {
    const manifest = (await platform.fetchJson?.(MANIFEST_PATH)) as VoiceManifest | null | undefined;
    if (!manifest || client.disposed) return;
    audio.registerManifest(manifest);
    if (platform.isMiniGame) {
      const { bgm = [] } = manifest;
      client.miniBattleMusicPending = bgm.some(
        ({ status, path }) => status === 'bundled' && path === BATTLE_MUSIC_PATH,
      );
      return;
    }
    const heroIds = client.latestUnits.flatMap(({ kind, heroId }) =>
      kind === 'hero' && heroId ? heroId : [],
    );
    audio.prewarmBattleAudio(client.getLocalHeroRenderState()?.heroId, heroIds);
  } catch {
    // Missing, unreachable or malformed.
  }
}
