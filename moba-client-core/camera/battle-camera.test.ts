/*
 * Drives the battle camera frame by frame with made-up units and checks where its focus, distance
 * and position end up. The cases cover following a hero, peeking by minimap or key, aiming, free
 * flight, picking the ground and shaking. Most start from a camera that has already found its
 * hero, change the hero or the input, and let simulated time pass. No renderer is needed, since
 * the camera only computes its pose.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { BattleCamera, type BattleCameraOptions } from '#client/camera/battle-camera';
import { setTerrainElevationSampler } from '#client/platform/terrain-height';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const FRAME = 1 / 60;

/**
 * The cast hides that only a few fields exist. A test of code that reads another field has to pass
 * it in.
 */
function unit(fields: Partial<InterpolatedUnit>): InterpolatedUnit {
  const base = { id: 1, kind: 'hero', team: 'blue', x: 3000, y: 3000, alive: true, visible: true };
  return { ...base, ...fields } as InterpolatedUnit;
}

/**
 * The first update already puts the focus on the hero, so tests that use this start from a settled
 * view.
 */
function cameraOn(hero: InterpolatedUnit, options?: BattleCameraOptions): BattleCamera {
  const view = new BattleCamera(options);
  view.update(FRAME, hero, [hero]);
  return view;
}

/**
 * Without a hero, `units` has to be passed, because the default list would contain null.
 */
function run(view: BattleCamera, seconds: number, hero: InterpolatedUnit | null, units = [hero!]): void {
  // The small tolerance keeps rounding errors in the sum of frames from adding an extra one. A
  // duration of `FRAME` gives exactly one update.
  for (let t = 0; t < seconds - 1e-9; t += FRAME) view.update(FRAME, hero, units);
}

// The sampler is shared by the whole module, so the hills of one test would otherwise raise the
// ground in the next.
afterEach(() => setTerrainElevationSampler(null));

