/*
 * Plays the meteor intro in simulated frames and checks its events, hero timing, restart rules and
 * camera. A helper advances one intro to a given second and can be called again to continue from
 * there, so a test can stop at several moments of the same flight. Impact times appear as
 * literals, so changes to the schedule have to be repeated here.
 */
import { describe, expect, test } from 'vitest';
import type { CameraPose } from '#client/camera/camera-poses';
import { type ArrivingHero, XianxiaMeteorArrivalIntro } from '#client/scenery/opening/meteor-arrival-intro';
import { buildMapLayout } from '#core/map/map-layouts';

const MAP = buildMapLayout('classic_5v5');
const FRAME_SEC = 1 / 60;
/**
 * Lies far from red's landing area, so the intro's own camera and the player's cannot be confused.
 */
const PLAYER: CameraPose = { camPos: { x: 9, y: 20, z: 3 }, lookAt: { x: 9, y: 1, z: -9 }, fovDeg: 40 };

function fly(intro: XianxiaMeteorArrivalIntro, untilSec: number): string[] {
  const told: string[] = [];
  while (intro.isActive() && intro.getElapsedSec() < untilSec) {
    // The intro's own clock doubles as the match time, which therefore never jumps back or starts
    // late. The loop also ends when the intro finishes, so a limit of 99 means "to the end".
    const step = intro.update(intro.getElapsedSec(), FRAME_SEC);
    const at = intro.getElapsedSec().toFixed(1);
    if (step.justLaunched) told.push(`launch ${at}`);
    if (step.impactIntensity > 0) told.push(`${step.impactIntensity} ${at}`);
    if (step.localHeroJustLanded) told.push('local');
    if (step.justFinished) told.push(`end ${at} ${step.active}`);
  }
  return told;
}

function hero(id: number, isLocal = false): ArrivingHero {
  return { id, isLocal, team: 'red', x: 13000 + id, y: 13000 };
}

describe('meteor arrival', () => {
  test('reports the launch, the impacts of its own team and the end, once each', () => {
    const intro = new XianxiaMeteorArrivalIntro(MAP, 'red', 'low');
    // The local entry has no time because it is told in the same step as the impact of strength 1.
    const strikes = ['0.55 6.0', '0.55 6.2', '0.55 6.4', '0.72 7.3', '1 7.6', 'local'];
    expect(fly(intro, 99)).toEqual(['launch 1.2', ...strikes, 'end 10.0 false']);
    // A finished intro stays finished when match time simply runs on.
    expect(intro.update(10.1, FRAME_SEC)).toMatchObject({ active: false, justFinished: false });
    intro.dispose();
  });

  test('heroes rise as their own meteor strikes where they stand; the local one is last', () => {
    const intro = new XianxiaMeteorArrivalIntro(MAP, 'red', 'low');
    intro.syncHeroTargets([hero(4), hero(9, true), hero(2), hero(7)]);
    fly(intro, 6.2);
    // The first strike comes at about 6.0 s and a hero rises from 0.05 to 0.35 s after it, so at
    // 6.2 s hero 2 is about halfway up.
    const risen = (id: number) => intro.getHeroEmergenceProgress(id, 'red');
    // Places are assigned in the order of the ids, with the local hero in the third.
    expect([risen(2) > 0.4, risen(4), risen(7), risen(9)]).toEqual([true, 0, 0, 0]);
    fly(intro, 7.6);
    // Hero 9's meteor has just struck at 7.6 s, but landing counts only 0.05 s later. The unknown
    // id 55 falls back to the local hero's meteor and shares its answer.
    expect([2, 4, 7, 9, 55].map((id) => intro.hasHeroLanded(id, 'red'))).toEqual([
      true,
      true,
      true,
      false,
      false,
    ]);
    fly(intro, 7.85);
    const { camPos, lookAt } = intro.computeCameraPose(PLAYER);
    // Hero 9 stands at (13009, 13000) in map units, which is about (130, -130) in the scene.
    expect([camPos.x, lookAt.x, lookAt.z].map(Math.round)).toEqual([127, 130, -130]);
    fly(intro, 99);
    expect(intro.computeCameraPose(PLAYER)).toEqual({ ...PLAYER, rollDeg: 0 });
    intro.dispose();
    // Disposal must leave heroes fully visible, even those whose meteor is gone.
    expect(risen(9)).toBe(1);
  });

  test.each([
    [[11.5], false],
    [[10.9], true],
    [[0, 9, 30, 0.4], true],
  ])('a match first seen at, or rewound to, %s s plays it: %s', (times, isPlayed) => {
    const intro = new XianxiaMeteorArrivalIntro(MAP, 'blue', 'low');
    for (const time of times) intro.update(time, 0.5);
    expect(intro.isActive()).toBe(isPlayed);
    // A step of 0.5 s is cut to 0.08 s. In the rewound case three earlier steps had reached 0.24
    // s, so 0.08 proves that the clock began again.
    if (isPlayed) expect(intro.getElapsedSec()).toBeCloseTo(0.08);
    intro.dispose();
  });

  test.each(['cloud_pierce', 'tilted_orbit', 'three_cut_dive', 'counter_arc', 'unheard of'])(
    'the shot %s begins below the clouds, and dives onto the landing without a jump',
    (style) => {
      const intro = new XianxiaMeteorArrivalIntro(MAP, 'blue', 'low', style);
      expect(intro.computeCameraPose(PLAYER).camPos.y).toBeCloseTo(style === 'counter_arc' ? 13.5 : 15.5);
      fly(intro, 7.8);
      const before = intro.computeCameraPose(PLAYER).camPos;
      fly(intro, 7.9);
      const after = intro.computeCameraPose(PLAYER).camPos;
      expect(Math.hypot(after.x - before.x, after.y - before.y, after.z - before.z)).toBeLessThan(0.5);
      intro.dispose();
    },
  );

  test('a player with a rotated map keeps that view after the landing', () => {
    const intro = new XianxiaMeteorArrivalIntro(MAP, 'red', 'low');
    const turned = { ...PLAYER, camPos: { x: 130, y: 20, z: -140 }, lookAt: { x: 130, y: 1, z: -130 } };
    // Samples the pose soon after the landing, during the move back and just before the end. The
    // turned camera looks toward greater z, opposite to PLAYER, and must not swing round.
    for (const sec of [7.85, 8.8, 9.9]) {
      fly(intro, sec);
      const { camPos, lookAt } = intro.computeCameraPose(turned);
      expect(camPos.z).toBeLessThan(lookAt.z - 5);
    }
    intro.dispose();
  });
});
