import type { BattleClient } from '#battle/client/battle-client';
import { getUnitSpellIds } from '#battle/client/hero-spells';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { skillOfForm } from '#core/model/hero-definition';
import { FIRST_ITEM_SLOT, FIRST_SPELL_SLOT } from '#core/model/unit-command';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireOrder } from '#shared/wire/command-record';
import { AnimState, WireCommandType } from '#shared/wire/wire-enums';

/** Orders wait for a tick, and a dash is only seen once it has begun to move the hero. */
const MARGIN_MS = 200;

/** Knows when the player's hero dashes or flashes, also while that is ordered but not seen yet. */
export class OwnLeaps {
  /** When the player sees the last one. */
  seenAtMs = -Infinity;

  constructor(private readonly client: BattleClient) {}

  note(order: WireOrder): void {
    if (order.type !== WireCommandType.Cast) return;
    const { client } = this;
    const { slot } = order;
    const self = client.getSelfHeroHudDetail();
    const skill = skillOfForm(sharedHeroRegistry.get(self?.heroId ?? ''), self?.formId, slot);
    const isFlash = getUnitSpellIds(this.findHero())[slot - FIRST_SPELL_SLOT] === 's_flash';
    const item = getItemByNumericId(self?.items[slot - FIRST_ITEM_SLOT] ?? 0);
    const { targetKind, targetFilter } = item?.active ?? {};
    const isStormfireBelt = targetKind === 'point' && targetFilter === 'enemy';
    if (!skill?.isMobility && !isFlash && !isStormfireBelt) return;
    const delayMs = client.getAnswerDelayMs() + MARGIN_MS;
    // The match refuses it.
    if (1000 * (self?.cooldownsSec[slot] ?? 0) > delayMs) return;
    this.seenAtMs = client.platform.now() + delayMs + 1000 * (skill?.castTime ?? 0);
  }

  isLeaping(): boolean {
    return this.findHero()?.animState === AnimState.Dash || this.client.platform.now() < this.seenAtMs;
  }

  private findHero(): InterpolatedUnit | undefined {
    const { client } = this;
    return client.getLastInterpolatedUnit(client.getLocalHeroId());
  }
}
