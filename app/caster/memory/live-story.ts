/*
 * Condenses snapshots of the match into short dated summaries and hands out those that suit a
 * given scene. Each harvest first forgets what is too old, then looks at milestones of the whole
 * roster, at what visible heroes are doing, at recent casts and at monsters under attack. All of
 * these pass through one helper that words the event and stores it under a key. The key decides
 * whether a later sighting refreshes an event or creates another. The story chain only reads what
 * the harvests have stored.
 */
import { castName, hpPercent } from '#app/caster/facts/hero-facts';
import type { Hero, Moment } from '#app/caster/moment';
import type { CasterScript } from '#app/caster/script/script';
import { getItemByNumericId } from '#core/catalogs/item-catalog';
import { ULTIMATE_SLOT } from '#core/model/unit-command';

interface LiveStoryEvent {
  matchSec: number;
  zone: string;
  heroIds: readonly number[];
  summary: string;
}

interface RecentItemSpike {
  matchSec: number;
  heroId: number;
  heroName: string;
  team: string;
  numericId: number;
  itemName: string;
}

const KEPT_SEC = { events: 24, spikes: 90 };
const BIG_ITEM_COST = 1800;
const AMBUSH = { fromSec: 60, reach: 1250 };
const FARMING = { fromSec: 88, hpPct: 88, reach: 750 };
const FRESH_CAST_SEC = 3.5;
const CHAIN = { withinSec: 20, leastScore: 0.5, length: 3 };

/** Remembers recent events, so that lines from the language model can refer to them. */
export class LiveStory {
  recentItemSpikes: RecentItemSpike[] = [];
  /** Ongoing events, such as a recall, are updated under the same key. */
  private readonly events = new Map<string, LiveStoryEvent>();
  /**
   * Unlike events, these keys do not expire, so a big item or level six is told at most once per
   * hero.
   */
  private readonly milestones = new Set<string>();

  constructor(private readonly script: CasterScript) {}

  pushLiveStoryEvent(key: string, event: LiveStoryEvent): void {
    // Storing under a known key renews the time and text but keeps the old position in the map,
    // which is why the chain sorts by time.
    this.events.set(key, event);
  }

  harvestLiveStoryTelemetry(moment: Moment): void {
    const { nowSec, hud } = moment;
    const { briefs } = this.script;
    for (const [key, { matchSec }] of this.events)
      if (nowSec - matchSec > KEPT_SEC.events) this.events.delete(key);
    this.recentItemSpikes = this.recentItemSpikes.filter(
      ({ matchSec }) => nowSec - matchSec <= KEPT_SEC.spikes,
    );
    for (const hero of moment.roster) this.harvestMilestones(hero, moment);
    for (const hero of moment.inSight) this.harvestDoings(hero, moment);

    for (const cast of hud.recentSkillCasts ?? []) {
      // A cast with a spell id counts only if it is one of these two; without an id it must come
      // from the ultimate slot.
      const isKey = cast.spellId ? ['s_flash', 's_tp'].includes(cast.spellId) : cast.slot === ULTIMATE_SLOT;
      if (!isKey || nowSec - cast.timeSec > FRESH_CAST_SEC) continue;
      const hero = moment.hero(cast.heroEntityId);
      // The event outlives the 3.5 s in which a cast is fresh, so this test keeps a cast from
      // being told again with a later time.
      if (!hero?.alive || this.events.has(`cast_${cast.id}`)) continue;
      const skill = castName(cast) ?? briefs.keySkill;
      this.tell(moment, `cast_${cast.id}`, [hero], (hero, zone) => briefs.cast({ hero, zone, skill }));
    }
    if (nowSec < FARMING.fromSec) return;
    for (const unit of hud.units) {
      if (unit.kind !== 'monster' || !unit.alive || !(unit.monsterEngaged || hpPercent(unit) < FARMING.hpPct))
        continue;
      // The hero is part of the key below, so two heroes at the same monster give two events.
      const [hero] = moment.heroesNear(unit, FARMING.reach);
      if (hero)
        this.tell(moment, `mob_${unit.id}_${hero.id}`, [hero], (name, zone) =>
          briefs.farming({ hero: name, zone, monster: unit.name }),
        );
    }
  }

