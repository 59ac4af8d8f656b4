/*
 * Shows the player's inscription copies as filterable cards, with buttons to spend dust on them or
 * get it back. InscriptionBag keeps the filters in its own state and derives the visible catalog
 * entries from them at each render. BagCard then reads the levels of one inscription from the
 * inventory and works out the prices and which reset to offer. Neither changes the inventory:
 * clicks go to the callbacks in the props, and the new levels and dust come back as props.
 */
import { useState } from 'react';
import {
  INSCRIPTION_CATALOG,
  INSCRIPTION_COLOR_INFO,
  INSCRIPTION_COLORS,
} from '#core/catalogs/inscription-catalog';
import {
  INSCRIPTION_DUST_STEP_COST,
  INSCRIPTION_DUST_VALUE,
  inscriptionCopiesInUse,
} from '#core/content/inscriptions/inscription-inventory';
import type { InscriptionColor, InscriptionDefinition, InscriptionInventory } from '#core/model/inscriptions';
import type { SavedRunePage } from '#shared/inscriptions/inscription-store';
import { Button } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import { InscriptionDustIcon } from '../badges/dust-icon.tsx';
import { TOP_LEVEL } from '../badges/inscription-art';
import { InscriptionBadge } from '../badges/inscription-badge.tsx';
import { inscriptionIsFoundBy } from './catalogue-filter';
import styles from './inscription-bag.module.css';
import { SearchField } from './search-field.tsx';
import { StatLines } from './stat-lines.tsx';
import frame from './workshop.module.css';

interface BagProps {
  /**
   * Maps an inscription id to a list of levels, one number per copy. An id may be absent, so reads
   * need a fallback.
   */
  inventory: InscriptionInventory;
  pages: readonly SavedRunePage[];
  dust: number;
  onUpgrade: (id: string, mode: 'step' | 'max_all') => unknown;
  onReset: (id: string, mode: 'one' | 'all') => unknown;
  onRecycleUnused: () => unknown;
}

/**
 * Takes a single argument, so it can be handed straight to filter, which also passes an index.
 */
const isTop = (level: number) => level === TOP_LEVEL;

export function InscriptionBag(props: BagProps) {
  const { inventory, pages, dust } = props;
  const { say } = useI18n();
  const [color, setColor] = useState<InscriptionColor | 'all'>('all');
  const [hidesMaxed, setHidesMaxed] = useState(false);
  const [search, setSearch] = useState('');
  const copies = Object.values(inventory).flat();
  // Counts used copies over the given pages together. Pages without inscriptions add nothing.
  const inUse = inscriptionCopiesInUse(pages.flatMap(({ runePage }) => runePage.inscriptions ?? []));
  // An entry has to pass the color, the level and the search filter. With the level filter on, an
  // inscription without an inventory entry is hidden as well, because the optional call gives
  // undefined.
  const listed = INSCRIPTION_CATALOG.filter((inscription) => color === 'all' || inscription.color === color)
    .filter(({ id }) => !hidesMaxed || inventory[id]?.some((level) => !isTop(level)))
    .filter((inscription) => inscriptionIsFoundBy(search, inscription));
  // The constant type on 'all' keeps it from widening to string, so that the options still fit the
  // type of the color state.
  const colors = [
    { value: 'all' as const, label: say(`全部 (${INSCRIPTION_CATALOG.length})`, 'All') },
    ...INSCRIPTION_COLORS.map((value) => ({
      value,
      label: say(INSCRIPTION_COLOR_INFO[value].nameZh, INSCRIPTION_COLOR_INFO[value].nameEn),
    })),
  ];
  return (
    <div className={styles.bag}>
      <header className={styles.purse}>
        <InscriptionDustIcon size={20} />
        <b>{`${say('铭文碎片', 'Arcana Dust')}: ${formatNumber(dust)}`}</b>
        <Badge tone="gold">{`Lv.5 ${copies.filter(isTop).length}/${copies.length}`}</Badge>
        <p className={text.faint}>
          {say(
            '全套 Lv.1 永久免费 · 重置降回 Lv.1 享 100% 碎片无损返还',
            'All Lv.1 free · 100% dust refund on reset',
          )}
        </p>
        <Button size="small" onClick={props.onRecycleUnused}>
          {say('回收未装配高级铭文', 'Refund Unused')}
        </Button>
      </header>
      <div className={frame.toolbar}>
        <Segmented label={say('颜色', 'Color')} options={colors} value={color} onChange={setColor} />
        <Checkbox checked={hidesMaxed} onChange={setHidesMaxed}>
          {say('仅看未升满', 'Not Maxed')}
        </Checkbox>
        <SearchField label={say('搜索铭文...', 'Search...')} value={search} onChange={setSearch} />
      </div>
      <div className={styles.cards}>
        {listed.map((inscription) => (
          <BagCard
            key={inscription.id}
            {...props}
            inscription={inscription}
            used={inUse.get(inscription.id) ?? 0}
          />
        ))}
      </div>
      {listed.length === 0 && (
        <Empty
          glyph="search"
          title={say('没有符合条件的铭文', 'Nothing matches')}
          hint={say('试试放宽筛选条件', 'Try fewer filters')}
        />
      )}
    </div>
  );
}

