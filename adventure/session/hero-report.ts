import type { WorldBuild, WorldVitals } from '#adventure/session/world-messages';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { snapshotEquipmentState } from '#core/sessions/equipment-state';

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
    this.repeat();
  }

  repeat(): void {
    this.told = '';
    this.follow();
  }

  /** Called in every frame. */
  follow(): void {
    const { player, combat } = this.world;
    const { heroId, level, items, keystone, skillRanks, spells } = player;
    const { bonusAttack, bonusMaxHp, equippedArtifactId } = player;
    const bonuses = { bonusAttack, bonusMaxHp, equippedArtifactId };
    const build = { heroId, level, items, keystone, skillRanks, spells, bonuses };
    // Cooldowns and charges run on both sides; enchantments are only ever bought here.
    const text = JSON.stringify([build, combat?.hero.inventory.map((held) => held?.enchantId)]);
    if (text === this.told) return;
    this.told = text;
    this.send({ ...build, equipment: combat && snapshotEquipmentState(combat.hero) });
  }
}

/**
 * Sent with every movement. During a stasis nothing can hurt the hero, and after a revive the server's copy rises
 * before it hears of the hero here.
 */
export function vitalsOf({ player, heardWounds: wounds }: WorldPlayerState): WorldVitals {
  if (player.stasisTimer > 0) return {};
  return { hp: Math.round(player.hp), mp: Math.round(player.mp), wounds };
}
