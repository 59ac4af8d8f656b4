/*
 * Runs the whole director on a small staged match and checks where the camera looks, which caption
 * it shows and when it cuts. Most tests share a scene with two distant pairs of heroes, change its
 * units or send events, and then advance the clock in steps of 0.1 s. Pits, setups and the veil
 * that hides cuts are also tested directly.
 */
import { expect, test } from 'vitest';
import type { DirectorPose } from '#client/camera/camera-poses';
import { CutVeil } from '#client/director/cut-veil';
import type { CommentaryCue, DirectorKill } from '#client/director/director-records';
import { pitsOf } from '#client/director/pits';
import { setupCandidate } from '#client/director/shot-candidates';
import { SpectatorDirector } from '#client/director/spectator-director';
import { stagedUnit } from '#client/testing/staged-units';
import { buildMapLayout } from '#core/map/map-layouts';
import type { Vec2 } from '#core/model/basics';

/** Two heroes meet on the top lane, where the director is watching, and two others far away. */
function watch() {
  const director = new SpectatorDirector();
  const top = stagedUnit({ x: 2000, y: 12_000 });
  const bottom = stagedUnit({ x: 12_000, y: 2000 });
  const rivals = [
    stagedUnit({ team: 'red', x: 2500, y: 12_000 }),
    stagedUnit({ team: 'red', x: 12_500, y: 2000 }),
  ];
  // The same object is passed in every step, so tests change the match by modifying it or its
  // units.
  const frame = { timeSec: 100, units: [top, bottom, ...rivals] };
  const poses: (DirectorPose | null)[] = [];
  const run = (seconds: number) => {
    for (let step = 0; step < seconds * 10; step++) {
      frame.timeSec += 0.1;
      poses.push(director.update(0.1, frame));
    }
    return poses.at(-1)!;
  };
  // The director settles on the top lane first. Tests therefore start at about 104 s, and these
  // poses are already in the list.
  run(4);
  return { director, top, bottom, frame, poses, run };
}

/**
 * The default place lies between the two heroes on the top lane, hence within the picture.
 */
function killAt(timeSec: number, more?: Partial<DirectorKill>): DirectorKill {
  return {
    kind: 'kill',
    timeSec,
    coreX: 2200,
    coreY: 12_000,
    killerId: 1,
    victimId: 2,
    multiKill: 2,
    isFirstBlood: false,
    isEpic: false,
    ...more,
  };
}

test('it stays with one of two similar scenes, cuts once to a hero in danger, before the kill and during a remark, and sees him fall before it leaves', () => {
  const { director, top, bottom, frame, poses, run } = watch();
  // Low health alone is not the whole signal: a heavy blow between heroes is reported at the same
  // moment and place.
  const endanger = (hero: typeof top) => {
    hero.hp = 250;
    const { id: targetId, x: coreX, y: coreY } = hero;
    const blow = { amount: 700, isHeroVsHero: true, isEpicTarget: false, isTurretTarget: false };
    director.notifyEvent({ kind: 'damage', timeSec: frame.timeSec, coreX, coreY, targetId, ...blow });
  };
  // Both lanes are equally quiet, so nothing justifies leaving the first, even after more than 20
  // seconds.
  run(20);
  expect(director.getSnapshot()).toMatchObject({ heatLevel: 'calm', focusCoreY: 12_000 });
  // With priority 3, the remark ranks below a hero about to die and must give way to him.
  director.cueCommentaryFocus({ x: top.x, y: top.y, priority: 3, holdWallSec: 14, moveCamera: false });
  endanger(bottom);
  expect(run(0.5).focusY).toBeCloseTo(2000);
  run(5);
  // The list covers the whole run since the start, so this also proves that there was no earlier
  // cut.
  expect(poses.filter((pose) => pose?.transitionHint === 'cut')).toHaveLength(1);
  expect(director.getComfortMetrics().hardCuts).toBe(1);
  // Now the other lane calls while the watched hero dies. After 0.6 s the fall still holds the
  // camera, after 1.2 s it no longer does.
  endanger(top);
  bottom.alive = false;
  expect(run(0.6).focusY).toBeCloseTo(2000);
  expect(run(0.6).focusY).toBeCloseTo(12_000);
});

