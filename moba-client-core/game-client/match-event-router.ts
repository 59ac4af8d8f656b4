/*
 * Subscribes to the battle session and turns what it reports into animations, effects, sounds,
 * floating numbers and a short kill feed. Events go through one dispatcher, which serves the
 * director and the floating text first and then branches by event type. Refused orders take a
 * separate path that answers with a sound, a toast or shop feedback and limits how often these
 * repeat. The end of the match has its own callback, which collapses the losing nexus and
 * announces the result. Units are looked up by id, and a unit that cannot be found leaves gaps in
 * a message instead of stopping it.
 */
import type { GameClient } from '#client/game-client/game-client';
import { explainShopRefusal, ORDER_REFUSALS, SHOP_CODES } from '#client/game-client/order-refusals';
import { isNews, textOfEvent, textTargetOf } from '#client/overlay/event-texts';
import { getItemDef } from '#core/content/catalogs/item-catalog';
import { enemyTeam, type Team } from '#core/model/basics';
import type { WireHitEvent } from '#shared/projection/combat-events';
import type { MatchOverInfo } from '#shared/transport/battle-transport';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { CmdAck } from '#shared/wire/command-record';
import type {
  WireEvent,
  WireKillEvent,
  WireObjectiveKillEvent,
  WirePingEvent,
  WireTowerDestroyEvent,
} from '#shared/wire/event-record';
import { CmdRejectCode, DamageFlags, KillFlags, ObjectiveKind, WireEventType } from '#shared/wire/wire-enums';
import { teamFromCode } from '#shared/wire/wire-teams';

const KILL_FEED_LENGTH = 5;
/**
 * Refusals closer together than this share one sound: of errors at 0, 300 and 500 ms, the first
 * and the last are heard.
 */
const ERROR_SOUND_INTERVAL_MS = 450;
const SHOP_TOAST_MS = 1800;
/** These come in bursts: one message is enough. */
const REPEATED_TOAST_INTERVAL_MS: ReadonlyMap<number, number> = new Map([
  [CmdRejectCode.NotVisible, 1500],
  [CmdRejectCode.RateLimited, 2000],
]);
const INHIBITOR_TIER = 4;
/**
 * How long after the player's own ping a ping event of the same type counts as its echo.
 */
const PING_ECHO_MS = 1500;
const END_ANNOUNCEMENT_PRIORITY = 10;
/** The hero speaks after the announcer. */
const VICTORY_LINE_MS = 1350;

/**
 * An objective kind missing here gets no feed entry. The herald shares the dragon's kind, so only
 * the label tells them apart.
 */
const OBJECTIVES: ReadonlyMap<number, { kind: 'dragon' | 'baron'; label: string }> = new Map([
  [ObjectiveKind.Dragon, { kind: 'dragon', label: '元素龙' }],
  [ObjectiveKind.ElderDragon, { kind: 'dragon', label: '远古龙' }],
  [ObjectiveKind.Herald, { kind: 'dragon', label: '峡谷先锋' }],
  [ObjectiveKind.Baron, { kind: 'baron', label: '男爵' }],
]);

/** Turns what the match reports into what the player sees, hears and reads. */
export class MatchEventRouter {
  /** Newest last. */
  killFeed: KillFeedEntry[] = [];
  /**
   * Counts on even when old entries drop out, so an id is not used twice.
   */
  private nextKillFeedId = 1;
  /**
   * Keeps a repeated game-over report from blowing up the same nexus again.
   */
  private readonly collapsedNexusIds = new Set<number>();
  /**
   * Starts at -Infinity so that the first refusal sounds whatever the clock says.
   */
  private lastErrorSoundMs = -Infinity;
  /**
   * Last toast time by refusal code. Shop refusals return before this is read, so their toasts are
   * not held back.
   */
  private readonly lastToastMs = new Map<number, number>();
  private readonly client: GameClient;

  constructor(client: GameClient) {
    this.client = client;
  }

  /**
   * The constructor only stores the client, so nothing is routed until this is called.
   */
  listen(): void {
    const { client } = this;
    client.session.onEvent(({ event }) => this.handleEvent(event));
    client.session.onCmdAck((ack) => client.commands.takeAck(ack));
    client.session.onGameOver((over) => this.endMatch(over));
  }

