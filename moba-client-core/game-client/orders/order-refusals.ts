import type { GameClient } from '#client/game-client/game-client';
import type { PendingShopCommand } from '#client/game-client/orders/pending-shop-commands';
import {
  EMOTE_LOCKED,
  explainProtection,
  explainShopRefusal,
  ORDER_REFUSALS,
  RANK_LOCKED,
  type Refusal,
  SHOP_CODES,
  TELEPORT_LOCKED,
  WITHOUT_ACTIVE,
} from '#client/game-client/orders/refusal-texts';
import { tellPlayer } from '#client/game-client/player-messages';
import { spellInSlot } from '#client/touch-hud/targeting/spell-control-specs';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import { isTeleportUnlocked } from '#core/content/spells/spell-cooldowns';
import { getModeRules } from '#core/map/mode-rules';
import type { ItemDefinition } from '#core/model/items';
import { buyerOf } from '#shared/view/buyer';
import type { WireOrder } from '#shared/wire/command-record';
import { CmdRejectCode, WireCommandType } from '#shared/wire/wire-enums';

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

/** An order to cast something, to use an item or to raise a skill. */
export type SkillOrder = Extract<
  WireOrder,
  { type: typeof WireCommandType.Cast | typeof WireCommandType.UseItem | typeof WireCommandType.LevelUp }
>;

export type AttackOrder = Extract<WireOrder, { type: typeof WireCommandType.AttackUnit }>;
type EmoteOrder = Extract<WireOrder, { type: typeof WireCommandType.Emote }>;

/** Tells the player why the match has refused an order. */
export class OrderRefusals {
  private lastErrorSoundMs = -Infinity;
  private readonly lastToastMs = new Map<number, number>();

  constructor(private readonly client: GameClient) {}

  show(
    code: number,
    shopOrder: PendingShopCommand | undefined,
    order?: SkillOrder | AttackOrder | EmoteOrder,
  ): void {
    const { client } = this;
    const nowMs = client.platform.now();
    if (!QUIET_REFUSALS.has(code)) this.soundError(ERROR_SOUND_INTERVAL_MS);
    if (shopOrder || SHOP_CODES.has(code)) {
      const item = getItemDef(shopOrder?.itemId ?? '');
      const { modeId, royaleZone } = client;
      const detail = client.session.getSelfHeroHudDetail();
      const buyer = detail && buyerOf(detail, client.mobileHud.localSpells);
      const { zh, en } = explainShopRefusal(code, item, { modeId, royaleZone, buyer });
      this.showShopRefusal(zh, en, item);
      return;
    }
    if (code === CmdRejectCode.NotVisible) client.selectUnit(null);
    const refusal = (order && this.explainOrder(code, order)) ?? ORDER_REFUSALS.get(code);
    const pauseMs = QUIET_REFUSALS.get(code) ?? 0;
    if (!refusal || nowMs - (this.lastToastMs.get(code) ?? -Infinity) < pauseMs) return;
    this.lastToastMs.set(code, nowMs);
    tellPlayer(client, refusal, refusal);
  }

  /** Some orders are refused for a reason that the code alone doesn't tell. */
  private explainOrder(code: number, order: SkillOrder | AttackOrder | EmoteOrder): Refusal | undefined {
    if (order.type === WireCommandType.AttackUnit) {
      const target = this.client.latestUnitById.get(order.targetId);
      const isProtected = code === CmdRejectCode.NoTarget && target?.turretInvulnerable;
      return isProtected ? explainProtection([target]) : undefined;
    }
    if (code === CmdRejectCode.BadArg && order.type === WireCommandType.UseItem) return WITHOUT_ACTIVE;
    if (code !== CmdRejectCode.InvalidState) return undefined;
    if (order.type === WireCommandType.Emote) return EMOTE_LOCKED;
    if (order.type === WireCommandType.LevelUp) return RANK_LOCKED;
    return this.isLockedTeleport(order.slot) ? TELEPORT_LOCKED : undefined;
  }

  /** Whether the slot holds a Teleport that can't be used yet. */
  isLockedTeleport(slot: number): boolean {
    const { mobileHud, modeId, session } = this.client;
    const detail = session.getSelfHeroHudDetail();
    if (!detail || spellInSlot(mobileHud.localSpells, slot)?.id !== 's_tp') return false;
    return !isTeleportUnlocked(detail.level, session.getMatchTimeSec(), getModeRules(modeId).isTrainingMode);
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
