import { existsSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { describeFailure } from './operator-words';
import { openDatabase } from './storage/database';

/** The folder of the setting DATA_DIR, otherwise `data/` beside the code. */
export const dataDir = resolve(process.env.DATA_DIR || fileURLToPath(new URL('../data', import.meta.url)));

export const dataFileIn = (folder: string) => join(folder, 'vantor-rift.sqlite');

/** Ends this process if the data can't be used, for example because another server is running. */
export async function requireUsableData(): Promise<void> {
  const file = dataFileIn(dataDir);
  if (!existsSync(file)) return;
  try {
    (await openDatabase(file)).close();
  } catch (error) {
    console.error(describeFailure(error));
    process.exit(1);
  }
}
