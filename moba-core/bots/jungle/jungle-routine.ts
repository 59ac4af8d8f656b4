/*
 * Tries a jungler's options in a fixed order and stops at the first one that acts: Smite,
 * counter-jungling, a gank, lane help, the next camp and finally a bush beside a lane. The opening
 * clear rules out counter-jungling and lane help, and allows a gank only on easy prey. The camp
 * choice comes from findNextCamps, and clearCamp turns it into a crab chase, a camp fight or a
 * walk. The pause before a walk lives in the bot's memory, because it lasts over several turns.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { findNextCamps, type JungleCampCandidate } from '#core/bots/jungle/camp-choice';
import { fightCamp } from '#core/bots/jungle/camp-fight';
import { findNearestCampMonster } from '#core/bots/jungle/camp-queries';
import { counterJungle } from '#core/bots/jungle/counter-jungling';
import { isInOpeningClear } from '#core/bots/jungle/jungle-camps';
import { chaseScuttleCrab } from '#core/bots/jungle/river-crab';
import { smiteIfDue } from '#core/bots/jungle/smite';
import { standStill } from '#core/bots/movement/standing';
import { pickSiegeFlankBush } from '#core/bots/roam/flank-bush';
import { tryStartGank } from '#core/bots/roam/gank';
import { executeLaneSupportTask, pickLaneSupportTask } from '#core/bots/roam/lane-support';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { dist, isWithin } from '#core/kernel/geometry';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';

/**
 * What a jungler does between fights: camps and crabs along its route, ganks, and help for lanes. Returns
 * whether it acted.
 */
export function runJungleRoutine(context: BotActionContext): boolean {
  const { world, hero, team, tier, tactical, allies } = context;
  if (smiteIfDue(context)) return true;
  // Drinking does not count as the action of this turn, so the routine goes on.
  drinkPotion(context);
  const isOpening = isInOpeningClear(world, hero, team);
  if (!isOpening && counterJungle(context)) return true;
  if ((!isOpening || hasEasyPrey(context)) && tryStartGank(context)) return true;

  const task = isOpening ? null : pickLaneSupportTask(world, hero, team, tier, tactical, allies);
  // Helping to push can wait: that task is kept and tried below, once there is no camp left to
  // clear.
  if (task && task.kind !== 'help_push' && executeLaneSupportTask(context, task)) return true;
  const [next, afterNext] = findNextCamps(context);
  if (next) {
    // The turn counts as used even if the hero hesitates and gets no new order.
    clearCamp(context, next, afterNext);
    return true;
  }
  if (world.timeSec < IDLE_FROM_SEC) return false;
  return (task !== null && executeLaneSupportTask(context, task)) || coverLaneFromBush(context);
}

const EASY_PREY = { health: 0.42, range: 1550 };

/** A jungler interrupts its first clear only while a weak enemy is near. */
function hasEasyPrey({ hero, visibleEnemies }: BotActionContext): boolean {
  return visibleEnemies.some(
    (enemy) => enemy.alive && healthRatio(enemy) < EASY_PREY.health && isWithin(enemy, hero, EASY_PREY.range),
  );
}

const DRINK_BELOW = { early: 0.78, later: 0.72 };
const POTION_BUFFS: ReadonlySet<string> = new Set(['consumable_hp_pot', 'pot_hp']);

function drinkPotion({ world, hero }: BotActionContext): void {
  // At 75% health, a hero of level 4 drinks, but one of level 5 does not.
  if (healthRatio(hero) >= (hero.level <= 4 ? DRINK_BELOW.early : DRINK_BELOW.later)) return;
  const index = hero.inventory.findIndex((item) => item?.itemId === 'c_hp');
  // While one potion is still working, a second would be wasted.
  if (index < 0 || hero.buffs.some(({ key }) => POTION_BUFFS.has(key))) return;
  world.applyUnitCommand(hero, { type: 'UseItem', slot: FIRST_ITEM_SLOT + index });
}

// ---------------------------------------------------------------- the next camp

const ARRIVAL = 580;
const MONSTER_RADIUS = 680;
const SMALL_FIRST_LEVEL = 2;

function clearCamp(
  context: BotActionContext,
  next: JungleCampCandidate,
  afterNext: JungleCampCandidate | undefined,
): void {
  const { world, hero, moveTo } = context;
  const { campId, x, y, isCrab, spottedCrab, actualDist } = next;
  if (spottedCrab) {
    chaseScuttleCrab(context, spottedCrab);
    return;
  }
  // A crab site without a visible crab has only a search position, so the hero walks there instead
  // of looking for monsters.
  if (!isCrab && actualDist <= ARRIVAL) {
    const preferSmall = hero.level <= SMALL_FIRST_LEVEL;
    const monster = findNearestCampMonster(world, x, y, MONSTER_RADIUS, preferSmall, undefined, campId);
    if (monster) {
      fightCamp(context, monster, next, afterNext);
      return;
    }
  }
  if (!hesitates(context, next)) moveTo(x, y, isCrab);
}

const HESITANT = 0.35;
const FAR_CAMP = 900;
const LONGEST_PAUSE_SEC = 1.4;

/** Beginners pause before they go to the next camp. */
function hesitates({ world, hero, tier }: BotActionContext, next: JungleCampCandidate): boolean {
  if (tier.mistakeRate < HESITANT || next.actualDist <= FAR_CAMP) return false;
  const memory = botMemory(hero);
  // The pause is set once for each new destination. If it were set every turn, its end would keep
  // moving and the hero would never leave. A mistake rate of 0.5 gives 0.7 seconds.
  if (memory._lastRouteCampId !== next.campId) {
    memory._lastRouteCampId = next.campId;
    memory._campPauseUntil = world.timeSec + LONGEST_PAUSE_SEC * tier.mistakeRate;
  }
  return world.timeSec < memory._campPauseUntil;
}

// ---------------------------------------------------------------- nothing to clear

const IDLE_FROM_SEC = 91.5;
const LEAST_NEED = -0.15;
const RISK_WEIGHT = 1.25;
const IN_PLACE = 165;
const WAITING = { gankSkill: 0.45, need: 0.35 };

/** Waits in a bush beside the lane that will probably need help first. */
function coverLaneFromBush(context: BotActionContext): boolean {
  const { world, hero, team, tier, tactical, moveTo } = context;
  const { laneGankRisk } = tactical.blackboard.fogBelief;
  let lane: (typeof LANES)[number] | undefined;
  // Lanes at or below this value are ignored, so there may be no lane at all. On a tie, the
  // earlier lane stays.
  let need = LEAST_NEED;
  for (const candidate of LANES) {
    const { pushDepth, hasAllyLanerNear } = tactical.getWave(candidate);
    // A push depth of 0.1 with a gank risk of 0.3 gives 0.475, which is enough to wait in the
    // bush.
    const score = pushDepth + RISK_WEIGHT * laneGankRisk[candidate];
    if (!hasAllyLanerNear || score <= need) continue;
    lane = candidate;
    need = score;
  }
  if (!lane) return false;
  const { frontlineX, frontlineY } = tactical.getWave(lane);
  const { x, y } = pickSiegeFlankBush(world, hero.x, hero.y, frontlineX, frontlineY, team).pos;
  if (dist(hero.x, hero.y, x, y) > IN_PLACE) {
    moveTo(x, y);
    return true;
  }
  // Any jungler walks to the bush, but only a skilled one stays, and only for a lane in enough
  // need. Otherwise false leaves the turn to the caller.
  if (tier.gankSkill < WAITING.gankSkill || need < WAITING.need) return false;
  standStill(context);
  return true;
}
