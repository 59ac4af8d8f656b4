/** Enough for two replies in a row on a very slow line. */
const PATIENCE_MS = 30_000;

/** Requests may hang without ever failing. Rejects if there is no result in time; a late one is ignored. */
export function inTime<Result>(result: Promise<Result>, ms = PATIENCE_MS): Promise<Result> {
  return Promise.race([
    result,
    new Promise<never>((_, reject) => {
      setTimeout(() => reject(new Error()), ms);
    }),
  ]);
}

/** Returns a function that runs changes one after another. One that hangs holds up the next only for this time. */
export function takeTurns(ms?: number) {
  let latest: Promise<unknown> = Promise.resolve();
  return <Result>(change: () => Promise<Result>): Promise<Result> => {
    const turn = latest.then(change);
    latest = inTime(turn, ms).catch(() => {});
    return turn;
  };
}
