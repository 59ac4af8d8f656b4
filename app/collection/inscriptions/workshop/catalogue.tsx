/*
 * Offers the inscriptions of the current colour and puts them on the page. Colour and selected
 * slot come from the workshop store, so the wheel and the colour cards steer this list too, while
 * stat filter and search text are local. Rows work out levels from the inventory and the copies
 * already on the page, then leave every edit to the slot-editing functions. Hovering a row writes
 * `hoverDelta` to the store for the attribute panel.
 */
import { useState } from 'react';
import {
  getInscription,
  INSCRIPTION_CATALOG,
  INSCRIPTION_COLOR_INFO,
  INSCRIPTION_COLORS,
  INSCRIPTION_SLOTS_PER_COLOR,
} from '#core/catalogs/inscription-catalog';
import { countInscriptionSlots, getInscriptionStatsAtLevel } from '#core/catalogs/inscription-page';
import { getOwnedInscriptionLevel } from '#core/content/inscriptions/inscription-inventory';
import type { InscriptionDefinition, InscriptionPage } from '#core/model/inscriptions';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { useWindowKeys } from '#ui/layers/use-window-keys';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty } from '#ui/surfaces/list.tsx';
import { TOP_LEVEL } from '../badges/inscription-art';
import { InscriptionBadge } from '../badges/inscription-badge.tsx';
import { useInscriptions } from '../inscription-model';
import styles from './catalogue.module.css';
import { INSCRIPTION_STAT_FILTERS, inscriptionIsFoundBy, passesStatFilter } from './catalogue-filter';
import { SearchField } from './search-field.tsx';
import {
  batchEquipInscription,
  clearInscriptionSlot,
  clearInscriptionSlots,
  countInscriptionCopies,
  equipInscription,
} from './slot-editing';
import { StatLines } from './stat-lines.tsx';
import {
  clearSelection,
  type HoverStatDelta,
  type SlotPlace,
  selectColor,
  useWorkshop,
} from './workshop-model';

interface CatalogueProps {
  matrix: InscriptionPage;
  isTouch: boolean;
}

/** Lists the inscriptions of the current colour for putting them on the page. */
export function Catalogue(props: CatalogueProps) {
  const { say } = useI18n();
  const color = useWorkshop((workshop) => workshop.color);
  const selectedSlot = useWorkshop((workshop) => workshop.selectedSlot);
  // Filter and search sit above the keyed element below, so they survive a change of colour and
  // apply to the next list as well.
  const [filter, setFilter] = useState('all');
  const [search, setSearch] = useState('');
  // An inscription must meet all three conditions. A filter that suits one colour can leave
  // another with no rows, which is when the empty notice shows.
  const listed = INSCRIPTION_CATALOG.filter(
    (inscription) =>
      inscription.color === color &&
      passesStatFilter(inscription, filter) &&
      inscriptionIsFoundBy(search, inscription),
  );
  const colors = INSCRIPTION_COLORS.map((value) => {
    const { shortZh, nameEn, primary } = INSCRIPTION_COLOR_INFO[value];
    return {
      value,
      label: say(shortZh, nameEn),
      icon: <i className={styles.dot} style={{ background: primary }} />,
    };
  });
  const { nameZh, nameEn } = INSCRIPTION_COLOR_INFO[color];
  // The key on the rows makes React build that element anew for each colour instead of patching
  // the old rows. The trash button clears the current colour only and is disabled when that colour
  // has no filled slot.
  return (
    <section className={styles.catalogue}>
      <div className={styles.finder}>
        <Segmented label={say('颜色', 'Color')} options={colors} value={color} onChange={selectColor} />
        <IconButton
          glyph="trash"
          label={say(`清空${nameZh}`, `Clear ${nameEn}`)}
          disabled={countInscriptionSlots(props.matrix)[color] === 0}
          onClick={() => clearInscriptionSlots(color)}
        />
        <SearchField label={say('搜索铭文...', 'Search...')} value={search} onChange={setSearch} />
      </div>
      {selectedSlot && <SelectedSlot matrix={props.matrix} {...selectedSlot} />}
      <div key={color} className={styles.rows}>
        <Segmented
          label={say('属性', 'Stat')}
          className={styles.filters}
          options={INSCRIPTION_STAT_FILTERS.map(({ key, label }) => ({ value: key, label: say(...label) }))}
          value={filter}
          onChange={setFilter}
        />
        {listed.map((inscription) => (
          <InscriptionCatalogRow key={inscription.id} inscription={inscription} {...props} />
        ))}
        {listed.length === 0 && (
          <Empty
            glyph="search"
            title={say('没有符合条件的铭文', 'Nothing matches')}
            hint={say('试试其他颜色或属性', 'Try another color or stat')}
          />
        )}
      </div>
    </section>
  );
}

