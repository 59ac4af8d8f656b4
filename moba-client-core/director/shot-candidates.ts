/*
 * Turns the state of the match into shots that the director may choose from. Fights, attacked
 * structures and monsters, gatherings at pits, recent kills and a quiet hero each give candidates
 * with a tier and a score. Separately, a replay highlight, a known coming event or the commentary
 * can supply one locked shot that competes with the rest. Building is not free of effects: it
 * marks kills as offered, moves or drops the commentary's lock and advances the rotation of quiet
 * heroes, so it belongs once in a frame.
 */
import type {
  DirectorCandidate,
  DirectorFrame,
  HighlightLock,
  StoryLock,
} from '#client/director/director-records';
import {
  bestOf,
  CROSS_MAP_MOVE,
  type DirectorState,
  insideMap,
  MAJOR_MOVE,
  meanPoint,
  SCENE_REACH,
} from '#client/director/director-state';
import { atPlace, beatSecOf, isSpotlightNear, sumImpulseHeatNear } from '#client/director/event-intake';
import { extentOf, FIGHTS, fightCandidates } from '#client/director/fight-candidates';
import { aheadOf, findLocalHeroNear, heroesWorthWatching } from '#client/director/hero-watch';
import type { Pit } from '#client/director/pits';
import { distanceBetween, isWithin, pointBetween } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { ReplayMarker, ReplayMarkerKind } from '#shared/replay/replay-file';
import type { TextPair } from '#shared/text/text-pair';
import { translate } from '#shared/text/translate';
import { hpShare, type InterpolatedUnit } from '#shared/view/interpolated-unit';

const SETUP_SEC = 15;
/**
 * An event is approached at most leadSec before it happens. Once its shot is active, it is kept
 * for staySec afterwards.
 */
const COMING = {
  kinds: new Set<ReplayMarkerKind>(['kill', 'dragon', 'baron', 'herald']),
  leadSec: 6,
  staySec: 0.8,
};
const OBJECTIVE_WORDS: TextPair = ['首领争夺', 'Objective Fight'];
const SIEGE_WORDS: TextPair = ['兵临城下', 'Siege'];
const CALM_WATCH_SEC = 18;
/** The commentary's position is dropped when no hero has been there for this long. */
const EMPTY_STORY_SEC = 1.8;

/** Everything that is worth showing now. Contains at least a quiet shot while any hero is visible. */
export function buildCandidates(state: DirectorState, frame: DirectorFrame): DirectorCandidate[] {
  const heroes = heroesWorthWatching(state);
  const candidates = fightCandidates(state, heroes);
  for (const unit of frame.units) {
    const assault = unit.alive && assaultCandidate(state, unit, heroes);
    if (assault) candidates.push(assault);
  }
  // Taken before any setup is added, so that setups do not suppress each other. A fight or assault
  // above tier 1 within 1200 of a pit already shows what happens there.
  const covered = candidates.filter(({ priorityTier }) => priorityTier > 1);
  for (const pit of state.pits) {
    if (covered.some((place) => isWithin(place, pit, 1200))) continue;
    const setup = setupCandidate(pit, frame.objectives?.[`${pit.type}Sec`] ?? 0, heroes);
    if (setup) candidates.push(setup);
  }
  // This must follow the other scenes, because a kill is merged into one of them if it is close.
  // The quiet shot comes later and so is never raised by a kill.
  addSpotlights(state, candidates);
  const calm = calmHero(state, heroes);
  if (calm) candidates.push(calmCandidate(state, calm));
  return candidates;
}

/** The shot that an instant replay, the known future or the commentary requires. */
export function lockedCandidate(state: DirectorState, frame: DirectorFrame): DirectorCandidate | undefined {
  // The order is the precedence: a highlight hides a coming event, and a coming event hides the
  // commentary.
  const { highlightLock, storyInForce } = state;
  if (highlightLock && state.playheadSec <= highlightLock.untilSec)
    return highlightCandidate(state, highlightLock);
  return comingCandidate(state, frame) ?? (storyInForce ? storyCandidate(state, storyInForce) : undefined);
}

/**
 * The next death, taken objective or fall of an inhibitor in a replay. The camera is there before it and stays for a
 * moment, but does not leave for what is over.
 */
