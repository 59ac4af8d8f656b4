/*
 * Follows a match in time and answers, for a frame, with the pose from which to show it. Events
 * wait in the shared DirectorState until update runs; update then moves the playhead, applies
 * them, watches the heroes and, about ten times a second, chooses among shot candidates. Between
 * choices the focus and spread ease toward the active shot, and a composer for the current style
 * turns that into a pose. The viewer's settings live in the class itself, while knowledge of the
 * match lives in the state, which reset replaces as a whole. Code must therefore read this.state
 * again after anything that may reset it.
 */
import type { DirectorPose } from '#client/camera/camera-poses';
import { composeAuto, composeTactical } from '#client/director/broadcast-styles';
import { CINEMATIC_MOVES, type CinematicMove, composeCinematic } from '#client/director/cinematic-style';
import {
  ComfortMeter,
  type ComfortMetrics,
  calmed,
  type DirectorDiagnosticSample,
  recordDiagnosticSample,
} from '#client/director/comfort';
import { takeCue } from '#client/director/commentary-focus';
import type {
  CommentaryCue,
  CommentaryFocusReceipt,
  DirectorCandidate,
  DirectorEvent,
  DirectorFrame,
  HighlightLock,
} from '#client/director/director-records';
import { DirectorState, isStoryShot } from '#client/director/director-state';
import { applyEvent, beatSecOf, queueEvent } from '#client/director/event-intake';
import { watchHeroes } from '#client/director/hero-watch';
import { computePovPose } from '#client/director/pov-shot';
import { buildCandidates, lockedCandidate } from '#client/director/shot-candidates';
import { chooseShot } from '#client/director/shot-choice';
import { settingOf } from '#client/director/shot-setting';
import { easeToward } from '#client/platform/easing';
import { distanceBetween } from '#core/kernel/geometry';
import { buildMapLayout } from '#core/map/map-layouts';
import type { TextPair } from '#shared/text/text-pair';
import type { FogViewMode } from '#shared/transport/battle-transport';
import { DIRECTOR_STYLES, type DirectorSnapshot, type DirectorStyle } from '#shared/view/spectate-records';

const MANUAL: TextPair = ['手动自由运镜', 'Manual Camera'];
/**
 * There is no entry for "pov", because computePovPose makes that pose. When a highlight lock
 * forces directing in that style, computeStyledPose takes "auto" instead.
 */
const COMPOSERS = { auto: composeAuto, cinematic: composeCinematic, tactical: composeTactical };
/** How often the shot is chosen. It is composed in every frame. */
const CHOICE_SEC = 0.1;
/** If the match time changes by more than this in one frame, the viewer has jumped to another time. */
const LEAP_SEC = { back: 1, ahead: 4 };
/**
 * Counted from the end of the beat: with a beat of 3 s, a spotlight for an event at 60 s is
 * dropped once the match time passes 67 s.
 */
const SPOTLIGHT_AFTERGLOW_SEC = 4;
/**
 * Rates for easeToward. The spread follows far more slowly than the focus, so the framing widens
 * and narrows gently while the camera keeps up with its subject.
 */
const EASE_RATE = { focus: 7, spread: 1.6 };

/**
 * Controls the camera of spectated matches: receives events, chooses what to show and calculates the
 * camera's pose.
 */
export class SpectatorDirector {
  state: DirectorState;
  manualOverride = false;
  paused = false;
  private enabled = true;
  private style: DirectorStyle = 'auto';
  private epoch = 0;
  private fogViewMode: FogViewMode = 'all';
  private reducedMotion = false;
  /**
   * Goes up by one with every cut. It is not part of the state, so ids do not repeat after a
   * reset.
   */
  private cutTransitionId = 0;
  private sinceChoiceSec = Infinity;
  private comfort = new ComfortMeter();
  /** Null while diagnostics are switched off. */
  private diagnostics: DirectorDiagnosticSample[] | null = null;

  constructor(map = buildMapLayout()) {
    this.state = new DirectorState(map);
  }

  // ---------------------------------------------------------------- every frame