describe('battle camera', () => {
  it('stands behind its focus on the side of its player', () => {
    const view = new BattleCamera({ viewerTeam: 'red', flipRedSide: true });
    view.jumpToCore(7000, 7000);
    const { position } = view.camera;
    // The camera looks at (70, -70) from 19 m away, at an angle of 56 degrees and from the red player's side.
    expect(position.x).toBeCloseTo(70, 5);
    // 19 · sin 56° is 15.75 for the height, and 19 · cos 56° is 10.62 for the distance along the
    // ground.
    expect(position.y).toBeCloseTo(15.75, 2);
    expect(position.z).toBeCloseTo(-70 - 10.62, 2);
    view.setViewerTeam('blue');
    expect([view.yawRad, view.getFogViewMode()]).toEqual([0, 'blue']);
  });

  it('follows its hero, moves quickly after a dash and jumps after a teleport', () => {
    const hero = unit({});
    const view = cameraOn(hero);
    // The three moves of 100, 800 and 5100 units stand for a step, a dash and a teleport. The
    // first and last are followed within one frame, while the dash takes several.
    hero.x = 3100;
    view.update(FRAME, hero, [hero]);
    expect(view.getFocusCore()).toEqual({ x: 3100, y: 3000 });
    hero.x = 3900;
    view.update(FRAME, hero, [hero]);
    expect(view.focusCoreX).toBeGreaterThan(3101);
    expect(view.focusCoreX).toBeLessThan(3899);
    run(view, 1, hero);
    expect(view.focusCoreX).toBe(3900);
    hero.x = 9000;
    view.update(FRAME, hero, [hero]);
    expect(view.focusCoreX).toBe(9000);
  });

  it('shows a tapped spot of the minimap for three seconds, a dragged one until released', () => {
    const hero = unit({});
    const view = cameraOn(hero);
    view.jumpToCore(9000, 9000);
    run(view, 2.9, hero);
    expect(view.getFocusCore()).toEqual({ x: 9000, y: 9000 });
    run(view, 0.3, hero);
    expect(view.getFocusCore()).toEqual({ x: 3000, y: 3000 });
    view.beginMinimapDrag(8000, 8000);
    view.moveMinimapDrag(8500, 8000);
    run(view, 5, hero);
    expect(view.focusCoreX).toBe(8500);
    // Without a duration the press counts as infinitely long, hence not as a tap, and the view
    // returns in the next frame.
    view.endMinimapDrag();
    view.update(FRAME, hero, [hero]);
    expect(view.focusCoreX).toBe(3000);
  });

  it('stays with a dead hero, can be moved at the edges, and returns when the hero respawns', () => {
    const hero = unit({});
    const view = cameraOn(hero);
    hero.alive = false;
    // Just below the top edge. Half a second at the default 1800 units per second moves the focus
    // by 900, from 3000 to 3900.
    view.setPointerNormalized(0.5, 0.01);
    run(view, 0.5, hero);
    expect(view.focusCoreX).toBeCloseTo(3000, 6);
    expect(view.focusCoreY).toBeCloseTo(3900, 0);
    hero.alive = true;
    // The hero respawns elsewhere, so one frame has to be enough to bring the view there.
    hero.y = 900;
    view.update(FRAME, hero, [hero]);
    expect(view.focusCoreY).toBe(900);
  });

  it.each([
    ['pc', 13, 26],
    ['mobile', 13, 24],
    ['free', 3, 340],
  ] as const)('zooms in %s mode from %d to %d metres', (mode, nearest, farthest) => {
    const view = new BattleCamera({ mode });
    // Far more steps than needed, so that the limits decide the result. Only the target is
    // checked, because the actual distance follows it during updates.
    view.zoomByWheel(99);
    expect(view.getTargetDistanceMeters()).toBe(farthest);
    view.zoomByWheel(-99);
    expect(view.getTargetDistanceMeters()).toBe(nearest);
  });

  it('moves towards a distant aim and zooms out for a skill with a scope', () => {
    const hero = unit({});
    const view = cameraOn(hero, { mode: 'mobile' });
    view.setSkillAimOffset(3, 0, 2000, 1);
    run(view, 1, hero);
    expect(view.focusCoreX).toBeCloseTo(3650, 0);
    // With this shorter range the target offset is zero at once, whereas 2000 moved the focus by
    // 650 units.
    view.setSkillAimOffset(3, 0, 899, 1);
    expect(view.aimOffsetTarget).toEqual({ x: 0, y: 0 });

    const scoped = cameraOn(hero);
    for (const [range, distance] of [
      [2400, 70.08],
      [5000, 82],
      [1000, 46],
    ] as const) {
      scoped.setTacticalSkillZoom(true, range);
      // The target is set immediately, so no frames have to pass between the ranges.
      expect(scoped.skillZoomTargetDistM).toBeCloseTo(distance, 2);
    }
  });

  it('pans with a finger that drags a locked view, and springs back', () => {
    const hero = unit({});
    // On mobile the red side is flipped by default, which gives this view a yaw of 180 degrees.
    const view = cameraOn(hero, { mode: 'mobile', viewerTeam: 'red' });
    // At the default 9.5 map units per pixel, 100 pixels make 950 units.
    view.panMobileDrag(100, 0);
    view.update(FRAME, hero, [hero]);
    // For a red player the map is rotated, so right means west.
    expect(view.focusCoreX).toBeCloseTo(3000 - 950, 6);
    view.endMobileDrag();
    run(view, 1.5, hero);
    expect(view.getFocusCore()).toEqual({ x: 3000, y: 3000 });
  });

  it('follows a unit outside the visible area only to where it was last seen', () => {
    const view = new BattleCamera({ mode: 'free' });
    // A free camera would otherwise start with the fog mode `all`, not with the view of one team.
    view.setFogViewMode('blue');
    const enemy = unit({ id: 7, team: 'red', x: 6000, y: 6000 });
    view.followEntity(7);
    run(view, 2, null, [enemy]);
    expect(view.focusCoreX).toBeCloseTo(6000, 0);
    // The unit vanishes and moves in the same step, so following its real position would show up
    // as a focus near 9000.
    Object.assign(enemy, { visible: false, x: 9000 });
    run(view, 2, null, [enemy]);
    expect(view.focusCoreX).toBeCloseTo(6000, 0);
    view.setFreeKeys({ w: true });
    view.update(FRAME, null, [enemy]);
    expect(view.getFollowEntityId()).toBeNull();
  });

  it('shows an ally or the hero while the key for it is held', () => {
    const hero = unit({});
    // Neither the enemy nor the hero takes up a slot: slot 0 is the ally at 500, and slot 1 the
    // one at 9000.
    const units = [unit({ id: 2, team: 'red' }), hero, unit({ id: 3, x: 500 }), unit({ id: 4, x: 9000 })];
    const view = cameraOn(hero);
    view.setLocked(false);
    view.setAllyFocusSlot(1);
    run(view, FRAME, hero, units);
    expect(view.focusCoreX).toBe(9000);
    view.setAllyFocusSlot(null);
    view.setTempCenterHeld(true);
    run(view, FRAME, hero, units);
    // One frame after the key is pressed, the view is still on its way to the hero.
    expect(view.focusCoreX).toBeGreaterThan(7000);
    run(view, 1, hero, units);
    expect(view.focusCoreX).toBe(3000);
  });

  it('moves freely in its own direction, and reports when the viewer takes over from the director', () => {
    const view = new BattleCamera({ mode: 'free' });
    view.jumpToCore(7000, 7000);
    view.setDistanceMeters(20);
    view.nudgeYawDeg(90);
    view.setFreeKeys({ w: true, shift: true });
    run(view, 1, null, []);
    // After a quarter turn, up on the screen means towards smaller x, so `w` changes x and leaves
    // y alone.
    expect(view.getFocusCore()).toEqual({ x: expect.closeTo(3250), y: expect.closeTo(7000) });
    // The spy still calls the real method. It is set up only here, so that resets by the earlier
    // calls don't count.
    vi.spyOn(view.directorFlight, 'reset');
    view.panFreeByScreenDelta(10, 100);
    // With the default speed of 3.2, the 100 pixels change x by 320 and the 10 pixels change y by
    // -32, as the view is still turned.
    expect(view.getFocusCore()).toEqual({ x: expect.closeTo(3570), y: expect.closeTo(6968) });
    expect(view.directorFlight.reset).toHaveBeenCalledOnce();
  });

  it('finds the ground under the pointer, on hills too, and nothing in the sky', () => {
    setTerrainElevationSampler((x) => (x > 7000 ? 1.2 : 0));
    const view = new BattleCamera();
    // The focus and the point to be found both lie on the raised side, so a search on flat ground
    // at height 0 would miss the point.
    view.jumpToCore(7400, 5000);
    const screen = view.projectCoreToNormalized(7600, 5300)!;
    const ground = view.screenToGroundCore(screen.x, screen.y)!;
    expect(ground.x).toBeCloseTo(7600, 1);
    expect(ground.y).toBeCloseTo(5300, 1);
    view.setMode('free');
    // With so flat an angle, the upper edge of the picture shows the sky, and a ray through it
    // doesn't meet the ground.
    view.setFreeAngles(0, 15, 40);
    view.update(FRAME, null, []);
    expect(view.screenToGroundCore(0.5, 0)).toBeNull();
  });

  it('shakes for players, but not for spectators or those who want less motion', () => {
    const hero = unit({});
    const view = cameraOn(hero);
    // A copy is needed because the camera's position object changes in place with each frame.
    const rest = view.camera.position.clone();
    view.addScreenShake(0.65, 0.45);
    view.update(FRAME, hero, [hero]);
    expect(view.camera.position.distanceTo(rest)).toBeGreaterThan(0.05);
    // Longer than the shake's 0.45 seconds, after which the camera has to be back at its place.
    run(view, 0.5, hero);
    expect(view.camera.position.distanceTo(rest)).toBeLessThan(1e-6);
    view.setReducedMotion(true);
    view.addScreenShake();
    expect(view.shake.amplitudeM).toBe(0);
    // Reduced motion is switched off again so that the last check depends on the free mode alone.
    view.setReducedMotion(false);
    view.setMode('free');
    view.addScreenShake();
    expect(view.shake.amplitudeM).toBe(0);
  });
});
