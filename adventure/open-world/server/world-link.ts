import type { PveCombatEvent } from '#adventure/common/pve-records';
import type { WorldSocketClient } from '#adventure/open-world/socket/world-socket-client';
import type { SaveKeeper } from '#adventure/save/save-keeper';
import { HeroReport, vitalsOf } from '#adventure/visit/hero-report';
import { SHARED_EVENT_KINDS } from '#adventure/visit/world-messages';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { ActivitySummary } from '#adventure/world/state/world-records';
import type { ActorAnimState } from '#adventure/world-scene/actors/actor-clips';

const SHOWN_TO_OTHERS: ReadonlySet<ActorAnimState> = new Set(['run', 'fly', 'attack', 'cast']);
const RETRY_SEC = 4;
/** Long enough for replies on slow connections. */
const PATIENCE_SEC = 12;

/** Reports the player's position and actions to the world server. */
export class WorldLink {
  /** Goes on while connected, so that a lost connection is replaced at once. */
  private sinceTrySec = 0;
  private toldSummary: ActivitySummary | null = null;
  readonly hero: HeroReport;

  constructor(
    private readonly socket: WorldSocketClient,
    private readonly world: WorldPlayerState,
    private readonly keeper: SaveKeeper,
  ) {
    this.hero = new HeroReport(world, (build) => void socket.sendBuildSync(build));
    void socket.connectIfAuthenticated();
  }

  /**
   * Called in every frame with the animation of the player's figure. Without one, the region is still loading: on the
   * server the hero then waits at the spawn point, out of reach of mobs.
   */
  step(dtSec: number, nowMs: number, doing?: ActorAnimState): void {
    const { socket, world, keeper } = this;
    socket.step(dtSec);
    this.sinceTrySec += dtSec;
    if (world.onlineAuthoritative) {
      this.hero.follow();
      if (!doing) return;
      const { x, y, z, facing, flying } = world.player;
      const action = SHOWN_TO_OTHERS.has(doing) ? doing : 'idle';
      socket.sendPlayerMove({ x, y, z, facing, flying, action, ...vitalsOf(world) }, nowMs);
      return;
    }
    if (this.sinceTrySec < (socket.isEntering ? PATIENCE_SEC : RETRY_SEC)) return;
    this.sinceTrySec = 0;
    // If the player has gone on with another device, this one can't save any more, and must not displace it.
    if (!keeper.writer.blocked) void socket.connectIfAuthenticated(() => keeper.save(true));
  }

  /** Reports events on this device that the server must know about. */
  report(event: PveCombatEvent): void {
    const { socket, world } = this;
    if (!world.onlineAuthoritative) return;
    if (event.kind === 'combat_command') socket.sendCombatCommand(event);
    else if (event.kind === 'gather' && event.targetId) socket.sendGatherComplete(event.targetId);
    else if (event.kind === 'dodge' && event.dodgeInput) socket.sendDodge();
    else this.helpSharedEvent(event);
  }

  /** Progress in an activity that can be shared also counts for the event of all players. */
  private helpSharedEvent({ kind, targetId, value = 0 }: PveCombatEvent): void {
    const { mobs, lastActivitySummary } = this.world;
    const tag = mobs.find(({ id }) => id === targetId)?.activityTag;
    const isHit = kind === 'damage' || kind === 'crit';
    if (isHit && SHARED_EVENT_KINDS.some((shared) => shared === tag)) this.socket.sendEventAction(value);
    if (lastActivitySummary === this.toldSummary) return;
    this.toldSummary = lastActivitySummary;
    const { kind: activity, completed } = lastActivitySummary ?? {};
    if (activity === 'sky_chest' && completed) this.socket.sendEventAction(1, true);
  }

  /** Connects to the area of the player's current region, or to another channel. */
  follow(channelId = this.socket.channelId): void {
    const { player, sect } = this.world;
    void this.socket.switchRegionOrChannel(player.region, channelId, player.level, sect.sectId);
  }
}
