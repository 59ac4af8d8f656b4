/*
 * Drives a single match in a browser page through a fixed series of stations and saves a JPEG per
 * screen size at each. The stations share one page, one scripted player and one match, so each
 * starts from the state that the previous one left behind. Their order in `STATIONS` is therefore
 * the order of play. `--only` selects which stations are photographed, while the skipped ones
 * before them are still played.
 */
import { mkdir } from 'node:fs/promises';
import { parseArgs } from 'node:util';
import { openGame } from './scene/game-page.ts';
import { BUY, RANK_UP, ScriptedPlayer } from './scene/scripted-player.ts';

/*
 * Plays one match of the built game with mouse and keys, and takes pictures of its stations on a desktop and a phone:
 *
 *   npx vite build && npx tsx tools/play-shots.ts FOLDER [--locale en] [--query "hero=lyra&seed=3"] [--only lane,end]
 *
 * After the first death the player lets go of the mouse, and a bot plays on to each teamfight and to the end.
 */

const SIZES = [
  { width: 844, height: 390 },
  { width: 1920, height: 1080 },
];
/**
 * Positions in world units, as `walkTo` takes them.
 */
const MIDDLE = { x: 7435, y: 7435 };
const RIVER = { x: 8700, y: 6100 };
const RED_TOWER = { x: 9000, y: 8600 };
/**
 * Upper limit on the pictures of fights; a match that ends sooner yields fewer.
 */
const TEAMFIGHTS = 5;
/** As text: at least two enemies and five heroes in all stand round the player's, and numbers fly. */
const IS_TEAMFIGHT = `hero.alive && battle.overlay3d.getActiveFloatingTextCount() > 1 && ((near) =>
  near.length >= 5 && near.filter((unit) => unit.team !== hero.team).length >= 2)(
    battle.latestUnits.filter((unit) => unit.kind === 'hero' && unit.alive && unit.visible &&
      Math.hypot(unit.x - hero.x, unit.y - hero.y) < 650))`;

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    locale: { type: 'string', default: 'zh-CN' },
    query: { type: 'string', default: 'quality=high&seed=3' },
    only: { type: 'string' },
  },
});
const [folder = '.cache/play'] = positionals;
await mkdir(folder, { recursive: true });

/**
 * The page opens at the first size, which `takePictures` also restores, so that all play happens
 * at 844 by 390.
 */
const game = await openGame({
  path: `?autostart=5v5&noworker&${values.query}`,
  locale: values.locale,
  ...SIZES[0],
});
const { page } = game;
const player = new ScriptedPlayer(page);

/**
 * Each station gets a callback that takes its pictures, or does nothing if the station is not
 * wanted. A suffix keeps several pictures of one station apart, as in `death-respawn`.
 */
const STATIONS: Record<string, (picture: (suffix?: string) => Promise<void>) => Promise<void>> = {
  async base(picture) {
    await player.play(2);
    await page.getByRole('button', { name: /^(技能|Skill) W/ }).hover();
    await picture();
  },
  async shop(picture) {
    await page.keyboard.press('Control+KeyQ');
    await page.keyboard.press('KeyP');
    await player.press(BUY);
    await player.play(0.5);
    await picture();
    await page.keyboard.press('Escape');
  },
  async lane(picture) {
    // Stops short of the middle on the diagonal, at 6935, 6935.
    await player.walkTo({ x: MIDDLE.x - 500, y: MIDDLE.y - 500 });
    await player.fightUntil('hero.level >= 2');
    await picture();
    await player.press(RANK_UP);
  },
  async river(picture) {
    await player.walkTo(RIVER);
    await picture();
  },
  async recall(picture) {
    await page.keyboard.press('KeyB');
    await player.play(3);
    await picture();
    await player.playUntil('self.inShopZone', 30);
  },
  async death(picture) {
    await player.walkTo(RED_TOWER);
    await player.playUntil('!hero.alive', 60);
    await player.play(1.5);
    await picture();
    // Waits for the respawn even without pictures, because the later stations go on with a living
    // hero.
    await player.playUntil('hero.alive', 60);
    await player.play(0.5);
    await picture('-respawn');
  },
  async scores(picture) {
    // The key stays down until the pictures of all sizes are taken.
    await page.keyboard.down('Tab');
    await picture();
    await page.keyboard.up('Tab');
  },
  async teamfight(picture) {
    for (let fight = 1; fight <= TEAMFIGHTS; fight++) {
      await player.playUntil(`battle.session.getWinner() || ${IS_TEAMFIGHT}`, 3600);
      // The wait above also ends when somebody wins, and a finished match must not be photographed
      // as a fight.
      if (await player.read('battle.session.getWinner()')) return;
      await page.keyboard.press('KeyH');
      await page.keyboard.press('KeyQ');
      await player.play(0.5);
      await picture(`-${fight}`);
      // Plays on for a while, so that the next picture does not show the same moment again.
      await player.play(20);
    }
  },
  async end(picture) {
    await player.playUntil('battle.session.getWinner()', 3600);
    await player.play(0.5);
    await page.getByRole('button', { name: /点击屏幕继续|anywhere to continue/ }).waitFor();
    await picture();
  },
};

try {
  await player.takeTheClock();
  const wanted = values.only?.split(',') ?? Object.keys(STATIONS);
  for (const [name, visit] of Object.entries(STATIONS)) {
    // The station runs in any case; only its pictures depend on `wanted`.
    await visit(async (suffix = '') => (wanted.includes(name) ? takePictures(name + suffix) : undefined));
    // Names in `--only` must follow the order of the stations, because play stops at the last one
    // listed: `lane,end` plays to the end, but `end,lane` stops after the lane.
    if (name === wanted.at(-1)) break;
  }
} finally {
  // Runs after a failure too, so the errors of the page are printed even if a station times out.
  await game.close();
  for (const error of game.errors) console.log(`[page] ${error}`);
}

async function takePictures(name: string): Promise<void> {
  for (const size of SIZES) {
    await page.setViewportSize(size);
    // The game has to take over the new width before it draws, or the picture would show the old
    // layout.
    await page.waitForFunction(`battle.width === ${size.width}`);
    await player.draw();
    const path = `${folder}/${name}-${size.width}.jpg`;
    await page.screenshot({ path, quality: 88, timeout: 120_000 });
    console.log(
      path,
      await player.read(
        'JSON.stringify([battle.session.getMatchTimeSec() | 0, battle.renderer.getPerfMetrics().drawCalls])',
      ),
    );
  }
  await page.setViewportSize(SIZES[0]!);
  await page.waitForFunction(`battle.width === ${SIZES[0]!.width}`);
}
