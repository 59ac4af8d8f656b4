/*
 * Decides whether a team or a single hero sees a unit, and turns changes since the last update
 * into events. For living units outside the team, the rules run in a fixed order and the first
 * answer wins; the update loop then refreshes the visible set, last-seen times, hero places and
 * vision scores. The rules read the team's lit bushes and bitmap, so these must be updated first.
 * The question and the answer are shared records, so an answer must be read before the next
 * question is asked.
 */
import { distSq, isWithin } from '#core/kernel/geometry';
import { getFountainRadius } from '#core/map/fountain';
import type { PlayTeam } from '#core/model/basics';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type {
  HideReason,
  TeamVisionState,
  TempVisionZone,
  VisibilityResult,
  VisionObserver,
} from '#core/model/vision-records';
import {
  hasExactLineOfSight,
  hasNearbyObserverWithWallLos,
  hasWallFreeSight,
} from '#core/vision/line-of-sight';
import { sightRadiusOf, trueSightRadiusOf } from '#core/vision/observers';
import {
  BUSH_CLOSE_REVEAL,
  BUSH_ENTER_GRACE_SEC,
  FOUNTAIN_VISION_RADIUS,
  NEARSIGHT_RADIUS,
  STEALTH_CLOSE_REVEAL,
} from '#core/vision/vision-config';
import type { VisionMoment, VisionSystem, VisionUpdate } from '#core/vision/vision-system';

/**
 * The circumstances that the rules need besides team and unit. An update fills one record once and
 * then changes just `wasVisible` from unit to unit.
 */
export interface SightQuestion extends VisionMoment {
  /** Whether the team saw the unit in its previous update. */
  wasVisible: boolean;
  /**
   * If undefined, the rules search all `units`, work out each sight radius themselves and skip the
   * quick rejection by bitmap.
   */
  observers: readonly VisionObserver[] | undefined;
  /** Whether any enemy is revealed by an attack from a bush. */
  allyRevealActive: boolean;
}

/**
 * `null` means that no stealth effect is running, so the ordinary fog and bush rules apply.
 */
type StealthKind = 'invisibility' | 'camouflage' | null;

/**
 * Credited to the owner of the ward, zone or sweep that revealed a hero.
 */
const REVEAL_SCORE = 0.5;
/**
 * Counted for each pair of owner and hero; without it, a hero who stays revealed would score at
 * every update.
 */
const REVEAL_SCORE_COOLDOWN_SEC = 10;
/** Larger than any unit id, so that two ids can be combined into one number. */
const ID_SPAN = 0x1000000;

/** Whether a team sees a unit, decided by the first rule that applies. The result is a reused record. */
export function canTeamSeeUnit(
  vision: VisionSystem,
  team: PlayTeam,
  unit: Unit,
  question: SightQuestion,
): VisibilityResult {
  const stealthed = (unit.ccMask & CC_FLAGS.stealth) !== 0;
  const trueSight = (unit.ccMask & CC_FLAGS.true_sight) !== 0;
  if (trueSight && isUnderTrueSight(unit, team, question.timeSec))
    return answer(vision, true, 'fog', stealthed);
  // The mask alone is not enough: if no stealth effect is still running, the kind is null and the
  // unit is judged like any other.
  const stealthKind = stealthed ? stealthKindOf(unit, question.timeSec) : null;
  if (isDisabledBy(unit, team)) return answer(vision, true, 'stealth', stealthKind !== null);
  // Sweeps and true-sight zones come first, so they also find stealthed units. A unit that is
  // still stealthed after them goes to detection alone, so turning off the fog of war does not
  // reveal it.
  return (
    bySweep(vision, team, unit, question, stealthKind) ??
    byTrueSightZone(vision, team, unit, stealthKind) ??
    (stealthKind
      ? byStealthDetection(vision, team, unit, question, stealthKind)
      : vision.disableFogOfWar
        ? answer(vision, true, 'fog')
        : (byAttackReveal(vision, team, unit, question) ??
          byPlainZone(vision, team, unit) ??
          byObservers(vision, team, unit, question)))
  );
}

