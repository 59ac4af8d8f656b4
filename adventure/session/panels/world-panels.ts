/*
 * Builds the map, the quest page and the page of an NPC for a visit to the open world. Quest page
 * and NPC page share the quest list on the left and fill the right side differently. The cells
 * read the world's state directly, and their taps travel, accept quests, claim rewards or run a
 * practice drill. Claims go through the visit, while accepting a quest and practising call the
 * world itself.
 */
import type { AdventureSession } from '#adventure/session/adventure-session';
import type { WorldVisit } from '#adventure/session/world-visit';
import { activityAtStake } from '#adventure/visit/activity-watch';
import { buildPanelHeader, type CellBounds, cellAt, type PanelCell } from '#adventure/visit/panel-cell';
import { wayToQuest } from '#adventure/visit/quest-way';
import { WORLD_CHANNELS } from '#adventure/visit/world-messages';
import { activityChests, worldBounties } from '#adventure/world/catalog/bounties';
import type { WorldQuest } from '#adventure/world/catalog/quests';
import type { WorldRegion } from '#adventure/world/catalog/region-records';
import { worldRegionList, worldRegions } from '#adventure/world/catalog/regions';
import { isBountyReady, isChestReady } from '#adventure/world/state/progress/daily-bounties';
import { listRegionQuests } from '#adventure/world/state/progress/quest-progress';
import { elderLineOf, nextRegionOf } from '#adventure/world/state/progress/story';

/**
 * The grid shared by the quest list and the bounties, with a gap of 4 between rows. Five rows end
 * at 46 + 42 * 4 + 38 = 252; a sixth would reach to 294 and overlap the chests of the quest page,
 * which start at 264.
 */
const ROW = { top: 46, step: 42, height: 38, width: 327 };

/** The regions, and the channels if the player is online. */
export function buildMapPanel(session: AdventureSession, { world }: WorldVisit): PanelCell[] {
  const { socket } = session;
  return [
    ...buildPanelHeader(activityAtStake(world) ?? '九州舆图', () => session.closePanel()),
    ...worldRegionList.map((region, index) => {
      // The present region gets no tap and so becomes a label, which rules out travelling to where
      // the player already is.
      const isHere = region.id === world.player.region;
      const [least, most] = region.recommendedLevel;
      return cellAt(region.id, [10 + 335 * (index % 2), 50 + 96 * Math.floor(index / 2), 325, 88], {
        title: region.nameZh,
        detail: `${region.subtitleZh} · ${least}–${most} 级${isHere ? ' · 当前所在' : ''}`,
        active: isHere,
        tap: isHere ? undefined : () => travelTo(session, region),
      });
    }),
    ...(socket.serverId
      ? Array.from({ length: WORLD_CHANNELS }, (_, index) => {
          // Channels count from 1, the array from 0.
          const channel = index + 1;
          return cellAt(`channel_${channel}`, [10 + 222 * index, 250, 216, 50], {
            title: `${channel} 线`,
            active: channel === socket.channel,
            tap: () => {
              // The channel is set before reconnecting, so that the new connection can go by it.
              socket.channel = channel;
              socket.reconnect();
            },
          });
        })
      : []),
  ];
}

function travelTo(session: AdventureSession, { id, nameZh, spawnPoint }: WorldRegion): void {
  // The move comes first, so that reconnecting and reporting the change both happen with the
  // player in the new region.
  session.world?.teleportTo(id, spawnPoint.x, spawnPoint.z);
  session.closePanel();
  session.socket.reconnect();
  session.changed(`已抵达${nameZh}`);
}

/** The region's quests on the left, the daily bounties and their chests on the right. */
export function buildQuestPanel(session: AdventureSession, visit: WorldVisit): PanelCell[] {
  const { player, bounties } = visit.world;
  // Returns the tap instead of claiming at once. The result of the claim is not awaited.
  const claim = (kind: 'bounty' | 'chest', id: string) => () => void visit.claim(kind, id);
  // Duels are only fought in the browser, but their reward can also be claimed here.
  const listed = worldBounties.filter(
    ({ id }) =>
      id !== 'bounty_duel_win' || bounties.some((bounty) => bounty.id === id && bounty.progress > 0),
  );
  return [
    ...buildPanelHeader(`${worldRegions[player.region].nameZh} · 任务与悬赏`, () => session.closePanel()),
    ...questCells(session, visit),
    ...listed.map(({ id, titleZh, target, rewardStones }, index) => {
      // A bounty without an entry in the player's state counts as untouched and shows 0 of its
      // target.
      const { progress = 0, claimed = false } = bounties.find((bounty) => bounty.id === id) ?? {};
      const isReady = isBountyReady(visit.world, id);
      return cellAt(id, [343, ROW.top + ROW.step * index, ROW.width, ROW.height], {
        title: titleZh,
        detail: `${claimed ? '已领取' : `${progress}/${target}`} · ${rewardStones} 灵石`,
        active: isReady,
        tap: isReady ? claim('bounty', id) : undefined,
      });
    }),
    ...activityChests.map(({ points, titleZh, stones }, index) => {
      // Activity chests are identified by the points they need, not by their position. The same
      // number marks them as claimed and is passed as a string to the claim.
      const isClaimed = player.claimedBountyChests.includes(points);
      const isReady = isChestReady(visit.world, points);
      return cellAt(`chest_${points}`, [10 + 222 * index, 264, 216, 44], {
        title: `${titleZh} · ${stones} 灵石`,
        detail: isClaimed ? '已领取' : `活跃 ${player.bountyActivePoints}/${points}`,
        active: isReady,
        tap: isReady ? claim('chest', String(points)) : undefined,
      });
    }),
  ];
}

