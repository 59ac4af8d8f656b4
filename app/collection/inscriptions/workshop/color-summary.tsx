/*
 * Sums up one colour of the page as a card: how many slots are filled, and one line for each group
 * of equal inscriptions. The counts and groups are derived from the matrix on render. Choosing the
 * card sets the workshop's colour, which also switches the catalogue, and the buttons on a line
 * add or remove a single copy.
 */
import {
  getInscription,
  INSCRIPTION_COLOR_INFO,
  INSCRIPTION_SLOTS_PER_COLOR,
} from '#core/catalogs/inscription-catalog';
import {
  countInscriptionSlots,
  groupInscriptionPage,
  type InscriptionGroup,
} from '#core/catalogs/inscription-page';
import type { InscriptionColor, InscriptionPage } from '#core/model/inscriptions';
import { IconButton } from '#ui/controls/button.tsx';
import { useI18n } from '#ui/language/use-i18n';
import text from '#ui/theme/text.module.css';
import { InscriptionBadge } from '../badges/inscription-badge.tsx';
import styles from './color-summary.module.css';
import { equipInscription, removeInscriptionCopy } from './slot-editing';
import { selectColor, useWorkshop } from './workshop-model';

export function InscriptionColorSummary({
  color,
  matrix,
}: {
  color: InscriptionColor;
  matrix: InscriptionPage;
}) {
  const { say } = useI18n();
  const isCurrent = useWorkshop((workshop) => workshop.color === color);
  const { nameZh, nameEn, primary } = INSCRIPTION_COLOR_INFO[color];
  const filled = countInscriptionSlots(matrix)[color];
  // A click anywhere in the list selects the colour, except on a button. Without the `closest`
  // check, plus and minus would switch the colour as well, since their clicks bubble up to the
  // list.
  return (
    <section className={styles.card} style={{ color: primary }} data-current={isCurrent}>
      <header>
        <button
          type="button"
          className={styles.name}
          aria-pressed={isCurrent}
          onClick={() => selectColor(color)}
        >
          {say(nameZh, nameEn)}{' '}
          <span className={text.soft}>{`${filled}/${INSCRIPTION_SLOTS_PER_COLOR}`}</span>
        </button>
      </header>
      {filled === 0 && <p className={text.faint}>{say('点击右侧铭文装配', 'Empty')}</p>}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: for keys, the name above is the button. */}
      <ul onClick={({ target }) => !(target as Element).closest('button') && selectColor(color)}>
        {groupInscriptionPage(matrix)[color].map((group) => (
          <GroupLine key={group.id} group={group} isFull={filled === INSCRIPTION_SLOTS_PER_COLOR} />
        ))}
      </ul>
    </section>
  );
}

function GroupLine({ group, isFull }: { group: InscriptionGroup; isFull: boolean }) {
  const { say } = useI18n();
  // Copies of one inscription can differ in level. Levels from 3 to 5 read `Lv.3-5`, equal ones
  // just `Lv.5`, and the badge takes the highest.
  const { id, count, minLevel, maxLevel } = group;
  // Relies on each grouped id being in the catalogue: the result is taken apart at once, so a
  // missing definition would throw here.
  const { nameZh, nameEn } = getInscription(id)!;
  // A full colour disables only the plus button, so a copy can still be removed to make room.
  return (
    <li>
      <InscriptionBadge id={id} level={maxLevel} size={30} count={count} />
      <span className={styles.words}>
        {say(nameZh, nameEn)}
        <span className={text.faint}>
          {minLevel === maxLevel ? `Lv.${maxLevel}` : `Lv.${minLevel}-${maxLevel}`}
        </span>
      </span>
      <IconButton
        glyph="minus"
        label={say(`卸下一枚${nameZh}`, `Remove one ${nameEn}`)}
        onClick={() => removeInscriptionCopy(id)}
      />
      <IconButton
        glyph="plus"
        label={say(`装配一枚${nameZh}`, `Add one ${nameEn}`)}
        disabled={isFull}
        onClick={() => equipInscription(id)}
      />
    </li>
  );
}
