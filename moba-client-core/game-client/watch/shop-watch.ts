/*
 * Compares the hero's inventory with that of the previous call and reports a recognised trade to
 * the HUD, with a sound and a message for most kinds. Two snapshots take turns as old and new
 * state. Orders that stay unanswered are dropped along the way, before the comparison uses the
 * pending ones.
 */
import type { GameClient } from '#client/game-client/game-client';
import { tellPlayer } from '#client/game-client/player-messages';
import { LocalShopSnapshot } from '#client/game-client/watch/local-shop-snapshot';
import { recogniseShopDeal, type ShopDeal } from '#client/game-client/watch/shop-deals';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

const UNANSWERED_AFTER_MS = 3500;

interface DealFeedback {
  sound: 'buy_item' | 'sell_item';
  tone: 'success' | 'info';
  durationMs: number;
  /**
   * Duration of the toast on the mobile HUD.
   */
  touchMs: number;
}

const PURCHASE: DealFeedback = { sound: 'buy_item', tone: 'success', durationMs: 2100, touchMs: 2000 };
const SMALL_PURCHASE: DealFeedback = { ...PURCHASE, durationMs: 2000, touchMs: 1900 };
const FEEDBACK: Record<ShopDeal['kind'], DealFeedback | undefined> = {
  buy: PURCHASE,
  upgrade: PURCHASE,
  enchant: PURCHASE,
  consume: PURCHASE,
  trinket: SMALL_PURCHASE,
  sell: { sound: 'sell_item', tone: 'info', durationMs: 1900, touchMs: 1800 },
  undo: { sound: 'sell_item', tone: 'info', durationMs: 1800, touchMs: 1750 },
  swap: undefined,
};

/**
 * The match only replies to refused shop orders; successful ones are recognised from changes of the
 * inventory.
 */
export class ShopWatch {
  private before = new LocalShopSnapshot();
  private now = new LocalShopSnapshot();
  private newestTick = 0;

  constructor(private readonly client: GameClient) {}

  syncLocalShopFeedback(detail: SelfHeroHudDetail | undefined, nowMs: number): void {
    if (!detail) return;
    const { client, before, now } = this;
    const { pendingShop } = client.commands;
    const { shownTick } = client.session;
    // While the line stalls, the match can't answer.
    if (shownTick > this.newestTick) {
      this.newestTick = shownTick;
      // Runs only when a newer tick is shown, so an order does not expire during a stall, however
      // long it lasts.
      pendingShop.dropSentBefore(nowMs - UNANSWERED_AFTER_MS);
    }
    now.take(detail);
    // The snapshots swap roles before any return below, so the next call compares with this state.
    // The older one is overwritten then.
    this.before = now;
    this.now = before;
    // With another hero, the differences are not trades. This snapshot only becomes the new basis.
    if (before.entityId !== now.entityId) return;
    // An elixir drunk at once fills no slot, so it needs its own check.
    const hasChanged = !now.holdsTheSameAs(before) || now.hasDrunkElixir(before, pendingShop);
    if (hasChanged || now.inShopZone !== before.inShopZone || now.undoDepth < before.undoDepth)
      client.forceHudPublishNextFrame = true;
    const deal = hasChanged && recogniseShopDeal(before, now, pendingShop);
    if (deal) this.tell(deal);
  }

  reset(): void {
    // `now` can stay, because `take` refills it before it is compared.
    this.before = new LocalShopSnapshot();
  }

  private tell(deal: ShopDeal): void {
    const { client } = this;
    client.hud.pushShopFeedback({ ...deal, ok: true });
    // A purchase that adds to a stack, such as a second ward, gets the shorter feedback. A swap
    // has none and only reaches the HUD.
    const feedback = deal.stackCount ? SMALL_PURCHASE : FEEDBACK[deal.kind];
    if (!feedback) return;
    client.audio.playSfx(feedback.sound);
    tellPlayer(client, { zh: deal.messageZh, en: deal.messageEn }, feedback);
  }
}
