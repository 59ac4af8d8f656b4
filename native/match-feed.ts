/*
 * Turns the client's wire events into the short lists and counters that the native frame shows.
 * `recordHostFeedEvent` receives the events and sends each handled type to its own method, which
 * looks up the units involved and adds a row stamped with match time. Damage events also leave a
 * record of who struck a hero, which a later kill event may need, so events must come in their
 * original order. Kills and pings are capped when added; `prune` has to be called regularly to
 * remove what is too old and to cap the effects.
 */
import type { BattleClient } from '#battle/client/battle-client';
import { enemyTeam, type PlayTeam, type Team, type UnitKind } from '#core/model/basics';
import { ULTIMATE_SLOT } from '#core/model/unit-command';
import {
  type HostEffectRow,
  type HostKillFeedEntry,
  type HostPingMarker,
  twoDecimals,
} from '#native/host-frame';
import { shownName } from '#native/shown-name';
import type { UnitVisuals } from '#native/unit-visuals';
import { translate } from '#shared/text/translate';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import {
  INHIBITOR_TIER,
  type WireCastEvent,
  type WireEventRecord,
  type WireKillEvent,
  type WireObjectiveKillEvent,
  type WirePingEvent,
  type WireTowerDestroyEvent,
} from '#shared/wire/event-record';
import { KillFlags, ObjectiveKind, WireEventType, WireTeam } from '#shared/wire/wire-enums';

/**
 * The limits ending in `_SEC` are seconds of match time, compared with the `time` of a row.
 */
const EFFECT_SEC = 0.45;
const MAX_EFFECTS = 40;
const PING_SEC = 3.6;
const MAX_PINGS = 10;
const FEED_SEC = 9;
const MAX_FEED = 6;

const CAST_RADIUS = 183;
const ULTIMATE_RADIUS = 355;
const HIT_RADIUS = 82;

const TEAM_NAMES: Readonly<Record<PlayTeam, string>> = { blue: '天庭', red: '妖盟' };

/** A unit named in an event: a visible unit or a hero of the match. */
interface Party {
  name: string;
  heroId?: string;
  team: Team;
  /**
   * Lets `noteKill` choose a fitting general name for a killer without a name of its own.
   */
  kind?: UnitKind;
}

interface Report {
  kind: HostKillFeedEntry['kind'];
  killer: Party;
  victim: Party;
  multiKill?: number;
  /** `KillFlags`. */
  flags?: number;
}

/** Recent events: kills, destroyed turrets, pings, casts and hits. */
export class MatchFeed {
  readonly killFeed: HostKillFeedEntry[] = [];
  readonly pings: HostPingMarker[] = [];
  /**
   * `prune` replaces this array, while `killFeed` and `pings` are changed in place. Read it anew
   * from the feed instead of keeping a reference.
   */
  effects: HostEffectRow[] = [];
  /** By the team that took them. */
  readonly towers = { blue: 0, red: 0 };
  readonly dragons = { blue: 0, red: 0 };
  /** What struck each hero last, since events name no turret or monster as a killer. */
  private readonly lastStrikerIds = new Map<number, number>();

  constructor(
    private readonly client: BattleClient,
    private readonly visuals: UnitVisuals,
  ) {}

  /** Arrow: it is handed over as a listener. */
  readonly recordHostFeedEvent = ({ event }: WireEventRecord): void => {
    switch (event.type) {
      case WireEventType.Cast:
        this.noteCast(event);
        return;
      case WireEventType.Damage: {
        const target = this.client.getLastInterpolatedUnit(event.targetId);
        // Recorded even while the hero is out of sight, as long as the client still has the unit.
        if (target?.kind === 'hero') this.lastStrikerIds.set(target.id, event.sourceId);
        // The flash has the colour of the side opposing the target; a neutral target gives red.
        if (target?.visible) this.flash(target, HIT_RADIUS, target.team === 'red' ? 'blue' : 'red');
        return;
      }
      case WireEventType.Kill:
        this.noteKill(event);
        return;
      case WireEventType.TowerDestroy:
        // Inhibitors come as the same event type but belong neither in the feed nor in the turret
        // count.
        if (event.tier !== INHIBITOR_TIER) this.noteTower(event);
        return;
      case WireEventType.ObjectiveKill:
        this.noteObjective(event);
        return;
      case WireEventType.Ping:
        // A sender that can't be found is taken to be on the viewer's side.
        this.addPing(event, this.find(event.senderId)?.team ?? this.client.getViewerTeam());
        return;
    }
  };

  /**
   * Returns the stored marker itself, since `dropPing` finds it by identity.
   */
  addPing({ x, y, pingType: type }: Pick<WirePingEvent, 'x' | 'y' | 'pingType'>, team: Team): HostPingMarker {
    const marker = { x: Math.round(x), y: Math.round(y), type, time: this.now(), team };
    this.pings.push(marker);
    if (this.pings.length > MAX_PINGS) this.pings.shift();
    return marker;
  }

  dropPing(marker: HostPingMarker | undefined): void {
    // The marker may have expired or been pushed out already. The check for -1 matters, because
    // `splice(-1, 1)` would remove the newest ping instead.
    const place = marker ? this.pings.indexOf(marker) : -1;
    if (place >= 0) this.pings.splice(place, 1);
  }

  /** Uses match time, so entries stay while the match is paused. */
  prune(): void {
    const now = this.client.getMatchTimeSec();
    dropBefore(this.killFeed, now - FEED_SEC);
    dropBefore(this.pings, now - PING_SEC);
    // Filters by age first, then keeps the newest 40.
    this.effects = this.effects.filter(([, , time]) => time >= now - EFFECT_SEC).slice(-MAX_EFFECTS);
  }

