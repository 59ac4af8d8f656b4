import type { Vec2 } from '#core/model/basics';
import { Thumbs } from './thumbs.ts';
import type { Visitor } from './visitor.ts';

const STICK = { x: 160, y: 300 };
const MOST_TURNS = 400;

/** Plays an arena with real keys or touch controls. It controls the clock, and draws only for pictures. */
export class ArenaPlayer {
  private constructor(
    private readonly visitor: Visitor,
    private readonly thumbs: Thumbs | undefined,
  ) {}

  static async enter(visitor: Visitor): Promise<ArenaPlayer> {
    const { page } = visitor;
    await page.waitForFunction(`window.arena?.store.getState().map === 'ready' && !arena.stop()`, undefined, {
      timeout: 100_000,
    });
    const isTouch = await page.evaluate('arena.view.touchHud !== null');
    return new ArenaPlayer(visitor, isTouch ? await Thumbs.on(page) : undefined);
  }

  /**
   * The server's clock advances too, because the server does not pay for a run that claims to be longer than
   * it was.
   */
  async wait(seconds: number, until = 'false'): Promise<void> {
    this.visitor.server.server.clock.advance(1000 * seconds);
    await this.visitor.page.evaluate(`for (let left = ${30 * seconds}; left > 0 && window.arena && !arena.run.finished && !(${until}); left--) {
      arena.advance(1 / 30);
      arena.view.orbit.update(arena.run.player.x, 0, arena.run.player.z, 1 / 30);
      arena.view.drawPlates([], 1 / 30);
    }`);
  }

  /** The first drawing requests missing models and icons. */
  async stop(name: string): Promise<void> {
    const draw = () => this.visitor.page.evaluate('arena.advance(0.001), arena.scene.draw()');
    await draw();
    await this.visitor.page.waitForTimeout(200);
    await draw();
    await this.visitor.stop(name);
  }

  async stepAside(): Promise<void> {
    const { keyboard } = this.visitor.page;
    await (this.thumbs?.hold(1, STICK, { x: 50, y: 0 }) ?? keyboard.down('ArrowRight'));
    await this.wait(0.5);
    await (this.thumbs?.lift(1) ?? keyboard.up('ArrowRight'));
    if (!(await this.visitor.page.evaluate('arena.run.player.x > 1')))
      throw new Error('the hero did not walk');
  }

  /** Attacks the nearest enemy and casts all skills in turn, until the run ends or the condition is met. */
  async fight(until = 'false'): Promise<void> {
    for (let turn = 0; turn < MOST_TURNS; turn++) {
      if (await this.visitor.page.evaluate(`!window.arena || arena.run.finished || ${until}`)) return;
      await this.press('attack', 'a');
      await this.press(`skill_${turn % 4}`, 'qwer'[turn % 4]!);
      await this.wait(1);
    }
    throw new Error('the run did not end');
  }

  private async press(controlId: string, key: string): Promise<void> {
    const { page } = this.visitor;
    if (!this.thumbs) return page.keyboard.press(key);
    await this.thumbs.tap(await page.evaluate<Vec2>(`arena.view.touchHud.getControlCenter('${controlId}')`));
  }
}
