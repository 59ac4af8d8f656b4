import { type TimelineMarker, useBattle } from '#app/battle/battle-model';
import { setBattlePanel } from '#app/battle/battle-panels';
import { addBattleChat } from '#app/battle/session/battle-chat';
import type { BattleSession } from '#app/battle/session/battle-session';
import { markerOfReplay, TimelineMarkers } from '#app/battle/session/timeline-markers';
import { useSettings } from '#app/settings/settings-model';
import { useLobby } from '#app/shell/lobby-model';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type { HudSnapshot } from '#shared/view/hud-snapshot';

/** Passes every snapshot of a battle to the screens and to the optional parts of the session. */
export class SnapshotFeed {
  /** Id → time of its moment. A kill that becomes a triple kill keeps its id, but has a later moment. */
  private readonly pinnedHighlights = new Map<string, number>();
  private readonly timeline = new TimelineMarkers();
  /** The markers of a replay, created once for each fog view, because a team does not see all events. */
  private replayMarkers: { view: string; markers: TimelineMarker[] } | undefined;
  private awaitsUnits = true;

  constructor(private readonly session: BattleSession) {}

  take(hud: HudSnapshot): void {
    const { markers, activeInstantReplay } = useBattle.getState();
    const replayed = this.session.client.getActiveInstantReplay();
    // An instant replay goes back to earlier scores, after which the present ones would look new.
    const extended = () => (replayed ? markers : this.timeline.extend(markers, hud));
    useBattle.setState({
      hud,
      markers: this.markersOfReplay(hud) ?? extended(),
      activeInstantReplay: replayed?.id === activeInstantReplay?.id ? activeInstantReplay : replayed,
    });
    this.noteConnection(hud);
    this.feedCompanions(hud);
    if (this.awaitsUnits && hud.units.length > 0) this.greetFirstUnits();
  }

  /** After its last attempt, the transport only tries again when the network or the page wakes up. */
  private noteConnection({ networkQuality, winner }: HudSnapshot): void {
    const state = networkQuality?.state;
    if (state === 'closed' && !winner) this.session.fail('connection_lost');
    else if (state === 'connected' && useBattle.getState().failure?.kind === 'connection_lost')
      useBattle.setState({ failure: null });
  }

  private markersOfReplay({ fogViewMode: view }: HudSnapshot): TimelineMarker[] | undefined {
    const { transport } = this.session;
    if (!(transport instanceof ReplayTransport)) return undefined;
    if (this.replayMarkers?.view !== view) {
      this.replayMarkers = { view, markers: transport.getMarkers().map(markerOfReplay) };
    }
    return this.replayMarkers.markers.length > 0 ? this.replayMarkers.markers : undefined;
  }

  private feedCompanions(hud: HudSnapshot): void {
    const { session, pinnedHighlights } = this;
    const { recorder, commentary, viewerChat, teammateChat } = session.companions;
    for (const { id, timeSec } of hud.highlights ?? []) {
      if (!recorder || pinnedHighlights.get(id) === timeSec) continue;
      pinnedHighlights.set(id, timeSec);
      recorder.pinHighlightSoon(id, timeSec);
    }
    const told = commentary?.ingestHud(hud, ...session.teamNames);
    if (told && viewerChat) {
      viewerChat.ingestHud(told, ...session.teamNames);
      // New ones were added, or the match was rewound and all were removed.
      const viewerMessages = viewerChat.getMessages();
      if (viewerMessages !== useBattle.getState().viewerMessages) useBattle.setState({ viewerMessages });
    }
    if (teammateChat && useSettings.getState().settings.inMatchTextChat) {
      addBattleChat(teammateChat.ingestHud(hud), hud.matchTimeSec);
    }
  }

  private greetFirstUnits(): void {
    const { launch } = this.session;
    const { spectateDelay } = useBattle.getState();
    this.awaitsUnits = false;
    useLobby.setState({ matchStart: null });
    if (launch.kind === 'online' && spectateDelay?.bufferingSec) {
      useBattle.setState({ spectateDelay: { ...spectateDelay, bufferingSec: 0 } });
    }
    if (!launch.openExporterOnLaunch) return;
    // The studio begins with the best highlight, where the replay then goes on.
    const [best] = launch.replayHighlights?.toSorted((a, b) => b.score - a.score) ?? [];
    if (best) this.session.spectating.seek(best.startSec * 1000);
    setBattlePanel('exporter', true);
  }
}
