import { CombatTotals } from '#client/game-client/chronicle/combat-totals';
import { DeathLog } from '#client/game-client/chronicle/death-log';
import { GoldWatch } from '#client/game-client/chronicle/gold-watch';
import { type HighlightInput, HighlightReel } from '#client/game-client/chronicle/highlight-reel';
import { storyOfKill, storyOfTeamfight } from '#client/game-client/chronicle/highlight-stories';
import { MicroEvents } from '#client/game-client/chronicle/micro-events';
import { Teamfights } from '#client/game-client/chronicle/teamfights';
import type { GameClient } from '#client/game-client/game-client';
import { getModeRules } from '#core/map/mode-rules';
import type { PlayTeam } from '#core/model/basics';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { computeTeamNetWorth } from '#shared/view/net-worth';
import type { HighlightMoment, SpectateAnalytics } from '#shared/view/spectate-records';

/** More time between two frames only passes when the viewer jumps ahead. */
const LONGEST_STEP_SEC = 10;

/**
 * Records a match: totals of heroes, teamfights, gold, the player's deaths and highlights. Ignores instant
 * replays, and removes later entries when the match is rewound.
 */
export class MatchChronicle {
  readonly totals = new CombatTotals();
  readonly deathLog = new DeathLog();
  readonly microEvents = new MicroEvents();
  /** The name of what struck each hero last, if known, since events name only heroes as killers. */
  readonly lastStrikers = new Map<number, string | undefined>();
  private readonly gold = new GoldWatch();
  private readonly reel = new HighlightReel();
  private readonly teamfights: Teamfights;
  private lastSec = 0;
  /** When the viewer first left out a part of the match, whose hits are missing in the totals. */
  private skippedFromSec = Infinity;
  private steppedSec = -1;
  private wasDead = false;

  constructor(private readonly client: GameClient) {
    this.teamfights = new Teamfights(
      () => client.getMatchHeroes(),
      (fight, timeSec) => this.recordHighlightMoment(storyOfTeamfight(client, fight, timeSec)),
    );
  }

  get highlights(): readonly HighlightMoment[] {
    return this.reel.moments;
  }

  /** For a match to which its player returns. */
  recallHighlights(past: readonly HighlightMoment[]): void {
    this.reel.moments.push(...past);
  }

  recordDamage(
    target: InterpolatedUnit,
    source: InterpolatedUnit | undefined,
    { sourceId, amount, damageType }: { sourceId: number; amount: number; damageType: number },
  ): void {
    if (target.kind !== 'hero') return;
    const timeSec = this.now();
    const striker = source?.kind === 'hero' ? source : this.findStriker(source, sourceId);
    this.totals.add(timeSec, target.id, 'damageTaken', amount);
    this.lastStrikers.set(target.id, striker?.name);
    if (target.id === this.client.session.getLocalHeroId()) {
      const { id = sourceId, name = this.nameOfUnseen(sourceId), heroId } = striker ?? {};
      this.deathLog.add({ timeSec, sourceId: id, sourceName: name, heroId, damageType, amount });
    }
    if (striker?.kind !== 'hero' || striker.team === target.team) return;
    this.totals.add(timeSec, striker.id, 'damageToHeroes', amount);
    this.teamfights.recordTeamfightDamage(timeSec, striker.id, target.id, amount);
  }

  /**
   * The unit that dealt the damage, even if it is invisible or already dead, since missiles and burns outlast
   * their source. Summons count as their owner.
   */
  private findStriker(source: InterpolatedUnit | undefined, sourceId: number): InterpolatedUnit | undefined {
    const heroes = this.client.getMatchHeroes();
    const findHero = (heroId: number) => heroes.find(({ id }) => id === heroId);
    const striker = source ?? findHero(sourceId) ?? this.client.session.sampler.getLastSeen(sourceId);
    return striker?.kind === 'summon' ? (findHero(striker.ownerId) ?? striker) : striker;
  }

  /** Damage without a unit comes from the ground: outside the shrinking ring or in the enemy's fountain. */
  private nameOfUnseen(sourceId: number): string {
    if (sourceId !== 0) return '未知';
    return getModeRules(this.client.modeId).isRoyaleMode ? '毒瘴' : '泉水禁制';
  }

