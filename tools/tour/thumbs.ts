import type { CDPSession, Page } from 'playwright-core';
import type { Vec2 } from '#core/model/basics';

const SWIPE_STEPS = 8;

/**
 * Controls a battle with real touch events. Positions are relative to the battle's view, whether it is
 * rotated or not.
 */
export class Thumbs {
  private readonly down = new Map<number, Vec2>();

  private constructor(
    private readonly page: Page,
    private readonly input: CDPSession,
  ) {}

  static async on(page: Page): Promise<Thumbs> {
    return new Thumbs(page, await page.context().newCDPSession(page));
  }

  /**
   * Puts a finger on a control with this id, or on a position, and drags it by the offset. The finger stays
   * down.
   */
  async hold(finger: number, start: string | Vec2, drag?: Vec2): Promise<void> {
    const at =
      typeof start === 'string'
        ? await this.page.evaluate<Vec2>(`battle.mobileHud.getControlCenter('${start}')`)
        : start;
    await this.put('touchStart', finger, at);
    if (drag) await this.put('touchMove', finger, { x: at.x + drag.x, y: at.y + drag.y });
  }

  async lift(finger: number, timestamp?: number): Promise<void> {
    const touchPoints = [{ id: finger, ...this.down.get(finger)! }];
    this.down.delete(finger);
    await this.input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints, timestamp });
  }

  async tap(target: string | Vec2): Promise<void> {
    await this.hold(9, target);
    await this.lift(9);
  }

  /**
   * Draws a line with a finger within an eighth of a second, however slow the page is, and lifts it while it
   * is still moving.
   */
  async swipe({ x, y }: Vec2, way: Vec2): Promise<void> {
    const start = Date.now() / 1000;
    await this.put('touchStart', 9, { x, y }, start);
    for (let step = 1; step <= SWIPE_STEPS; step++) {
      const share = step / SWIPE_STEPS;
      await this.put('touchMove', 9, { x: x + share * way.x, y: y + share * way.y }, start + share / 8);
    }
    await this.lift(9, start + 1 / 8);
  }

  /** Cancels all touches, as an incoming call does. */
  async cancelAll(): Promise<void> {
    this.down.clear();
    await this.input.send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] });
  }

  private async put(
    type: 'touchStart' | 'touchMove',
    finger: number,
    { x, y }: Vec2,
    timestamp?: number,
  ): Promise<void> {
    const { width, height } = this.page.viewportSize()!;
    this.down.set(finger, width < height ? { x: width - y, y: x } : { x, y });
    const touchPoints = [...this.down].map(([id, point]) => ({ id, ...point }));
    await this.input.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp });
  }
}