  /** The pose for the camera, or null while the director is switched off or there is nobody to show. */
  update(dtSec: number, frame: DirectorFrame): DirectorPose | null {
    // Must come first, since it may replace this.state. It also runs while the director is off, so
    // that events and heroes are up to date when it is switched on again.
    this.followMatch(dtSec, frame);
    const { state } = this;
    // A highlight lock overrides the hero's view: even in the style "pov" the shot is then chosen
    // by the director.
    const isChoosing = this.enabled && (this.style !== 'pov' || state.highlightLock !== null);
    // When the director starts to choose again, its earlier shot is outdated.
    if (!isChoosing) state.activeCandidate = null;
    if (!this.enabled) return null;
    const pose = isChoosing ? this.direct(dtSec, frame) : computePovPose(state);
    return pose && this.finalizePose(pose, dtSec);
  }

  private followMatch(dtSec: number, { timeSec, units }: DirectorFrame): void {
    const leapSec = timeSec - this.state.playheadSec;
    // From 100 s, a frame at 98.5 s or 105 s is a leap, while 99 s and 104 s still count as normal
    // play. The first frame after a reset has no playhead to compare with.
    if (this.state.hasPlayhead && (leapSec < -LEAP_SEC.back || leapSec > LEAP_SEC.ahead)) {
      // The lock has to outlive the reset, or jumping to a highlight would lose the highlight.
      // Events still waiting in the old state are dropped with it.
      const { highlightLock } = this.state;
      this.reset();
      this.state.highlightLock = highlightLock;
    }
    const { state } = this;
    state.playheadSec = timeSec;
    state.hasPlayhead = true;
    for (const event of state.pendingEvents) applyEvent(state, event);
    state.pendingEvents.length = 0;
    // Looks at the first spotlight alone, so at most one is dropped in a frame and the next has to
    // wait for the following frame.
    const oldest = state.spotlights[0];
    if (oldest && timeSec > oldest.event.timeSec + beatSecOf(oldest) + SPOTLIGHT_AFTERGLOW_SEC)
      state.spotlights.shift();
    watchHeroes(state, units, dtSec);
  }

  private direct(dtSec: number, frame: DirectorFrame): DirectorPose | null {
    const { state } = this;
    this.sinceChoiceSec += dtSec;
    // The time since the last choice starts again from 0 without carrying over the excess: with
    // frames of 0.04 s, a choice falls on every third one, at 0.12 s. Without an active shot there
    // is no waiting.
    const isCut = (this.sinceChoiceSec >= CHOICE_SEC || !state.activeCandidate) && this.chooseAgain(frame);
    const shot = state.activeCandidate;
    if (!shot) return null;
    const { focus } = state;
    // An infinite time step brings the easing to its target at once. After a cut or for the first
    // shot, the camera must not glide over from the old place.
    const easedSec = isCut || !state.smoothedInitialized ? Infinity : dtSec;
    focus.x = easeToward(focus.x, shot.x, EASE_RATE.focus, easedSec);
    focus.y = easeToward(focus.y, shot.y, EASE_RATE.focus, easedSec);
    state.smoothedSpread = easeToward(state.smoothedSpread, shot.spread, EASE_RATE.spread, easedSec);
    state.smoothedInitialized = true;
    // The eased values go into a copy, so the active candidate keeps its true position as the
    // target for later frames.
    return this.computeStyledPose({ ...shot, ...focus, spread: state.smoothedSpread }, isCut, dtSec);
  }

  /** Returns whether to cut to the new shot. */
  private chooseAgain(frame: DirectorFrame): boolean {
    const { state, diagnostics, epoch } = this;
    this.sinceChoiceSec = 0;
    const candidates = buildCandidates(state, frame);
    const { shot, holdReason } = chooseShot(state, candidates, lockedCandidate(state, frame));
    // With nothing to choose, an active shot that is still set stays in use and direct goes on
    // easing toward it.
    if (!shot) return false;
    const before = state.activeCandidate;
    // The distance counts from the previous shot or, if there is none, from where the eased focus
    // stands now.
    const isCut = state.recordShotMove(distanceBetween(shot, before ?? state.focus));
    if (isCut) this.cutTransitionId++;
    // The camera does not come back to what a remark was about.
    if (isCut && !isStoryShot(shot)) this.releaseCommentaryFocus();
    if (!before) state.activeSinceSec = state.playheadSec;
    // A held shot is the same object as before and keeps its missing time; any other object clears
    // it.
    if (shot !== before) state.missingSinceSec = null;
    // Must follow the release above, which may clear activeCandidate and would otherwise discard
    // the new shot.
    state.activeCandidate = shot;
    // These last values stay when activeCandidate is cleared, so that getSnapshot still has
    // something to report.
    state.lastHeatLevel = shot.heatLevel;
    state.lastFocusHeroId = shot.focusHeroId;
    state.lastReason = [shot.reasonZh, shot.reasonEn];
    if (diagnostics) recordDiagnosticSample(diagnostics, state, { epoch, holdReason, candidates });
    return isCut;
  }

