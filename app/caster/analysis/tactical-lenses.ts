/*
 * Picks one tactical observation for the moment and puts it on air. A table row is first checked
 * against time, map, view and recent use; then its patterns look at a shared LensView, and the
 * first exchange found wins. The choice is written into the narrative and discourse memories
 * before the desk has accepted it, so evaluating the same moment twice can give different answers.
 * A callout, in contrast, is opened only when the first line has been said.
 */
import {
  bountyStakes,
  bushAmbush,
  missingFlash,
  teleportGap,
  turretDive,
  ultimateGap,
} from '#app/caster/analysis/lenses/danger-lenses';
import type { Lens, LensExchange, LensView } from '#app/caster/analysis/lenses/lens';
import {
  formation,
  highGround,
  junglerPathing,
  laneSwap,
  turretPlates,
  waveControl,
} from '#app/caster/analysis/lenses/map-lenses';
import { playbookDebate, winCondition } from '#app/caster/analysis/lenses/plan-lenses';
import {
  buildRace,
  damageCarry,
  frontLiner,
  goldMomentum,
  helpingHand,
  unspentGold,
} from '#app/caster/analysis/lenses/stats-lenses';
import type { CasterDirector } from '#app/caster/caster-director';
import { type Turn, talk } from '#app/caster/desk/exchange';
import { isOnPlayfield } from '#app/caster/facts/zones';
import type { Moment } from '#app/caster/moment';
import { drawFrom } from '#app/caster/script/bank';

interface LensRow {
  /**
   * Also the name under which the narrative remembers the use, so the recency check depends on it
   * staying the same.
   */
  id: string;
  /** Tried in this order. */
  patterns: readonly Lens[];
  priority?: number;
  /**
   * Both limits belong to the window: a row from 120 to 660 is open at exactly 120 and at exactly
   * 660.
   */
  fromSec?: number;
  untilSec?: number;
  /** How many other lenses must have been used since this one was last used. */
  after?: number;
  /**
   * The gap is checked before the patterns run, but the topic is marked only after one of them has
   * found something.
   */
  topic?: [name: string, gapSec: number];
  /** The lens talks about three lanes and the jungle between them. */
  needsClassicMap?: true;
  /** The lens compares figures of both teams, and the view of one team hides the other's. */
  needsFullView?: true;
}

/**
 * The position in the table decides who is asked first. The priority is merely passed on to the
 * desk, so a row with priority 2 near the end still waits for those above it.
 */
const LENSES: readonly LensRow[] = [
  { id: 'turret_dive_pressure', patterns: [turretDive], priority: 2, after: 3, topic: ['turret_dive', 35] },
  { id: 'tp_cooldown_macro', patterns: [teleportGap], fromSec: 300, topic: ['tp_macro', 65] },
  { id: 'bush_ambush', patterns: [bushAmbush], priority: 2, after: 3 },
  { id: 'ult_flash_window', patterns: [ultimateGap, missingFlash], fromSec: 180 },
  { id: 'unspent_gold_risk', patterns: [unspentGold], fromSec: 150 },
  { id: 'gold_momentum_wave', patterns: [goldMomentum], fromSec: 200 },
  { id: 'map_formation_split', patterns: [formation], fromSec: 300, needsClassicMap: true },
  {
    id: 'jungler_pathing_read',
    patterns: [junglerPathing],
    fromSec: 75,
    untilSec: 780,
    needsClassicMap: true,
  },
  {
    id: 'unsung_hero_stats',
    patterns: [damageCarry, frontLiner, helpingHand],
    fromSec: 240,
    needsFullView: true,
  },
  { id: 'build_counterplay_race', patterns: [buildRace], fromSec: 270, needsFullView: true },
  { id: 'turret_plate_dive', patterns: [turretPlates], fromSec: 120, untilSec: 660 },
  { id: 'bounty_shutdown_stakes', patterns: [bountyStakes], fromSec: 210 },
  {
    id: 'lane_swap_rotation',
    patterns: [laneSwap],
    fromSec: 420,
    untilSec: 1080,
    after: 5,
    topic: ['lane_swap', 95],
    needsClassicMap: true,
  },
  {
    id: 'wave_control_micro',
    patterns: [waveControl],
    fromSec: 130,
    untilSec: 680,
    topic: ['wave_micro', 60],
  },
  { id: 'highground_or_backdoor_alert', patterns: [highGround], priority: 2, fromSec: 420 },
  { id: 'era_playbook_debate', patterns: [playbookDebate], fromSec: 180, after: 5 },
  { id: 'draft_win_condition_qa', patterns: [winCondition], fromSec: 135, after: 5 },
];

