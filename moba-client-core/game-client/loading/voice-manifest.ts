import type { GameClient } from '#client/game-client/game-client';
import { readVoiceManifest, VOICE_MANIFEST_URL } from '#client/sound/voice-manifest';

const BATTLE_MUSIC_PATH = 'assets/audio/bgm/battle_normal.m4a';

/** Tells the sound which files the release has. Without the list it makes every sound itself, so nothing here fails. */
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
    // Missing, unreachable or malformed.
  }
}
