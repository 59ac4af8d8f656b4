import { useEffect, useState } from 'react';
import { useI18n } from '#ui/language/use-i18n';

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

/** The answer, and what a `List` needs to say that it failed and to ask again. */
export function useListAnswer<Answer>(ask: () => Promise<Answer>) {
  const { say } = useI18n();
  const [again, setAgain] = useState<Record<'ask' | 'repeat', typeof ask>>();
  const answer = useAnswer(again?.ask === ask ? again.repeat : ask);
  const error = answer === null ? say('未能载入', "This couldn't be loaded") : null;
  const onRetry = () => setAgain({ ask, repeat: () => ask() });
  return { answer, failure: { error, onRetry } };
}