test('in a replay, it is there before a hero dies, and does not leave for a death that is over by then', () => {
  const { top, bottom, frame, run } = watch();
  const deathOf = ({ id, x, y }: typeof top, inSec: number) => {
    return { kind: 'kill', team: 'red', targetId: id, x, y, timeMs: 1000 * (frame.timeSec + inSec) };
  };
  // It is the earliest event, but has no complete position. It must be skipped without blocking
  // the two behind it.
  const nowhere = { ...deathOf(top, 7), y: undefined };
  Object.assign(frame, { coming: [nowhere, deathOf(bottom, 8), deathOf(top, 8.5)] });
  // The death on the bottom lane is still 7 s away, beyond the lead of 6 s. Two seconds later it
  // is 5 s away and the camera is there.
  expect(run(1).focusY).toBe(12_000);
  expect(run(2).focusY).toBeCloseTo(2000);
  // At 9.5 s both deaths are over. The one at 8.5 s happened while the camera was still held by
  // the first, so it is not visited afterwards.
  expect(run(6.5).focusY).toBeCloseTo(2000);

  // The marker says 'turret'. Only the unit with the same id reveals that it is an inhibitor and
  // worth a visit.
  const inhibitor = stagedUnit({ kind: 'inhibitor', x: 2000, y: 12_000 });
  frame.units.push(inhibitor);
  Object.assign(frame, { coming: [{ ...deathOf(inhibitor, 3), kind: 'turret' }] });
  expect(run(1).focusY).toBeCloseTo(12_000);
});

test('a double kill reported twice gives one climax, with a zoom in and out; a seek resets it, but no change of the view loses the chosen hero', () => {
  const { director, bottom, frame, run } = watch();
  director.setPreferredHeroId(bottom.id);
  director.setStyle('cinematic');
  const before = run(1);
  director.notifyEvent(killAt(frame.timeSec));
  // The second report differs by 0.8 s, yet must be merged with the first instead of adding
  // another spotlight.
  director.notifyEvent(killAt(frame.timeSec + 0.8));
  expect(run(0.5).pitchDeg).toBeCloseTo(before.pitchDeg - 2.7, 1);
  expect(director.state.spotlights).toMatchObject([{ weight: 261, isClimax: true }]);
  expect(director.getSnapshot()).toMatchObject({
    shotTagZh: '高光推镜',
    reasonEn: expect.stringContaining('Double Kill'),
  });
  run(2.8);
  expect(director.getSnapshot().shotTagZh).toBe('余韵拉镜');
  // A clock that runs backwards is how the director notices a seek.
  frame.timeSec -= 30;
  run(0.1);
  expect(director.state).toMatchObject({ spotlights: [], preferredHeroId: bottom.id });
  director.setFogViewMode('blue');
  expect(director.state.preferredHeroId).toBe(bottom.id);
});

const FAR = { x: 12_000, y: 2000 };
// Each row has the expected reason for refusal, the changes to a valid cue and an optional
// preparation of the director. Undefined as the reason means that the cue is accepted.
test.each<[string | undefined, Partial<CommentaryCue>, ((director: SpectatorDirector) => unknown)?]>([
  [undefined, FAR],
  ['paused', {}, (director) => [director.setEnabled(false), director.setPlaybackPaused(true)]],
  ['manual_override', {}, (director) => director.notifyManualOverride()],
  ['pov_locked', {}, (director) => director.setStyle('pov')],
  ['stale_epoch', { epoch: 1 }],
  ['expired', { validUntilSec: 50 }],
  ['not_visible_in_fog', {}, (director) => director.setFogViewMode('blue')],
  ['empty_scene', { x: 7000, y: 7000 }],
  ['off_screen_hold', { ...FAR, moveCamera: false }],
  [
    'lower_priority',
    FAR,
    (director) =>
      director.cueCommentaryFocus({ x: 2000, y: 12_000, priority: 4, holdWallSec: 5, moveCamera: true }),
  ],
  ['cooldown', FAR, ({ state }) => Object.assign(state, { lastCrossMapSwitchSec: state.playheadSec - 10 })],
  ['bounce_back', FAR, ({ state }) => state.recentShotOrigins.push({ ...FAR, leftAtSec: 100 })],
  [
    undefined,
    { ...FAR, storyboardOwned: true },
    ({ state }) => state.recentShotOrigins.push({ ...FAR, leftAtSec: 100 }),
  ],
])('a cue is refused with %s', (reason, wish, prepare) => {
  const { director, run } = watch();
  prepare?.(director);
  // Unless a row changes it, the cue asks for the place that is already in the picture, so that
  // distance is not the cause of a refusal.
  const cue = { x: 2000, y: 12_000, priority: 2, holdWallSec: 4, moveCamera: true, ...wish };
  expect(director.cueCommentaryFocusWithReceipt(cue).rejectReason).toBe(reason);
  // An accepted cue must also move the camera, not just return a receipt without a reason.
  if (!reason) expect(run(1).focusX).toBe(cue.x);
});

