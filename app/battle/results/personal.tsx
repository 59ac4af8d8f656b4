/*
 * Shows the player's own match as one stage of the results: the hero, the rating with its score
 * and payouts, three medals, and the growth of mastery and brave points. Personal takes the
 * player's row and the shared view and hands them to the panels, which derive their figures from
 * these. Only Growth also reads the account itself, for the mastery reached so far. The buttons
 * change the stage in the model, and the screen then replaces this component.
 */
import { useAccount } from '#app/account/account-model';
import { formatThousandsK, heroName } from '#app/battle/hud/hud-texts';
import { Earned } from '#app/battle/results/earned.tsx';
import type { MatchResultRow } from '#app/battle/results/match-rows';
import { RankChange } from '#app/battle/results/rank-change.tsx';
import type { ResultView } from '#app/battle/results/result-view';
import { CardArt, PlayerName, Titles, titledHeroName } from '#app/battle/results/row-marks.tsx';
import { StageFrame } from '#app/battle/results/stage-frame.tsx';
import { resolveUiHeroId } from '#catalog/heroes/hero-catalog';
import { MASTERY_LEVEL_POINTS } from '#shared/economy/progression';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { Icon, MedalIcon } from '#ui/icons/icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { RatingMedallion } from '#ui/ornaments/rating-medallion.tsx';
import text from '#ui/theme/text.module.css';
import styles from './honours.module.css';

export function Personal(view: ResultView) {
  const { selfRow, videoBonus, isDesktop, model } = view;
  // Without a row for the player, unpaidFor is undefined, so the bonus is still offered if the
  // view has one.
  const footer = (
    <>
      {/* Matches that pay nothing have no bonus either. */}
      <div className={styles.bonus}>{!selfRow?.unpaidFor && videoBonus}</div>
      <Button data-way-back="" onClick={() => model.setStage('team_likes')}>
        {say('上一步', 'Back')}
      </Button>
      <Button variant="gold" onClick={() => model.setStage('scorecard')}>
        {say('点击继续 · 完整战绩', 'Continue to Scorecard')}
      </Button>
    </>
  );
  // False on touch screens, where the frame gets no heading.
  const heading = isDesktop && <h1 className={text.lettering}>{say('个人修为', 'Your Match')}</h1>;
  // The frame, with its ways back and forward, is rendered even without a row, so that the player
  // can't get stuck on an empty stage.
  return (
    <StageFrame
      {...{ view, heading, footer }}
      forward={{ label: say('查看完整战绩', 'Full Scorecard'), to: 'scorecard' }}
    >
      {selfRow && (
        <div className={styles.personal}>
          <HeroPanel row={selfRow} />
          <div className={styles.sheet}>
            <Rating row={selfRow} view={view} />
            <Medals row={selfRow} />
            <Growth row={selfRow} view={view} />
            <Earned {...view} />
          </div>
        </div>
      )}
    </StageFrame>
  );
}

function HeroPanel({ row }: { row: MatchResultRow }) {
  // If a row had both awards, the medal for the MVP would be shown.
  return (
    <div className={styles.heroPanel}>
      <CardArt heroId={row.heroId} className={styles.art} />
      <div className={styles.line}>
        <HeroAvatar heroId={row.heroId} size={44} frame="gold" shape="square" active />
        <div className={styles.stack}>
          <PlayerName row={row} />
          <span className={text.soft}>{titledHeroName(row.heroId)}</span>
        </div>
        {(row.isMvp || row.isSvp) && <MedalIcon kind={row.isMvp ? 'mvp' : 'svp'} size={44} />}
      </div>
      <div className={styles.line}>
        <Titles titles={row.accolades} />
      </div>
    </div>
  );
}

