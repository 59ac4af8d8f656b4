import { kindFromSnapshot } from '#battle/client/entity-view';
import type { MatchRoster } from '#battle/client/match-roster';
import type { UnitSampler } from '#battle/client/unit-sampler';
import type { PlayTeam } from '#core/model/basics';
import { CC_MASK_UNREACHABLE } from '#core/model/crowd-control';
import type { WireEntity } from '#shared/wire/entity-record';
import { decodeStructureStatus } from '#shared/wire/packed-status';
import type { SnapshotDecodeState } from '#shared/wire/snapshot-state';
import { isPickupTemplate, SummonTemplate } from '#shared/wire/template-visuals';
import { EntityKind } from '#shared/wire/wire-enums';
import { teamFromCode } from '#shared/wire/wire-teams';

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
  /** 0 while other players are still loading. */
  readonly matchTimeSec: number;
}

export interface EnemyTarget {
  id: number;
  x: number;
  y: number;
  r: number;
}

/** Units that the local hero could attack, as far as the client knows. */
export class PredictionTargets {
  private readonly scene: PredictionScene;
  /** The next look-up overwrites it. */
  private readonly found: EnemyTarget = { id: 0, x: 0, y: 0, r: 0 };

  constructor(scene: PredictionScene) {
    this.scene = scene;
  }

  get selfRadius(): number {
    const { decodeState, localHeroId } = this.scene;
    return decodeState.entities.get(localHeroId)?.radius || HERO_RADIUS;
  }

  get attackRange(): number {
    const { decodeState, roster, localHeroId } = this.scene;
    return (
      decodeState.entities.get(localHeroId)?.selfDetail?.attackRange ??
      roster.get(localHeroId)?.def?.baseStats.range ??
      DEFAULT_RANGE
    );
  }

  /**
   * The enemy with this id if it can be attacked, at its position in the latest frame; the result is
   * reused. The displayed position is older and would make the hero stop at the wrong place.
   */
  resolve(id: number): EnemyTarget | undefined {
    const { decodeState, viewerTeam } = this.scene;
    const entity = decodeState.entities.get(id);
    if (!entity || !isAttackable(entity, viewerTeam)) return undefined;
    const { found } = this;
    found.id = id;
    found.x = entity.x;
    found.y = entity.y;
    found.r = entity.radius || (entity.kind === EntityKind.Hero ? HERO_RADIUS : OTHER_RADIUS);
    return found;
  }

  /** The nearest enemy that a hero at that point would attack automatically. */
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
}

/** Heroes do not attack passive monsters and river fruit without an order. */
function isPeaceful({ kind, ownerId, templateIdx }: WireEntity): boolean {
  if (kind === EntityKind.Monster) return ownerId === 0;
  return kind === EntityKind.Summon && templateIdx === SummonTemplate.FruitPlant;
}

function isAttackable(entity: WireEntity, viewerTeam: PlayTeam): boolean {
  const { kind, mp, maxMp } = entity;
  if (!entity.alive || kind === EntityKind.Wall || kind === EntityKind.Zone) return false;
  if (teamFromCode(entity.team) === viewerTeam || kindFromSnapshot(entity) === 'flag') return false;
  if (kind === EntityKind.Summon && isPickupTemplate(entity.templateIdx)) return false;
  if (kind === EntityKind.Turret && decodeStructureStatus(mp, maxMp)?.invulnerable) return false;
  return (entity.ccFlags & CC_MASK_UNREACHABLE) === 0;
}
