import { latestSave } from '#adventure/save/save-keeper';

/** How long the save of a visit that has ended may keep others waiting. */
const LAST_VISIT_MS = 5000;

/** For whoever is about to read or to change the stored world. */
export function lastVisitIsSaved(): Promise<unknown> {
  return Promise.race([latestSave(), new Promise((resolve) => setTimeout(resolve, LAST_VISIT_MS))]);
}
