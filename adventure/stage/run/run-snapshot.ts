/*
 * Gathers what a display needs from a live run into one plain record. takeStageSnapshot copies the
 * run's changing records, since the simulation goes on altering the originals in place, and takes
 * stage settings straight from the definition. Projectiles come from two sources, the run's own
 * list and the hero's sandbox, and are joined before copying.
 */
import type { PveProjectile, PveTelegraph } from '#adventure/common/pve-records';
import { fixed2 } from '#adventure/common/run-arithmetic';
import type { StageAffix, StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import type { StageDefinition } from '#adventure/stage/catalog/stage-records';
import type { StageAlly, StageCauldron, StageEnemy, StageRunPlayer } from '#adventure/stage/run/run-records';
import type { StageRunResult } from '#adventure/stage/run/run-result';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { StageSkill } from '#adventure/stage/run/stage-skills';
import type { SkillKey } from '#core/model/basics';

/** The state of a run at one moment, for display. Records are copies, so they can be kept. */
export interface StageSnapshot
  extends Pick<StageDefinition, 'arenaTheme' | 'objective' | 'timeLimitSec' | 'arenaRadius'> {
  stageId: string;
  /**
   * Has the same value as stageId, because a lesson is identified by its stage.
   */
  lessonId: string;
  tick: number;
  timeSec: number;
  /** Waves sent so far. */
  waveIndex: number;
  totalWaves: number;
  skills: Record<SkillKey, StageSkill>;
  player: StageRunPlayer;
  /** How many of its item each slot holds. */
  itemStacks: number[];
  allies: StageAlly[];
  /**
   * Null in a stage with nothing to protect.
   */
  cauldron: StageCauldron | null;
  enemies: StageEnemy[];
  projectiles: PveProjectile[];
  telegraphs: PveTelegraph[];
  /**
   * Handed over without copying, unlike the blessings, hence the readonly type.
   */
  affixes: readonly StageAffix[];
  blessings: StageBlessing[];
  finished: boolean;
  /**
   * Null until finishRun has set the run's result.
   */
  result: StageRunResult | null;
  activeHintZh: string | null;
}

/**
 * Spreading the player copies only its top level, so its lists and tables are copied one by one.
 * Without that, a kept snapshot would show later cooldowns and items. A null cauldron or result
 * passes through as null.
 */
export function takeStageSnapshot(run: StageRun): StageSnapshot {
  const { stage, player, cauldron, result } = run;
  return {
    stageId: stage.id,
    lessonId: stage.id,
    arenaTheme: stage.arenaTheme,
    objective: stage.objective,
    timeLimitSec: stage.timeLimitSec,
    arenaRadius: stage.arenaRadius,
    tick: run.tickCount,
    timeSec: fixed2(run.timeSec),
    waveIndex: run.spawnedWaves,
    totalWaves: stage.waves.length,
    skills: { ...run.skills },
    player: {
      ...player,
      items: [...player.items],
      itemCooldowns: [...player.itemCooldowns],
      spells: [...player.spells],
      spellCooldowns: [...player.spellCooldowns],
      skillRanks: { ...player.skillRanks },
      cooldowns: { ...player.cooldowns },
    },
    itemStacks: run.itemStacks,
    allies: copies(run.allies),
    cauldron: cauldron && { ...cauldron },
    enemies: copies(run.enemies),
    projectiles: copies(shownProjectiles(run)),
    telegraphs: copies(run.telegraphs),
    affixes: run.affixes,
    blessings: [...run.blessings],
    finished: run.finished,
    result: result && { ...result },
    activeHintZh: run.activeHintZh,
  };
}

/** The run's projectiles and those of the hero's sandbox. */
export function shownProjectiles({ projectiles, combat, skills }: StageRun): PveProjectile[] {
  // A run without a sandbox shows only its own projectiles. The sandbox's are requested with the
  // colour of the W skill.
  return [...projectiles, ...(combat?.visualProjectiles(skills.W.color) ?? [])];
}

/**
 * Makes a new list with a new object for each entry, one level deep. Entries later added to or
 * removed from the run's list do not affect it.
 */
function copies<Entry extends object>(records: readonly Entry[]): Entry[] {
  return records.map((record) => ({ ...record }));
}
