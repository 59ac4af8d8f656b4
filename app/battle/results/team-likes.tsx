/*
 * Shows a card for each row of `showcaseOrder` and lets the player like teammates one by one or
 * together. Likes are sent through the model and come back as `likedIds` and `praisedAll`, from
 * which the cards, the count and the button for everyone take their state; nothing is stored here.
 * The ways onward lead to the personal stage.
 */
import { heroName, playerOf } from '#app/battle/hud/hud-texts';
import { type MatchResultRow, percentOf, sumOf } from '#app/battle/results/match-rows';
import type { ResultView } from '#app/battle/results/result-view';
import { DESKTOP_ART } from '#app/battle/results/result-words';
import {
  Award,
  CardArt,
  LikeSign,
  PlayerName,
  Titles,
  titledHeroName,
} from '#app/battle/results/row-marks.tsx';
import { StageFrame } from '#app/battle/results/stage-frame.tsx';
import { Button } from '#ui/controls/button.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { CornerFrame } from '#ui/ornaments/corners.tsx';
import { OrnamentDivider } from '#ui/ornaments/plaques.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import styles from './honours.module.css';

export function TeamLikes(view: ResultView) {
  const {
    victory,
    isDesktop,
    blueKills,
    redKills,
    duration,
    teammates,
    showcaseOrder,
    praisedAll,
    likedIds,
    model,
    say,
    word,
  } = view;
  // Counts teammates who are liked, not the size of `likedIds`. An id of somebody else in that set
  // therefore can't push the badge beyond its total, as in 5/4.
  const liked = teammates.filter(({ unitId }) => likedIds.has(unitId)).length;
  const heading = (
    <>
      {isDesktop && <Picture src={`${DESKTOP_ART}/medal_${victory ? 'victory' : 'defeat'}_seal.webp`} />}
      <div>
        <h1 className={text.lettering}>{word(victory ? 'teamWon' : 'teamLost')}</h1>
        {isDesktop && (
          <p className={text.soft}>
            {say('执剑共赴穹沙冲突，点击玉印为并肩道友授以赞誉', 'Honor the allies who fought beside you')}
          </p>
        )}
      </div>
      <Badge>{`${blueKills} : ${redKills}${isDesktop ? ` | ${duration}` : ''}`}</Badge>
    </>
  );
  // The button for everyone is left out without teammates and disabled once `praisedAll` is set.
  // The badge with the count is for desktop; touch layouts show the likes on the cards alone.
  const footer = (
    <>
      {isDesktop && (
        <Badge tone="gold">
          <LikeSign isDesktop />
          {say(`已赞誉 ${liked} / ${teammates.length} 位道友`, `Honored ${liked}/${teammates.length}`)}
        </Badge>
      )}
      {/* Bots have no profile. */}
      <p className={styles.hint}>{teammates.some(playerOf) && word('likeHint')}</p>
      {teammates.length > 0 && (
        <Button variant="jade" disabled={praisedAll} onClick={() => model.onPraiseAll(teammates)}>
          {word(praisedAll ? 'allLiked' : 'likeAll')}
        </Button>
      )}
      <Button variant="gold" onClick={() => model.setStage('personal')}>
        {word('continue')}
      </Button>
    </>
  );
  // Touch layouts get no motes here, while the frame accepts 0 and draws none.
  const motes = isDesktop ? (victory ? 12 : 6) : 0;
  return (
    <StageFrame {...{ view, heading, footer, motes }} forward={{ label: word('toPersonal'), to: 'personal' }}>
      <ul className={styles.cards}>
        {showcaseOrder.map((row) => (
          <ShowcaseCard key={row.unitId} row={row} view={view} />
        ))}
      </ul>
    </StageFrame>
  );
}

/**
 * Draws one card, with figures measured against the viewer's team. The player's own card has a
 * "you" mark in the place of the like button, so nobody can like themselves here.
 */
function ShowcaseCard({ row, view }: { row: MatchResultRow; view: ResultView }) {
  const { isDesktop, selfRow, viewerRows, likedIds, model, say, word } = view;
  const { kills, deaths, assists } = row;
  // This compares the objects and not their ids, so `showcaseOrder` has to contain the very object
  // that `selfRow` refers to. A copy of it would turn the player's own card into a teammate's,
  // with a like button.
  const isOwn = row === selfRow;
  const isLiked = likedIds.has(row.unitId);
  // The share is taken from the team's damage to heroes, not from that of the match: 12000 out of
  // 40000 is 30%.
  const damageShare = percentOf(row.heroDamage, sumOf(viewerRows, 'heroDamage'));
  // The part of the team's kills in which this player had a hand. With 4 kills and 8 assists out
  // of 20 team kills it is 60%. One kill can count for several players, so the cards may add up to
  // more than 100%.
  const participation = percentOf(kills + assists, sumOf(viewerRows, 'kills'));
  // Two titles at most fit on a card; later ones in `accolades` are cut. The rating has one
  // decimal even when it is whole, as in "8.0 · 4/2/8".
  return (
    <li className={styles.card} data-own={isOwn} data-tone={isOwn ? 'gold' : 'jade'}>
      <CardArt heroId={row.heroId} className={styles.art} />
      {isDesktop && <CornerFrame tone={isOwn ? 'gold' : 'jade'} />}
      <div className={styles.awards}>
        <Award row={row} isDesktop={isDesktop} label={word(row.isMvp ? 'mvp' : 'svp')} />
        <p>
          <Titles titles={row.accolades.slice(0, 2)} />
        </p>
      </div>
      <Badge tone="gold">{`${row.rating.toFixed(1)} ${isDesktop ? '|' : '·'} ${kills}/${deaths}/${assists}`}</Badge>
      <PlayerName row={row} />
      <p className={classNames(styles.hero, text.oneLine)}>
        {isDesktop ? titledHeroName(row.heroId) : heroName(row.heroId)}
      </p>
      {isDesktop && (
        <>
          <p
            className={text.soft}
          >{`${say('输出', 'DMG')} ${damageShare}% · ${say('参团', 'KP')} ${participation}%`}</p>
          <OrnamentDivider />
        </>
      )}
      {isOwn ? (
        <p className={styles.you}>{word('you')}</p>
      ) : (
        <Button
          size="small"
          variant={isLiked ? 'gold' : 'ink'}
          aria-pressed={isLiked}
          onClick={() => model.onLike(row)}
        >
          <LikeSign isDesktop={isDesktop} />
          {word(isLiked ? 'liked' : 'like')}
        </Button>
      )}
    </li>
  );
}
