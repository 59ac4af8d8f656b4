/*
 * Works out what using an item from the bag gives, and books the use. The item id is first turned
 * into its contents, either from the fixed table or, for choice packs and trials, after a look at
 * what the account owns. Those contents are multiplied by the count and go to the ledger in the
 * same call that spends the items. The string returned is shown to the player.
 */
import {
  GOLD_PER_HERO_FRAGMENT,
  type ItemUse,
  JADE_PER_SKIN_FRAGMENT,
  OWNED_CHOICE_FRAGMENTS,
} from '#shared/account-api/collection';
import { DAY_MS } from '#shared/economy/economy-day';
import {
  coupons,
  formatRewardLabel,
  gold,
  item,
  jade,
  type RewardGrant,
} from '#shared/economy/reward-grants';
import { refuse } from '../frame/refusal';
import type { Call } from '../frame/subject';
import { forgetHero, readHistoryStats } from '../matches/history';
import { AD_FREE_PASS } from '../rewards/videos';
import { trialOf } from '../store/catalog';
import { ownsForGood } from '../wallet/holdings';
import { applyLedger, type Unlock } from '../wallet/ledger';

type Content = RewardGrant | Unlock;

const OWNED_TRIAL_REFUNDS = { hero: [gold(100)], skin: [jade(10), gold(100)] };

const CONTENTS = new Map<string, readonly Content[]>([
  ['spirit_chest', [gold(500)]],
  ['diamond_chest', [jade(100)]],
  ['coupon_gift_box', [coupons(60)]],
  ['fragment_pack', [item('hero_fragment', 10), item('skin_fragment', 10)]],
  ['hero_fragment', [gold(GOLD_PER_HERO_FRAGMENT)]],
  ['skin_fragment', [jade(JADE_PER_SKIN_FRAGMENT)]],
  ['exp_double', [{ type: 'boost', id: 'exp_double', forMs: DAY_MS }]],
  ['gold_double', [{ type: 'boost', id: 'gold_double', forMs: DAY_MS }]],
  ['double_stone_card', [{ type: 'boost', id: 'gold_double', forMs: DAY_MS }]],
  ['ad_free_card_3d', [{ ...AD_FREE_PASS, forMs: 3 * DAY_MS }]],
]);

/** Returns a message for the player if there is more to say than that the item was used. */
export function consumeItem(call: Call, use: ItemUse): string {
  const { server, accountId } = call;
  const { itemId, count, choiceHeroId, targetHeroId } = use;
  const zh = call.language === 'zh';
  // The card is only used up when the player is renamed.
  if (itemId === 'rename_card')
    return zh ? '请在个人名片或账号设置中输入新道号以使用改名卡' : 'Open Account Settings to rename';
  // A choice applies to a single item: two packs for the same hero would otherwise be judged by
  // one ownership check.
  if (count > 1 && (choiceHeroId || targetHeroId)) refuse('VALIDATION_FAILED', { field: 'count' });
  if (itemId === 'forget_potion') {
    const heroId = targetHeroId ?? refuse('VALIDATION_FAILED', { field: 'targetHeroId' });
    if (!readHistoryStats(call).heroes.some((hero) => hero.heroId === heroId))
      return zh ? '该英雄没有战绩可清除，道具未消耗' : 'This hero has no record to reset. The potion is kept';
    forgetHero(call, heroId);
  }
  // Amounts and durations scale with the count: three spirit chests give 3 × 500 = 1500 gold, and
  // two one-day cards give two days. An unlock without `forMs` keeps it undefined and so stays
  // permanent.
  const grant = contentsOf(call, use).map(
    (content): Content =>
      'amount' in content
        ? { ...content, amount: content.amount * count }
        : { ...content, forMs: content.forMs && content.forMs * count },
  );
  applyLedger(server, { accountId, reason: `bag:${itemId}`, spend: [item(itemId, count)], grant });
  // Unlocks have no amount and add no label, so a use that gives nothing else returns the empty
  // string.
  const gains = grant.flatMap((content) => ('amount' in content ? formatRewardLabel(content, zh) : []));
  return gains.length === 0 ? '' : zh ? `获得 ${gains.join('、')}` : `Received ${gains.join(', ')}`;
}

function contentsOf({ server, accountId }: Call, { itemId, choiceHeroId }: ItemUse): readonly Content[] {
  const unlessOwned = (unlock: Unlock, instead: readonly Content[]) =>
    ownsForGood(server, accountId, unlock) ? instead : [unlock];
  if (itemId === 'forget_potion') return [];
  if (itemId === 'hero_choice_pack') {
    const id = choiceHeroId ?? refuse('VALIDATION_FAILED', { field: 'choiceHeroId' });
    return unlessOwned({ type: 'hero', id }, [item('hero_fragment', OWNED_CHOICE_FRAGMENTS)]);
  }
  const trial = trialOf(itemId);
  // A trial of something owned is replaced by its refund, 100 gold for a hero, which is then
  // multiplied by the count like other contents.
  if (trial) return unlessOwned(trial, OWNED_TRIAL_REFUNDS[trial.type]);
  return CONTENTS.get(itemId) ?? refuse('VALIDATION_FAILED', { field: 'itemId' });
}
