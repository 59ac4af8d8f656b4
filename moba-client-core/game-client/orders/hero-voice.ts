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
    if (nowMs - this.lastMoveMs < MOVE_INTERVAL_MS || !this.speaker()) return;
    this.lastMoveMs = nowMs;
    if (isAttack) {
      this.say('attack');
      return;
    }
    this.isSecondMoveLine = !this.isSecondMoveLine;
    if (!(this.isSecondMoveLine && this.say('move2'))) this.say('move1');
  }

  onAttackHero(nowMs: number): void {
    if (nowMs - this.lastAttackMs < ATTACK_INTERVAL_MS) return;
    this.lastAttackMs = nowMs;
    this.say('attack');
  }

  /** Returns whether the line was spoken. */
  say(line: string): boolean {
    const heroId = this.speaker();
    return heroId !== undefined && this.client.audio.playHeroVo(heroId, line);
  }

  private speaker(): string | undefined {
    const hero = this.client.getLocalHeroRenderState();
    return hero?.alive && this.client.camera.getMode() !== 'free' ? hero.heroId : undefined;
  }
}
