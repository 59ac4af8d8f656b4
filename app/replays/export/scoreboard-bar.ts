/*
 * Paints the score bar into its own canvas and repaints it only when a new reading differs from
 * the last one. The constructor fixes size and place from the film's dimensions. show turns a
 * snapshot and a time into texts and, on a change, lays a fresh ground before it writes the teams,
 * the clock and the title. The inherited copyTo puts the result into a frame, so show has to run
 * first.
 */
import { FACES, OverlayGraphic } from '#app/replays/export/overlay-graphic';
import type { FilmSize } from '#app/replays/export/recording-format';
import type { PlayTeam } from '#core/model/basics';
import { clockOf } from '#shared/text/clock';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import { say } from '#ui/language/i18n';

const GROUND = ['rgba(30, 114, 112, 0.94)', 'rgba(20, 68, 78, 0.96)', 'rgba(138, 44, 40, 0.94)'];
/** Positions are shares of the bar's width. */
const SIDES = [
  {
    team: 'blue',
    align: 'right',
    wordsAt: 0.34,
    killsAt: 0.43,
    name: '#b5fcf8',
    purse: 'rgba(210, 242, 236, 0.92)',
    kills: '#5df2f5',
  },
  {
    team: 'red',
    align: 'left',
    wordsAt: 0.66,
    killsAt: 0.57,
    name: '#fbd0c2',
    purse: 'rgba(248, 214, 206, 0.92)',
    kills: '#f59c89',
  },
] as const;

/** The score at the top of a video. It is only drawn again when its text changes. */
export class ScoreboardBar extends OverlayGraphic {
  /**
   * The last reading as JSON. An empty string equals no reading, so the first call of show draws.
   */
  private shown = '';

  constructor(
    private readonly size: FilmSize,
    private readonly names: Record<PlayTeam, string>,
  ) {
    // The bar is centred: at 720p in landscape, x is (1280 - 560) / 2 = 360.
    const width = size.px(560, 600);
    super({ x: Math.round((size.width - width) / 2), y: size.px(18, 36), width, height: size.px(60, 78) });
  }

  show(hud: HudSnapshot | undefined, timeSec: number): void {
    const clock = clockOf(timeSec);
    const tallies = { blue: tallyOf(hud, 'blue'), red: tallyOf(hud, 'red') };
    // Only the clock and the tallies are compared. Anything else that may change during a film has
    // to be added here, or the bar keeps its old picture.
    const reading = JSON.stringify([clock, tallies]);
    if (reading === this.shown) return;
    this.shown = reading;

    const { px, scale } = this.size;
    const { width, height } = this.box;
    const middle = height / 2;
    const below = middle + px(11, 13);
    const small = `700 ${px(10.5, 12)}px`;
    this.paintGround({ colours: GROUND, radius: px(10), border: 'rgba(235, 200, 112, 0.95)', scale });
    for (const { team, align, wordsAt, killsAt, name, purse, kills } of SIDES) {
      const font = `900 ${px(17, 20)}px ${FACES.serif}`;
      // Blue names end at 0.34 of the width and may take up 0.32, so on a bar of 560 pixels they
      // start no further left than 11.2. Red mirrors this.
      this.write(this.names[team], [wordsAt * width, middle - px(7)], {
        font,
        colour: name,
        align,
        room: 0.32 * width,
      });
      this.write(tallies[team].purse, [wordsAt * width, below], {
        font: `${small} ${FACES.system}`,
        colour: purse,
        align,
      });
      this.write(tallies[team].kills, [killsAt * width, middle], {
        font: `900 ${px(25, 30)}px ${FACES.system}`,
        colour: kills,
        align,
      });
    }
    this.write(clock, [width / 2, middle - px(7, 9)], {
      font: `800 ${px(16, 19)}px ${FACES.system}`,
      colour: '#faf0c5',
    });
    this.write(say('穹沙冲突 · 高光时刻', 'Vantor Rift'), [width / 2, below], {
      font: `${small} ${FACES.plainSerif}`,
      colour: '#dfb658',
      // Otherwise it would cover the kills beside it.
      room: 0.135 * width,
    });
  }
}

/**
 * Without a snapshot every figure is 0 and the purse starts with 0.0k. Gold of 12,345 becomes
 * 12.3k, so smaller changes do not cause a repaint.
 */
function tallyOf(hud: HudSnapshot | undefined, team: PlayTeam) {
  const gold = ((hud?.spectateAnalytics?.[`${team}TotalGold`] ?? 0) / 1000).toFixed(1);
  const towers = hud?.[`${team}Towers`] ?? 0;
  const dragons = hud?.[`${team}Dragons`] ?? 0;
  return {
    kills: String(hud?.[`${team}Kills`] ?? 0),
    purse: `${gold}k · ${say(`塔${towers} · 龙${dragons}`, `T ${towers} · D ${dragons}`)}`,
  };
}
