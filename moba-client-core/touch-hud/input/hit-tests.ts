import {
  type BagItemRef,
  findActiveEquipItems,
  findBagConsumable,
  findBagWard,
  resolveActiveEquipForControl,
} from '#client/targeting/bag-lookups';
import { canLevelUpSlot } from '#client/targeting/level-up-choice';
import type { Press } from '#client/touch-hud/input/gesture';
import type { AvatarLockOrb } from '#client/touch-hud/layout/avatar-lock-orbs';
import {
  boxHolds,
  centerOf,
  type HudControlCircle,
  type HudControlRect,
} from '#client/touch-hud/layout/layout-records';
import { buffAt } from '#client/touch-hud/layout/self-bar-place';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { isLocalHeroDead } from '#client/touch-hud/touch-hud-snapshot';
import { distanceBetween } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { DOUBLE_PRESS_MS } from '#shared/input/item-presses';

/**
 * Small buttons beside large ones are favoured by this distance, if the finger is within so many of their
 * radii.
 */
const SMALL_BUTTON_FAVOUR = { dp: 5, radii: 1.15 };
const ORB_FAVOUR = { dp: 3, radii: 1.1 };
const NO_FAVOUR = { dp: 0, radii: 0 };
/**
 * A thumb that means a button lands this close to its middle. Thumbs are the same on all screens, and so is about the
 * size of a pixel; on tablets the buttons themselves reach farther.
 */
const THUMB_PX = 40;
const SMALL_BUTTONS: ReadonlySet<HudControlCircle['kind']> = new Set(['levelup', 'lasthit', 'tower']);
/** Spells and items are too dear to be guessed. */
const GUESSED_BUTTONS: ReadonlySet<HudControlCircle['kind']> = new Set([
  'attack',
  'lasthit',
  'tower',
  'skill',
]);
const RECT_PRIORITY: Partial<Record<HudControlRect['kind'], number>> = { targetBannerClose: 2, minimap: 0 };

/**
 * Finds the button or portrait that a finger means. Touch areas overlap, so the nearest centre wins. All of them react
 * within `leastReach` pixels.
 */
export function hitTestRounds(
  hud: TouchHud,
  { x, y, nowMs }: Press,
  leastReach = 0,
): HudControlCircle | AvatarLockOrb | null {
  const buttons = hud.layout.circles.filter((circle) => isCircleLive(hud, circle, nowMs)).reverse();
  let best: HudControlCircle | AvatarLockOrb | null = null;
  let bestScore = Infinity;
  for (const round of [...buttons, ...hud.getAvatarLockOrbs()]) {
    const distance = Math.hypot(x - round.cx, y - round.cy);
    const favour = favourOf(round);
    const score = distance - (distance <= favour.radii * round.visualR ? hud.layout.screen.dp(favour.dp) : 0);
    if (distance > Math.max(round.hitR, leastReach) || score >= bestScore) continue;
    best = round;
    bestScore = score;
  }
  return best;
}

/** The attack button or skill that a finger misses by a little, unless it means a figure or a buff there. */
export function findMissedButton(hud: TouchHud, press: Press): HudControlCircle | undefined {
  const nearest = hitTestRounds(hud, press, THUMB_PX);
  if (!nearest || 'entityId' in nearest || !GUESSED_BUTTONS.has(nearest.kind)) return undefined;
  return buffAt(hud, press) || hud.callbacks.isOnFigure?.() ? undefined : nearest;
}

function favourOf(round: HudControlCircle | AvatarLockOrb): typeof NO_FAVOUR {
  if ('entityId' in round) return ORB_FAVOUR;
  return SMALL_BUTTONS.has(round.kind) ? SMALL_BUTTON_FAVOUR : NO_FAVOUR;
}

/** Whether a button is available at the moment. Others are neither drawn nor react to touches. */
export function isCircleLive(hud: TouchHud, circle: HudControlCircle, nowMs: number): boolean {
  switch (circle.kind) {
    case 'levelup':
      return canLevelUpSlot(hud.lastHudState?.self, circle.slot!);
    case 'item':
    case 'potion':
    case 'bagWard':
      return bagItemOf(hud, circle) !== null;
    case 'praise':
      return hud.isPraiseVisible(nowMs);
    case 'ping':
      return !hud.signalsCollapsed;
    default:
      return true;
  }
}

/**
 * For a moment after a press, the buttons for items stay as they are. Otherwise the second half of a double tap would
 * use whatever takes the place of a used item.
 */
export function keepBagButtons(hud: TouchHud, nowMs: number): void {
  const items = new Map(hud.layout.circles.map((circle) => [circle.id, bagItemOf(hud, circle)]));
  hud.bagAtPress = { items, untilMs: nowMs + DOUBLE_PRESS_MS };
}

export function areBagButtonsKept({ bagAtPress, now }: TouchHud): boolean {
  return bagAtPress !== null && now() < bagAtPress.untilMs;
}

/** The item that the button for potions, wards or active items currently stands for. */
export function bagItemOf(hud: TouchHud, { id, kind }: HudControlCircle): BagItemRef | null {
  const { bagAtPress, lastHudState } = hud;
  if (areBagButtonsKept(hud)) return bagAtPress?.items.get(id) ?? null;
  const self = lastHudState?.self;
  if (kind === 'potion') return findBagConsumable(self);
  if (kind === 'bagWard') return findBagWard(self);
  return kind === 'item'
    ? resolveActiveEquipForControl(id, findActiveEquipItems(self, isLocalHeroDead(lastHudState)))
    : null;
}

export function hitTestRects(hud: TouchHud, point: Vec2): HudControlRect | null {
  const priority = ({ kind }: HudControlRect) => RECT_PRIORITY[kind] ?? 1;
  const distance = (rect: HudControlRect) => distanceBetween(centerOf(rect), point);
  const hits = [...hud.layout.rects, ...hud.buildDynamicRects()].filter((rect) =>
    boxHolds(rect.hit ?? rect, point),
  );
  return hits.sort((a, b) => priority(b) - priority(a) || distance(a) - distance(b))[0] ?? null;
}
