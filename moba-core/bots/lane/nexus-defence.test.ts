/*
 * Checks that a bot ordered to defend its base heads for four red minions at its open nexus,
 * although another wave or an enemy hero stands closer to it. Each run gives the bot one turn, and
 * the same set-up must succeed in classic_3v3 and fail in classic_5v5.
 */
import { expect, it } from 'vitest';
import { isWithin } from '#core/kernel/geometry';
import { botScenario } from '#core/testing/bot-scenario';
import { laneMinion } from '#core/testing/lane-scenario';

it('goes to the wave at its open nexus, past others and past enemy heroes', () => {
  const goesHome = (decoy: 'wave' | 'hero', modeId = 'classic_3v3') => {
    const match = botScenario({ map: 'real', modeId, structures: true, isQuiet: true, atSec: 1200 });
    const { x, y } = match.world.map.nexus.blue;
    // Applied to both axes, 1500 is about 2121 from the nexus, inside the 2500 where defendNexus
    // looks for intruders; 2500 is about 3536, so goHome has to decide.
    const away = decoy === 'wave' ? 1500 : 2500;
    const post = { x: x + away, y: y + away };
    const defender = match.bot('blue', { heroId: 'vespera', tier: 'hard', level: 12, ...post });
    match.assign(defender, { order: 'DEFEND_BASE', anchor: { x, y } });
    const wave = (at: number) => {
      for (let i = 0; i < 4; i++) laneMinion(match, 'red', 'melee', { lane: 'top', x: at, y: at + 40 * i });
    };
    wave(x + 300);
    if (decoy === 'wave') wave(post.x + 300);
    else match.hero('red', { x: post.x + 400, y: post.y, level: 3 });
    match.ticks(1);
    const nexus = match.world.allStructures.find(({ kind, team }) => kind === 'nexus' && team === 'blue');
    nexus!.selectable = true;
    match.turn(defender);
    const target = match.world.getUnit(defender.autoAttack.targetId ?? 0);
    // An attack on the home wave counts like a walk there.
    const goals = [...match.ordersOf(defender, 'Move'), ...(target ? [target] : [])];
    return goals.some((goal) => isWithin(goal, { x, y }, 600));
  };
  expect([goesHome('wave'), goesHome('hero')]).toEqual([true, true]);
  expect([goesHome('wave', 'classic_5v5'), goesHome('hero', 'classic_5v5')]).toEqual([false, false]);
});
