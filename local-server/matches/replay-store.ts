import { mkdirSync, readdirSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { open } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { dirname, join } from 'node:path';
import { Readable } from 'node:stream';
import type { CloudReplay } from '#shared/account-api/matches';
import { refuse } from '../frame/refusal';
import type { Server } from '../frame/server';
import type { Call } from '../frame/subject';
import { findMatch, listHistory } from './history';

const REPLAYS_KEPT = 100;

/** How many replays an account can download at once. */
const DOWNLOADS = 3;

const createDownloads = () => new Map<string, ServerResponse[]>();

/**
 * Stores the replay of a match. The file is only visible when it is complete. The oldest replays are deleted
 * to make room.
 */
export function keepReplay(server: Server, matchId: string, bytes: Uint8Array): void {
  const path = pathOf(server, matchId);
  const folder = dirname(path);
  mkdirSync(folder, { recursive: true });
  const files = readdirSync(folder).map((name) => join(folder, name));
  const newestFirst = files.map((file) => ({ file, at: statSync(file).mtimeMs })).sort((a, b) => b.at - a.at);
  for (const { file } of newestFirst.slice(REPLAYS_KEPT - 1)) rmSync(file);
  try {
    writeFileSync(`${path}.part`, bytes);
    renameSync(`${path}.part`, path);
  } catch (error) {
    // Half a replay would take the last room on a full disk.
    rmSync(`${path}.part`, { force: true });
    throw error;
  }
}

export function listReplays(call: Call, limit?: number): CloudReplay[] {
  return listHistory(call, { limit }).flatMap((item) => {
    const file = statSync(pathOf(call.server, item.matchId), { throwIfNoEntry: false });
    return file ? [{ ...item, replayId: item.matchId, sizeBytes: file.size }] : [];
  });
}

/** Uses the stored match's id for the path, never the text of the request. */
export async function openReplay(server: Server, replayId: string) {
  const { matchId } = findMatch(server, replayId) ?? refuse('REPLAY_NOT_FOUND');
  const file = await open(pathOf(server, matchId)).catch(() => refuse('REPLAY_NOT_FOUND'));
  const { size } = await file.stat();
  return { size, stream: Readable.toWeb(file.createReadStream()) as ReadableStream<Uint8Array> };
}

/** If the account already downloads several replays, the oldest download ends. */
export function admitDownload(server: Server, accountId: string, download: ServerResponse): void {
  const downloads = server.state(createDownloads);
  const own = [...(downloads.get(accountId) ?? []), download];
  downloads.set(accountId, own);
  download.once('close', () => {
    const rest = downloads.get(accountId)!.filter((other) => other !== download);
    if (rest.length > 0) downloads.set(accountId, rest);
    else downloads.delete(accountId);
  });
  if (own.length > DOWNLOADS) own[0]!.destroy();
}

function pathOf({ dataDir }: Server, matchId: string): string {
  return join(dataDir, 'replays', `${matchId}.vrreplay`);
}
