import { playReplay } from '#app/battle/launch/spectator-launches';
import { loadOrShowError } from '#app/replays/vault/replay-actions';

export async function openVaultReplay(id: string, openExporter = false): Promise<void> {
  const replay = await loadOrShowError(id);
  if (replay) playReplay({ ...replay, bytes: replay.replayBytes }, openExporter);
}
