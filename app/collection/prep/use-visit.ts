import { useEffect } from 'react';
import { create, type StoreApi } from 'zustand';
import { useEachDay } from '#app/shell/use-each-day';

/*
 * State that lasts until the window is closed, so that the player can switch between tabs without losing what
 * was loaded and chosen.
 */

const visited = new Map<unknown, () => void>();
const useChoices = create<ReadonlyMap<string, unknown>>(() => new Map());

/** Loads the model each time the tab is shown and each day, and resets it when the window closes. */
export function useVisit<State>(model: StoreApi<State>, load: () => unknown): void {
  useEffect(() => {
    visited.set(model, () => model.setState(model.getInitialState()));
    load();
  }, [model, load]);
  useEachDay(load);
}

/** Like `useState`, but keeps the value until the window closes. */
export function useChoice<Value>(name: string, initial: Value) {
  const value = useChoices((choices) => choices.get(name) ?? initial) as Value;
  const choose = (choice: Value) =>
    useChoices.setState((choices) => new Map(choices).set(name, choice), true);
  return [value, choose] as const;
}

/** Everything is forgotten, because the next player may use another account. */
export function endVisit(): void {
  for (const empty of visited.values()) empty();
  visited.clear();
  useChoices.setState(new Map(), true);
}
