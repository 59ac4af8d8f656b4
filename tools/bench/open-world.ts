// The server's cost for a busy region: `npx tsx tools/bench/open-world.ts [players]`. All players fight, each
// at a different group of monsters.
import { Area } from '#server/world/area';
import { Visitor } from '#server/world/visitor';

const SECONDS = 40;
const STEP_SEC = 1 / 30;
const count = Number(process.argv[2] ?? 10);

const area = new Area('taoyuan', 1, { report() {}, rewardKill() {} });
const build = {
  heroId: 'pk_jianxian',
  level: 9,
  keystone: '',
  spells: [],
  items: ['i_ie'],
  skillRanks: { Q: 4, W: 2, E: 2, R: 1 },
};
/**
 * Counts what is sent to all visitors together, as the length of its JSON text.
 */
let bytes = 0;
const entries: number[] = [];
const visitors = Array.from({ length: count }, (_, index) => {
  // Times entry and first sync together. Visitors enter one after another, so later ones find a
  // fuller area.
  const start = performance.now();
  const roleId = `p${index}`;
  const identity = {
    roleId,
    accountId: roleId,
    name: roleId,
    now: Date.now,
    steady: () => performance.now(),
    send(push: object) {
      bytes += JSON.stringify(push).length;
    },
    end: (code: string) => console.log(`${roleId} was sent away: ${code}`),
  };
  const visitor = new Visitor(identity, area, build);
  area.enter(visitor);
  visitor.sync(build);
  entries.push(performance.now() - start);
  return visitor;
});

const steps: number[] = [];
// Drops the traffic of entering, so that the rate covers only the steps below.
bytes = 0;
for (let tick = 0; tick < SECONDS / STEP_SEC; tick++) {
  for (const [index, visitor] of visitors.entries()) {
    // Steps of seven spread the players over the list: with 30 monsters, the first six take 0, 7,
    // 14, 21, 28 and 5.
    const mob = area.mobs[(7 * index) % area.mobs.length]!;
    const pose = {
      x: mob.x + 2,
      y: 0,
      z: mob.z,
      facing: 0,
      flying: false,
      action: 'run',
      heroId: build.heroId,
    };
    // At 30 steps a second, this makes 15 poses a second, an attack order every two thirds of a
    // second and a cast every three seconds.
    if (tick % 2 === 0) area.move(visitor, pose);
    if (tick % 20 === 0) visitor.order({ attack: true, targetId: mob.id });
    if (tick % 90 === 0) visitor.order({ castSkill: 'Q', targetId: mob.id, aimX: mob.x, aimZ: mob.z });
  }
  // The clock starts after the orders, so only the area's own step is measured.
  const start = performance.now();
  area.step(STEP_SEC);
  steps.push(performance.now() - start);
}

/**
 * Ten entries at share 0.5 give index 4, as 4.5 is rounded down.
 */
const at = (times: number[], share: number) =>
  times.toSorted((a, b) => a - b)[Math.floor(share * (times.length - 1))]!.toFixed(2);
console.log(`${count} players: a step takes ${at(steps, 0.5)} ms, 99 % ${at(steps, 0.99)} ms, of 33`);
// Divides by simulated seconds, not by the time that the loop took.
console.log(
  `${(bytes / SECONDS / count / 1000).toFixed(1)} kB/s a player; to enter takes ${at(entries, 0.5)} ms`,
);