function comingCandidate(
  state: DirectorState,
  { coming = [], units }: DirectorFrame,
): DirectorCandidate | undefined {
  const { playheadSec, activeCandidate } = state;
  const idOf = ({ timeMs }: ReplayMarker) => `coming_${timeMs}`;
  // Markers call it a turret.
  const isInhibitor = ({ targetId }: ReplayMarker) =>
    units.some(({ id, kind }) => id === targetId && kind === 'inhibitor');
  // The first due event in list order wins, and the lead time is tested only afterwards. An entry
  // that is still far off therefore hides those behind it, which relies on the list being in order
  // of time.
  const next = coming.find((event) => {
    const leftSec = event.timeMs / 1000 - playheadSec;
    // For a kill at 100 s and a playhead at 100.5 s, -0.5 is above -0.8 if its shot is active, so
    // it stays. If not, -0.5 fails against 0 and the kill is skipped.
    const staySec = activeCandidate?.id === idOf(event) ? COMING.staySec : 0;
    // What nobody has seen has no position, and files from elsewhere may lack any.
    const isDue = event.x > 0 && event.y > 0 && leftSec > -staySec;
    return isDue && (COMING.kinds.has(event.kind) || isInhibitor(event));
  });
  if (!next || next.timeMs / 1000 - playheadSec > COMING.leadSec) return undefined;
  const victim = state.findHero(next.targetId);
  // The shot follows the victim towards the death, but uses the marker's own place while he is
  // still too far from it.
  const place = victim && isWithin(victim, next, CROSS_MAP_MOVE) ? victim : next;
  const party = state.lastAliveHeroes.filter((hero) => isWithin(hero, place, MAJOR_MOVE));
  const isKill = next.kind === 'kill';
  const words = isKill ? FIGHTS.skirmish.words : next.kind === 'turret' ? SIEGE_WORDS : OBJECTIVE_WORDS;
  return shotOf(idOf(next), place, atPlace(state, place, words), {
    priorityTier: 4,
    ...extentOf([place, ...party], 340),
    heatLevel: isKill ? (party.length >= 5 ? 'teamfight' : 'skirmish') : 'objective',
    focusHeroId: victim?.id ?? next.actorId ?? null,
    isUrgent: true,
  });
}

function highlightCandidate(state: DirectorState, lock: HighlightLock): DirectorCandidate {
  const hero = state.findHero(lock.heroId);
  // A hero who is far from the recorded place, or not found, must not drag the picture away from
  // it.
  const isNear = hero !== undefined && isWithin(hero, lock, CROSS_MAP_MOVE);
  const words: TextPair = [lock.labelZh, lock.labelEn];
  const place = isNear ? pointBetween(lock, hero, 0.65) : lock;
  return shotOf('highlight_replay', place, words, {
    score: 999,
    priorityTier: 4,
    heatLevel: 'teamfight',
    focusHeroId: lock.heroId,
    isUrgent: true,
    isHighlightReplay: true,
  });
}

/** The locked position moves with the units concerned. */
function storyCandidate(state: DirectorState, lock: StoryLock): DirectorCandidate | undefined {
  const present = state.lastAliveHeroes.filter((hero) => isWithin(hero, lock, SCENE_REACH));
  const actors = present.filter(({ id }) => id === lock.heroId || lock.heroIds.includes(id));
  // This writes to the lock itself. The next frame searches around the new position, so the scene
  // can travel across the map step by step with its heroes.
  if (actors.length > 0) Object.assign(lock, insideMap(meanPoint(actors)));
  // Holds the time at which the place became empty. Any living visible hero nearby resets it, not
  // only those the commentary is about.
  state.storyEmptySinceSec = present.length > 0 ? null : (state.storyEmptySinceSec ?? state.playheadSec);
  const emptySec = state.playheadSec - (state.storyEmptySinceSec ?? state.playheadSec);
  // Planned storyboard shots stay even when nobody is there.
  if (emptySec > EMPTY_STORY_SEC && !lock.storyboardOwned) {
    state.storyLock = state.storyEmptySinceSec = null;
    return undefined;
  }
  const isHot = sumImpulseHeatNear(state, lock, SCENE_REACH, 'pvp') > 14;
  return shotOf(`story_${lock.heroId ?? 'zone'}`, lock, [lock.reasonZh, lock.reasonEn], {
    score: 60 * lock.priority,
    priorityTier: Math.min(4, lock.priority),
    ...extentOf([lock, ...actors], 340),
    heatLevel: isHot ? (present.length >= 5 ? 'teamfight' : 'skirmish') : 'calm',
    focusHeroId: lock.heroId,
    isUrgent: lock.priority >= 4,
  });
}

