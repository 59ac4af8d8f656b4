/*
 * Connects the replay vault to downloads, file import and messages for the player. An imported
 * file is opened, compared with the stored replays and, if new, passed to keepReplay, which gives
 * it an id and saves it. Downloads by id go through loadOrShowError, which reports a missing
 * replay and returns undefined, so callers only have to stop.
 */
import {
  findVaultReplay,
  isKeptOnlyInMemory,
  loadVaultReplay,
  saveReplayToVault,
} from '#app/replays/vault/replay-vault';
import type { ReplayVaultEntry, ReplayVaultMeta, UnsavedReplay } from '#app/replays/vault/vault-records';
import { openReplayFile } from '#shared/replay/replay-file';
import { readFinalStats } from '#shared/replay/replay-projection';
import { downloadFile } from '#ui/files/download-file';
import { warnBeforeLeaving } from '#ui/files/warn-before-leaving';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/* Actions for lists of replays. Each one shows a message if it fails. */

export const REPLAY_FILE_ENDING = '.vrreplay';

export async function downloadVaultReplay(id: string): Promise<void> {
  const replay = await loadOrShowError(id);
  if (replay) downloadReplayFile(replay.replayBytes, `vantor_${replay.id}${REPLAY_FILE_ENDING}`);
}

export function downloadReplayFile(bytes: Uint8Array, name: string): void {
  downloadFile(new Blob([bytes.slice()], { type: 'application/octet-stream' }), name);
}

/**
 * Adds a file chosen by the player to the stored replays, unless it is one of them. Returns undefined if it is
 * not a replay.
 */
export async function importReplayFile(file: Blob): Promise<ReplayVaultMeta | undefined> {
  try {
    const replayBytes = new Uint8Array(await file.arrayBuffer());
    // Opening comes before the search, so a file that cannot be opened goes straight to the
    // message below.
    const replay = openReplayFile(replayBytes);
    const stored = await findVaultReplay(replayBytes);
    // The caller gets the existing description and cannot tell it from a new import.
    if (stored) return stored;
    const { modeId, durationMs, winner } = replay.header;
    const { blueKills, redKills } = readFinalStats(replay) ?? { blueKills: 0, redKills: 0 };
    // The await matters: without it, a rejection would bypass the catch below.
    return await keepReplay({
      source: 'import',
      modeId,
      durationSec: durationMs / 1000,
      winner,
      blueTeamName: '',
      redTeamName: '',
      blueKills,
      redKills,
      highlights: [],
      replayBytes,
    });
  } catch {
    showToast(say('录像文件已损坏，或不是本游戏的录像', "This file is damaged, or isn't a replay"));
    return undefined;
  }
}

export async function keepReplay(
  replay: Omit<UnsavedReplay, 'id' | 'createdAt' | 'pinned'>,
): Promise<ReplayVaultMeta> {
  const createdAt = Date.now();
  const id = `${replay.source}_${createdAt.toString(36)}`;
  // warnBeforeLeaving is called as soon as saving has begun, and what it returns is run when
  // saving ends, whether it succeeded or not.
  const saved = await saveReplayToVault({ ...replay, id, createdAt, pinned: false }).finally(
    warnBeforeLeaving(),
  );
  // A failed write does not reject but leaves the replay in memory, so this has to be asked after
  // saving.
  if (isKeptOnlyInMemory(id)) {
    showToast(
      say(
        '存储空间已满或不可用：本局录像只保留到页面关闭，请及时下载',
        'Storage is full or unavailable: download this replay before you close the game',
      ),
    );
  }
  return saved;
}

export async function loadOrShowError(id: string): Promise<ReplayVaultEntry | undefined> {
  const replay = await loadVaultReplay(id);
  if (!replay) showToast(say('未能读取这场录像', "This replay couldn't be read"));
  return replay;
}
