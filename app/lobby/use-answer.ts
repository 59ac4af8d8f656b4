import { useEffect, useState } from 'react';

/**
 * The answer to a question that is asked anew whenever the function changes: undefined while it is awaited, null if
 * none came. A late answer to an earlier question is dropped.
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
