import { createStore } from 'zustand/vanilla';
import type { Tone } from '#ui/theme/tone';

interface Toast {
  id: number;
  text: string;
  tone: Tone;
}

const MOST_TOASTS = 3;
let lastId = 0;

export const toastStore = createStore<readonly Toast[]>(() => []);

/** Shows a line at the top of the app for a while. The same line said again takes the place of the first. */
export function showToast(
  text: string,
  { tone = 'gold', ms = 3000 }: { tone?: Tone; ms?: number } = {},
): void {
  const id = ++lastId;
  toastStore.setState(
    (toasts) => [...toasts.filter((toast) => toast.text !== text), { id, text, tone }].slice(-MOST_TOASTS),
    true,
  );
  setTimeout(() => toastStore.setState((toasts) => toasts.filter((toast) => toast.id !== id), true), ms);
}
