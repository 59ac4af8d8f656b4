/*
 * Builds the column of ping, chat, fold and praise buttons on the side opposite the fighting
 * buttons' inward direction. Chat is placed before the last two because they take their position
 * from it. Folding moves chat and the fold button up but leaves the pings in the returned list.
 */
import type { HudScreen } from '#client/touch-hud/layout/hud-screen';
import type { HudControlCircle, TouchLayoutInput } from '#client/touch-hud/layout/layout-records';
import { PingType } from '#shared/wire/wire-enums';

const PINGS = [
  { id: 'ping_attack', slot: PingType.Attack, label: '进攻', yPct: 14.5 },
  { id: 'ping_retreat', slot: PingType.Retreat, label: '撤退', yPct: 21.8 },
  { id: 'ping_rally', slot: PingType.Rally, label: '集合', yPct: 29.1 },
] as const;

/**
 * The small buttons at the edge of the screen, beside the fighting buttons. Pings keep their positions while
 * the column is folded.
 */
export function layOutSignalColumn(
  screen: HudScreen,
  input: TouchLayoutInput,
  dirSign: number,
): HudControlCircle[] {
  const { dp } = screen;
  const {
    signalsCollapsed,
    layoutProfile: { controls },
    sceneCapabilities: { showPings, showQuickChat },
  } = input;
  // Without a placement, the touch radius is simply the thumb's minimum, whatever the drawn
  // radius.
  const at = (yPct: number, radiusDp = 12.2) => ({
    cx: dirSign > 0 ? screen.left + dp(22) : screen.right - dp(22),
    cy: Math.max(screen.top + dp(40), screen.yAt(yPct)),
    visualR: dp(radiusDp),
    hitR: screen.hitRadius(0),
    opacity: 0.92,
  });
  const circles: HudControlCircle[] = [];
  for (const { yPct, ...ping } of showPings ? PINGS : []) {
    const placement = controls?.[ping.id];
    if (placement?.visible !== false)
      circles.push(screen.place({ ...ping, kind: 'ping', ...at(yPct) }, placement));
  }

  const hasChat = showQuickChat && controls?.quick_chat?.visible !== false;
  const chatPlacement = hasChat ? controls?.quick_chat : undefined;
  // Computed even if chat is hidden, because the praise button stands beside it. A hidden chat
  // button's own placement is ignored.
  const chat = screen.place(at(signalsCollapsed ? 14.5 : 36.4), chatPlacement);
  if (hasChat) circles.push({ id: 'quick_chat', kind: 'quickChat', label: '聊', ...chat });
  if (showPings) {
    circles.push({
      id: 'signal_collapse',
      kind: 'signalCollapse',
      label: signalsCollapsed ? '⌄' : '⌃',
      ...at(signalsCollapsed ? 21.4 : 43.2, 10.2),
      ...(chatPlacement && { cx: chat.cx, cy: Math.min(screen.bottom - dp(16), chat.cy + dp(26)) }),
    });
  }
  // The 0 is replaced by chat's height below. The button goes 32 dp toward the middle: chat at 822
  // of 844 puts it at 790.
  circles.push({
    id: 'praise_handshake',
    kind: 'praise',
    label: '赞',
    ...at(0, 13.5),
    cx: screen.fitX(chat.cx + dp(chat.cx < screen.width / 2 ? 32 : -32), 0, 18),
    cy: chat.cy,
    opacity: 0.94,
  });
  return circles;
}
