/*
 * Shows four leaderboards in one window, with a tab for each. Every board brings its own request
 * and flags, and the flags decide whether lanes can be chosen, which hint an empty list gives and
 * whether the player's own row is marked. Changing the tab, lane or region makes a new request
 * function, which is what leads to a new list. The rows cope with boards that send a nested rank,
 * flat rank fields or a power figure.
 */
import { useCallback, useState } from 'react';
import { apiClient } from '#app/account/api-client';
import { openPanel } from '#app/shell/shell-model';
import { useListAnswer } from '#app/shell/use-answer';
import type { Ranking, RankingEntry } from '#shared/account-api/matches';
import { KNOWN_LANE_IDS, LANE_INFO, LANE_ROLE_IDS, laneBadge } from '#shared/lanes/lane-roles';
import type { ShownRank } from '#shared/ranks/rank-labels';
import { Select } from '#ui/controls/fields.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { LaneIcon } from '#ui/icons/icons.tsx';
import { plural } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Window } from '#ui/layers/window.tsx';
import { Badge } from '#ui/marks/badge.tsx';
import { RankEmblem } from '#ui/rank/rank-emblem.tsx';
import { rankLabel } from '#ui/rank/rank-label';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import text from '#ui/theme/text.module.css';
import styles from './ranked.module.css';
import { winRate } from './ranked-rules';

const ROWS = 30;
/**
 * In the order of the places, so that place 1 finds index 0.
 */
const MEDALS = ['gold', 'silver', 'bronze'];

/**
 * A board's index here is also the value of its tab, so the order decides both the tabs and which
 * board opens first.
 */
const BOARDS = [
  {
    zh: '好友榜',
    en: 'Friends',
    marksOwn: true,
    // Signed out there are no friends to ask for, so it answers with an empty list and the window
    // shows its usual hint instead of an error. Being async, it returns a promise in both cases.
    ask: async (region: string): Promise<Ranking> =>
      apiClient.loggedIn ? apiClient.rankFriendsLeaderboard(region) : { entries: [] },
  },
  {
    zh: '全服榜',
    en: 'All players',
    ask: (region: string) => apiClient.leaderboard(region, 0, ROWS),
  },
  {
    zh: '英雄战力',
    en: 'Hero power',
    byMastery: true,
    ask: (region: string) => apiClient.rankHeroPowerLeaderboard(region, ROWS),
  },
  {
    zh: '分路战力',
    en: 'Lane power',
    byMastery: true,
    byLane: true,
    // The lane is one of the ids in the selection or "all", which is sent to the server as it is.
    ask: (region: string, lane: string) => apiClient.rankLaneLeaderboard(region, lane, ROWS),
  },
];

export function Rankings({ regionId, onClose }: { regionId: string; onClose: () => void }) {
  const { say } = useI18n();
  const [shown, setShown] = useState(0);
  // Kept while other tabs are shown, so the lane board returns with the lane last chosen.
  const [lane, setLane] = useState('all');
  // The index comes only from the tabs, which are built from the same array, so there is a board
  // for it.
  const board = BOARDS[shown]!;
  // The boards are constants, so the callback stays the same between renders until the board,
  // region or lane changes. The boards without lanes ignore the second argument.
  const { answer: ranking, failure } = useListAnswer(
    useCallback(() => board.ask(regionId, lane), [board, regionId, lane]),
  );
  // The subtitle appears only if the answer names a player to overtake.
  const target = ranking?.nextTarget;
  const lanes = [
    { value: 'all', label: say('全部分路', 'All lanes') },
    ...LANE_ROLE_IDS.map((value) => ({ value, label: say(LANE_INFO[value].zh, LANE_INFO[value].en) })),
  ];
  return (
    <Window
      title={say('排行榜', 'Leaderboard')}
      subtitle={
        target &&
        say(`距超越 ${target.name} 还差 ${target.lpGap} 胜点`, `${target.lpGap} LP behind ${target.name}`)
      }
      size="large"
      onClose={onClose}
      tools={
        board.byLane && (
          <Select label={say('分路', 'Lane')} hideLabel options={lanes} value={lane} onChange={setLane} />
        )
      }
      rail={
        <Tabs
          rail
          label={say('榜单', 'Ranking')}
          options={BOARDS.map(({ zh, en }, value) => ({ value, label: say(zh, en) }))}
          value={shown}
          onChange={setShown}
        />
      }
    >
      <List
        items={ranking?.entries}
        {...failure}
        keyOf={({ pos, roleId }) => `${pos} ${roleId}`}
        empty={
          <Empty
            glyph="crown"
            title={say('榜上尚无人', 'Nobody is ranked yet')}
            hint={
              board.byMastery
                ? say('在联机对局中积累熟练度即可上榜', 'Earn mastery in online matches to be listed')
                : say('完成定级赛即可上榜', 'Finish your placement games to be listed')
            }
          />
        }
      >
        {(entry) => <RankingRow {...entry} marksOwn={board.marksOwn} />}
      </List>
    </Window>
  );
}

/** Among friends the player's own row is marked; elsewhere the rows tell the wins, too. */
function RankingRow({ marksOwn = false, ...entry }: RankingEntry & { marksOwn?: boolean }) {
  const { say } = useI18n();
  // The default is worked out only if the entry has no nested rank. It then builds one from the
  // flat fields of the same entry.
  const { pos, roleId, name, avatarHeroId, games, wins, lane, rank = flatRankOf(entry) } = entry;
  // An entry may be marked as the player's on any board, but is highlighted only where the board
  // asks for it.
  const isMe = marksOwn && entry.isMe;
  // The power in a lane goes before that of a hero. With neither, the row shows points instead.
  const power = entry.lanePower ?? entry.heroPower;
  // An id that isn't known is shown as it stands, since there may be no badge to take a name from.
  const laneName = lane && (KNOWN_LANE_IDS.has(lane) ? say(laneBadge(lane).zh, laneBadge(lane).en) : lane);
  // On a row with a lane the first three places are all gold, elsewhere they are gold, silver and
  // bronze. Place 4 looks up index 3, finds nothing and gets no medal.
  const picture = (
    <>
      <b
        className={styles.place}
        data-medal={lane && pos <= MEDALS.length ? 'gold' : MEDALS[pos - 1]}
      >{`#${pos}`}</b>
      <HeroAvatar heroId={avatarHeroId} size={36} />
    </>
  );
  // The whole row is one button that opens the profile of its player by role id.
  return (
    <button type="button" className={styles.ranked} onClick={() => openPanel('profile', roleId)}>
      <Row
        picture={picture}
        title={name}
        highlighted={isMe}
        detail={
          <>
            {lane ? <LaneIcon lane={lane} size={18} /> : <RankEmblem rank={rank} size={22} />}
            {` ${laneName ?? rankLabel(rank)} · ${say('胜率', 'Won')} ${winRate(entry)}% (${wins}/${games})`}
          </>
        }
      >
        {isMe && <Badge tone="gold">{say('我', 'Me')}</Badge>}
        <span className={styles.figure}>
          {power ?? `${rank?.points ?? 0} LP`}
          {!marksOwn && (
            <span className={text.faint}>
              <br />
              {lane ? say('分路战力', 'Lane power') : say(`${wins} 胜`, plural(wins, 'win'))}
            </span>
          )}
        </span>
      </Row>
    </button>
  );
}

/**
 * Each missing field gets a value, so that an entry with no rank at all can still be drawn with an
 * emblem and a name.
 */
function flatRankOf({ tierId = 'jindan', division = 1, stars = 0, points = 0 }: RankingEntry): ShownRank {
  return { tierId, division, stars, starsMax: 5, points };
}
