/*
 * Turns inputs of the native app into changes of the session. An input is first dropped or
 * redirected by what the session is showing, and the rest are looked up in a table of orders for
 * the field. Some orders just leave wishes behind in session.input, destination, analog and
 * attackId; others, such as gathering or buying in the open world, take effect at once. Where a
 * stage and a world could both answer, the stage comes first.
 */
import { groundDistance, isTilted } from '#adventure/common/ground-geometry';
import type { AdventureSession } from '#adventure/session/adventure-session';
import { livingFoes } from '#adventure/session/session-step';
import { fromHost } from '#adventure/session/unit-poses';
import { stageArenaAssetId } from '#adventure/stage/catalog/stage-records';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import { endOfWalk } from '#adventure/visit/path-steering';
import { endOfSteeredDash } from '#adventure/visit/steered-dash';
import { worldRegions } from '#adventure/world/catalog/regions';
import { preyOfSkill } from '#adventure/world/state/fight/hero-orders';
import type { WorldMob } from '#adventure/world/state/world-records';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { clamp } from '#core/kernel/geometry';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { ScenePoint } from '#core/sessions/arena-scene';

interface Press {
  /** In the native app's coordinates. */
  x: number;
  y: number;
  /** In metres on the ground. */
  at: ScenePoint;
  /** Its meaning depends on the kind of input. */
  n: number;
}

/**
 * Orders run after act has found a world or an unfinished stage, so the handlers may assert that
 * one of the two exists. A call from elsewhere needs the same check.
 */
type Order = (session: AdventureSession, press: Press) => void;

/**
 * The larger of radius and foe radius plus margin counts: a foe of radius 0.5 is hit within 1.45
 * m, one of radius 1.2 within 1.6 m.
 */
const TAP = { radius: 1.45, margin: 0.4 };
/** Attacks count as aimed if the point is at least this far from the player. */
const AIMED_M = 0.1;
const CAST_AIMED_M = 0.03;
const ATTACK_SEARCH_M = 20;
const ATTACK_TAP_M = 2;
/** Score bonus of the tapped target, so that it is always preferred. */
const TAPPED_BONUS = 30;
const TALKING_M = 5;
const FARTHEST_M = 1000;
const FIRST_SPELL = SKILL_KEYS.length;

/** What each kind of input does while the hero can act and no panel is open. */
const FIELD_ORDERS: ReadonlyMap<string, Order> = new Map<string, Order>([
  ['stick', steer],
  ['move', (session, { at }) => walkTo(session, at)],
  ['right_click', attackOrWalk],
  ['menu', (session) => session.open('menu')],
  ['map', (session) => session.world && session.open('map')],
  ['team', (session) => session.world && session.open('team')],
  ['interact', interact],
  ['recall', recall],
  ['fly', (session) => session.world && order(session, { toggleFlight: true })],
  ['dodge', (session) => session.world && order(session, { dodge: true })],
  ['learn', learn],
  ['cast', cast],
  ['item', useItem],
  ['buy', buy],
  ['attack', attack],
]);

/** Handles one input of the native app. */
export function act(session: AdventureSession, input: string, press: Omit<Press, 'at'>): void {
  const { stage, world, panel } = session;
  if (session.exit || session.busy) return;
  const kind = keepRecall(session, input);
  // Cells, stopping and leaving come before the check for a running game, so that they also work
  // without a stage or world.
  if (kind === 'cell') tapCell(session, press.n);
  else if (kind === 'stop') session.stop();
  else if (kind === 'back' && panel) session.closePanel();
  else if (kind === 'leave' || kind === 'back') leave(session);
  else if (!(stage ? !stage.finished : world)) return;
  else if (kind === 'shop') {
    if (panel === 'shop') session.closePanel();
    else session.open('shop');
  } else if (!panel) FIELD_ORDERS.get(kind)?.(session, { ...press, at: onGround(press) });
}