function Rating({ row, view }: { row: MatchResultRow; view: ResultView }) {
  const { rating, kills, deaths, assists, cs, gold } = row;
  // Payouts are texts made by gainText from the view, whereas the score comes from the row.
  const { victory, isDesktop, spiritStonePayout, jadePayout, gainText } = view;
  const label = say('综合评分', 'MATCH RATING');
  // Counts at least one death to avoid a division by zero: 5 / 0 / 4 gives 9.0, and 5 / 2 / 4
  // gives 4.5.
  const ratio = ((kills + assists) / Math.max(1, deaths)).toFixed(1);
  return (
    <div className={styles.rating}>
      {isDesktop ? (
        <RatingMedallion {...{ rating, victory, label }} />
      ) : (
        <p className={styles.stack}>
          <span className={text.faint}>{label}</span>
          <strong>{rating.toFixed(1)}</strong>
        </p>
      )}
      <p className={styles.stack}>
        <strong>{`${kills} / ${deaths} / ${assists}`}</strong>
        <span
          className={text.soft}
        >{`KDA ${ratio} · ${say('补刀', 'CS')} ${cs} · ${formatNumber(gold)}g`}</span>
      </p>
      <p className={styles.earnings}>
        <span className={styles.line}>
          <Icon folder="ui" name="currency_spirit_stone" size={20} alt={say('金币', 'Gold')} />
          {gainText(spiritStonePayout)}
        </span>
        <span className={styles.line}>
          <Icon folder="ui" name="currency_jade" size={20} alt={say('钻石', 'Diamonds')} />
          {gainText(jadePayout)}
        </span>
      </p>
      <Badge tone={victory ? 'gold' : 'cinnabar'}>{victory ? say('凯旋', 'WIN') : say('惜败', 'LOSS')}</Badge>
    </div>
  );
}

/**
 * Each medal is either gold or silver, so a weak match still shows three. For 6 kills and 3
 * assists, the 9 takedowns miss the limit of 10 and give silver for the team, but the kills alone
 * give gold for combat.
 */
function Medals({ row: { rating, kills, assists, cs, heroDamage } }: { row: MatchResultRow }) {
  const damage = formatThousandsK(heroDamage);
  const takedowns = kills + assists;
  // The limit of 11.2 is separate from GOLD_RATING: a rating of 11.3 earns gold here, but not the
  // golden title in mvpTitlesFor. The damage may be an estimate, and "as const" keeps the type of
  // each position for the destructuring below.
  const medals = [
    [say('分路表现', 'Lane Impact'), rating >= 11.2, say(`补刀 ${cs}`, `${cs} CS`)],
    [say('团队贡献', 'Team Synergy'), takedowns >= 10, say(`参团 ${takedowns}`, `KP ${takedowns}`)],
    [
      say('战斗操作', 'Combat Skill'),
      kills >= 6 || heroDamage >= 18_000,
      say(`伤害 ${damage}`, `${damage} DMG`),
    ],
  ] as const;
  return (
    <ul className={styles.tiles}>
      {medals.map(([title, isGold, figure]) => (
        <li key={title} className={styles.medal}>
          <MedalIcon kind={isGold ? 'gold' : 'silver'} size={40} />
          <b>{title}</b>
          <span
            className={text.faint}
          >{`${isGold ? say('金牌评价', 'Gold') : say('银牌评价', 'Silver')} · ${figure}`}</span>
        </li>
      ))}
    </ul>
  );
}

function Growth({ row: { heroId }, view }: { row: MatchResultRow; view: ResultView }) {
  const { isDesktop, masteryGain, bravePointsGain, gainText, rank } = view;
  // Both ids are resolved, so that different ids of one hero match. A hero missing from topHeroes,
  // or an account without a summary, gives undefined and thereby an empty bar.
  const mastery = useAccount(({ profile }) =>
    profile.masterySummary?.topHeroes.find(
      (hero) => resolveUiHeroId(hero.heroId) === resolveUiHeroId(heroId),
    ),
  );
  // Without a rank, the meter shows 0/100.
  const { courage = 0, courageCap = 100 } = rank ?? {};
  // The figure for brave points is the gain if there is one, and otherwise the total, while the
  // bar shows the total in both cases. With 40 of 100, a gain of 12 reads "+12" and no gain reads
  // "40/100", both with a bar of 0.4.
  const meters = [
    {
      label: heroName(heroId) + say('熟练度', ' Mastery'),
      figure: gainText(masteryGain),
      // Full at the highest level.
      share: (mastery?.masteryPoints ?? 0) / MASTERY_LEVEL_POINTS.at(-1)!,
    },
    {
      label: say('勇者积分', 'Brave Points'),
      figure: bravePointsGain > 0 ? `+${bravePointsGain}` : `${courage}/${courageCap}`,
      share: courage / Math.max(1, courageCap),
    },
  ];
  // Shares can exceed 1, for example if the points go beyond the last mastery level, and are
  // therefore capped for the bar. The change of rank is added on desktops only.
  return (
    <ul className={styles.tiles}>
      {meters.map(({ label, figure, share }) => (
        <li key={label} className={styles.meter}>
          <span className={text.oneLine}>{label}</span>
          <b>{figure}</b>
          <Progress label={label} value={Math.min(1, share)} tone="jade" />
        </li>
      ))}
      {isDesktop && (
        <li className={styles.rank}>
          <RankChange {...view} />
        </li>
      )}
    </ul>
  );
}
