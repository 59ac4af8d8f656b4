import type { GameClient } from '#client/game-client/game-client';
import type { PendingShopCommand } from '#client/game-client/orders/pending-shop-commands';
import { explainShopRefusal, ORDER_REFUSALS, SHOP_CODES } from '#client/game-client/orders/refusal-texts';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import { CmdRejectCode } from '#shared/wire/wire-enums';

const ERROR_SOUND_INTERVAL_MS = 450;
const SHOP_TOAST_MS = 1800;
const SHOP_TOUCH_TOAST_MS = 1750;
/** These come in bursts, and through no fault of the player: no sound, and one message in so many milliseconds. */
const QUIET_REFUSALS: ReadonlyMap<number, number> = new Map([
  [CmdRejectCode.NotVisible, 1500],
  [CmdRejectCode.RateLimited, 2000],
]);

/** Tells the player why the match has refused an order. */
export class OrderRefusals {
  private lastErrorSoundMs = -Infinity;
  private readonly lastToastMs = new Map<number, number>();

  constructor(private readonly client: GameClient) {}

  tell(code: number, shopOrder: PendingShopCommand | undefined): void {
    const { client } = this;
    const nowMs = client.platform.now();
    if (!QUIET_REFUSALS.has(code) && nowMs - this.lastErrorSoundMs >= ERROR_SOUND_INTERVAL_MS) {
      this.lastErrorSoundMs = nowMs;
      client.audio.playSfx('ui_error');
    }
    if (shopOrder || SHOP_CODES.has(code)) {
      this.tellOfShop(code, shopOrder?.itemId);
      return;
    }
    if (code === CmdRejectCode.NotVisible) client.selectUnit(null);
    const refusal = ORDER_REFUSALS.get(code);
    const pauseMs = QUIET_REFUSALS.get(code) ?? 0;
    if (!refusal || nowMs - (this.lastToastMs.get(code) ?? -Infinity) < pauseMs) return;
    this.lastToastMs.set(code, nowMs);
    const { zh, en, tone, durationMs } = refusal;
    client.hud.pushHudToast(tone, zh, en, durationMs);
    client.mobileHud.showToast(zh, tone, durationMs);
  }

  private tellOfShop(code: number, wantedId = ''): void {
    const { hud, mobileHud } = this.client;
    const item = getItemDef(wantedId);
    const { zh: messageZh, en: messageEn } = explainShopRefusal(code, item);
    const { id: itemId, name: itemName, nameEn: itemNameEn } = item ?? {};
    hud.pushShopFeedback({ kind: 'error', ok: false, itemId, itemName, itemNameEn, messageZh, messageEn });
    hud.pushHudToast('warn', messageZh, messageEn, SHOP_TOAST_MS);
    mobileHud.showToast(messageZh, 'warn', SHOP_TOUCH_TOAST_MS);
  }
}