/** A joystick that is let go right after a recall, which it has taken back, gives it again. */
function keepRecall(session: AdventureSession, kind: string): string {
  const { analog, elapsed, lostRecall } = session;
  if (kind === 'stick') return kind;
  // Asked before note records this input, so that the answer rests on earlier ones. Stick inputs
  // have already returned, so a thumb that keeps moving is not noted.
  const recalls = kind === 'stop' && lostRecall.isMeant(1000 * elapsed);
  lostRecall.note(kind === 'recall', isTilted(analog), 1000 * elapsed);
  return recalls ? 'recall' : kind;
}

/** Positions are limited to the map, because they are stored in the run's record. */
function onGround({ x, y }: Omit<Press, 'at'>): ScenePoint {
  const at = fromHost(x, y);
  return { x: clamp(at.x, -FARTHEST_M, FARTHEST_M), z: clamp(at.z, -FARTHEST_M, FARTHEST_M) };
}

function tapCell({ lastCells }: AdventureSession, index: number): void {
  // An index that is negative, fractional, NaN or too large finds no cell and does nothing.
  const cell = lastCells[index];
  if (cell && !cell.disabled) cell.tap?.();
}

function leave(session: AdventureSession): void {
  if (session.stage) session.open('quitStage');
  else if (session.world) session.open('leave');
  else session.end();
}

function order(session: AdventureSession, input: AdventureSession['input']): void {
  // Merges with orders given earlier: different fields add up, and for the same field the later
  // value wins, even if it is undefined.
  Object.assign(session.input, input);
}

// ---------------------------------------------------------------- walking and attacking

/** For a joystick, the position is its tilt. */
function steer(session: AdventureSession, { x, y }: Press): void {
  // Shortens a tilt above 1 but keeps a smaller one: (3, 4) becomes x 0.6 and z -0.8, while (0.3,
  // 0.4) stays at half strength.
  const length = Math.max(1, Math.hypot(x, y));
  session.stop();
  session.analog = { x: x / length, z: -y / length };
}

function walkTo(session: AdventureSession, at: ScenePoint): void {
  const { stage, world } = session;
  // Comes first, because anything that stop clears must be cleared before the new destination is
  // set.
  session.stop();
  const { region, flying } = world?.player ?? {};
  session.destination = endOfWalk(stage ? stageArenaAssetId(stage.stage.arenaTheme) : region!, at, flying);
}

function attackOrWalk(session: AdventureSession, { at }: Press): void {
  const tapped = nearest(
    livingFoes(session).filter(
      (foe) => groundDistance(foe, at) < Math.max(TAP.radius, foe.radius + TAP.margin),
    ),
    (foe) => groundDistance(foe, at),
  );
  // Called even when a foe was tapped, since it also stops what the hero was doing; the
  // destination it sets is then taken back.
  walkTo(session, at);
  if (!tapped) return;
  session.destination = null;
  session.attackId = tapped.id;
  order(session, { attack: true });
}

/**
 * Unlike a right click, this does not call session.stop, so the stick keeps its tilt. A tapped foe
 * may stand beyond the search range. If the tap is 2 m from a foe of radius 1, its score is 2 - 30
 * = -28, which beats an untapped foe 0.5 m from the player.
 */
function attack(session: AdventureSession, { at }: Press): void {
  const player = playerOf(session);
  const isAimed = groundDistance(player, at) > AIMED_M;
  const isTapped = (foe: Foe) => isAimed && groundDistance(foe, at) <= foe.radius + ATTACK_TAP_M;
  const target = nearest(
    livingFoes(session).filter((foe) => isTapped(foe) || groundDistance(foe, player) <= ATTACK_SEARCH_M),
    (foe) => (isTapped(foe) ? groundDistance(foe, at) - TAPPED_BONUS : groundDistance(foe, player)),
  );
  // Without a foe in range, the earlier target stays and the attack is ordered all the same.
  session.attackId = target?.id ?? session.attackId;
  session.destination = null;
  order(session, { attack: true });
}

type Foe = StageEnemy | WorldMob;

function nearest(foes: Foe[], scoreOf: (foe: Foe) => number): Foe | undefined {
  // Sorts the given array in place, so callers must pass one of their own, such as the result of
  // filter.
  return foes.sort((a, b) => scoreOf(a) - scoreOf(b))[0];
}

