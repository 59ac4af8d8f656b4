/*
 * Unlocks heroes and skins for currency, fragments or crystals, and trades crystals for items.
 * Each exported call works out a cost from the catalog or the crystal offers, and the unlocks then
 * pass `unlockFor`, which turns away wares already owned for good. All of them end in `pay`, the
 * one place that changes the wallet, so a refusal on the way leaves it untouched.
 */
import type { CatalogWare } from '#shared/account-api/store';
import { CRYSTAL_EXCHANGE_OFFERS } from '#shared/economy/crystal-offers';
import type { CurrencyId } from '#shared/economy/currencies';
import { FRAGMENT_ITEM_IDS, type WareKind } from '#shared/economy/hero-offers';
import { item, REWARD_ITEM_NAMES, type RewardGrant } from '#shared/economy/reward-grants';
import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';
import { amountHeld, ownsForGood } from '../wallet/holdings';
import { applyLedger, type Unlock } from '../wallet/ledger';
import { HERO_WARES, SKIN_WARES } from './catalog';

interface Wish {
  kind: WareKind;
  id: string;
}

export function buyWare(call: Call, wish: Wish & { currency: CurrencyId }) {
  // A ware has one offer per currency it sells for. A currency without an offer is refused just
  // like an unknown id.
  const price =
    findWare(wish).offers.find(({ currency }) => currency === wish.currency) ?? refuse('PRODUCT_NOT_FOUND');
  return { balances: unlockFor(call, wish, { type: 'currency', ...price }) };
}

export function exchangeFragments(call: Call, wish: Wish) {
  // `||` also refuses a cost of 0, so a ware without a fragment price can't be unlocked for
  // nothing.
  const cost = item(FRAGMENT_ITEM_IDS[wish.kind], findWare(wish).fragmentCost || refuse('PRODUCT_NOT_FOUND'));
  const balances = unlockFor(call, wish, cost);
  return {
    balances,
    fragmentItemId: cost.id,
    remainingFragments: amountHeld(call.server, call.accountId, cost),
  };
}

export function exchangeCrystal(call: Call, { id }: { id: string }) {
  const { server, accountId } = call;
  const offer = CRYSTAL_EXCHANGE_OFFERS.find((offer) => offer.id === id) ?? refuse('PRODUCT_NOT_FOUND');
  const { crystal, kind, targetId, amount } = offer;
  const cost = item(crystal, offer.cost);
  // Items can be gained repeatedly, so they skip the ownership check that heroes and skins need.
  const balances =
    kind === 'item'
      ? pay(call, id, cost, item(targetId, amount))
      : unlockFor(call, { kind, id: targetId }, cost);
  // Read after the payment, so it is the amount left over.
  return { balances, crystal, kind, targetId, remainingCrystals: amountHeld(server, accountId, cost) };
}

function findWare({ kind, id }: Wish): CatalogWare {
  return (
    (kind === 'hero' ? HERO_WARES : SKIN_WARES).find((ware) => ware.id === id) ?? refuse('PRODUCT_NOT_FOUND')
  );
}

function unlockFor(call: Call, { kind, id }: Wish, cost: RewardGrant) {
  // A hero on loan for a limited time doesn't count as owned and can still be unlocked.
  if (ownsForGood(call.server, call.accountId, { type: kind, id })) refuse('ALREADY_OWNED');
  return pay(call, id, cost, { type: kind, id });
}

/** Whoever has too few fragments or crystals learns how many are missing, as with a currency. */
function pay({ server, accountId }: Call, id: string, cost: RewardGrant, gain: RewardGrant | Unlock) {
  // A currency is not compared here but goes straight to the ledger.
  if (cost.type === 'item') {
    const [need, have] = [cost.amount, amountHeld(server, accountId, cost)];
    const currency = REWARD_ITEM_NAMES.get(cost.id)!;
    if (have < need) refuse('INSUFFICIENT_BALANCE', { currency, need, have });
  }
  // Cost and gain go into one ledger call, so that neither is booked by a separate step.
  return applyLedger(server, { accountId, reason: `store:${id}`, spend: [cost], grant: [gain] });
}
