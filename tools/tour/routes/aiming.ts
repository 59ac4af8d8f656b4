/*
 * Takes three pictures in one scripted match: aiming near a turret, standing closer to it, and
 * fighting a camp's monster. Positions are read from the running game, while skills and attacks go
 * through real input, by touch on a phone and by mouse and keyboard on a desktop. The order
 * matters, since each stop builds on where the hero was left and what it did before.
 */
import type { Vec2 } from '#core/model/basics';
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { Thumbs } from '../thumbs.ts';

/**
 * Runs in the page and picks the red turret nearest to (7400, 7400).
 */
const OUTER_TURRET = `battle.latestUnits.filter((unit) => unit.kind === 'turret' && unit.team === 'red')
  .map(({ x, y }) => ({ x, y })).sort((a, b) => Math.hypot(a.x - 7400, a.y - 7400) - Math.hypot(b.x - 7400, b.y - 7400))[0]`;
/**
 * This text is evaluated anew at each use, so it follows the monster as it moves and gives
 * undefined while none is near.
 */
const MONSTER = `battle.latestUnits.find((unit) => unit.isLarge && unit.visible && Math.hypot(unit.x - hero.x, unit.y - hero.y) < 800)`;

/**
 * Shows the markings on the ground: an aim indicator, the range of a turret and the leash of a camp. The hero
 * is moved between them directly.
 */
export const route: Route = {
  async walk(visitor) {
    const { page, isPhone } = visitor;
    await visitor.open('?autostart=5v5&hero=valeria_hex_sheriff&tier=novice&seed=1&quality=low&noworker');
    const player = new ScriptedPlayer(page);
    await player.takeTheClock();
    await player.play(26);
    const thumbs = await Thumbs.on(page);
    const { width, height } = page.viewportSize()!;
    const stop = async (name: string) => {
      await player.draw();
      await visitor.stop(name);
    };
    // The offset applies to both axes, so -760 puts the hero about 1075 units from the turret and
    // -450 about 636.
    const carryTo = ({ x, y }: Vec2, offset: number) => player.carryTo({ x: x + offset, y: y + offset });

    const turret = await player.read<Vec2>(OUTER_TURRET);
    await carryTo(turret, -760);
    if (isPhone) await thumbs.tap('levelup_0');
    else await page.keyboard.press('Control+KeyQ');
    await player.play(0.5);
    if (isPhone) await thumbs.hold(1, 'skill_0', { x: -10, y: -60 });
    else {
      // The mouse is moved before the key is pressed, so the pointer is already in place when
      // aiming starts.
      await page.mouse.move(0.52 * width, 0.2 * height);
      await page.keyboard.press('Shift+KeyQ');
    }
    await player.play(0.3);
    await stop('aim-at-the-ring');
    await (isPhone ? thumbs.lift(1) : page.mouse.click(0.52 * width, 0.2 * height));
    await carryTo(turret, -450);
    await stop('under-the-turret');

    const camp = await player.read<Vec2>(
      `battle.mapScene.riftMap.camps.find(({ team, campType }) => team === 'blue' && campType === 'gromp').pos`,
    );
    await carryTo(camp, 220);
    // Orders are needed until the camp appears, or a bot would take over from the player.
    for (let wait = 0; wait < 20 && !(await player.read(`Boolean(${MONSTER})`)); wait++) {
      // After 20 orders the loop gives up, even if no monster has appeared.
      await (isPhone ? thumbs.tap('ping_rally') : page.keyboard.press('KeyS'));
      await player.play(8);
    }
    // The projection gives shares of the screen, which the click below multiplies by width and
    // height to get pixels.
    const monster = await player.read<Vec2>(
      `battle.camera.projectCoreToNormalized(${MONSTER}.x, ${MONSTER}.y, 0.5)`,
    );
    if (isPhone) await thumbs.tap('attack');
    else await page.mouse.click(monster.x * width, monster.y * height, { button: 'right' });
    // The picture has to wait until the monster is engaged; `?.` covers the case that none is
    // found.
    await player.playUntil(`${MONSTER}?.monsterEngaged`, 5);
    await player.play(1);
    await stop('leash');
  },
};
