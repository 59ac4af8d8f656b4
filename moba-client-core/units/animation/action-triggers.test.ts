/*
 * Checks when the animations of attacks, casts and emotes start, give way to one another and end.
 * Units are staged with a chosen set of clips and then driven in one of two ways: by calling the
 * triggers directly, or by changing the unit's own state and letting the stage run. The outcome is
 * read from the unit's visual record, mostly from the name of the held clip. Time passes through
 * `run`, so the seconds given there decide on which side of a time limit a step falls.
 */
import { describe, expect, it } from 'vitest';
import { StagedUnits, stagedUnit } from '#client/testing/staged-units';
import { computeAttackAnimDuration } from '#client/units/animation/action-triggers';
import { AnimState, WireCcFlags } from '#shared/wire/wire-enums';

const RIG = { idle: 2, run: 1, death: 1, attack1: 1, attack2: 1, cast1: 1 };

/**
 * The default name is one that no rule in action-triggers.ts singles out, so this hero gets the
 * general cast durations and combinations.
 */
async function stageHero(clips: Record<string, number> = RIG, heroId = 'somebody') {
  const hero = stagedUnit({ heroId });
  const stage = new StagedUnits({ [`hero_${heroId}`]: clips });
  await stage.show(hero).settle();
  return { hero, stage, record: stage.recordOf(hero), visuals: stage.visuals };
}

describe('attacks', () => {
  it('last as long as the attack speed allows', () => {
    const minion = stagedUnit({ kind: 'minion', heroId: undefined });
    const { visuals } = new StagedUnits().show(minion);
    const record = visuals.records.get(minion.id)!;
    const duration = (rate: number) => computeAttackAnimDuration(visuals.stage, record, 'attack1', rate);
    // At rate 1 a period is 1 / 0.65 = 1.54 s, and 76 % of it is 1.17. At 3.5 the period is 0.44
    // s, and 0.12 s less than that is the smaller value, 0.32. At 0.1 the upper bound of 1.35
    // applies.
    expect(duration(1)).toBeCloseTo(1.17, 2);
    expect(duration(3.5)).toBeCloseTo(0.32, 2);
    expect(duration(0.1)).toBe(1.35);
  });

  it('alternate, and are not started twice except for a critical hit', async () => {
    const { hero, stage, record, visuals } = await stageHero({ ...RIG, attack_crit: 1 });
    visuals.triggerAttackAnimation(hero.id);
    const first = record.actionLockClip;
    stage.run(0.05);
    visuals.triggerAttackAnimation(hero.id);
    expect(record.actionLockClip).toBe(first);
    // Only 0.05 s have passed, and a critical hit may replace a plain attack during its first 0.25
    // s.
    visuals.triggerAttackAnimation(hero.id, 1, undefined, true);
    expect(record.actionLockClip).toBe('attack_crit');
    // An attack is held for 1.35 s at most, so it is over after this. The critical clip leaves the
    // alternation as it was, so the next plain attack differs from the first.
    stage.run(1.5);
    visuals.triggerAttackAnimation(hero.id);
    expect(record.actionLockClip).not.toBe(first);
  });

  it('that land critically go on with the clip of a critical one, but start none afterwards', async () => {
    const { hero, stage, record, visuals } = await stageHero({ ...RIG, attack_crit: 1 });
    visuals.triggerAttackAnimation(hero.id);
    stage.run(0.15);
    const left = record.actionLockTimer;
    visuals.turnAttackCritical(hero.id);
    expect(record).toMatchObject({ actionLockClip: 'attack_crit', activeClipName: 'attack_crit' });
    // The new clip takes over the time that was left instead of getting a full duration.
    expect(record.actionLockTimer).toBeCloseTo(left);
    expect(record.activeAction!.time).toBeGreaterThan(0);
    stage.run(1.5);
    visuals.turnAttackCritical(hero.id);
    expect(record.actionLockClip).toBe(null);
  });

  it('run through all clips of a longer combination', async () => {
    const { hero, stage, record, visuals } = await stageHero({ ...RIG, attack3: 1 });
    // Each attack must end before the next trigger, which would otherwise be ignored and show the
    // same clip twice.
    const shown = [0, 1, 2, 3].map(() => {
      visuals.triggerAttackAnimation(hero.id);
      const clip = record.actionLockClip;
      stage.run(1.5);
      return clip;
    });
    expect(shown).toEqual(['attack1', 'attack2', 'attack3', 'attack1']);
  });
});

