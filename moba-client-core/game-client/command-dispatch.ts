/*
 * Shows the local answer to an order, such as a marker, a sound or a turn to the target, and then
 * sends it through the session. Shop orders are also kept in a bounded list under their sequence
 * number until `takePendingShopCommand` removes them. Acks enter through `takeAck`; those that
 * arrive during a send are held and passed on in order of arrival once the shop order is on the
 * list.
 */
import type { GameClient } from '#client/game-client/game-client';
import { HeroVoice } from '#client/game-client/hero-voice';
import { ownedComponentsCost, toHeldItem } from '#client/game-client/recommended-purchases';
import { getItemByNumericId, getItemDef, getItemNumericId } from '#core/content/catalogs/item-catalog';
import type { CmdAck, WireOrder } from '#shared/wire/command-record';
import { WireCcFlags, WireCommandType } from '#shared/wire/wire-enums';

const MARKER_INTERVAL_MS = 120;
const PULSE_INTERVAL_MS = 240;
const FACING_SEC = 0.34;
const FACING_SLACK = 80;
const DEFAULT_ATTACK_RANGE = 550;
const MAX_PENDING_SHOP_COMMANDS = 16;
/**
 * Indexed by the order's `wardKind`, so the order of the entries matters.
 */
const WARD_ITEMS = ['c_vward', 't_yellow', 't_red', 't_blue'];
const { STUN, FREEZE, SLEEP, AIRBORNE, KNOCKBACK, PULL, SUPPRESS, STASIS } = WireCcFlags;
/** A hero in one of these states does not turn to its target. */
const LOCAL_ACTION_BLOCK_CC_MASK = STUN | FREEZE | SLEEP | AIRBORNE | KNOCKBACK | PULL | SUPPRESS | STASIS;

/** A shop order whose answer has not come yet. */
export interface PendingShopCommand {
  seq: number;
  /**
   * Decides which optional fields are filled: a buy has the item and its expected cost, a sale the
   * item and `invSlot`, a swap both slots, and an undo none.
   */
  kind: 'buy' | 'sell' | 'undo' | 'swap';
  itemId?: string;
  itemNumId?: number;
  expectedCost?: number;
  invSlot?: number;
  slotA?: number;
  slotB?: number;
  sentAtMs: number;
}

/**
 * The one way by which orders leave the view. The player sees at once that an order was taken; what the match makes
 * of it comes with the next frames.
 */
export class CommandDispatch {
  readonly pendingShopCommands: PendingShopCommand[] = [];
  lastCombatOrderAtMs = 0;
  /** Shown when it was given: its echo from the match is no news. */
  lastLocalPing: { pingType: number; x: number; y: number; ms: number } | null = null;
  private readonly voice: HeroVoice;
  private lastMarkerMs = 0;
  private lastPulse = { targetId: 0, atMs: 0 };
  /** Refusals that came while their order was still being sent. */
  private earlyAcks: CmdAck[] | null = null;
  private readonly client: GameClient;

  constructor(client: GameClient) {
    this.client = client;
    this.voice = new HeroVoice(client);
  }

  /** Returns the order's sequence number. The first of a match is 0. */
  send(order: WireOrder): number {
    const { client } = this;
    // Browsers hold sound back until the player has interacted with the page. This comes first
    // because `showAtOnce` may already play something.
    client.audio.unlock();
    this.showAtOnce(order);
    // An array here, even an empty one, makes `takeAck` hold acks back; null lets them through.
    this.earlyAcks = [];
    let seq: number;
    try {
      seq = client.session.sendCommand(order);
      this.rememberShopOrder(seq, order);
    } finally {
      const acks = this.earlyAcks;
      // Cleared before the loop, so an ack that arrives during the handling goes straight through
      // instead of into a list that is being read. As this is in `finally`, a send that throws
      // does not leave later acks held back.
      this.earlyAcks = null;
      for (const ack of acks) client.matchEvents.handleAck(ack);
    }
    return seq;
  }

  /** A host on this thread refuses inside the call that sends: the order must be known before its refusal. */
  takeAck(ack: CmdAck): void {
    if (this.earlyAcks) this.earlyAcks.push(ack);
    else this.client.matchEvents.handleAck(ack);
  }

  /**
   * Removes what it returns, so a second call with the same number gives undefined. So does the
   * number of an order that was no shop order or has been pushed out of the list.
   */
  takePendingShopCommand(seq: number): PendingShopCommand | undefined {
    const index = this.pendingShopCommands.findIndex((pending) => pending.seq === seq);
    return index < 0 ? undefined : this.pendingShopCommands.splice(index, 1)[0];
  }

