/*
 * Turns kills and teamfights into highlight stories with a title, a summary, a score and the facts
 * around them. A kill or fight that is not notable gives undefined, which the caller has to
 * expect. Both kinds of story share the facts of the moment, read from the client when the story
 * is told, so they must be built soon after the event.
 */
import { type HighlightInput, WINDOW } from '#client/game-client/chronicle/highlight-reel';
import type { GameClient } from '#client/game-client/game-client';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { isWithin } from '#core/kernel/geometry';
import { getPlaceInfo } from '#core/map/map-areas';
import { SKILL_KEYS, type Team, type Vec2 } from '#core/model/basics';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { computeTeamNetWorth } from '#shared/view/net-worth';
import type { HighlightFacts, TeamfightSummary } from '#shared/view/spectate-records';
import { streakWords } from '#shared/view/streak-words';

/* The descriptions of kills and fights that are worth watching again. */

const NEARBY = 1850;
/**
 * Flat value per kill for the swing shown, not measured: a triple kill counts as 900.
 */
const KILL_GOLD = 300;
const RECENT_SKILLS = { sec: 5, most: 3 };
const SPELL_NAMES = new Map([
  ['s_flash', '闪现'],
  ['s_smite', '惩戒'],
  ['s_ignite', '点燃'],
  ['s_tp', '传送'],
]);

/** First bloods, streaks, and kills without an ally nearby. */
export function storyOfKill(client: GameClient, kill: KillFeedEntry): HighlightInput | undefined {
  const { coreX: x, coreY: y, multiKill, isFirstBlood, killerName, victimName, timeSec } = kill;
  const killer = client.getMatchHeroes().find(({ id }) => id === kill.killerEntityId);
  // Kills by anything but a hero of the match, or without a known place, cannot be shown.
  if (!killer || x === undefined || y === undefined) return undefined;
  const facts = {
    ...factsOfMoment(client, { x, y }, killer),
    ...bystanders(client, { x, y }, kill),
    lethalSkillName: skillName(killer.heroId, kill.lethalSkillSlot),
  };
  // Words for a streak or first blood make the kill notable by themselves. Without them it has to
  // be a solo kill, so one visible living ally within range rules it out.
  const words = streakWords(kill);
  if (!words && facts.nearbyAllies > 0) return undefined;
  const [titleZh, titleEn] = words ?? ['单杀对决', 'Solo Kill'];
  const area = getPlaceInfo(client.placeNameMap, { x, y });
  // The latest kill of this hero that counted as a single one opened the double kill. The replay
  // can then start before it even if it was no highlight itself.
  const beganStreak = (earlier: KillFeedEntry) =>
    earlier.killerEntityId === killer.id && earlier.multiKill === 1;
  // A shutdown by a killer below a quarter of health reaches 72 + 6 + 8 = 86, just above a double
  // kill with 75 + 10 = 85. From two kills on this score is not used.
  const plainScore = isFirstBlood
    ? 82
    : 72 + (kill.isShutdown ? 6 : 0) + (killer.hp < killer.maxHp / 4 ? 8 : 0);
  return {
    kind: multiKill >= 2 ? 'multi_kill' : isFirstBlood ? 'first_blood' : 'solo_kill',
    timeSec,
    begunSec: multiKill === 2 ? client.news.killFeed.findLast(beganStreak)?.timeSec : undefined,
    x,
    y,
    heroId: killer.heroId,
    focusHeroId: killer.id,
    heroName: killerName,
    victimName,
    team: killer.team,
    multiKill,
    goldSwing: KILL_GOLD * Math.max(1, multiKill),
    score: multiKill >= 2 ? Math.min(100, 75 + 5 * multiKill) : plainScore,
    titleZh,
    titleEn,
    summaryZh: `${killerName}在${area.zh}击败${victimName}！`,
    summaryEn: `${killerName} took down ${victimName}!`,
    facts,
  };
}

/** Fights with at least three deaths, or a large change in gold. */
export function storyOfTeamfight(
  client: GameClient,
  fight: TeamfightSummary,
  lastEventSec: number,
): HighlightInput | undefined {
  const { blueKills, redKills, goldSwing, durationSec } = fight;
  // Either condition is enough: two deaths with a swing of 1400 for either side still make a
  // story.
  if (blueKills + redKills < 3 && Math.abs(goldSwing) < 1400) return undefined;
  // Relies on the fight's heroes being ordered by damage, since the first is presented as the top
  // dealer. The list may be empty, hence the fallbacks below.
  const top = fight.heroes[0];
  const hero = client.getMatchHeroes().find(({ id }) => id === top?.entityId);
  const { width, height } = client.mapScene.riftMap;
  const heart = heartOf(client, fight);
  // The place falls back from the central kill to the top hero's present position, then to the
  // middle of the map.
  const x = heart?.coreX ?? hero?.x ?? width / 2;
  const y = heart?.coreY ?? hero?.y ?? height / 2;
  // An even score goes to blue.
  const team = blueKills >= redKills ? 'blue' : 'red';
  const tally = `${blueKills}:${redKills}`;
  return {
    kind: 'teamfight',
    timeSec: heart?.timeSec ?? lastEventSec,
    notedSec: client.session.getMatchTimeSec(),
    x,
    y,
    heroId: top?.heroId,
    focusHeroId: top?.entityId ?? null,
    heroName: top?.name ?? (team === 'blue' ? '天庭战队' : '妖盟战队'),
    victimName: '',
    team,
    multiKill: Math.max(blueKills, redKills),
    goldSwing,
    score: Math.min(98, 84 + 3 * (blueKills + redKills)),
    titleZh: `史诗团战 ${tally}`,
    titleEn: `Teamfight ${tally}`,
    summaryZh: `爆发 ${durationSec}s 激战（${tally}），${top?.name ?? '核心'}打出全场最高输出！`,
    summaryEn: `${durationSec}s teamfight (${tally}), led by ${top?.name ?? 'MVP'}!`,
    facts: {
      ...factsOfMoment(client, { x, y }, hero),
      tfBlueKills: blueKills,
      tfRedKills: redKills,
      tfDurationSec: durationSec,
      tfTopDealerName: top?.name,
      tfTopDealerDamage: top?.damage,
    },
  };
}

