import { campaignStages } from '#adventure/stage/catalog/campaign-stages';
import { heroTrials } from '#adventure/stage/catalog/hero-trials';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';

/** A campaign stage or a trial. Tower floors are built, not listed. */
export function findStageById(stageId: string): StageDefinition | undefined {
  return (
    campaignStages.find(({ id }) => id === stageId) ??
    heroTrials.find(({ stage }) => stage.id === stageId)?.stage
  );
}