export function tryNarrateIntelligentTacticalLens(desk: CasterDirector, moment: Moment): boolean {
  const exchange = evaluateTacticalLenses(desk, moment);
  if (!exchange) return false;
  const { key, priority, turns, fact, callout } = exchange;
  const keyOf = (turn: number) => `${key}_${turn}`;
  // The cast promises at least one turn. An exchange with an empty list would throw here.
  const [[casterId, emotion, text], ...replies] = turns as [Turn, ...Turn[]];
  // Tied to the first turn, so a line that is never spoken leaves no callout open.
  const whenSaid = callout && (() => openCallout(desk, moment, callout));
  // A brief desk says the bare fact alone and lets it expire after 4 seconds. An exchange without
  // a fact is told in full even there, replies included.
  return desk.isBrief && fact
    ? talk(desk, [[casterId, emotion, fact(), whenSaid]], { keyOf, priority, maxAgeMs: 4000 })
    : talk(desk, [[casterId, emotion, text, whenSaid], ...replies], {
        keyOf,
        priority,
        maxAgeMs: 10_000,
        stepMs: 3500,
      });
}

/** Returns what the first available lens has to say, and records in the memories that it was used. */
export function evaluateTacticalLenses(
  { state: { discourse, narrative }, style }: Pick<CasterDirector, 'state' | 'style'>,
  moment: Moment,
): (LensExchange & { lensId: string; priority: number }) | undefined {
  const { nowSec, inSight, map } = moment;
  if (inSight.length < 2) return undefined;
  // Runs before a lens is chosen, so the lanes are sampled even on calls that end without a word.
  narrative.sampleBaselineLanes(moment);
  const view: LensView = {
    moment,
    style,
    discourse,
    narrative,
    inPlay: inSight.filter((hero) => isOnPlayfield(map, hero)),
    draw: drawFrom(moment.script.lensLines, discourse, nowSec),
    // Cuts the match into fixed stretches and claims the key for the current one. With a stretch
    // of 60, second 250 gives the number 4, and a second request before 300 returns undefined.
    // Asking uses up the key even if the pattern then finds nothing, so it belongs after the
    // pattern's other conditions.
    newKey: (name, stretchSec) => {
      const key = `${name}_${Math.floor(nowSec / stretchSec)}`;
      return narrative.consumeMilestone(key) ? key : undefined;
    },
    // Claims nothing, so it does not limit repeats; that is left to the row's own conditions.
    keyNow: (name) => `${name}_${Math.round(nowSec)}`,
  };
  for (const row of LENSES) {
    if (!isOpen(row, view)) continue;
    // Once something is found, later patterns are not called at all. That matters because a look
    // can use up a key.
    const exchange = row.patterns.reduce<LensExchange | undefined>(
      (found, look) => found ?? look(view),
      undefined,
    );
    if (!exchange) continue;
    // Reached only with an exchange in hand, so rows that were open but had nothing to say stay
    // available.
    narrative.recordLens(row.id);
    if (row.topic) discourse.markTopic(row.topic[0], nowSec);
    return { ...exchange, lensId: row.id, priority: row.priority ?? 1 };
  }
  return undefined;
}

/**
 * Replaces the hero by id, name and death count. It runs after the line was said but uses the
 * moment in which the lens was chosen, so madeAtSec can lie a little before the speech.
 */
function openCallout(
  { state: { narrative } }: CasterDirector,
  moment: Moment,
  { hero, ...callout }: NonNullable<LensExchange['callout']>,
): void {
  const { id: heroId, deaths } = hero;
  narrative.setCallout({
    ...callout,
    heroId,
    heroName: moment.nameOf(hero),
    deaths,
    madeAtSec: moment.nowSec,
  });
}

/**
 * Only asks the memories and changes nothing, so a refused row keeps its topic and its turn. A row
 * that sets no after must wait until four other lenses were used.
 */
function isOpen(row: LensRow, { moment, narrative, discourse }: LensView): boolean {
  const { nowSec, isClassicMap, hud } = moment;
  const { id, fromSec = 0, untilSec = Infinity, after = 4, topic } = row;
  if (nowSec < fromSec || nowSec > untilSec || narrative.wasLensRecent(id, after)) return false;
  if (row.needsClassicMap && !isClassicMap) return false;
  if (row.needsFullView && hud.fogViewMode !== 'all') return false;
  return !topic || discourse.canEmitTopic(topic[0], nowSec, topic[1]);
}
