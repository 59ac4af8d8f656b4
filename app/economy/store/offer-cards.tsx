/*
 * Draws the store cards of one hero and of one skin, with what the player can do about each: buy,
 * equip or try on. Both cards take ready-made entries and hand the ware and its prices to
 * PriceButtons, which calls purchaseStoreOffer on the model. The cards keep no state of their own.
 * The buttons follow busyActionId in the model's store, so a purchase started on one card blocks
 * the price buttons of the others too.
 */
import { useStore } from 'zustand';
import { CurrencyGlyph } from '#app/economy/currency-marks.tsx';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { CURRENCIES, CURRENCY_IDS } from '#shared/economy/currencies';
import type { Price } from '#shared/economy/hero-offers';
import { Button } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Spinner } from '#ui/marks/progress.tsx';
import styles from './store.module.css';
import { fullSkinName, type HeroStoreEntry, type SkinStoreEntry } from './store-entries';
import type { StoreModel, Ware } from './store-model';
import { RARITY_TONES, WareCard } from './ware-card.tsx';

export function HeroOfferCard({ model, hero }: { model: StoreModel; hero: HeroStoreEntry }) {
  const { say } = useI18n();
  const { id, meta, owned, offers } = hero;
  const name = say(meta.nameZh, meta.nameEn);
  // One price for each currency, in the order of CURRENCY_IDS whatever order the offers came in. A
  // currency without an offer gives an empty array, which flatMap drops, and only the first offer
  // of a currency is taken.
  const prices = CURRENCY_IDS.flatMap(
    (currency) => offers.find((offer) => offer.currency === currency) ?? [],
  );
  const badges = (
    <>
      <Badge>{say<string>(ROLE_NAMES_ZH[meta.role], meta.role)}</Badge>
      {hero.isWeeklyFree && <Badge tone="azure">{say('限免', 'Free')}</Badge>}
      {owned && <Badge tone="jade">{say('已拥有', 'Owned')}</Badge>}
    </>
  );
  // The no-break space keeps the dot on the same line as the English title when the text wraps.
  const detail = say(`${meta.titleZh} · ${meta.lanesZh}`, `${meta.titleEn}\u00a0· ${meta.lanesEn}`);
  return (
    <WareCard art={{ heroId: id }} tone={owned ? 'jade' : 'gold'} {...{ badges, name, detail }}>
      {owned ? (
        <span className={styles.had}>
          {hero.isFreeStarter ? say('免费神将', 'Starter') : say('已收入麾下', 'Unlocked')}
        </span>
      ) : (
        <PriceButtons {...{ model, prices }} ware={{ kind: 'hero', id, name }} />
      )}
    </WareCard>
  );
}

export function SkinOfferCard({ model, skin }: { model: StoreModel; skin: SkinStoreEntry }) {
  const { say, translate } = useI18n();
  const { id, heroId, heroMeta, owned } = skin;
  const name = say(skin.nameZh, skin.nameEn);
  const tone = RARITY_TONES[skin.tierKey];
  // Serves both Equip and Try: the host gets the same selection, and only the message tells them
  // apart. Nothing is bought here.
  const wear = (message: string) => {
    model.host.onSelectHeroSkin?.(heroId, id);
    model.host.onToast(message);
  };
  const fullName = fullSkinName(skin, ' · ');
  const badges = (
    <>
      <Badge tone={tone}>{translate(skin.tierZh)}</Badge>
      {owned && <Badge tone="jade">{say('已拥有', 'Owned')}</Badge>}
    </>
  );
  return (
    <WareCard
      art={{ heroId }}
      {...{ tone, badges, name }}
      detail={say(
        `${heroMeta.nameZh} · ${ROLE_NAMES_ZH[heroMeta.role]}`,
        `${heroMeta.nameEn} · ${heroMeta.role}`,
      )}
    >
      {owned ? (
        <Button
          size="small"
          variant="jade"
          onClick={() => wear(say(`已穿戴【${fullName}】`, `Equipped ${name}`))}
        >
          {say('穿戴', 'Equip')}
        </Button>
      ) : (
        <>
          <PriceButtons
            model={model}
            prices={skin.offers.slice(0, 2)}
            ware={{ kind: 'skin', id, name: fullSkinName(skin) }}
          />
          <button
            type="button"
            className={styles.price}
            onClick={() => wear(say(`已试穿预览【${fullName}】`, `Previewing ${name}`))}
          >
            {say('试', 'Try')}
          </button>
        </>
      )}
    </WareCard>
  );
}

function PriceButtons({ model, ware, prices }: { model: StoreModel; ware: Ware; prices: readonly Price[] }) {
  const { say } = useI18n();
  const busyActionId = useStore(model.store, (state) => state.busyActionId);
  return prices.map((price) => {
    // Must be spelled like the id that purchaseStoreOffer gives its action, or the spinner would
    // not show. Buying the hero kazar for jade gives buy:hero:kazar:jade, so that one button spins
    // while its neighbours are merely disabled.
    const isBuying = busyActionId === `buy:${ware.kind}:${ware.id}:${price.currency}`;
    return (
      <button
        key={price.currency}
        type="button"
        className={styles.price}
        aria-busy={isBuying}
        disabled={busyActionId !== undefined}
        onClick={() => model.purchaseStoreOffer(ware, price)}
      >
        {isBuying ? <Spinner /> : <CurrencyGlyph currency={price.currency} size={16} />}
        {price.amount + say(CURRENCIES[price.currency].shortZh, CURRENCIES[price.currency].shortEn)}
      </button>
    );
  });
}
