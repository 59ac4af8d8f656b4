import { playReplay } from '#app/battle/launch/spectator-launches';
import { loadOrShowError } from '#app/replays/vault/replay-actions';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/** The highlights of an imported file are unknown until it is watched, so there is nothing to export at first. */
export async function openVaultReplay(id: string, openExporter = false): Promise<void> {
  const replay = await loadOrShowError(id);
  if (!replay) return;
  const hasHighlights = replay.highlights.length > 0;
  playReplay({ ...replay, bytes: replay.replayBytes }, openExporter && hasHighlights);
  if (openExporter && !hasHighlights) {
    showToast(
      say(
        '这场录像还没有高光：看到精彩处，点“高光工坊”导出',
        'No highlights yet. At a good moment, open the Studio.',
      ),
    );
  }
}
