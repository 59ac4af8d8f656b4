import { GAME_MODES, type GameModeDef, type TeamFormat } from '#shared/matchmaking/game-modes';

const MODE_OF_RULESET: ReadonlyMap<unknown, string> = new Map([
  ['urf', 'urf'],
  ['clone', 'clone'],
  ['doom', 'doom'],
  ['doom_bots', 'doom'],
  ['royale', 'royale'],
]);

const MODE_OF_MAP: ReadonlyMap<unknown, string> = new Map(
  Object.entries({
    royale: 'royale',
    aram: 'aram',
    '1v1': 'classic_1v1',
    '3v3': 'classic_3v3',
    '5v5': 'classic_5v5',
    '10v10': 'classic_10v10',
  } satisfies Record<TeamFormat, string>),
);

/** Servers identify a mode by map and rules, battles by one mode id. */
export function modeIdFromMatchInfo(mapMode?: string, ruleset?: string): string {
  return MODE_OF_RULESET.get(ruleset) ?? MODE_OF_MAP.get(mapMode) ?? 'classic_5v5';
}

/** The mode table's entry for a match against bots on the device; undefined for training. */
export function deviceModeOf(modeId: string): GameModeDef | undefined {
  return [...GAME_MODES.values()].find(
    ({ offlineSupported, local, mapMode, ruleset }) =>
      offlineSupported && !local && modeIdFromMatchInfo(mapMode, ruleset) === modeId,
  );
}

/** The difficulty of the bots. Some modes have only one, whatever was chosen. */
export function botTierIn(modeId: string, chosen: string): string {
  const { difficulties = [] } = deviceModeOf(modeId) ?? {};
  return difficulties.length === 1 ? difficulties[0]! : chosen;
}

const QUEUES_OF_MODE: ReadonlyMap<string, { usual: string; ranked?: string }> = new Map([
  ['classic_1v1', { usual: 'match_1v1', ranked: 'ranked_1v1' }],
  ['classic_3v3', { usual: 'match_3v3', ranked: 'ranked_3v3' }],
  ['classic_10v10', { usual: 'match_10v10', ranked: 'match_10v10' }],
  ['urf', { usual: 'urf_5v5' }],
  ['clone', { usual: 'clone_5v5' }],
  ['doom', { usual: 'doom_5v5' }],
  ['aram', { usual: 'aram_5v5' }],
  ['royale', { usual: 'royale_solo' }],
]);

/** The queue for battles of this mode. */
export function queueModeForMode(modeId: string, matchType?: string): string {
  const queues = QUEUES_OF_MODE.get(modeId);
  return matchType === 'ranked_bp' ? (queues?.ranked ?? 'ranked_5v5') : (queues?.usual ?? 'match_5v5');
}
