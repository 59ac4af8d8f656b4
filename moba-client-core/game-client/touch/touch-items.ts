import type { GameClient } from '#client/game-client/game-client';
import { explainPoverty } from '#client/game-client/orders/purchase-obstacles';
import { explainDistance } from '#client/game-client/orders/refusal-texts';
import type { MessagePair } from '#client/game-client/player-messages';
import { findBestUnit, onPoint, onUnit, orderCast, steeredHero } from '#client/game-client/touch/cast-orders';
import { itemInSlot } from '#client/touch-hud/targeting/bag-lookups';
import { alliesWithin, pickAllyInNeed } from '#client/touch-hud/targeting/cast-targets';
import { firstBy } from '#client/touch-hud/targeting/unit-order';
import { getItemDef } from '#core/catalogs/item-catalog';
import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { ITEM_RANGE_LEEWAY } from '#core/content/items/item-use';
import { endOfDash, lightFor } from '#shared/input/tap-aim';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';
import { hpShare, type InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCommandType } from '#shared/wire/wire-enums';

const DEFAULT_RANGE = 600;
/**
 * How far beyond an item's range an ally may be when the button is pressed. The match then answers that he is out of
 * reach, where the hero would otherwise use up the item on himself.
 */
const ALLY_LEEWAY = 100;

/** Items are not aimed, so each chooses its own target. */
export function orderItemUse(client: GameClient, slot: number): void {
  const hero = client.getLocalHeroRenderState();
  const item = itemInSlot(client.session.getSelfHeroHudDetail(), slot);
  const { targetKind, targetFilter, range = DEFAULT_RANGE } = item?.active ?? {};
  const isForAllies = targetFilter === 'ally';
  // The hero may be on his way to the target, or away from an ally. Whoever waited for the end of every dash would more
  // often find the ally out of reach, and use up the item on himself.
  const leap = client.platform.now() < client.session.leaps.seenAtMs ? SPELL_PARAMS.s_flash.range : 0;
  if (hero && targetKind === 'unit') {
    const unit = isForAllies
      ? pickAllyInNeed(hero, client.latestUnits, range + ALLY_LEEWAY + leap)
      : findBestUnit(client, hero, 'enemyHero', range + ITEM_RANGE_LEEWAY.enemy);
    if (leap && (isForAllies ? unit?.id !== hero.id : !unit)) client.touch.waitingSlots.add(slot);
    else if (unit) orderCast(client, slot, onUnit(unit));
    else client.mobileHud.showToast('射程内无敌方目标', 'warn', 1500, slot);
  } else if (hero && targetKind === 'point') {
    const findEnemy = (reach: number) => findBestUnit(client, hero, 'enemy', reach);
    const place = isForAllies
      ? lightFor(weakestAlly(client, hero, range))
      : endOfDash(steeredHero(client, hero), range, findEnemy);
    orderCast(client, slot, onPoint(place));
  } else {
    client.sendCommand({ type: WireCommandType.UseItem, slot });
  }
}

function weakestAlly({ latestUnits }: GameClient, hero: InterpolatedUnit, range: number): InterpolatedUnit {
  return firstBy(alliesWithin(hero, latestUnits, range), (a, b) => hpShare(a) - hpShare(b)) ?? hero;
}

export function buyRecommended(client: GameClient, { itemId, itemNumId, cost }: RecommendedPurchase): void {
  const detail = client.session.getSelfHeroHudDetail();
  const refuse = ({ zh, en }: MessagePair) => client.commands.refusals.emitShopErrorFeedback(zh, en, itemId);
  if (detail && !detail.inShopZone) refuse(explainDistance(client));
  else if (detail && detail.gold < cost)
    refuse(explainPoverty(getItemDef(itemId)!, Math.ceil(cost - detail.gold)));
  else client.sendCommand({ type: WireCommandType.Buy, itemId: itemNumId });
}
