import { mkdirSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { CloudReplay } from '#shared/account-api/matches';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { findMatch, listHistory } from './history';

const REPLAYS_KEPT = 100;

/**
 * Stores the replay of a match. The file is only visible when it is complete. The oldest replays are deleted
 * to make room.
 */
export function keepReplay(server: Server, matchId: string, bytes: Uint8Array): void {
  const path = pathOf(server, matchId);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(`${path}.part`, bytes);
  renameSync(`${path}.part`, path);
  const sql = 'SELECT id FROM matches ORDER BY created_at DESC LIMIT 1 OFFSET ?';
  const oldest = server.db.get<{ id: string }>(sql, REPLAYS_KEPT);
  if (oldest) rmSync(pathOf(server, oldest.id), { force: true });
}

export function listReplays(call: Call, limit?: number): CloudReplay[] {
  return listHistory(call, { limit }).flatMap((item) => {
    const file = statSync(pathOf(call.server, item.matchId), { throwIfNoEntry: false });
    return file ? [{ ...item, replayId: item.matchId, sizeBytes: file.size }] : [];
  });
}

/** Uses the stored match's id for the path, never the text of the request. */
export async function readReplay(server: Server, replayId: string): Promise<Uint8Array<ArrayBuffer>> {
  const { matchId } = findMatch(server, replayId) ?? refuse('REPLAY_NOT_FOUND');
  return readFile(pathOf(server, matchId)).catch(() => refuse('REPLAY_NOT_FOUND'));
}

function pathOf({ dataDir }: Server, matchId: string): string {
  return join(dataDir, 'replays', `${matchId}.vrreplay`);
}
