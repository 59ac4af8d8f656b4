import { type Gesture, type Press, TAP } from '#client/touch-hud/input/gesture';
import { screenPointToMinimapCore } from '#client/touch-hud/input/minimap-point';
import type { HudControlRect } from '#client/touch-hud/layout/layout-records';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { DOUBLE_PRESS_MS } from '#shared/input/item-presses';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';

const VOICE_TOAST_MS = 1400;

export function onRectDown(hud: TouchHud, { kind, entityId, item }: HudControlRect, press: Press): Gesture {
  const { callbacks } = hud;
  switch (kind) {
    case 'minimap':
      return dragMinimap(hud, press);
    case 'minimapExpand':
      hud.minimapExpanded = !hud.minimapExpanded;
      hud.recomputeLayout();
      break;
    case 'voiceSpeaker':
      hud.voiceSpeakerMuted = !hud.voiceSpeakerMuted;
      hud.showToast(hud.voiceSpeakerMuted ? '已关闭全队语音' : '已开启全队语音', 'info', VOICE_TOAST_MS);
      callbacks.onToggleVoiceSpeaker?.(hud.voiceSpeakerMuted);
      break;
    case 'voiceMic':
      hud.voiceMicMuted = !hud.voiceMicMuted;
      hud.showToast(hud.voiceMicMuted ? '已关闭麦克风' : '已开启全队麦', 'info', VOICE_TOAST_MS);
      callbacks.onToggleVoiceMic?.(hud.voiceMicMuted);
      break;
    case 'scoreboardBtn':
      callbacks.onToggleScoreboard?.();
      break;
    case 'targetBannerClose':
      callbacks.onLockTarget?.(null);
      break;
    case 'enemyPortrait':
      callbacks.onLockTarget?.(entityId === hud.lastHudState?.lockedTargetId ? null : entityId!);
      break;
    case 'allyPortrait':
      callbacks.onPeekAlly?.(entityId!);
      break;
    case 'recItem':
      quickBuy(hud, item!, press.nowMs);
      break;
    case 'shopBtn':
      if (callbacks.onOpenShop) callbacks.onOpenShop();
      else hud.shopOpen = !hud.shopOpen;
  }
  return TAP;
}

/**
 * After a purchase, the next items move up, online some time later. For a moment, each place still stands for what the
 * player has seen there, but for what he has bought: the second half of a double tap buys nothing, and a quick tap on the
 * other offer buys that one.
 */
function quickBuy(hud: TouchHud, pressed: RecommendedPurchase, nowMs: number): void {
  const { lastHudState, offersAtPurchase: last } = hud;
  const offers = lastHudState?.recommendedItems ?? [];
  const itemIds = offers.map(({ itemId }) => itemId);
  const seen = last && nowMs < last.untilMs ? last.itemIds : itemIds;
  const meant = seen[itemIds.indexOf(pressed.itemId)];
  const item = offers.find(({ itemId }) => itemId === meant);
  if (!item) return;
  const left = seen.map((itemId) => (itemId === meant ? '' : itemId));
  hud.offersAtPurchase = { itemIds: left, untilMs: nowMs + DOUBLE_PRESS_MS };
  hud.callbacks.onBuyRecommended?.(item);
}

/** If a second finger touches the minimap, it takes over the drag. */
function dragMinimap(hud: TouchHud, { pointerId, x: downX, y: downY }: Press): Gesture {
  const look = (x: number, y: number, isDragging: boolean) => {
    const point = screenPointToMinimapCore(hud, x, y);
    hud.callbacks.onMinimapMove?.(point.x, point.y, isDragging);
  };
  hud.minimapPointerId = pointerId;
  look(downX, downY, false);
  return {
    move(x, y) {
      if (hud.minimapPointerId === pointerId) look(x, y, true);
    },
    end() {
      if (hud.minimapPointerId !== pointerId) return;
      hud.minimapPointerId = null;
      hud.callbacks.onMinimapEnd?.();
    },
  };
}
