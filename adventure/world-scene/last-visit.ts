import { latestSave } from '#adventure/save/save-keeper';

/** How long others wait for the last save of an earlier visit. */
const LAST_VISIT_MS = 5000;

/** Must be awaited before the stored world is read or changed. */
export function lastVisitIsSaved(): Promise<unknown> {
  return Promise.race([latestSave(), new Promise((resolve) => setTimeout(resolve, LAST_VISIT_MS))]);
}
