/*
 * Draws the part of a scoreboard row that changes with the tab, with one component for each tab.
 * Each component turns its seat into a selector with `atSeat` and reads the result through
 * `useHud`, which redraws it when the selected values differ. The numbers of three tabs come from
 * functions of scoreboard-rows, while the record tab selects its own. For a seat without a hero,
 * the record tab leaves its figures blank and the others draw nothing.
 */
import { memo } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { formatCompactGold, spellWords } from '#app/battle/hud/hud-texts';
import { Coins, Gauge, ItemSocket } from '#app/battle/hud/pieces.tsx';
import {
  atSeat,
  economyOf,
  effectiveSummonerSpells,
  experienceOf,
  type Seat,
  statsOf,
} from '#app/battle/hud/scoreboard/scoreboard-rows';
import { useHud } from '#app/battle/hud/use-hud';
import { formatItemStatLines } from '#catalog/item-texts';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { TRINKET_INDEX } from '#core/model/items';
import { SpellIcon } from '#ui/icons/layered-icons.tsx';
import { itemName } from '#ui/language/item-name';
import { useI18n } from '#ui/language/use-i18n';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import styles from './scoreboard.module.css';

/* The cells of a row, which depend on the selected tab. */

export function RecordCells(seat: Seat) {
  const { say } = useI18n();
  // The values are formatted here, so gold that changes without changing its text causes no
  // redraw.
  const row = useHud(
    atSeat(seat, (hero, { worthOf }) => ({
      score: `${hero.kills}/${hero.deaths}/${hero.assists}`,
      cs: hero.cs,
      gold: formatCompactGold(worthOf(hero)),
    })),
  );
  return (
    <div className={styles.record}>
      <div className={styles.figures}>
        <b>{row?.score}</b>
        <span title={say('补刀数 (CS)', 'Creep Score')}>
          {row?.cs}
          {say(' 刀', ' CS')}
        </span>
        <Coins>{row?.gold}</Coins>
      </div>
      <Loadout {...seat} />
    </div>
  );
}

/**
 * Kept apart from the figures, which change far more often. The seat is passed as two plain
 * values, so `memo` skips the icons when only the score, creep score or gold has changed.
 */
const Loadout = memo(function Loadout(seat: Seat) {
  const { say, zh } = useI18n();
  const localSpells = useBattle((battle) => battle.launch?.spells);
  // The spells chosen at launch apply to the local hero alone. The items are copied because the
  // snapshot's records are reused: a kept reference would change together with the new value, and
  // `useHud` would see no difference.
  const row = useHud(
    atSeat(seat, (hero, { hud }) => ({
      spells: effectiveSummonerSpells(hero, hero.id === hud.localHeroId ? localSpells : undefined),
      items: [...hero.items],
    })),
  );
  if (!row) return null;
  const trinket = getItemByNumericId(row.items[TRINKET_INDEX] ?? 0);
  return (
    <div className={styles.loadout}>
      {[0, 1].map((slot) => {
        // May be undefined, as a dummy has no spells. The empty frame is still drawn, so there are
        // two in every loadout.
        const spellId = row.spells[slot];
        return (
          <span key={slot} className={styles.spell} title={spellId && spellWords(spellId).name}>
            {spellId && <SpellIcon spellId={spellId} />}
          </span>
        );
      })}
      {[0, 1, 2, 3, 4, 5].map((slot) => {
        const item = getItemByNumericId(row.items[slot] ?? 0);
        // The second part is empty for an item without stat lines. Filtering it out below avoids a
        // title that ends in a lone separator.
        const words = item && [`${itemName(item)} (${item.cost}g)`, formatItemStatLines(item, zh).join(' ')];
        return <ItemSocket key={slot} item={item} title={words?.filter(Boolean).join(' · ')} />;
      })}
      <ItemSocket item={trinket} title={trinket ? itemName(trinket) : say('守望信物', 'Trinket')}>
        <LineGlyphIcon name="eye" size={12} />
      </ItemSocket>
    </div>
  );
});

export function StatsCells(seat: Seat) {
  const { say } = useI18n();
  const row = useHud(atSeat(seat, statsOf));
  if (!row) return null;
  // The labels also serve as React keys, so they must differ within a language. Attack speed keeps
  // two decimals: 0.7 is shown as 0.70.
  const cells = [
    [say('攻击/法强', 'AD/AP'), `${row.ad}/${row.ap}`],
    [say('护甲/魔抗', 'AR/MR'), `${row.armor}/${row.mr}`],
    [say('攻速/暴击', 'AS/Crit'), `${row.as.toFixed(2)}/${row.critPct}%`],
    [say('移速/冷缩', 'MS/CDR'), `${row.ms}/${row.cdrPct}%`],
  ];
  return (
    <div className={styles.cells}>
      {cells.map(([label, value]) => (
        <span key={label}>
          <small>{label}</small>
          <b>{value}</b>
        </span>
      ))}
    </div>
  );
}

export function ExperienceCells(seat: Seat) {
  const row = useHud(atSeat(seat, experienceOf));
  if (!row) return null;
  // With equal levels the lead is left out, but its span remains, so the row keeps the same number
  // of columns. The economy tab shows a lead of zero as well.
  return (
    <div className={styles.measure}>
      <b>Lv.{row.level}</b>
      <span>{row.lead !== 0 && <Lead by={row.lead} />}</span>
      <Gauge share={row.share} />
      <span>CS {row.cs}</span>
      <span>{row.perMinute}/m</span>
    </div>
  );
}

export function EconomyCells(seat: Seat) {
  const row = useHud(atSeat(seat, economyOf));
  if (!row) return null;
  return (
    <div className={styles.measure}>
      <Coins>{formatCompactGold(row.gold)}</Coins>
      <span>{row.perMinute}/m</span>
      <Gauge share={row.share} kind="energy" />
      <Lead by={row.lead} />
    </div>
  );
}

function Lead({ by }: { by: number }) {
  // The sign is chosen here and the amount formatted without it: -350 becomes a minus before the
  // text for 350, and 0 gets ± in the plain tone.
  const [sign, tone] = by > 0 ? ['+', 'jade'] : by < 0 ? ['-', 'cinnabar'] : ['±', 'plain'];
  return (
    <span className={styles.lead} data-tone={tone}>
      {sign + formatCompactGold(Math.abs(by))}
    </span>
  );
}
