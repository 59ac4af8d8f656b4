import type { WorldBuild, WorldVitals } from '#adventure/visit/world-messages';
import { gainsOf } from '#adventure/world/state/fight/hero-gains';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { type EquipmentState, type SavedSlot, snapshotEquipmentState } from '#core/sessions/equipment-state';

/**
 * The world server fights with a copy of the player's hero. This class reports every change of the hero, whatever
 * has caused it, so that both always deal and take the same damage.
 */
export class HeroReport {
  private told = '';

  constructor(
    private readonly world: WorldPlayerState,
    private readonly send: (build: WorldBuild) => void,
  ) {}

  /** The server has created a new copy. */
  begin(): void {
    this.world.heardWounds = 0;
    this.told = '';
    this.follow();
  }

  /** Called in every frame. */
  follow(): void {
    const build = heroCopyOf(this.world);
    const text = JSON.stringify(build, withoutCourse);
    if (text === this.told) return;
    this.told = text;
    this.send(build);
  }
}

function heroCopyOf(world: WorldPlayerState): WorldBuild {
  const { player, combat } = world;
  const { heroId, level, items, keystone, skillRanks, spells, killStreak, bountyGold, sinValue } = player;
  const { bonusAttack, bonusMaxHp, equippedArtifactId } = player;
  const equipment = combat ? snapshotEquipmentState(combat.hero) : world.getActiveHeroChar().equipment;
  return {
    ...{ heroId, level, items, keystone, skillRanks, spells, killStreak, bountyGold, sinValue },
    bonuses: { bonusAttack, bonusMaxHp, equippedArtifactId },
    equipment,
    gains: gainsOf(world),
  } satisfies Record<keyof WorldBuild, unknown>;
}

/** Takes the same course on the server, so a change alone is not worth a new copy. */
const COURSE: ReadonlySet<string> = new Set<keyof WorldBuild | keyof SavedSlot | keyof EquipmentState>([
  'gains',
  'killStreak',
  'bountyGold',
  'stacks',
  'charges',
  'chargeTimer',
  'cooldownRemaining',
  'questGold',
  'tearManaStacks',
]);

function withoutCourse(field: string, value: unknown): unknown {
  return COURSE.has(field) ? undefined : value;
}

/**
 * Sent with every movement. During a stasis nothing can hurt the hero, and after a revive the server's copy rises
 * before it hears of the hero here.
 */
export function vitalsOf({ player, heardWounds: wounds }: WorldPlayerState): WorldVitals {
  if (player.stasisTimer > 0) return {};
  return { hp: Math.round(player.hp), mp: Math.round(player.mp), wounds };
}
