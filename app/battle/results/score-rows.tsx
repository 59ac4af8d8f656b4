/*
 * Draws a player's line in the two tabs of the scorecard: ScoreRow for the match score with items
 * and actions, DataRow for damage and gold as bars. Both take a row and the whole results view,
 * from which they get the layout, the wording and the other players to compare with. Likes and
 * reports go to the model in the view, and the marks come back through its state.
 */
import { formatThousandsK } from '#app/battle/hud/hud-texts';
import { GOLD_RATING, type MatchResultRow, percentOf, sumOf } from '#app/battle/results/match-rows';
import type { ResultView } from '#app/battle/results/result-view';
import { Award, LikeSign, PlayerName, playedHero } from '#app/battle/results/row-marks.tsx';
import { ITEM_DEFS_BY_ID } from '#core/catalogs/item-catalog';
import { BAG_SLOTS } from '#core/model/items';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { MedalIcon } from '#ui/icons/icons.tsx';
import { ItemIcon } from '#ui/icons/layered-icons.tsx';
import { formatNumber } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { itemName } from '#ui/language/item-name';
import { Badge } from '#ui/marks/badge.tsx';
import { RibbonLabel } from '#ui/ornaments/plaques.tsx';
import styles from './scorecard.module.css';

interface RowProps {
  row: MatchResultRow;
  view: ResultView;
}

/**
 * The order is the order on screen. Each name is used twice, as a numeric field of the row and as
 * a key of the layout's wording, so a new figure needs both.
 */
const DESKTOP_BARS = ['heroDamage', 'damageTaken', 'buildingDamage', 'gold'] as const;
/**
 * The touch layout leaves out the damage to buildings.
 */
const TOUCH_BARS = ['heroDamage', 'damageTaken', 'gold'] as const;

export function ScoreRow({ row, view }: RowProps) {
  const { isDesktop, word } = view;
  // On desktops, the level is shown on the portrait.
  const hero = [!isDesktop && `Lv.${row.level}`, playedHero(row)].filter(Boolean).join(' ');
  // For a practice dummy on a desktop the hero text is empty and gets filtered out below, so no
  // separator is left at the start. The non-breaking spaces keep a label with its number and each
  // dot with the text before it.
  const about = [hero, `${formatNumber(row.gold)}g`, `${word('cs')}\u00a0${row.cs}`];
  return (
    <li className={styles.row} data-own={row.isMe}>
      <Face row={row} view={view} />
      <div className={styles.who}>
        <p>
          <PlayerName row={row} />
          <Award row={row} isDesktop={isDesktop} />
          {row.rating >= GOLD_RATING && !row.isMvp && <GoldBadge view={view} />}
        </p>
        <small>{about.filter(Boolean).join('\u00a0· ')}</small>
      </div>
      <div className={styles.items}>
        {BAG_SLOTS.map((slot) => {
          // A slot without a known item still gets its cell, only without picture and title, so
          // the later items keep their places.
          const item = ITEM_DEFS_BY_ID.get(row.itemIds[slot] ?? '');
          return (
            <i key={slot} title={item && itemName(item)}>
              {item && <ItemIcon itemId={item.id} category={item.category} />}
            </i>
          );
        })}
      </div>
      {isDesktop && (
        <div className={styles.damage}>
          <Bar row={row} view={view} figure="heroDamage" floor={6} />
        </div>
      )}
      <span className={styles.kda}>{`${row.kills}/${row.deaths}/${row.assists}`}</span>
      <b className={styles.score} data-best={row.isMvp}>
        {row.rating.toFixed(1)}
      </b>
      {!view.isWatched && <Acts row={row} view={view} />}
    </li>
  );
}

/**
 * An MVP doesn't get this, however high the rating, because the award already stands there. An SVP
 * with a high enough rating shows both.
 */
function GoldBadge({ view: { isDesktop, word } }: Pick<RowProps, 'view'>) {
  if (isDesktop) return <RibbonLabel label={word('goldBadge')} variant="jade" size="xs" />;
  return (
    <Badge tone="jade">
      <MedalIcon kind="gold" size={16} />
      {word('goldBadge')}
    </Badge>
  );
}

