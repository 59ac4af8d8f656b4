/*
 * Makes a player that sees nothing of a run but its tick, so that the seed decides what it
 * presses.
 */
import { createStageRandom } from '#adventure/stage/catalog/stage-random';
import type { StageInput } from '#adventure/stage/run/input-trace';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { SKILL_KEYS } from '#core/model/basics';

/** How long the stick is held in one direction, in ticks. */
const STICK_TICKS = 25;
const PRESS_TICKS = 6;

/** Presses random buttons: attacks, walks and casts without looking. */
export function createRandomPlayer(seed: number): (run: StageRun) => StageInput {
  const random = createStageRandom(seed);
  let held: StageInput = {};
  return ({ tickCount }) => {
    if (tickCount % STICK_TICKS === 0) {
      const isWalking = random() < 0.5;
      held = {
        moveX: isWalking ? 2 * random() - 1 : 0,
        moveZ: isWalking ? 2 * random() - 1 : 0,
        attack: random() < 0.8,
      };
    }
    if (tickCount % PRESS_TICKS !== 0) return held;
    // One number from 0 to 9 picks the button; an index outside an array gives undefined, which
    // presses nothing. With 5, levelUpSkill is SKILL_KEYS[1]; with 8, castSpellSlot is 0.
    const key = Math.floor(10 * random());
    const castSpellSlot = ([0, 1] as const)[key - 8];
    return { ...held, castSkill: SKILL_KEYS[key], levelUpSkill: SKILL_KEYS[key - 4], castSpellSlot };
  };
}
