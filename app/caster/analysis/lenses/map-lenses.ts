/*
 * Reads the map for patterns in where heroes, minions and structures stand, and returns lines for
 * the first pattern that has not been used up. Heroes are assigned to lanes by their position, and
 * distances decide who belongs to a fight, a wave or a siege. Some lenses write their own turns,
 * while others pass facts to a scripted debate. Within a lens, the order of the tests matters,
 * because a key or milestone is spent as soon as it is asked for.
 */
import { answerOf, debate, type LensExchange, type LensView } from '#app/caster/analysis/lenses/lens';
import { isJungler } from '#app/caster/facts/hero-facts';
import { jungleSideAt, LANE_NAMES, laneOfPoint } from '#app/caster/facts/zones';
import type { Hero } from '#app/caster/moment';
import { isWithin } from '#core/kernel/geometry';
import { getPlaceInfo } from '#core/map/map-areas';
import { enemyTeam, PLAY_TEAMS } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/* Lenses for the positions of the teams: formations, junglers, lanes, waves and sieges. */

const LANE_SWAPS: ReadonlySet<string> = new Set(['bot>mid', 'mid>bot', 'mid>top', 'top>bot']);

export function formation({
  moment,
  inPlay,
  style,
  draw,
  newKey,
  keyNow,
}: LensView): LensExchange | undefined {
  // With fewer heroes in sight, an empty lane may just mean that its hero is hidden.
  if (moment.inSight.length < 6) return undefined;
  for (const side of PLAY_TEAMS) {
    const heroes = inPlay.filter(({ team }) => team === side);
    if (heroes.length < 4) continue;
    const inLane = (lane: string) => heroes.filter((hero) => laneOfPoint(moment.map, hero) === lane);
    const facts = { ...moment.sidesOf(side), count: inLane('mid').length };
    for (const laneId of ['top', 'bot'] as const) {
      // Takes the first two heroes in the side lane. A second one means the pusher has company, so
      // it is no split push.
      const [pusher, company] = inLane(laneId);
      if (!pusher || company || facts.count < 3) continue;
      // If this split was mentioned a short while ago, the loop goes on, and the same team may
      // still be reported as grouped below.
      const key = newKey(`split_${side}_${pusher.id}`, 80);
      if (!key) continue;
      const [hero, lane] = [moment.nameOf(pusher), LANE_NAMES[laneId]];
      const lead =
        style === 'storyteller'
          ? moment.script.remarks.splitStory({ ...facts, hero, lane })
          : draw('lens_split_1', { ...facts, hero, lane }, pusher.id);
      return {
        key,
        turns: [
          ['moyuan', 'calm', lead],
          ['lingxi', 'calm', draw('lens_split_2', facts, 9)],
        ],
        callout: { topic: 'split_push', hero: pusher, casterId: 'moyuan' },
      };
    }
    // Grouping needs four in the middle, while a split needs three there and one alone at the
    // side. With four and one, the split is tried first.
    if (facts.count < 4 || !newKey(`group5_${side}`, 85)) continue;
    return {
      key: keyNow(`grp_${side}`),
      turns: [
        ['xuanxiao', 'tension', draw('lens_grp_1', facts)],
        ['moyuan', 'calm', draw('lens_grp_2', facts, 4)],
      ],
    };
  }
  return undefined;
}

