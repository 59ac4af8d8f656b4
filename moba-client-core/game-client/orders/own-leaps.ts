import type { GameClient } from '#client/game-client/game-client';
import { itemInSlot } from '#client/touch-hud/targeting/bag-lookups';
import { skillInSlot } from '#client/touch-hud/targeting/skill-control-specs';
import { FIRST_SPELL_SLOT } from '#core/model/unit-command';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireCastTarget, WireOrder } from '#shared/wire/command-record';
import { AnimState, CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';

const MARGIN_MS = 100;

/** Knows when the player's hero dashes or flashes, also while that is ordered but not seen yet. */
export class OwnLeaps {
  /** When the player sees the last one. */
  seenAtMs = -Infinity;

  constructor(private readonly client: GameClient) {}

  note(order: WireOrder, nowMs: number): void {
    if (order.type !== WireCommandType.Cast) return;
    const { prediction, session } = this.client;
    const { slot, target } = order;
    const self = session.getSelfHeroHudDetail();
    const hero = this.client.getLocalHeroRenderState() ?? undefined;
    const { isMobility, castTime } = skillInSlot(hero, self, slot);
    const isFlash = slot >= FIRST_SPELL_SLOT && target.kind === CastTargetKind.Direction;
    const { targetKind, targetFilter } = itemInSlot(self, slot)?.active ?? {};
    const isStormfireBelt = targetKind === 'point' && targetFilter === 'enemy';
    if (!isMobility && !isFlash && !isStormfireBelt) return;
    this.seenAtMs = nowMs + prediction.answerDelayMs() + 1000 * castTime + MARGIN_MS;
  }

  /**
   * If the hero leaps past the enemy at whom he shoots, or after one who runs, only the match knows in which direction
   * that enemy is when the shot begins.
   */
  aimShot(angle: number, enemy?: Pick<InterpolatedUnit, 'id'> | null): WireCastTarget {
    return enemy && this.isLeaping()
      ? { kind: CastTargetKind.Unit, targetId: enemy.id }
      : { kind: CastTargetKind.Direction, angle };
  }

  isLeaping(): boolean {
    const { platform } = this.client;
    const hero = this.client.getLocalHeroRenderState();
    return hero?.animState === AnimState.Dash || platform.now() < this.seenAtMs;
  }
}
