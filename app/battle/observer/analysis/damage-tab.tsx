/*
 * Compares the heroes of a watched match by one figure at a time. A click on a tool passes the
 * metric's id to `choose`, and the tab reads the chosen metric from the observer state of the
 * battle store. Heroes whose figure is unknown are left out before the totals and bars are made.
 * HeroBars knows nothing of metrics, only rows, a largest value and a suffix.
 */
import { type DamageMetric, useBattle } from '#app/battle/battle-model';
import { formatCompactGold, SIDE_TONES, unitName } from '#app/battle/hud/hud-texts';
import { Gauge, HeroFace } from '#app/battle/hud/pieces.tsx';
import { choose, heroPress, useObservation } from '#app/battle/observer/observer-context';
import { Tool } from '#app/battle/observer/tool.tsx';
import { SIDES, type WatchedSide } from '#app/battle/observer/watched-match';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { say } from '#ui/language/i18n';
import styles from './analysis.module.css';

interface Metric {
  id: DamageMetric;
  zh: string;
  en: string;
  /**
   * Undefined means that the figure is unknown and removes the hero's row, whereas 0 keeps it.
   */
  of(hero: InterpolatedUnit): number | undefined;
}

/**
 * Missing damage and healing count as 0. Only the wards can stay undefined.
 */
const METRICS: readonly Metric[] = [
  { id: 'damage', zh: '对仙伤害', en: 'Damage', of: ({ damageToHeroes = 0 }) => damageToHeroes },
  { id: 'taken', zh: '承受伤害', en: 'Tanked', of: ({ damageTaken = 0 }) => damageTaken },
  { id: 'healing', zh: '回春治疗', en: 'Healing', of: ({ healingDone = 0 }) => healingDone },
  { id: 'wards', zh: '灵眼守卫', en: 'Wards', of: (hero) => hero.heroDetail?.wardCount },
];
/**
 * The smallest share of a bar that is drawn, so that a hero with 0 still has one.
 */
const LEAST_BAR = 0.02;

export function ObserverDamageTab() {
  const { roster, blue, red, orMore } = useObservation().match;
  const chosen = useBattle(({ observer }) => observer.damageMetric);
  // Each possible metric needs an entry in METRICS, because the result is used without a check.
  const metric = METRICS.find(({ id }) => id === chosen)!;
  // Ward counts are shown as exact, while other figures take the match's suffix.
  const suffix = metric.id === 'wards' ? '' : orMore;
  // The film of a player's match doesn't tell how many wards others have.
  const rowsOf = (heroes: readonly InterpolatedUnit[]): HeroBar[] =>
    heroes.flatMap((hero) => {
      const value = metric.of(hero);
      return value === undefined ? [] : { ...hero, value };
    });
  const total = ({ name, heroes }: WatchedSide) => {
    const rows = rowsOf(heroes);
    const sum = rows.reduce((before, { value }) => before + value, 0);
    // If no figure of a side is known, its name stands alone instead of beside a misleading 0.
    return rows.length > 0 ? `${name} ${formatCompactGold(sum)}${suffix}` : name;
  };
  return (
    <>
      <header className={styles.head}>
        <span>
          {METRICS.map((offered) => (
            <Tool
              key={offered.id}
              label={say(offered.zh, offered.en)}
              isOn={offered === metric}
              onClick={() => choose({ damageMetric: offered.id })}
            />
          ))}
        </span>
        <span>
          <b data-tone="jade">{total(blue)}</b>vs<b data-tone="cinnabar">{total(red)}</b>
        </span>
      </header>
      <HeroBars
        rows={rowsOf([...blue.heroes, ...red.heroes])}
        largest={Math.max(...rowsOf(roster).map(({ value }) => value))}
        suffix={suffix}
      />
    </>
  );
}

type HeroBar = Pick<InterpolatedUnit, 'id' | 'heroId' | 'name' | 'team' | 'alive'> & { value: number };

interface HeroBarsProps {
  rows: readonly HeroBar[];
  /**
   * The value that fills a bar. Both teams share it, so their bars can be compared.
   */
  largest: number;
  suffix?: string;
}

/** One column for each team, sorted by value. */
export function HeroBars({ rows, largest, suffix = '' }: HeroBarsProps) {
  const observation = useObservation();
  // Sorts a copy, so the caller's rows keep their order. Filtering by side afterwards keeps the
  // ranking within each column.
  const ranked = rows.toSorted((a, b) => b.value - a.value);
  // With a largest value of 2000, a hero with 500 gets a share of 0.25. If all have 0, the divisor
  // is 1 rather than 0, and each bar gets the least share.
  return (
    <div className={styles.columns}>
      {SIDES.map((side) => (
        <div key={side} data-tone={SIDE_TONES[side]}>
          {ranked
            .filter(({ team }) => team === side)
            .map(({ id, heroId, name, alive, value }) => (
              <button key={id} type="button" {...heroPress(observation, id)}>
                <HeroFace heroId={heroId} size={18} alive={alive} />
                <span>{unitName(name)}</span>
                <Gauge share={Math.max(LEAST_BAR, value / Math.max(1, largest))} />
                <b>{formatCompactGold(value) + suffix}</b>
              </button>
            ))}
        </div>
      ))}
    </div>
  );
}
