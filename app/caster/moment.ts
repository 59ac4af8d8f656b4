import { spokenHeroName } from '#app/caster/facts/hero-facts';
import { traitsMissingIn } from '#app/caster/facts/match-traits';
import { zoneNameAt } from '#app/caster/facts/zones';
import type { MatchTrait } from '#app/caster/memory/discourse-memory';
import type { CasterScript } from '#app/caster/script/script';
import { distSq, isWithin } from '#core/kernel/geometry';
import type { PlayTeam, Team, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { objectiveTimers } from '#shared/view/objective-timers';

export type Hero = InterpolatedUnit;

export interface Setting {
  /** The texts in the language of the commentary. */
  script: CasterScript;
  map: MapLayout;
  teamNames: Readonly<Record<PlayTeam, string>>;
  /** What the spectator camera looks at. */
  camera: Vec2;
  /** False after a jump in time, when events of this snapshot may be old. */
  followsOn: boolean;
}

/** While a pit has no monster in it, a fight there is told to be in that part of the river. */
const PITS = [
  { zone: /大龙/, monster: /大龙|先锋/, fromSec: 460, otherwise: '上半河道' },
  { zone: /小龙|灵龙|龙渊/, monster: /(?<!大)龙/, fromSec: 270, otherwise: '下半河道' },
] as const;
const FOCUS_HERO_SLACK = 220;

/** One snapshot as the casters see it, with the questions that producers ask about it. */
export class Moment implements Setting {
  readonly script: CasterScript;
  readonly map: MapLayout;
  readonly teamNames: Setting['teamNames'];
  readonly camera: Vec2;
  readonly followsOn: boolean;
  readonly nowSec: number;
  readonly roster: readonly Hero[];
  /** Living heroes whose position is known. Heroes in the fog keep their last known position. */
  readonly inSight: readonly Hero[];

  constructor(
    readonly hud: HudSnapshot,
    setting: Setting,
  ) {
    this.script = setting.script;
    this.map = setting.map;
    this.teamNames = setting.teamNames;
    this.camera = setting.camera;
    this.followsOn = setting.followsOn;
    this.nowSec = hud.matchTimeSec;
    this.roster = hud.rosterHeroes ?? hud.units.filter(({ kind }) => kind === 'hero');
    this.inSight = this.roster.filter(({ alive, visible }) => alive && visible);
  }

  /** Undefined in the view of one team, which does not know the other team's gold. */
  get goldGap(): number | undefined {
    const { fogViewMode, spectateAnalytics: totals } = this.hud;
    return totals && fogViewMode === 'all' ? Math.abs(totals.blueTotalGold - totals.redTotalGold) : undefined;
  }

  /** Whether the heroes' damage and healing are those of the whole match, as far as it was played. */
  get knowsTotals(): boolean {
    return this.hud.spectateAnalytics?.hasFullTotals === true;
  }

  /** A map with three lanes and a jungle between them, played without the closing ring. */
  get isClassicMap(): boolean {
    return this.map.variant === 'classic_5v5' && !this.hud.royaleZone;
  }

  get missing(): MatchTrait[] {
    return traitsMissingIn(this.hud, this.map);
  }

  /** Before the baron spawns, its pit belongs to the rift pioneer. */
  isBaronDue(withinSec: number): boolean {
    const { baron, isPioneerPhase } = objectiveTimers(this.hud);
    return baron <= withinSec && !isPioneerPhase;
  }

  isDragonDue(withinSec: number): boolean {
    return objectiveTimers(this.hud).dragon <= withinSec;
  }

  /** From then on, only elder dragons appear. */
  get isSoulTaken(): boolean {
    return this.hud.isDragonSoulTaken === true;
  }

  hero(id: number | null | undefined): Hero | undefined {
    return this.roster.find((hero) => hero.id === id);
  }

  /** Works for every kind of unit. */
  isAlive(id: number): boolean {
    return (this.hero(id) ?? this.hud.units.find((unit) => unit.id === id))?.alive === true;
  }

  nameOf(hero: Hero): string {
    return this.script.name(spokenHeroName(hero, this.roster));
  }

  teamName(team: Team): string {
    return team === 'neutral' ? '' : this.teamNames[team];
  }

  sidesOf(team: Team): { team: string; enemyTeam: string } {
    return { team: this.teamName(team), enemyTeam: this.teamName(team === 'blue' ? 'red' : 'blue') };
  }

  /** In roster order. */
  heroesNear(place: Vec2, reach: number, team?: Team): Hero[] {
    return this.inSight.filter((hero) => (!team || hero.team === team) && isWithin(hero, place, reach));
  }

  /** Nearest first. */
  enemiesNear(team: Team, place: Vec2, reach: number): Hero[] {
    const enemies = this.inSight.filter((hero) => hero.team !== team && isWithin(hero, place, reach));
    return nearestFirst(enemies, place);
  }

  isOnCamera(place: Vec2, maxDist: number): boolean {
    return isWithin(place, this.camera, maxDist);
  }

  /** The director's focus hero first, then the nearest. */
  getOnCameraHeroes(radius = 1250): Hero[] {
    const focusId = this.hud.spectatorDirector?.focusHeroId;
    const focus = this.heroesNear(this.camera, radius + FOCUS_HERO_SLACK).filter(({ id }) => id === focusId);
    const others = this.heroesNear(this.camera, radius).filter(({ id }) => id !== focusId);
    return [...focus, ...nearestFirst(others, this.camera)];
  }

  /** The game's Chinese name of the place. Rules compare it, and scripts translate it. */
  zoneNameAt(place: Vec2): string {
    return zoneNameAt(this.map, place);
  }

  /** The same, but a pit without a monster is part of the river. */
  describeLiveZoneZh(place: Vec2): string {
    const zone = this.zoneNameAt(place);
    const pit = PITS.find((row) => row.zone.test(zone));
    if (!pit) return zone;
    const isHeld = this.hud.units.some(
      ({ kind, alive, name }) => kind === 'monster' && alive && pit.monster.test(name),
    );
    return isHeld && this.nowSec >= pit.fromSec ? zone : pit.otherwise;
  }
}

export function nearestFirst<Place extends Vec2>(places: readonly Place[], { x, y }: Vec2): Place[] {
  return places.toSorted((a, b) => distSq(a.x, a.y, x, y) - distSq(b.x, b.y, x, y));
}
