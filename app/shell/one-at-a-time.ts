import type { StoreApi } from 'zustand';
import { showFailure } from '#app/shell/shell-model';
import { showToast } from '#ui/layers/toast-store';

export interface Busy {
  /** Names the action that is under way. */
  busy: string | null;
}

/**
 * The frame of a model's actions: none starts while another runs, and each ends in a toast. The work answers what to
 * tell of its success; `failure` is told of an error that has no words of its own.
 */
export function oneAtATime(model: Pick<StoreApi<Busy>, 'getState'> & { setState(patch: Busy): void }) {
  return async (id: string, failure: string, work: () => Promise<string | undefined>): Promise<void> => {
    if (model.getState().busy) return;
    model.setState({ busy: id });
    try {
      const success = await work();
      if (success) showToast(success);
    } catch (error) {
      showFailure(error, failure);
    }
    model.setState({ busy: null });
  };
}
