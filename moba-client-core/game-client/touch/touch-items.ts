import type { GameClient } from '#client/game-client/game-client';
import { explainPoverty } from '#client/game-client/orders/purchase-obstacles';
import { explainDistance } from '#client/game-client/orders/refusal-texts';
import type { MessagePair } from '#client/game-client/player-messages';
import { tapOf } from '#client/game-client/touch/touch-casts';
import { chooseItemUse, chooseWardUse } from '#client/hands/items';
import { findBestUnit } from '#client/hands/moment';
import { pickAllyInNeed } from '#client/targeting/cast-targets';
import { getItemDef } from '#core/catalogs/item-catalog';
import { ITEM_RANGE_LEEWAY } from '#core/content/items/item-use';
import type { Vec2 } from '#core/model/basics';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';
import { WireCommandType } from '#shared/wire/wire-enums';

/**
 * How far beyond an item's range an ally may be when the button is pressed. The match then answers that he is out of
 * reach, where the hero would otherwise use up the item on himself.
 */
const ALLY_LEEWAY = 100;

/** Items are not aimed, so each chooses its own target. */
export function useItem(client: GameClient, slot: number): void {
  client.touch.hands.press(slot, (moment) => {
    const order = chooseItemUse(moment, slot, {
      ...tapOf(moment),
      findUnit: (filter, range) =>
        filter === 'ally'
          ? pickAllyInNeed(moment.hero, moment.units, range + ALLY_LEEWAY)
          : findBestUnit(moment, filter, range + ITEM_RANGE_LEEWAY.enemy),
    });
    if (!order) client.mobileHud.showToast('射程内无敌方目标', 'warn', 1500, slot);
    if (!order || order === 'later') return order;
    client.sendCommand(order);
    if (order.type === WireCommandType.Cast) client.vibrate(15);
    return undefined;
  });
}

export function placeWard(client: GameClient, slot: number, place: Vec2): void {
  client.touch.hands.press(slot, (moment) => {
    const order = chooseWardUse(moment, slot, place);
    if (order !== 'later') client.sendCommand(order);
    return order;
  });
}

/** What is offered is wanted once: while the line is slow, the offer stays until the purchase is confirmed. */
export function buyRecommended(client: GameClient, { itemId, itemNumId, cost }: RecommendedPurchase): void {
  if (client.commands.pendingShop.isBuying(itemId)) return;
  const detail = client.session.getSelfHeroHudDetail();
  const refuse = ({ zh, en }: MessagePair) => client.commands.refusals.emitShopErrorFeedback(zh, en, itemId);
  if (detail && !detail.inShopZone) refuse(explainDistance(client));
  else if (detail && detail.gold < cost)
    refuse(explainPoverty(getItemDef(itemId)!, Math.ceil(cost - detail.gold)));
  else client.sendCommand({ type: WireCommandType.Buy, itemId: itemNumId });
}
