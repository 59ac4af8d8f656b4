/*
 * Offers skins and heroes in exchange for fragments. Both grids build their entries from the store
 * state, keep those with a fragment cost and show a hint if none remain. They differ in pictures
 * and texts but share `ExchangeButton`, which checks the held fragments and passes the exchange to
 * the model. Since the entries are built on every draw, ownership follows the store.
 */
import type { ReactNode } from 'react';
import { useStore } from 'zustand';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { FRAGMENT_ITEM_IDS } from '#shared/economy/hero-offers';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { InventoryItemIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import styles from './store.module.css';
import { buildHeroStoreEntries, buildSkinStoreEntries, fullSkinName } from './store-entries';
import type { StoreModel, Ware } from './store-model';
import { RARITY_TONES, WareCard } from './ware-card.tsx';

export function SkinFragmentExchangeGrid({ model }: { model: StoreModel }) {
  const { say, translate } = useI18n();
  // A cost of 0 means that the skin isn't sold for fragments, so it is left out. Owned skins stay
  // in the list, with a disabled button.
  const skins = buildSkinStoreEntries(useStore(model.store)).filter(({ fragmentCost }) => fragmentCost > 0);
  // The rate in the hint is plain text and not calculated, so it has to be changed by hand if the
  // conversion changes.
  const none = (
    <Empty
      title={say('当前暂无需要碎片兑换的限定皮肤', 'No fragment-exchange skins currently listed')}
      hint={say(
        '您持有的皮肤碎片可前往【乾坤袋】按 1 枚 = 5 灵玉直接折算。',
        'You can convert Skin Fragments in Bag (1 fragment = 5 Jade).',
      )}
    />
  );
  return (
    <List items={skins} keyOf={({ id }) => id} empty={none} className={styles.wares}>
      {(skin) => {
        const { id, heroId, tierKey, fragmentCost } = skin;
        const tone = RARITY_TONES[tierKey];
        // The rare tier has its own pair of names here; the other tiers translate the name that
        // comes with the entry.
        const ribbon = (
          <Badge tone={tone}>{tierKey === 'rare' ? say('勇者', 'Rare') : translate(skin.tierZh)}</Badge>
        );
        // The card shows skin and hero names separately, while the ware passed to the model
        // carries the result of `fullSkinName`.
        return (
          <WareCard
            art={{ heroId, tint: skin.accent }}
            tone={tone}
            badges={ribbon}
            name={say(skin.nameZh, skin.nameEn)}
            detail={say(skin.heroMeta.nameZh, skin.heroMeta.nameEn)}
          >
            <ExchangeButton model={model} ware={{ kind: 'skin', id, name: fullSkinName(skin) }} entry={skin}>
              {skin.owned
                ? say('✓ 已拥有', 'Owned')
                : say(`${fragmentCost} 碎片兑换`, `${fragmentCost} Exchange`)}
            </ExchangeButton>
          </WareCard>
        );
      }}
    </List>
  );
}

export function HeroFragmentExchangeGrid({ model }: { model: StoreModel }) {
  const { say } = useI18n();
  // The same rule as for skins: heroes without a fragment cost are left out. If that leaves none,
  // the hint says that all heroes are free, with their number taken from the catalog.
  const heroes = buildHeroStoreEntries(useStore(model.store)).filter(({ fragmentCost }) => fragmentCost > 0);
  const none = (
    <Empty
      title={say(
        `首发 ${UI_HEROES.length} 位仙将已全部永久免费开放`,
        `All ${UI_HEROES.length} Launch Heroes Are Permanently Free`,
      )}
      hint={say(
        '无需使用碎片解锁英雄，多余的英雄碎片可前往【乾坤袋】按 1 枚 = 20 灵石直接折算。',
        'No fragments needed to unlock heroes. Convert extra Hero Fragments in Bag (1 fragment = 20 Spirit Stones).',
      )}
    />
  );
  return (
    <List items={heroes} keyOf={({ id }) => id} empty={none} className={styles.wares}>
      {(hero) => {
        const { id, meta, owned, fragmentCost } = hero;
        const name = say(meta.nameZh, meta.nameEn);
        // The frame shows ownership at a glance: gold for an owned hero, the selection frame for
        // others.
        const picture = <HeroAvatar heroId={id} size={60} frame={owned ? 'gold' : 'select'} />;
        const role = <Badge>{say<string>(ROLE_NAMES_ZH[meta.role], meta.role)}</Badge>;
        // In the button text a number is joined with a string, so a cost of 20 reads '20 兑换' in
        // Chinese and just '20' in English, next to the fragment icon.
        return (
          <WareCard
            art={{ picture }}
            tone="azure"
            badges={role}
            name={name}
            detail={say(meta.titleZh, meta.titleEn)}
          >
            <ExchangeButton model={model} ware={{ kind: 'hero', id, name }} entry={hero}>
              {owned ? say('已拥有', 'Owned') : fragmentCost + say(' 兑换', '')}
            </ExchangeButton>
          </WareCard>
        );
      }}
    </List>
  );
}

/**
 * `entry` asks for just the two fields that skins and heroes have in common, so both kinds of
 * entry fit.
 */
interface ExchangeButtonProps {
  model: StoreModel;
  ware: Ware;
  entry: { owned: boolean; fragmentCost: number };
  children: ReactNode;
}

function ExchangeButton({ model, ware, entry: { owned, fragmentCost }, children }: ExchangeButtonProps) {
  const { itemCounts, busyActionId } = useStore(model.store);
  // The kind of ware selects the fragment item, so skin fragments are not counted towards a hero
  // or the other way round.
  const itemId = FRAGMENT_ITEM_IDS[ware.kind];
  // With a cost of 20, holding 20 fragments is enough and 19 is not; a missing count is 0. An
  // owned ware is never marked as affordable, which keeps its button plain.
  const isAffordable = !owned && (itemCounts.get(itemId) ?? 0) >= fragmentCost;
  // Too few fragments change the colour but don't disable the button. Ownership does, and so does
  // any running store action, so that two exchanges can't be started side by side.
  return (
    <Button
      size="small"
      variant={isAffordable ? 'gold' : 'ink'}
      disabled={owned || busyActionId !== undefined}
      onClick={() => model.exchangeWithFragments(ware, fragmentCost)}
    >
      {!owned && <InventoryItemIcon itemId={itemId} size={20} />}
      {children}
    </Button>
  );
}
