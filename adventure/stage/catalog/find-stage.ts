import { campaignStages } from '#adventure/stage/catalog/campaign-stages';
import { heroTrials } from '#adventure/stage/catalog/hero-trials';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';

/** Finds a campaign stage or trial. Tower floors are not included, because they are generated. */
export function findStageById(stageId: string): StageDefinition | undefined {
  return (
    campaignStages.find(({ id }) => id === stageId) ??
    heroTrials.find(({ stage }) => stage.id === stageId)?.stage
  );
}
