/*
 * Shows one hero in depth, beneath a header with clickable faces of both teams and a button that
 * locks the point of view. The focused hero comes from the match that `useObservation` supplies,
 * and the gold figure from its `worthOf`. Skills and statistics depend on `heroDetail`: where it
 * is missing, ranks are left out and the statistics are estimated from what the scoreboard tells.
 * Portrait, bars, spells and item sockets are borrowed from the tiles and the team tab.
 */
import { estimateScoreboardStats, exactStats } from '#app/battle/hud/hero-estimates';
import { formatCompactGold, heroName, SIDE_TONES, unitName } from '#app/battle/hud/hud-texts';
import { Coins, HeroFace } from '#app/battle/hud/pieces.tsx';
import { Items } from '#app/battle/observer/analysis/team-tab.tsx';
import { Bars, Cooling, Portrait, Record, Spells } from '#app/battle/observer/hero-tiles.tsx';
import { focusHero, heroPress, useObservation } from '#app/battle/observer/observer-context';
import { Tool } from '#app/battle/observer/tool.tsx';
import { SKILL_KEYS } from '#core/model/basics';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import { INVENTORY_SLOT_COUNT } from '#core/model/items';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { SkillIcon } from '#ui/icons/layered-icons.tsx';
import { say } from '#ui/language/i18n';
import styles from './analysis.module.css';

/** Detailed data about the hero in focus. */
export function ObserverFocusTab() {
  const observation = useObservation();
  const { focused: hero, blue, red, orMore } = observation.match;
  // Without a focused hero the tab stays empty. The hook is called before this return, so the
  // order of hooks is the same in both cases.
  if (!hero) return null;
  // Called directly by `map` for both teams, not mounted as a component, so it must not use hooks
  // itself; `heroPress` therefore gets the observation from outside.
  const face = ({ id, heroId, name, team, alive }: InterpolatedUnit) => (
    <button
      key={id}
      type="button"
      title={unitName(name)}
      data-tone={SIDE_TONES[team]}
      {...heroPress(observation, id)}
    >
      <HeroFace heroId={heroId} size={22} alive={alive} isRound />
    </button>
  );
  return (
    <>
      <header className={styles.head}>
        <span className={styles.faces}>
          {blue.heroes.map(face)}VS{red.heroes.map(face)}
        </span>
        <Tool
          glyph="lock"
          label={say('锁定第一视角 (F)', 'Lock POV (F)')}
          onClick={() => focusHero(observation.session, hero.id, true)}
        />
      </header>
      <div className={styles.focus} data-tone={SIDE_TONES[hero.team]}>
        <Portrait hero={hero} size={64} isRound frame="legendary" />
        <div className={styles.identity}>
          <h3>{unitName(hero.name)}</h3>
          <p>
            {heroName(hero.heroId)} · <Record hero={hero} /> · {hero.cs}CS
          </p>
          <Bars hero={hero} inFigures />
        </div>
        <div className={styles.kit}>
          <div>
            <Skills hero={hero} />
            <Spells hero={hero} coolingFromSec={0.1} />
          </div>
          <div>
            <Items hero={hero} slots={INVENTORY_SLOT_COUNT + 1} />
            <Coins>{formatCompactGold(observation.match.worthOf(hero))}</Coins>
          </div>
        </div>
        <dl className={styles.stats}>
          {statsOf(hero, orMore).map(([label, value]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      </div>
    </>
  );
}

/** The film of a player's match doesn't tell the ranks and cooldowns of others. */
function Skills({ hero: { heroId, heroDetail } }: { hero: InterpolatedUnit }) {
  // The position of a key is also the index into `skillLevels` and `cooldownsSec`, so these must
  // share the order of `SKILL_KEYS`.
  return SKILL_KEYS.map((key, slot) => {
    // Stays undefined without `heroDetail`, which drops the "Lv" text below. A slot missing from
    // known details counts as rank 0, not learned.
    const rank = heroDetail && (heroDetail.skillLevels[slot] ?? 0);
    const seconds = heroDetail?.cooldownsSec[slot] ?? 0;
    // Long cooldowns are rounded up to whole seconds, short ones keep a decimal: 12.3 gives "13",
    // 4.2 gives "4.2".
    const left = seconds >= 10 ? String(Math.ceil(seconds)) : seconds.toFixed(1);
    // An unlearned skill passes an empty string, which darkens the icon without a number.
    // Undefined leaves it bright, also when the rank is unknown.
    return (
      <span key={key} className={styles.skill}>
        <Cooling left={seconds > 0.1 ? left : rank === 0 ? '' : undefined}>
          <SkillIcon heroId={heroId ?? DEFAULT_HERO_ID} slot={key} />
        </Cooling>
        {key}
        {rank !== undefined && ` Lv${rank}`}
      </span>
    );
  });
}

/**
 * The labels serve as React keys in the list above, so they must differ from each other in both
 * languages. `orMore` is appended to the damage alone.
 */
function statsOf(hero: InterpolatedUnit, orMore: string): [label: string, value: string | number][] {
  const { heroDetail, damageToHeroes = 0 } = hero;
  const stats = heroDetail ? exactStats(heroDetail) : estimateScoreboardStats(hero);
  const { ad, ap, as, armor, mr, ms, critPct, cdrPct } = stats;
  return [
    [say('物攻', 'AD'), ad],
    [say('法强', 'AP'), ap],
    [say('攻速', 'AS'), as.toFixed(2)],
    [say('护甲', 'ARM'), armor],
    [say('魔抗', 'MR'), mr],
    [say('移速', 'MS'), ms],
    [say('暴击', 'CRIT'), `${critPct}%`],
    [say('急速', 'AH'), cdrPct],
    [say('伤害', 'DMG'), formatCompactGold(damageToHeroes) + orMore],
  ];
}