export function buildNpcPanel(session: AdventureSession, visit: WorldVisit): PanelCell[] {
  const { npcs } = worldRegions[visit.world.player.region];
  // An unknown or unset npcId falls back to the region's first NPC, so a region needs at least
  // one.
  const npc = npcs.find(({ id }) => id === session.npcId) ?? npcs[0]!;
  // The first NPC of the region speaks a line that follows the state of the quests; the others
  // have a fixed greeting.
  return [
    ...buildPanelHeader(npc.nameZh, () => session.closePanel()),
    cellAt('greeting', [343, 46, ROW.width, 122], {
      title: npc === npcs[0] ? elderLineOf(visit.world.player.region, visit.world.quests).zh : npc.greetingZh,
    }),
    ...questCells(session, visit),
    cellAt('shop', [343, 176, ROW.width, 38], { title: '战场装备', tap: () => session.open('shop') }),
    cellAt('map', [343, 220, ROW.width, 38], { title: '九州舆图', tap: () => session.open('map') }),
  ];
}

function questCells(session: AdventureSession, { world }: WorldVisit): PanelCell[] {
  const { activeQuestDrill: drill, player, quests } = world;
  // During a practice drill the whole quest list gives way to one cell that ends it, so no quest
  // can be accepted or claimed from here meanwhile.
  if (drill)
    return [
      cellAt('drill', [10, ROW.top, ROW.width, ROW.height], {
        title: '结束复练',
        detail: `${drill.kills}/${drill.targetKills} · 不计收益`,
        active: drill.completed,
        tap: () => {
          world.stopQuestReplayDrill();
          session.closePanel();
          session.say('已返回原位置');
        },
      }),
    ];
  const cells = listRegionQuests(player.region, quests).map((quest, row) =>
    cellAt(quest.id, questRow(row), questCell(session, quest)),
  );
  const next = nextRegionOf(player.region, quests);
  if (next) {
    const title = `主线在${next.nameZh}继续`;
    const tap = () => session.open('map');
    // The row is the number of cells so far, which puts the hint right below the last quest: after
    // three quests it is row 3, at 46 + 42 * 3 = 172.
    cells.push(cellAt('next_region', questRow(cells.length), { title, detail: '九州舆图', tap }));
  }
  return cells;
}

function questRow(row: number): CellBounds {
  return [10, ROW.top + ROW.step * row, ROW.width, ROW.height];
}

/**
 * A quest. Tapping it accepts it, shows the way, claims the reward or starts a practice run, depending on its
 * state.
 */
function questCell(
  session: AdventureSession,
  quest: WorldQuest,
): Pick<PanelCell, 'title' | 'detail' | 'tap'> {
  const { id, titleZh: title, targetKills, trainingSpec } = quest;
  // The visit is read from the session without a check. That holds because quest cells are only
  // built for pages that were given a visit.
  const visit = session.visit!;
  const { world } = visit;
  const progress = world.quests[id];
  const lead = () => {
    session.closePanel();
    session.destination = wayToQuest(world, quest);
  };
  // The states are tested in order: not accepted, under way, completed but unclaimed, claimed.
  // Later tests rely on the earlier ones, such as reading progress without a check. A quest with 3
  // of 10 kills stops at the second test and shows 3/10.
  if (!progress)
    return {
      title,
      detail: '接取任务',
      tap: () => {
        // Accepted before the way is looked up, since wayToQuest is given the world and should
        // find the quest in it.
        world.acceptQuest(id);
        lead();
        session.changed(`已接取：${title}`, false);
      },
    };
  if (!progress.completed) return { title, detail: `${progress.kills}/${targetKills} · 点击寻路`, tap: lead };
  if (!progress.claimed)
    return { title, detail: '已完成 · 领取奖励', tap: () => void visit.claim('quest', id) };
  // Practice is offered offline only, and only for quests marked as replayable without reward.
  // Otherwise a claimed quest is a label.
  if (session.online || !trainingSpec.replayableZeroReward) return { title, detail: '已领取' };
  return { title, detail: '已领取 · 再练本段', tap: () => practise(session, id) };
}

function practise(session: AdventureSession, questId: string): void {
  const hasBegun = session.world!.startQuestReplayDrill(questId);
  // If the world refuses the drill, the panel stays open and the message names the conditions.
  if (hasBegun) session.closePanel();
  session.say(hasBegun ? '已进入复练，不发放奖励' : '请在存活、无奇遇时复练本区已完成任务');
}