describe('casts and emotes', () => {
  it('are replaced at once by an ultimate, and a little later by another cast', async () => {
    const { hero, stage, record, visuals } = await stageHero();
    visuals.triggerCastAnimation(hero.id, false, 2);
    // The rig has no clip for slot 2, so the general `cast1` is used.
    expect([record.actionLockClip, record.actionLockDuration]).toEqual(['cast1', 0.5]);
    const startedAt = record.lastActionTriggerAt;
    stage.run(0.1);
    visuals.triggerCastAnimation(hero.id, false, 2);
    expect(record.lastActionTriggerAt).toBe(startedAt);
    visuals.triggerCastAnimation(hero.id, true, 3);
    // The rig has no `cast2` either: the lock keeps the name that was asked for.
    expect(record.actionLockClip).toBe('cast2');
  });

  it('start for nobody who is stunned, frozen or dead', () => {
    const stage = new StagedUnits();
    for (const changes of [
      { ccFlags: WireCcFlags.STUN },
      { ccFlags: WireCcFlags.FREEZE },
      { alive: false },
    ]) {
      const hero = stagedUnit(changes);
      stage.show(hero);
      stage.visuals.triggerAttackAnimation(hero.id);
      stage.visuals.triggerCastAnimation(hero.id);
      expect(stage.visuals.triggerEmoteAnimation(hero.id)).toBe(false);
      expect(stage.recordOf(hero).actionLockClip).toBeNull();
    }
    expect(stage.visuals.triggerEmoteAnimation(999)).toBe(false);
  });

  it('of dancing lasts until the hero walks', () => {
    const hero = stagedUnit();
    const stage = new StagedUnits().show(hero);
    expect(stage.visuals.triggerEmoteAnimation(hero.id, 2)).toBe(true);
    // Other emotes are held for 2.1 s and would be over by now, but a dance is held for 8.
    stage.run(3);
    expect(stage.recordOf(hero).actionLockClip).toBe('dance');
    hero.vx = 21;
    stage.run(0.02);
    expect(stage.recordOf(hero).actionLockClip).toBeNull();
  });
});

it('starts a movement again at full strength', async () => {
  const { hero, stage, record, visuals } = await stageHero();
  visuals.triggerEmoteAnimation(hero.id, 2);
  stage.run(0.2);
  visuals.triggerEmoteAnimation(hero.id, 2);
  // This is shorter than the fade of 0.08 s, so a restart that faded in from nothing would fail
  // here.
  stage.run(0.02);
  expect(record.activeAction?.getEffectiveWeight()).toBe(1);
});

describe('what the match reports', () => {
  it('starts each movement once, and walking ends an attack', async () => {
    const { hero, stage, record } = await stageHero();
    hero.animState = AnimState.Attack1;
    stage.run(0.2);
    const startedAt = record.lastActionTriggerAt;
    hero.animState = AnimState.Attack2;
    stage.run(0.05);
    expect(record.lastActionTriggerAt).toBe(startedAt);
    hero.animState = AnimState.Run;
    stage.run(0.05);
    expect([record.actionLockClip, record.activeClipName]).toEqual([null, 'run']);
  });

  it('starts a known hero cast again for another slot', async () => {
    const { hero, stage, record } = await stageHero({ ...RIG, cast_q: 0.3, cast_w: 0.3 }, 'libai');
    Object.assign(hero, { animState: AnimState.Cast1, castSkillId: 1 });
    stage.run(0.05);
    expect(record.actionLockClip).toBe('cast_q');
    // The state stays `Cast1`; only the skill changes. Skill ids count from 1 here and slots from
    // 0, so 2 leads to `cast_w`.
    hero.castSkillId = 2;
    stage.run(0.05);
    expect(record.actionLockClip).toBe('cast_w');
  });

  it('shows running only above a brisk pace, and then down to a slow one', async () => {
    const { hero, stage, record } = await stageHero();
    // The order matters: 20 shows running only because the hero was already running, while 30 from
    // a standstill does not.
    const shown = [30, 46, 20, 17].map((vx) => {
      hero.vx = vx;
      stage.run(0.02);
      return record.activeClipName;
    });
    expect(shown).toEqual(['idle', 'run', 'run', 'idle']);
  });
});
