import type { GameClient } from '#client/game-client/game-client';
import { readVoiceManifest, VOICE_MANIFEST_URL } from '#client/sound/voice-manifest';

const BATTLE_MUSIC_PATH = 'assets/audio/bgm/battle_normal.m4a';

/**
 * Tells the audio system which files the release contains. Without the list all sounds are generated, so
 * errors are ignored.
 */
export async function loadBundledVoManifest(client: GameClient): Promise<void> {
  const { audio, platform } = client;
  try {
    const manifest = await platform.fetchJson?.(VOICE_MANIFEST_URL);
    if (!manifest || client.disposed) return;
    audio.registerManifest(manifest);
    if (platform.isMiniGame) {
      client.miniBattleMusicPending = readVoiceManifest(manifest).bgm.some(
        ({ path }) => path === BATTLE_MUSIC_PATH,
      );
      return;
    }
    const heroIds = client.latestUnits.flatMap(({ kind, heroId }) =>
      kind === 'hero' && heroId ? heroId : [],
    );
    audio.prewarmBattleAudio(client.getLocalHeroRenderState()?.heroId, heroIds);
  } catch {
    // The list is missing, unreachable or invalid.
  }
}
