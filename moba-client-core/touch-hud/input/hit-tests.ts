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
const NEAR_MISS_DP = 10;
const SMALL_BUTTONS: ReadonlySet<HudControlCircle['kind']> = new Set(['levelup', 'lasthit', 'tower']);
const RECT_PRIORITY: Partial<Record<HudControlRect['kind'], number>> = { targetBannerClose: 2, minimap: 0 };

/** Finds the button or portrait that a finger means. Touch areas overlap, so the nearest centre wins. */
export function hitTestRounds(
  hud: TouchHud,
  { x, y, nowMs }: Press,
): HudControlCircle | AvatarLockOrb | null {
  const buttons = hud.layout.circles.filter((circle) => isCircleLive(hud, circle, nowMs)).reverse();
  let best: HudControlCircle | AvatarLockOrb | null = null;
  let bestScore = Infinity;
  for (const round of [...buttons, ...hud.getAvatarLockOrbs()]) {
    const distance = Math.hypot(x - round.cx, y - round.cy);
    const favour = favourOf(round);
    const score = distance - (distance <= favour.radii * round.visualR ? hud.layout.screen.dp(favour.dp) : 0);
    if (distance > round.hitR || score >= bestScore) continue;
    best = round;
    bestScore = score;
  }
  return best;
}

/** The attack or skill that a tap misses by a little. A spell or an item is too dear to be guessed. */
export function findMissedButton({ layout }: TouchHud, { x, y }: Vec2): HudControlCircle | undefined {
  const missBy = ({ cx, cy, hitR }: HudControlCircle) => Math.hypot(x - cx, y - cy) - hitR;
  return layout.circles
    .filter(({ kind }) => kind === 'attack' || kind === 'skill')
    .sort((a, b) => missBy(a) - missBy(b))
    .find((button) => missBy(button) <= layout.screen.dp(NEAR_MISS_DP));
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
