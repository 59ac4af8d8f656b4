import { create } from 'zustand';
import { showFailure } from '#app/shell/shell-model';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

export type TextPair = readonly [zh: string, en: string];

interface ServerAction {
  /** Names the action and its target: "gift:<roleId>:<giftId>". */
  marker: string;
  /** Asks the server, and returns what to tell the player. */
  run(): Promise<TextPair>;
  /** For a failure that has no words of its own. */
  failure: TextPair;
  /** Reads anew what the action has changed. */
  reload?(): Promise<unknown>;
}

const useRunning = create<ReadonlySet<string>>(() => new Set());

/** An action that is running does not start again: a double click pays once. */
export async function perform({ marker, run, failure, reload }: ServerAction): Promise<void> {
  if (useRunning.getState().has(marker)) return;
  useRunning.setState((running) => new Set(running).add(marker), true);
  try {
    showToast(say(...(await run())), { tone: 'jade' });
  } catch (error) {
    showFailure(error, say(...failure));
  }
  // Also after a failure: the action may have succeeded with only its reply lost.
  await reload?.().catch(() => {});
  useRunning.setState((running) => new Set([...running].filter((other) => other !== marker)), true);
}

export function useIsRunning(marker: string): boolean {
  return useRunning((running) => running.has(marker));
}

/** For a control that can come to lie under the pointer between two clicks: the second was meant for another. */
export function onFirstClick(act: () => unknown) {
  return ({ detail: clicks }: Pick<MouseEvent, 'detail'>) => clicks <= 1 && act();
}
