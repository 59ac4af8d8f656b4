import { create } from 'zustand';
import { showFailure } from '#app/shell/shell-model';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

interface ServerAction {
  /** Identifies the action and its target: "gift:<roleId>:<giftId>". */
  marker: string;
  /** Makes the request and returns the message for the player. */
  run(): Promise<TextPair>;
  /** Shown if the action fails with an error that has no message of its own. */
  failure: TextPair;
  /** Loads the data that the action has changed. */
  reload?(): Promise<unknown>;
}

const useRunning = create<ReadonlySet<string>>(() => new Set());

/**
 * Runs an action and shows its result. While it is running, it cannot be started again, so a double click
 * pays only once.
 */
export async function perform({ marker, run, failure, reload }: ServerAction): Promise<void> {
  if (useRunning.getState().has(marker)) return;
  useRunning.setState((running) => new Set(running).add(marker), true);
  try {
    showToast(say(...(await run())), { tone: 'jade' });
    await reload?.().catch(() => {});
  } catch (error) {
    showFailure(error, say(...failure));
    // The action may have succeeded and only its reply was lost. A second try need not wait for this.
    void reload?.().catch(() => {});
  }
  useRunning.setState((running) => new Set([...running].filter((other) => other !== marker)), true);
}

export function useIsRunning(marker: string): boolean {
  return useRunning((running) => running.has(marker));
}
