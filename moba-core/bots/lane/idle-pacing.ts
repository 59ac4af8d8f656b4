/*
 * Keeps an idle laner moving with small sidesteps, left and right in turn. Time and side of the
 * next step are kept in the bot's memory, and a hero that is attacking, walking or channelling is
 * left alone.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { distSq } from '#core/kernel/geometry';

const LEAST_PAUSE_SEC = 1.05;
/** Laners do not dance in step. */
const PAUSE_PER_RHYTHM_SEC = 0.08;
const RHYTHMS = 5;

const ACROSS = 115;
const BACK = 15;
const LEAST_STEP = 48;

/** Lets an idle laner sidestep across the lane at a steady rhythm; the anchor's way home tells what is across. */
export function paceLaneIdle(context: BotActionContext, anchorX: number, anchorY: number): void {
  const { world, hero, team, moveTo } = context;
  const memory = botMemory(hero);
  if (hero.autoAttack.phase !== 'idle' || hero.moveWaypoints.length > 0 || hero.channelState) return;
  if (world.timeSec < memory._wavePaceAt) return;
  // Hero 1 pauses for 1.05 + 0.08 * 3 = 1.29 s, hero 2 for 1.13 s. The time is set before the step
  // is checked, so a rejected step waits for the next beat.
  memory._wavePaceAt = world.timeSec + LEAST_PAUSE_SEC + PAUSE_PER_RHYTHM_SEC * ((hero.id * 13) % RHYTHMS);
  const side = memory._wavePaceSide >= 0 ? -1 : 1;
  memory._wavePaceSide = side;

  const home = world.map.fountain[team];
  const dx = home.x - anchorX;
  const dy = home.y - anchorY;
  const length = Math.max(1, Math.sqrt(dx * dx + dy * dy));
  const backX = dx / length;
  const backY = dy / length;
  const { x, y } = world.navGrid.clampToWalkable(
    hero.x - side * backY * ACROSS + backX * BACK,
    hero.y + side * backX * ACROSS + backY * BACK,
    team,
  );
  // Walls can shorten the step until it is not worth an order.
  if (distSq(hero.x, hero.y, x, y) < LEAST_STEP * LEAST_STEP) return;
  if (!context.isUnsafeUnderEnemyTurret(x, y)) moveTo(x, y, true);
}
