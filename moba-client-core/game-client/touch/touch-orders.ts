import type { GameClient } from '#client/game-client/game-client';
import { TargetLock } from '#client/game-client/touch/target-lock';
import { TouchAttacks } from '#client/game-client/touch/touch-attacks';
import { castAimed, castTapped, putAimAway, showAim } from '#client/game-client/touch/touch-casts';
import { buyRecommended, orderItemUse } from '#client/game-client/touch/touch-items';
import { TouchMovement } from '#client/game-client/touch/touch-movement';
import type { Moment } from '#client/hands/moment';
import { OrderedBlow } from '#client/touch-hud/targeting/ordered-blow';
import { MAP_CENTER } from '#client/touch-hud/touch-hud-snapshot';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

/** Two fingers that move apart by this many pixels zoom like one step of a mouse wheel. */
const PINCH_PX_PER_STEP = 25;
/** From this deflection on, the joystick gives the direction of what is tapped. */
const STICK_AIMS = 0.15;

/**
 * Converts the player's input on the touch HUD into orders, camera movements and calls to the surrounding
 * screen.
 */
export class TouchOrders {
  readonly movement: TouchMovement;
  readonly attacks: TouchAttacks;
  readonly targets: TargetLock;
  readonly blow = new OrderedBlow();
  /** By slot: casts and items that are tried again, because the hero has yet to reach their targets. */
  readonly waiting = new Map<number, () => void>();

  constructor(private readonly client: GameClient) {
    this.movement = new TouchMovement(client);
    this.attacks = new TouchAttacks(client);
    this.targets = new TargetLock(client);
    this.wireMobileHudCallbacks();
  }

  /** A finger that does not move sends no events, but its input must still be repeated. */
  step(dtSec: number): void {
    const nowMs = this.client.platform.now();
    this.targets.step(dtSec, nowMs);
    this.attacks.step(nowMs);
    this.movement.step(nowMs);
    const presses = [...this.waiting.values()];
    this.waiting.clear();
    if (!this.client.isLocalHeroDead()) for (const press of presses) press();
  }

  /** Null without a hero. */
  moment(): Moment | null {
    const { mobileHud, latestUnits: units, platform, session } = this.client;
    const hero = this.client.getLocalHeroRenderState();
    return (
      hero && {
        hero,
        units,
        self: session.getSelfHeroHudDetail(),
        stick: this.movement.heldDirection(STICK_AIMS),
        isLeaping: session.leaps.isLeaping(),
        isLeapAhead: platform.now() < session.leaps.seenAtMs,
        lockedId: this.targets.lockedTargetId,
        priority: mobileHud.displayConfig.targetPriority,
      }
    );
  }

  private wireMobileHudCallbacks(): void {
    const { client, movement, attacks, targets } = this;
    const { camera, platform } = client;
    let minimapPressedMs = 0;
    client.mobileHud.setCallbacks({
      onMoveAnalog: (dirX, dirY) => movement.sendAnalogMove(dirX, dirY, platform.now()),
      onMoveStop: () => movement.stop(platform.now()),
      onAttackPress: (mode) => attacks.press(mode),
      onAttackRelease: () => attacks.release(),

      onSkillTap(slot) {
        putAimAway(client);
        castTapped(client, slot);
      },
      onSkillAimUpdate: (slot, indicator, x, y, ratio, inCancelZone) =>
        showAim(client, indicator, { slot, direction: { x, y }, ratio: inCancelZone ? 0 : ratio }),
      onSkillAimCast: (slot, x, y, ratio, snappedId) =>
        castAimed(client, { slot, direction: { x, y }, ratio, snappedId }),
      onSkillAimCancel: () => putAimAway(client),
      onPlaceWard(x, y, slot) {
        putAimAway(client);
        client.sendCommand({
          type: WireCommandType.Cast,
          slot,
          flags: 0,
          target: { kind: CastTargetKind.Point, x, y },
        });
      },
      onUseItem: (slot) => orderItemUse(client, slot),
      onBuyRecommended: (item) => buyRecommended(client, item),
      onLevelUp: (slot) => client.sendCommand({ type: WireCommandType.LevelUp, slot }),
      onRecall: () => {
        // An earlier tap that still waits would take the recall back.
        this.waiting.clear();
        attacks.forgetTap();
        client.sendCommand({ type: WireCommandType.Recall });
      },
      onQuickPing(pingType, pingX, pingY) {
        const hero = client.getLocalHeroRenderState() ?? MAP_CENTER;
        client.sendCommand({
          type: WireCommandType.Ping,
          pingType,
          flags: 0,
          x: pingX ?? hero.x,
          y: pingY ?? hero.y,
          targetId: 0,
        });
      },

      onLockTarget(id, options) {
        targets.lock(id);
        if (id !== null && options?.triggerAttackIfInRange) attacks.attackIfInRange(id);
      },
      onTapWorld: (nx, ny) => targets.tapWorld(nx, ny),
      onPeekAlly(id) {
        const ally = client.latestUnitById.get(id);
        if (ally) camera.jumpToCore(ally.x, ally.y);
      },
      onMinimapMove(x, y, dragging) {
        if (!dragging) minimapPressedMs = platform.now();
        camera.beginMinimapDrag(x, y);
      },
      onMinimapEnd: () => camera.endMinimapDrag(platform.now() - minimapPressedMs),
      onCameraPan: (dx, dy) => camera.panMobileDrag(dx, dy),
      onCameraPanEnd: () => camera.endMobileDrag(),
      onCameraPinch: (spread) => camera.zoomByWheel(-spread / PINCH_PX_PER_STEP),

      onToggleScoreboard: () => client.mobileUiHandlers.onToggleScoreboard?.(),
      onToggleQuickChat: () => client.mobileUiHandlers.onToggleQuickChat?.(),
      onOpenShop: () => client.mobileUiHandlers.onOpenShop?.(),
      onToggleVoiceSpeaker: (muted) => client.mobileUiHandlers.onToggleVoiceSpeaker?.(muted),
      onToggleVoiceMic: (muted) => client.mobileUiHandlers.onToggleVoiceMic?.(muted),
      onQuickPraise: (name) => client.mobileUiHandlers.onQuickPraise?.(name),
      onExplainBuff: (buff) => client.mobileUiHandlers.onExplainBuff?.(buff),
    });
  }
}
