/*
 * Builds the start page of the player's own profile: a hero on show, the identity line, the
 * current season, and either the match figures with hero cards or a notice that matches are
 * missing. The parts receive the same model and read their values through `useOwnProfile`, so they
 * show one shared state. Rank, region and skin come from the account and selection stores instead.
 * Clicking a hero card changes the shared hero selection before the codex opens.
 */
import { useState } from 'react';
import { useAccount, useDisplayRank } from '#app/account/account-model';
import { HeroStage } from '#app/lobby/pictures/hero-stage.tsx';
import { selectHero, useSelections } from '#app/shell/selections-model';
import { openPanel } from '#app/shell/shell-model';
import layout from '#app/shell/window-layout.module.css';
import { getUiSkin } from '#catalog/heroes/hero-catalog';
import { SERVER_REGIONS } from '#shared/account/server-regions';
import { Card } from '#ui/controls/card.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Progress } from '#ui/marks/progress.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import { RankStars } from '#ui/rank/rank-stars.tsx';
import text from '#ui/theme/text.module.css';
import { MasteryAvatar, MasteryBadge } from './heroes-section.tsx';
import { MissingMatches } from './history/history-section.tsx';
import styles from './profile.module.css';
import { type HeroStanding, MAX_CREDIT_STARS, seasonOf } from './profile-figures';
import { Figures, Identity } from './profile-parts.tsx';
import { type SectionProps, useOwnProfile } from './use-own-profile';

/**
 * `lacksMatches` replaces just the figures and hero cards. Identity, season and showcase stay
 * visible because they can be drawn without any matches.
 */
export function HomeSection({ model }: SectionProps) {
  const { say } = useI18n();
  const { profile, totals, heroes, isMobile, lacksMatches } = useOwnProfile(model);
  // The loaded role decides the region. Until there is a role, the region of the account profile
  // stands in.
  const regionId = useAccount((account) => profile.role?.regionId ?? account.profile.regionId);
  // A region that is not in the table gives undefined, and the facts line then prints the bare id.
  const region = SERVER_REGIONS.find(({ id }) => id === regionId);
  // The credit text is padded to a fixed width with hollow stars, so 3 credit stars read ★★★☆☆.
  const facts = [
    region ? say(region.name, region.nameEn) : regionId,
    `${say('信誉', 'Credit')} ${'★'.repeat(totals.creditStars).padEnd(MAX_CREDIT_STARS, '☆')}`,
    `${say('获赞', 'Likes')} ${totals.likes}`,
  ];
  // `as const` keeps the entries as label and value pairs, the tuple type `Figures` asks for.
  // Otherwise they would widen to plain arrays. The labels also serve as React keys there, so they
  // must differ.
  const figures = [
    [say('场次', 'Games'), totals.games],
    [say('胜率', 'Win rate'), `${totals.winRate}%`],
    ['MVP', totals.mvps],
    [say('英雄', 'Heroes'), profile.ownedHeroes.length],
    [say('皮肤', 'Skins'), profile.skinCount],
  ] as const;
  return (
    <div className={styles.spread}>
      <Showcase model={model} />
      <div className={styles.about}>
        <Identity name={profile.name} looks={profile.looks}>
          <p className={layout.note}>{facts.join(' · ')}</p>
        </Identity>
        <Season model={model} />
        {lacksMatches ? (
          <MissingMatches model={model} />
        ) : (
          <>
            <Figures figures={figures} />
            <div className={styles.heroCards}>
              {heroes.map((standing) => (
                <HeroTile key={standing.hero.id} standing={standing} size={isMobile ? 38 : 44} />
              ))}
            </div>
          </>
        )}
      </div>
    </div>
  );
}

/**
 * Shows one hero as flat art or as a 3D model, with a switch between the two.
 */
function Showcase({ model }: SectionProps) {
  const { say } = useI18n();
  const { showcased, isMobile } = useOwnProfile(model);
  const { id: heroId, nameZh, nameEn } = showcased;
  // The device decides just the starting view. `useState` ignores its argument after the first
  // render, so a later change of `isMobile` does not override the player's choice.
  const [display, setDisplay] = useState(isMobile ? 'art' : 'model');
  // Follows the skin selected for this hero in the shared store, so a new selection changes the
  // stage too. `getUiSkin` also receives undefined when the map has no entry for the hero.
  const skinId = useSelections(({ skins }) => getUiSkin(heroId, skins.get(heroId)).id);
  const displays = [
    { value: 'art', label: say('立绘', 'Art') },
    { value: 'model', label: '3D' },
  ];
  return (
    <div className={styles.showcase}>
      <HeroStage {...{ heroId, skinId }} flat={display === 'art'} className={layout.fill} />
      <div className={layout.bar}>
        <b className={text.lettering}>{say(nameZh, nameEn)}</b>
        <Segmented
          label={say('展示', 'Display')}
          className={layout.end}
          options={displays}
          value={display}
          onChange={setDisplay}
        />
      </div>
    </div>
  );
}

/**
 * Shows the rank, its stars and the courage progress of the season.
 */
function Season({ model }: SectionProps) {
  const { say } = useI18n();
  const rank = useDisplayRank();
  // The rank comes from the account and the detail from the profile model, which may load later.
  // `seasonOf` fills the gaps until then.
  const { stars, maxStars, courage, courageCap, label } = seasonOf(
    rank,
    useOwnProfile(model).profile.rankDetail,
  );
  const courageName = say('勇者积分', 'Brave Points');
  // The bar stops at the cap while the text keeps the real number: 120 points with a cap of 100
  // fill the bar and read 120/100. Stars are hidden during placement, but a missing rank still
  // shows them.
  return (
    <div className={layout.bar}>
      <RankEmblem rank={rank} size={60} />
      <div className={layout.fill}>
        <div className={layout.wrap}>
          <b>{rankLabel(rank)}</b>
          {!rank?.placement && <RankStars {...{ stars, maxStars }} width={80} className={styles.stars} />}
          <span className={layout.note}>{label}</span>
        </div>
        <Progress label={courageName} value={Math.min(courage, courageCap)} max={courageCap}>
          {`${courageName} ${courage}/${courageCap}`}
        </Progress>
      </div>
    </div>
  );
}

function HeroTile({ standing, size }: { standing: HeroStanding; size: number }) {
  const { say } = useI18n();
  const { hero, level, games, winRate } = standing;
  // Selects the hero first, so the selection is already in place when the codex panel opens.
  const openCodex = () => {
    selectHero(hero.id);
    openPanel('hero_codex');
  };
  return (
    <Card onClick={openCodex}>
      <MasteryAvatar {...{ standing, size }} />
      <span className={layout.fill}>
        <span className={layout.bar}>
          <span className={text.oneLine}>{say(hero.nameZh, hero.nameEn)}</span>
          <MasteryBadge level={level} />
        </span>
        <span className={layout.note}>
          {say(`${games}场 · 胜率 ${winRate}%`, `${games}G · ${winRate}% WR`)}
        </span>
      </span>
    </Card>
  );
}
