import { create } from 'zustand';

export type PrepTab = 'heroes' | 'bag' | 'sect' | 'history' | 'tasks';

/** `activeTab` is undefined while the window is closed. */
export const usePrep = create<{ activeTab?: PrepTab }>(() => ({}));

export function showPrepTab(activeTab: PrepTab): void {
  usePrep.setState({ activeTab });
}
