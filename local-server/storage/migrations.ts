import type { Database } from './database';

/** Runs the steps of a subject that the file has not seen yet. Each subject counts its own steps. */
export function migrate(db: Database, subject: string, steps: readonly string[]): void {
  db.script('CREATE TABLE IF NOT EXISTS migrations (subject TEXT PRIMARY KEY, steps INTEGER NOT NULL)');
  const done =
    db.get<{ steps: number }>('SELECT steps FROM migrations WHERE subject = ?', subject)?.steps ?? 0;
  if (done >= steps.length) return;
  db.transaction(() => {
    for (const step of steps.slice(done)) db.script(step);
    db.run('INSERT OR REPLACE INTO migrations VALUES (?, ?)', subject, steps.length);
  });
}
