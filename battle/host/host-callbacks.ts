import type { LookaheadBeat } from '#battle/host/lookahead-beat';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineNotice, DoctrineTeamSnapshot } from '#core/model/doctrine';
import type { TrainingStatus } from '#core/sessions/training-records';
import type {
  ChatMessage,
  FrameCallback,
  MatchOverInfo,
  WelcomeMessage,
} from '#shared/transport/battle-transport';
import type { CmdAck } from '#shared/wire/command-record';

/** Receives the output of a local match. Called synchronously on the host's thread. */
export interface LocalCoreCallbacks {
  onWelcome(welcome: WelcomeMessage): void;
  /** The third argument is what the last ticks took, in milliseconds. Both byte arrays belong to the receiver. */
  onFrame: FrameCallback;
  /** Only refusals; frames acknowledge what was accepted. */
  onCmdAck(ack: CmdAck): void;
  onOver(over: MatchOverInfo): void;
  onNotice?(code: string, detail: string): void;
  onChat?(message: ChatMessage): void;
  onMinionDoctrineState?(state: DoctrineTeamSnapshot, notice?: DoctrineNotice): void;
  onTrainingStatus?(status: TrainingStatus): void;
  onCombatDebug?(payload: CombatDebugPayload): void;
  onLookaheadBeat?(beat: LookaheadBeat): void;
}