export function junglerPathing({ moment, inPlay, draw, newKey, keyNow }: LensView): LensExchange | undefined {
  // Relies on PLAY_TEAMS listing blue before red. If either jungler is out of play, there is
  // nothing to compare.
  const [blue, red] = PLAY_TEAMS.map((side) => inPlay.find((hero) => hero.team === side && isJungler(hero)));
  if (!blue || !red) return undefined;
  const { words } = moment.script;
  const zoneOf = (hero: Hero) => moment.zoneNameAt(hero);
  // A side invades when its own jungler stands in the other team's half of the jungle. If both do,
  // the first side is taken.
  const invaded = PLAY_TEAMS.find(
    (side) => jungleSideAt(moment.map, side === 'blue' ? blue : red) === enemyTeam(side),
  );
  // The name holds no hero, so all invasions share one period. While it runs, the tests for a
  // clash and for opposite halves below still get their turn.
  if (invaded && newKey('jg_inv', 55)) {
    const [invader, owner] = invaded === 'blue' ? [blue, red] : [red, blue];
    const { buffZone, shortZh: quarter } = getPlaceInfo(moment.map, invader);
    const facts = {
      hero: moment.nameOf(invader),
      zone: zoneOf(invader),
      quarter,
      other: moment.nameOf(owner),
      otherZone: zoneOf(owner),
      aim: words.invasionAim[buffZone ?? 'none'],
    };
    return {
      key: keyNow('jgi'),
      turns: [
        ['lingxi', 'tension', draw('lens_jgi_1', facts, invader.id)],
        ['moyuan', 'calm', draw('lens_jgi_2', facts, invader.id + 4)],
      ],
    };
  }
  if (isWithin(blue, red, 2100) && newKey('jg_clash', 65)) {
    // The point halfway between them names the place of the clash: from (4000, 3000) and (5000,
    // 4000) it is (4500, 3500).
    const zone = moment.zoneNameAt({ x: (blue.x + red.x) / 2, y: (blue.y + red.y) / 2 });
    const withLevel = (hero: Hero) => words.leveled({ level: hero.level, hero: moment.nameOf(hero) });
    return {
      key: keyNow('jgc'),
      turns: [
        ['lingxi', 'tension', draw('lens_jgc_1', { zone, blue: withLevel(blue), red: withLevel(red) })],
        ['xuanxiao', 'tension', draw('lens_jgc_2', { zone }, 6)],
      ],
    };
  }
  const halves = [blue, red].map((hero) => laneOfPoint(moment.map, hero));
  // One must be at the top and the other at the bottom. The key comes last, so a jungler in the
  // middle does not use it up.
  if (!halves.includes('top') || !halves.includes('bot') || !newKey('jg_mir', 75)) return undefined;
  const facts = {
    blue: moment.nameOf(blue),
    blueZone: zoneOf(blue),
    red: moment.nameOf(red),
    redZone: zoneOf(red),
  };
  return {
    key: keyNow('jgm'),
    turns: [
      ['lingxi', 'calm', draw('lens_jgm_1', facts)],
      ['moyuan', 'calm', draw('lens_jgm_2', {}, 3)],
    ],
  };
}

export function turretPlates({ moment, draw, narrative }: LensView): LensExchange | undefined {
  for (const turret of moment.hud.units) {
    const { id, kind, alive, team: side, turretPlates: plates = 0 } = turret;
    // Turrets without plates fall back to 0 and are skipped here.
    if (kind !== 'turret' || !alive || plates < 1) continue;
    const count = moment.enemiesNear(side, turret, 1350).length;
    // The number of plates left is part of the name, so the same turret can be mentioned again
    // after it loses one.
    const key = `plate_${id}_${plates}`;
    if (count < 2 || !narrative.consumeMilestone(key)) continue;
    const defenders = moment.heroesNear(turret, 1450, side).map((hero) => moment.nameOf(hero));
    const { defence } = moment.script.words;
    // Picks a wording by comparing numbers: two defenders against three attackers are few, and
    // three are enough. Both wordings need a defender's name, so a turret with nobody near it uses
    // a third one below.
    const manned = defence[defenders.length < count ? 'few' : 'enough'];
    const facts = {
      plates,
      count,
      zone: moment.zoneNameAt(turret),
      team: moment.sidesOf(side).enemyTeam,
      defence: defenders[0] === undefined ? defence.none : manned(defenders[0]),
    };
    return {
      key,
      turns: [
        ['xuanxiao', 'tension', draw('lens_plate_1', facts, id)],
        ['lingxi', 'calm', draw('lens_plate_2', {}, 3)],
      ],
    };
  }
  return undefined;
}

export function laneSwap(view: LensView): LensExchange | undefined {
  const { moment, inPlay, narrative } = view;
  for (const laner of inPlay) {
    const [from, to] = [narrative.getBaselineLane(laner.id), laneOfPoint(moment.map, laner)];
    // Only the listed directions count as swaps. A move from top to mid is not among them, and a
    // hero without a known first lane cannot be judged.
    if (!from || to === 'other' || !LANE_SWAPS.has(`${from}>${to}`)) continue;
    // The lane of a point also covers its half of the jungle, but only a hero in the lane itself has swapped.
    if (moment.zoneNameAt(laner) !== LANE_NAMES[to]) continue;
    // Going back and forth to the same lane is one swap, since the name holds only the hero and
    // the destination.
    const key = `swap_${laner.id}_${to}`;
    if (!narrative.consumeMilestone(key)) continue;
    const [hero, leadTeam] = [moment.nameOf(laner), moment.teamName(laner.team)];
    const { remarks } = moment.script;
    const move = { hero, from: LANE_NAMES[from], to: LANE_NAMES[to], team: leadTeam };
    return {
      key,
      turns: [
        ['moyuan', 'calm', remarks.laneSwap(move)],
        answerOf(debate(view, 'lane_swap_rotation', { leadTeam, hero })),
      ],
      callout: { topic: 'lane_swap', hero: laner, casterId: 'moyuan' },
    };
  }
  return undefined;
}