export function DataRow({ row, view }: RowProps) {
  const { isDesktop, word } = view;
  // The share is measured against the player's own team: 12000 of the team's 40000 damage is 30.
  // The bars below compare with both teams instead, so a full bar doesn't mean a share of 100.
  const share = percentOf(
    row.heroDamage,
    sumOf(row.team === 'blue' ? view.blueRows : view.redRows, 'heroDamage'),
  );
  return (
    <li className={styles.row} data-own={row.isMe}>
      <Face row={row} view={view} />
      <div className={styles.who}>
        <p>
          <PlayerName row={row} />
        </p>
        <small>
          {[isDesktop && say(playedHero(row), ''), `${share}${word('share')}`].filter(Boolean).join(' · ')}
        </small>
      </div>
      {(isDesktop ? DESKTOP_BARS : TOUCH_BARS).map((figure) => (
        <Bar key={figure} row={row} view={view} figure={figure} label={word(figure)} floor={5} />
      ))}
    </li>
  );
}

function Face({ row, view: { isDesktop, scoreSubTab } }: RowProps) {
  const { heroId, team, isMe } = row;
  // The data tab on touch screens uses a smaller square portrait without the gold frame for the
  // player's own row.
  if (!isDesktop && scoreSubTab === 'data')
    return <HeroAvatar heroId={heroId} size={30} frame={team} shape="square" />;
  // The level is passed on for desktops only, since the touch layout already writes it beside the
  // hero's name.
  return (
    <span className={styles.face} data-level={isDesktop ? row.level : undefined}>
      <HeroAvatar heroId={heroId} size={isDesktop ? 40 : 38} frame={isMe ? 'gold' : team} />
    </span>
  );
}

function Bar({
  row,
  view,
  figure,
  label,
  floor,
}: RowProps & { figure: (typeof DESKTOP_BARS)[number]; label?: string; floor: number }) {
  // The longest bar belongs to the best player of the match in this figure, whichever team that
  // is. The floor keeps small values visible: with 20000 as the largest, 400 would be 2 percent,
  // but is drawn as 5 where the floor is 5. The printed number isn't affected.
  const largest = Math.max(...view.enrichedPlayers.map((other) => other[figure]));
  return (
    <span className={styles.bar} data-figure={figure}>
      <small>{label}</small>
      {formatThousandsK(row[figure])}
      <i style={{ backgroundSize: `${Math.max(floor, percentOf(row[figure], largest))}%` }} />
    </span>
  );
}

function Acts({ row, view: { isDesktop, likedIds, reportedIds, model, say, word } }: RowProps) {
  // Nobody can like or report themselves, so the player's own row gets a label in place of the
  // buttons.
  if (row.isMe)
    return (
      <span className={styles.acts}>
        {isDesktop ? (
          <RibbonLabel label={say('我', 'ME')} variant="gold" size="xs" />
        ) : (
          <Badge tone="gold">{say('我', 'ME')}</Badge>
        )}
      </span>
    );
  // The mark is a case number, or OK or LOCAL if there is none. Its presence changes the label and
  // disables the button, so a player is reported once per results screen. A failed report leaves
  // no mark and can be tried again.
  const mark = reportedIds.get(row.unitId);
  const reportLabel = mark
    ? say(`已向天衡司举报 (${mark})`, isDesktop ? 'Reported' : 'Reported to Tribunal')
    : say('天衡司举报违规', 'Report to Tianheng Tribunal');
  // A like can't be taken back: the model ignores a click on a row that is already liked. Bots can
  // be liked but not reported.
  return (
    <span className={styles.acts}>
      <Button
        variant="quiet"
        size="small"
        title={word('likePlayer')}
        aria-label={word('likePlayer')}
        aria-pressed={likedIds.has(row.unitId)}
        onClick={() => model.onLike(row)}
      >
        <LikeSign isDesktop={isDesktop} />
      </Button>
      {!row.isBot && (
        <IconButton
          glyph="tribunal"
          label={reportLabel}
          disabled={mark !== undefined}
          onClick={() => model.setReportTarget(row)}
        />
      )}
    </span>
  );
}
