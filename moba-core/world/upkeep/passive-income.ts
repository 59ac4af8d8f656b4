import type { MatchWorld } from '#core/world/match-world';

/** Once a second, gives all heroes passive gold, dead or alive, without an event. */
export function stepPassiveGold(world: MatchWorld, dt: number): void {
  const { passiveGoldStartSec, passiveGoldPer10s } = world.mode;
  if (world.timeSec < passiveGoldStartSec) return;
  world.passiveGoldAcc += dt;
  if (world.passiveGoldAcc < 1) return;
  world.passiveGoldAcc -= 1;
  const gold = passiveGoldPer10s / 10;
  for (const hero of world.heroes) {
    hero.gold += gold;
    hero.totalGoldEarned += gold;
  }
}
