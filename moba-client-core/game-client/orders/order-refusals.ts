/*
 * Turns the code of a refused order into an error sound and a message. Shop refusals go to the
 * shop's feedback and a toast, the others take their text from a table by code. Purchases stopped
 * before sending enter through `emitShopErrorFeedback` and join the same path. Both entries share
 * one sound timer, while the times of messages are kept by code.
 */
import type { GameClient } from '#client/game-client/game-client';
import type { PendingShopCommand } from '#client/game-client/orders/pending-shop-commands';
import {
  explainShopRefusal,
  ORDER_REFUSALS,
  RANK_LOCKED,
  RANK_MAXED,
  type Refusal,
  SHOP_CODES,
} from '#client/game-client/orders/refusal-texts';
import { tellPlayer } from '#client/game-client/player-messages';
import { getItemDef } from '#core/catalogs/item-catalog';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import type { ItemDefinition } from '#core/model/items';
import { CmdRejectCode } from '#shared/wire/wire-enums';

const ERROR_SOUND_INTERVAL_MS = 450;
const SHOP_ERROR_SOUND_INTERVAL_MS = 300;
const SHOP_TOAST = { tone: 'warn', durationMs: 1800, touchMs: 1750 } as const;
/**
 * These refusals come in large numbers and are not the player's fault. They make no sound, and the message is
 * shown at most once in this many milliseconds.
 */
const QUIET_REFUSALS: ReadonlyMap<number, number> = new Map([
  [CmdRejectCode.NotVisible, 1500],
  [CmdRejectCode.RateLimited, 2000],
]);

/** Tells the player why the match has refused an order. */
export class OrderRefusals {
  /**
   * Shared by both intervals. After a sound at 1000, a purchase stopped before sending may sound
   * again at 1300, but a refusal by the match not until 1450.
   */
  private lastErrorSoundMs = -Infinity;
  private readonly lastToastMs = new Map<number, number>();

  constructor(private readonly client: GameClient) {}

  show(code: number, shopOrder: PendingShopCommand | undefined, raisedSlot?: number): void {
    const { client } = this;
    const nowMs = client.platform.now();
    if (!QUIET_REFUSALS.has(code)) this.soundError(ERROR_SOUND_INTERVAL_MS);
    // A matching shop order is enough, whatever the code, because codes such as `InvalidState` are
    // not reserved for the shop.
    if (shopOrder || SHOP_CODES.has(code)) {
      const item = getItemDef(shopOrder?.itemId ?? '');
      const { zh, en } = explainShopRefusal(code, item, client);
      this.showShopRefusal(zh, en, item);
      return;
    }
    // Done before the pause check below, so the selection is cleared even when the message is held
    // back.
    if (code === CmdRejectCode.NotVisible) client.selectUnit(null);
    // The usual text for this code speaks of casting, which would mislead a player who tried to
    // raise a skill.
    const isRankRefused = raisedSlot !== undefined && code === CmdRejectCode.InvalidState;
    const refusal = isRankRefused ? this.explainRank(raisedSlot) : ORDER_REFUSALS.get(code);
    const pauseMs = QUIET_REFUSALS.get(code) ?? 0;
    // Codes that are not quiet have a pause of 0 and pass. A `NotVisible` message shown at 1000
    // blocks the next until 2500, and refusals in between do not extend that.
    if (!refusal || nowMs - (this.lastToastMs.get(code) ?? -Infinity) < pauseMs) return;
    this.lastToastMs.set(code, nowMs);
    tellPlayer(client, refusal, refusal);
  }

  private explainRank(slot: number): Refusal {
    const rank = this.client.session.getSelfHeroHudDetail()?.skillLevels[slot] ?? 0;
    // With an unlimited level, only the rank can stand in the way. If the raise is then possible,
    // the hero's level was the obstacle; otherwise the skill is at its maximum.
    return canRankUpSkill(Number.POSITIVE_INFINITY, slot, rank) ? RANK_LOCKED : RANK_MAXED;
  }

  /** For purchases that are refused before they are sent. */
  emitShopErrorFeedback(messageZh: string, messageEn: string, itemId = ''): void {
    this.soundError(SHOP_ERROR_SOUND_INTERVAL_MS);
    this.showShopRefusal(messageZh, messageEn, getItemDef(itemId));
  }

  private soundError(pauseMs: number): void {
    const nowMs = this.client.platform.now();
    if (nowMs - this.lastErrorSoundMs < pauseMs) return;
    this.lastErrorSoundMs = nowMs;
    this.client.audio.playSfx('ui_error');
  }

  private showShopRefusal(messageZh: string, messageEn: string, item: ItemDefinition | undefined): void {
    const { client } = this;
    const { id: itemId, name: itemName, nameEn: itemNameEn } = item ?? {};
    client.hud.pushShopFeedback({
      kind: 'error',
      ok: false,
      itemId,
      itemName,
      itemNameEn,
      messageZh,
      messageEn,
    });
    tellPlayer(client, { zh: messageZh, en: messageEn }, SHOP_TOAST);
  }
}
