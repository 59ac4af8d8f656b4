import type { StoreApi } from 'zustand';
import { showFailure } from '#app/shell/shell-model';
import { showToast } from '#ui/layers/toast-store';

export interface Busy {
  /** Id of the running action; if several run, of the first. */
  busy: string | null;
}

/**
 * Ensures that only one of a model's actions runs at a time; each ends with a message. The work returns the
 * text for its success; `failure` is used for errors without a message of their own. With `alongside`, the
 * action runs even beside others, but not beside itself. After a failure, `reload` is called, because the action may
 * have succeeded and only its reply was lost.
 */
export function oneAtATime(
  model: Pick<StoreApi<Busy>, 'getState'> & { setState(patch: Busy): void },
  reload?: () => unknown,
) {
  const running = new Set<string>();
  const showBusy = () => {
    const [busy = null] = running;
    model.setState({ busy });
  };
  return async (
    id: string,
    failure: string,
    work: () => Promise<string | undefined>,
    alongside = false,
  ): Promise<void> => {
    if (alongside ? running.has(id) : model.getState().busy) return;
    running.add(id);
    showBusy();
    try {
      const success = await work();
      if (success) showToast(success);
    } catch (error) {
      showFailure(error, failure);
      void reload?.();
    }
    running.delete(id);
    showBusy();
  };
}