  private handleEvent(event: WireEvent): void {
    const { director, session } = this.client;
    // The director and the text get every event, including types without a case below.
    director.notifyEvent(event, session.getMatchTimeSec());
    this.showText(event);
    switch (event.type) {
      case WireEventType.Damage:
      case WireEventType.Crit:
        this.showHit(event);
        return;
      case WireEventType.Kill:
        this.reportKill(event);
        return;
      case WireEventType.ObjectiveKill:
        this.reportObjective(event);
        return;
      case WireEventType.TowerDestroy:
        this.reportStructure(event);
        return;
      case WireEventType.Cast: {
        const { casterId, slot } = event;
        const caster = this.unitOf(casterId);
        // Slots 0 to 3 play a cast animation. A higher slot still gets the effect if the caster is
        // a known hero.
        if (slot < 4) this.client.units.triggerCastAnimation(casterId, slot === 3, slot);
        if (caster?.kind === 'hero') this.client.vfx.spawnCast(caster, slot, event);
        return;
      }
      case WireEventType.Emote:
        if (event.emoteId <= 4) this.client.units.triggerEmoteAnimation(event.senderId, event.emoteId);
        return;
      case WireEventType.Ping:
        if (!this.isOwnPing(event)) this.client.vfx.spawnWorldPing(event.x, event.y, event.pingType);
        return;
      case WireEventType.LevelUp:
        if (event.entityId === this.client.session.getLocalHeroId()) this.client.audio.playSfx('level_up');
    }
  }

  // ---------------------------------------------------------------- numbers in the world

  private isOwnPing({ senderId, pingType }: WirePingEvent): boolean {
    // Type, time and sender must all match, so pings of teammates and pings of another type are
    // still drawn. An event 1400 ms after the local ping is an echo, one after 1500 ms is not.
    const { commands, platform, session } = this.client;
    const own = commands.lastLocalPing;
    const isEcho = own?.pingType === pingType && platform.now() - own.ms < PING_ECHO_MS;
    return isEcho && senderId === session.getLocalHeroId();
  }

  private showHit(hit: WireHitEvent): void {
    const { overlay3d, vfx } = this.client;
    // A crit is treated as having no flags: it does not flash the shield bar, and a crit by a hero
    // gets the hit effect.
    const flags = hit.type === WireEventType.Damage ? hit.flags : 0;
    const target = this.unitOf(hit.targetId);
    const source = this.unitOf(hit.sourceId);
    if (!target || hit.amount <= 0) return;
    if (flags & DamageFlags.SHIELD_HIT) overlay3d.triggerShieldBarFlash(target.id);
    // Limited to direct hits by heroes, so neither damage over time nor minions and towers spawn
    // this effect.
    if (source?.kind === 'hero' && !(flags & DamageFlags.DOT)) vfx.spawnHit(target, source);
  }

  private showText(event: WireEvent): void {
    const { session, overlay3d } = this.client;
    const target = this.unitOf(textTargetOf(event));
    const text = target && textOfEvent(event, target);
    if (text && isNews(text, target, session.getLocalHeroId())) {
      // Whatever is not a hero strikes as one: a wave's many small hits add up in one number.
      const isByHero = this.unitOf(text.sourceId ?? 0)?.kind === 'hero';
      // The text is copied, not changed in place. Hits by minions 21, 22 and 23 all leave here
      // with source 0, while a hero's text keeps its own source.
      overlay3d.spawnFloatingText(isByHero ? text : { ...text, sourceId: 0 });
    }
  }

  // ---------------------------------------------------------------- kill feed

  private reportKill({ victimId, killerId, multiKill, flags, x, y }: WireKillEvent): void {
    // Searches beyond the visible units, so that a hero who dies out of sight still reaches the
    // feed.
    const victim = this.heroOf(victimId);
    if (victim?.kind !== 'hero') {
      // Frames tell of fallen heroes; everybody else is just gone from them.
      this.client.units.markUnitDead(victimId);
      return;
    }
    const killer = this.unitOf(killerId);
    // Only both coordinates at 0 count as an unknown position; a kill at x 0 and y 50 keeps its
    // place.
    const positionKnown = x !== 0 || y !== 0;
    const victimTeam = victim.team;
    // If the killer cannot be found, the name stays empty and the credit goes to the victim's
    // enemies: a fallen blue hero counts for red.
    this.addToFeed({
      kind: 'kill',
      killerEntityId: killerId || undefined,
      victimEntityId: victimId,
      killerName: killer?.name ?? '',
      victimName: victim.name,
      killerHeroId: killer?.heroId,
      victimHeroId: victim.heroId,
      killerTeam: killer?.team ?? (victimTeam === 'neutral' ? 'neutral' : enemyTeam(victimTeam)),
      victimTeam,
      multiKill,
      isFirstBlood: (flags & KillFlags.FIRST_BLOOD) !== 0,
      isShutdown: (flags & KillFlags.SHUTDOWN) !== 0,
      isExecuted: (flags & KillFlags.EXECUTED) !== 0,
      isAce: this.isAce(victimId, victimTeam),
      positionKnown,
      ...(positionKnown && { coreX: x, coreY: y }),
    });
  }

