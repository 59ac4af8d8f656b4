import { createFallbackModel } from '#client/assets/fallback/fallback-model';
import { FigureLibrary } from '#client/assets/fallback/figure-sculptor';

const PAUSE_MS = 60;

/** Generates figures one at a time while a simple screen is shown. */
export async function sculptAhead(assetIds: readonly string[]): Promise<void> {
  const library = new FigureLibrary();
  for (const assetId of assetIds) {
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    createFallbackModel(assetId, {}, library);
  }
  library.handOn();
}