  computeStyledPose(shot: DirectorCandidate, isCut: boolean, dtSec = 0.033): DirectorPose {
    // Inside update, cutTransitionId has already been raised when this runs, so the pose of a cut
    // carries the new id.
    const pose = COMPOSERS[this.style === 'pov' ? 'auto' : this.style](settingOf(this.state, shot), dtSec);
    return isCut ? { ...pose, transitionHint: 'cut', cutTransitionId: this.cutTransitionId } : pose;
  }

  finalizePose(pose: DirectorPose, dtSec: number): DirectorPose {
    // Measured before calming, so the metrics describe the director's own movement even with
    // reduced motion.
    this.comfort.note(pose, dtSec, this.state);
    return this.reducedMotion ? calmed(pose) : pose;
  }

  notifyEvent(event: DirectorEvent): void {
    queueEvent(this.state, event);
  }

  /** Forgets the match, but keeps the viewer's settings and the hero whom he follows. */
  reset(): void {
    const { map, preferredHeroId } = this.state;
    this.state = new DirectorState(map);
    this.state.preferredHeroId = preferredHeroId;
    this.comfort = new ComfortMeter();
    // Null stays null. Otherwise a new array begins, and one handed out earlier by getDiagnostics
    // keeps its samples.
    this.diagnostics &&= [];
  }

  // ---------------------------------------------------------------- the viewer

  isEnabled(): boolean {
    return this.enabled;
  }

  setEnabled(on: boolean): void {
    // Reads manualOverride before it is cleared below. Switching on a director that already runs
    // leaves the commentary's shot alone.
    if (!on || this.manualOverride) this.releaseCommentaryFocus();
    this.enabled = on;
    if (on) this.manualOverride = false;
  }

  /** Returns whether it is now switched on. */
  toggle(): boolean {
    this.setEnabled(!this.enabled);
    return this.enabled;
  }

  getStyle(): DirectorStyle {
    return this.style;
  }

  /**
   * Choosing a style also switches the director on and ends a manual override. Choosing
   * "cinematic" again starts over from the first move.
   */
  setStyle(style: DirectorStyle): void {
    if (style !== this.style) this.releaseCommentaryFocus();
    this.style = style;
    this.setEnabled(true);
    if (style === 'cinematic') this.startMove(0);
  }

  cycleStyle(): DirectorStyle {
    this.setStyle(DIRECTOR_STYLES[(DIRECTOR_STYLES.indexOf(this.style) + 1) % DIRECTOR_STYLES.length]!);
    return this.style;
  }

  nextCinematicShot(): CinematicMove {
    this.setEnabled(true);
    // Set directly, because setStyle would go back to move 0 and the next move could not be
    // reached. After the last move the index wraps to 0.
    this.style = 'cinematic';
    this.startMove((this.state.shotMoveIndex + 1) % CINEMATIC_MOVES.length);
    return this.getActiveCinematicMove();
  }

  getActiveCinematicMove(): CinematicMove {
    return CINEMATIC_MOVES[this.state.shotMoveIndex]!;
  }

  private startMove(index: number): void {
    this.state.shotMoveIndex = index;
    this.state.shotMoveStartSec = this.state.playheadSec;
  }

  /** The hero whom the style "pov" follows. */
  setPreferredHeroId(id: number | null): void {
    // The last position belongs to the former hero and must not serve for the new one.
    if (id !== this.state.preferredHeroId) this.state.povLastAlivePos = null;
    this.state.preferredHeroId = id;
  }

  setHighlightFocusOverride(lock: HighlightLock | null): void {
    // The reset comes before the lock is stored, since it would drop it. Passing null when no lock
    // is set changes nothing, and releasing a lock does not switch the director off.
    if (lock || this.state.highlightLock) this.reset();
    this.state.highlightLock = lock;
    if (lock) this.setEnabled(true);
  }

