/*
 * Builds the rows of the results screen from the last snapshot of a match and from whatever the
 * host and the server have reported. Each hero claims at most one row from each server list, the
 * claimed data is merged field by field, and gaps are filled with estimates. Awards are settled
 * afterwards, because they compare finished rows, and titles come last, because they depend on the
 * awards. The remaining functions arrange, sum and compare the results for display.
 */
import { heroesOf } from '#app/battle/hud/hero-estimates';
import { getUiHero, resolveUiHeroId } from '#catalog/heroes/hero-catalog';
import type { HeroRole } from '#catalog/heroes/hero-record';
import { TRAINING_DUMMY_NAME } from '#core/catalogs/content-names';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import type { PlayTeam } from '#core/model/basics';
import type { MatchPlayerStat } from '#shared/account-api/matches';
import { bestRated, estimateMatchRating } from '#shared/matchmaking/match-rating';
import type { HeroScore } from '#shared/transport/battle-transport';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { netWorthAmong } from '#shared/view/net-worth';

/**
 * From this rating on, heroes whose role has no title of its own get the golden one in
 * mvpTitlesFor.
 */
export const GOLD_RATING = 11.5;

/**
 * All fields are optional, because each source may know only some of them. Merging therefore tests
 * every field on its own.
 */
type Stat = Partial<MatchPlayerStat>;

/** All available data about a finished match. */
export interface MatchFacts {
  hud: Pick<HudSnapshot, 'modeId' | 'localHeroId' | 'rosterHeroes' | 'units'>;
  /**
   * With null, no hero counts as a winner: only the server can then name an MVP, and contenders of
   * both teams compete for the SVP.
   */
  winner: PlayTeam | null;
  /** Only for matches on this device. */
  scores?: readonly HeroScore[];
  /**
   * Comes first for rewards, awards, accolades and the rating, whereas the detail comes first for
   * the figures of play and the identity of the player.
   */
  settlement?: readonly Stat[];
  detail?: readonly Stat[];
}

type Figure = 'level' | 'kills' | 'deaths' | 'assists' | 'cs' | 'gold' | 'rating' | 'likes' | DamageFigure;
type DamageFigure = 'heroDamage' | 'damageTaken' | 'buildingDamage';

export interface MatchResultRow
  extends Record<Figure, number>,
    Pick<
      Stat,
      | 'roleId'
      | 'starDelta'
      | 'lpDelta'
      | 'courageDelta'
      | 'goldEarned'
      | 'masteryDelta'
      | 'unpaidFor'
      | 'givesNoPoints'
      | 'rankMove'
      | 'payout'
    > {
  unitId: number;
  /** The id of the player. Until the server has sent it, that of the hero. */
  likeTargetId: string;
  name: string;
  heroId: string;
  team: PlayTeam;
  itemIds: string[];
  isBot: boolean;
  isMe: boolean;
  isMvp: boolean;
  isSvp: boolean;
  /** Whether the damage was not counted, but follows from the score. */
  isDamageEstimated: boolean;
  accolades: string[];
}

/**
 * One row per hero, including awards. Data from the match's host takes precedence over the last snapshot,
 * and that over estimates.
 */
export function buildMatchResultRows(facts: MatchFacts): MatchResultRow[] {
  const { hud, winner } = facts;
  // Copies, because take removes the rows it returns and the caller's lists must stay intact.
  const details = [...(facts.detail ?? [])];
  const settlements = [...(facts.settlement ?? [])];
  const heroes = heroesOf(hud);
  const isWatched = heroes.every(({ id }) => id !== hud.localHeroId);
  // A viewer has seen the gold of everyone. Players only know that of allies, so that estimates are fairer.
  const worthOf = isWatched ? netWorthAmong(heroes) : undefined;
  const rows = heroes.map((hero) => {
    const isMe = hero.id === hud.localHeroId;
    // Both ids are resolved first, so that different ids of one hero still match.
    const isAlike = ({ team, heroId }: Stat) =>
      team === hero.team && resolveUiHeroId(heroId) === resolveUiHeroId(hero.heroId);
    const isMine = (stat: Stat) => isMe && stat.isMe === true;
    // In the clone mode, only the names tell the heroes of a team apart.
    const isSame = (stat: Stat) => isAlike(stat) && stat.playerName === hero.name;
    // The order matters, from the surest match to the weakest: the player's own row in the same
    // team, then the same name, then the same hero. The last attempt finds the player's row even
    // if team or hero differ from the snapshot. A row that is taken is gone for all later heroes.
    const detail =
      take(details, (stat) => stat.team === hero.team && isMine(stat)) ??
      take(details, isSame) ??
      take(details, isAlike) ??
      take(details, isMine);
    // The player refuses rows of bots at first, and accepts one only if no other row of the same
    // hero is left.
    const settled =
      take(settlements, isSame) ??
      take(settlements, (stat) => isAlike(stat) && !(isMe && stat.isBot)) ??
      take(settlements, isAlike);
    const score = facts.scores?.find(({ unitId }) => unitId === hero.id);
    // Spread first, so that gold from the host or the server replaces it. In a match that was
    // played, it is undefined, and mergeRow estimates the gold.
    const seen = { gold: worthOf?.(hero) };
    return mergeRow(facts, hero, { detail: { ...seen, ...score, ...detail }, settled: settled ?? {} });
  });
  // Returns before the awards are given out by rating, and drops accolades from the server as
  // well.
  if (hud.modeId === 'training') return rows.map((row) => ({ ...row, accolades: [] }));

  // Dummies must not win an award, however high their rating.
  const contenders = rows.filter(({ name }) => name !== TRAINING_DUMMY_NAME);
  // An award from the server stands. Only if no row has it does the best rated contender get it.
  const mvp = rows.find(({ isMvp }) => isMvp) ?? bestRated(contenders.filter(({ team }) => team === winner));
  const svp = rows.find(({ isSvp }) => isSvp) ?? bestRated(contenders.filter(({ team }) => team !== winner));
  if (mvp) mvp.isMvp = true;
  if (svp) svp.isSvp = true;
  // Has to follow the assignments above, since the titles include the award. Accolades from the
  // server are kept.
  return rows.map((row) => (row.accolades.length > 0 ? row : { ...row, accolades: mvpTitlesFor(row) }));
}

