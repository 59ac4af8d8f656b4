/*
 * Keeps a time-ordered list of reserved camera shots and, on each drive call, tries to point the
 * camera at one of them. Shots enter through registration, which also settles conflicts with those
 * already stored. A drive call first books a shot for an uncovered fight, then drops expired
 * shots, weighs the shots of the spoken line, the next line and the nearest fight, and steers to
 * the winner. The last accepted cue is remembered, so that the same shot is not cued again on
 * every call. Code that changes a start time has to sort the list again.
 */
import type { CasterDirector } from '#app/caster/caster-director';
import { bestOf } from '#app/caster/facts/ranking';
import {
  FIGHT_PRIORITY,
  foreseeFightShot,
  SAME_SCENE,
  type StoryboardShot,
} from '#app/caster/lookahead/storyboard-shot';
import type { Hero, Moment } from '#app/caster/moment';
import { clamp, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

const MOST_SHOTS = 18;
const ABSORBED = { reach: 3000, slackSec: 2 };
/** A shot stays for this long after its climax, and while a line is about it, until the next is this close. */
const LEAVE_SEC = { after: 0.8, before: 5 };
const PLACE_SHOTS: ReadonlySet<string> = new Set(['siege', 'objective', 'opening', 'recap']);
/** How much of the camera's target is the main hero's position; the rest is the opponents' average. */
const PRIMARY_SHARE = 0.55;

/** Plans the shots of a delayed broadcast, so that the camera is in place before something happens. */
export class Storyboard {
  /** Sorted by start time. */
  shots: StoryboardShot[] = [];
  private active: { shot: StoryboardShot; cuedSec: number; holdUntilSec: number } | undefined;

  constructor(private readonly desk: CasterDirector) {}

  /**
   * A planned shot replaces an emergency shot of the same fight and shortens overlapping shots of lower
   * priority.
   */
  registerStoryboardShot(shot: StoryboardShot): StoryboardShot {
    // Goes from the latest start to the earliest. Absorbing an emergency shot can move the new
    // start back, and the shots tested after it are compared with that earlier start.
    const kept = this.shots.toReversed().filter((stored) => {
      const overlaps =
        stored.endSec >= shot.camStartSec - ABSORBED.slackSec &&
        stored.camStartSec <= shot.endSec + ABSORBED.slackSec;
      if (
        !shot.isEmergencyFight &&
        stored.isEmergencyFight &&
        overlaps &&
        isWithin(stored.fallback, shot.fallback, ABSORBED.reach)
      ) {
        shot.camStartSec = Math.min(shot.camStartSec, stored.camStartSec);
        return false;
      }
      // Shots that start after the new one has ended do not conflict with it.
      if (
        stored.camPriority >= shot.camPriority ||
        stored.endSec <= shot.camStartSec ||
        stored.camStartSec >= shot.endSec
      )
        return true;
      // The tail is cut and the rest must exceed 0.4 s. If the new shot starts at 14, one from 10
      // to 20 now ends at 13.92 and stays, while one that began at 13.6 keeps 0.32 s and is
      // dropped.
      stored.endSec = shot.camStartSec - 0.08;
      return stored.endSec - stored.camStartSec > 0.4;
    });
    this.shots = [...kept.reverse(), shot];
    this.sort();
    const oldSec = this.desk.state.lastMatchTimeSec - 12;
    // Stops at the first shot that ended within the last 12 s, so the list can stay longer than
    // the limit.
    while (this.shots.length > MOST_SHOTS && this.shots[0]!.endSec < oldSec) this.shots.shift();
    return shot;
  }

  retime(shot: StoryboardShot, camStartSec: number, leastEndSec: number): void {
    shot.camStartSec = camStartSec;
    // The end can move later but not earlier.
    shot.endSec = Math.max(shot.endSec, leastEndSec);
    this.sort();
  }

  /** Removes the shot when none of its lines are left. */
  release(shot: StoryboardShot): void {
    this.shots = this.shots.filter((stored) => stored !== shot);
    if (this.active?.shot !== shot) return;
    this.active = undefined;
    this.desk.engine.releaseDirectorCommentaryFocus();
  }

  clear(): void {
    this.shots = [];
    this.active = undefined;
  }

  fightShotsAt(nowSec: number): StoryboardShot[] {
    return this.liveAt(nowSec).filter(({ camPriority }) => camPriority >= FIGHT_PRIORITY);
  }

  driveUnifiedStoryboardCamera(moment: Moment): void {
    const { nowSec } = moment;
    const { playback, engine } = this.desk;
    // Comes before the choice, so that a fight found now can already win in this call.
    this.bookEmergency(moment);
    const spoken = playback.current?.planned?.shot;
    // The shot of the line being spoken outlives its end, because the choice looks it up in this
    // list.
    this.shots = this.shots.filter((shot) => shot.endSec >= nowSec - 1.5 || shot === spoken);
    // Of shots with the same climax, the last to start knows best who takes part in it.
    const fight = bestOf(
      this.fightShotsAt(nowSec)
        .filter((shot) => !isSeen(shot, nowSec))
        .toReversed(),
      ({ climaxSec, endSec }) => -(climaxSec ?? endSec),
    );
    const shot = this.choose(nowSec, fight);
    engine.setDirectorStoryboardActive(shot !== undefined);
    if (!shot) return;
    // Headlines are never interrupted, because their event would not be announced again.
    const isOutdone = spoken && (spoken.camPriority < shot.camPriority || !this.shots.includes(spoken));
    if (shot === fight && isOutdone && !playback.current?.headlineKey) playback.stopCurrentPlaybackOnly();
    // From 0.25 s after its climax a shot can no longer take the camera, but one that already has
    // it is still followed. Without a climax the difference is 0, so the shot does not count as
    // over.
    const isOver = nowSec - (shot.climaxSec ?? nowSec) > 0.25;
    if (!isOver || shot === this.active?.shot) this.steer(shot, moment);
  }

  private bookEmergency({ nowSec, map }: Moment): void {
    const { foresight } = this.desk.state;
    const { captions } = this.desk.script;
    const foreseen = foreseeFightShot(foresight.events, nowSec, (place, atSec, isClash) =>
      captions[isClash ? 'clash' : 'keyFight']({
        zone: foresight.describeLookaheadZoneZh(map, place, atSec),
      }),
    );
    if (!foreseen || nowSec - foreseen.shot.climaxSec > 0.15) return;
    const { shot, best } = foreseen;
    // A shot booked by an earlier call counts as well, which normally prevents a second booking
    // for the same fight.
    const isCovered = this.shots.some(
      (stored) =>
        stored.camPriority >= FIGHT_PRIORITY &&
        stored.camStartSec <= shot.camStartSec + 1.5 &&
        stored.endSec >= shot.climaxSec - 0.5 &&
        isWithin(stored.fallback, best, SAME_SCENE),
    );
    if (!isCovered) this.registerStoryboardShot(shot);
  }

  /**
   * Chooses between the shots of the current line, the next line and a fight; without those, any reserved
   * shot is used.
   */
  private choose(nowSec: number, fight: StoryboardShot | undefined): StoryboardShot | undefined {
    const { schedule, playback } = this.desk;
    const { current, activeEndSec } = playback;
    const [next] = schedule.lines;
    const spoken = this.shots.find((shot) => shot === current?.planned?.shot);
    const isEnding = activeEndSec - nowSec <= 0.85;
    // The camera may move ahead to the next line when nothing is being said, or in the last 0.85 s
    // of a line that is not more important.
    const mayPreRoll = next && (!current || (isEnding && next.priority >= current.priority));
    const upcoming =
      mayPreRoll && schedule.isDueWithin(next.priority >= 3 ? 3.2 : 1.6)
        ? this.shots.find((shot) => shot === next.planned.shot && shot.endSec >= nowSec)
        : undefined;
    const urgent = next && next.priority >= 4 ? upcoming : undefined;
    const isClose = (fight?.climaxSec ?? Infinity) - nowSec <= LEAVE_SEC.before;
    // A shot keeps the camera against a fight of equal priority until its own climax has been seen
    // and the fight is close. With climaxes at 100 and 106 it holds at 100.9, when the fight is
    // 5.1 s away, and gives way at 101.
    const holdsItsOwn = (shot?: StoryboardShot) =>
      shot && shot.camPriority >= (fight?.camPriority ?? 0) && !(isClose && isSeen(shot, nowSec));
    return (
      [spoken, urgent].find(holdsItsOwn) ??
      fight ??
      upcoming ??
      bestOf(this.liveAt(nowSec), ({ camPriority }) => camPriority)
    );
  }

  private steer(shot: StoryboardShot, moment: Moment): void {
    const { nowSec } = moment;
    const heroes = moment.inSight.filter(({ id }) => shot.focusHeroIds.includes(id));
    if (heroes.length === 0 && !PLACE_SHOTS.has(shot.kind)) return;
    const primary = heroes.find(({ id }) => id === shot.primaryHeroId) ?? heroes[0];
    // Up to the climax the opponents pull the target towards them; afterwards the empty list
    // leaves the main hero alone in focus.
    const target = primary
      ? aimAt(primary, nowSec < (shot.climaxSec ?? Infinity) ? heroes : [])
      : shot.fallback;
    const { active } = this;
    if (active?.shot === shot) {
      const isFar = primary
        ? !heroes.some((hero) => moment.isOnCamera(hero, 2100))
        : !moment.isOnCamera(target, 1900);
      const sinceSec = nowSec - active.cuedSec;
      // The same shot is cued again if it outlasts its hold or has drifted out of view. With 20 s
      // left the hold is capped at 13 s, so it is renewed at intervals of at least 1.5 s until it
      // reaches the end of the shot.
      if (!(shot.endSec > active.holdUntilSec && sinceSec >= 1.5) && !(isFar && sinceSec >= 1)) return;
    }
    const holdWallSec = clamp(shot.endSec - nowSec + 1, 2.8, 13);
    const { accepted } = this.desk.engine.cueDirectorCommentaryFocusWithReceipt({
      ...target,
      holdWallSec,
      moveCamera: true,
      forceCut: true,
      storyboardOwned: true,
      heroId: primary?.id ?? shot.primaryHeroId,
      heroIds: primary && heroes.map(({ id }) => id),
      priority: shot.camPriority,
      reasonZh: shot.reasonZh,
      reasonEn: shot.reasonZh,
    });
    // A refused cue leaves the old record in place, so the next call can try again.
    if (accepted) this.active = { shot, cuedSec: nowSec, holdUntilSec: nowSec + holdWallSec };
  }

  private liveAt(nowSec: number): StoryboardShot[] {
    return this.shots.filter(({ camStartSec, endSec }) => camStartSec <= nowSec && nowSec <= endSec);
  }

  private sort(): void {
    this.shots.sort((a, b) => a.camStartSec - b.camStartSec);
  }
}

/**
 * A shot without a climax never counts as seen.
 */
function isSeen({ climaxSec = Infinity }: StoryboardShot, nowSec: number): boolean {
  return nowSec - climaxSec > LEAVE_SEC.after;
}

/**
 * Allies do not affect the target. With the hero at x = 1000 and foes at 2000 and 3000, x becomes
 * 0.55 * 1000 + 0.45 * 2500 = 1675.
 */
function aimAt({ x, y, team }: Hero, heroes: readonly Hero[]): Vec2 {
  const foes = heroes.filter((hero) => hero.team !== team);
  if (foes.length === 0) return { x, y };
  const blend = (own: number, axis: 'x' | 'y') =>
    PRIMARY_SHARE * own + ((1 - PRIMARY_SHARE) * foes.reduce((sum, foe) => sum + foe[axis], 0)) / foes.length;
  return { x: blend(x, 'x'), y: blend(y, 'y') };
}