  /** Nobody of the victim's team stands any more. */
  private isAce(victimId: number, team: Team): boolean {
    // The victim is left out by id because the unit list may still call the hero alive. If heroes
    // 1 to 4 of a team are dead and 5 falls, it is an ace even while 5 is still marked alive.
    const { session, latestUnits } = this.client;
    return !session
      .getAllMatchHeroes(latestUnits)
      .some((hero) => hero.team === team && hero.id !== victimId && hero.alive);
  }

  /**
   * The event's team is the one that gets the credit, so it does not depend on whether the killer
   * can be found.
   */
  private reportObjective({ objectiveKind, team, killerId, x, y }: WireObjectiveKillEvent): void {
    const objective = OBJECTIVES.get(objectiveKind);
    if (!objective) return;
    const killer = this.unitOf(killerId);
    const killerTeam = teamFromCode(team);
    this.addToFeed({
      kind: objective.kind,
      killerEntityId: killerId || undefined,
      killerName: killer?.name ?? '',
      victimName: objective.label,
      killerHeroId: killer?.heroId,
      killerTeam,
      victimTeam: 'neutral',
      multiKill: 0,
      label: objective.label,
      coreX: x,
      coreY: y,
    });
  }

  /**
   * Here the event's team is the one that lost the structure, the reverse of an objective event,
   * so the credit goes to its enemy.
   */
  private reportStructure({ towerId, team, killerId, tier, x, y }: WireTowerDestroyEvent): void {
    const { client } = this;
    client.units.markUnitDead(towerId);
    client.camera.addScreenShake(0.35, 0.3);
    client.audio.playSfx('tower_explode', { x, y });
    const victimTeam = teamFromCode(team);
    client.vfx.spawnTowerCollapse({ x, y, team: victimTeam }, 'turret');
    const killer = this.unitOf(killerId);
    const victimName = tier === INHIBITOR_TIER ? '水晶' : '防御塔';
    this.addToFeed({
      kind: 'tower',
      killerEntityId: killerId || undefined,
      victimEntityId: towerId,
      killerName: killer?.name ?? '',
      victimName,
      killerHeroId: killer?.heroId,
      killerTeam: victimTeam === 'neutral' ? 'neutral' : enemyTeam(victimTeam),
      victimTeam,
      multiKill: 0,
      label: victimName,
      coreX: x,
      coreY: y,
    });
  }

  /**
   * Changes the list in place. One entry comes in per call, so dropping a single old one is enough
   * to keep the limit.
   */
  private addToFeed(entry: Omit<KillFeedEntry, 'id' | 'timeSec'>): void {
    const timeSec = this.client.session.getMatchTimeSec();
    this.killFeed.push({ id: this.nextKillFeedId++, timeSec, ...entry });
    if (this.killFeed.length > KILL_FEED_LENGTH) this.killFeed.shift();
  }

  /**
   * Prefers the last interpolated state and falls back to the latest known units. Id 0 means that
   * there is no unit, for example no killer.
   */
  private unitOf(id: number): InterpolatedUnit | undefined {
    if (id === 0) return undefined;
    return this.client.session.getLastInterpolatedUnit(id) ?? this.client.latestUnitById.get(id);
  }

  /** Also heroes that fell out of sight. */
  private heroOf(id: number): InterpolatedUnit | undefined {
    // The first lookup accepts units of any kind, so the result can be a minion or a tower and the
    // caller has to check `kind`.
    const { session, latestUnits } = this.client;
    return this.unitOf(id) ?? session.getAllMatchHeroes(latestUnits).find((hero) => hero.id === id);
  }

  // ---------------------------------------------------------------- refused orders

