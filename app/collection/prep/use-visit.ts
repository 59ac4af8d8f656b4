import { useEffect } from 'react';
import type { StoreApi } from 'zustand';

/** Loads a model when its tab comes, and empties it when the tab goes: the next visitor may be another account. */
export function useVisit<State>(model: StoreApi<State>, load: () => unknown): void {
  useEffect(() => {
    load();
    return () => model.setState(model.getInitialState());
  }, [model, load]);
}
