/*
 * Sets up the same scene for two heroes by changing the world directly: an ally close by, a skill
 * at rank 1 and no need to earn either. Each hero first shields the ally by aiming, then itself
 * once the ally is far away. The waits on shields prove who got the help before a picture is
 * taken.
 */
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { Thumbs } from '../thumbs.ts';

const OWN = `world.getUnit(hero.id)`;
/**
 * Reads the units last shown, while changes go through world.getUnit with the id found here.
 */
const FRIEND = `battle.latestUnits.find((unit) => unit.kind === 'hero' && unit.team === hero.team && unit.id !== hero.id)`;
const PLACE = { x: 4600, y: 5600 };

/**
 * Shows who gets a shield: the ally at whom the player points, or else the own hero. On a phone, a stunned hero
 * then smites a monster.
 */
export const route: Route = {
  async walk(visitor) {
    const { page, isPhone } = visitor;
    const { width, height } = page.viewportSize()!;
    const thumbs = await Thumbs.on(page);
    const player = new ScriptedPlayer(page);
    const stop = async (name: string): Promise<void> => {
      await player.draw();
      await visitor.stop(name);
    };

    for (const [heroId, key, slot] of [
      ['agis', 'KeyR', 3],
      ['lyra', 'KeyW', 1],
    ] as const) {
      await visitor.open(`?autostart=5v5&hero=${heroId}&tier=novice&seed=1&quality=low&noworker`);
      await player.takeTheClock();
      await player.play(26);
      await player.carryTo(PLACE);
      // The slot picks the letter of the skill: slot 3 is R and slot 1 is W, matching the key in
      // the list above.
      await player.read(`void (${OWN}.skills['QWER'[${slot}]].rank = 1)`);
      await player.read(
        `void Object.assign(world.getUnit(${FRIEND}.id), { x: ${PLACE.x + 330}, y: ${PLACE.y + 60} })`,
      );
      // The root holds the ally still, so the screen position worked out next remains right until
      // the click.
      await player.control(`world.getUnit(${FRIEND}.id)`, 'root', 5);
      await player.play(0.3);

      const friend = await player.read<{ x: number; y: number }>(
        `battle.camera.projectCoreToNormalized(${FRIEND}.x, ${FRIEND}.y, 0.5)`,
      );
      // The ally stands 330 across and 60 up from the place, and the drag goes 60 across and 11
      // up: nearly the same slope, about 0.18. The minus sign is there because y grows downwards
      // on the screen.
      if (isPhone) await thumbs.hold(1, `skill_${slot}`, { x: 60, y: -11 });
      else {
        // The projected position is a share of the screen: 0.6 on a width of 1000 is pixel 600.
        await page.mouse.move(friend.x * width, friend.y * height);
        await page.keyboard.press(`Shift+${key}`);
      }
      await player.play(0.1);
      await stop(`${heroId}-aims`);
      await (isPhone ? thumbs.lift(1) : page.mouse.click(friend.x * width, friend.y * height));
      await player.playUntil(`${FRIEND}.shield > 0`, 1);
      await stop(`${heroId}-helps`);

      // Without this the skill just cast would still be cooling down and could not be cast again.
      await player.read(`void (${OWN}.skills['QWER'[${slot}]].cooldownRemaining = 0)`);
      await player.read(`void (world.getUnit(${FRIEND}.id).x = 900)`);
      await player.play(0.5);
      if (isPhone) await thumbs.tap(`skill_${slot}`);
      else {
        await page.mouse.move(0.3 * width, 0.3 * height);
        await page.keyboard.press(key);
      }
      await player.playUntil('hero.shield > 0', 1);
      await stop(`${heroId}-alone`);
    }

    if (!isPhone) return;
    // The spell is swapped both in the world and on the touch controls, so that button and effect
    // agree.
    await player.read(`(() => {
      const unit = ${OWN};
      unit.spells[0].spellId = 's_smite';
      battle.setMobileLocalSpells(['s_smite', 's_flash']);
      world.spawnLabTarget({ kind: 'monster', team: 'neutral', name: 'monster', x: unit.x + 250, y: unit.y, baseStats: { ...unit.baseStats, hp: 3000 } });
    })()`);
    await player.control(OWN, 'stun', 5);
    // The exact comparison works only while the hero stands still, which the stun ensures.
    await player.playUntil(`battle.latestUnits.some((unit) => unit.x === hero.x + 250)`, 2);
    await stop('stunned');
    await thumbs.tap('spell_4');
    // Slots 0 to 3 are the skills, so the first spell is slot 4; its cooldown proves that it was
    // cast despite the stun.
    await player.playUntil('self.cooldownsSec[4] > 0', 1);
    await stop('smites');
  },
};
