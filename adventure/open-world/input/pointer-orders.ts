/*
 * Connects mouse and keyboard to the open world and decides what a click on the scene means. The
 * click handlers ask for the ground under the position first and for the figure second, because
 * findPointed takes no position of its own. A left click looks for the exact figure, then for
 * somebody near the point, then for something to gather, and otherwise becomes a walk. Taps of the
 * touch HUD use clickWorldAt as well.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import { handleWorldKeyDown, leaveField } from '#adventure/open-world/input/key-orders';
import { findPointed } from '#adventure/open-world/input/pointed-figure';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { inFrontOf } from '#adventure/visit/path-steering';
import { worldRegions } from '#adventure/world/catalog/regions';
import { listenToMouse, RIGHT_CLICK_RIM_M } from '#adventure/world-scene/mouse-gestures';
import { keepFromBrowser } from '#client/platform/browser-keys';
import type { ScenePoint } from '#core/sessions/arena-scene';

/**
 * The values of MouseEvent.button, where 1 is the middle button.
 */
const [LEFT, RIGHT] = [0, 2];
/**
 * Distances on the ground in metres. The reach for talking and gathering is measured from the
 * hero, the others from the clicked point. mobRim is added to the radius of a beast.
 */
const REACH_M = { npc: 2.6, mob: 2.4, mobRim: 1.2, peer: 2.4, node: 2.5, talking: 9.5, gathering: 5.5 };

/** Handles keyboard and mouse input of the page until the signal is aborted. */
export function listenToDesk(open: OpenWorld, signal: AbortSignal): void {
  const { controls, view } = open;
  const endDrag = listenToMouse(
    view,
    {
      press(event) {
        // The left button acts as soon as it is pressed, the right one when listenToMouse reports
        // a click.
        if (event.button === LEFT) clickWorldAt(open, event);
        return event.button !== LEFT;
      },
      click(event) {
        if (event.button === RIGHT) rightClickWorldAt(open, event);
      },
    },
    signal,
  );
  // A key or button released while the page is in the background is not reported to it. Without
  // this reset, the hero could go on walking after the focus is lost.
  const resetWorldInput = (): void => {
    endDrag();
    view.touchHud?.resetAllPointers();
    controls.letGo();
  };
  const onKeyUp = (event: KeyboardEvent): void => {
    keepFromBrowser(event);
    // Unlike key presses, releases are not filtered by text fields or windows. A key held while a
    // window opens would otherwise stay in the set.
    controls.heldKeys.delete(event.code);
  };

  const options = { signal };
  // In the capture phase, window listeners run before those of the elements, so leaveField can
  // stop the key before the window around the field gets it.
  addEventListener('keydown', leaveField, { signal, capture: true });
  addEventListener('keydown', (event) => handleWorldKeyDown(open, event), options);
  addEventListener('keyup', onKeyUp, options);
  addEventListener('blur', resetWorldInput, options);
  document.addEventListener('visibilitychange', resetWorldInput, options);
}

/** Talks, attacks, gathers or walks, depending on what is at the position. */
export function clickWorldAt(
  open: OpenWorld,
  at: { clientX: number; clientY: number },
  { onlyFigures = false } = {},
): void {
  const { world, controls } = open;
  const point = open.groundUnder(at);
  if (!point) return;
  controls.aimPoint = point;
  const isNear: Choice = (one, reachM) => groundDistance(one, point) <= reachM;
  const pointed = findPointed(open);
  // The exact figure goes first, so a click on the head of a tall beast counts although the ground
  // behind it is far from its feet. Without a figure, no id equals undefined.
  if (addressSomebody(open, ({ id }) => id === pointed?.id) || onlyFigures) return;
  if (addressSomebody(open, isNear)) return;
  const node = world.gatherNodes.find((one) => one.available && isNear(one, REACH_M.node));
  // Within 5.5 m the hero gathers from where he stands, after any walk is ended. From further off,
  // this click just brings him to the node.
  if (node && groundDistance(node, world.player) <= REACH_M.gathering) {
    controls.halt();
    world.startGathering(node.id);
  } else setOff(open, node ? inFrontOf(node, world.player) : point);
}

/** Walks there. With the keys of battles, a right click on a beast attacks it, as in battles. */
export function rightClickWorldAt(open: OpenWorld, at: { clientX: number; clientY: number }): void {
  const { world, controls } = open;
  const point = open.groundUnder(at);
  if (!point) return;
  const pointed = findPointed(open);
  const living = world.mobs.filter(({ alive }) => alive);
  // Comparing by identity works because findPointed returns the objects of world.mobs themselves.
  const beast =
    living.find((one) => one === pointed) ??
    living.find((one) => groundDistance(one, point) <= one.radius + RIGHT_CLICK_RIM_M);
  if (beast && controls.scheme === 'moba') controls.attack(beast);
  else setOff(open, point);
}

type Choice = (one: ScenePoint & { id: string }, reachM: number) => boolean;

/** Talks to, attacks or selects the first one who is meant. Returns false if nobody is. */
function addressSomebody(open: OpenWorld, isMeant: Choice): boolean {
  const { world, controls } = open;
  const { player } = world;
  const npc = worldRegions[player.region].npcs.find((one) => isMeant(one, REACH_M.npc));
  if (npc) {
    if (groundDistance(npc, player) <= REACH_M.talking) open.showPanel('npc', npc.id);
    else setOff(open, inFrontOf(npc, player));
    return true;
  }
  // A large beast can be clicked beyond its rim: a radius of 2 m gives 3.2 m. With a radius of 0.5
  // m the minimum of 2.4 m applies.
  const mob = world.mobs.find(
    (one) => one.alive && isMeant(one, Math.max(REACH_M.mob, one.radius + REACH_M.mobRim)),
  );
  if (mob) {
    controls.attack(mob);
    controls.order({ aimX: mob.x, aimZ: mob.z });
    return true;
  }
  const peer = open.socket.getVisiblePeers().find((one) => isMeant(one, REACH_M.peer));
  // A click selects another player but orders no attack.
  if (peer) controls.select(peer.id);
  return peer !== undefined;
}

function setOff({ controls, scene }: OpenWorld, point: ScenePoint): void {
  controls.walkTo(point);
  scene.visuals?.showMoveMarker(point.x, point.z);
}
