/*
 * Draws the player's standing and the window that explains the ranks. The card gets its figures
 * from the shared rules and its tooltips from the ladder guide, and the rules tab of the window
 * shows the same guide in full, so both give the same wording. Apart from the chosen tab nothing
 * is stored here: rank and season come from the parent, and each render works the rest out anew. A
 * null rank or an empty season is drawn with defaults.
 */
import { useState } from 'react';
import { apiClient } from '#app/account/api-client';
import type { RankInfo } from '#shared/matchmaking/rank-record';
import { RANKED_CONFIG, type RankTier } from '#shared/matchmaking/ranked-config';
import { resolveRankTier } from '#shared/ranks/rank-labels';
import { Tabs } from '#ui/controls/tabs.tsx';
import { formatNumber, plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Tooltip } from '#ui/layers/tooltip.tsx';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { Progress } from '#ui/marks/progress.tsx';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import { RankStars } from '#ui/rank/rank-stars.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { ladderGuide } from './ladder-guide';
import styles from './ranked.module.css';
import { type RankDetail, realmTerms, seasonPrize, standingOf, winRate } from './ranked-rules';

export function RankCard({ rank, detail }: { rank: RankInfo | null; detail: RankDetail }) {
  const { say } = useI18n();
  // These are already limited to what the bars and stars can show, so they are used below without
  // further checks. The points are the exception: they are printed as they are, even where the bar
  // is full.
  const { points, progressPct, stars, starsMax, couragePct, promo, promoProtect, demotionWarning } =
    standingOf(rank, detail);
  // The defaults serve the text alone. Whether the season has arrived must be read from the detail
  // itself, because 0 here may also mean that nothing is known.
  const { games = 0, wins = 0 } = detail;
  // Built once for the whole card, as four tooltips and two bars take their texts from it.
  const guide = ladderGuide();
  // A signed-in player sees "…" until the season is there, rather than 0 games that would look
  // like a lost record. A guest has no season to wait for and sees the zeros.
  const isMissing = apiClient.loggedIn && detail.games === undefined;
  // During placement the stars are left out, as there is no settled rank for them to count in. The
  // label is broken at its first separator, so that the rank and what follows stand on two lines.
  // Each badge depends on its own field, so several can appear together.
  return (
    <div className={styles.standing}>
      {!rank?.placement && <RankStars stars={stars} maxStars={starsMax} width={150} />}
      <RankEmblem rank={rank} size={200} showDivision animated className={styles.emblem} />
      <h1 className={text.lettering}>{rankLabel(rank).replace(' · ', '\n')}</h1>
      <p>
        {promo?.active && (
          <Tooltip content={guide.promotion.rule}>
            <Badge tone="gold">{`${say('晋级赛', 'Promotion')} ${promo.wins ?? 0}–${promo.losses}`}</Badge>
          </Tooltip>
        )}
        {promoProtect > 0 && (
          <Tooltip content={guide.protection.rule}>
            <Badge tone="jade">
              {say(`保级 ${promoProtect} 场`, `Protected for ${plural(promoProtect, 'game')}`)}
            </Badge>
          </Tooltip>
        )}
        {demotionWarning && (
          <Tooltip content={guide.protection.rule}>
            <Badge tone="cinnabar">{say('降级预警', 'Close to demotion')}</Badge>
          </Tooltip>
        )}
      </p>
      <Tooltip content={guide.points.rule}>
        <Progress label={guide.points.title} value={progressPct} max={100}>
          <span className={styles.figure}>{points} LP</span>
        </Progress>
      </Tooltip>
      <Tooltip content={guide.brave.rule}>
        <Progress label={guide.brave.title} value={couragePct} max={100} tone="jade">
          <span className={styles.figure}>{`${say('勇者', 'Brave Points')} ${couragePct}%`}</span>
        </Progress>
      </Tooltip>
      <p className={text.soft}>
        {isMissing
          ? '…'
          : say(
              `${games} 场 · ${wins} 胜 · 胜率 ${winRate(detail)}%`,
              `${plural(games, 'game')} · ${plural(wins, 'win')} · ${winRate(detail)}%`,
            )}
      </p>
    </div>
  );
}

/** The ten ranks, and what leads from one to the next. */
export function Realms({ rank, onClose }: { rank: RankInfo | null; onClose: () => void }) {
  const { say } = useI18n();
  // Also selects the class of the window, because the grid of ranks and the panels of rules are
  // laid out differently.
  const [tab, setTab] = useState('ranks');
  const tabs = [
    { value: 'ranks', label: say('境界', 'Ranks') },
    { value: 'rules', label: say('规则', 'Rules') },
  ];
  // The tiers are listed in the order of the configuration, and their position serves as the tier
  // index, so that order must run from the lowest up. Without a rank no tier is marked as the
  // player's own. The rules use their titles as keys, which must therefore differ from each other.
  return (
    <Window
      title={say('十重境界', 'The ten ranks')}
      size="large"
      className={tab === 'ranks' ? styles.realms : styles.guide}
      tools={<Tabs label={say('内容', 'Content')} options={tabs} value={tab} onChange={setTab} />}
      onClose={onClose}
    >
      {tab === 'ranks'
        ? RANKED_CONFIG.tiers.map((tier, tierIndex) => (
            <Realm key={tier.id} tier={tier} tierIndex={tierIndex} isOwn={tier.id === rank?.tierId} />
          ))
        : Object.values(ladderGuide()).map(({ glyph, title, rule }) => (
            <Panel key={title} inset>
              <LineGlyphIcon name={glyph} size={32} />
              <h3 className={text.lettering}>{title}</h3>
              <p>{rule}</p>
            </Panel>
          ))}
    </Window>
  );
}

/**
 * Shows a tier in general and not the player's place in it, so the only thing taken from the
 * player is whether the tier is theirs.
 */
function Realm({ tier, tierIndex, isOwn }: { tier: RankTier; tierIndex: number; isOwn: boolean }) {
  const { say } = useI18n();
  // A tier with divisions is drawn as division 1: 4 divisions give 1. A tier without any gives 0,
  // so no division is made up for it.
  const emblem = { tierId: tier.id, tierIndex, division: Math.min(1, tier.divisions) };
  // Undefined for a tier without a currency reward, and the badge is then left out.
  const prize = seasonPrize(tier);
  return (
    <Panel inset data-own={isOwn}>
      <RankEmblem rank={emblem} size={110} className={styles.emblem} />
      <h3 className={text.lettering}>{say(`${tier.name}境`, resolveRankTier(emblem).english)}</h3>
      <p className={text.faint}>{realmTerms(tier)}</p>
      {prize && <Badge tone="gold">{say(`赛季奖 ${prize} 灵石`, `${formatNumber(prize)} Gold`)}</Badge>}
    </Panel>
  );
}
