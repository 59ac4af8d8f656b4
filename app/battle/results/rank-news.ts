/*
 * Words what a match has done to a rank. rankNews picks a single message by priority: a reached
 * daily limit, a new tier, a known event, a demotion warning, then a running promotion series.
 * rankNote joins that message with the rank and the signed points into one line.
 */
import type { MatchPlayerStat } from '#shared/account-api/matches';
import type { RankMove } from '#shared/matchmaking/rank-record';
import {
  BOT_DUELS_PER_DAY,
  QUICK_MATCHES_PER_DAY,
  RANKED_CONFIG,
  type RankTier,
} from '#shared/matchmaking/ranked-config';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { rankLabel } from '#ui/rank/rank-label';

type Player = Pick<MatchPlayerStat, 'isMe' | 'isBot'>;
type Ranked = Pick<MatchPlayerStat, 'lpDelta' | 'givesNoPoints' | 'rankMove'>;

/**
 * The inner type checks the keys written here, while the outer unknown key allows a lookup with a
 * missing event or one this page doesn't know. Both simply find nothing.
 */
const EVENTS: ReadonlyMap<unknown, TextPair> = new Map<RankMove['event'], TextPair>([
  ['placed', ['定级完成', 'Placed']],
  ['promoted', ['晋级', 'Promoted']],
  ['demoted', ['降级', 'Demoted']],
  ['series_lost', ['晋级赛失利', 'Promotion lost']],
  ['protected', ['保级生效，没有降级', 'Protected from demotion']],
  ['brave_points', ['勇者积分抵扣，不扣胜点', 'Brave Points paid: no LP lost']],
  ['protect_card', ['保星生效，不扣胜点', 'Rank shield: no LP lost']],
  ['lowest_rank', ['此境界落败不扣胜点', 'No LP is lost in this rank']],
  ['deserted_by_mate', ['队友挂机或离场，不扣胜点', 'Idle or absent teammate: no LP lost']],
  ['absent', ['挂机或离场过久，胜局不加胜点', 'Idle or absent: no LP won']],
  ['not_counted', ['不计排位', "Doesn't count"]],
]);

/** What a match has done to the player's rank beside the points, or why it has taken or given none. */
export function rankNews(
  { givesNoPoints, rankMove }: Ranked,
  players: readonly Player[],
): string | undefined {
  // The limit comes first and hides any event of the same match.
  if (givesNoPoints) return limitNote(players);
  const { event, rank } = rankMove ?? {};
  // Without a rank the index is -1, which finds no tier.
  const tier: RankTier | undefined = RANKED_CONFIG.tiers[rank?.tierIndex ?? -1];
  // Divisions count down, so a tier is entered at its highest number: with 4 divisions, a
  // promotion to division 4 is a new tier and one to 3 is not. This must precede the lookup, which
  // has a text for every promotion.
  if (event === 'promoted' && rank?.division === tier?.divisions) return say('突破境界', 'New rank');
  const texts = EVENTS.get(event);
  if (texts) return say(...texts);
  if (rank?.demotionWarning) return say('降级预警', 'Close to demotion');
  if (!rank?.promo?.active) return undefined;
  // The word joiner after the dash keeps a score such as 1–0 from being split across two lines.
  const score = `${rank.promo.wins}–\u2060${rank.promo.losses}`;
  const { winsRequired } = RANKED_CONFIG.promoSeries;
  return say(`晋级赛 ${score}，先胜 ${winsRequired} 场`, `Promotion ${score}, first to ${winsRequired}`);
}

function limitNote(players: readonly Player[]): string {
  // The player's own entry is skipped, so a single human among the others selects the newcomer
  // text. An empty list counts as bots.
  return players.every(({ isMe, isBot }) => isMe || isBot)
    ? say(
        `每日仅前 ${BOT_DUELS_PER_DAY} 场人机决斗计胜点`,
        `Only ${BOT_DUELS_PER_DAY} bot duels a day change LP`,
      )
    : say(
        `今日速胜已满 ${QUICK_MATCHES_PER_DAY} 场，胜新人不计胜点`,
        `No LP from newcomers after ${QUICK_MATCHES_PER_DAY} quick wins`,
      );
}

/** The same in one line, with the rank and the points, for whoever isn't shown the results. */
export function rankNote(ranked: Ranked, players: readonly Player[]): string | undefined {
  const { lpDelta, rankMove } = ranked;
  if (!rankMove) return undefined;
  // Both 0 and a missing lpDelta leave the points out.
  const points = lpDelta ? ` ${signed(lpDelta)} LP` : '';
  return [rankNews(ranked, players), rankLabel(rankMove.rank) + points].filter(Boolean).join(' · ');
}

export function signed(gain: number): string {
  // A negative number brings its own minus sign, and 0 stays without a sign.
  return gain > 0 ? `+${gain}` : String(gain);
}