/** Heroes who attack an epic monster or a structure. Among structures, only turrets create heat. */
function assaultCandidate(
  state: DirectorState,
  target: InterpolatedUnit,
  heroes: readonly InterpolatedUnit[],
): DirectorCandidate | undefined {
  const { kind, isEpic } = target;
  if (!isEpic && kind !== 'turret' && kind !== 'inhibitor' && kind !== 'nexus') return undefined;
  const attackers = heroes.filter((hero) => hero.team !== target.team && isWithin(hero, target, 1000));
  const health = hpShare(target);
  // Besides skipping undamaged targets, this guarantees at least one attacker for the mean point
  // and for attackers[0] below.
  if (attackers.length === 0 || health >= 1) return undefined;
  const heat = sumImpulseHeatNear(state, target, 500, isEpic ? 'epic' : 'siege');
  // An inhibitor or a nexus is exempt, since its heat would stay too low to pass. Lost health and
  // an enemy nearby are enough for them.
  if (heat < 4 && (isEpic || kind === 'turret')) return undefined;
  const isFalling = health < 0.35;
  const party = [target, ...attackers];
  const words = isEpic ? OBJECTIVE_WORDS : SIEGE_WORDS;
  // A turret at 30% health with two attackers scores 26 + 31.5 + 10 = 67.5 on tier 2. An epic
  // monster in the same condition gets 101.5 on tier 3.
  return shotOf(
    `assault_${target.id}`,
    pointBetween(target, meanPoint(attackers), 0.45),
    atPlace(state, target, words),
    {
      score: (kind === 'nexus' ? 260 : isEpic ? 60 : 26) + 45 * (1 - health) + 5 * attackers.length,
      priorityTier: kind === 'nexus' ? 4 : isEpic && isFalling ? 3 : isEpic || isFalling ? 2 : 1,
      ...extentOf(party, 520),
      heatLevel: 'objective',
      focusHeroId: attackers[0]!.id,
      isUrgent: isFalling,
      ...(isEpic ? { epicHpRatio: health } : { isStructureSiege: true }),
    },
  );
}

/** Heroes who gather before a monster spawns. */
export function setupCandidate(
  pit: Pit,
  respawnSec: number,
  heroes: readonly InterpolatedUnit[],
): DirectorCandidate | undefined {
  // The caller passes 0 when it has no timer for the pit, which ends here too.
  if (respawnSec <= 0 || respawnSec > SETUP_SEC) return undefined;
  const near = heroes.filter((hero) => isWithin(hero, pit, 1350));
  // With nobody near, some() does not run its callback, so near[0] is not read.
  const isContested = near.some(({ team }) => team !== near[0]!.team);
  // Two heroes of one team suffice only in the last 12 seconds and with at least one of them
  // within 1050. Otherwise it takes three, or both teams.
  const isPairInside = near.length >= 2 && respawnSec <= 12 && near.some((hero) => isWithin(hero, pit, 1050));
  if (!isContested && near.length < 3 && !isPairInside) return undefined;
  const party = [pit, ...near];
  const [zh, en] = pit.names;
  const left = `(${Math.ceil(respawnSec)}s)`;
  const words: TextPair = [
    `${zh}即将降临 · ${isContested ? '双方落位' : '落位布控'} ${left}`,
    `${en} Setup ${left}`,
  ];
  // Three heroes of both teams 8 s before the spawn score 54 + 1.2 * 7 + 15 = 77.4. The pit weighs
  // 0.65 of a hero in the centre, so the picture leans towards the players.
  return shotOf(
    `setup_${pit.type}`,
    meanPoint(party, (point) => (point === pit ? 0.65 : 1)),
    words,
    {
      score: (isContested ? 54 : 42) + 1.2 * (SETUP_SEC - respawnSec) + 5 * near.length,
      priorityTier: 2,
      ...extentOf(party, 580),
      pitType: pit.type,
      heatLevel: 'objective',
      focusHeroId: bestOf(near, (hero) => -distanceBetween(hero, pit))?.id ?? null,
    },
  );
}