  private showAtOnce(order: WireOrder): void {
    const { client } = this;
    const nowMs = client.platform.now();
    switch (order.type) {
      case WireCommandType.Move:
      case WireCommandType.AttackMove: {
        const isAttack = order.type === WireCommandType.AttackMove;
        // A plain move drops the turn left by an earlier attack, or the hero could keep facing the
        // target while walking away. An attack move leaves it.
        if (isAttack) this.lastCombatOrderAtMs = nowMs;
        else client.units.clearLocalFacingOverride(client.session.getLocalHeroId());
        this.voice.onMove(isAttack, nowMs);
        // Only the marker is limited; the order is still sent. Moves at 1000, 1080 and 1130 ms
        // draw markers at 1000 and 1130, as a skipped one does not restart the interval.
        if (nowMs - this.lastMarkerMs < MARKER_INTERVAL_MS) return;
        this.lastMarkerMs = nowMs;
        client.vfx.spawnMoveOrderPing(order.x, order.y, isAttack);
        return;
      }
      case WireCommandType.AttackUnit:
        this.lastCombatOrderAtMs = nowMs;
        this.showAttack(order.targetId, nowMs);
        return;
      case WireCommandType.Cast:
        this.lastCombatOrderAtMs = nowMs;
        return;
      case WireCommandType.LevelUp:
        client.audio.playSfx('skill_level_up');
        return;
      case WireCommandType.Recall:
        client.audio.playSfx('recall_start');
        this.voice.say('recall');
        return;
      case WireCommandType.Ping:
        this.lastLocalPing = { pingType: order.pingType, x: order.x, y: order.y, ms: nowMs };
        client.vfx.spawnWorldPing(order.x, order.y, order.pingType);
        client.audio.playSfx('ping', order);
    }
  }

  private showAttack(targetId: number, nowMs: number): void {
    const { client, lastPulse } = this;
    const target = client.latestUnitById.get(targetId);
    const hero = client.getLocalHeroRenderState();
    // An unknown or dead target gets neither turn nor pulse, though the time of the combat order
    // has already been noted.
    if (!target?.alive) return;
    // The voice and the turn need a hero who is alive and free to act; the pulse on the target
    // further down does not.
    if (hero?.alive && (hero.ccFlags & LOCAL_ACTION_BLOCK_CC_MASK) === 0) {
      if (target.kind === 'hero') this.voice.onAttackHero(nowMs);
      const reach = client.session.getSelfHeroHudDetail()?.attackRange ?? DEFAULT_ATTACK_RANGE;
      const dx = target.x - hero.x;
      const dy = target.y - hero.y;
      // Measured between centres, so both radii are added. With a range of 550 and two radii of 65
      // the limit is 550 + 65 + 65 + 80 = 760: at 700 the hero turns at once, at 800 he does not.
      if (Math.hypot(dx, dy) <= reach + hero.radius + target.radius + FACING_SLACK) {
        client.units.triggerLocalFacingOverride(hero.id, Math.atan2(dy, dx), FACING_SEC);
      }
    }
    // Repeated orders on one target pulse at most once in 240 ms; a change of target pulses
    // immediately.
    if (lastPulse.targetId === targetId && nowMs - lastPulse.atMs < PULSE_INTERVAL_MS) return;
    this.lastPulse = { targetId, atMs: nowMs };
    client.vfx.spawnAttackTargetPulse(target.x, target.y, target.radius);
  }

  private rememberShopOrder(seq: number, order: WireOrder): void {
    const pending = this.describeShopOrder(order);
    if (!pending) return;
    const { pendingShopCommands, client } = this;
    pendingShopCommands.push({ ...pending, seq, sentAtMs: client.platform.now() });
    // One entry is added per call, so dropping the oldest one is enough to keep the limit.
    if (pendingShopCommands.length > MAX_PENDING_SHOP_COMMANDS) pendingShopCommands.shift();
    client.forceHudPublishNextFrame = true;
  }

  private describeShopOrder(order: WireOrder): Omit<PendingShopCommand, 'seq' | 'sentAtMs'> | undefined {
    const items = this.client.session.getSelfHeroHudDetail()?.items ?? [];
    switch (order.type) {
      case WireCommandType.Buy: {
        const item = getItemByNumericId(order.itemId);
        // Only the first six slots are searched for components that lower the price.
        const owned = item ? ownedComponentsCost(items.slice(0, 6).map(toHeldItem), item.id) : 0;
        // An item that costs 3000 with 1100 of components owned is expected to cost 1900. An
        // unknown item counts as 0, and the result does not go below 0.
        const expectedCost = Math.max(0, (item?.cost ?? 0) - owned);
        return { kind: 'buy', itemId: item?.id, itemNumId: order.itemId, expectedCost };
      }
      case WireCommandType.BuyWard: {
        const itemId = WARD_ITEMS[order.wardKind];
        const expectedCost = getItemDef(itemId ?? '')?.cost ?? 0;
        return { kind: 'buy', itemId, itemNumId: getItemNumericId(itemId ?? ''), expectedCost };
      }
      case WireCommandType.Sell: {
        // A slot that does not exist is recorded with item number 0.
        const itemNumId = items[order.invSlot] ?? 0;
        const itemId = getItemByNumericId(itemNumId)?.id;
        return { kind: 'sell', itemId, itemNumId, invSlot: order.invSlot };
      }
      case WireCommandType.Undo:
        return { kind: 'undo' };
      case WireCommandType.SwapItem:
        return { kind: 'swap', slotA: order.slotA, slotB: order.slotB };
      default:
        return undefined;
    }
  }
}
