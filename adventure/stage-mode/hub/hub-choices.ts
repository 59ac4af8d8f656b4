import { seedOfDay } from '#adventure/save/stage-profile';
import { stageChapters } from '#adventure/stage/catalog/campaign-stages';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import { resolveStageStartTemplate } from '#adventure/stage/catalog/start-templates';
import {
  buildDailyStage,
  buildTowerFloorStage,
  DAILY_STAGE_FLOOR,
} from '#adventure/stage/catalog/tower-floors';
import type { HubState } from '#adventure/stage-mode/hub/stage-hub';
import { computeCharacterStats } from '#adventure/world/characters/character-sandbox';
import { createCharacterFromTemplate } from '#adventure/world/characters/world-character';
import { clamp } from '#core/kernel/geometry';

/* Data derived from the player's choices on the stage screen. */

const CHAPTER_PICTURES = [
  'ch1_wuxing',
  'ch2_heifeng',
  'ch3_baigu',
  'ch4_huoyan',
  'ch5_shituo',
  'ch6_qiongsha',
];

export function chapterPicture(chapter: number): string {
  return `/assets/ui/adventure/stage_${CHAPTER_PICTURES[chapter - 1] ?? CHAPTER_PICTURES[0]}.webp`;
}

/** Shows the boss of every day. */
export const DAILY_PICTURE = '/assets/ui/adventure/stage_daily.webp';

/** Shows the enemies of a campaign stage. Its place lets releases install it with the arenas. */
export function stagePicture({ id }: StageDefinition): string {
  return `/assets/world/arena-cards/${id}.webp`;
}

/** `current` is the chapter's first stage without a star. */
export function campaignChoice({ chapterIndex, selectedStageId, progress }: HubState) {
  const chapter = stageChapters[chapterIndex] ?? stageChapters[0]!;
  const current = chapter.stages.find(({ id }) => !progress.starsByStage[id]) ?? chapter.stages[0]!;
  return { chapter, current, selected: chapter.stages.find(({ id }) => id === selectedStageId) ?? current };
}

export function towerPreview(
  { towerFloor, towerMode, progress }: HubState,
  todayKey: string,
  floor = clamp(towerFloor, 1, progress.bestTowerFloor),
) {
  const seed = seedOfDay(todayKey, floor);
  return { ...buildTowerFloorStage(floor, seed, towerMode === 'enhanced'), floor, seed };
}

export function dailyPreview(todayKey: string) {
  const seed = seedOfDay(todayKey);
  return { ...buildDailyStage(`daily_${todayKey}`, seed), floor: DAILY_STAGE_FLOOR, seed };
}

/** Identifies the stage whose initial hero is shown in the header. */
export function previewKeyOf(state: HubState): string {
  const { tab, towerFloor, heroId } = state;
  if (tab === 'campaign') return campaignChoice(state).selected.id;
  return { tower: `tower_f${towerFloor}`, daily: 'daily_preview', trials: `trial_${heroId}` }[tab];
}

/** Expensive, because it creates a complete combat sandbox. */
export function combatPowerOf(heroId: string, previewKey: string): number {
  const character = createCharacterFromTemplate(heroId, resolveStageStartTemplate(previewKey));
  const { ad, ap, maxHp } = computeCharacterStats(character);
  return Math.round(8 * ad + 6 * ap + 0.55 * maxHp + 120 * character.level);
}
