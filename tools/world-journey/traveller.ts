/*
 * Turns the state of a world into one input per step. playUntil drives the loop: it spends skill
 * points, takes an urgent roll or else the errand's decision, steps the world and records the
 * time. The methods that travel, hunt, gather and collect only return an input and leave the
 * stepping to their caller. reload replaces the shared world, so a reference taken before it is
 * stale.
 */
import { groundDistance } from '#adventure/common/ground-geometry';
import { steerTowards } from '#adventure/visit/path-steering';
import type { MaterialId } from '#adventure/world/catalog/economy';
import { isInsideTelegraph } from '#adventure/world/state/fight/telegraph-area';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { WorldMob, WorldStepInput } from '#adventure/world/state/world-records';
import type { WorldSave } from '#adventure/world/state/world-save';
import type { ScenePoint } from '#core/sessions/arena-scene';

const SKILL_PRIORITY = ['R', 'Q', 'E', 'W'] as const;
const FLIES_FROM = 14;
const ROLL_WHEN_LEFT_SEC = 0.3;
/** No task takes this long unless something is broken. */
const PATIENCE_SEC = 600;

/** A scripted player who uses only the stick, the buttons and the menus. */
export class Traveller {
  /**
   * Kept across reloads. Only the step itself is timed, without the decision before it.
   */
  readonly stepMs: number[] = [];

  constructor(public world: WorldPlayerState) {}

  /** Closes the game and opens it again. Returns the saves before and after. */
  reload(): [WorldSave, WorldSave] {
    // The trip through JSON cuts the save off from the live world, as writing it to a file would.
    const save: WorldSave = JSON.parse(JSON.stringify(this.world.serialize()));
    this.world = new WorldPlayerState({ save, now: () => 0 });
    return [save, this.world.serialize()];
  }

  playUntil(errand: string, isDone: () => boolean, decide: () => WorldStepInput): void {
    // Counted in the world's time, so a slow machine cannot cause a timeout.
    const deadline = this.world.simTimeSec + PATIENCE_SEC;
    while (!isDone()) {
      if (this.world.simTimeSec > deadline) throw new Error(`Could not finish ${errand}`);
      for (const slot of SKILL_PRIORITY) if (this.world.player.skillPoints > 0) this.world.levelUpSkill(slot);
      const input = this.escape() ?? decide();
      const start = performance.now();
      this.world.step(input);
      this.stepMs.push(performance.now() - start);
      this.world.drainCombatEvents();
    }
  }

  /** Flies if the distance is long and nothing prevents it. */
  travelTo(place: ScenePoint): WorldStepInput {
    const { player, flightLockSec } = this.world;
    const { x, z } = steerTowards(player, place);
    const isFar = groundDistance(player, place) > FLIES_FROM;
    // The input is a switch, not a wanted state, so it is pressed only when the two differ: on
    // foot at 20 m it takes off, in the air at 20 m it stays up.
    return { moveX: x, moveZ: z, toggleFlight: player.flying !== isFar && flightLockSec === 0 };
  }

  /** Attacks whoever already attacks the player, or else the nearest suitable monster. */
  hunt(isPrey: (mob: WorldMob) => boolean): WorldStepInput {
    const { player, mobs } = this.world;
    const prey = this.assailant() ?? this.nearest(mobs.filter((mob) => mob.alive && isPrey(mob)));
    if (!prey) return IDLE;
    // The distance beyond attack range. With a range of 5 m, a mob at 8 m leaves 3 and is
    // approached; one at 6.5 m leaves 1.5 and is attacked.
    const gap = groundDistance(player, prey) - player.mobaStats.attackRangeM;
    if (gap > 2) return this.travelTo(prey);
    // Undefined if no skill is learnt, cooled down and affordable; the plain attack then goes out
    // alone.
    const ready = SKILL_PRIORITY.find(
      (slot) =>
        player.skillRanks[slot] > 0 &&
        player.cooldowns[slot] <= 0 &&
        player.mp >= this.world.skillManaCost(slot),
    );
    return { ...IDLE, attack: true, targetId: prey.id, castSkill: ready };
  }

  gather(materialId: MaterialId | undefined): WorldStepInput {
    const { player, gatherNodes } = this.world;
    const node = this.nearest(
      gatherNodes.filter((candidate) => candidate.available && candidate.materialId === materialId),
    );
    // Accepts no prey, so hunt either answers an assailant or idles until a node is available.
    if (!node || this.assailant()) return this.hunt(() => false);
    return groundDistance(player, node) > 3 ? this.travelTo(node) : { ...IDLE, gather: true };
  }

  collect(): WorldStepInput {
    const pickup = this.nearest(this.world.pickups);
    return pickup ? this.travelTo(pickup) : IDLE;
  }

  /** Rolls out of a marked area at the last moment. */
  private escape(): WorldStepInput | undefined {
    const { player, telegraphs } = this.world;
    // With a duration of 1.5 s, it waits at 1.1 s elapsed and rolls at 1.3 s.
    const threat = telegraphs.find(
      (warning) =>
        warning.duration - warning.elapsed < ROLL_WHEN_LEFT_SEC &&
        isInsideTelegraph(warning, player.x, player.z),
    );
    if (!threat || player.dodgeCooldown > 0 || player.flying) return undefined;
    // At a right angle to the warning's direction: (0, 1) gives (-0.3, 0).
    return { moveX: -0.3 * threat.dirZ, moveZ: 0.3 * threat.dirX, dodge: true };
  }

  private assailant(): WorldMob | undefined {
    return this.nearest(this.world.mobs.filter(({ alive, aggroState }) => alive && aggroState === 'attack'));
  }

  private nearest<Place extends ScenePoint>(places: readonly Place[]): Place | undefined {
    const { player } = this.world;
    // Sorts a copy, so the world's own list keeps its order. An empty list gives undefined.
    return places.toSorted((a, b) => groundDistance(player, a) - groundDistance(player, b))[0];
  }
}

const IDLE: WorldStepInput = { moveX: 0, moveZ: 0 };
