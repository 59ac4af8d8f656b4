/*
 * Works out which buttons stand beside a teammate's seat, from the phase, the locks and the open
 * swap requests. The cases are tried in order and the first that fits returns, so a later one can
 * rely on the earlier ones not applying. An offer only names its action; calling it is left to
 * whoever shows the button.
 */
import { heroName } from '#app/battle/hud/hud-texts';
import { type DraftActions, type DraftReading, lacksHero } from '#app/lobby/draft/draft-reading';
import type { DraftSwapRequest } from '#shared/draft/draft-state';
import type { DraftViewSeat } from '#shared/draft/draft-view';
import { say } from '#ui/language/i18n';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';

/** A button beside a teammate's seat, with a word or an icon. */
export interface SeatOffer {
  face: { label: string } | { glyph: LineGlyphName };
  tooltip: string;
  /**
   * Narrowed to the draft actions whose names begin with onSwap, onOrderSwap or onFulfill.
   */
  action: Extract<keyof DraftActions, `on${'Swap' | 'OrderSwap' | 'Fulfill'}${string}`>;
  urgent?: boolean;
  disabled?: boolean;
}

/** Returns only the most urgent action that the player can take for this seat. */
export function seatOffers(draft: DraftReading, seat: DraftViewSeat): SeatOffer[] {
  const { me, mySeat, phase, swaps, orderSwaps } = draft;
  // Compares objects, not ids, so the seat must come from this same reading of the draft.
  if (!draft.mates.includes(seat)) return [];
  const { name, helpPickHeroId, pickOrder } = seat;
  const index = draft.seats.indexOf(seat);
  // With me on seat 2 and the mate on seat 4, { from: 4, to: 2 } asks me, and { from: 2, to: 4 }
  // is my own request.
  const asksMe = ({ from, to }: DraftSwapRequest) => from === index && to === mySeat;
  const isAsked = ({ from, to }: DraftSwapRequest) => from === mySeat && to === index;
  const word = (zh: string, en: string) => ({ label: say(zh, en) });
  const atOnce = seat.isBot ? say('（AI 即刻同意）', ' (bots agree at once)') : '';

  if (draft.isMyPickTurn && !seat.locked && helpPickHeroId && draft.myPickable.includes(helpPickHeroId)) {
    const hero = heroName(helpPickHeroId);
    const tooltip = say(`立即帮 ${name} 抢下 ${hero}`, `Pick ${hero} for ${name}`);
    return [{ face: word('帮抢', 'Pick'), tooltip, action: 'onFulfillHelpPick', urgent: true }];
  }
  // The mate's request goes before my own, and is the case with two buttons: accept and decline.
  if (swaps.some(asksMe))
    return [
      {
        face: word('换', 'Yes'),
        tooltip: say('接受交换英雄', 'Trade heroes'),
        action: 'onSwapAccept',
        urgent: true,
      },
      { face: { glyph: 'close' }, tooltip: say('拒绝交换', 'Decline'), action: 'onSwapDecline' },
    ];
  if (swaps.some(isAsked))
    return [
      {
        face: word('等待', 'Asked'),
        tooltip: say('点击取消交换请求', 'Withdraw the request'),
        action: 'onSwapCancel',
      },
    ];
  // In the final phase, a trade is open only until one of the two is ready.
  const mayTrade = phase === 'swap' || phase === 'pick' || (phase === 'final' && !me.ready && !seat.ready);
  if (draft.isRanked && mayTrade && me.locked && seat.locked && seat.heroId) {
    const disabled = lacksHero(draft, seat.heroId);
    const tooltip = disabled
      ? say('尚未拥有该英雄，无法互换', "You don't own this hero")
      : say(`与 ${name} 交换英雄`, `Trade heroes with ${name}`) + atOnce;
    return [{ face: { glyph: 'swap' }, tooltip, action: 'onSwap', disabled }];
  }
  if (orderSwaps.some(asksMe))
    return [
      {
        face: word('换楼', `Be #${pickOrder}`),
        tooltip: say('同意交换选人顺位', 'Trade places'),
        action: 'onOrderSwapAccept',
        urgent: true,
      },
      { face: { glyph: 'close' }, tooltip: say('拒绝换楼', 'Decline'), action: 'onOrderSwapDecline' },
    ];
  if (orderSwaps.some(isAsked))
    return [
      {
        face: word('换楼中', 'Asked'),
        tooltip: say('取消换楼申请', 'Withdraw the request'),
        action: 'onOrderSwapCancel',
      },
    ];
  // Players of the same wave have nothing to trade. Places 2 and 3 in one wave are not apart;
  // without waves, the places themselves are compared, and 2 and 3 are.
  const picksApart =
    pickOrder && me.pickOrder && (seat.pickWave ?? pickOrder) !== (me.pickWave ?? me.pickOrder);
  // Needs both seats unlocked, whereas trading heroes needs both locked, so the two never compete.
  if (
    draft.isRanked &&
    ['intent', 'ban', 'pick'].includes(phase) &&
    !me.locked &&
    !seat.locked &&
    picksApart
  ) {
    const tooltip =
      say(`申请与 ${name}（${pickOrder}楼）交换选人顺位`, `Trade places with ${name} (pick ${pickOrder})`) +
      atOnce;
    return [{ face: { glyph: 'swap' }, tooltip, action: 'onOrderSwap' }];
  }
  return [];
}
