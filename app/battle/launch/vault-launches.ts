import { playReplay } from '#app/battle/launch/spectator-launches';
import { loadOrShowError } from '#app/replays/vault/replay-actions';
import { useShell } from '#app/shell/shell-model';

export async function openVaultReplay(id: string, openExporter = false): Promise<void> {
  const { screen } = useShell.getState();
  const replay = await loadOrShowError(id);
  // Whoever has gone elsewhere meanwhile may be in a match, which the replay would end.
  if (!replay || useShell.getState().screen !== screen) return;
  playReplay({ ...replay, bytes: replay.replayBytes }, openExporter);
}