test.each([
  ['dies', { alive: false }, 'POV · Aftermath'],
  ['leaves the sight of the shown team', { visible: false }, 'POV · Out of sight'],
])(
  'the view of a hero who %s stays there for a while, then changes to the nearest hero',
  (_, change, caption) => {
    const { director, bottom, run } = watch();
    director.setPreferredHeroId(bottom.id);
    director.setStyle('pov');
    run(1);
    Object.assign(bottom, change);
    // Two seconds are still within the 2.2 s of the aftermath. The next half second passes its
    // end, and the rival 500 units away takes over.
    expect(run(2).focusX).toBe(12_000);
    expect(director.getSnapshot().reasonEn).toBe(caption);
    expect(run(0.5).focusX).toBe(12_500);
  },
);

test('the caption names the place as the map that is played has it', () => {
  const small = buildMapLayout('classic_3v3');
  const captionOf = (map: typeof small, place: Vec2) => {
    // A new director for each caption, so that no earlier shot influences the choice.
    const director = new SpectatorDirector(map);
    director.update(0.1, { timeSec: 100, units: [stagedUnit(place)] });
    return director.getSnapshot().reasonZh;
  };
  expect(captionOf(small, small.pits[0]!.center)).toContain('灵龙坑');
  expect(captionOf(small, { x: 10_000, y: 10_000 })).toContain('红方高地');
  expect(captionOf(buildMapLayout('aram'), { x: 6400, y: 1400 })).toContain('大桥');
});

test('a scene is announced when both teams wait at a pit before its monster appears', () => {
  const [pit] = pitsOf(buildMapLayout());
  const heroes = (['blue', 'blue', 'red'] as const).map((team) => stagedUnit({ team, x: pit!.x, y: pit!.y }));
  expect(setupCandidate(pit!, 8, heroes)).toMatchObject({
    score: expect.closeTo(77.4),
    reasonZh: '元素灵龙即将降临 · 双方落位 (8s)',
  });
  // Two heroes of one team 13 s ahead are too few: a pair counts only from 12 s on.
  expect(setupCandidate(pit!, 13, heroes.slice(0, 2))).toBeUndefined();
  // The array must match in length too, so this also checks that the small map has no second pit.
  expect(pitsOf(buildMapLayout('classic_3v3'))).toMatchObject([
    { type: 'dragon', x: expect.closeTo(6966, 0) },
  ]);
});

test('a cut happens while its transition covers the screen most', () => {
  const veil = new CutVeil();
  const pose = watch().run(0.1);
  // The pose that asks for the cut is held back at first. The cut is passed on with a later pose,
  // when the veil is strong enough, and happens only once.
  expect(veil.pass({ ...pose, transitionHint: 'cut' }, 0.1)).toBeNull();
  expect([veil.pass(pose, 0.2)?.transitionHint, veil.strength]).toEqual(['cut', 0.76]);
  expect([veil.pass(pose, 0.2)?.transitionHint, veil.strength]).toEqual(['glide', expect.closeTo(0.19)]);
});