  /** The viewer has moved the camera. */
  notifyManualOverride(): void {
    // Further movements during the same override end here, so one long drag does the work once.
    if (!this.enabled && this.manualOverride) return;
    this.setEnabled(false);
    this.manualOverride = true;
    this.state.activeCandidate = this.state.missingSinceSec = null;
  }

  setPlaybackPaused(paused: boolean): void {
    this.paused = paused;
    if (paused) this.releaseCommentaryFocus();
  }

  getFogViewMode(): FogViewMode {
    return this.fogViewMode;
  }

  setFogViewMode(view: FogViewMode): void {
    // What was gathered under one view of the fog is not carried into another.
    if (view !== this.fogViewMode) this.reset();
    this.fogViewMode = view;
  }

  isReducedMotion(): boolean {
    return this.reducedMotion;
  }

  setReducedMotion(reduced: boolean): void {
    this.reducedMotion = reduced;
  }

  getSnapshot(): DirectorSnapshot {
    const { enabled, style, manualOverride } = this;
    const {
      lastReason,
      lastShotTag,
      lastHeatLevel: heatLevel,
      lastFocusHeroId: focusHeroId,
      focus,
    } = this.state;
    // While the director is off, the reason names the manual camera, but the tag, heat and hero
    // are still those of the last shot.
    const [reasonZh, reasonEn] = enabled ? lastReason : MANUAL;
    const [shotTagZh, shotTagEn] = lastShotTag;
    return {
      enabled,
      style,
      manualOverride,
      reasonZh,
      reasonEn,
      shotTagZh,
      shotTagEn,
      heatLevel,
      focusHeroId,
      focusCoreX: focus.x,
      focusCoreY: focus.y,
    };
  }

  // ---------------------------------------------------------------- the commentary

  cueCommentaryFocus(cue: CommentaryCue): boolean {
    return this.cueCommentaryFocusWithReceipt(cue).accepted;
  }

  cueCommentaryFocusWithReceipt(cue: CommentaryCue): CommentaryFocusReceipt {
    // takeCue works on the director itself, so the state is read after it.
    const rejectReason = takeCue(this, cue);
    const { activeCandidate: active, focus, playheadSec } = this.state;
    // A cue for hero 7 at 12.34 s gives story_7_123, and one without a hero gives story_zone_123.
    const shotId = `story_${cue.heroId ?? 'zone'}_${Math.round(playheadSec * 10)}`;
    return {
      ...(rejectReason ? { accepted: false, rejectReason } : { accepted: true, shotId }),
      epoch: this.epoch,
      activeCandidateId: active?.id ?? null,
      activePriorityTier: active?.priorityTier ?? 0,
      focusX: focus.x,
      focusY: focus.y,
    };
  }

  releaseCommentaryFocus(): void {
    const { state } = this;
    // An ordinary shot carries on. Once a story shot is cleared, the next directed frame chooses
    // without waiting for CHOICE_SEC.
    if (isStoryShot(state.activeCandidate)) state.activeCandidate = state.missingSinceSec = null;
    state.storyLock = state.storyEmptySinceSec = null;
  }

  /** While the commentary follows a planned sequence, quiet shots do not change by themselves. */
  setStoryboardActive(on: boolean): void {
    this.state.storyboardActive = on;
  }

  getEpoch(): number {
    return this.epoch;
  }

  /** Cues that belong to another epoch are refused. */
  setEpoch(epoch: number): void {
    // 3.7 becomes 3 and -2 becomes 0. Setting the current epoch again keeps the commentary's shot.
    const whole = Math.max(0, Math.floor(epoch));
    if (whole !== this.epoch) this.releaseCommentaryFocus();
    this.epoch = whole;
  }

  // ---------------------------------------------------------------- tuning

  getComfortMetrics(): ComfortMetrics {
    return this.comfort.read();
  }

  setDiagnosticsEnabled(on: boolean): void {
    // Switching on twice keeps the samples gathered so far; switching off discards them.
    this.diagnostics = on ? (this.diagnostics ?? []) : null;
  }

  getDiagnostics(): readonly DirectorDiagnosticSample[] {
    return this.diagnostics ?? [];
  }
}
