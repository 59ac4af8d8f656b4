import type { GameClient } from '#client/game-client/game-client';
import { explainClosedShop } from '#client/game-client/orders/purchase-obstacles';
import { tellPlayer } from '#client/game-client/player-messages';
import { LocalShopSnapshot } from '#client/game-client/watch/local-shop-snapshot';
import { recogniseShopDeal, type ShopDeal } from '#client/game-client/watch/shop-deals';
import { getModeRules } from '#core/map/mode-rules';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

const UNANSWERED_AFTER_MS = 3500;
const LOCKED_OUT_TOAST = { tone: 'info', durationMs: 4500 } as const;
const RING_WARNING = {
  zh: '毒圈即将吞没泉水，请尽快购物；阵亡时仍可购买',
  en: 'The ring closes on your fountain. Shop now, or later while dead.',
};
const RING_TOAST = { tone: 'info', durationMs: 6000 } as const;

interface DealFeedback {
  sound: 'buy_item' | 'sell_item';
  tone: 'success' | 'info';
  durationMs: number;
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
  private knowsOfLock = false;
  private knowsOfRing = false;

  constructor(private readonly client: GameClient) {}

  syncLocalShopFeedback(detail: SelfHeroHudDetail | undefined, nowMs: number): void {
    if (!detail) return;
    this.announceRing();
    const { client, before, now } = this;
    const { pendingShop } = client.commands;
    pendingShop.dropSentBefore(nowMs - UNANSWERED_AFTER_MS);
    now.take(detail);
    this.before = now;
    this.now = before;
    if (before.entityId !== now.entityId) return;
    const hasChanged = !now.holdsTheSameAs(before) || now.hasDrunkElixir(before, pendingShop);
    if (hasChanged || now.inShopZone !== before.inShopZone || now.undoDepth < before.undoDepth)
      client.forceHudPublishNextFrame = true;
    if (before.inShopZone && !now.inShopZone) this.announceLock();
    const deal = hasChanged && recogniseShopDeal(before, now, pendingShop);
    if (deal) this.tell(deal);
  }

  reset(): void {
    this.before = new LocalShopSnapshot();
    this.knowsOfLock = this.knowsOfRing = false;
  }

  /**
   * Players are told once when leaving the fountain in a mode where they cannot shop again until they die.
   */
  private announceLock(): void {
    const { client } = this;
    const { modeId } = client;
    if (this.knowsOfLock || !getModeRules(modeId).isAramShopLock) return;
    this.knowsOfLock = true;
    tellPlayer(client, explainClosedShop(true), LOCKED_OUT_TOAST);
  }

  /** As soon as the ring starts to close, there is just time to walk home before it burns at the fountains. */
  private announceRing(): void {
    const { royaleZone } = this.client;
    if (this.knowsOfRing || !royaleZone?.shrinking || royaleZone.phaseIndex > 0) return;
    this.knowsOfRing = true;
    tellPlayer(this.client, RING_WARNING, RING_TOAST);
  }

  private tell(deal: ShopDeal): void {
    const { client } = this;
    client.hud.pushShopFeedback({ ...deal, ok: true });
    const feedback = deal.stackCount ? SMALL_PURCHASE : FEEDBACK[deal.kind];
    if (!feedback) return;
    client.audio.playSfx(feedback.sound);
    tellPlayer(client, { zh: deal.messageZh, en: deal.messageEn }, feedback);
  }
}
