/*
 * Lets the local hero speak when an order is given, with one timer for moves and another for
 * attacks on heroes. A direct call of `say` passes neither.
 */
import type { GameClient } from '#client/game-client/game-client';

const MOVE_INTERVAL_MS = 16_000;
const ATTACK_INTERVAL_MS = 12_000;

/** The player's hero says a line in reply to some of the orders. */
export class HeroVoice {
  private lastMoveMs = -Infinity;
  private lastAttackMs = -Infinity;
  private isSecondMoveLine = true;

  constructor(private readonly client: GameClient) {}

  onMove(isAttack: boolean, nowMs: number): void {
    const { camera } = this.client;
    const hero = this.client.getLocalHeroRenderState();
    // A move that fails here does not restart the interval, so the next one can still speak.
    if (nowMs - this.lastMoveMs < MOVE_INTERVAL_MS || !hero?.alive || camera.getMode() === 'free') return;
    this.lastMoveMs = nowMs;
    if (isAttack) {
      this.say('attack');
      return;
    }
    this.isSecondMoveLine = !this.isSecondMoveLine;
    // The flag starts as true and is flipped first, so the lines run 'move1', 'move2', 'move1'. If
    // 'move2' is not spoken, 'move1' replaces it.
    if (!(this.isSecondMoveLine && this.say('move2'))) this.say('move1');
  }

  onAttackHero(nowMs: number): void {
    if (nowMs - this.lastAttackMs < ATTACK_INTERVAL_MS) return;
    this.lastAttackMs = nowMs;
    this.say('attack');
  }

  /** Returns whether the line was spoken. */
  say(line: string): boolean {
    const heroId = this.client.getLocalHeroRenderState()?.heroId;
    return heroId !== undefined && this.client.audio.playHeroVo(heroId, line);
  }
}
