import { createStore } from 'zustand/vanilla';
import type { Tone } from '#ui/theme/tone';

interface Toast {
  id: number;
  text: string;
  tone: Tone;
}

let lastId = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

export const toastStore = createStore<Toast | null>(() => null);

/** Shows a message at the top of the app for a while. It replaces the one before. */
export function showToast(
  text: string,
  { tone = 'gold', ms = 3200 }: { tone?: Tone; ms?: number } = {},
): void {
  clearTimeout(timer);
  timer = setTimeout(clearToast, ms);
  toastStore.setState({ id: ++lastId, text, tone }, true);
}

/** Runs a change that clears the message, such as one of the screen, and shows it for the rest of its time. */
export function keepToastThrough(change: () => void): void {
  const toast = toastStore.getState();
  change();
  toastStore.setState(toast, true);
}

export function clearToast(): void {
  toastStore.setState(null, true);
}