  /** The most relevant recent events for these heroes or this zone, oldest first. */
  getRelevantStoryChain(nowSec: number, zone: string, heroIds: readonly number[]): string[] {
    // A shared hero or zone is what admits an event. Age takes off at most 1 point within 20 s, so
    // a zone match alone still has 2 - 1 = 1, above the 0.5 needed, while an unrelated event
    // starts at 0 and fails. The score does not rank: of the admitted events, the three latest are
    // kept.
    const scoreOf = (event: LiveStoryEvent) =>
      (event.heroIds.some((id) => heroIds.includes(id)) ? 3 : 0) +
      (event.zone === zone ? 2 : 0) -
      0.05 * (nowSec - event.matchSec);
    return [...this.events.values()]
      .filter((event) => nowSec - event.matchSec <= CHAIN.withinSec && scoreOf(event) > CHAIN.leastScore)
      .sort((a, b) => a.matchSec - b.matchSec)
      .slice(-CHAIN.length)
      .map(({ matchSec, summary }) => {
        const seconds = Math.round(nowSec - matchSec);
        return this.script.briefs.ago({ seconds, summary });
      });
  }

  private harvestMilestones(hero: Hero, moment: Moment): void {
    // The order matters: the key is stored before followsOn is checked. What a hero already has in
    // a moment that does not follow on is thus marked as known without being told later as news.
    const isNews = (key: string) => !this.milestones.has(key) && this.milestones.add(key) && moment.followsOn;
    const team = moment.teamName(hero.team);
    const { briefs } = this.script;
    for (const numericId of hero.items) {
      // An item that the catalog does not know gets cost 0 and is skipped.
      const { cost = 0, name: itemName = '' } = getItemByNumericId(numericId) ?? {};
      if (cost < BIG_ITEM_COST || !isNews(`${hero.id}_${numericId}`)) continue;
      const who = { heroId: hero.id, heroName: moment.nameOf(hero), team };
      this.recentItemSpikes.push({ matchSec: moment.nowSec, ...who, numericId, itemName });
      this.tell(moment, `item_${hero.id}_${numericId}`, [hero], (name) =>
        briefs.bigItem({ team, hero: name, item: itemName }),
      );
    }
    // Not a test for exactly 6, so a hero who jumps past that level between two harvests is still
    // noticed.
    if (hero.level >= 6 && isNews(`lv6_${hero.id}`)) {
      this.tell(moment, `lv6_${hero.id}`, [hero], (name) => briefs.levelSix({ hero: name }));
    }
  }

  private harvestDoings(hero: Hero, moment: Moment): void {
    const { teleport, recall, lurking } = this.script.briefs;
    // Any other channel gives false, and nothing is told.
    const doing = hero.channelKind === 'teleport' ? teleport : hero.channelKind === 'recall' && recall;
    if (doing)
      this.tell(moment, `chan_${hero.id}_${hero.channelKind}`, [hero], (name, zone) =>
        doing({ hero: name, zone }),
      );
    if (!hero.inBush || moment.nowSec < AMBUSH.fromSec) return;
    const prey = moment.heroesNear(hero, AMBUSH.reach).find(({ team }) => team !== hero.team);
    if (!prey) return;
    // The key names only the lurking hero, so a change of prey replaces the event. Both ids are
    // stored, which lets the chain find it for either hero.
    this.tell(moment, `bush_${hero.id}`, [hero, prey], (name, zone) =>
      lurking({ hero: name, zone, prey: moment.nameOf(prey) }),
    );
  }

  private tell(
    moment: Moment,
    key: string,
    heroes: [Hero, ...Hero[]],
    word: (name: string, zone: string) => string,
  ): void {
    // The first hero supplies the name and the zone; the tuple type guarantees that there is one.
    const zone = moment.describeLiveZoneZh(heroes[0]);
    const summary = word(moment.nameOf(heroes[0]), zone);
    this.pushLiveStoryEvent(key, {
      matchSec: moment.nowSec,
      zone,
      heroIds: heroes.map(({ id }) => id),
      summary,
    });
  }
}
