import type { CatalogWare } from '#shared/account-api/store';
import { CRYSTAL_EXCHANGE_OFFERS } from '#shared/economy/crystal-offers';
import type { CurrencyId } from '#shared/economy/currencies';
import { FRAGMENT_ITEM_IDS, type WareKind } from '#shared/economy/hero-offers';
import { item, type RewardGrant } from '#shared/economy/reward-grants';
import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';
import { amountHeld, ownsForGood } from '../wallet/holdings';
import { applyLedger } from '../wallet/ledger';
import { HERO_WARES, SKIN_WARES } from './catalog';

interface Wish {
  kind: WareKind;
  id: string;
}

export function buyWare(call: Call, wish: Wish & { currency: CurrencyId }) {
  const price =
    findWare(wish).offers.find(({ currency }) => currency === wish.currency) ?? refuse('PRODUCT_NOT_FOUND');
  return { balances: unlockFor(call, wish, { type: 'currency', ...price }) };
}

export function exchangeFragments(call: Call, wish: Wish) {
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
  const balances =
    kind === 'item'
      ? applyLedger(server, {
          accountId,
          reason: `store:${id}`,
          spend: [cost],
          grant: [item(targetId, amount)],
        })
      : unlockFor(call, { kind, id: targetId }, cost);
  return { balances, crystal, kind, targetId, remainingCrystals: amountHeld(server, accountId, cost) };
}

function findWare({ kind, id }: Wish): CatalogWare {
  return (
    (kind === 'hero' ? HERO_WARES : SKIN_WARES).find((ware) => ware.id === id) ?? refuse('PRODUCT_NOT_FOUND')
  );
}

function unlockFor({ server, accountId }: Call, { kind, id }: Wish, cost: RewardGrant) {
  if (ownsForGood(server, accountId, { type: kind, id })) refuse('ALREADY_OWNED');
  return applyLedger(server, {
    accountId,
    reason: `store:${id}`,
    spend: [cost],
    grant: [{ type: kind, id }],
  });
}
