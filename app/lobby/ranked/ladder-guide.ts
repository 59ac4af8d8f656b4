/*
 * Turns the ranked configuration into six short texts in the current language, keyed by topic. The
 * numbers are taken from the configuration first and then set into the sentences, so a changed
 * rule changes its text as well. Each call reads the clock again for the end of the season. The
 * rank card picks single rules by key for its tooltips, while the rules tab lists them all in the
 * order of the keys, so moving a key moves its panel.
 */
import { BOT_DUELS_PER_DAY, RANKED_CONFIG, seasonEndAt } from '#shared/matchmaking/ranked-config';
import { formatDate } from '#ui/language/amounts';
import { say } from '#ui/language/i18n';
import { rankLabel, seasonLabel } from '#ui/rank/rank-label';

/** What moves a player's rank, in short: a glyph, a title and the rule. */
export function ladderGuide() {
  const {
    lpSystem,
    lpModifiers,
    promoSeries,
    demotionProtection,
    courage,
    inheritDrop,
    noLossTierIndexBelow,
    placementGames,
  } = RANKED_CONFIG;
  const { lpPerDivision: full } = lpSystem;
  const { bo, winsRequired, failedLandingLp } = promoSeries;
  const { divisionGames, tierGames } = demotionProtection;
  // The modifiers differ in what a win or a defeat is worth, so the text gives the smallest and
  // the largest value of each.
  const gain = span(lpModifiers.map(({ winLp }) => winLp));
  const loss = span(lpModifiers.map(({ lossLp }) => lossLp));
  // The bound is exclusive: a value of 1 means that only the tier with index 0 loses no points,
  // and 1 - 1 leads to its name.
  const lowest = rankLabel({ tierIndex: noLossTierIndexBelow - 1 });
  // Shares of the full bar: a gain of 15 with a cap of 100 becomes "15%". Nothing is rounded, so a
  // cap that doesn't divide evenly shows decimals.
  const brave = [courage.gain, courage.lossGain].map((points) => `${(points / courage.cap) * 100}%`);
  const end = formatDate(seasonEndAt(Date.now()), { dateStyle: 'long' });
  return {
    points: {
      glyph: 'star',
      title: say('胜点', 'Points'),
      rule: say(
        `先打 ${placementGames} 场定级赛。之后视对手强弱，胜一场得 ${gain}，败一场扣 ${loss}（${lowest}境不扣）。满 ${full} 升入下一小段。`,
        `After ${placementGames} placement games, a win gives ${gain} LP and a defeat takes ${loss} (none in ${lowest}), by your opponents' strength. ${full} LP lead to the next division.`,
      ),
    },
    promotion: {
      glyph: 'up',
      title: say('晋级赛', 'Promotion'),
      rule: say(
        `在小段 I 满 ${full} 胜点后，${bo} 局 ${winsRequired} 胜即升入下一境，否则退回 ${failedLandingLp} 胜点。`,
        `At ${full} LP in division I, win ${winsRequired} of ${bo} games to enter the next rank. Otherwise you drop to ${failedLandingLp} LP.`,
      ),
    },
    protection: {
      glyph: 'shield',
      title: say('保级', 'Protection'),
      rule: say(
        `胜点为 0 时战败会降级。新赛季开始或升入新小段后 ${divisionGames} 场、升入新境界后 ${tierGames} 场内不会降级。`,
        `At 0 LP, a defeat demotes you. You are safe for ${divisionGames} games after a season begins or you reach a higher division, and for ${tierGames} in a higher rank.`,
      ),
    },
    brave: {
      glyph: 'crown',
      title: say('勇者积分', 'Brave Points'),
      rule: say(
        `评分达到 ${courage.scoreMin} 的对局，胜 +${brave[0]}，败 +${brave[1]}。攒满后，下一场战败不扣胜点，晋级赛和中途离场除外。`,
        `A match rating of ${courage.scoreMin} or more adds ${brave[0]}, in defeat ${brave[1]}. When full, your next defeat costs no LP, except in a promotion or if you leave.`,
      ),
    },
    duels: {
      glyph: 'swap',
      title: say('人机决斗', 'Duels with bots'),
      rule: say(
        `定级后，每天只有前 ${BOT_DUELS_PER_DAY} 场与人机的排位决斗影响段位。`,
        `Once you have a rank, only your first ${BOT_DUELS_PER_DAY} ranked duels a day against bots change it.`,
      ),
    },
    season: {
      glyph: 'clock',
      title: say('赛季结束', "Season's end"),
      rule: say(
        `${seasonLabel()}到${end}结束，奖励按当时的境界由仙邮送达。新赛季至多降 ${inheritDrop} 个小段。`,
        `${seasonLabel()} ends on ${end}. The reward for your rank comes by mail, and you start the next season up to ${inheritDrop} divisions lower.`,
      ),
    },
  };
}

/** For example "12–30", on one line. */
function span(values: readonly number[]): string {
  // The word joiner after the dash forbids a line break there. The list must not be empty, because
  // the minimum and maximum of nothing are infinite.
  return `${Math.min(...values)}–\u2060${Math.max(...values)}`;
}
