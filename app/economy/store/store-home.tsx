import { useStore } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { heroCardImageUrl, heroSplashUrl } from '#catalog/heroes/hero-art';
import { FRAGMENT_ITEM_IDS } from '#shared/economy/hero-offers';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { Badge } from '#ui/surfaces/badge.tsx';
import text from '#ui/theme/text.module.css';
import { buildStoreBanner, type StoreBanner } from './store-banner';
import { buildSkinStoreEntries, fullSkinName, type SkinStoreEntry } from './store-entries';
import styles from './store-home.module.css';
import type { StoreModel } from './store-model';
import { STORE_RAILS, type StoreRail, toGoods } from './store-state';

const RAIL_NAMES: Record<StoreRail, TextPair> = {
  hot: ['推荐', 'Hot'],
  free: ['限免', 'Free'],
  packs: ['礼包', 'Packs'],
  fragments: ['碎片', 'Fragments'],
};

/** What the player can get now, and the ways to the rest of the store. */
export function StoreHome({ model }: { model: StoreModel }) {
  const { say } = useI18n();
  const state = useStore(model.store);
  const banners = STORE_RAILS.flatMap((rail) => {
    const banner = buildStoreBanner(rail, state);
    return banner ? { rail, banner } : [];
  });
  const { rail, banner } = banners.find(({ rail }) => rail === state.rail) ?? banners[0]!;
  const { heroId } = banner;
  return (
    <div className={styles.home}>
      <div key={heroId} className={styles.art}>
        <Picture src={heroSplashUrl(heroId)} fallback={<Picture src={heroCardImageUrl(heroId)} />} />
      </div>
      <Tabs
        label={say('精选', 'Highlights')}
        options={banners.map(({ rail }) => ({ value: rail, label: say(...RAIL_NAMES[rail]) }))}
        value={rail}
        onChange={(rail) => model.go({ rail })}
      />
      <Banner {...{ model, banner }} />
      <Shortcuts {...{ model, rail }} />
    </div>
  );
}

function Banner({ model, banner }: { model: StoreModel; banner: StoreBanner }) {
  const { say } = useI18n();
  const { skin, step } = banner;
  const wear = (skin: SkinStoreEntry) => {
    if (skin.owned || !apiClient.loggedIn) {
      model.host.onSelectHeroSkin?.(skin.heroId, skin.id);
      return model.host.onToast(say(`已装备皮肤【${fullSkinName(skin, ' · ')}】`, 'Equipped skin'));
    }
    model.go(step);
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
        <Button variant="gold" onClick={() => model.go(step)}>
          {banner.call}
        </Button>
        {skin && (
          <Button onClick={() => wear(skin)}>
            {say(skin.owned ? '立即穿戴' : '查看皮肤', 'Inspect Skin')}
          </Button>
        )}
      </div>
    </section>
  );
}

interface Shortcut {
  title: string;
  subtitle: string;
  tag: string;
  heroId: string;
  goldOn: readonly StoreRail[];
  /** Missing if the place cannot be reached, such as the workshop during a battle. */
  open: (() => void) | undefined;
}

function Shortcuts({ model, rail }: { model: StoreModel; rail: StoreRail }) {
  const { say } = useI18n();
  const state = useStore(model.store);
  const showHeroes = () => model.go(toGoods('hero'));
  const exchange = buildSkinStoreEntries(state).some(({ fragmentCost }) => fragmentCost > 0)
    ? 'skin'
    : 'hero';
  const fragments = state.itemCounts.get(FRAGMENT_ITEM_IDS[exchange]) ?? 0;
  const shortcuts: Shortcut[] = [
    {
      title: say('天阙名将', 'Celestial Heroes'),
      subtitle: say('天庭神将 · 查看英雄', 'Famed heroes'),
      tag: say('热销', 'HOT'),
      heroId: 'pk_jianxian',
      goldOn: ['hot', 'free'],
      open: showHeroes,
    },
    {
      title: say('灵纹工坊', 'Runes'),
      subtitle: say('免费配装 30 枚仙道铭文 · 战力无氪拉满', '30 free slots a page'),
      tag: say('备战', 'PREP'),
      heroId: 'vagner',
      goldOn: [],
      open: model.host.onOpenRuneWorkshop,
    },
    {
      title: say(exchange === 'skin' ? '仙侠时装' : '碎片宝库', 'Fragment Vault'),
      subtitle: say(
        `${exchange === 'skin' ? '皮肤' : '英雄'}碎片 ${fragments} · 零氪自由兑换`,
        `${exchange === 'skin' ? 'Skin' : 'Hero'} fragments: ${fragments}`,
      ),
      tag: say('兑换', 'FREE'),
      heroId: 'lyra',
      goldOn: ['fragments'],
      open: () => model.go({ tab: 'exchange', exchange }),
    },
    {
      title: say('九州群豪', 'Hero Roster'),
      subtitle: say('浏览全部仙将与获取途径', 'See them all'),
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