export function waveControl(view: LensView): LensExchange | undefined {
  const { moment, inPlay, draw } = view;
  const minions = moment.hud.units.filter(({ kind, alive }) => kind === 'minion' && alive);
  // Four minions hurt a hero of level 6 or lower enough to be worth a warning. The test comes
  // before the freeze, so it wins when both apply.
  const mobbed = inPlay.find(
    ({ id, level }) =>
      level <= 6 && minions.filter((minion) => minion.minionAggroTargetId === id).length >= 4,
  );
  if (mobbed) {
    return {
      key: view.keyNow(`maggro_${mobbed.id}`),
      turns: [
        ['lingxi', 'tension', draw('lens_maggro_1', { hero: moment.nameOf(mobbed) }, mobbed.id)],
        ['moyuan', 'calm', moment.script.remarks.minionsHurt],
      ],
    };
  }
  const outerTurrets = moment.hud.units.filter(({ turretTier, alive }) => turretTier === 'T1' && alive);
  // Looks for a laner who holds the wave in front of their own outer turret. Junglers are left
  // out, as they have no wave to hold.
  const freezer = inPlay.find((hero) => {
    // The turret must be near but not right beside the hero: 900 fits, while 300 would mean
    // standing under it.
    const isBefore = (turret: InterpolatedUnit) =>
      turret.team === hero.team && isWithin(turret, hero, 1350) && !isWithin(turret, hero, 420);
    if (isJungler(hero) || !outerTurrets.some(isBefore)) return false;
    const near = minions.filter((minion) => isWithin(minion, hero, 950));
    const own = near.filter(({ team }) => team === hero.team).length;
    // Enemy minions must number at least four and outnumber the hero's own by two: with 1 own
    // minion 4 are needed, with 3 own minions 5.
    return near.length - own >= Math.max(4, own + 2);
  });
  if (!freezer) return undefined;
  const [hero, zone] = [moment.nameOf(freezer), moment.zoneNameAt(freezer)];
  return {
    key: view.keyNow(`frz_${freezer.id}`),
    turns: debate(view, 'wave_freeze_punish', { leadTeam: moment.teamName(freezer.team), hero, zone }),
    callout: { topic: 'wave_freeze', hero: freezer, zone, casterId: 'moyuan' },
  };
}

export function highGround(view: LensView): LensExchange | undefined {
  const { moment, newKey } = view;
  let siege: { structure: InterpolatedUnit; enemies: Hero[] } | undefined;
  for (const structure of moment.hud.units) {
    const { kind, alive, team, turretTier } = structure;
    if (!alive || (kind !== 'inhibitor' && kind !== 'nexus' && turretTier !== 'T3')) continue;
    const enemies = moment.enemiesNear(team, structure, 1650);
    // A structure replaces the one found so far only with more enemies around it, so a tie keeps
    // the earlier one. For a nexus, a single enemy is enough.
    if (enemies.length > (kind === 'nexus' ? 0 : (siege?.enemies.length ?? 0)))
      siege = { structure, enemies };
  }
  if (!siege) return undefined;
  const { structure, enemies } = siege;
  // One attacker with no defender in a wider circle is a backdoor. In modes without teammates a
  // lone attacker is normal, so the case is ruled out there.
  const isAlone =
    !moment.missing.includes('mates') &&
    enemies.length === 1 &&
    moment.heroesNear(structure, 2100, structure.team).length === 0;
  const topic = isAlone ? 'backdoor_crisis' : 'highground_siege';
  // The topic is part of the name, so a backdoor that grows into a siege is reported without
  // waiting for the first period to end.
  const key = newKey(`hg_${topic}_${structure.id}`, 55);
  if (!key) return undefined;
  // Whoever defends the structure is called the trailing team, whatever the gold says.
  const { team: trailTeam, enemyTeam: leadTeam } = moment.sidesOf(structure.team);
  const facts = {
    leadTeam,
    trailTeam,
    zone: moment.zoneNameAt(structure),
    hero: moment.nameOf(enemies[0]!),
  };
  return { key, turns: debate(view, topic, facts) };
}