/** Whether one hero sees a unit; a hero with reduced vision sees less than its team. */
export function canSpecificViewerSeeUnit(
  vision: VisionSystem,
  viewer: Unit,
  target: Unit,
  timeSec: number,
): boolean {
  // Has to come before the lookup in `vision.teams`, which is kept for playing teams and not for
  // neutral units.
  if (viewer === target || viewer.team === 'neutral') return true;
  if ((viewer.ccMask & CC_FLAGS.nearsight) === 0)
    return vision.teams[viewer.team].visibleUnits.has(target.id);
  // From here on the team's sight no longer helps, so even allies beyond this radius are hidden
  // from the hero.
  if (distSq(viewer.x, viewer.y, target.x, target.y) > NEARSIGHT_RADIUS * NEARSIGHT_RADIUS) return false;
  if (target.team !== viewer.team && (target.ccMask & CC_FLAGS.stealth) !== 0) {
    // Within the nearsight radius a camouflaged enemy can be seen, but an invisible one needs a
    // running true-sight effect from the viewer's team.
    const seen =
      isUnderTrueSight(target, viewer.team, timeSec) || stealthKindOf(target, timeSec) === 'camouflage';
    if (!seen) return false;
  }
  // No lit bushes are passed, so bushes that teammates see into are not opened for this hero.
  return lineOfSight(vision, viewer, target);
}

/** Reused by every update. */
const question = {} as SightQuestion;

/** Updates the set of units that a team sees, and reports those that appeared or disappeared. */
export function updateTeamVisibleUnits(vision: VisionSystem, team: PlayTeam, moment: VisionUpdate): void {
  const { units, timeSec, tick, events } = moment;
  const state = vision.teams[team];
  const before = state.visibleUnits;
  // The two sets trade places and the older one is refilled, which avoids a new set per update. A
  // set kept by a caller therefore becomes the previous one and is emptied an update later.
  const now = state.prevVisibleUnits;
  state.visibleUnits = now;
  state.prevVisibleUnits = before;
  now.clear();
  question.units = units;
  question.timeSec = timeSec;
  question.getUnit = moment.getUnit;
  question.observers = vision.teamObserversScratch[team];
  question.allyRevealActive = vision.revealedAttackers.length > 0;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    const wasVisible = before.has(unit.id);
    if (!unit.alive) {
      // A dead unit that is not a hero is forgotten. A hero keeps its last-seen time, and
      // `loseSight` may still renew it.
      if (unit.kind !== 'hero') state.lastSeenAt.delete(unit.id);
      if (wasVisible) loseSight(state, team, unit, 'dead', moment);
      continue;
    }
    // Own units enter the set without an `EnterVision` event and without being put to the rules.
    if (unit.team === team) {
      now.add(unit.id);
      continue;
    }
    question.wasVisible = wasVisible;
    const result = canTeamSeeUnit(vision, team, unit, question);
    if (!result.visible) {
      if (wasVisible) loseSight(state, team, unit, result.hideReason, moment);
      continue;
    }
    now.add(unit.id);
    if (unit.kind === 'hero') noteHeroPlace(state, unit);
    if (!wasVisible) {
      events.emit({
        type: 'EnterVision',
        tick,
        timeSec,
        viewerTeam: team,
        unitId: unit.id,
        x: unit.x,
        y: unit.y,
        facing: unit.facing,
        hp: unit.hp,
        maxHp: unit.stats.maxHp,
        ccMask: unit.ccMask,
      });
    }
    // The mark limits the alert to one per reveal. It is removed when the hero is lost from sight
    // or is seen without being stealthed, and the next reveal then alerts again.
    if (!result.revealedStealth || unit.kind !== 'hero') state.prevRevealedStealth.delete(unit.id);
    else if (!state.prevRevealedStealth.has(unit.id)) {
      state.prevRevealedStealth.add(unit.id);
      events.emit({ type: 'StealthAlert', tick, timeSec, unitId: unit.id, state: 'revealed' });
    }
    if (result.revealerOwnerId !== undefined && unit.kind === 'hero') {
      scoreReveal(vision, result.revealerOwnerId, unit, moment);
    }
  }
  // Set last, because `loseSight` needs the time of the previous update: a unit seen at 10.0 and
  // lost at 10.1 was last seen at 10.0.
  state.updatedAt = timeSec;
}

