/*
 * Provides the hero tiles at the screen's edges and the small parts they are built from.
 * `HeroRail` picks a full or a compact tile for each hero of a side, and both combine `Portrait`
 * and `Bars` with the state of the ultimate. Other views reuse the parts, so a change to `Bars`,
 * `Record`, `Spells` or `Cooling` shows there too. Pressing a tile is handled by the props from
 * `heroPressOrLock`.
 */
import type { ComponentProps, ReactNode } from 'react';
import { formatCompactGold, SIDE_TONES, spellWords, unitName } from '#app/battle/hud/hud-texts';
import { Gauge, HeroFace, shareOf } from '#app/battle/hud/pieces.tsx';
import { heroPressOrLock, useObservation } from '#app/battle/observer/observer-context';
import { spellsOf, ultimateOf } from '#app/battle/observer/watched-match';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { SpellIcon } from '#ui/icons/layered-icons.tsx';
import { say } from '#ui/language/i18n';
import styles from './hero-tiles.module.css';

interface OfHero {
  hero: InterpolatedUnit;
}

/**
 * The digit shown for a hero is found by position: the second red hero gets "7". Past the fifth,
 * `charAt` returns an empty string, and the tile leaves out both the key badge and the bracketed
 * hint.
 */
const DIGITS = { blue: '12345', red: '67890' };

/** The heroes of one team at the edge of the screen. */
export function HeroRail({ side, isCompact }: { side: PlayTeam; isCompact: boolean }) {
  const { heroes } = useObservation().match[side];
  return (
    <div className={styles.rail} data-side={side} data-tone={SIDE_TONES[side]}>
      {heroes.map((hero, index) =>
        isCompact ? (
          <ObserverMiniTile key={hero.id} hero={hero} />
        ) : (
          <ObserverRailTile key={hero.id} hero={hero} digit={DIGITS[side].charAt(index)} />
        ),
      )}
    </div>
  );
}

function ObserverRailTile({ hero, digit }: OfHero & { digit: string }) {
  const name = unitName(hero.name);
  const { state, seconds } = ultimateOf(hero);
  // Picks the badge and its tooltip by state. The whole table is built on each render, so the
  // entry for `cooling` is evaluated in other states too and must cope with any `seconds`.
  const [badge, hint] = {
    ready: ['R', say('绝学就绪', 'Ultimate Ready')],
    cooling: [String(seconds), `R CD: ${seconds}s`],
    unknown: ['R', say('绝学冷却未知', 'Ultimate cooldown unknown')],
    unlearned: ['·', say('未悟绝学', 'Ult Unlearned')],
  }[state];
  const observation = useObservation();
  // The gold frame depends on object identity, so `focused` must be the very object from the
  // team's `heroes`, not a copy.
  return (
    <button
      type="button"
      className={styles.tile}
      title={`${digit && `[${digit}] `}${name} · ${say('单击聚焦 / 双击锁人视角', 'Click Focus / Double-Click Lock POV')}`}
      data-unseen={!hero.visible}
      data-recalling={hero.channelKind === 'recall'}
      {...heroPressOrLock(observation, hero.id)}
    >
      <span className={styles.spells}>
        <Spells hero={hero} coolingFromSec={0.2} />
      </span>
      <Portrait hero={hero} size={38} frame={observation.match.focused === hero ? 'gold' : undefined}>
        {digit && <kbd>{digit}</kbd>}
        <b className={styles.ultimate} data-state={state} title={hint}>
          {badge}
        </b>
      </Portrait>
      <span className={styles.facts}>
        <span>
          <b>{name}</b>
          <span>{hero.cs}</span>
        </span>
        <Bars hero={hero} />
        <span>
          <Record hero={hero} />
          <span className={styles.gold}>{formatCompactGold(observation.match.worthOf(hero))}</span>
        </span>
      </span>
    </button>
  );
}

/**
 * Lacks room for names and numbers, so the score moves to the tooltip and the ultimate shrinks to
 * a mark coloured through `data-state`.
 */
function ObserverMiniTile({ hero }: OfHero) {
  return (
    <button
      type="button"
      className={styles.mini}
      title={`${unitName(hero.name)} (${hero.kills}/${hero.deaths}/${hero.assists})`}
      data-unseen={!hero.visible}
      {...heroPressOrLock(useObservation(), hero.id)}
    >
      <Portrait hero={hero} size={32}>
        <i className={styles.ultimate} data-state={ultimateOf(hero).state} />
      </Portrait>
      <Bars hero={hero} />
    </button>
  );
}

export function Portrait({
  hero: { heroId, level, alive, respawnSec },
  ...face
}: OfHero & Pick<ComponentProps<typeof HeroFace>, 'size' | 'isRound' | 'frame' | 'children'>) {
  // Rounding up keeps the respawn counter from reaching 0 early: 3.2 s shows 4, and 0.4 s still
  // shows 1.
  return <HeroFace {...{ heroId, level, alive }} respawnSec={Math.ceil(respawnSec)} {...face} />;
}

/** Bars for health with shields and for the resource. With `inFigures`, the amounts are written on them. */
export function Bars({ hero, inFigures }: OfHero & { inFigures?: boolean }) {
  const { hp, maxHp, mp, maxMp, shield, resourceType } = hero;
  // Yields no text unless `inFigures` is set; the gauges are then drawn bare. Otherwise 512.6 of
  // 1000 reads "513 / 1000".
  const figures = (part: number, whole: number) => inFigures && `${Math.round(part)} / ${Math.round(whole)}`;
  // The shield is measured against `maxHp`, like the health it extends, so both have the same
  // scale. Heroes whose `maxMp` is 0 get no second bar, and a resource other than energy is drawn
  // as mana.
  return (
    <span className={styles.bars} data-figures={inFigures}>
      <Gauge share={shareOf(hp, maxHp)} extra={shareOf(shield, maxHp)}>
        {figures(hp, maxHp)}
      </Gauge>
      {maxMp > 0 && (
        <Gauge share={shareOf(mp, maxMp)} kind={resourceType === 'energy' ? 'energy' : 'mana'}>
          {figures(mp, maxMp)}
        </Gauge>
      )}
    </span>
  );
}

export function Record({ hero: { kills, deaths, assists } }: OfHero) {
  return (
    <span>
      {kills}/<span className={styles.deaths}>{deaths}</span>/{assists}
    </span>
  );
}

/**
 * The caller sets the limit below which a spell counts as ready. With 0.2, a remaining 0.15 s
 * leaves the icon bright, while 0.3 s darkens it and shows "1".
 */
export function Spells({ hero, coolingFromSec }: OfHero & { coolingFromSec: number }) {
  return spellsOf(hero).map(({ id, cooldownSec }) => (
    <Cooling
      key={id}
      title={spellWords(id).name}
      left={cooldownSec > coolingFromSec ? String(Math.ceil(cooldownSec)) : undefined}
    >
      <SpellIcon spellId={id} />
    </Cooling>
  ));
}

/** An icon that is darkened while it shows the remaining seconds. Its size is set by `--socket`. */
export function Cooling(props: { left: string | undefined; title?: string; children: ReactNode }) {
  // Undefined alone means ready. An empty string still darkens the icon but writes no number,
  // which the focus tab uses for unlearned skills.
  return (
    <span className={styles.cooling} title={props.title} data-grey={props.left !== undefined}>
      {props.children}
      <b>{props.left}</b>
    </span>
  );
}