/**
 * Removes the first fitting row and returns it, so that two equal heroes can't share one. Without
 * a match, the list is unchanged.
 */
function take(stats: Stat[], fits: (stat: Stat) => boolean): Stat | undefined {
  const index = stats.findIndex(fits);
  return index < 0 ? undefined : stats.splice(index, 1)[0];
}

function mergeRow(
  { hud, winner }: MatchFacts,
  hero: InterpolatedUnit,
  { detail, settled }: Record<'detail' | 'settled', Stat>,
): MatchResultRow {
  const heroId = resolveUiHeroId(hero.heroId);
  const won = hero.team === winner;
  // Because of ??, a reported 0 counts as known and does not fall through to the next source.
  const count = (figure: 'kills' | 'deaths' | 'assists') =>
    detail[figure] ?? settled[figure] ?? hero[figure] ?? 0;
  // Rating, gold and damage are all estimated from these merged counts, so that they agree with
  // the score on display.
  const score = {
    kills: count('kills'),
    deaths: count('deaths'),
    assists: count('assists'),
    cs: detail.cs ?? hero.cs ?? 0,
  };
  const name = detail.playerName || hero.name;
  const dealsNothing = hud.modeId === 'training' || name === TRAINING_DUMMY_NAME;
  // Left undefined for training and dummies, whose missing damage figures then become 0 without
  // being marked as estimated.
  const estimate = dealsNothing ? undefined : estimateDamage(hero, score, won);
  const likeTargetId = detail.playerId ?? settled.playerId ?? heroId;
  // Without a role id from the server, "r_7" gives "7", whereas "bot_1" gives undefined. A row
  // without a role id counts as a bot unless a source says otherwise.
  const roleId = detail.roleId ?? likeTargetId.match(/^r_(\d+)$/)?.[1];
  const award = settled.mvp ?? detail.mvp;
  // A score of 0 counts as missing here, unlike a rating of 0, so the estimate replaces it.
  const rating = settled.rating ?? detail.rating ?? (detail.score || estimateMatchRating(score, won));
  // Unknown gold is estimated: 5 kills, 4 assists and 100 cs give 2800 + 1600 + 520 + 2200 = 7120.
  return {
    unitId: hero.id,
    likeTargetId,
    roleId,
    name,
    heroId,
    ...score,
    team: hero.team as PlayTeam,
    level: detail.level ?? hero.level,
    gold: detail.gold ?? 2800 + 320 * score.kills + 130 * score.assists + 22 * score.cs,
    itemIds: detail.items?.length
      ? detail.items
      : hero.items.flatMap((id) => getItemByNumericId(id)?.id ?? []),
    rating: Math.round(rating * 10) / 10,
    isBot: detail.isBot ?? settled.isBot ?? roleId === undefined,
    isMe: hero.id === hud.localHeroId,
    isMvp: award === 'mvp',
    isSvp: award === 'loser_mvp',
    accolades: settled.accolades ?? detail.accolades ?? [],
    isDamageEstimated: detail.heroDamage === undefined && estimate !== undefined,
    heroDamage: detail.heroDamage ?? estimate?.heroDamage ?? 0,
    damageTaken: detail.damageTaken ?? estimate?.damageTaken ?? 0,
    buildingDamage: detail.buildingDamage ?? estimate?.buildingDamage ?? 0,
    starDelta: settled.starDelta ?? detail.starDelta,
    lpDelta: settled.lpDelta ?? detail.lpDelta,
    goldEarned: settled.goldEarned ?? detail.goldEarned,
    unpaidFor: settled.unpaidFor ?? detail.unpaidFor,
    givesNoPoints: settled.givesNoPoints ?? detail.givesNoPoints,
    rankMove: settled.rankMove ?? detail.rankMove,
    masteryDelta: settled.masteryDelta ?? detail.masteryDelta,
    payout: detail.payout,
    courageDelta: detail.courageDelta,
    likes: detail.likes ?? 0,
  };
}

