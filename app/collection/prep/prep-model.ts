import { create } from 'zustand';

export type PrepTab = 'heroes' | 'bag' | 'sect' | 'history' | 'tasks';

/** Both are undefined while the window is closed. */
export const usePrep = create<{ activeTab?: PrepTab; openedOn?: PrepTab }>(() => ({}));

/** Who returns from another window finds the tab that was left. */
export function openPrepOn(tab: PrepTab): void {
  if (usePrep.getState().openedOn !== tab) usePrep.setState({ activeTab: tab, openedOn: tab });
}

export function showPrepTab(activeTab: PrepTab): void {
  usePrep.setState({ activeTab });
}
