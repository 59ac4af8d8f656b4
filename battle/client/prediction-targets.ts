import { kindFromSnapshot, teamFromCode } from '#battle/client/entity-view';
import type { MatchRoster } from '#battle/client/match-roster';
import type { UnitSampler } from '#battle/client/unit-sampler';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { WireEntity } from '#shared/wire/entity-record';
import { decodeStructureStatus } from '#shared/wire/packed-status';
import type { SnapshotDecodeState } from '#shared/wire/snapshot-state';
import { EntityKind, WireCcFlags } from '#shared/wire/wire-enums';

const OUT_OF_REACH_CC = WireCcFlags.UNTARGETABLE | WireCcFlags.STASIS;
/** Fruit that lies on the ground is eaten, not attacked. */
const FRUIT_ORB_TEMPLATE = 4;
const FRUIT_PLANT_TEMPLATE = 3;
const HERO_RADIUS = 65;
const OTHER_RADIUS = 35;
const DEFAULT_RANGE = 175;

/** What the prediction of the local hero reads of the battle client. */
export interface PredictionScene {
  readonly sampler: UnitSampler;
  readonly decodeState: SnapshotDecodeState;
  readonly roster: MatchRoster;
  readonly localHeroId: number;
  readonly viewerTeam: PlayTeam;
}

export interface EnemyTarget {
  id: number;
  x: number;
  y: number;
  r: number;
  isHero: boolean;
}

/** Whom the local hero could attack, as far as the client can see. */
export class PredictionTargets {
  private readonly scene: PredictionScene;
  /** The next look-up overwrites it. */
  private readonly found: EnemyTarget = { id: 0, x: 0, y: 0, r: 0, isHero: false };

  constructor(scene: PredictionScene) {
    this.scene = scene;
  }

  get selfRadius(): number {
    const { sampler, decodeState, localHeroId } = this.scene;
    return decodeState.entities.get(localHeroId)?.radius || sampler.get(localHeroId)?.radius || HERO_RADIUS;
  }

  get attackRange(): number {
    const { sampler, decodeState, roster, localHeroId } = this.scene;
    return (
      decodeState.entities.get(localHeroId)?.selfDetail?.attackRange ??
      sampler.get(localHeroId)?.attackRange ??
      roster.get(localHeroId)?.def?.baseStats.range ??
      DEFAULT_RANGE
    );
  }

  /** The enemy of that id when it can be attacked; the next look-up overwrites the result. */
  resolve(id: number): EnemyTarget | undefined {
    const { sampler, decodeState, viewerTeam } = this.scene;
    const shown = sampler.get(id);
    if (shown) {
      const isHero = shown.kind === 'hero';
      return isAttackable(shown, viewerTeam) ? this.note(shown, HERO_RADIUS, isHero) : undefined;
    }
    const entity = decodeState.entities.get(id);
    if (!entity || !isAttackableEntity(entity, viewerTeam)) return undefined;
    const isHero = entity.kind === EntityKind.Hero;
    return this.note(entity, isHero ? HERO_RADIUS : OTHER_RADIUS, isHero);
  }

  /** The nearest enemy that a hero at that point would take on by itself. */
  nearestInReach(x: number, y: number, championsOnly: boolean): EnemyTarget | undefined {
    const ownReach = this.attackRange + this.selfRadius;
    let nearestId = 0;
    let nearestSq = Number.POSITIVE_INFINITY;
    for (const entity of this.scene.decodeState.entities.values()) {
      if (championsOnly ? entity.kind !== EntityKind.Hero : isPeaceful(entity)) continue;
      const enemy = this.resolve(entity.id);
      if (!enemy) continue;
      const dx = enemy.x - x;
      const dy = enemy.y - y;
      const distanceSq = dx * dx + dy * dy;
      const reach = ownReach + enemy.r;
      if (distanceSq >= nearestSq || distanceSq > reach * reach) continue;
      nearestSq = distanceSq;
      nearestId = entity.id;
    }
    return nearestId === 0 ? undefined : this.resolve(nearestId);
  }

  private note(
    { id, x, y, radius }: Pick<WireEntity, 'id' | 'x' | 'y' | 'radius'>,
    defaultRadius: number,
    isHero: boolean,
  ): EnemyTarget {
    const { found } = this;
    found.id = id;
    found.x = x;
    found.y = y;
    found.r = radius || defaultRadius;
    found.isHero = isHero;
    return found;
  }
}

/** Heroes leave resting monsters and the fruit of the river alone unless they are sent at them. */
function isPeaceful({ kind, ownerId, templateIdx }: WireEntity): boolean {
  if (kind === EntityKind.Monster) return ownerId === 0;
  return kind === EntityKind.Summon && templateIdx === FRUIT_PLANT_TEMPLATE;
}

function isAttackable(unit: InterpolatedUnit, viewerTeam: PlayTeam): boolean {
  if (!unit.alive || !unit.visible || unit.team === viewerTeam || unit.kind === 'flag') return false;
  if (unit.kind === 'summon' && unit.templateIdx === FRUIT_ORB_TEMPLATE) return false;
  return !unit.turretInvulnerable && (unit.ccFlags & OUT_OF_REACH_CC) === 0;
}

function isAttackableEntity(entity: WireEntity, viewerTeam: PlayTeam): boolean {
  const { kind, mp, maxMp } = entity;
  if (!entity.alive || kind === EntityKind.Wall || kind === EntityKind.Zone) return false;
  if (teamFromCode(entity.team) === viewerTeam || kindFromSnapshot(entity) === 'flag') return false;
  if (kind === EntityKind.Summon && entity.templateIdx === FRUIT_ORB_TEMPLATE) return false;
  if (kind === EntityKind.Turret && decodeStructureStatus(mp, maxMp)?.invulnerable) return false;
  return (entity.ccFlags & OUT_OF_REACH_CC) === 0;
}