/**
 * Kills within the picture are shown for a while. Elsewhere they are already over: only a very important
 * one is worth moving the camera, and only once.
 */
function addSpotlights(state: DirectorState, candidates: DirectorCandidate[]): void {
  for (const light of state.spotlights) {
    const { id, event, isClimax, labelZh: reasonZh, labelEn: reasonEn } = light;
    if (state.playheadSec > event.timeSec + beatSecOf(light)) continue;
    const isShown = isSpotlightNear(light, state.focus, SCENE_REACH);
    // A climax elsewhere is offered again in every frame until it has been in the picture once.
    // After that it no longer calls the camera back.
    if (!isShown && (light.offered || !isClimax)) continue;
    light.offered ||= isShown;
    // A climax rises from tier 2 to tier 4 as soon as the camera is there, which helps to hold the
    // shot.
    const priorityTier = isShown ? (isClimax ? 4 : 3) : 2;
    const fight = candidates.find((other) => isSpotlightNear(light, other, MAJOR_MOVE));
    if (fight) {
      // The fight keeps its id, so an active shot continues under the new caption. Its tier can
      // rise here but not fall.
      Object.assign(fight, { reasonZh, reasonEn, priorityTier: Math.max(priorityTier, fight.priorityTier) });
      continue;
    }
    const place = { x: event.coreX, y: event.coreY };
    candidates.push(
      shotOf(`kill_${id}`, place, [reasonZh, reasonEn], {
        score: light.weight / 2,
        priorityTier,
        heatLevel: event.isEpic ? 'objective' : 'skirmish',
        focusHeroId: state.findHero(event.killerId)?.id ?? null,
        isUrgent: true,
      }),
    );
  }
}

/** Prefers heroes already visible; after a long time, changes to the next one. */
function calmHero(state: DirectorState, heroes: readonly InterpolatedUnit[]): InterpolatedUnit | undefined {
  const { activeCandidate, activeCalmHeroId, playheadSec } = state;
  const pool = heroes.length > 0 ? heroes : state.lastAliveHeroes;
  const isWatching = activeCandidate?.id.startsWith('calm_') === true;
  // Counted from the later of the two times, so a hero gets the full period even if the camera has
  // just come back from a fight.
  const isTired = playheadSec - Math.max(state.lastCalmSwitchSec, state.activeSinceSec) > CALM_WATCH_SEC;
  if (isWatching && isTired && !state.storyboardActive) {
    // Without this reset, the rotation would move on in every frame once the time is up.
    state.lastCalmSwitchSec = playheadSec;
    // A cursor of 0 becomes 1 and picks the second hero. With an empty pool the index is NaN and
    // the result undefined, hence no quiet shot.
    return pool[++state.calmRotateCursor % pool.length];
  }
  const watched = isWatching ? pool.find(({ id }) => id === activeCalmHeroId) : undefined;
  // A hero already watched comes first, then the last one in focus or whoever is nearest to the
  // picture. The rotation serves only if nobody is within reach.
  return (
    watched ??
    findLocalHeroNear(state, state.focus, CROSS_MAP_MOVE, state.lastFocusHeroId) ??
    pool[state.calmRotateCursor % pool.length]
  );
}

function calmCandidate(state: DirectorState, hero: InterpolatedUnit): DirectorCandidate {
  // A hero chosen in any other way than by rotation also starts a new watching period.
  if (hero.id !== state.activeCalmHeroId) state.lastCalmSwitchSec = state.playheadSec;
  state.activeCalmHeroId = hero.id;
  const words = atPlace(state, hero, [`关注 ${hero.name}`, `Watching ${translate(hero.name)}`]);
  return shotOf(`calm_${hero.id}`, aheadOf(state, hero, { sec: 0.14, most: 80 }), words, {
    focusHeroId: hero.id,
  });
}

/** A quiet shot by default. */
function shotOf(
  id: string,
  place: Vec2,
  [reasonZh, reasonEn]: TextPair,
  more: Partial<DirectorCandidate>,
): DirectorCandidate {
  // The extra fields come last and replace the defaults. A field passed explicitly as undefined
  // would erase its default as well.
  return {
    id,
    score: 18,
    priorityTier: 1,
    ...insideMap(place),
    spread: 340,
    heatLevel: 'calm',
    focusHeroId: null,
    reasonZh,
    reasonEn,
    isUrgent: false,
    ...more,
  };
}
