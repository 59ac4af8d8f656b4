/*
 * Turns the name of the open panel into the cells to draw. The name selects a builder from a
 * table; some builders are imported, others are put together here as a notice or as a question
 * with answers. Those that need the open world are wrapped by inWorld, which hands them the visit.
 * Stage and world share one shop page and differ in the adapter that carries out the trades.
 * Closures in the cells act on values read at the build, which is why frequent rebuilding matters.
 */
import type { AdventureSession } from '#adventure/session/adventure-session';
import { buildWorldShopCells, createWorldShopAdapter } from '#adventure/session/panels/battlefield-shop';
import { buildGameMenu } from '#adventure/session/panels/game-menu';
import { buildLeaderboard, buildStageResult } from '#adventure/session/panels/stage-result';
import { buildStageSelect } from '#adventure/session/panels/stage-select';
import { buildMapPanel, buildNpcPanel, buildQuestPanel } from '#adventure/session/panels/world-panels';
import { climbTower } from '#adventure/session/stage-runs';
import type { WorldVisit } from '#adventure/session/world-visit';
import { createStageShopAdapter } from '#adventure/stage/run/shop-adapter';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { activityAtStake } from '#adventure/visit/activity-watch';
import { buildPanelHeader, cellAt, type PanelCell } from '#adventure/visit/panel-cell';

/**
 * The table below is a Record over these names, so a name added here without a builder does not
 * compile.
 */
export type PanelName =
  | 'loading'
  | 'failed'
  | 'select'
  | 'leaderboard'
  | 'result'
  | 'quitStage'
  | 'leave'
  | 'shop'
  | 'menu'
  | 'map'
  | 'team'
  | 'npc'
  | 'quests';

const PAGE_WIDTH = 680;
/**
 * The step is 10 more than the width, which is the gap between two answers.
 */
const ANSWER = { width: 210, step: 220 };

type PanelBuilder = (session: AdventureSession) => PanelCell[];

/** Every panel has a row here and is rebuilt in every frame. */
const PANELS: Record<PanelName, PanelBuilder> = {
  loading: (session) => buildNotice(session, '奇遇', '正在读取进度…'),
  failed: (session) => buildNotice(session, '读取失败', '未能读取进度，存档未被修改。请检查网络后重新进入'),
  select: buildStageSelect,
  leaderboard: buildLeaderboard,
  result: buildStageResult,
  // Opened in two situations: with a stage, it asks about giving up the run; without one, it asks
  // about the blessings of an earlier climb.
  quitStage: (session) =>
    buildQuestion(session, session.stage ? stageQuestion(session, session.stage) : climbQuestion(session)),
  leave: inWorld((session, visit) =>
    buildQuestion(session, {
      title: '离开九州',
      text: visit.isBlocked
        ? '其他设备已更新进度，本次的新进度无法保存'
        : visit.isUnsaved
          ? '最近的进度尚未保存'
          : session.realm.leavingCosts || activityAtStake(visit.world) || '进度将先行保存',
      answers: [
        ...(visit.isBlocked
          ? []
          : [['confirm', visit.isUnsaved ? '再次保存' : '保存并离开', () => void visit.leave()] as const]),
        ...(visit.isBlocked || visit.isUnsaved
          ? [['abandon', '不保存离开', () => visit.abandon()] as const]
          : []),
      ],
    }),
  ),
  shop: buildShop,
  menu: buildGameMenu,
  map: inWorld(buildMapPanel),
  team: inWorld((session, visit) =>
    session.online
      ? session.realm.cells(visit.coopPort, () => session.closePanel())
      : buildNotice(session, '组队秘境', '登录账号联网后，可与二至四位道友同闯秘境'),
  ),
  npc: inWorld(buildNpcPanel),
  quests: inWorld(buildQuestPanel),
};

export function buildPanelCells(session: AdventureSession): PanelCell[] {
  return session.panel ? PANELS[session.panel](session) : [];
}

/**
 * Without a visit the page is empty and lacks even the header with its close button. In return,
 * the wrapped builders can rely on the visit being there.
 */
function inWorld(build: (session: AdventureSession, visit: WorldVisit) => PanelCell[]): PanelBuilder {
  return (session) => (session.visit ? build(session, session.visit) : []);
}

/** Trades in a stage are recorded as input of the run, like all other orders. */
function buildShop(session: AdventureSession): PanelCell[] {
  const { stage, world, shop } = session;
  // The stage comes first if there is one. Its orders are merged into the session's input instead
  // of being carried out here. Without a stage there must be a world, as the adapter is given it
  // unchecked.
  const adapter = stage
    ? createStageShopAdapter(stage, (order) => Object.assign(session.input, order))
    : createWorldShopAdapter(
        world!,
        (text, ok) => (ok ? session.changed(text) : session.say(text)),
        () => session.open('menu'),
      );
  return buildWorldShopCells(shop, adapter, () => session.closePanel());
}

interface Question {
  title: string;
  text: string;
  stay?: string;
  answers: readonly (readonly [id: string, title: string, tap: () => void])[];
}

function buildNotice(session: AdventureSession, title: string, text: string): PanelCell[] {
  return [
    ...buildPanelHeader(title, () => session.closePanel()),
    cellAt('text', [60, 110, 560, 90], { title: text }),
  ];
}

function stageQuestion(session: AdventureSession, { finished, stage }: StageRun): Question {
  // A finished run is tested first, because then the reward is at stake and no longer the
  // progress. The stamina warning needs both an online session and a stage with a cost above zero.
  return {
    title: '离开试炼',
    text: finished
      ? '战果尚未确认，离开将放弃本局奖励'
      : session.online && stage.staminaCost
        ? '离开将放弃本局进度，已消耗的仙露不返还'
        : '离开将放弃本局进度',
    answers: [['confirm', '确认离开', () => session.select()]],
  };
}

/** Before a floor is chosen, only the blessings of the tower can be given up. */
function climbQuestion(session: AdventureSession): Question {
  const { climb, floor, asksToExit } = session;
  const exit = () => {
    // Leaving is only requested here by raising a flag on the session.
    session.exit = true;
  };
  const climbAnew = () => {
    // The selection replaces the question before the climb is started without a blessing.
    session.open('select');
    climbTower(session);
  };
  return {
    title: asksToExit ? '离开试炼' : '另起攀登',
    text: asksToExit
      ? `你在第 ${climb?.floor} 层留有祝福，离开就会失去它们。`
      : `你在第 ${climb?.floor} 层留有祝福。改从第 ${floor} 层开始，就会失去它们。`,
    stay: '返回',
    answers: [['confirm', '放弃祝福', asksToExit ? exit : climbAnew]],
  };
}

function buildQuestion(session: AdventureSession, question: Question): PanelCell[] {
  const { title, text, stay = '继续', answers } = question;
  // Staying is put first, so index 1 is the first real answer and the one highlighted below. The
  // order of the answers given by the caller therefore matters.
  const buttons = [['stay', stay, () => session.closePanel()] as const, ...answers];
  // Centres the row: two buttons start at (680 - 440) / 2 = 120, three at 10 and the last of them
  // ends at 660. A fourth would make the left edge negative. Three occur when a world visit has
  // unsaved progress but is not blocked.
  const left = (PAGE_WIDTH - ANSWER.step * buttons.length) / 2;
  return [
    ...buildNotice(session, title, text),
    ...buttons.map(([id, answer, tap], index) =>
      cellAt(id, [left + ANSWER.step * index, 220, ANSWER.width, 56], {
        title: answer,
        active: index === 1,
        tap,
      }),
    ),
  ];
}