/**
 * Changes the existing record in place, so an update creates an object just for a hero not yet
 * noted.
 */
function noteHeroPlace({ heroPlaces }: TeamVisionState, { id, x, y }: Unit): void {
  const place = heroPlaces.get(id);
  if (place) {
    place.x = x;
    place.y = y;
  } else heroPlaces.set(id, { x, y });
}

function loseSight(
  state: TeamVisionState,
  team: PlayTeam,
  unit: Unit,
  reason: HideReason | 'dead',
  { events, tick, timeSec }: VisionUpdate,
): void {
  state.prevRevealedStealth.delete(unit.id);
  // Own units are not remembered, and neither are dead units other than heroes.
  const isRemembered = unit.team !== team && (unit.alive || unit.kind === 'hero');
  if (isRemembered) state.lastSeenAt.set(unit.id, state.updatedAt);
  const { id: unitId, x: lastX, y: lastY } = unit;
  events.emit({ type: 'LeaveVision', tick, timeSec, viewerTeam: team, unitId, lastX, lastY, reason });
}

function scoreReveal(vision: VisionSystem, revealerId: number, unit: Unit, moment: VisionMoment): void {
  // Revealer 3 and unit 7 give 3 * 16777216 + 7 = 50331655. With both ids below the span the
  // result stays under 2^48, which a number holds exactly.
  const pair = revealerId * ID_SPAN + unit.id;
  if (moment.timeSec < (vision.revealScoreCooldown.get(pair) ?? 0)) return;
  // The wait starts even if the revealer no longer exists and nobody gets the score.
  vision.revealScoreCooldown.set(pair, moment.timeSec + REVEAL_SCORE_COOLDOWN_SEC);
  const revealer = moment.getUnit(revealerId);
  if (revealer) revealer.visionScore += REVEAL_SCORE;
}

/**
 * Overwrites the one result record of the vision system. The defaults clear the stealth flag and
 * owner left by an earlier answer. A reason is given for visible units too, but the update reads
 * it just for hidden ones.
 */
function answer(
  vision: VisionSystem,
  visible: boolean,
  hideReason: HideReason,
  revealedStealth = false,
  revealerOwnerId?: number,
): VisibilityResult {
  const result = vision.visResultScratch;
  result.visible = visible;
  result.hideReason = hideReason;
  result.revealedStealth = revealedStealth;
  result.revealerOwnerId = revealerOwnerId;
  return result;
}

function lineOfSight(
  vision: VisionSystem,
  viewer: Unit,
  unit: Unit,
  litBushes?: ReadonlySet<number>,
  grace = false,
): boolean {
  // During the grace period the bush that the unit has just entered is passed as ignored;
  // otherwise 0, which is no bush.
  const ignoredBush = grace ? unit.bushId : 0;
  return hasExactLineOfSight(vision.grids, viewer, unit, litBushes, ignoredBush, viewer.kind === 'turret');
}

// ---------------------------------------------------------------- states of the unit

function isUnderTrueSight(unit: Unit, team: PlayTeam, timeSec: number): boolean {
  for (const cc of unit.ccs) {
    // Counts for the team that applied the effect and no other; at exactly `expiresAt` it is
    // already over.
    if (cc.type === 'true_sight' && cc.sourceTeam === team && cc.expiresAt > timeSec) return true;
  }
  return false;
}

function stealthKindOf(unit: Unit, timeSec: number): StealthKind {
  for (const cc of unit.ccs) {
    // The first running effect in the list decides, and one without a kind counts as invisibility.
    if (cc.type === 'stealth' && cc.expiresAt > timeSec) return cc.stealthKind ?? 'invisibility';
  }
  return null;
}

/** Wards and traps disabled by the team's control wards or sweeps. */
function isDisabledBy(unit: Unit, team: PlayTeam): boolean {
  // A ward is judged by its ward data alone. Being disabled by another team does not reveal it to
  // this one.
  if (unit.wardData) return unit.wardData.disabled && unit.wardData.disabledByTeam === team;
  if (!unit.summonData?.isTrap) return false;
  return Boolean(unit.customState.trapDisabled) && unit.customState.trapDisabledByTeam === team;
}

