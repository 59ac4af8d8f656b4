import Sqlite from 'libsql';

/** SQLite knows no flags: store them as 0 and 1. */
export type SqlValue = string | number | Uint8Array | null;

/** Thrown if the data file cannot be used. */
export class DataFileFault extends Error {
  constructor(
    readonly kind: 'in_use' | 'damaged',
    readonly path: string,
    cause: unknown,
  ) {
    super(`${path} is ${kind}`, { cause });
  }
}

const TRIES = 20;
const TRY_AGAIN_MS = 100;

/** Waits briefly if another program is reading the file; if it stays locked, another server is using it. */
export async function openDatabase(path: string): Promise<Database> {
  for (let tries = 1; ; tries++) {
    try {
      return new Database(path);
    } catch (error) {
      const { code = '' } = error as { code?: string };
      if (/^SQLITE_(NOTADB|CORRUPT)/.test(code)) throw new DataFileFault('damaged', path, error);
      if (!code.startsWith('SQLITE_BUSY')) throw error;
      if (tries === TRIES) throw new DataFileFault('in_use', path, error);
    }
    await new Promise((resolve) => setTimeout(resolve, TRY_AGAIN_MS));
  }
}

/** The server's one SQLite file, and nobody else's while it is open. Values reach a statement only as parameters. */
export class Database {
  private readonly sqlite: Sqlite.Database;
  private readonly statements = new Map<string, Sqlite.Statement>();
  private readonly awaitingCommit: (() => void)[] = [];
  private depth = 0;

  constructor(path: string) {
    this.sqlite = new Sqlite(path);
    try {
      // With a write-ahead log, committed data survives if the process is killed.
      this.script('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL');
      this.script('PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON');
      const [fault] = this.all<{ quick_check: string }>('PRAGMA quick_check(1)');
      if (fault?.quick_check !== 'ok')
        throw Object.assign(new Error(fault?.quick_check), { code: 'SQLITE_CORRUPT' });
    } catch (error) {
      this.sqlite.close();
      throw error;
    }
  }

  get<Row>(sql: string, ...values: SqlValue[]): Row | undefined {
    return this.all<Row>(sql, ...values)[0];
  }

  all<Row>(sql: string, ...values: SqlValue[]): Row[] {
    return this.prepared(sql).all(values) as Row[];
  }

  /** Returns how many rows changed. */
  run(sql: string, ...values: SqlValue[]): number {
    return this.prepared(sql).run(values).changes;
  }

  /** Several statements without parameters. */
  script(sql: string): void {
    this.sqlite.exec(sql);
  }

  /** All of the work or, when it throws, none of it. Transactions nest; one ends at the work's first `await`. */
  transaction<Result>(work: () => Result): Result {
    const awaitingBefore = this.awaitingCommit.length;
    let result: Result;
    this.run('SAVEPOINT work');
    this.depth++;
    try {
      result = work();
      this.run('RELEASE work');
    } catch (error) {
      this.awaitingCommit.length = awaitingBefore;
      // SQLite may already have undone the transaction, for example because the disk is full. The outermost
      // one is always rolled back completely.
      if (this.sqlite.inTransaction)
        this.script(this.depth > 1 ? 'ROLLBACK TO work; RELEASE work' : 'ROLLBACK');
      throw error;
    } finally {
      this.depth--;
    }
    if (this.depth === 0) for (const task of this.awaitingCommit.splice(0)) task();
    return result;
  }

  /** For telling the world of a change: runs once the open transaction holds, and never if it fails. */
  afterCommit(task: () => void): void {
    if (this.depth === 0) task();
    else this.awaitingCommit.push(task);
  }

  /**
   * Leaving this mode moves all data into one file. It also releases the file, which SQLite otherwise does
   * only after garbage collection.
   */
  close(): void {
    this.statements.clear();
    this.script('PRAGMA journal_mode = DELETE; PRAGMA locking_mode = NORMAL; SELECT 1 FROM sqlite_schema');
    this.sqlite.close();
  }

  private prepared(sql: string): Sqlite.Statement {
    let statement = this.statements.get(sql);
    if (!statement) {
      statement = this.sqlite.prepare(sql);
      this.statements.set(sql, statement);
    }
    return statement;
  }
}
