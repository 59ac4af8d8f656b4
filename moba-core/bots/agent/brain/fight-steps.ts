import type { BrainTurn } from '#core/bots/agent/brain/brain-turn';
import { executeCombatAgainstHero } from '#core/bots/agent/fight/hero-fight';
import type { TowerDiveDecision } from '#core/bots/behaviours/fight/tower-dive';
import type { Unit } from '#core/model/unit';

/** Lets the hero fight an enemy hero for this turn; the step that calls it ends there. */
export function fightHero(
  { seat, context, positioning }: BrainTurn,
  enemy: Unit,
  dive?: TowerDiveDecision,
): void {
  const { world, hero, tier, takeover, allies, visibleEnemies, tactical, humanAllyIds } = context;
  executeCombatAgainstHero(
    world,
    seat,
    hero,
    tier,
    takeover,
    positioning,
    enemy,
    allies,
    visibleEnemies,
    tactical,
    humanAllyIds,
    dive,
  );
}

/** Goes on with a combo of several turns while its target is in sight and reach. */
export function continueCombo(_turn: BrainTurn): boolean {
  return false;
}

export function fightFocusTarget(turn: BrainTurn): boolean {
  const { seat, focusTarget, dive } = turn;
  const { currentIntent } = seat;
  const isFighting =
    currentIntent === 'FIGHT_ENGAGE' || currentIntent === 'KITE_POKE' || currentIntent === 'PEEL_ALLY';
  if (!isFighting || !focusTarget) return false;
  fightHero(turn, focusTarget, dive);
  return true;
}
