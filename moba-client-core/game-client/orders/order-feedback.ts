/*
 * Confirms the player's orders on the spot with sounds, marks on the ground, a turn of the hero
 * and spoken lines. `show` receives an order and picks the reaction by its type. Marks and pulses
 * have intervals of their own, so that rapid clicks do not pile them up, and the voice keeps
 * separate, longer ones. Pings are also noted by type, which lets `isEchoOfOwnPing` recognise the
 * copy that the match returns.
 */
import type { GameClient } from '#client/game-client/game-client';
import { HeroVoice } from '#client/game-client/orders/hero-voice';
import { reaches } from '#client/hands/attack-choice';
import type { SfxCue } from '#client/sound/sound-cues';
import { bearingOf } from '#client/targeting/unit-order';
import type { Vec2 } from '#core/model/basics';
import { CC_MASK_DISABLING } from '#core/model/crowd-control';
import { MoveFlags, type WireOrder } from '#shared/wire/command-record';
import type { WirePingEvent } from '#shared/wire/event-record';
import { type PingTable, PingType, WireCommandType } from '#shared/wire/wire-enums';

const MARKER_INTERVAL_MS = 120;
const PULSE_INTERVAL_MS = 240;
/** How long an attack order turns the hero. */
export const FACING_SEC = 0.34;
/**
 * Extra distance at which an attack order already turns the hero, though the target may still be
 * out of reach.
 */
const FACING_SLACK = 80;
const PING_ECHO_MS = 1500;

const PING_SOUNDS: PingTable<SfxCue> = {
  [PingType.Normal]: 'ping',
  [PingType.Danger]: 'ping_danger',
  [PingType.Missing]: 'ping_missing',
  [PingType.OnMyWay]: 'ping_on_my_way',
  [PingType.Assist]: 'ping_assist',
  [PingType.Retreat]: 'ping_retreat',
  [PingType.Attack]: 'ping_attack',
  [PingType.Rally]: 'ping_rally',
};

type Ping = Vec2 & { pingType: number };

/** Sounds and marks that confirm an order at the moment when it is given. */
export class OrderFeedback {
  private readonly voice: HeroVoice;
  private lastMarkerMs = -Infinity;
  private lastPulse = { targetId: 0, ms: -Infinity };
  /** When the player last sent each type, in milliseconds. */
  private readonly lastLocalPings = new Map<number, number>();

  constructor(private readonly client: GameClient) {
    this.voice = new HeroVoice(client);
  }

  show(order: WireOrder, nowMs: number): void {
    const { audio, session, units } = this.client;
    switch (order.type) {
      case WireCommandType.Move:
        // The joystick sends these continuously, and needs no confirmation.
        if (order.flags & MoveFlags.ANALOG) break;
        // A walk order ends the turn that an earlier attack order started, or the hero would walk
        // while facing the old target.
        units.clearLocalFacingOverride(session.getLocalHeroId());
        this.showWalk(order, false, nowMs);
        break;
      case WireCommandType.AttackMove:
        this.showWalk(order, true, nowMs);
        break;
      case WireCommandType.AttackUnit:
        this.showAttack(order.targetId, nowMs);
        break;
      case WireCommandType.LevelUp:
        audio.playSfx('skill_level_up');
        break;
      case WireCommandType.Recall:
        audio.playSfx('recall_start');
        this.voice.say('recall');
        break;
      case WireCommandType.Ping:
        // Noted by type, so a second ping of the same type restarts the echo time. `nowMs` must
        // come from the same clock as `platform.now()`, with which it is compared later.
        this.lastLocalPings.set(order.pingType, nowMs);
        this.showPing(order, true);
    }
  }

  /** The player's own ping is heard from its place, and those of teammates everywhere. */
  showPing({ x, y, pingType }: Ping, isOwn = false): void {
    this.client.mobileHud.pushMinimapPing(x, y, pingType);
    this.client.vfx.spawnWorldPing(x, y, pingType);
    this.client.audio.playSfx(resolvePingSfx(pingType), isOwn ? { x, y } : undefined);
  }

  /** The player's own ping was already displayed; the match only sends it back. */
  isEchoOfOwnPing({ senderId, pingType }: WirePingEvent): boolean {
    const { platform, session } = this.client;
    const sentMs = this.lastLocalPings.get(pingType) ?? -Infinity;
    // A ping sent at 10000 counts as an echo until 11499. A type that was not sent yet gives an
    // infinite age and so is no echo.
    return senderId === session.getLocalHeroId() && platform.now() - sentMs < PING_ECHO_MS;
  }

  private showWalk({ x, y }: Vec2, isAttack: boolean, nowMs: number): void {
    // Must come before the marker check, which would otherwise swallow lines that the voice's own
    // timer allows.
    this.voice.onMove(isAttack, nowMs);
    if (nowMs - this.lastMarkerMs < MARKER_INTERVAL_MS) return;
    this.lastMarkerMs = nowMs;
    this.client.vfx.spawnMoveOrderPing(x, y, isAttack);
  }

  private showAttack(targetId: number, nowMs: number): void {
    const { client, lastPulse } = this;
    const target = client.latestUnitById.get(targetId);
    const hero = client.getLocalHeroRenderState();
    if (!target?.alive) return;
    // A dead or disabled hero neither speaks nor turns, but the pulse below still confirms the
    // click.
    if (hero?.alive && (hero.ccFlags & CC_MASK_DISABLING) === 0) {
      if (target.kind === 'hero') this.voice.onAttackHero(nowMs);
      // The turn is purely local and lasts `FACING_SEC`. A target farther away is left out, since
      // the hero has to walk first.
      if (reaches({ hero, self: client.session.getSelfHeroHudDetail() }, target, FACING_SLACK))
        client.units.triggerLocalFacingOverride(hero.id, bearingOf(hero, target), FACING_SEC, true);
    }
    // A new target pulses at once; the same one waits 240 ms. Clicks in between do not prolong the
    // wait, because the time is stored only with a pulse.
    if (lastPulse.targetId === targetId && nowMs - lastPulse.ms < PULSE_INTERVAL_MS) return;
    this.lastPulse = { targetId, ms: nowMs };
    client.vfx.spawnAttackTargetPulse(target.x, target.y, target.radius);
  }
}

/**
 * A type without a sound of its own falls back to the plain ping.
 */
function resolvePingSfx(pingType: number): string {
  return PING_SOUNDS[pingType] ?? 'ping';
}