  private noteCast({ casterId, slot, x, y }: WireCastEvent): void {
    // Comes before the visibility check, so the visuals also learn of casts by units out of sight.
    // Slots after the ultimate are not passed on, though they still flash below.
    if (slot <= ULTIMATE_SLOT) this.visuals.noteCast(casterId, slot, this.client.getMatchTimeSec());
    const caster = this.client.getLastInterpolatedUnit(casterId);
    if (!caster?.visible) return;
    const radius = slot === ULTIMATE_SLOT ? ULTIMATE_RADIUS : CAST_RADIUS;
    this.flash({ x, y }, radius, caster.team === 'red' ? 'red' : 'blue');
  }

  private flash({ x, y }: Pick<InterpolatedUnit, 'x' | 'y'>, radius: number, color: PlayTeam): void {
    this.effects.push([Math.round(x), Math.round(y), this.now(), radius, color]);
  }

  private noteKill({ killerId, victimId, multiKill, flags }: WireKillEvent): void {
    const isHidden = (flags & KillFlags.VICTIM_HIDDEN) !== 0;
    // A killer id of 0 means that the event names nobody. Then the last striker is used: if turret
    // 3 struck the victim last, 0 becomes 3. For a hidden victim the recorded blow may be
    // outdated, so the id stays 0 and the general name is shown.
    const killer = this.find(killerId || (!isHidden && this.lastStrikerIds.get(victimId)) || 0);
    const victim = this.find(victimId);
    // An unknown victim counts as red, which makes an unknown killer blue.
    const victimTeam = victim?.team ?? 'red';
    this.report({
      kind: 'kill',
      killer: {
        name: nameOf(killer) || translate(killer?.kind === 'turret' ? '防御塔' : '仙兵'),
        heroId: killer?.heroId,
        team: killer?.team ?? (victimTeam === 'blue' ? 'red' : 'blue'),
      },
      victim: { name: nameOf(victim) || translate('仙将'), heroId: victim?.heroId, team: victimTeam },
      multiKill: multiKill || 1,
      flags,
    });
  }

  private noteTower({ team, killerId }: WireTowerDestroyEvent): void {
    // Here `team` is the side that lost the turret, so a red turret raises `towers.blue`.
    const owner: PlayTeam = team === WireTeam.Red ? 'red' : 'blue';
    const taker = enemyTeam(owner);
    this.towers[taker]++;
    const victim = { name: translate(owner === 'red' ? '妖盟防御塔' : '天庭防御塔'), team: owner };
    this.report({ kind: 'tower', killer: this.takerOf(killerId, taker), victim });
  }

  private noteObjective({ objectiveKind, team, killerId }: WireObjectiveKillEvent): void {
    // Unlike in `noteTower`, `team` is the side that made the kill.
    const taker: PlayTeam = team === WireTeam.Blue ? 'blue' : 'red';
    const killer = this.takerOf(killerId, taker);
    if (objectiveKind === ObjectiveKind.Baron) {
      this.report({ kind: 'baron', killer, victim: { name: translate('混沌魔尊'), team: 'neutral' } });
    } else if (objectiveKind === ObjectiveKind.Dragon || objectiveKind === ObjectiveKind.ElderDragon) {
      // Both kinds of dragon share one counter and one kind of entry. Baron has an entry but no
      // counter, and other objectives have neither.
      this.dragons[taker]++;
      this.report({ kind: 'dragon', killer, victim: { name: translate('苍龙灵兽'), team: 'neutral' } });
    }
  }

  /**
   * The side comes from the event, not from the unit found; a killer without a known name is shown
   * under the name of the side.
   */
  private takerOf(killerId: number, team: PlayTeam): Party {
    const { name, heroId } = this.find(killerId) ?? {};
    return { name: name ? shownName(name, heroId) : translate(TEAM_NAMES[team]), heroId, team };
  }

  private report({ kind, killer, victim, multiKill = 0, flags = 0 }: Report): void {
    this.killFeed.push({
      time: this.now(),
      kind,
      killerName: killer.name,
      killerHeroId: killer.heroId ?? '',
      killerTeam: killer.team,
      victimName: victim.name,
      victimHeroId: victim.heroId ?? '',
      victimTeam: victim.team,
      multiKill,
      firstBlood: (flags & KillFlags.FIRST_BLOOD) !== 0,
      shutdown: (flags & KillFlags.SHUTDOWN) !== 0,
    });
    if (this.killFeed.length > MAX_FEED) this.killFeed.shift();
  }

  /** Heroes that are not visible are known from the welcome. */
  private find(unitId: number): Party | undefined {
    // The unit comes first because it also has a `kind`, by which turrets are recognised.
    return this.client.getLastInterpolatedUnit(unitId) ?? this.client.roster.get(unitId);
  }

  private now(): number {
    // Rounded for the frame, so 50.456 becomes 50.46; a row can be stamped slightly ahead of the
    // exact time that `prune` uses.
    return twoDecimals(this.client.getMatchTimeSec());
  }
}

/** Empty for whoever has none. */
function nameOf(party: Party | undefined): string {
  return shownName(party?.name, party?.heroId);
}

/** The oldest come first. */
function dropBefore(entries: { time: number }[], time: number): void {
  // Stops at the first entry that is recent enough, which relies on the order by time. An entry
  // exactly at the limit stays.
  while (entries.length > 0 && entries[0]!.time < time) entries.shift();
}
