/*
 * Describes the training tools as plain data: rows of tiles with their press actions, and the
 * status lines for the drill and for free practice. Nothing is rendered or stored here. The caller
 * passes in the current settings, the handlers and the state pair of the dummy trajectory, and
 * must build the rows again when a setting changes, because the tiles capture the values they were
 * built with.
 */
import type { TrainingActionRequest } from '#battle/training-actions';
import { MAX_DUMMIES } from '#core/sessions/training-dummies';
import type {
  CalibrationDrillState,
  DummyTrajectory,
  TrainingAssists,
} from '#core/sessions/training-records';
import { say } from '#ui/language/i18n';
import type { LineGlyphName } from '#ui/ornaments/line-glyphs';

export interface PracticeTile {
  label: string;
  /**
   * Also the React key of the tile's button, so a glyph may not occur twice in one row.
   */
  glyph: LineGlyphName;
  /** Only for tiles that are switched on and off. */
  isActive?: boolean;
  /**
   * Set on the two tiles that add a dummy, once the limit is reached.
   */
  isDisabled?: boolean;
  press: () => void;
}

/** Actions of the tiles that the training match does not handle itself. */
export interface PracticeHandlers {
  onTrainingAction: (action: TrainingActionRequest) => void;
  /**
   * Emote ids count from 1.
   */
  onTriggerEmote: (emoteId: number) => void;
  onTriggerRecall: () => void;
  onPlayVoiceCue: (cue: string) => void;
  onSwitchHero: () => void;
}

/**
 * The switches that the panel reads, without the dummy count, which practiceRows takes alongside
 * them.
 */
export type Assists = Pick<TrainingAssists, 'noCd' | 'invincible' | 'infiniteResource' | 'minionsPaused'>;

/**
 * The next fields form a ring through the three trajectories, so repeated presses of one tile lead
 * back to the start.
 */
const TRAJECTORIES = {
  stationary: { zh: '桩:静止', en: 'Static', next: 'strafe' },
  strafe: { zh: '桩:横移', en: 'Strafe', next: 'back_and_forth' },
  back_and_forth: { zh: '桩:折返', en: 'Patrol', next: 'stationary' },
} as const;
/**
 * The position decides the emote id, which is the index plus 1: Taunt sends 1 and Bow sends 4.
 * Reordering the entries would change what the tiles trigger.
 */
const EMOTES = [
  ['嘲讽', 'Taunt', 'smile'],
  ['起舞', 'Dance', 'lotus_play'],
  ['欢呼', 'Cheer', 'star'],
  ['抱拳', 'Bow', 'salute'],
] as const;

/**
 * A switch tile requests the opposite of the value passed in. With noCd true it is shown as active
 * and its press sends enabled: false.
 */