  recordHeal(source: InterpolatedUnit, amount: number): void {
    this.totals.add(this.now(), source.id, 'healingDone', amount);
  }

  /** A hero has blocked another hero's skill. */
  recordParry(hero: InterpolatedUnit, { id, name }: InterpolatedUnit): void {
    this.microEvents.add(hero, {
      kind: 'parry_block',
      timeSec: this.now(),
      otherHeroEntityId: id,
      otherHeroName: name,
    });
  }

  recordKill(kill: KillFeedEntry): void {
    const { killerHeroId, killerEntityId = 0, killerName, victimEntityId = 0, killerTeam } = kill;
    if (killerName && victimEntityId === this.client.session.getLocalHeroId())
      this.deathLog.slayerName = killerName;
    this.teamfights.recordTeamfightKill(
      this.now(),
      killerHeroId ? killerEntityId : 0,
      victimEntityId,
      // An execution counts for nobody, on the scoreboard as in the fight.
      kill.scored === false ? 'neutral' : killerTeam,
    );
    this.recordHighlightMoment(storyOfKill(this.client, kill));
  }

  recordAssist(killerId: number): void {
    this.reel.noteAssist(killerId, this.now());
  }

  recordHighlightMoment(story: HighlightInput | undefined): void {
    if (story) this.reel.recordHighlightMoment({ ...story, matchId: this.client.session.getMatchId() });
  }

  /**
   * Called with every event outside instant replays. A hidden page draws no frames, so half a minute in which no hero
   * is hit would seem skipped.
   */
  noteTime(): void {
    this.now();
  }

  /** Called every frame outside instant replays. Does something only when the match time has changed. */
  step(): void {
    const { client } = this;
    const timeSec = this.now();
    if (timeSec === this.steppedSec) return;
    this.steppedSec = timeSec;
    const isDead = client.isLocalHeroDead();
    if (this.wasDead && !isDead) this.deathLog.clear();
    this.wasDead = isDead;
    if (client.camera.getMode() !== 'free' || client.latestUnits.length === 0) return;
    this.teamfights.step(timeSec);
    this.gold.step(timeSec, client.getMatchHeroes(), client.session.getGlobalStats()?.baronTeam ?? 0);
  }

  buildSpectateAnalytics(roster: readonly InterpolatedUnit[]): SpectateAnalytics {
    const { session, latestUnits } = this.client;
    const { blueGold, redGold } = computeTeamNetWorth(roster);
    const { dragonSoulTeam = 0, baronTeam = 0 } = session.getGlobalStats() ?? {};
    const wardsOf = (side: PlayTeam) =>
      latestUnits.filter(({ kind, team, alive }) => kind === 'ward' && team === side && alive).length;
    return {
      blueTotalGold: blueGold,
      redTotalGold: redGold,
      blueWards: wardsOf('blue'),
      redWards: wardsOf('red'),
      dragonSoulTeam,
      baronTeam,
      goldTimeline: this.gold.timelineAt(session.getMatchTimeSec(), roster),
      baronPowerplay: this.gold.baronPowerplay,
      hasFullTotals: this.skippedFromSec === Infinity,
      teamfight: session.isInInstantReplay() ? null : this.teamfights.shownAt(this.lastSec),
    };
  }

  /** The match's time. After it goes back, the same events are received again. */
  private now(): number {
    const timeSec = this.client.session.getMatchTimeSec();
    if (timeSec < this.lastSec) {
      this.totals.rewindTo(timeSec);
      this.gold.rewindTo(timeSec);
      this.microEvents.forget();
      this.deathLog.clear();
      if (timeSec <= this.skippedFromSec + LONGEST_STEP_SEC) this.skippedFromSec = Infinity;
    }
    const hasSkipped = timeSec > this.lastSec + LONGEST_STEP_SEC;
    if (hasSkipped) this.skippedFromSec = Math.min(this.skippedFromSec, this.lastSec);
    // What became of a fight is unknown if the viewer has left it.
    if (timeSec < this.lastSec || hasSkipped) this.teamfights.forget();
    this.lastSec = timeSec;
    return timeSec;
  }
}
