/*
 * Builds the cells of the menu page from the session's present state. A visit to the open world
 * gets the world's buttons, activities and spells; otherwise the stage buttons are shown, followed
 * by a briefing while there is a stage. Nothing is kept between builds: a tap changes the session
 * or the world, and the next build shows the result. Positions are fixed numbers, so a group of
 * cells has to end above the y at which the next one begins.
 */
import type { AdventureSession } from '#adventure/session/adventure-session';
import type { PanelName } from '#adventure/session/panels/session-panels';
import type { WorldVisit } from '#adventure/session/world-visit';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { activityAtStake } from '#adventure/visit/activity-watch';
import { buildPanelHeader, cellAt, type PanelCell } from '#adventure/visit/panel-cell';
import { worldActivities } from '#adventure/world/catalog/activities';
import { choosableSpells } from '#adventure/world/characters/spell-choice';
import { chestPlaceOf } from '#adventure/world/state/activities/sky-chest';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { withSpell } from '#shared/lobby/mode-spells';
import { tell } from '#shared/text/translate';

const SPELL_KEYS = ['D', 'F'];
/**
 * With two affixes, seven blessings make nine cells, or three rows of three. The third row starts
 * at 164 + 50 * 2 = 264 and ends at 308, inside the page height of 316; a tenth cell would start
 * at 314 and run off the page.
 */
const BLESSINGS_SHOWN = 7;
const STAGE_PANELS: readonly [PanelName, string][] = [
  ['shop', '战场装备'],
  ['quitStage', '离开试炼'],
];
const WORLD_PANELS: readonly [PanelName, string][] = [
  ['map', '九州舆图'],
  ['quests', '任务悬赏'],
  ['team', '组队秘境'],
  ['shop', '战场装备'],
  ['leave', '离开九州'],
];

/** Buttons that open other panels; in the open world also activities and the hero's spells. */
export function buildGameMenu(session: AdventureSession): PanelCell[] {
  const { visit, stage } = session;
  const panels = visit ? WORLD_PANELS : STAGE_PANELS;
  // Two buttons get a step of 330 and five a step of 132. The cells are drawn 6 narrower than the
  // step, which leaves the gap between them.
  const width = 660 / panels.length;
  return [
    ...buildPanelHeader((visit && activityAtStake(visit.world)) ?? '游戏菜单', () => session.closePanel()),
    ...panels.map(([panel, title], index) =>
      cellAt(panel, [10 + width * index, 46, width - 6, 50], { title, tap: () => session.open(panel) }),
    ),
    ...(visit ? [...activityCells(session, visit), ...spellCells(session, visit.world)] : []),
    ...(stage ? briefingCells(stage) : []),
  ];
}

/** The goal of the stage, and the affixes and blessings of a tower floor. */
function briefingCells({ stage, affixes, blessings }: StageRun): PanelCell[] {
  return [
    cellAt('briefing', [10, 106, 660, 50], {
      title: tell(stage.titleZh, stage.titleEn),
      detail: tell(stage.descZh, stage.descEn),
    }),
    ...[...affixes, ...blessings.slice(-BLESSINGS_SHOWN)].map(({ id, nameZh, descZh }, index) =>
      cellAt(id, [10 + 222 * (index % 3), 164 + 50 * Math.floor(index / 3), 216, 44], {
        title: nameZh,
        detail: descZh,
      }),
    ),
  ];
}

function activityCells(session: AdventureSession, { world }: WorldVisit): PanelCell[] {
  const { activity } = world;
  return worldActivities.map(({ id, nameZh, tagZh }, index) => {
    const isRunning = activity?.kind === id;
    // The running dojo offers its refresh until dojoInfiniteCd is set; after that the same button
    // restarts the activity.
    const canRefresh = isRunning && id === 'combo_dojo' && !activity.dojoInfiniteCd;
    const start = () => {
      if (!world.player.alive) {
        session.say('请等神魂归位');
        return;
      }
      world.startActivity(id);
      session.closePanel();
      // Read from world.activity again, because the activity taken at the top is the one from
      // before the start. Without a chest place the destination is cleared.
      session.destination = chestPlaceOf(world.activity) ?? null;
      session.say(`奇遇已开启：${nameZh}`);
    };
    const refresh = () => {
      world.resetDojoCooldowns();
      // The activity exists here, since refresh only becomes the tap when this activity is
      // running.
      activity!.dojoInfiniteCd = true;
      session.closePanel();
      session.say('冷却已刷新');
    };
    // Two rows end at 102 + 54 + 50 = 206, just above the spell slots at 214, so there is room for
    // six activities.
    return cellAt(id, [10 + 222 * (index % 3), 102 + 54 * Math.floor(index / 3), 216, 50], {
      title: nameZh,
      detail: canRefresh ? '刷新冷却' : isRunning ? '重开' : tagZh,
      active: isRunning,
      tap: canRefresh ? refresh : start,
    });
  });
}

/** The first tap selects the slot, the second one its spell. */
function spellCells(session: AdventureSession, world: WorldPlayerState): PanelCell[] {
  const { spells } = world.player;
  const { spellSlot } = session;
  return [
    ...spells.map((id, slot) =>
      cellAt(`spell_slot_${slot}`, [10 + 110 * slot, 214, 104, 44], {
        title: `${SPELL_KEYS[slot]} · ${SUMMONER_SPELLS.get(id)?.name ?? id}`,
        active: slot === spellSlot,
        tap: () => {
          session.spellSlot = slot;
        },
      }),
    ),
    cellAt('spell_hint', [232, 214, 438, 44], { title: `为 ${SPELL_KEYS[spellSlot]} 键选择仙术` }),
    ...choosableSpells(spells, spellSlot).map(({ id, name }, index) =>
      cellAt(id, [10 + 66 * index, 264, 62, 44], {
        title: name,
        active: id === spells[spellSlot],
        tap: () => {
          // The world can refuse the combination, and then only a message is shown.
          if (world.setSummonerSpells(...withSpell(spells, spellSlot, id))) session.changed('仙术已更换');
          else session.say('当前装备不容此仙术');
        },
      }),
    ),
  ];
}
