import Sqlite from 'libsql';

/** SQLite knows no flags: store them as 0 and 1. */
export type SqlValue = string | number | Uint8Array | null;

/** The server's one SQLite file. Values reach a statement only as parameters. */
export class Database {
  private readonly sqlite: Sqlite.Database;
  private readonly statements = new Map<string, Sqlite.Statement>();
  private readonly awaitingCommit: (() => void)[] = [];
  private depth = 0;

  constructor(path: string) {
    this.sqlite = new Sqlite(path);
    // With a write-ahead log a commit has left the process when it returns, so it outlives a kill.
    this.sqlite.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON');
  }

  get<Row>(sql: string, ...values: SqlValue[]): Row | undefined {
    return this.all<Row>(sql, ...values)[0];
  }

  all<Row>(sql: string, ...values: SqlValue[]): Row[] {
    return this.prepared(sql).all(values) as Row[];
  }

  /** Answers how many rows changed. */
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
      this.script('ROLLBACK TO work; RELEASE work');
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

  close(): void {
    this.statements.clear();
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