// ---------------------------------------------------------------- the rules

function bySweep(
  vision: VisionSystem,
  team: PlayTeam,
  unit: Unit,
  { getUnit }: SightQuestion,
  stealthKind: StealthKind,
): VisibilityResult | undefined {
  for (const scanner of vision.scanners) {
    const owner = scanner.team === team ? getUnit(scanner.ownerId) : undefined;
    if (!owner?.alive || !hasWallFreeSight(vision.grids, owner, unit, scanner.radius)) continue;
    const hidden: HideReason = stealthKind ? 'stealth' : unit.bushId > 0 ? 'bush' : 'fog';
    // The owner is named only if the unit was stealthed or in a bush, so sweeping a unit that was
    // merely in fog earns no score.
    return answer(vision, true, hidden, stealthKind !== null, hidden === 'fog' ? undefined : scanner.ownerId);
  }
  return undefined;
}

function byTrueSightZone(
  vision: VisionSystem,
  team: PlayTeam,
  unit: Unit,
  stealthKind: StealthKind,
): VisibilityResult | undefined {
  for (const zone of vision.tempZones) {
    if (zone.team !== team || !zone.isTrueSight || !zoneCovers(zone, unit)) continue;
    return answer(vision, true, stealthKind ? 'stealth' : 'fog', stealthKind !== null, zone.ownerId);
  }
  return undefined;
}

/**
 * A zone that follows a unit covers that unit alone, whatever the distance. Its neighbours are not
 * covered, although the cells around it are lit.
 */
function zoneCovers(zone: TempVisionZone, unit: Unit): boolean {
  if (zone.targetUnitId !== undefined) return zone.targetUnitId === unit.id;
  return isWithin(zone, unit, zone.radius);
}

/**
 * Gives the final answer for a stealthed unit: the fountain first, then detectors with a clear
 * line, then closeness to a hero, which works against camouflage but not against invisibility.
 */
function byStealthDetection(
  vision: VisionSystem,
  team: PlayTeam,
  unit: Unit,
  { units, observers }: SightQuestion,
  stealthKind: StealthKind,
): VisibilityResult {
  const lit = vision.teams[team].litBushes;
  const fountain = vision.map.fountain[team];
  // The unit's radius is added, so it is found as soon as its edge reaches the circle.
  const fountainReach = getFountainRadius(vision.map) + unit.radius;
  if (isWithin(fountain, unit, fountainReach)) {
    return answer(vision, true, 'stealth', true);
  }
  for (const other of observers ? vision.detectors : units) {
    if (!other.alive || other.team !== team) continue;
    // A disabled ward gets a reach of 0 and is skipped.
    const reach = other.wardData?.disabled ? 0 : trueSightRadiusOf(other);
    if (reach === 0 || !isWithin(other, unit, reach)) continue;
    if (!lineOfSight(vision, other, unit, lit)) continue;
    // Only a ward has an owner to credit; for any other detector this is undefined and nobody
    // scores.
    return answer(vision, true, 'stealth', true, other.wardData?.ownerId);
  }
  if (stealthKind === 'camouflage') {
    for (const hero of units) {
      if (!hero.alive || hero.team !== team || hero.kind !== 'hero') continue;
      if (distSq(hero.x, hero.y, unit.x, unit.y) > STEALTH_CLOSE_REVEAL * STEALTH_CLOSE_REVEAL) continue;
      if (lineOfSight(vision, hero, unit, lit)) return answer(vision, true, 'stealth', true);
    }
  }
  return answer(vision, false, 'stealth');
}