/** While a slot is selected, Escape clears the selection instead of closing the workshop. */
function SelectedSlot({ matrix, color, index }: SlotPlace & { matrix: InscriptionPage }) {
  const { say } = useI18n();
  const entry = matrix[color][index];
  // The text depends on the inscription, the remove button on the entry. An entry whose id isn't
  // found reads as empty but can still be taken out. The index counts from 0, so index 0 is shown
  // as 1.
  const inscription = entry && getInscription(entry.id);
  const { shortZh, nameEn } = INSCRIPTION_COLOR_INFO[color];
  return (
    <div ref={useWindowKeys(clearSelection)} className={styles.selected}>
      <InscriptionBadge id={entry?.id} color={color} level={entry?.level} size={28} selected />
      <p>
        {`${say(shortZh, `${nameEn} `)}${index + 1} · `}
        {inscription
          ? `${say(inscription.nameZh, inscription.nameEn)} Lv.${entry.level}`
          : say('空槽位', 'Empty')}
      </p>
      {entry && (
        <Button size="small" className={styles.narrow} onClick={() => clearInscriptionSlot(color, index)}>
          {say('卸下', 'Remove')}
        </Button>
      )}
      <IconButton glyph="close" label={say('取消选中', 'Clear selection')} onClick={clearSelection} />
    </div>
  );
}

function InscriptionCatalogRow({
  inscription,
  matrix,
  isTouch,
}: CatalogueProps & { inscription: InscriptionDefinition }) {
  const { say } = useI18n();
  const { id, color } = inscription;
  const inventory = useInscriptions(({ store }) => store.inventory);
  // True while the selected slot has this row's colour. It only changes the wording of the button:
  // both wordings call `equipInscription` with the same id.
  const replaces = useWorkshop(({ selectedSlot }) => selectedSlot?.color === color);
  const name = say(inscription.nameZh, inscription.nameEn);
  const copies = countInscriptionCopies(matrix[color], id);
  // The number of copies on the page serves as the position in the owned ones. With 2 copies
  // equipped it asks for position 2, the level that the next copy would have, while `bestLevel`
  // asks for position 0. The stats and the hover preview use the next level, the badge uses the
  // best one.
  const nextLevel = getOwnedInscriptionLevel(inventory, id, copies);
  const bestLevel = getOwnedInscriptionLevel(inventory, id, 0);
  // This is `undefined` when nothing is held under the id and 0 when no copy has the top level.
  // Both lead to the plain badge with the best level, while 3 such copies give `Lv.5 ×3` in gold.
  const maxed = inventory[id]?.filter((level) => level === TOP_LEVEL).length;
  const stats = getInscriptionStatsAtLevel(id, nextLevel);
  // Touch also fires pointer events, so without the check a tap would leave a preview behind.
  // Passing `null` on leave takes the preview away again.
  const preview = (hoverDelta: HoverStatDelta | null) => !isTouch && useWorkshop.setState({ hoverDelta });
  // Asks for a whole colour's worth of copies, however many slots are already filled. Shift with a
  // click on the row and the fill button both end up here.
  const fill = () => batchEquipInscription(id, INSCRIPTION_SLOTS_PER_COLOR);
  return (
    <div
      className={styles.row}
      data-used={copies > 0}
      onPointerEnter={() => preview({ name: `${name} Lv.${nextLevel}`, stats, mode: 'add' })}
      onPointerLeave={() => preview(null)}
    >
      <button
        type="button"
        className={styles.main}
        onClick={(event) => (event.shiftKey ? fill() : equipInscription(id))}
      >
        <InscriptionBadge id={id} level={bestLevel} size={isTouch ? 34 : 36} count={copies} />
        <span className={styles.words}>
          <span>
            {name}{' '}
            <Badge tone={maxed ? 'gold' : 'plain'}>{maxed ? `Lv.5 ×${maxed}` : `Lv.${bestLevel}`}</Badge>
          </span>
          <StatLines stats={stats} layout="inline" pale />
        </span>
      </button>
      <Button
        size="small"
        className={styles.narrow}
        title={replaces ? say('替换选中槽位', 'Replace slot') : say('装配 1 枚', 'Equip 1')}
        onClick={() => equipInscription(id)}
      >
        {replaces ? say('替换', 'Set') : '+1'}
      </Button>
      <Button
        size="small"
        className={styles.narrow}
        title={say('一键填满本色 10 槽 (PC 可 Shift+点击)', 'Fill all 10 slots')}
        onClick={fill}
      >
        {say('填满', '×10')}
      </Button>
    </div>
  );
}
