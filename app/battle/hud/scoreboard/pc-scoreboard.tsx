/*
 * Draws the scoreboard panel: a header with tabs and, for either team, a line of totals above its
 * rows. The panel holds just the selected tab and the number of rows. Each row gets a team and an
 * index instead of a hero and reads its own data from the current snapshot through `useHud`, so a
 * change in one hero redraws little more than that hero's row. The tab decides which component
 * draws the cells behind the name. The buttons for muting and reporting read and change the battle
 * store, not the snapshot.
 */
import { memo, useState } from 'react';
import { useBattle } from '#app/battle/battle-model';
import { formatThousandsK, heroName, SIDE_TONES, sideName, unitName } from '#app/battle/hud/hud-texts';
import { Coins, HeroFace, KEEPS_FOCUS, UltimateDot } from '#app/battle/hud/pieces.tsx';
import { reportPlayer, toggleMute } from '#app/battle/hud/scoreboard/player-marks';
import {
  EconomyCells,
  ExperienceCells,
  RecordCells,
  StatsCells,
} from '#app/battle/hud/scoreboard/scoreboard-cells.tsx';
import {
  atSeat,
  boardOf,
  identityOf,
  SCOREBOARD_TABS,
  type ScoreboardTab,
  type Seat,
} from '#app/battle/hud/scoreboard/scoreboard-rows';
import { useHud } from '#app/battle/hud/use-hud';
import { watchedTeamNames } from '#app/battle/observer/watched-match';
import type { BattlePartProps } from '#app/battle/screen/part-props';
import type { PlayTeam } from '#core/model/basics';
import { hasObjectives } from '#shared/view/objective-timers';
import { IconButton } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { ObjectiveIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { useStrayClickGuard } from '#ui/layers/use-stray-click-guard';
import { LineGlyphIcon } from '#ui/ornaments/line-glyph-icon.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './scoreboard.module.css';

/**
 * Keyed by the ids of SCOREBOARD_TABS. A new tab needs an entry here, or the lookup in `Row` no
 * longer type-checks.
 */
const CELLS = { record: RecordCells, stats: StatsCells, exp: ExperienceCells, economy: EconomyCells };
/**
 * Used in two ways: if either team has more rows, the whole board is crowded; a team with fewer
 * gets a list marked as few. With 3 against 5, the board isn't crowded and just the list of 3 is
 * marked.
 */
const MOST_ROOMY_ROWS = 5;

/** Lists all heroes by team. The battle remains visible around it. */
export function PcScoreboard({ onClose }: Pick<BattlePartProps, 'onClose'>) {
  const { say } = useI18n();
  const [tab, setTab] = useState<ScoreboardTab>('record');
  // Selecting bare counts keeps the panel from being redrawn with every snapshot. It changes when
  // a team gains or loses a hero.
  const rows = useHud((hud) => ({
    blue: boardOf(hud).teams.blue.length,
    red: boardOf(hud).teams.red.length,
  }));
  const title = say('对局战绩', 'Scoreboard');
  return (
    <Panel
      className={styles.board}
      aria-label={title}
      data-crowded={Math.max(rows.blue, rows.red) > MOST_ROOMY_ROWS}
      onClickCapture={useStrayClickGuard()}
      {...KEEPS_FOCUS}
    >
      <header className={styles.head}>
        <h2 className={text.lettering}>{title}</h2>
        <Tabs
          label={title}
          value={tab}
          onChange={setTab}
          options={SCOREBOARD_TABS.map(({ id, zh, en, glyph }) => ({
            value: id,
            label: say(zh, en),
            icon: <LineGlyphIcon name={glyph} />,
          }))}
        />
        <IconButton glyph="close" label={say('关闭', 'Close')} onClick={onClose} />
      </header>
      <div className={styles.teams}>
        {(['blue', 'red'] as const).map((team) => (
          <div key={team} data-tone={SIDE_TONES[team]}>
            <TeamTotals team={team} />
            <ol className={styles.rows} data-few={rows[team] < MOST_ROOMY_ROWS}>
              {[...Array(rows[team]).keys()].map((index) => (
                <Row key={index} team={team} index={index} tab={tab} />
              ))}
            </ol>
          </div>
        ))}
      </div>
    </Panel>
  );
}

function TeamTotals({ team }: { team: PlayTeam }) {
  const launch = useBattle((battle) => battle.launch);
  // Gold is split off because it is drawn as coins. The other entries are listed in the order
  // written here, and their keys double as the kinds of the icons. In modes without objectives,
  // `false` is spread, which adds no key and so no dragon count. Gold is formatted within the
  // selector, so the comparison in `useHud` sees the shown text rather than the raw sum.
  const { gold, ...counts } = useHud((hud) => {
    const { teams, worthOf } = boardOf(hud);
    return {
      kill: hud[`${team}Kills`],
      tower: hud[`${team}Towers`],
      ...(hasObjectives(hud.modeId) && { dragon: hud[`${team}Dragons`] }),
      gold: formatThousandsK(teams[team].reduce((sum, hero) => sum + worthOf(hero), 0)),
    };
  });
  return (
    <div className={styles.totals}>
      <h3 className={text.lettering}>
        {launch?.spectate ? watchedTeamNames(launch)[`${team}TeamName`] : sideName(team)}
      </h3>
      {Object.entries(counts).map(([kind, count]) => (
        <b key={kind}>
          <ObjectiveIcon kind={kind} size={18} />
          {count}
        </b>
      ))}
      <Coins>{gold}</Coins>
    </div>
  );
}

/**
 * The props are plain values, so `memo` spares the row when the panel is redrawn without a new
 * tab. Changes of the hero arrive through `useHud` instead.
 */
const Row = memo(function Row({ tab, ...seat }: Seat & { tab: ScoreboardTab }) {
  const { say } = useI18n();
  // Undefined if the team has no hero at this index, for example index 4 in a team of four.
  const hero = useHud(atSeat(seat, identityOf));
  if (!hero) return null;
  const { heroId, level, alive, respawnSec, ultimate, isLocal } = hero;
  const ownName = unitName(hero.name);
  // A unit without a hero id is headed by its own name, and the small line below stays empty so
  // that the name doesn't appear twice.
  const name = heroId ? heroName(heroId) : ownName;
  const Cells = CELLS[tab];
  // The ref is a function of the module, so it stays the same between redraws and React calls it
  // when the row appears. An inline function would be called after each redraw and scroll the list
  // back every time.
  return (
    <li
      ref={isLocal ? bringIntoView : undefined}
      className={styles.row}
      data-local={isLocal}
      data-dead={!alive}
    >
      <span className={styles.portrait} data-tone={isLocal ? 'gold' : undefined}>
        <HeroFace size={33} {...{ heroId, level, alive, respawnSec }}>
          {ultimate !== undefined && (
            <UltimateDot
              lit={ultimate}
              title={
                ultimate
                  ? say('终极技就绪', 'Ultimate Ready')
                  : say('终极技冷却中/未解锁', 'Ultimate Unavailable')
              }
            />
          )}
        </HeroFace>
      </span>
      <span className={styles.names}>
        <b className={text.oneLine}>{name}</b>
        <small className={text.oneLine}>{heroId && ownName}</small>
      </span>
      <Cells {...seat} />
      <span className={styles.marks}>{!isLocal && <Marks id={hero.id} name={name} />}</span>
    </li>
  );
});

/** On phones, the player may be the last of ten. */
function bringIntoView(row: HTMLElement | null): void {
  // `nearest` scrolls no farther than needed and not at all if the row is already visible. React
  // also passes null when the row goes away.
  row?.scrollIntoView({ block: 'nearest' });
}

function Marks({ id, name }: { id: number; name: string }) {
  const { say } = useI18n();
  // Selecting a boolean for this one unit leaves the buttons of the other rows alone when somebody
  // is muted or reported.
  const isMuted = useBattle((battle) => battle.mutedPlayers.has(id));
  const isReported = useBattle((battle) => battle.reportedUnitIds.has(id));
  const mute = say('屏蔽信号/聊天', 'Mute Ping & Chat');
  // Unlike muting, a report mark cannot be taken back here: pressing again adds the same id to the
  // set and shows the toast once more.
  const report = isReported ? say('已标记违规', 'Reported') : say('局内举报', 'Quick Report');
  return (
    <>
      <button
        type="button"
        data-tone="cinnabar"
        title={mute}
        aria-label={mute}
        aria-pressed={isMuted}
        onClick={() => toggleMute(id, name)}
      >
        <LineGlyphIcon name={isMuted ? 'sound_off' : 'sound'} size={14} />
      </button>
      <button
        type="button"
        data-tone="gold"
        title={report}
        aria-label={report}
        aria-pressed={isReported}
        onClick={() => reportPlayer(id, name)}
      >
        <LineGlyphIcon name="warning" size={14} />
      </button>
    </>
  );
}
