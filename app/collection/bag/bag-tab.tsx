/*
 * Shows the bag as a grid of tiles under category tabs, with a panel for the selected item from
 * which it can be used. The list comes from the bag store, while category and selection are kept
 * as choices by name. The selected entry is worked out anew on each drawing, so it follows the
 * filter and the remaining quantities. The panel collects a hero where one is needed, asks for
 * confirmation where a use can't be undone, and then hands over to consumeBagItem.
 */
import { useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import layout from '#app/collection/prep/prep.module.css';
import { useChoice, useVisit } from '#app/collection/prep/use-visit';
import { useIsRunning } from '#app/shell/server-actions';
import { openPanel } from '#app/shell/shell-model';
import { getUiHero, UI_HEROES } from '#catalog/heroes/hero-catalog';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { Tabs } from '#ui/controls/tabs.tsx';
import { InventoryItemIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List } from '#ui/surfaces/list.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './bag.module.css';
import { type BagEntry, describeBagItem } from './bag-items';
import { consumeBagItem, HERO_FIELDS, refreshBag, useBag } from './bag-model';

/**
 * Apart from "all", each value must equal a category of BagItemInfo, since the filter compares the
 * two directly.
 */
const CATEGORIES = [
  ['all', '全部', 'All'],
  ['chest', '宝箱', 'Chests'],
  ['prop', '道具', 'Items'],
  ['currency', '碎片水晶', 'Fragments'],
  ['trial', '体验卡', 'Trials'],
] as const;

/**
 * Needs an entry for each rarity of BagItemInfo, because tiles and panel look their tone up here
 * without a fallback.
 */
const RARITIES = {
  common: { zh: '普通', en: 'Common', tone: 'plain' },
  rare: { zh: '稀有', en: 'Rare', tone: 'azure' },
  epic: { zh: '史诗', en: 'Epic', tone: 'violet' },
  legendary: { zh: '传说', en: 'Legendary', tone: 'gold' },
} as const;

export function BagTab() {
  const { say } = useI18n();
  const { bagItems, error } = useBag();
  const [category, setCategory] = useChoice('bagCategory', 'all');
  const [selectedId, setSelectedId] = useChoice('bagItem', 'hero_choice_pack');
  useVisit(useBag, refreshBag);
  // Under the tab "chest", a chest gives ['all', 'chest'] and stays, while a prop gives ['all',
  // 'prop'] and goes. Under "all" every item matches. Before loading, the result is undefined
  // rather than an empty list, so the bag isn't called empty too early.
  const visible = bagItems?.filter(({ itemId }) =>
    ['all', describeBagItem(itemId).category].includes(category),
  );
  // If the selected item is used up or hidden by the filter, the first visible one takes its
  // place. The stored choice isn't changed, so the item is selected again when it comes back into
  // view. An empty list leaves nothing selected and no panel.
  const selected = visible?.find(({ itemId }) => itemId === selectedId) ?? visible?.[0];
  const empty = (
    <Empty
      glyph="gift"
      title={say('乾坤袋空空如也', 'Nothing in here')}
      hint={say('签到、任务与兑换码都能获得道具', 'Check-ins, tasks and gift codes bring items')}
    >
      <Button size="small" onClick={() => openPanel('store')}>
        {say('前往仙宝阁', 'Visit the store')}
      </Button>
    </Empty>
  );
  return (
    <>
      <Tabs
        rail
        label={say('分类', 'Category')}
        options={CATEGORIES.map(([value, zh, en]) => ({ value, label: say<string>(zh, en) }))}
        value={category}
        onChange={setCategory}
      />
      <div className={layout.page}>
        {!apiClient.loggedIn && (
          <p className={text.faint}>
            {say(
              '演示背包：登录后道具才会真正生效。',
              'A demonstration: items take effect once you sign in.',
            )}
          </p>
        )}
        <List
          items={visible}
          keyOf={({ itemId }) => itemId}
          className={classNames(layout.fill, styles.grid)}
          onRetry={refreshBag}
          {...{ error, empty }}
        >
          {(entry) => {
            // Looked up per tile, because the entries themselves hold just an id and a quantity.
            const { nameZh, nameEn, rarity } = describeBagItem(entry.itemId);
            return (
              <Card
                tone={RARITIES[rarity].tone}
                selected={entry === selected}
                className={styles.tile}
                onClick={() => setSelectedId(entry.itemId)}
              >
                <InventoryItemIcon itemId={entry.itemId} size={60} />
                <span>{say(nameZh, nameEn)}</span>
                <b>×{entry.quantity}</b>
              </Card>
            );
          }}
        </List>
      </div>
      {selected && <ItemDetail key={selected.itemId} {...selected} />}
    </>
  );
}

/**
 * BagTab gives this panel the item id as its key, so another item starts with no hero chosen and
 * no open dialog. Without the key, a hero picked for one item would still be set for the next.
 */
function ItemDetail({ itemId, quantity }: BagEntry) {
  const { say } = useI18n();
  // True while consumeBagItem runs under the same marker. It blocks both buttons, whichever of
  // them started the use.
  const isBusy = useIsRunning('bag');
  // Serves only to mark heroes in the list of the choice pack. Owned heroes can still be chosen,
  // since the pack then turns into fragments according to its description.
  const ownedHeroes = useAccount(({ profile }) => profile.ownedHeroes);
  // The empty string means that no hero is chosen. It matches the disabled first option, and the
  // use button stays disabled with it if the item needs a hero.
  const [heroId, setHeroId] = useState('');
  const [isAsking, setAsking] = useState(false);
  const { nameZh, nameEn, descZh, descEn, category, usable, rarity } = describeBagItem(itemId);
  const { zh, en, tone } = RARITIES[rarity];
  // Read from the map that also names the request's field, so an item added there gets the hero
  // list here without further changes.
  const needsHero = HERO_FIELDS.has(itemId);
  const heroes = UI_HEROES.map(({ id, nameZh, nameEn }) => ({
    value: id,
    label:
      say(nameZh, nameEn) +
      (itemId === 'hero_choice_pack' && ownedHeroes.includes(id) ? say('（已拥有）', ' (owned)') : ''),
  }));
  // Every use asks anew: an item spent on the wrong hero is lost.
  const use = (count: number) => {
    // Setting the state doesn't change heroId within this call: consumeBagItem below still gets
    // the hero that was chosen, and only the next drawing shows the empty choice.
    setHeroId('');
    setAsking(false);
    return consumeBagItem(itemId, count, heroId);
  };
  // The potion clears a hero's record for good, so signed-in players confirm it first. In the
  // demonstration nothing is lost and the potion is used at once.
  const asksFirst = itemId === 'forget_potion' && apiClient.loggedIn;
  return (
    <aside className={classNames(layout.side, layout.centred)} data-tone={tone}>
      <InventoryItemIcon itemId={itemId} size={128} className={classNames(styles.shown, layout.roomy)} />
      <h3 className={classNames(text.lettering, layout.title)}>{say(nameZh, nameEn)}</h3>
      <p className={layout.line}>
        <Badge tone={tone}>{say<string>(zh, en)}</Badge>
        <span className={text.soft}>{say(`持有 ${quantity}`, `You have ${quantity}`)}</span>
      </p>
      <p className={classNames(text.soft, styles.description)}>{say(descZh, descEn)}</p>
      {needsHero && (
        <Select
          label={say('选择英雄', 'Choose a hero')}
          className={styles.hero}
          options={[{ value: '', label: say('请选择', 'Choose...'), disabled: true }, ...heroes]}
          value={heroId}
          onChange={setHeroId}
        />
      )}
      {usable && (
        <div className={layout.line}>
          {quantity > 1 && !needsHero && itemId !== 'rename_card' && (
            <Button disabled={isBusy} onClick={onFirstClick(() => use(quantity))}>
              {say('全部使用', 'Use all')}
            </Button>
          )}
          <Button
            variant="gold"
            waiting={isBusy}
            disabled={needsHero && !heroId}
            // Players open chests one after the other. A card that is used twice is lost.
            onClick={
              category === 'chest' ? () => use(1) : onFirstClick(() => (asksFirst ? setAsking(true) : use(1)))
            }
          >
            {say('使用', 'Use')}
          </Button>
        </div>
      )}
      {isAsking && (
        <ConfirmDialog
          danger
          title={say(nameZh, nameEn)}
          onConfirm={() => use(1)}
          onCancel={() => setAsking(false)}
        >
          {say(
            `${getUiHero(heroId).nameZh}的全部战绩将被清空，无法恢复。`,
            `${getUiHero(heroId).nameEn}'s whole record will be cleared for good.`,
          )}
        </ConfirmDialog>
      )}
    </aside>
  );
}
