import { endsOwnWindup } from '#battle/client/own-blows';
import { EffectPace } from '#client/game-client/events/effect-pace';
import { EventEffects } from '#client/game-client/events/event-effects';
import { playCreatureFall, playEventSound } from '#client/game-client/events/event-sounds';
import { textOfEvent, textTargetOf } from '#client/game-client/events/event-texts';
import { handleCast, handleHeal, handleHit, handleKill } from '#client/game-client/events/fight-events';
import { MatchEnd } from '#client/game-client/events/match-end';
import { ObjectiveKills } from '#client/game-client/events/objective-kills';
import { StructureEvents } from '#client/game-client/events/structure-events';
import type { GameClient } from '#client/game-client/game-client';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireEvent } from '#shared/wire/event-record';
import { WireEventType } from '#shared/wire/wire-enums';

/** After these events the match continues from another time. */
const TIMELINE_RESETS: ReadonlySet<string> = new Set(['replay_timeline_reset', 'spectate_lookahead_reset']);
/** Levels that a hero gains within this time are shown as one. */
const LEVEL_UP_SEC = 0.25;

/** Passes the events of the match on to everything that shows, plays or records them. */
export class MatchEventRouter {
  readonly structures: StructureEvents;
  readonly matchEnd: MatchEnd;
  readonly effects: EventEffects;

  private readonly objectives: ObjectiveKills;
  private readonly levelUps: EffectPace;
  private shownReplay: object | null = null;

  constructor(private readonly client: GameClient) {
    this.objectives = new ObjectiveKills(client);
    this.levelUps = new EffectPace(client, LEVEL_UP_SEC);
    this.structures = new StructureEvents(client);
    this.effects = new EventEffects(client);
    this.matchEnd = new MatchEnd(client);
  }

  /** Listens for as long as the view exists, since the session ends with it. */
  wireSessionEvents(): void {
    const { session, commands } = this.client;
    session.onEvent(({ event }) => this.handleEvent(event));
    session.onCmdAck((ack) => commands.takeAck(ack));
    session.onGameOver((over) => this.matchEnd.play(over));
    session.onNotice((code) => TIMELINE_RESETS.has(code) && this.forgetLaterEvents());
  }

  /**
   * Called before each frame, because nothing reports the start and end of an instant replay, or the return of a
   * player who was away.
   */
  watchBreaks(): void {
    const { session, worldWatch } = this.client;
    const { transport: replay } = session.instantReplay;
    if (replay !== this.shownReplay) this.showAgain();
    else if (!session.isWatched) worldWatch.skipAhead();
    this.shownReplay = replay;
  }

  showCreatureFall(creature: InterpolatedUnit, killerId: number): void {
    this.effects.showCreatureFall(creature, killerId);
    playCreatureFall(this.client, creature);
  }

  private handleEvent(event: WireEvent): void {
    const { client } = this;
    if (!client.session.isInInstantReplay()) client.chronicle.noteTime();
    const isSameMoment = event.type === WireEventType.LevelUp && !this.levelUps.allows(event.entityId);
    // Otherwise a returning player would see and hear everything at once that he has missed.
    if (client.session.isWatched && !isSameMoment) {
      this.showText(event);
      this.effects.show(event);
      playEventSound(client, event);
      this.showSignal(event);
    }
    if (endsOwnWindup(event, client.session)) client.prediction.confirmAttack();
    switch (event.type) {
      case WireEventType.Damage:
      case WireEventType.Crit:
        handleHit(client, event);
        break;
      case WireEventType.Heal:
        handleHeal(client, event);
        break;
      case WireEventType.Cast:
        handleCast(client, event);
        break;
      case WireEventType.Kill:
        handleKill(client, event);
        break;
      case WireEventType.Assist:
        if (!client.session.isInInstantReplay()) client.chronicle.recordAssist(event.killerId);
        break;
      case WireEventType.ObjectiveKill:
        this.objectives.handleObjectiveKill(event);
        break;
      case WireEventType.TowerDestroy:
        this.structures.handleFall(event);
    }
  }

  private showSignal(event: WireEvent): void {
    const { commands, emotes, mutedUnitIds } = this.client;
    if (event.type === WireEventType.Emote) emotes.receive(event);
    else if (event.type === WireEventType.Ping && !mutedUnitIds.has(event.senderId)) {
      if (!commands.feedback.isEchoOfOwnPing(event)) commands.feedback.showPing(event);
    }
  }

  private showText(event: WireEvent): void {
    const { client } = this;
    const target = client.findUnit(textTargetOf(event));
    const text = target && textOfEvent(event, target);
    if (text) client.overlay3d.spawnFloatingText(text);
  }

  /** The events may be received again and must not be counted twice. */
  private forgetLaterEvents(): void {
    this.client.news.clear();
    this.structures.reset();
    this.showAgain();
    this.matchEnd.collapsedNexusIds.clear();
  }

  /** The picture continues from another time, so the same events may follow. */
  private showAgain(): void {
    this.effects.reset();
    this.objectives.reset();
  }
}
