import { groundDistance, isTilted } from '#adventure/common/ground-geometry';
import type { PveCombatEvent } from '#adventure/common/pve-records';
import type { AdventureSession } from '#adventure/session/adventure-session';
import { settleStage } from '#adventure/session/stage-runs';
import { CLIP } from '#adventure/session/unit-poses';
import { LEAVING } from '#adventure/session/world-visit';
import { stageArenaAssetId } from '#adventure/stage/catalog/stage-records';
import { recordStageInput, type StageInput } from '#adventure/stage/run/input-trace';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import { isOccupied } from '#adventure/visit/occupied-hero';
import { steerAround, steerTowards } from '#adventure/visit/path-steering';
import { stepAside } from '#adventure/visit/stand-apart';
import { combatRequestOf } from '#adventure/visit/world-requests';
import { isReadyToStrike, isWindingUpAt } from '#adventure/world/state/fight/hero-orders';
import { WORLD_STEP_SEC, type WorldMob, type WorldStepInput } from '#adventure/world/state/world-records';
import { SKILL_KEYS } from '#core/model/basics';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** Orders that are carried out once, in the next step. */
export type OneShotInput = StageInput & Pick<WorldStepInput, 'toggleFlight'>;

const REACH_SLACK_M = 0.15;
const STANDING: ScenePoint = { x: 0, z: 0 };
const POSE_SEC = { attack: 0.32, cast: 0.38 };
const FLASHING: ReadonlySet<PveCombatEvent['kind']> = new Set([
  'damage',
  'crit',
  'heal',
  'skill_cast',
  'dodge',
  'telegraph_detonate',
]);

/** Advances the adventure by one step. */
export function stepSession(session: AdventureSession): void {
  const { stage, world } = session;
  const player = stage?.player ?? world?.player;
  if (!player || stage?.finished || session.exit || session.busy === LEAVING || isBrowsing(session)) return;
  if (session.panel === 'team' && session.realm.isFighting && player.hp > 0) return;
  // After a death, the hero does not continue to its earlier destination. A joystick still being held
  // remains active.
  if (player.hp <= 0) session.destination = session.attackId = null;
  const { input } = session;
  session.input = {};
  const { x: moveX, z: moveZ } = steer(session, input.attack);
  session.running = isTilted({ x: moveX, z: moveZ });
  const { attackId } = session;
  if (session.destination || input.recall) session.waitingTap.forget();
  const isWaiting = session.waitingTap.step((stage ?? world)!.combat, session.analog, input.attack);
  const attack = input.attack || isWaiting || isStriking(session);
  // Manually aimed skills find their targets by themselves.
  const targetId = (input.aimX === undefined && attackId) || undefined;
  const cooldown = player.attackCooldown;
  session.time += WORLD_STEP_SEC;
  if (stage) stage.step(recordStageInput(session.trace, { ...input, moveX, moveZ, attack, targetId }));
  else if (world) {
    const wasAlive = world.player.alive;
    world.step({ ...input, moveX, moveZ, attack, targetId });
    // Friends who fell in one fight rise at the same point.
    if (!wasAlive && world.player.alive) stepAside(world, session.socket.turn);
  }
  if (player.attackCooldown > cooldown) session.pose(CLIP.attack, POSE_SEC.attack);
  for (const event of (stage ?? world)!.drainCombatEvents()) present(session, event);
  if (stage?.finished) void settleStage(session);
}

/** Stages are paused while the shop is open, unless there is an order to carry out. */
function isBrowsing({ stage, panel, input }: AdventureSession): boolean {
  return panel === 'shop' && stage?.player.inShopZone === true && Object.keys(input).length === 0;
}

/** All living enemies. */
export function livingFoes({ stage, world }: AdventureSession): (StageEnemy | WorldMob)[] {
  const foes: readonly (StageEnemy | WorldMob)[] = stage?.enemies ?? world?.mobs ?? [];
  return foes.filter(({ alive }) => alive);
}

/** The joystick's direction, otherwise that to the selected target or destination. */
function steer(session: AdventureSession, isAttacking = false): ScenePoint {
  const { stage, world, analog, attackId } = session;
  const foe = livingFoes(session).find(({ id }) => id === attackId);
  if (!foe) session.attackId = null;
  const goal = foe ?? session.destination;
  if (!goal || isTilted(analog)) return analog;
  if (foe && world && isWindingUpAt(world, foe)) return STANDING;
  const { player, combat } = (stage ?? world)!;
  // Whoever walks up to somebody to cast only follows his target afterwards, unless he is told to attack meanwhile.
  if (foe && combat?.hero.pendingCast && !isAttacking) return STANDING;
  const range = stage?.player.attackRange ?? world!.player.mobaStats.attackRangeM;
  const hasArrived = foe
    ? groundDistance(player, foe) <= Math.max(1, range + foe.radius - REACH_SLACK_M)
    : session.walkEnd.isReached(goal, (stage ?? world)!);
  if (!hasArrived)
    return stage
      ? steerAround(stageArenaAssetId(stage.stage.arenaTheme), player, goal)
      : steerTowards(world!.player, goal);
  session.destination = null;
  return STANDING;
}

/** Whether the hero attacks in this step. It follows its target until that dies or another order is given. */
function isStriking({ stage, world, attackId, analog, running }: AdventureSession): boolean {
  if (!attackId || isOccupied((stage ?? world)?.combat?.hero)) return false;
  // In stages, the run itself lets the hero walk between attacks.
  return !world || !running || (isTilted(analog) && isReadyToStrike(world));
}

/** Shows an event and reports the player's own actions to the world server. */
function present(session: AdventureSession, event: PveCombatEvent): void {
  const { socket, marks, time, stage, world } = session;
  const { kind, label, slot, targetId, x, z, targetX = x, targetZ = z, radius } = event;
  if (kind === 'combat_command') socket.send(combatRequestOf(event, session.elapsed));
  else if (kind === 'gather' && targetId) socket.send({ t: 'gather_complete', nodeId: targetId });
  else if (event.dodgeInput) socket.send({ t: 'dodge' });
  if (label && kind === 'callout') session.say(label);
  // Casts of companions do not change the player's pose, and attacks have already changed it.
  if (event.heroId === (stage ?? world)!.player.heroId) {
    if (kind === 'dodge') session.pose(CLIP.dodge, POSE_SEC.cast);
    else if (kind === 'skill_cast' && slot)
      session.pose(CLIP.skill + SKILL_KEYS.indexOf(slot), POSE_SEC.cast);
  }
  if (!FLASHING.has(kind)) return;
  const side = kind === 'telegraph_detonate' ? 'red' : 'blue';
  marks.flash({ x: targetX, z: targetZ }, { time, side, radius });
}