function recall(session: AdventureSession): void {
  // In the open world, a recall is a walk to the region's spawn point, which is copied so that the
  // session does not share the catalog's record.
  const { stage, world } = session;
  session.stop();
  if (stage) order(session, { recall: true });
  else if (world) session.destination = { ...worldRegions[world.player.region].spawnPoint };
}

/** Interacts with a nearby plant, person or gate. Otherwise opens the quests. */
function interact(session: AdventureSession): void {
  const { world } = session;
  // Another press would start the gathering again.
  if (!world || world.player.gatheringNodeId) return;
  session.stop();
  const node = world.findNearestGatherNode();
  const { npcs, teleports } = worldRegions[world.player.region];
  const isNear = (place: ScenePoint) => groundDistance(place, world.player) <= TALKING_M;
  const npc = npcs.find(isNear);
  if (node) {
    // The blow would end the gathering.
    session.waitingTap.forget();
    world.startGathering(node.id);
  } else if (npc) {
    session.npcId = npc.id;
    session.open('npc');
  } else session.open(teleports.some(isNear) ? 'map' : 'quests');
}

// ---------------------------------------------------------------- skills and items

function learn(session: AdventureSession, { n }: Press): void {
  const levelUpSkill = SKILL_KEYS[n];
  if (!levelUpSkill) return;
  if (session.stage) order(session, { levelUpSkill });
  else if (!session.world?.levelUpSkill(levelUpSkill)) session.say('暂无技能点或当前等级不足');
}

function cast(session: AdventureSession, { at, n }: Press): void {
  const castSkill = SKILL_KEYS[n];
  // An unaimed dash gets its computed end as the aim; where there is no such end, the tapped point
  // is kept.
  const aim = aimAt(session, endOfDash(session, castSkill, at) ?? at);
  if (castSkill) order(session, { ...aim, castSkill });
  else if (n === FIRST_SPELL || n === FIRST_SPELL + 1)
    order(session, { ...aim, castSpellSlot: n === FIRST_SPELL ? 0 : 1 });
}

/** Null for a skill that is aimed, or whose target is chosen later. */
function endOfDash(
  session: AdventureSession,
  skill: SkillKey | undefined,
  at: ScenePoint,
): ScenePoint | null {
  const { stage, world, attackId, analog: stick } = session;
  if (!skill || aimAt(session, at).aimX !== undefined) return null;
  const foe =
    stage?.findNearestEnemy(Infinity) ??
    (world && preyOfSkill(world, skill, { targetId: attackId ?? undefined }));
  return endOfSteeredDash((stage ?? world)!.combat, skill, { stick, foeId: foe?.id });
}

function useItem(session: AdventureSession, { at, n }: Press): void {
  if (!Number.isInteger(n) || n < 0 || n >= INVENTORY_SLOT_COUNT) return;
  const { items } = (session.stage ?? session.world)!.player;
  if (!session.potionPresses.counts(n, items, 1000 * session.elapsed)) return;
  // In the open world, items go to their target.
  order(session, { ...(session.stage && aimAt(session, at)), useItemSlot: n });
}

/** Replaces the aim of an earlier order in the same step. */
function aimAt(session: AdventureSession, at: ScenePoint): Pick<AdventureSession['input'], 'aimX' | 'aimZ'> {
  const isAimed = groundDistance(playerOf(session), at) > CAST_AIMED_M;
  // Both keys are present even without an aim. If they were left out, order would keep the aim of
  // an earlier cast.
  return { aimX: isAimed ? at.x : undefined, aimZ: isAimed ? at.z : undefined };
}

function buy(session: AdventureSession, { n }: Press): void {
  const buyItemId = getItemByNumericId(n)?.id;
  if (!buyItemId) return;
  // In a stage, the purchase is left to the input and nothing is said here; the world answers at
  // once.
  if (session.stage) {
    order(session, { buyItemId });
    return;
  }
  const { ok, reasonZh } = session.world!.buyMobaEquipment(buyItemId);
  if (ok) session.changed('已购买');
  else session.say(reasonZh || '无法购买');
}

function playerOf({ stage, world }: AdventureSession): ScenePoint {
  return (stage ?? world)!.player;
}
