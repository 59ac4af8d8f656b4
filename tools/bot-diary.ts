import { parseArgs } from 'node:util';
import { BRAIN_STEPS } from '#core/bots/turn/brain-steps';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { MODE_IDS } from '#core/map/mode-rules';
import { TICKS_PER_SECOND, type Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { UnitCommand } from '#core/model/unit-command';
import { MatchWorld } from '#core/world/match-world';
import { seatLobbyLineUp } from './bot-report/lobby-line-up';
import { BOT_TIERS, seatBots } from './matches/match-seats';
import { fail, known, orFail, wholeNumber } from './terminal/cli-options';
import { print } from './terminal/report-text';

/*
 * Follows a bot through a match and prints a line whenever its behaviour changes or it turns back:
 *
 *   npx tsx tools/bot-diary.ts --seed 7 --who blue_jungle --from 120 --to 300
 *
 * Each line shows the time, position, health and gold, the fight as the bot judged it (allies against enemies
 * nearby, its stance, and its opponent's health), its intent and the commander's order, the orders given to
 * the hero, and the way to them: the step that decided, and the functions inside it that found the reason. So
 * "workWave > keepSafeOrTrade > stepOutOfMinions" turned back because of minions.
 *
 * The match is the same as in match.ts and on the page with the same options, or with --lobby the same as in
 * bot-report. --every prints each decision; --who accepts several bots, separated by commas, also by hero
 * (blue_orik), since larger teams have two for each role.
 */

const { seed, who, from, to, mode, blue, red, every, lobby } = orFail(
  () =>
    parseArgs({
      options: {
        seed: { type: 'string', default: '1' },
        who: { type: 'string', default: 'blue_mid' },
        from: { type: 'string', default: '0' },
        to: { type: 'string', default: '600' },
        mode: { type: 'string', default: 'classic_5v5' },
        blue: { type: 'string', default: 'hard' },
        red: { type: 'string', default: 'hard' },
        every: { type: 'boolean', default: false },
        lobby: { type: 'boolean', default: false },
      },
    }).values,
);

const world = new MatchWorld({ modeId: known('mode', mode, MODE_IDS), seed: wholeNumber('seed', seed) });
const tiers = { blue: known('tier', blue, BOT_TIERS), red: known('tier', red, BOT_TIERS) };
const players = lobby ? seatLobbyLineUp(world, tiers) : seatBots(world, { tiers });
const fromSec = wholeNumber('from', from);
const toSec = wholeNumber('to', to);

/** What the followed heroes were told in this tick, and what led to it. */
const orders = new Map<Unit, string[]>();
const ways = new Map<Unit, string>();
const turns = new Map<Unit, BrainTurn>();
/** The direction of each hero's last move, and who has just been sent the other way. */
const headings = new Map<Unit, Vec2>();
const turnedBack = new Set<Unit>();
const written = new Map<Unit, { about: string; way: string; news: string }>();
for (const name of who.split(',')) {
  const player = players.find(({ seat: { team, role }, hero }) =>
    [`${team}_${role}`, `${team}_${hero.heroId}`].includes(name),
  );
  orders.set(player?.hero ?? fail(`nobody plays ${name}; try ${names().join(', ')}`), []);
}

/** They call every step, or carry out every order. */
const MACHINERY =
  /bots.(agent.(bot-agent|agent-tick)|turn.(brain-steps|action-context)|movement.move-throttled|fight.attack-order)\./;

BRAIN_STEPS.forEach((step, index) => {
  BRAIN_STEPS[index] = (turn: BrainTurn) => {
    const isOver = step(turn);
    const { hero } = turn.context;
    turns.set(hero, turn);
    if (isOver && !ways.has(hero)) ways.set(hero, step.name);
    return isOver;
  };
});
const applyUnitCommand = world.applyUnitCommand.bind(world);
world.applyUnitCommand = (unit, command) => {
  const result = applyUnitCommand(unit, command);
  const told = orders.get(unit);
  told?.push(describe(command) + (result.ok ? '' : ` (${result.code})`));
  if (told && result.ok) ways.set(unit, wayHere());
  if (told && result.ok && command.type === 'Move') head(unit, command);
  return result;
};

while (!world.winner && world.timeSec < toSec) {
  world.stepTick();
  for (const event of world.drainEvents()) {
    if (event.type !== 'Kill' || world.timeSec < fromSec) continue;
    const victim = world.getUnit(event.victimId);
    if (victim && orders.has(victim)) print(`${clock()} ${victim.heroId} dies`);
  }
  for (const [hero, told] of orders) {
    if (world.timeSec >= fromSec) note(hero, told);
    told.length = 0;
  }
  ways.clear();
  turnedBack.clear();
  turns.clear();
}

function head(hero: Unit, goal: Vec2): void {
  const heading = { x: goal.x - hero.x, y: goal.y - hero.y };
  const last = headings.get(hero) ?? heading;
  if (heading.x * last.x + heading.y * last.y < 0) turnedBack.add(hero);
  headings.set(hero, heading);
}

function note(hero: Unit, told: readonly string[]): void {
  const way = ways.get(hero);
  if (!way) return;
  const { team, role, currentIntent, retreating, retreatReason } = players.find(
    (player) => player.hero === hero,
  )!.seat;
  const intent = retreating ? `RETREAT (${retreatReason})` : currentIntent;
  const about = `${intent} / ${world.ai.commanders[team].getAssignment(hero.id)?.order ?? '-'}`;
  // A new destination or shopping wish alone is not worth a new line.
  const news = told.map((text) => text.replace(/ to \d.*/, '')).filter((text) => !text.endsWith(')'));
  const last = written.get(hero);
  const isNews =
    turnedBack.has(hero) ||
    (news.length > 0 ? way !== last?.way || news.join() !== last.news : about !== last?.about);
  if (!every && !isNews) return;
  written.set(hero, { about, way, news: news.join() });
  const place = `(${Math.round(hero.x)}, ${Math.round(hero.y)})`.padEnd(15);
  const gold = `${Math.floor(hero.gold)}g`.padStart(6);
  const name = orders.size > 1 ? `${team} ${role} `.padEnd(13) : '';
  const state = `${clock()} ${name}${place}${percentOf(hero)}${gold}  ${fightOf(hero).padEnd(24)}`;
  print(`${state} ${about.padEnd(36)} ${told.join('; ').padEnd(24)} ${way}`);
}

function fightOf(hero: Unit): string {
  const turn = turns.get(hero);
  if (!turn?.focusTarget) return '';
  const { nearAllyCount, nearEnemyCount, stance, focusTarget } = turn;
  return `${nearAllyCount}v${nearEnemyCount} ${stance} ${nameOf(focusTarget.id)}${percentOf(focusTarget)}`;
}

function percentOf({ hp, stats }: Unit): string {
  return `${Math.round((100 * hp) / stats.maxHp)}%`.padStart(5);
}

/** The functions of the bots that are running, from the step to the one that gives the order. */
function wayHere(): string {
  const { prepareStackTrace, stackTraceLimit } = Error;
  Error.stackTraceLimit = 50;
  Error.prepareStackTrace = (_, calls) => calls;
  const calls = new Error().stack as unknown as NodeJS.CallSite[];
  Object.assign(Error, { prepareStackTrace, stackTraceLimit });
  const inBots = calls.filter((call) => /moba-core.bots/.test(call.getFileName() ?? ''));
  const telling = inBots.filter((call) => call.getFunctionName() && !MACHINERY.test(call.getFileName()!));
  return telling
    .map((call) => call.getFunctionName())
    .reverse()
    .join(' > ');
}

function describe(command: UnitCommand): string {
  switch (command.type) {
    case 'Move':
      return `Move to ${Math.round(command.x)}, ${Math.round(command.y)}`;
    case 'AttackUnit':
      return `Attack ${nameOf(command.targetId)}`;
    case 'Cast':
      return `Cast ${'QWERDF'[command.slot] ?? command.slot} ${command.targetId ? nameOf(command.targetId) : command.targetKind}`;
    case 'Buy':
      return `Buy ${command.itemId}`;
    case 'UseItem':
      return `Use item ${command.slot}`;
    default:
      return command.type;
  }
}

function nameOf(id: number): string {
  const unit = world.getUnit(id);
  if (!unit) return `unit ${id}`;
  return unit.heroId ?? unit.monsterData?.monsterType ?? unit.summonData?.templateId ?? unit.kind;
}

function names(): string[] {
  return players.map((player) => `${player.seat.team}_${player.seat.role}`);
}

function clock(): string {
  const minutes = Math.floor(world.tick / (60 * TICKS_PER_SECOND));
  return `${minutes}:${(world.timeSec % 60).toFixed(1).padStart(4, '0')}`;
}