/**
 * The remaining props stay together in bag, so the card gets the whole inventory and picks its own
 * copies by id.
 */
function BagCard({
  inscription,
  used,
  ...bag
}: BagProps & { inscription: InscriptionDefinition; used: number }) {
  const { say } = useI18n();
  const { id, nameZh, nameEn, tagZh, tagEn, lv5Stats } = inscription;
  const levels = bag.inventory[id] ?? [];
  // The first copy below the top level in stored order sets the price on the step button. If there
  // is none, next and stepCost are undefined, and the footer shows the completed text instead of
  // the upgrade buttons.
  const next = levels.find((level) => !isTop(level));
  const stepCost = next && INSCRIPTION_DUST_STEP_COST[next];
  // The dust value of the current levels. The reset button appears only when this is above zero.
  const invested = levels.reduce((sum, level) => sum + INSCRIPTION_DUST_VALUE[level]!, 0);
  // With two or more copies at the top level, a click resets one, so that a finished set is not
  // lost at once. Taking 5 as the top, [5, 5, 3] offers 'one', while [5, 3, 1] offers 'all'.
  const resets = levels.filter(isTop).length > 1 ? 'one' : 'all';
  // Decides the wording only. For [5, 1, 1] the mode is 'all', but just one copy is above Lv.1, so
  // the button says that it resets one; [5, 3, 1] has two such copies and reads "Reset all".
  const resetsSeveral = resets === 'all' && levels.filter((level) => level > 1).length > 1;
  // The value of having every copy at the top, less what is already in them. If one of two copies
  // is finished and the other has no value yet, this leaves the price of one full copy.
  const fullCost = levels.length * INSCRIPTION_DUST_VALUE[TOP_LEVEL]! - invested;
  // The two upgrade buttons are disabled separately: a player may have the dust for one step but
  // not for all copies.
  return (
    <article className={styles.card}>
      <header>
        <InscriptionBadge id={id} level={levels[0] ?? 1} size={38} />
        <h4>
          {say(nameZh, nameEn)}
          <small className={text.faint}>{say(tagZh, tagEn)}</small>
        </h4>
        {used > 0 && <Badge tone="jade">{say(`已装 ${used}`, `Used ${used}`)}</Badge>}
      </header>
      <StatLines stats={lv5Stats} layout="inline" />
      <ol className={styles.pips}>
        {[...levels.entries()].map(([copy, level]) => (
          <li
            key={copy}
            data-tone={isTop(level) ? 'gold' : level > 1 ? 'azure' : 'plain'}
            title={`#${copy + 1}: Lv.${level}`}
          >
            {level}
          </li>
        ))}
      </ol>
      <footer>
        {stepCost ? (
          <>
            <Button
              size="small"
              variant="jade"
              disabled={bag.dust < stepCost}
              onClick={() => bag.onUpgrade(id, 'step')}
            >
              {say(`升1级 (${stepCost})`, `+1 (${stepCost})`)}
            </Button>
            <Button size="small" disabled={bag.dust < fullCost} onClick={() => bag.onUpgrade(id, 'max_all')}>
              {say(`全满 (${fullCost})`, `Max All (${fullCost})`)}
            </Button>
          </>
        ) : (
          <p>{say('已集齐 10 枚 Lv.5', '10/10 Max Lv.5')}</p>
        )}
        {invested > 0 && (
          <Button
            size="small"
            variant="quiet"
            title={say('无损重置回 Lv.1，100% 返还铭文碎片', '100% dust refund to Lv.1')}
            onClick={() => bag.onReset(id, resets)}
          >
            {resetsSeveral ? say('全部重置', 'Reset all') : say('重置1枚', 'Reset 1')}
          </Button>
        )}
      </footer>
    </article>
  );
}
