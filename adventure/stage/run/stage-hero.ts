import type { StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import type { StageInput } from '#adventure/stage/run/input-trace';
import type { EvasionMethod } from '#adventure/stage/run/lesson-records';
import type { StageHit } from '#adventure/stage/run/run-records';
import type { StageCombatAdapter } from '#adventure/stage/run/stage-combat-adapter';

/** Controls the player's hero in a run and keeps its record up to date. */
export interface StageHero {
  /** Only set for heroes with full rules. */
  readonly combat?: StageCombatAdapter;
  /** Runs the hero's part of a tick. */
  step(input: StageInput, dt: number): void;
  bless(blessing: StageBlessing): void;
  takeHit(hit: HitOnPlayer): HitOutcome;
  /** Returns the health gained. */
  heal(amount: number, color: string): number;
  setHealth(hp: number): void;
}

export interface HitOnPlayer extends StageHit {
  sourceId?: string;
}

export type HitOutcome = Exclude<EvasionMethod, 'walk_dodge'>;
