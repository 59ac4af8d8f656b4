import type { Vec2 } from '#core/model/basics';
import { Thumbs } from './thumbs.ts';
import type { Visitor } from './visitor.ts';

const STICK = { x: 160, y: 300 };

/** Plays the open world by its real keys, mouse and touch controls. It holds the clock, and draws only for a picture. */
export class WorldPlayer {
  private constructor(
    private readonly visitor: Visitor,
    private readonly thumbs: Thumbs | undefined,
  ) {}

  static async enter(visitor: Visitor): Promise<WorldPlayer> {
    await waitForRegion(visitor);
    // On the world's own clock, or a busy machine would make a long press of every tap.
    const isTouch = await visitor.page.evaluate(`(({ view, scene }) => {
      if (view.touchHud) view.touchHud.now = () => 1000 * scene.clock.timeSec;
      return view.touchHud !== null;
    })(openWorld)`);
    return new WorldPlayer(visitor, isTouch ? await Thumbs.on(visitor.page) : undefined);
  }

  /** Until the region shows that the player has come to. */
  async arrive(): Promise<void> {
    await waitForRegion(this.visitor);
  }

  ask<Answer>(expression: string): Promise<Answer> {
    return this.visitor.page.evaluate<Answer>(expression);
  }

  /** Lets the world go on; an error tells what did not come about. */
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

  /** The first drawing asks for the models and icons that it lacks. */
  async stop(name: string): Promise<void> {
    const draw = () => this.ask('openWorld.advance(0.001), openWorld.scene.draw(), openWorld.publish()');
    await draw();
    await this.visitor.page.waitForTimeout(300);
    await draw();
    await this.visitor.stop(name);
  }

  /** By the stick, or by the key that walks into the picture. */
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

  /** By its key, or by the button that stands in for it on a phone. */
  act(key: string, zh: string, en: string): Promise<void> {
    return this.thumbs ? this.visitor.press(zh, en) : this.visitor.page.keyboard.press(key);
  }

  /** With a finger or the mouse, on what stands at a place of the ground: turned to, it is clear of the stick and the pad. */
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

  /** Again and again, since a press on what is far away only sets out for it. */
  async pressUntil(place: string, done: string): Promise<void> {
    for (let turn = 0; turn < 12; turn++) {
      await this.pressOnGround(place);
      await this.wait(0.1);
      if (await this.ask(done)) return;
      await this.wait(30, 'openWorld.controls.moveTarget === null');
    }
    throw new Error(`pressing on ${place} never led to ${done}`);
  }

  /** Attacks and casts in turn until it comes about. */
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
