import type { Page } from 'playwright-core';
import type { Vec2 } from '#core/model/basics';
import { CC_FLAGS } from '#core/model/crowd-control';

const STEP_SEC = 0.1;
/** One pixel of a small minimap is about 125 units wide. */
const ARRIVED = 300;
/** A bot takes over from a player who gives no orders for too long. */
const ORDER_INTERVAL_SEC = 5;
const MOST_ORDERS = 200;

/** Buttons of the HUD and the shop, in both languages. */
export const RANK_UP = /^(升级|Rank up) [QWER]/;
export const BUY = /^(购买|Buy) ·/;

/** Evaluated in the page, hence as text: screen position of the nearby enemy minion with the least health. */
const WEAKEST_ENEMY = `battle.latestUnits
  .filter((unit) => unit.kind === 'minion' && unit.alive && unit.team !== hero.team && Math.hypot(unit.x - hero.x, unit.y - hero.y) < 700)
  .sort((a, b) => a.hp - b.hp)
  .map((unit) => battle.camera.projectCoreToNormalized(unit.x, unit.y, 0.5))[0]`;

/** Calls of the drawing context that return something, and those that build programs. */
const ANSWERED_CALLS =
  /^(get|is|create|check|fence|clientWait|read)|^(attach|compile|delete|detach|link)(Shader|Program)$|^(shaderSource|bindAttribLocation)$/;

/**
 * A script after which nothing that this renderer draws reaches the graphics driver, neither draw calls nor
 * uniforms and uploads. It has its own process, and the page would have to wait for one that draws in software.
 */
export function withoutDriver(renderer: string): string {
  return `{
    const gl = ${renderer}.getContext();
    for (const name in gl)
      if (typeof gl[name] === 'function' && !${ANSWERED_CALLS}.test(name)) gl[name] = () => {};
  }`;
}

/**
 * Plays a battle that runs on the page's main thread (`?noworker`) with real mouse and keys. It controls the
 * clock: the match advances only on request, as fast as the machine can, and is drawn only for a picture.
 * Conditions are expressions that the page evaluates; they can use `battle`, `hero`, `self` (the hero's HUD
 * data) and `world`, the match itself.
 */
export class ScriptedPlayer {
  constructor(private readonly page: Page) {}

  /** Waits until the heroes have arrived, unless the caller wants to see the arrival. */
  async takeTheClock({ seesArrival = false } = {}): Promise<void> {
    await this.page.waitForFunction('window.battle?.getHudSnapshot() && battle.running', undefined, {
      timeout: 300_000,
    });
    await this.page.evaluate(`battle.stop();
      window.drawScene = battle.renderer.render.bind(battle.renderer);
      battle.renderer.render = () => {};
      window.drawOverlay = battle.overlay3d.render.bind(battle.overlay3d);
      battle.overlay3d.render = (...[, , , , , dtSec]) => { battle.overlay3d.texts.age(dtSec); battle.overlay3d.stickers?.age(dtSec); battle.overlay3d.shieldFlashSec.clear(); };
      window.drawTouchHud = battle.mobileHud.render.bind(battle.mobileHud);
      battle.mobileHud.render = (_, snapshot) => battle.mobileHud.takeFrame(snapshot);
      do battle.stepFrame(${STEP_SEC}); while (!${seesArrival} && battle.mapScene.openingMeteorIntro?.isActive());`);
    await this.page.waitForFunction('battle.loader.latePrograms.length === 0', undefined, {
      timeout: 300_000,
    });
  }

  read<T>(expression: string): Promise<T> {
    return this.page.evaluate<T>(`(${inPage(expression)})()`);
  }

  async play(seconds: number): Promise<void> {
    await this.step('false', seconds);
  }

  async playUntil(condition: string, mostSec: number): Promise<void> {
    if (!(await this.step(condition, mostSec))) throw new Error(`not within ${mostSec} s: ${condition}`);
  }

