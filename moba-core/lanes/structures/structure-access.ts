/*
 * Derives from the living and fallen structures which ones may be attacked. For each team it first
 * surveys all units and then sets the flags from that summary, so the order of the units does not
 * matter. Nothing is remembered between calls, which is why a revived inhibitor closes the way
 * again.
 */
import type { LaneId, PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/*
 * Which structures can be attacked. Each lane opens turret by turret, then its inhibitor. A destroyed
 * inhibitor opens the nexus turrets, and these open the nexus.
 */

/** The remaining structures of one team. */
interface Standing {
  /**
   * True while the turret of that tier stands. A turret missing from the map reads as fallen and
   * blocks nothing.
   */
  lanes: Record<LaneId, { T1: boolean; T2: boolean; T3: boolean }>;
  nexusTurrets: number;
  inhibitors: number;
  fallenInhibitors: number;
}

/** Sets `selectable` on every turret, inhibitor and nexus, including destroyed ones. */
export function updateStructureSelectability(units: readonly Unit[]): void {
  openStructuresOf('blue', units);
  openStructuresOf('red', units);
}

function openStructuresOf(team: PlayTeam, units: readonly Unit[]): void {
  const standing = surveyTeam(team, units);
  for (const unit of units) if (unit.team === team) openStructure(unit, standing);
}

function surveyTeam(team: PlayTeam, units: readonly Unit[]): Standing {
  // A function, so that each lane gets its own object to write to.
  const none = () => ({ T1: false, T2: false, T3: false });
  const standing: Standing = {
    lanes: { top: none(), mid: none(), bot: none() },
    nexusTurrets: 0,
    inhibitors: 0,
    fallenInhibitors: 0,
  };
  for (const { team: owner, kind, alive, turretData } of units) {
    if (owner !== team) continue;
    if (kind === 'inhibitor') {
      standing.inhibitors++;
      if (!alive) standing.fallenInhibitors++;
    } else if (kind === 'turret' && turretData && alive) {
      const { tier, lane } = turretData;
      if (tier === 'nexus') standing.nexusTurrets++;
      else if (lane !== 'nexus') standing.lanes[lane][tier] = true;
    }
  }
  return standing;
}

function openStructure(unit: Unit, { lanes, nexusTurrets, inhibitors, fallenInhibitors }: Standing): void {
  switch (unit.kind) {
    case 'nexus':
      unit.selectable = nexusTurrets === 0;
      return;
    case 'inhibitor':
      // Depends on the innermost turret of its own lane alone.
      if (unit.inhibitorData) unit.selectable = !lanes[unit.inhibitorData.lane].T3;
      return;
    case 'turret': {
      if (!unit.turretData) return;
      const { tier, lane } = unit.turretData;
      // One fallen inhibitor in any lane is enough. A map without inhibitors leaves these turrets
      // open from the start.
      if (tier === 'nexus') unit.selectable = inhibitors === 0 || fallenInhibitors > 0;
      else if (tier === 'T1' || lane === 'nexus') unit.selectable = true;
      else unit.selectable = !lanes[lane].T1 && (tier === 'T2' || !lanes[lane].T2);
      return;
    }
    default:
      return;
  }
}
