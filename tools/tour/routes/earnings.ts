import { getItemNumericId, ITEM_CATALOG } from '#core/catalogs/item-catalog';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { enterAsGuest, seeLobby } from '../ways-in.ts';

const { AttackMove, AttackUnit, Buy, Cast, LevelUp } = WireCommandType;
const FIRST_BUYS = ITEM_CATALOG.filter(({ cost }) => cost >= 300 && cost <= 450).map(({ id }) =>
  getItemNumericId(id),
);

/**
 * Runs in the page, hence as text: walks to the middle and attacks the other hero there, twice a second,
 * until the duel ends.
 */
const DUEL = `
  for (const itemId of ${JSON.stringify(FIRST_BUYS)}) battle.sendCommand({ type: ${Buy}, itemId });
  for (let step = 0; step < 3000 && !battle.session.getWinner(); step++) {
    battle.stepFrame(0.1);
    if (step % 5 > 0) continue;
    const { skillLevels, cooldownsSec } = battle.session.getSelfHeroHudDetail();
    const hero = battle.getLocalHeroRenderState();
    for (const slot of [3, 0, 1, 2]) battle.sendCommand({ type: ${LevelUp}, slot });
    const enemy = battle.latestUnits.find(({ kind, team, alive }) => kind === 'hero' && team !== hero.team && alive);
    const far = enemy ? Math.hypot(enemy.x - hero.x, enemy.y - hero.y) : Infinity;
    if (far > 800) {
      battle.sendCommand({ type: ${AttackMove}, x: 7000, y: 7000, flags: 0 });
      continue;
    }
    const slot = [0, 1, 2, 3].find((slot) => skillLevels[slot] > 0 && !cooldownsSec[slot]);
    const target = { kind: ${CastTargetKind.Point}, x: enemy.x, y: enemy.y };
    if (slot !== undefined && far < 600) battle.sendCommand({ type: ${Cast}, slot, flags: 0, target });
    battle.sendCommand({ type: ${AttackUnit}, targetId: enemy.id, flags: 0 });
  }`;

/**
 * A guest's first match: played on the device, verified by the server and rewarded, with a daily task
 * completed.
 */
export const route: Route = {
  async walk(visitor) {
    const { page, server } = visitor;
    await enterAsGuest(visitor);
    let answer = () => {};
    const isSeen = new Promise<void>((resolve) => (answer = resolve));
    await page.route('**/matches/on-device', (request) => isSeen.then(() => request.continue()));
    await visitor.open('?autostart=1v1&noworker&quality=low&tier=novice&hero=lan_zephyr&seed=3');
    await new ScriptedPlayer(page).takeTheClock();
    // The duel lasts a minute of match time, but only seconds of real time.
    server.server.clock.advance(60_000);
    await page.evaluate(DUEL);
    await visitor.press('点击屏幕继续', 'anywhere to continue');
    await visitor.see('奖励确认中', 'being confirmed');
    await visitor.stop('being-confirmed');
    answer();
    await visitor.see(/\+\d+ 金币/, /\+\d+ Gold/);
    await visitor.stop('paid');

    await visitor.open();
    await visitor.press('进入游戏', 'Enter');
    await seeLobby(visitor);
    await visitor.press(/^(仙途)?活动/, /^Events/);
    await visitor.see('一键领取', 'Claim all');
    await visitor.stop('tasks');
  },
};
