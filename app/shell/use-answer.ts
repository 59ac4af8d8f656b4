import { useEffect, useState } from 'react';

/**
 * Calls `ask` whenever the function changes and returns its answer: undefined while waiting, null if it
 * failed. Late answers to earlier calls are ignored.
 */
export function useAnswer<Answer>(ask: () => Promise<Answer> | undefined | false): Answer | null | undefined {
  const [latest, setLatest] = useState<{ ask: unknown; answer: Answer | null }>();
  useEffect(() => {
    let isWanted = true;
    const keep = (answer: Answer | null) => isWanted && setLatest({ ask, answer });
    Promise.resolve(ask() || null).then(keep, () => keep(null));
    return () => {
      isWanted = false;
    };
  }, [ask]);
  return latest?.ask === ask ? latest.answer : undefined;
}