/** The kill around which a replay shows the most others: a fight is longer, and often ends with a chase. */
function heartOf({ news }: GameClient, { startTimeSec }: TeamfightSummary): KillFeedEntry | undefined {
  // Only heroes count as victims, so monsters and buildings in the feed do not shift the centre.
  const kills = news.killFeed.filter(({ victimHeroId, timeSec }) => victimHeroId && timeSec >= startTimeSec);
  const shownAround = ({ timeSec: at }: KillFeedEntry) =>
    kills.filter(({ timeSec }) => timeSec >= at - WINDOW.beforeSec && timeSec <= at + WINDOW.afterSec).length;
  // The sort is stable, so among equals the last in the feed wins. Kills at 0, 5.5, 6.5 and 12
  // seconds show 1, 3, 2 and 2 kills, which picks the one at 5.5. Without kills the result is
  // undefined.
  return kills.toSorted((a, b) => shownAround(a) - shownAround(b)).at(-1);
}

/** The state of the match and of the highlighted hero. */
export function factsOfMoment(
  client: GameClient,
  { x, y }: Vec2,
  hero: InterpolatedUnit | undefined,
): HighlightFacts {
  // Before the first statistics arrive, all counts are zero.
  const {
    blueKills = 0,
    redKills = 0,
    blueTowers = 0,
    redTowers = 0,
    blueDragons = 0,
    redDragons = 0,
  } = client.session.getGlobalStats() ?? {};
  const { blueGold, redGold } = computeTeamNetWorth(client.getMatchHeroes());
  return {
    zoneZh: getPlaceInfo(client.placeNameMap, { x, y }).shortZh,
    blueKills,
    redKills,
    blueTowers,
    redTowers,
    blueDragons,
    redDragons,
    blueTotalGold: blueGold,
    redTotalGold: redGold,
    ...(hero && {
      killerLevel: hero.level,
      killerKills: hero.kills,
      killerDeaths: hero.deaths,
      killerAssists: hero.assists,
      killerHpPct: Math.round((100 * hero.hp) / Math.max(1, hero.maxHp)),
      skillsUsed: collectRecentSkillNamesForHero(client, hero.id),
    }),
  };
}

export function bystanders(
  client: GameClient,
  place: Vec2,
  kill: { killerTeam: Team; killerEntityId?: number; victimEntityId?: number },
) {
  // The killer and the victim are left out, or every kill would have an ally or enemy nearby.
  // Whoever is not on the killer's team counts as an enemy.
  const near = client
    .getMatchHeroes()
    .filter((hero) => hero.alive && hero.visible && isWithin(hero, place, NEARBY))
    .filter(({ id }) => id !== kill.killerEntityId && id !== kill.victimEntityId);
  const nearbyAllies = near.filter(({ team }) => team === kill.killerTeam).length;
  return { nearbyAllies, nearbyEnemies: near.length - nearbyAllies };
}

/** The latest come first. */
function collectRecentSkillNamesForHero({ news, session }: GameClient, id: number): string[] {
  const names = news.recentSkillCasts.flatMap(({ heroEntityId, heroId, slot, spellId = '', timeSec }) => {
    // A negative age belongs to a cast that lies ahead after a jump back in time.
    const ageSec = session.getMatchTimeSec() - timeSec;
    if (heroEntityId !== id || ageSec < 0 || ageSec > RECENT_SKILLS.sec) return [];
    return SPELL_NAMES.get(spellId) ?? skillName(heroId, slot) ?? [];
  });
  // Reversing before the duplicates are removed keeps the latest use of each skill: casts A, B, A
  // give A, B.
  return [...new Set(names.reverse())].slice(0, RECENT_SKILLS.most);
}

/**
 * A missing slot becomes -1, which matches no key and gives undefined.
 */
function skillName(heroId = '', slot = -1): string | undefined {
  const key = SKILL_KEYS[slot];
  return key && sharedHeroRegistry.get(heroId)?.skills[key].name;
}