export function practiceRows(
  handlers: PracticeHandlers,
  { noCd, invincible, infiniteResource, minionsPaused, dummyCount }: Assists & { dummyCount: number },
  [trajectory, setTrajectory]: [DummyTrajectory, (next: DummyTrajectory) => void],
): { label: string; tiles: PracticeTile[] }[] {
  const act = handlers.onTrainingAction;
  // Covers tiles that send one fixed action. Switches and tiles with a limit spread the result and
  // add their own flag.
  const tile = (label: string, glyph: LineGlyphName, action: TrainingActionRequest) => ({
    label,
    glyph,
    press: () => act(action),
  });
  // Both kinds of dummy share this limit, and reaching it exactly already disables their tiles.
  const isDisabled = dummyCount >= MAX_DUMMIES;
  const { zh, en, next } = TRAJECTORIES[trajectory];
  // The clear must come before the spawn, or it would take the new dummy away too. Whatever stood
  // there before, one dummy with the new trajectory is requested. The state is set as well, so
  // that the dummy tile spawns further ones with the same movement.
  const changeTrajectory = (): void => {
    setTrajectory(next);
    act({ kind: 'clear_dummies' });
    act({ kind: 'spawn_dummy', trajectory: next });
  };
  return [
    {
      label: say('己方', 'Self'),
      tiles: [
        tile(say('升级', 'Lv+1'), 'up', { kind: 'level_up' }),
        tile(say('满级', 'Max'), 'crown', { kind: 'max_level' }),
        { ...tile(say('无冷却', '0 CD'), 'clock', { kind: 'toggle_no_cd', enabled: !noCd }), isActive: noCd },
        {
          ...tile(say('无敌', 'God'), 'shield', { kind: 'toggle_invincible', enabled: !invincible }),
          isActive: invincible,
        },
        {
          ...tile(say('无限蓝', 'InfMP'), 'spirit_stone', {
            kind: 'toggle_infinite_resource',
            enabled: !infiniteResource,
          }),
          isActive: infiniteResource,
        },
        tile(say('刷CD', 'Reset'), 'refresh', { kind: 'reset_cd' }),
        tile(say('满状态', 'Heal'), 'heart', { kind: 'full_restore' }),
        tile(say('+1万金', '+10k g'), 'gift', { kind: 'add_gold', amount: 10_000 }),
      ],
    },
    {
      label: say('战场', 'Map'),
      tiles: [
        { ...tile(say('木桩', 'Dummy'), 'person', { kind: 'spawn_dummy', trajectory }), isDisabled },
        { label: say(zh, en), glyph: 'swap', isActive: trajectory !== 'stationary', press: changeTrajectory },
        { ...tile(say('友方桩', 'Ally'), 'people', { kind: 'spawn_ally_dummy' }), isDisabled },
        tile(say('清木桩', 'Clear'), 'trash', { kind: 'clear_dummies' }),
        tile(say('清兵', 'ClrW'), 'sword_clash', { kind: 'clear_minions' }),
        {
          ...tile(say('冻兵线', 'Freeze'), 'lotus_pause', { kind: 'toggle_minions', paused: !minionsPaused }),
          isActive: minionsPaused,
        },
        tile(say('去中路', 'Mid'), 'compass', { kind: 'teleport_mid' }),
        tile(say('回起点', 'Start'), 'flag', { kind: 'teleport_start' }),
        { label: say('回城', 'Back'), glyph: 'gate_exit', press: handlers.onTriggerRecall },
      ],
    },
    {
      label: say('通用', 'Act'),
      tiles: [
        ...EMOTES.map(([zh, en, glyph], index) => ({
          label: say<string>(zh, en),
          glyph,
          press: () => handlers.onTriggerEmote(index + 1),
        })),
        { label: say('语音', 'Voice'), glyph: 'sound', press: () => handlers.onPlayVoiceCue('taunt') },
        { label: say('换英雄', 'Hero'), glyph: 'mirror', press: handlers.onSwitchHero },
      ],
    },
  ];
}

/**
 * A phase other than completed and stationary_aa is shown as kiting. Two attacks in the standing
 * phase read "Attack 2/3". The goal of 3 is written into the text and does not come from the drill
 * state.
 */
export function calibrationText({
  phase,
  stationaryCommitted,
  movingEffectiveOrbWalks,
}: CalibrationDrillState): string {
  if (phase === 'completed') return say('校准完成', 'Complete');
  return phase === 'stationary_aa'
    ? `${say('站定普攻', 'Attack')} ${stationaryCommitted}/3`
    : `${say('走砍', 'Kite')} ${movingEffectiveOrbWalks}/3`;
}

export function freePracticeText({ noCd, invincible, infiniteResource }: Assists): string {
  // Switches that are off leave false, which the filter drops. With noCd and invincible on, the
  // Chinese text starts with 无冷却/无敌, and with none on it starts with 自由练习. The English text names
  // no assists.
  const assists = [noCd && '无冷却', invincible && '无敌', infiniteResource && '无限资源']
    .filter(Boolean)
    .join('/');
  return say(`${assists || '自由练习'} · 不计标准成绩`, 'Free Practice · Unranked');
}
