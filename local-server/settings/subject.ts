/*
 * Keeps one JSON document of settings per account, guarded by a version number. A client sends
 * back the version it has read, and a save based on an outdated one is refused instead of
 * overwriting newer data.
 */
import * as v from 'valibot';
import type { SETTINGS_OPERATIONS } from '#shared/account-api/settings';
import { refuse } from '../frame/refusal';
import { NOTHING, wholeNumber } from '../frame/shapes';
import type { Call, Handlers, Subject } from '../frame/subject';

const TABLES = `
  CREATE TABLE settings (account_id TEXT PRIMARY KEY REFERENCES accounts, version INTEGER NOT NULL, data TEXT NOT NULL);
`;

const handlers: Handlers<typeof SETTINGS_OPERATIONS> = {
  getSettings: {
    shape: NOTHING,
    answer(call) {
      const { version, data } = storedSettings(call);
      return { version, data: JSON.parse(data) };
    },
  },
  saveSettings: {
    shape: v.object({ data: v.record(v.string(), v.unknown()), version: wholeNumber() }),
    answer(call, { data, version }) {
      // An account without a row counts as version 0. Its first save must therefore send 0 and
      // stores 1, and another save that still sends 0 is refused.
      if (storedSettings(call).version !== version) refuse('VERSION_CONFLICT');
      call.server.db.run(
        'INSERT OR REPLACE INTO settings VALUES (?, ?, ?)',
        call.accountId,
        version + 1,
        JSON.stringify(data),
      );
      return { version: version + 1 };
    },
  },
};

export const SETTINGS = { name: 'settings', migrations: [TABLES], handlers } satisfies Subject;

function storedSettings({ server, accountId }: Call) {
  const sql = 'SELECT version, data FROM settings WHERE account_id = ?';
  return server.db.get<{ version: number; data: string }>(sql, accountId) ?? { version: 0, data: '{}' };
}
