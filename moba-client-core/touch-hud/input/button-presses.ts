/*
 * Turns a finger landing on a HUD button into that button's action and returns the gesture that
 * tracks the finger until it lifts. A button that stands for a bag item is first checked against
 * what its slot holds now. Attack and ping buttons return gestures whose `end` removes the entry
 * they made on the `TouchHud`. Cast buttons are handed to `pressCastButton`, and the others act at
 * once and return `TAP`.
 */
import type { AttackButtonMode } from '#client/targeting/attack-targets';
import { findBagConsumable, itemInSlot } from '#client/targeting/bag-lookups';
import { pressCastButton } from '#client/touch-hud/input/cast-presses';
import { type Gesture, type Press, TAP } from '#client/touch-hud/input/gesture';
import { bagItemOf, keepBagButtons } from '#client/touch-hud/input/hit-tests';
import { placeOnMinimap } from '#client/touch-hud/input/minimap-point';
import type { HudControlCircle } from '#client/touch-hud/layout/layout-records';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { isLocalHeroDead } from '#client/touch-hud/touch-hud-snapshot';
import { praiseFor } from '#shared/chat/quick-chat';
import { ORDER_TRAVEL_SEC } from '#shared/input/early-taps';

/** A ping that a finger drags toward the minimap. */
export interface PingDrag {
  pointerId: number;
  pingType: number;
  x: number;
  y: number;
}

const PRAISE_BURST_MS = 950;

export function onCircleDown(hud: TouchHud, circle: HudControlCircle, press: Press): Gesture {
  const { callbacks } = hud;
  const item = bagItemOf(hud, circle);
  if (item) {
    const self = hud.lastHudState?.self;
    // Within the window set by `keepBagButtons`, `bagItemOf` still returns the remembered item, so
    // its slot may already be empty or hold something else. A second tap on a potion just drunk
    // then ends in `TAP` instead of using another item.
    const isUsedUp = itemInSlot(self, item.slot) !== item.def;
    // Whoever keeps tapping gets the next potion, but not the ward that takes the place of the last one.
    const isLastPotion = circle.kind === 'potion' && !findBagConsumable(self);
    if (!isUsedUp || isLastPotion) keepBagButtons(hud, press.nowMs);
    if (isUsedUp) return TAP;
  }
  switch (circle.kind) {
    case 'attack':
      return holdAttack(hud, 'normal', press);
    case 'lasthit':
    case 'tower':
      return holdAttack(hud, circle.kind, press);
    case 'skill':
    case 'spell':
    case 'ward':
    case 'bagWard':
      return pressCastButton(hud, circle, press);
    case 'ping':
      return dragPing(hud, circle.slot!, press);
    case 'levelup':
      callbacks.onLevelUp?.(circle.slot!);
      break;
    case 'recall':
      callbacks.onRecall?.();
      break;
    case 'potion':
    case 'item':
      pressBagItem(hud, circle);
      break;
    case 'quickChat':
      callbacks.onToggleQuickChat?.();
      break;
    case 'signalCollapse':
      hud.signalsCollapsed = !hud.signalsCollapsed;
      hud.recomputeLayout();
      break;
    case 'praise':
      praise(hud, press.nowMs);
  }
  return TAP;
}

/** If several attack buttons are held, the newest one counts. */
function holdAttack(hud: TouchHud, mode: AttackButtonMode, { pointerId, nowMs }: Press): Gesture {
  // A Map keeps insertion order, so the last value belongs to the newest finger. If finger 1 holds
  // 'normal' and finger 2 'tower', lifting finger 2 sends 'normal' again, and only lifting the
  // last finger sends the release.
  hud.attackPointers.set(pointerId, mode);
  hud.attackTapPulse = { mode, atMs: nowMs };
  hud.callbacks.onAttackPress?.(mode);
  return {
    end() {
      hud.attackPointers.delete(pointerId);
      const stillHeld = [...hud.attackPointers.values()].at(-1);
      if (stillHeld) hud.callbacks.onAttackPress?.(stillHeld);
      else hud.callbacks.onAttackRelease?.();
    },
  };
}

function pressBagItem(hud: TouchHud, circle: HudControlCircle): void {
  const item = bagItemOf(hud, circle);
  if (!item) return;
  const { slot, def } = item;
  const isDead = isLocalHeroDead(hud.lastHudState);
  // A cooldown of at most `ORDER_TRAVEL_SEC` does not stop the order; a slot without an entry
  // counts as ready.
  const cooldownSec = hud.lastHudState?.self?.cooldownsSec[slot] ?? 0;
  if (isDead && circle.kind === 'potion') hud.showToast('已阵亡，无法使用药水', 'warn', 1400);
  else if (isDead && !def.active?.usableWhileDead)
    hud.showToast('已阵亡，无法使用该法宝', 'warn', 1400, slot, 'warn');
  else if (cooldownSec > ORDER_TRAVEL_SEC)
    hud.showToast(`${def.name}冷却中 (${cooldownSec.toFixed(1)}s)`, 'info', 1300, slot, 'cd');
  else hud.callbacks.onUseItem?.(slot);
}

/** Released over the minimap, the ping marks that place; anywhere else, it marks the hero's own position. */
function dragPing(hud: TouchHud, pingType: number, { pointerId, x, y }: Press): Gesture {
  // The earlier drag must end before the new one is stored, because `end` sets `hud.pingDrag` to
  // null without checking whose drag it holds.
  if (hud.pingDrag) hud.handlePointerCancel(hud.pingDrag.pointerId);
  const drag = { pointerId, pingType, x, y };
  hud.pingDrag = drag;
  return {
    move(toX, toY) {
      // This is the same object as `hud.pingDrag`, so whoever reads that field sees the finger's
      // latest position.
      drag.x = toX;
      drag.y = toY;
    },
    end(release) {
      hud.pingDrag = null;
      // A cancelled touch clears the drag but sends no ping.
      if (!release) return;
      const place = placeOnMinimap(hud, release);
      if (place) hud.callbacks.onQuickPing?.(pingType, place.x, place.y);
      else hud.callbacks.onQuickPing?.(pingType);
    },
  };
}

function praise(hud: TouchHud, nowMs: number): void {
  // The name has to be read before the highlight is reset below. A second press therefore finds no
  // name and sends praise without one.
  const name = nowMs < hud.praiseHighlightUntilMs ? hud.praiseHighlightName : '';
  hud.praiseBurstUntilMs = nowMs + PRAISE_BURST_MS;
  hud.praiseHighlightUntilMs = 0;
  hud.callbacks.onQuickPraise?.(name || undefined);
  hud.showToast(praiseFor(name), 'info', 1650);
}
