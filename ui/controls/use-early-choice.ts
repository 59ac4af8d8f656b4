import { startTransition, useOptimistic } from 'react';

/**
 * Returns the value to show, and a function that changes it. If `onChange` returns a promise, the choice is already
 * shown until it settles, so that the next press can build on it.
 */
export function useEarlyChoice<Value>(
  value: Value,
  onChange: (choice: Value) => unknown,
): [Value, (choice: Value) => void] {
  const [shown, show] = useOptimistic(value);
  const choose = (choice: Value) => {
    const answer = onChange(choice);
    if (!(answer instanceof Promise)) return;
    startTransition(async () => {
      show(choice);
      await answer;
    });
  };
  return [shown, choose];
}
