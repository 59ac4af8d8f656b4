/*
 * Lists the offers that can be redeemed for one kind of crystal. `CrystalExchangePanel` reads
 * offers and item counts from the store model, keeps the offers of its crystal and tells each card
 * whether the held amount is enough. The card works out ownership and button state from the same
 * store, then hands a click back to the model. When the store changes, panel and cards draw
 * themselves again.
 */
import { useStore } from 'zustand';
import { choicePackWarning } from '#app/economy/gift-claims';
import { FALLBACK_HERO_ID } from '#catalog/heroes/hero-record';
import type { CrystalExchangeOffer } from '#shared/economy/crystal-offers';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { InventoryItemIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import styles from './store.module.css';
import type { StoreModel } from './store-model';
import { RARITY_TONES, WareCard } from './ware-card.tsx';

export function CrystalExchangePanel({
  model,
  crystal,
}: {
  model: StoreModel;
  crystal: CrystalExchangeOffer['crystal'];
}) {
  const { say } = useI18n();
  const { crystalOffers, itemCounts } = useStore(model.store);
  // A crystal that has no entry in the counts is treated as 0 held.
  const count = itemCounts.get(crystal) ?? 0;
  return (
    <>
      <p className={styles.held}>
        <InventoryItemIcon itemId={crystal} size={28} />
        {crystal === 'honor_crystal'
          ? say(`当前持有瑶光水晶：×${count}`, `Honor Crystals: x${count}`)
          : say(`当前持有星耀水晶：×${count}`, `Star Crystals: x${count}`)}
        <span className={text.faint}>
          {say('历史持有水晶可在此直接兑换典藏英雄与礼包', 'Redeem existing crystals directly for rewards')}
        </span>
      </p>
      <List
        items={crystalOffers.filter((offer) => offer.crystal === crystal)}
        keyOf={({ id }) => id}
        empty={<Empty title={say('暂无可兑换的珍宝', 'Nothing to redeem')} />}
        className={styles.treasures}
      >
        {(offer) => <CrystalCard {...{ model, offer }} isAffordable={count >= offer.cost} />}
      </List>
    </>
  );
}

function CrystalCard({
  model,
  offer,
  isAffordable,
}: {
  model: StoreModel;
  offer: CrystalExchangeOffer;
  isAffordable: boolean;
}) {
  const { say, translate } = useI18n();
  const { ownedHeroIds, ownedSkinIds, busyActionId } = useStore(model.store);
  const { id, kind, targetId, crystal, cost, rarity } = offer;
  // Heroes and skins can be owned once, and each kind is looked up in its own set. Packs can be
  // redeemed again, so an item is not treated as owned here.
  const owned = kind !== 'item' && (kind === 'hero' ? ownedHeroIds : ownedSkinIds).has(targetId);
  const tone = RARITY_TONES[rarity];
  const kinds = {
    hero: say('专属神将', 'Hero'),
    item: say('典藏礼包', 'Pack'),
    skin: crystal === 'honor_crystal' ? say('瑶光典藏', 'Collector') : say('星耀限定', 'Star'),
  };
  const price = (
    <>
      <InventoryItemIcon itemId={crystal} size={20} />
      {say(`${cost} 颗兑换`, `${cost} Redeem`)}
    </>
  );
  // `isAffordable` affects just the colour of the button. What disables it is ownership or any
  // running store action, including one started from another card; the 'Redeeming...' text appears
  // on the card whose id matches.
  return (
    <WareCard
      art={{ picture: <OfferPicture offer={offer} /> }}
      tone={tone}
      badges={<Badge tone={tone}>{kinds[kind]}</Badge>}
      name={say(offer.nameZh, offer.nameEn)}
      detail={choicePackWarning([targetId], ownedHeroIds) ?? translate(offer.subtitleZh)}
    >
      <Button
        size="small"
        variant={isAffordable ? 'gold' : 'ink'}
        className={owned ? styles.owned : undefined}
        disabled={owned || busyActionId !== undefined}
        onClick={() => void model.exchangeCrystalOffer(offer)}
      >
        {owned
          ? say('已拥有', 'Owned')
          : busyActionId === `crystal:${id}`
            ? say('兑换中...', 'Redeeming...')
            : price}
      </Button>
    </WareCard>
  );
}

/**
 * Draws an item as its icon and a hero or skin as an avatar, with the rarity as the frame.
 */
function OfferPicture({ offer: { kind, targetId, rarity } }: { offer: CrystalExchangeOffer }) {
  if (kind === 'item') return <InventoryItemIcon itemId={targetId} size={80} />;
  const skinId = kind === 'skin' ? targetId : undefined;
  // A skin offer names no hero, so the hero id is derived by cutting the last underscore and what
  // follows: 'mo_lan_star' gives 'mo_lan'. An id without an underscore stays whole. For a hero
  // offer `skinId` is undefined and `targetId` is used as it is.
  const heroId = skinId?.replace(/(.)_[^_]*$/, '$1') ?? targetId;
  // `||` and not `??`, so that an empty id also falls back to the default hero.
  return <HeroAvatar heroId={heroId || FALLBACK_HERO_ID} skinId={skinId} size={80} frame={rarity} />;
}
