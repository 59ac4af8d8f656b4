/*
 * Checks where a bot aims at an enemy hero, in scenes whose answer can be worked out by hand. The
 * target stands 600 east of the shooter, so a sideways lead shows up purely in y. Random aiming
 * error is switched off through the profile, except in one test that turns it up to count the
 * random numbers drawn.
 */
import { describe, expect, it, vi } from 'vitest';
import { BotTierProfiles } from '#core/bots/difficulty/tier-profiles';
import { predictAimPoint } from '#core/bots/skills/aim';
import { applyCc } from '#core/combat/crowd-control-effects';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

/**
 * The aim is jittered only above 0.05 degrees, so exactly this value draws no random numbers.
 */
const STEADY = { aimAngleJitterDeg: 0.05 };

interface Shot {
  accuracy: number;
  castTime?: number;
  missileSpeed?: number;
  target?: Partial<Unit>;
}

/** Lets a bot shoot east at a target 600 away. Returns where it aims, relative to the target. */
function aimAt({ accuracy, castTime = 0.25, missileSpeed = 1200, target }: Shot, match = botScenario()) {
  const bot = match.bot('blue', { x: 3000, y: 3000 });
  const foe = match.hero('red', { x: 3600, y: 3000, set: target });
  const profile = { ...BotTierProfiles.hard, ...STEADY, aimLeadAccuracy: accuracy };
  const { x, y } = predictAimPoint(match.world, bot, foe, missileSpeed, castTime, profile);
  return [Math.round(x - foe.x), Math.round(y - foe.y)];
}

const CROSSING = { vx: 0, vy: 350 };
const DASH = { targetX: 3600, targetY: 3300, speed: 1000 } as Unit['activeDash'];

describe('an aim', () => {
  // Crossing: 0.25 s cast + 600 / 1200 s flight = 0.75 s, and 0.5 * 0.75 * 350 is 131. From
  // accuracy 0.55 on, the flight is solved as 0.552 s, so 0.7 * 0.802 * 350 gives 196. A missile
  // cannot catch a target fleeing at 2000, so the plain 0.75 s stays and gives 1500. The dash
  // takes 0.3 s, less than cast and flight, so the aim is its end.
  it.each<[string, Shot, [number, number]]>([
    ['without skill is where the target stands', { accuracy: 0, target: CROSSING }, [0, 0]],
    ['of half skill leads half the way', { accuracy: 0.5, target: CROSSING }, [0, 131]],
    ['of full skill meets a target that crosses', { accuracy: 0.7, target: CROSSING }, [0, 196]],
    ['never leads farther than a second and a half', { accuracy: 1, target: { vx: 2000, vy: 0 } }, [1500, 0]],
    ['waits at the end of a dash', { accuracy: 0.7, target: { ...CROSSING, activeDash: DASH } }, [0, 300]],
    ['of little skill does not', { accuracy: 0, target: { ...CROSSING, activeDash: DASH } }, [0, 0]],
  ])('%s', (_, shot, offset) => {
    expect(aimAt(shot)).toEqual(offset);
  });

  it('does not lead a target that is held for the duration of the cast, or winds up an attack', () => {
    const match = botScenario();
    const foe = match.hero('red', { x: 3600, y: 3000, set: CROSSING });
    const bot = match.bot('blue', { x: 3000, y: 3000 });
    const profile = { ...BotTierProfiles.hard, aimLeadAccuracy: 0.7, aimAngleJitterDeg: 90 };
    const draws = vi.spyOn(match.world.rng.ai, 'next');
    const aim = () => predictAimPoint(match.world, bot, foe, 1200, 0.5, profile);
    // The stun has to last min(0.25, 0.5 + 0.08) s, so 0.3 is enough even though the cast takes
    // longer.
    applyCc(foe, { type: 'stun', duration: 0.3, sourceId: bot.id, key: 'stun' }, 0);
    expect(aim()).toEqual({ x: 3600, y: 3000 });
    // The check for crowd control comes first, so the stun must be gone before the windup can
    // matter.
    Object.assign(foe, CROSSING, { ccs: [] });
    foe.autoAttack.phase = 'windup';
    expect(aim()).toEqual({ x: 3600, y: 3000 + 350 * 0.05 });
    expect(draws).not.toHaveBeenCalled();
    foe.autoAttack.phase = 'idle';
    aim();
    expect(draws).toHaveBeenCalledTimes(2);
  });

  it('shifts to the open side of a wall, and to where the target usually dodges', () => {
    const wall = [
      { x: 3300, y: 3100 },
      { x: 3900, y: 3100 },
      { x: 3900, y: 3200 },
      { x: 3300, y: 3200 },
    ];
    // The points tested lie 155 to either side of the aim: y = 3155 is inside the wall and 2845 is
    // open. Accuracy 0.9 is just enough for the larger lean of 22.
    expect(aimAt({ accuracy: 0.9 }, botScenario({ walls: [wall] }))).toEqual([0, -22]);

    const match = botScenario();
    const { foe, aim } = duel(match);
    const { enemyJukeHabits } = match.world.ai.tacticalMaps.blue.blackboard;
    enemyJukeHabits.set(foe.id, { sideBias: 1, samples: 2, lastUpdatedAt: 0 });
    expect(aim().y).toBe(3000 + 26);
    enemyJukeHabits.set(foe.id, { sideBias: 1, samples: 1, lastUpdatedAt: 0 });
    expect(aim().y).toBe(3000);
  });
});

function duel(match: BotScenario) {
  const bot = match.bot('blue', { x: 3000, y: 3000 });
  const foe = match.hero('red', { x: 3600, y: 3000 });
  const profile = { ...BotTierProfiles.doom, ...STEADY };
  const tactical = match.world.ai.tacticalMaps.blue;
  return { foe, aim: () => predictAimPoint(match.world, bot, foe, 1200, 0.25, profile, tactical) };
}
