import type { MatchWorld } from '#core/world/match-world';

/** Once a second every hero earns its passive gold, dead or alive; nobody is told. */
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
