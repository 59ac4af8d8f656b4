import { useEffect } from 'react';
import { create, type StoreApi } from 'zustand';

/* A visit lasts as long as the window: what a tab has loaded, and what was chosen there, outlasts a look at another. */

const visited = new Map<unknown, () => void>();
const useChoices = create<ReadonlyMap<string, unknown>>(() => new Map());

/** Loads a model whenever its tab comes. */
export function useVisit<State>(model: StoreApi<State>, load: () => unknown): void {
  useEffect(() => {
    visited.set(model, () => model.setState(model.getInitialState()));
    load();
  }, [model, load]);
}

/** Like `useState`, for the length of the visit. */
export function useChoice<Value>(name: string, initial: Value) {
  const value = useChoices((choices) => choices.get(name) ?? initial) as Value;
  const choose = (choice: Value) =>
    useChoices.setState((choices) => new Map(choices).set(name, choice), true);
  return [value, choose] as const;
}

/** The next visitor may be another account. */
export function endVisit(): void {
  for (const empty of visited.values()) empty();
  visited.clear();
  useChoices.setState(new Map(), true);
}
