/*
 * Draws the store's home page: the tabs of rails, a banner for the chosen rail and a row of
 * shortcuts. What is shown follows from the model's store, and choices go back through model.go or
 * the host's callbacks. A press on a tab thus changes the rail in the store, and the page renders
 * again with another banner. Nothing is bought here; the page leads to other places or has the
 * host put on a skin.
 */
import { useStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { useViewport } from '#app/shell/viewport-model';
import { heroCardImageUrl, heroSplashUrl } from '#catalog/heroes/hero-art';
import { FRAGMENT_ITEM_IDS, type WareKind } from '#shared/economy/hero-offers';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import { buildSkinStoreEntries, fullSkinName, type SkinStoreEntry } from './store-entries';
import styles from './store-home.module.css';
import type { StoreModel } from './store-model';
import { buildStoreBanner, type StoreBanner, storeRailOptions } from './store-rails';
import { type StoreRail, toGoods, toVideos } from './store-state';

/** What the store puts forward, and the ways to the rest of it. */
export function StoreHome({ model }: { model: StoreModel }) {
  const { say } = useI18n();
  const isMobile = useViewport(({ controlMode }) => controlMode === 'mobile');
  // Subscribes to the whole state because the banner is built from it; a narrower selection could
  // leave the banner stale.
  const state = useStore(model.store);
  const banner = buildStoreBanner(state.rail, state, isMobile);
  // Keyed by hero, the art is mounted afresh when the banner moves to another hero and is kept
  // while the hero stays the same.
  return (
    <div className={styles.home}>
      <div key={banner.heroId} className={styles.art}>
        <Picture src={heroCardImageUrl(banner.heroId)} />
      </div>
      <Tabs
        label={say('精选', 'Highlights')}
        options={storeRailOptions()}
        value={state.rail}
        onChange={(rail) => model.go({ rail })}
      />
      <Banner {...{ model, banner }} />
      <Shortcuts {...{ model, isMobile }} />
    </div>
  );
}

function Banner({ model, banner }: { model: StoreModel; banner: StoreBanner }) {
  const { say } = useI18n();
  const { skin, step } = banner;
  const showDetails = () => model.go(banner.details);
  const wear = (skin: SkinStoreEntry) => {
    // A player who is signed out may put on the skin without owning it. One who is signed in and
    // lacks it is taken to its details instead, and the host's selection stays unchanged.
    if (skin.owned || !apiClient.loggedIn) {
      model.host.onSelectHeroSkin?.(skin.heroId, skin.id);
      return model.host.onToast(say(`已装备皮肤【${fullSkinName(skin, ' · ')}】`, 'Equipped skin'));
    }
    showDetails();
    model.host.onToast(say(`尚未拥有【${skin.nameZh}】，已为你定位商城详情`, 'Skin not owned yet'));
  };
  return (
    <section className={styles.banner}>
      <p>
        <Badge tone="cinnabar">{banner.badge}</Badge> {banner.subtitle}
      </p>
      <h3 className={text.lettering}>{banner.title}</h3>
      <p className={text.soft}>{banner.detail}</p>
      <div>
        <Button onClick={showDetails}>{say('详情', 'Details')}</Button>
        {skin && (
          <Button onClick={() => wear(skin)}>
            {say(skin.owned ? '立即穿戴' : '查看皮肤', 'Inspect Skin')}
          </Button>
        )}
        <Button variant="gold" onClick={() => model.go(step)}>
          {banner.call}
        </Button>
      </div>
    </section>
  );
}

interface Shortcut {
  title: string;
  subtitle: string;
  tag: string;
  /**
   * Gives the picture and also serves as the React key, so no two shortcuts may share a hero.
   */
  heroId: string;
  /**
   * The rails during which the card is drawn as selected. While the rail is hot, the card of the
   * celestial heroes stands out; an empty list means that the card is never marked.
   */
  goldOn: readonly StoreRail[];
  /** Missing if the place cannot be reached, such as the workshop during a battle. */
  open: (() => void) | undefined;
}

function Shortcuts({ model, isMobile }: { model: StoreModel; isMobile: boolean }) {
  const { say } = useI18n();
  const state = useStore(model.store);
  const { rail, itemCounts, hasVideos } = state;
  const showHeroes = () => model.go(toGoods('hero'));
  const videos = {
    title: say('视频福利', 'Video Rewards'),
    subtitle: say('观看激励视频免费领金币、钻石与活动点券', 'Free Gold, Diamonds & Vouchers'),
    tag: say('福利', 'FREE'),
    open: () => model.go(toVideos()),
  };
  // Takes the second place unless the device is mobile and videos are available. If the host gives
  // no callback, open is undefined and the card is left out, so three cards remain.
  const workshop = {
    title: say('灵纹工坊', 'Arcana Workshop'),
    subtitle: say('免费配装 30 枚仙道铭文 · 战力无氪拉满', 'Free 30-slot Arcana customization'),
    tag: say('备战', 'PREP'),
    open: model.host.onOpenRuneWorkshop,
  };
  // An item that the player has never held is missing from the map and counts as 0.
  const fragmentsOf = (kind: WareKind) => itemCounts.get(FRAGMENT_ITEM_IDS[kind]) ?? 0;
  // The skins are preferred as soon as one of them has a fragment cost; otherwise the card leads
  // to the exchange of heroes and counts hero fragments.
  const fragments = buildSkinStoreEntries(state).some(({ fragmentCost }) => fragmentCost > 0)
    ? {
        title: say('仙侠时装', 'Fragment Vault'),
        subtitle: say(`皮肤碎片 ${fragmentsOf('skin')} · 零氪自由兑换`, 'Exchange Fragments'),
        open: () => model.go({ tab: 'exchange', exchange: 'skin' }),
      }
    : {
        title: say('碎片宝库', 'Fragment Vault'),
        subtitle: say(`英雄碎片 ${fragmentsOf('hero')} · 零氪自由兑换`, 'Exchange Hero Fragments'),
        open: () => model.go({ tab: 'exchange', exchange: 'hero' }),
      };
  // The objects built above are spread in first and completed here with the picture, the rails
  // and, for fragments, the tag. The order of this list is the order on the page.
  const shortcuts: Shortcut[] = [
    {
      title: say('天阙名将', 'Celestial Heroes'),
      subtitle: say('天庭神将 · 查看英雄', 'Curated Immortal Heroes'),
      tag: say('热销', 'HOT'),
      heroId: 'pk_jianxian',
      goldOn: ['hot', 'new'],
      open: showHeroes,
    },
    { ...(isMobile && hasVideos ? videos : workshop), heroId: 'vagner', goldOn: ['sale'] },
    { ...fragments, tag: say('兑换', 'FREE'), heroId: 'lyra', goldOn: ['return'] },
    {
      title: say('九州群豪', 'Hero Roster'),
      subtitle: say('浏览全部仙将与获取途径', 'Explore the roster'),
      tag: say('群豪', 'HERO'),
      heroId: 'aeria_frost_archer',
      goldOn: [],
      open: showHeroes,
    },
  ];
  return (
    <div className={styles.shortcuts}>
      {shortcuts
        .filter(({ open }) => open)
        .map(({ title, subtitle, tag, heroId, goldOn, open }) => (
          <Card key={heroId} selected={goldOn.includes(rail)} className={styles.shortcut} onClick={open}>
            <Picture src={heroSplashUrl(heroId)} />
            <Badge tone="gold">{tag}</Badge>
            <strong>{title}</strong>
            <small>{subtitle}</small>
          </Card>
        ))}
    </div>
  );
}
