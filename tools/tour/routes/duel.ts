/*
 * Enters offline from the lobby, starts a solo duel and performs the same steps with either mouse
 * and keys or touch: buy, learn a skill, set out, cast. Each step waits for the battle's own state
 * to confirm it before the next begins. Both ways meet again at the battle stop, after which the
 * player gives up and opens the replay.
 */
import type { Vec2 } from '#core/model/basics';
import { BUY, RANK_UP } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { Thumbs } from '../thumbs.ts';
import type { Visitor } from '../visitor.ts';
import { enterOffline, giveUp, lockIn, startMode } from '../ways-in.ts';

const STICK = { x: 160, y: 300 };
/**
 * An offset from the stick: the thumb goes from 160, 300 to 202, 258, which is up and to the
 * right.
 */
const UP_THE_LANE = { x: 42, y: -42 };
const SELF = 'battle.session.getSelfHeroHudDetail()';
const HAS_BOUGHT = `${SELF}.items.some(Boolean)`;
const HAS_LEARNED = `${SELF}.skillLevels[0] === 1`;
const HAS_SET_OUT = 'battle.getLocalHeroRenderState().x > 1500';
/** Only for some seconds, so the page must already be looking when the skill is cast. */
const HAS_CAST = `${SELF}.cooldownsSec[0] > 0`;

/**
 * A duel in real time, started from the lobby and played with mouse and keys or two thumbs. The player
 * surrenders and watches the replay.
 */
export const route: Route = {
  async walk(visitor) {
    const { page, isPhone } = visitor;
    await visitor.drawLess();
    await enterOffline(visitor);
    await startMode(visitor, '问道台', 'Solo Duel');
    await lockIn(visitor);
    // Passes at once if there is no intro, but battle itself must already exist here.
    await page.waitForFunction('!battle.mapScene.openingMeteorIntro?.isActive()');
    await (isPhone ? playByTouch(visitor) : playByMouse(visitor));
    await visitor.stop('battle');

    await giveUp(visitor);
    await visitor.press(/直达玉册|跳过/, /Chronicle|Skip/);
    await visitor.press('观看回放', 'Watch replay');
    // Checking the mode keeps the finished duel from passing for the replay, and the optional
    // access allows for a moment without a battle.
    await page.waitForFunction(`window.battle?.session.transport.mode === 'replay' && battle.running`);
    await page.waitForFunction('battle.session.getMatchTimeSec() > 0.5');
    await visitor.stop('replay');
  },
};

async function playByMouse({ page }: Visitor): Promise<void> {
  const { width, height } = page.viewportSize()!;
  await page.keyboard.press('KeyP');
  await page.getByRole('button', { name: BUY }).first().click();
  await page.waitForFunction(HAS_BOUGHT);
  await page.keyboard.press('KeyP');
  await page.getByRole('button', { name: RANK_UP }).first().click();
  await page.waitForFunction(HAS_LEARNED);
  // A right click orders the walk. On a screen of 1000 by 600 it lands at 700, 150.
  await page.mouse.click(0.7 * width, 0.25 * height, { button: 'right' });
  await page.waitForFunction(HAS_SET_OUT);
  await Promise.all([page.waitForFunction(HAS_CAST), page.keyboard.press('KeyQ')]);
}

async function playByTouch({ page }: Visitor): Promise<void> {
  const thumbs = await Thumbs.on(page);
  // The touch controls are found as rectangles held by the HUD, not as page elements; the first
  // one with an item is the offer to buy.
  const offer = await page.evaluate<Vec2>('battle.mobileHud.buildDynamicRects().find(({ item }) => item)');
  // Moves the tap inward from the rectangle's corner.
  await thumbs.tap({ x: offer.x + 20, y: offer.y + 20 });
  await page.waitForFunction(HAS_BOUGHT);
  await thumbs.tap('levelup_0');
  await page.waitForFunction(HAS_LEARNED);
  // The thumb stays down until the hero has passed the mark, since lifting it earlier would let go
  // of the stick.
  await thumbs.hold(1, STICK, UP_THE_LANE);
  await page.waitForFunction(HAS_SET_OUT);
  await thumbs.lift(1);
  await Promise.all([page.waitForFunction(HAS_CAST), thumbs.tap('skill_0')]);
}