  handleAck({ seq, code }: CmdAck): void {
    // An accepted order needs no feedback, and its pending shop command is not taken out here.
    if (code === CmdRejectCode.Ok) return;
    const { client } = this;
    // Taken before the code is judged: a pending command makes this a shop refusal even if the
    // code is not a shop code, and its item id goes into the message.
    const pending = client.commands.takePendingShopCommand(seq);
    const nowMs = client.platform.now();
    // These two stay silent and leave the sound's timestamp alone, so they do not delay the sound
    // of the next real error.
    const isQuiet = code === CmdRejectCode.NotVisible || code === CmdRejectCode.RateLimited;
    if (!isQuiet && nowMs - this.lastErrorSoundMs >= ERROR_SOUND_INTERVAL_MS) {
      this.lastErrorSoundMs = nowMs;
      client.audio.playSfx('ui_error');
    }
    if (pending || SHOP_CODES.has(code)) {
      const { zh: messageZh, en: messageEn } = explainShopRefusal(code, pending?.itemId);
      const item = getItemDef(pending?.itemId ?? '');
      const { id: itemId, name: itemName, nameEn: itemNameEn } = item ?? {};
      client.hud.pushShopFeedback({
        kind: 'error',
        ok: false,
        itemId,
        itemName,
        itemNameEn,
        messageZh,
        messageEn,
      });
      client.hud.pushHudToast('warn', messageZh, messageEn, SHOP_TOAST_MS);
      return;
    }
    // Comes before the pause check, so the selection is dropped even when the toast is held back.
    if (code === CmdRejectCode.NotVisible) client.selectUnit(null);
    const refusal = ORDER_REFUSALS.get(code);
    // Codes without an entry have no pause. With 1500 ms, refusals at 0, 1000 and 1600 ms give two
    // toasts, without the middle one.
    const pause = REPEATED_TOAST_INTERVAL_MS.get(code) ?? 0;
    if (!refusal || nowMs - (this.lastToastMs.get(code) ?? -Infinity) < pause) return;
    // Set only when a toast is shown; otherwise a steady stream of refusals would keep pushing the
    // next one back.
    this.lastToastMs.set(code, nowMs);
    client.hud.pushHudToast(refusal.tone, refusal.zh, refusal.en, refusal.durationMs);
  }

  // ---------------------------------------------------------------- end of the match

  private endMatch({ winner, reason }: MatchOverInfo): void {
    // A match that ends without a winner changes nothing here, not even the music.
    if (!winner) return;
    const { client } = this;
    const { audio, camera, session } = client;
    // After a surrender the losing nexus stays standing.
    if (reason !== 'surrender') this.collapseNexusOf(enemyTeam(winner));
    client.units.triggerVictoryAnimation(winner);
    // A spectator takes no side and gets the victory sound with the winner's name, such as
    // `red_victory`. A player hears `victory` or `defeat`, depending on the viewer's team.
    const isSpectator = camera.getMode() === 'free' || session.getLocalHeroId() <= 0;
    const outcome = isSpectator || winner === session.getViewerTeam() ? 'victory' : 'defeat';
    audio.stopMusic();
    audio.playSfx(outcome);
    audio.announce(isSpectator ? `${winner}_victory` : outcome, END_ANNOUNCEMENT_PRIORITY);
    const heroId = client.getLocalHeroRenderState()?.heroId;
    if (heroId && !isSpectator && outcome === 'victory') {
      // The timer's handle is not kept, so the callback itself checks whether the client has been
      // disposed in the meantime.
      client.platform.setTimeout(
        () => client.disposed || audio.playVoice(heroId, 'victory'),
        VICTORY_LINE_MS,
      );
    }
    client.forceHudPublishNextFrame = true;
  }

  private collapseNexusOf(team: Team): void {
    const { audio, camera, latestUnits, units, vfx } = this.client;
    const nexus = latestUnits.find((unit) => unit.kind === 'nexus' && unit.team === team);
    // Without a known nexus of that team the match still ends as usual, just without the
    // explosion.
    if (!nexus || this.collapsedNexusIds.has(nexus.id)) return;
    this.collapsedNexusIds.add(nexus.id);
    units.markUnitDead(nexus.id);
    vfx.spawnTowerCollapse(nexus, 'nexus');
    camera.addScreenShake(0.65, 0.45);
    audio.playSfx('nexus_explode', nexus);
  }
}
