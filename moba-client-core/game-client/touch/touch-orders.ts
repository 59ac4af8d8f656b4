/*
 * Connects the touch HUD to the game. The constructor creates the hands, the attacks and the
 * target lock, then registers HUD callbacks that pass input on to them, to the camera, to casts
 * and items, or straight out as orders. On each step the target lock is updated first, then the
 * hands, and last the joystick is read again. Through the Surface methods, the hands can send
 * orders, ask what is locked or selected, and report attacks and steering. The end time of the
 * cast facing is shared: a stop order resets it and steering checks it.
 */
import type { GameClient } from '#client/game-client/game-client';
import { TargetLock } from '#client/game-client/touch/target-lock';
import { mayReach, TouchAttacks } from '#client/game-client/touch/touch-attacks';
import { castAimed, castTapped, putAimAway, showAim } from '#client/game-client/touch/touch-casts';
import { buyRecommended, placeWard, useItem } from '#client/game-client/touch/touch-items';
import { Hands, type Surface } from '#client/hands/hands';
import { MAP_CENTER } from '#client/touch-hud/touch-hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireOrder } from '#shared/wire/command-record';
import { WireCommandType } from '#shared/wire/wire-enums';

/** Two fingers that move apart by this many pixels zoom like one step of a mouse wheel. */
const PINCH_PX_PER_STEP = 25;

/**
 * Converts the player's input on the touch HUD into orders, camera movements and calls to the surrounding
 * screen.
 */
export class TouchOrders implements Surface {
  readonly hands: Hands;
  readonly attacks: TouchAttacks;
  readonly targets: TargetLock;
  /** Until then, the hero stays turned toward the target of his cast while he moves. */
  castFacingHoldUntilMs = 0;

  constructor(private readonly client: GameClient) {
    this.hands = new Hands(client.session, this);
    this.attacks = new TouchAttacks(client);
    this.targets = new TargetLock(client);
    // Comes last, because the callbacks capture the hands, attacks and targets that exist at this
    // moment.
    this.wireMobileHudCallbacks();
  }

  /**
   * The lock is updated before the hands act, so choices() gives them the locked target of this
   * step and not of the one before.
   */
  step(dtSec: number): void {
    this.targets.step(dtSec, this.client.platform.now());
    this.hands.step();
    this.steer();
  }

  /** A finger that does not move sends no events, but its input must still be repeated. */
  private steer(): void {
    const { dirX, dirY, magnitude } = this.client.mobileHud.getJoystickState();
    // A centred stick gives 0 for both directions and is skipped here. Letting go is handled by
    // onMoveStop instead.
    if (dirX !== 0 || dirY !== 0) this.hands.stick.steer({ x: dirX, y: dirY }, magnitude);
  }

  // ---------------------------------------------------------------- what the player's hands ask of the page

  send(order: WireOrder): void {
    // With the time at 0, the next steering clears the facing override at once instead of waiting
    // for the cast's hold to run out.
    if (order.type === WireCommandType.Stop) this.castFacingHoldUntilMs = 0;
    this.client.sendCommand(order);
  }

  /**
   * Collected anew at each call, so a change of lock, selection or display settings counts from
   * the next question on.
   */
  choices() {
    const { mobileHud, selectedTargetId: selectedId } = this.client;
    const { displayConfig, localSpells: spells } = mobileHud;
    const { targetPriority: priority } = displayConfig;
    return { spells, lockedId: this.targets.lockedTargetId, selectedId, priority };
  }

  readonly mayReach = mayReach;

  onAttack(...attack: Parameters<TouchAttacks['show']>): void {
    this.attacks.show(...attack);
  }

  onSteer({ id }: InterpolatedUnit, isFirst: boolean): void {
    const { camera, platform, units } = this.client;
    // With a hold until 5000 ms, steering at 4900 leaves the hero turned to his target, and
    // steering at 5000 clears the override.
    if (platform.now() >= this.castFacingHoldUntilMs) units.clearLocalFacingOverride(id);
    if (isFirst) camera.endGlance();
  }

  private wireMobileHudCallbacks(): void {
    const { client, attacks, hands, targets } = this;
    const { camera, platform } = client;
    let minimapPressedMs = 0;
    client.mobileHud.setCallbacks({
      // The reported values are not used. The stick's state is read as in step(), so both ways
      // give the same direction and magnitude.
      onMoveAnalog: () => this.steer(),
      onMoveStop: () => hands.stick.letGo(),
      onAttackPress: (mode) => attacks.press(mode),
      onAttackRelease: () => attacks.release(),

      onSkillTap: (slot) => castTapped(client, slot),
      // Inside the cancel zone the aim is shown with ratio 0, but its direction is kept.
      onSkillAimUpdate: (slot, indicator, x, y, ratio, inCancelZone) =>
        showAim(client, indicator, { slot, direction: { x, y }, ratio: inCancelZone ? 0 : ratio }),
      onSkillAimCast: (slot, x, y, ratio, snappedId) =>
        castAimed(client, { slot, direction: { x, y }, ratio, snappedId }),
      onSkillAimCancel: () => putAimAway(client),
      onPlaceWard(x, y, slot) {
        putAimAway(client);
        placeWard(client, slot, { x, y });
      },
      onUseItem: (slot) => useItem(client, slot),
      onBuyRecommended: (item) => buyRecommended(client, item),
      onLevelUp: (slot) => client.sendCommand({ type: WireCommandType.LevelUp, slot }),
      onRecall: () => client.sendCommand({ type: WireCommandType.Recall }),
      onQuickPing(pingType, pingX, pingY) {
        // Each coordinate that the HUD leaves out is taken from the hero's place, or from the
        // center of the map while there is no hero.
        const { x, y } = client.getLocalHeroRenderState() ?? MAP_CENTER;
        const place = { x: pingX ?? x, y: pingY ?? y };
        client.sendCommand({ type: WireCommandType.Ping, pingType, flags: 0, ...place, targetId: 0 });
      },

      onLockTarget(id, options) {
        targets.lock(id);
        // A null id still reaches the lock, but it can't start an attack.
        if (id !== null && options?.triggerAttackIfInRange) attacks.attackIfInRange(id);
      },
      onTapWorld: (nx, ny) => targets.tapWorld(nx, ny),
      onPeekAlly(id) {
        // An ally that is missing from the latest units leaves the camera where it is.
        const ally = client.latestUnitById.get(id);
        if (ally) camera.jumpToCore(ally.x, ally.y);
      },
      onMinimapMove(x, y, dragging) {
        // Only the press sets the time, so the end measures the whole touch: pressed at 1000 ms,
        // dragged at 1200 and released at 1350 gives 350 ms.
        if (!dragging) minimapPressedMs = platform.now();
        camera.beginMinimapDrag(x, y);
      },
      onMinimapEnd: () => camera.endMinimapDrag(platform.now() - minimapPressedMs),
      onCameraPan: (dx, dy) => camera.panMobileDrag(dx, dy),
      onCameraPanEnd: () => camera.endMobileDrag(),
      // The sign is turned around: fingers that spread by 50 pixels give -2 wheel steps, and
      // fingers that close by 50 give 2.
      onCameraPinch: (spread) => camera.zoomByWheel(-spread / PINCH_PX_PER_STEP),

      // The handlers are looked up when the button is used, so they can be set or replaced after
      // construction. A missing one does nothing.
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
