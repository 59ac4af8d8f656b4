import type { Vec2 } from '#core/model/basics';
import { Thumbs } from './thumbs.ts';
import type { Visitor } from './visitor.ts';
import { enterOffline } from './ways-in.ts';

const STICK = { x: 160, y: 300 };

/**
 * Plays the open world with real keys, mouse and touch controls. It controls the clock, and draws only for
 * pictures.
 */
export class WorldPlayer {
  private constructor(
    private readonly visitor: Visitor,
    private readonly thumbs: Thumbs | undefined,
  ) {}

  /** From a blank page, without an account. */
  static async enterOffline(visitor: Visitor): Promise<WorldPlayer> {
    await enterOffline(visitor);
    await visitor.press('九州世界', 'World');
    return WorldPlayer.enter(visitor);
  }

  static async enter(visitor: Visitor): Promise<WorldPlayer> {
    await waitForRegion(visitor);
    // Taps use the world's clock. On a busy machine, real time would turn each tap into a long press.
    const isTouch = await visitor.page.evaluate(`(({ view, scene }) => {
      if (view.touchHud) view.touchHud.now = () => 1000 * scene.clock.timeSec;
      return view.touchHud !== null;
    })(openWorld)`);
    return new WorldPlayer(visitor, isTouch ? await Thumbs.on(visitor.page) : undefined);
  }

  /** Waits until the player's region is visible. */
  async arrive(): Promise<void> {
    await waitForRegion(this.visitor);
  }

  ask<Answer>(expression: string): Promise<Answer> {
    return this.visitor.page.evaluate<Answer>(expression);
  }

  /** Advances the world. Throws an error if the condition is not met in time. */
  async wait(seconds: number, until?: string): Promise<void> {
    const cameAbout = await this.ask<boolean>(`(() => {
      for (let left = ${30 * seconds}; left > 0; left--) {
        if (${until ?? 'false'}) return true;
        openWorld.advance(1 / 30);
        const { x, y, z } = openWorld.world.player;
        openWorld.view.orbit.update(x, y, z, 1 / 30);
        openWorld.view.drawPlates([], 1 / 30);
      }
      return ${until === undefined};
    })()`);
    if (!cameAbout) throw new Error(`in ${seconds} s it never came about that ${until}`);
  }

  /** The first drawing requests missing models and icons. */
  async stop(name: string): Promise<void> {
    const draw = () => this.ask('openWorld.advance(0.001), openWorld.scene.draw(), openWorld.publish()');
    await draw();
    await this.visitor.page.waitForTimeout(300);
    await draw();
    await this.visitor.stop(name);
  }

  /** Walks forwards with the stick or the key. */
  async walkAhead(seconds: number): Promise<void> {
    const { keyboard } = this.visitor.page;
    await (this.thumbs?.hold(1, STICK, { x: 0, y: -50 }) ?? keyboard.down('KeyW'));
    await this.wait(seconds);
    await (this.thumbs?.lift(1) ?? keyboard.up('KeyW'));
  }

  async press(controlId: string, key: string): Promise<void> {
    if (!this.thumbs) return this.visitor.page.keyboard.press(key);
    await this.thumbs.tap(await this.ask<Vec2>(`openWorld.view.touchHud.getControlCenter('${controlId}')`));
  }

  /** Presses the key, or on a phone the button that replaces it. */
  act(key: string, zh: string, en: string): Promise<void> {
    return this.thumbs ? this.visitor.press(zh, en) : this.visitor.page.keyboard.press(key);
  }

  /**
   * Presses a place on the ground with a finger or the mouse. The camera turns first, so that the place is
   * not below a control.
   */
  async pressOnGround(place: string): Promise<void> {
    const { x, y } = await this.ask<Vec2>(`(() => {
      const { x, z } = ${place};
      const { orbit } = openWorld.view;
      const { player } = openWorld.world;
      orbit.yaw = orbit.targetYaw = Math.atan2(player.x - x, player.z - z);
      orbit.update(player.x, player.y, player.z, 1);
      const at = openWorld.view.orbit.focusPos.clone().set(x, openWorld.scene.visuals.groundY(x, z), z);
      at.project(openWorld.view.orbit.camera);
      return { x: (at.x / 2 + 0.5) * openWorld.view.width, y: (0.5 - at.y / 2) * openWorld.view.height };
    })()`);
    if (this.thumbs) await this.thumbs.tap({ x, y });
    else await this.visitor.page.mouse.click(x, y);
  }

  /** Presses repeatedly, because pressing something far away only makes the player walk there. */
  async pressUntil(place: string, done: string): Promise<void> {
    for (let turn = 0; turn < 12; turn++) {
      await this.pressOnGround(place);
      await this.wait(0.1);
      if (await this.ask(done)) return;
      await this.wait(30, 'openWorld.controls.moveTarget === null');
    }
    throw new Error(`pressing on ${place} never led to ${done}`);
  }

  /** Attacks and casts all skills in turn until the condition is met. */
  async fightUntil(done: string): Promise<void> {
    for (let turn = 0; turn < 200; turn++) {
      if (await this.ask(done)) return;
      await this.press('attack', 'KeyJ');
      await this.press(`skill_${turn % 4}`, `Digit${(turn % 4) + 1}`);
      await this.wait(1);
    }
    throw new Error(`the fight did not end with ${done}`);
  }
}

async function waitForRegion({ page }: Visitor): Promise<void> {
  await page.waitForFunction(
    `window.openWorld && openWorld.store.getState().region !== 'loading' && !openWorld.stop()`,
    undefined,
    { timeout: 100_000 },
  );
}
