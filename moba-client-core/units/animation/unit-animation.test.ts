/*
 * Stages a hero with given clip lengths, changes what the match reports about it, runs some frames
 * and reads from the record which clip plays, at what rate and how far it got. Changes to `hero`
 * take effect in the next frame that runs. The expected numbers follow from the speeds, timings
 * and update intervals of the animation code.
 */
import { Bone } from 'three';
import { expect, it } from 'vitest';
import { StagedUnits, stagedUnit } from '#client/testing/staged-units';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

const RIG = { idle: 2, run: 1, death: 2.5, attack1: 1, cast1: 0.96 };

async function stageHero(clips: Record<string, number> = RIG, changes: Partial<InterpolatedUnit> = {}) {
  const hero = stagedUnit({ heroId: 'somebody', ...changes });
  const stage = await new StagedUnits({ [`hero_${hero.heroId}`]: clips }).show(hero).settle();
  return { hero, stage, record: stage.recordOf(hero) };
}

const { SLOW, ROOT, STUN, RECALLING } = WireCcFlags;

// Walking at 105 plays at 105 / 210 = 0.5. Without a walk clip, running would play at 105 / 345 =
// 0.3, which is raised to the minimum of 0.45. Dash and Channel lack their own clips here, so a
// substitute plays at a fixed rate.
it.each<[state: Partial<InterpolatedUnit>, more: object, played: string, rate: number]>([
  [{ alive: false }, {}, 'death', 2],
  [{ ccFlags: STUN, vx: 300 }, { stun: 1 }, 'stun', 1],
  [{ ccFlags: RECALLING }, {}, 'idle', 1],
  [{ ccFlags: ROOT, animState: AnimState.Run }, {}, 'idle', 1],
  [{ ccFlags: SLOW, vx: 105 }, { walk: 1 }, 'walk', 0.5],
  [{ ccFlags: SLOW, vx: 105 }, {}, 'run', 0.45],
  [{ animState: AnimState.Run, animRate: 1.5 }, {}, 'run', 1.5],
  [{ animState: AnimState.Dash }, {}, 'run', 1.6],
  [{ animState: AnimState.Channel }, {}, 'cast1', 1.05],
])('shows %o of a model with %o as %s at the rate %d', async (state, more, played, rate) => {
  const { hero, stage, record } = await stageHero({ ...RIG, ...more });
  Object.assign(hero, state);
  stage.run(0.05);
  expect([record.activeAction?.getClip().name, record.activeAction?.timeScale]).toEqual([played, rate]);
});

it('lets only a spinning hero keep walking during the animation', async () => {
  for (const [heroId, clip] of [
    ['pk_jianxian', 'cast_e'],
    ['somebody', 'run'],
  ] as const) {
    const { hero, stage, record } = await stageHero({ ...RIG, cast_e: 1 }, { heroId });
    stage.visuals.triggerCastAnimation(hero.id, false, 2);
    hero.animState = AnimState.Run;
    // Running ends an ordinary cast once less than 0.4 of it is left. The first hero's `cast_e` is
    // protected from that and must still play after 2.9 s.
    stage.run(heroId === 'somebody' ? 0.35 : 2.9);
    expect(record.activeClipName).toBe(clip);
  }
});

it('moves the legs of a slowed hero whose speed varies around that of a walk', async () => {
  const { hero, stage, record } = await stageHero({ ...RIG, walk: 1 });
  hero.ccFlags = SLOW;
  // The speeds lie on both sides of 245, where walking begins, but below 270, where it ends. A
  // clip restarted at each change would stay near time zero.
  for (let i = 0; i < 12; i++) {
    hero.vx = i % 2 === 0 ? 240 : 250;
    stage.run(1 / 30);
  }
  expect(record.activeClipName).toBe('walk');
  expect(record.activeAction!.time).toBeGreaterThan(0.3);
});

it('stops a running hero in the middle of a step during a pause, and slows down with the match', async () => {
  const { hero, stage, record } = await stageHero();
  // At 345 the run clip plays at rate 1, so 0.2 s at half pace advance it by 0.1 s.
  hero.vx = 345;
  stage.run(0.4);
  const stepAt = (pace: number) => {
    const from = record.activeAction!.time;
    stage.visuals.setPace(pace);
    stage.run(0.2);
    return record.activeAction!.time - from;
  };
  expect(stepAt(0)).toBe(0);
  expect(stepAt(0.5)).toBeCloseTo(0.1);
});

it('plays a small movement of an idle hero after eight to twelve seconds', async () => {
  // With a single variation the random pick is certain, and its 5 s are still running after 12.1
  // s.
  const { stage, record } = await stageHero({ ...RIG, idle_break_2: 5 });
  stage.run(7.9);
  expect(record.activeClipName).toBe('idle');
  stage.run(4.2);
  expect(record.activeClipName).toBe('idle_break_2');
});

it.each([
  ['near', 20, AnimState.Run, 16],
  ['off the screen', 40, AnimState.Run, 4],
  ['far', 60, AnimState.Run, 0],
  ['far and striking', 60, AnimState.Attack1, 2],
])('updates a model that is %s as often as necessary', async (_, awayM, animState, steps) => {
  const { hero, stage, record } = await stageHero();
  hero.animState = animState;
  // Starts the new clip beforehand, because a change of clip updates the mixer at any distance.
  stage.run(0.02);
  const times = new Set([record.mixer!.time]);
  for (let frame = 0; frame < 16; frame += 1) {
    stage.visuals.syncUnits([hero], 1 / 60, { x: 30 + awayM, y: 0, z: -30 });
    times.add(record.mixer!.time);
  }
  // Whatever the record's id, 16 consecutive turns contain four multiples of 4 and two of 8.
  expect(times.size - 1).toBe(steps);
});

it('keeps feet above the ground, and resets returning models at once', async () => {
  const hero = stagedUnit();
  const stage = new StagedUnits({ hero_libai: RIG });
  const foot = Object.assign(new Bone(), { name: 'LeftFoot' });
  foot.position.y = -0.3;
  (await stage.templateOf('hero_libai')).add(foot);
  const record = (await stage.show(hero).settle()).recordOf(hero);
  hero.alive = false;
  record.footBones[0]!.position.y = 1;
  stage.run(1);
  expect(record.modelHolder.position.y).toBe(0);
  hero.alive = true;
  // No time passes here, so neither fading nor easing can produce the expected values.
  stage.run(0);
  expect(record.modelHolder.position.y).toBeCloseTo(0.325);
  expect(record.clips.get('death')?.getEffectiveWeight()).toBe(0);
});
