/*
 * Proposes gathering at a pit shortly before a spawn, once for the baron's pit and once for the
 * dragon. Each rule first rules out teams that are too unskilled, weak or busy with something
 * better, then checks the time window, and only then computes a value. A rule that returns early
 * simply proposes nothing, so the order stays out of the available mask unless another rule adds
 * it.
 */
import { isTooEarlyForDragon } from '#core/bots/command/team-order/contest-rules';
import type { OrderScoring } from '#core/bots/command/team-order/order-scoring';

/* When a team gathers at a pit before the monster spawns. */

/** At the baron's pit, either for the baron or, earlier, for the herald. */
export function prepareBaronPit(scoring: OrderScoring): void {
  const { situation: s, now, world } = scoring.turn;
  const { baronFirstSpawnSec, pioneerFirstSpawnSec } = world.mode;
  if (s.objectiveSkill < 0.28 || s.enemyNexusExposed || s.ownBuffed || s.enemyRouted) return;
  if (s.enemyTurretCount <= 2 || s.avgHealth < 0.46 || s.teamScore < -0.22) return;
  const lead = Math.max(0, s.aliveLead);

  // With a first spawn at 1200 and a setup time of 30, gathering may start at 1160, but never
  // before 600.
  const isBaronTime = now >= Math.max(600, baronFirstSpawnSec - s.setupLead - 10);
  if (isBaronTime && s.baronEta > 0 && s.baronEta <= s.setupLead && s.allyAlive >= s.baronQuorum) {
    const utility = 94 + 22 * s.objectiveSkill + Math.min(18, 9 * lead);
    scoring.considerOrder('PREPARE_BARON', utility, s.baronAnchor, 6, { immuneToNoise: true });
    // Leaves before the herald part, so the same order is not proposed twice.
    return;
  }
  // The herald window closes a minute before the first baron.
  const isHeraldTime = now >= pioneerFirstSpawnSec - 22 && now < baronFirstSpawnSec - 60;
  if (!isHeraldTime || s.heraldEta <= 0 || s.heraldEta > 20) return;
  if (s.objectiveSkill < 0.45 || s.ownSiegePioneer || s.targetCrumbling || s.threatScore > 0) return;
  if (s.allyAlive < Math.min(s.rosterSize, 3)) return;
  const utility = 66 + 14 * s.objectiveSkill + Math.min(12, 6 * lead);
  // The herald shares the baron's order and anchor, but here skill noise applies.
  scoring.considerOrder('PREPARE_BARON', utility, s.baronAnchor, 6);
}

export function prepareDragon(scoring: OrderScoring): void {
  const { situation: s, now, world } = scoring.turn;
  const isGreat = s.soulPoint || s.elderAlive;
  if (s.objectiveSkill < 0.28 || s.enemyNexusExposed || s.ownBuffed) return;
  // A soul point or a living elder is worth the trip even when the enemy is routed or nearly out
  // of turrets.
  if (!isGreat && (s.enemyRouted || s.enemyTurretCount <= 2 || (s.deepTarget && s.targetCrumbling))) return;
  if (now < Math.max(240, world.mode.dragonFirstSpawnSec - s.setupLead - 10)) return;
  if (s.dragonEta <= 0 || s.dragonEta > s.setupLead) return;
  // The team would come together only to walk back to its lanes when the dragon spawns.
  if (isTooEarlyForDragon(s, now + s.dragonEta)) return;
  if (s.allyAlive < s.dragonQuorum || s.avgHealth < 0.44 || s.teamScore < (isGreat ? -0.45 : -0.35)) return;
  // With skill 0.5 and a lead of one, a normal dragon gives 74 + 9 + 7 = 90 and a great one 112.
  const utility = (isGreat ? 96 : 74) + 18 * s.objectiveSkill + Math.min(14, 7 * Math.max(0, s.aliveLead));
  scoring.considerOrder('PREPARE_DRAGON', utility, s.dragonAnchor, 7, { immuneToNoise: isGreat });
}
