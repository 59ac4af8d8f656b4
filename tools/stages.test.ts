/*
 * Plays stages with scripted or random input and checks that the verification reaches the same
 * result, then alters claims and tickets and expects a refusal. `ticketFor` describes a run,
 * `playTicket` and `playWell` play it, and `holds` tells whether the check agrees.
 */
import { expect, test } from 'vitest';
import { stageChapters } from '#adventure/stage/catalog/campaign-stages';
import { createStageRandom } from '#adventure/stage/catalog/stage-random';
import type { StageInput, StageInputTrace } from '#adventure/stage/run/input-trace';
import { verifyStageRun } from '#adventure/stage/run/run-verification';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { SKILL_KEYS } from '#core/model/basics';
import { playTicket, playWell, ticketFor } from './stages/played-run';

const HEROES = [...HERO_DATA_TABLE.keys()];

test.each(HEROES)('%s wins the first stage, and the server agrees', (heroId) => {
  expect(playTicket(ticketFor('c1_s1', heroId))).toMatchObject({ holds: true, result: { victory: true } });
});

// The first two chapters are skipped, and the last stage of each remaining one is played.
test.each(stageChapters.slice(2))('the boss of chapter $chapter loses to skill', ({ stages }) => {
  for (const heroId of ['vagner', 'valeria_hex_sheriff'])
    expect(playWell(ticketFor(stages.at(-1)!.id, heroId)).result.victory, heroId).toBe(true);
});

test("the swordsman's drill can be passed", () => {
  const { result, holds } = playTicket(ticketFor('trial_pk_jianxian', 'pk_jianxian'));
  expect([holds, result.victory, result.completedSummaryZh]).toEqual([true, true, '试炼连段通过 3/3']);
});

test('with any input, and with a real or a legacy hero, the run ends and can be repeated exactly', () => {
  for (const [index, heroId] of HEROES.entries()) {
    // A seed per hero gives each its own input, which is the same every time the test runs.
    const random = createStageRandom(index + 1);
    const below = (count: number) => Math.floor(random() * count);
    // Indexes are often drawn past the end of a list, which gives undefined and so no input: a
    // spell is cast in 2 of 90 draws. One of the four rarer actions is added in 4 of 20, as
    // spreading undefined adds nothing.
    const press = (): StageInput => ({
      moveX: below(3) - 1,
      moveZ: random() - 0.5,
      attack: random() < 0.7,
      aimX: below(2) ? below(200) - 100 : undefined,
      aimZ: below(40) - 20,
      castSkill: SKILL_KEYS[below(20)],
      levelUpSkill: SKILL_KEYS[below(20)],
      castSpellSlot: ([0, 1] as const)[below(90)],
      ...[{ buyItemId: 'c_hp' }, { useItemSlot: below(9) - 1 }, { targetId: 'se_3' }, { recall: true }][
        below(20)
      ],
    });
    // Every third hero, from the first, plays the campaign stage and the others the tower floor.
    const ticket = {
      ...ticketFor(index % 3 ? 'tower_f10' : 'c3_s5', heroId, index),
      partyNames: ['me', 'a', 'b', 'c'],
    };
    // Every fourth hero has no combat data, which makes it the legacy kind.
    if (index % 4 === 0) ticket.build.combat = undefined;
    expect(playTicket(ticket, press).holds, heroId).toBe(true);
  }
});

test('a changed trace, hash, result or ticket is refused', () => {
  const ticket = ticketFor('tower_f1', 'pk_jianxian');
  const { claim, result } = playTicket(ticket);
  const trace = claim.trace as StageInputTrace;
  // The unchanged claim has to pass first, so that each refusal below is due to its one change.
  expect(verifyStageRun(ticket, claim)).toEqual({ ok: true, result });
  for (const [change, reason] of [
    [{ trace: 'all of it' }, 'malformed_trace'],
    [{ trace: trace.slice(0, -1) }, 'unfinished_run'],
    [{ trace: [[2 ** 50, 0, 0, 0, null, null]] }, 'hash_mismatch'],
    [{ verificationHash: '00000000' }, 'hash_mismatch'],
    [{ stars: result.stars + 1 }, 'result_mismatch'],
    [{ victory: !result.victory }, 'result_mismatch'],
    [{ elapsedSec: 1 }, 'result_mismatch'],
  ] as const) {
    expect(verifyStageRun(ticket, { ...claim, ...change })).toEqual({ ok: false, reason });
  }
  // Here the claim stays the same and the ticket changes. The reason for the refusal is left open.
  for (const change of [{ seed: 2 }, { floor: 2 }])
    expect(verifyStageRun({ ...ticket, ...change }, claim).ok).toBe(false);
});
