import { create } from 'zustand';

export type PrepTab = 'heroes' | 'bag' | 'sect' | 'history' | 'tasks';

/** The tab is undefined until the player has chosen another than the first. */
export const usePrep = create<{ activeTab?: PrepTab }>(() => ({}));

export function showPrepTab(activeTab: PrepTab): void {
  usePrep.setState({ activeTab });
}