  async draw(): Promise<void> {
    await this.page.evaluate(`battle.forceHudPublishNextFrame = true;
      battle.stepFrame(0.001);
      drawScene(battle.camera.camera, 1 / 60);
      drawOverlay(battle.overlayCtx, battle.width, battle.height, battle.camera.camera, battle.latestUnits, 0);
      if (battle.mobileHudCtx) drawTouchHud(battle.mobileHudCtx, battle.getHudSnapshot());`);
  }

  /** From now on every step draws, but see `withoutDriver`. */
  async drawWithoutDriver(): Promise<void> {
    await this.page.evaluate(`${withoutDriver('battle.renderer.renderer')};
      battle.renderer.render = drawScene;
      battle.overlay3d.render = drawOverlay;`);
  }

  async press(name: RegExp): Promise<void> {
    await this.page.getByRole('button', { name }).first().click();
    await this.play(3 * STEP_SEC);
  }

  /** Moves the match's own hero there directly, to save the walk. */
  async carryTo(place: Vec2): Promise<void> {
    await this.read(`void Object.assign(world.getUnit(hero.id), ${JSON.stringify(place)})`);
    await this.play(1.5);
  }

  /** Puts crowd control on a unit of `world`, given as an expression. */
  async control(unit: string, type: 'stun' | 'root', seconds: number): Promise<void> {
    await this.read(`(() => {
      const unit = ${unit};
      const appliedAt = world.timeSec;
      const expiresAt = appliedAt + ${seconds};
      unit.ccs.push({ id: 9e5 + unit.id, type: '${type}', sourceId: 0, appliedAt, expiresAt, magnitude: 0 });
      unit.ccMask |= ${CC_FLAGS[type]};
    })()`);
  }

  /** Walks by right clicks on the minimap; stops if the hero dies. */
  async walkTo(goal: Vec2): Promise<void> {
    const map = await this.read<Vec2>(
      '({ x: battle.mapScene.riftMap.width, y: battle.mapScene.riftMap.height })',
    );
    const box = (await this.page.getByLabel(/^(小地图|Minimap)$/).boundingBox())!;
    const x = box.x + (box.width * goal.x) / map.x;
    const y = box.y + box.height * (1 - goal.y / map.y);
    const hasArrived = `!hero.alive || Math.hypot(hero.x - ${goal.x}, hero.y - ${goal.y}) < ${ARRIVED}`;
    await this.repeat(() => this.page.mouse.click(x, y, { button: 'right' }), hasArrived, ORDER_INTERVAL_SEC);
  }

  /** Attacks the weakest enemy minion in range, also with the first skill; waits if there is none. */
  async fightUntil(condition: string): Promise<void> {
    const { page } = this;
    const strike = async (): Promise<void> => {
      const target = await this.read<Vec2 | undefined>(WEAKEST_ENEMY);
      if (!target) return page.keyboard.press('KeyS');
      const { width, height } = page.viewportSize()!;
      await page.mouse.click(target.x * width, target.y * height, { button: 'right' });
      if (await this.read('self.cooldownsSec[0] === 0')) await page.keyboard.press('KeyQ');
    };
    await this.repeat(strike, condition, 2);
  }

  private async repeat(order: () => Promise<void>, condition: string, intervalSec: number): Promise<void> {
    for (let count = 0; count < MOST_ORDERS; count++) {
      await order();
      if (await this.step(condition, intervalSec)) return;
    }
    throw new Error(`not within ${MOST_ORDERS} orders: ${condition}`);
  }

  /** Returns whether the condition was met. */
  private step(condition: string, mostSec: number): Promise<boolean> {
    return this.page.evaluate<boolean>(`(() => {
      const holds = ${inPage(condition)};
      for (let step = 0; step < ${Math.round(mostSec / STEP_SEC)} && !holds(); step++) battle.stepFrame(${STEP_SEC});
      return Boolean(holds());
    })()`);
  }
}

function inPage(expression: string): string {
  return `(hero = battle.getLocalHeroRenderState(), self = battle.session.getSelfHeroHudDetail(), world = battle.session.transport.host?.world) => ${expression}`;
}
