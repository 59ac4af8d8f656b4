/*
 * Checks the paths that stagePicture builds for the campaign against the built pictures; a failure
 * lists the missing paths.
 */
import { expect, test } from 'vitest';
import { campaignStages } from '#adventure/stage/catalog/campaign-stages';
import { stagePicture } from '#adventure/stage-mode/hub/hub-choices';
import { hasPicture } from '#ui/pictures/built-pictures';

test('every stage of the campaign has a picture', () => {
  expect(campaignStages.map(stagePicture).filter((url) => !hasPicture(url))).toEqual([]);
});
