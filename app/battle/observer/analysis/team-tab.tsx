/*
 * Lists the heroes of both teams in facing rows, with their items and the gold difference of each
 * pair. Pairs are formed by position in the two `heroes` arrays, so the order of these arrays
 * decides who is compared with whom. Gold per hero comes from the match's `worthOf`, while the
 * header shows the team totals. `Items` is also used by the focus tab, which asks for one more
 * slot and no prices.
 */
import { formatCompactGold, SIDE_TONES, unitName } from '#app/battle/hud/hud-texts';
import { ItemSocket } from '#app/battle/hud/pieces.tsx';
import { Portrait, Record } from '#app/battle/observer/hero-tiles.tsx';
import { Crest } from '#app/battle/observer/match-bar.tsx';
import { heroPressOrLock, useObservation } from '#app/battle/observer/observer-context';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { say } from '#ui/language/i18n';
import { itemName } from '#ui/language/item-name';
import styles from './analysis.module.css';

/** Smaller differences in gold count as even. */
const EVEN_GOLD = 150;

export function ObserverTeamTab() {
  const { blue, red } = useObservation().match;
  // The longer team sets the number of rows: 3 against 2 gives three, the last with `red`
  // undefined.
  const seats = Math.max(blue.heroes.length, red.heroes.length);
  return (
    <>
      <header className={styles.head}>
        <b data-tone="jade">
          <Crest side="blue" />
          {blue.name} · {formatCompactGold(blue.gold)}
        </b>
        {seats === 5
          ? say('十仙法宝与对位仙币差', '5v5 Relics & Lane Gold Diff')
          : say('法宝与对位仙币差', `${seats}v${seats} Relics & Lane Gold Diff`)}
        <b data-tone="cinnabar">
          {formatCompactGold(red.gold)} · {red.name}
          <Crest side="red" />
        </b>
      </header>
      {[...Array(seats).keys()].map((index) => (
        <ObserverTeamRow key={index} blue={blue.heroes[index]} red={red.heroes[index]} />
      ))}
    </>
  );
}

/**
 * `Record` in this type is TypeScript's utility type; the imported component of that name is a
 * value and doesn't hide it here.
 */
function ObserverTeamRow({ blue, red }: Record<'blue' | 'red', InterpolatedUnit | undefined>) {
  const { worthOf } = useObservation().match;
  // A hero without an opponent has nobody to be compared with, so the row counts as even.
  const lead = blue && red ? worthOf(blue) - worthOf(red) : 0;
  const amount = formatCompactGold(Math.abs(lead));
  // The arrow points to the side that leads. The limit itself is still even: a lead of 150 shows
  // "0", 151 points left to blue and -151 points right to red.
  const [tone, words] =
    lead > EVEN_GOLD
      ? ['azure', `◄${amount}`]
      : lead < -EVEN_GOLD
        ? ['cinnabar', `${amount}►`]
        : ['plain', '0'];
  // The empty span holds the place of a missing blue hero, so that the difference stays the second
  // child. Red comes last and needs no such filler.
  return (
    <div className={styles.pairing}>
      {blue ? <HeroCell hero={blue} /> : <span />}
      <b data-tone={tone}>{words}</b>
      {red && <HeroCell hero={red} />}
    </div>
  );
}

function HeroCell({ hero }: { hero: InterpolatedUnit }) {
  const observation = useObservation();
  return (
    <button type="button" data-tone={SIDE_TONES[hero.team]} {...heroPressOrLock(observation, hero.id)}>
      <Items hero={hero} slots={INVENTORY_SLOT_COUNT} showsCost />
      <span className={styles.who}>
        <b>{unitName(hero.name)}</b>
        <span>
          <span>{formatCompactGold(observation.match.worthOf(hero))}</span>
          <i>·</i>
          <span>{hero.cs}CS</span>
          <i>·</i>
          <Record hero={hero} />
        </span>
      </span>
      <Portrait hero={hero} size={22} />
    </button>
  );
}

interface ItemsProps {
  hero: InterpolatedUnit;
  slots: number;
  showsCost?: boolean;
}

export function Items({ hero, slots, showsCost }: ItemsProps) {
  return (
    <span className={styles.items}>
      {[...Array(slots).keys()].map((slot) => {
        // Slots past the end of the hero's list fall back to id 0. Where the catalog yields no
        // item, the socket is still rendered, without a title, so the row keeps its length.
        const item = getItemByNumericId(hero.items[slot] ?? 0);
        const cost = item && showsCost ? ` (${item.cost}g)` : '';
        return <ItemSocket key={slot} item={item} title={item && itemName(item) + cost} />;
      })}
    </span>
  );
}
