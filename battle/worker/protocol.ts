import type { LookaheadBeat } from '#battle/host/lookahead-beat';
import type { LocalCoreConfig } from '#battle/launch-config';
import type { TrainingActionRequest } from '#battle/training-actions';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineCommand, DoctrineNotice, DoctrineTeamSnapshot } from '#core/model/doctrine';
import type { TrainingStatus } from '#core/sessions/training-records';
import type {
  ChatMessage,
  CombatDebugSubscription,
  FogViewMode,
  MatchOverInfo,
  WelcomeMessage,
} from '#shared/transport/battle-transport';
import type { CmdAck } from '#shared/wire/command-record';

/** The notice of a transport whose worker has died in the middle of its match. */
export const LOCAL_MATCH_FAILED = 'local_match_failed';

/** From the page to the worker that runs its local match. */
export type LocalCoreInMessage =
  /** The match to which the player will probably return. A start with the same configuration follows. */
  | { t: 'replay'; config: LocalCoreConfig }
  | { t: 'start'; config: LocalCoreConfig }
  | { t: 'load_progress'; pct: number }
  /** An encoded batch of orders; its memory is transferred. */
  | { t: 'cmd'; bytes: Uint8Array }
  | { t: 'pause'; paused: boolean }
  | { t: 'rate'; rate: number }
  | { t: 'fog'; mode: FogViewMode }
  | { t: 'resync' }
  | { t: 'vote'; voteKind: number }
  | { t: 'ping'; clientTimeMs: number }
  | { t: 'training'; action: TrainingActionRequest }
  | { t: 'minion_doctrine'; action: DoctrineCommand }
  | { t: 'combat_debug_sub'; sub: CombatDebugSubscription }
  | { t: 'stop' };

/** From the worker to the page: what its host reports. */
export type LocalCoreOutMessage =
  | { t: 'welcome'; payload: WelcomeMessage }
  | { t: 'frame'; snapshot: Uint8Array; events: Uint8Array | null; tickMs: number }
  | { t: 'cmd_ack'; ack: CmdAck }
  | { t: 'notice'; code: string; detail: string }
  | { t: 'chat'; msg: ChatMessage }
  | { t: 'minion_doctrine_state'; state: DoctrineTeamSnapshot; notice?: DoctrineNotice }
  | { t: 'training_status'; status: TrainingStatus }
  | { t: 'combat_debug'; payload: CombatDebugPayload }
  | { t: 'lookahead_beat'; beat: LookaheadBeat }
  | { t: 'over'; over: MatchOverInfo }
  | { t: 'pong'; clientTimeMs: number; serverTimeMs: number };