/** A unit that attacked from a bush is visible, and so are its allies next to it. */
function byAttackReveal(
  vision: VisionSystem,
  team: PlayTeam,
  unit: Unit,
  question: SightQuestion,
): VisibilityResult | undefined {
  const { timeSec, units } = question;
  if (timeSec < unit.bushAttackRevealUntil && hasNearbyObserverWithWallLos(vision, team, unit, question)) {
    return answer(vision, true, 'bush');
  }
  // Without any revealed attacker the search through all units is skipped. Outside a bush there is
  // nothing to share, because bush 0 means none.
  if (!question.allyRevealActive || unit.bushId === 0 || unit.team === 'neutral') return undefined;
  for (const ally of units) {
    if (ally === unit || !ally.alive || ally.team !== unit.team || ally.bushId !== unit.bushId) continue;
    const at = timeSec < ally.bushAttackRevealUntil ? ally.bushAttackRevealPos : null;
    // Measured from where the ally attacked, not from where it stands now.
    if (!at || distSq(at.x, at.y, unit.x, unit.y) > BUSH_CLOSE_REVEAL * BUSH_CLOSE_REVEAL) continue;
    // The observer needs sight of the attacking ally, not of this unit.
    if (hasNearbyObserverWithWallLos(vision, team, ally, question)) return answer(vision, true, 'bush');
  }
  return undefined;
}

function byPlainZone(vision: VisionSystem, team: PlayTeam, unit: Unit): VisibilityResult | undefined {
  for (const zone of vision.tempZones) {
    if (zone.team !== team || zone.isTrueSight || !zoneCovers(zone, unit)) continue;
    // Plain zones reveal through walls and bushes, just as their cells are filled without
    // blocking. A shrine that does not follow a unit needs a clear line as well.
    if (zone.isCrabShrine && zone.targetUnitId === undefined && !shrineSees(vision, zone, unit)) continue;
    return answer(vision, true, 'fog', false, zone.ownerId);
  }
  return undefined;
}

/**
 * Builds a viewer at the shrine's centre that stands in no bush, matching the values its cells are
 * cast with.
 */
function shrineSees(vision: VisionSystem, zone: TempVisionZone, unit: Unit): boolean {
  const { x, y } = zone;
  const shrine = { x, y, visionLayer: vision.getVisionLayerAt(x, y), bushId: 0 };
  return hasExactLineOfSight(vision.grids, shrine, unit, vision.teams[zone.team].litBushes, 0, false);
}

function byObservers(
  vision: VisionSystem,
  team: PlayTeam,
  unit: Unit,
  question: SightQuestion,
): VisibilityResult {
  const { observers, timeSec, units } = question;
  const lit = vision.teams[team].litBushes;
  const inBush = unit.bushId > 0;
  // A unit that was in sight when it entered a bush stays visible for a short time, as long as an
  // observer still has a line to it. A unit that was not seen before gets no grace.
  const grace = inBush && question.wasVisible && timeSec - unit.enteredBushAt < BUSH_ENTER_GRACE_SEC;
  const hidden: HideReason = inBush ? 'bush' : 'fog';
  if (!grace) {
    // Cheap rejections come before the exact tests. Grace skips both, because the new bush may be
    // unlit and its cells dark.
    if (inBush && !lit.has(unit.bushId)) return answer(vision, false, 'bush');
    // Neighbouring cells count too, since a unit near a cell border can be in exact sight while
    // its own cell is unmarked.
    if (observers && !vision.isCellOrNeighborVisible(team, unit)) return answer(vision, false, hidden);
  }
  const fountain = vision.map.fountain[team];
  if (isWithin(fountain, unit, FOUNTAIN_VISION_RADIUS)) {
    return answer(vision, true, 'fog');
  }
  // One loop serves both lists. Prepared observers bring their radius along; plain units must
  // first be checked for their team.
  const count = observers ? observers.length : units.length;
  for (let i = 0; i < count; i++) {
    const observer = observers ? observers[i]!.unit : units[i]!;
    if (!observers && observer.team !== team) continue;
    const radius = observers ? observers[i]!.radius : sightRadiusOf(observer, timeSec);
    if (radius <= 0 || !isWithin(observer, unit, radius)) continue;
    if (!lineOfSight(vision, observer, unit, lit, grace)) continue;
    if (observer.wardData && (unit.kind === 'hero' || unit.kind === 'ward')) {
      // Noted for the ward that gives the answer. The search ends here, so another ward later in
      // the list that also sees the unit is not updated.
      observer.wardData.lastEnemySeenAt = timeSec;
    }
    return answer(vision, true, 'fog');
  }
  return answer(vision, false, hidden);
}
