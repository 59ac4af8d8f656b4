import { create } from 'zustand';

export type PrepTab = 'heroes' | 'bag' | 'sect' | 'history' | 'tasks';

/** Both are undefined while the window is closed. `opening` is that of the shell when the tabs were last reset. */
export const usePrep = create<{ activeTab?: PrepTab; opening?: number }>(() => ({}));

export function showPrepTab(activeTab: PrepTab): void {
  usePrep.setState({ activeTab });
}