function estimateDamage(
  { heroId, maxHp }: InterpolatedUnit,
  { kills, deaths, assists, cs }: Record<'kills' | 'deaths' | 'assists' | 'cs', number>,
  won: boolean,
): Record<DamageFigure, number> {
  const { ratings, role } = getUiHero(heroId);
  const siegeBonus = role === 'Marksman' || role === 'Fighter' ? 1800 : 400;
  // For example, 3 kills, 2 assists, 40 cs and attack and magic of 5 together give 8550 + 2500 +
  // 2200 + 2100 = 15350 damage to heroes. A Marksman who won with 100 cs has 2400 + 1400 + 1800 =
  // 5600 against buildings. The 1.5 added to the deaths gives even a hero who never died a share
  // of damage taken.
  return {
    heroDamage: Math.max(
      3500,
      2850 * kills + 1250 * assists + 55 * cs + 420 * (ratings.attack + ratings.magic),
    ),
    damageTaken: Math.max(4200, Math.round(3200 * (deaths + 1.5) + 1650 * ratings.defense + 1.4 * maxHp)),
    buildingDamage: (won ? 2400 : 900) + 14 * cs + siegeBonus,
  };
}

const ROLE_TITLES: Partial<Record<HeroRole, string>> = {
  Tank: '铜墙铁壁',
  Fighter: '铜墙铁壁',
  Support: '神级辅助',
};

/**
 * The order is the priority, as only the first two titles are kept: an MVP with nine kills never
 * shows the role's title. The last entry is always a text, so the list is never empty.
 */
function mvpTitlesFor({ isMvp, isSvp, kills, deaths, assists, heroId, rating }: MatchResultRow): string[] {
  const titles = [
    isMvp ? '全场最佳' : isSvp && '败方核心',
    kills >= 8 ? '超神输出' : kills >= 5 && '伤害拉满',
    deaths <= 2 && assists >= 6 && '团战发动机',
    ROLE_TITLES[getUiHero(heroId).role] ?? (rating >= GOLD_RATING ? '金牌分路' : '稳健发育'),
  ];
  return titles.filter((title) => title !== false).slice(0, 2);
}

/** In full teams, the player is placed in the middle. */
export function arrangeTeams(enrichedPlayers: readonly MatchResultRow[], viewerTeam: string) {
  const blueRows = enrichedPlayers.filter(({ team }) => team === 'blue');
  const redRows = enrichedPlayers.filter(({ team }) => team === 'red');
  // Any value other than 'blue' selects the red team.
  const viewerRows = viewerTeam === 'blue' ? blueRows : redRows;
  // Without the player, as in a watched match, the first hero of the team takes the place, or the
  // first of all if the team is empty.
  const selfRow = viewerRows.find(({ isMe }) => isMe) ?? viewerRows[0] ?? enrichedPlayers[0];
  const teammates = viewerRows.filter((row) => row !== selfRow).slice(0, 4);
  // With fewer than two teammates, the row is simply appended. toSpliced copies, so teammates
  // stays without the player.
  const showcaseOrder = selfRow ? teammates.toSpliced(2, 0, selfRow) : [];
  return { enrichedPlayers, blueRows, redRows, viewerRows, selfRow, teammates, showcaseOrder };
}

/** The server's count if known, because a player who was disconnected at the end has an older snapshot. */
export function killScore(
  { blueKills, redKills }: Pick<HudSnapshot, 'blueKills' | 'redKills'>,
  counted: readonly Stat[] | undefined,
): { blueKills: number; redKills: number } {
  // Undefined without a count, which lets the snapshot stand. A counted sum of 0 is kept.
  const killsOf = (side: PlayTeam) =>
    counted?.reduce((sum, { team, kills = 0 }) => sum + (team === side ? kills : 0), 0);
  return { blueKills: killsOf('blue') ?? blueKills, redKills: killsOf('red') ?? redKills };
}

export function sumOf(rows: readonly MatchResultRow[], figure: Figure): number {
  return rows.reduce((sum, row) => sum + row[figure], 0);
}

export function percentOf(part: number, whole: number): number {
  // The divisor is at least 1, so an empty total gives 0 instead of NaN. 3 of 8 gives 38.
  return Math.min(100, Math.round((100 * part) / Math.max(1, whole)));
}
