import { castName, hpPercent, ULTIMATE_SLOT } from '#app/caster/facts/hero-facts';
import type { Hero, Moment } from '#app/caster/moment';
import { getItemByNumericId } from '#core/content/catalogs/item-catalog';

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
const CHANNEL_WORDS = new Map([
  ['teleport', '亮起传送'],
  ['recall', '读条回城'],
]);
const AMBUSH = { fromSec: 60, reach: 1250 };
const FARMING = { fromSec: 88, hpPct: 88, reach: 750 };
const FRESH_CAST_SEC = 3.5;
const CHAIN = { withinSec: 20, leastScore: 0.5, length: 3 };

/** What has just happened, so that a written line can refer to it. */
export class LiveStory {
  recentItemSpikes: RecentItemSpike[] = [];
  /** A fact that lasts, such as a recall, is renewed under its key. */
  private readonly events = new Map<string, LiveStoryEvent>();
  private readonly milestones = new Set<string>();

  pushLiveStoryEvent(key: string, event: LiveStoryEvent): void {
    this.events.set(key, event);
  }

  harvestLiveStoryTelemetry(moment: Moment): void {
    const { nowSec, hud } = moment;
    for (const [key, { matchSec }] of this.events)
      if (nowSec - matchSec > KEPT_SEC.events) this.events.delete(key);
    this.recentItemSpikes = this.recentItemSpikes.filter(
      ({ matchSec }) => nowSec - matchSec <= KEPT_SEC.spikes,
    );
    for (const hero of moment.roster) this.harvestMilestones(hero, moment);
    for (const hero of moment.inSight) this.harvestDoings(hero, moment);

    for (const cast of hud.recentSkillCasts ?? []) {
      const isKey = cast.spellId ? ['s_flash', 's_tp'].includes(cast.spellId) : cast.slot === ULTIMATE_SLOT;
      if (!isKey || nowSec - cast.timeSec > FRESH_CAST_SEC) continue;
      const hero = moment.hero(cast.heroEntityId);
      if (!hero?.alive || this.events.has(`cast_${cast.id}`)) continue;
      const skill = castName(cast) ?? '关键技能';
      this.tell(moment, `cast_${cast.id}`, [hero], (name, zone) => `${name}在${zone}交出【${skill}】`);
    }
    if (nowSec < FARMING.fromSec) return;
    for (const unit of hud.units) {
      if (unit.kind !== 'monster' || !unit.alive || !(unit.monsterEngaged || hpPercent(unit) < FARMING.hpPct))
        continue;
      const [hero] = moment.heroesNear(unit, FARMING.reach);
      if (hero)
        this.tell(
          moment,
          `mob_${unit.id}_${hero.id}`,
          [hero],
          (name, zone) => `${name}正在${zone}刷【${unit.name}】`,
        );
    }
  }

  /** The last facts about these heroes or this zone, oldest first. */
  getRelevantStoryChain(nowSec: number, zone: string, heroIds: readonly number[]): string[] {
    const scoreOf = (event: LiveStoryEvent) =>
      (event.heroIds.some((id) => heroIds.includes(id)) ? 3 : 0) +
      (event.zone === zone ? 2 : 0) -
      0.05 * (nowSec - event.matchSec);
    return [...this.events.values()]
      .filter((event) => nowSec - event.matchSec <= CHAIN.withinSec && scoreOf(event) > CHAIN.leastScore)
      .sort((a, b) => a.matchSec - b.matchSec)
      .slice(-CHAIN.length)
      .map(({ matchSec, summary }) => {
        const ageSec = Math.round(nowSec - matchSec);
        return `${ageSec <= 2 ? '刚才' : `${ageSec}秒前`}${summary}`;
      });
  }

  private harvestMilestones(hero: Hero, moment: Moment): void {
    const isNews = (key: string) => !this.milestones.has(key) && this.milestones.add(key) && moment.followsOn;
    const team = moment.teamName(hero.team);
    for (const numericId of hero.items) {
      const { cost = 0, name: itemName = '' } = getItemByNumericId(numericId) ?? {};
      if (cost < BIG_ITEM_COST || !isNews(`${hero.id}_${numericId}`)) continue;
      const who = { heroId: hero.id, heroName: moment.nameOf(hero), team };
      this.recentItemSpikes.push({ matchSec: moment.nowSec, ...who, numericId, itemName });
      this.tell(
        moment,
        `item_${hero.id}_${numericId}`,
        [hero],
        (name) => `${team}${name}刚刚合出大件【${itemName}】`,
      );
    }
    if (hero.level >= 6 && isNews(`lv6_${hero.id}`)) {
      this.tell(moment, `lv6_${hero.id}`, [hero], (name) => `${name}升到六级解锁大招`);
    }
  }

  private harvestDoings(hero: Hero, moment: Moment): void {
    const doing = CHANNEL_WORDS.get(hero.channelKind ?? '');
    if (doing)
      this.tell(
        moment,
        `chan_${hero.id}_${hero.channelKind}`,
        [hero],
        (name, zone) => `${name}在${zone}${doing}`,
      );
    if (!hero.inBush || moment.nowSec < AMBUSH.fromSec) return;
    const [prey] = moment.enemiesNear(hero.team, hero, AMBUSH.reach);
    if (!prey) return;
    this.tell(
      moment,
      `bush_${hero.id}`,
      [hero, prey],
      (name, zone) => `${name}潜伏在${zone}草丛盯着${moment.nameOf(prey)}`,
    );
  }

  private tell(
    moment: Moment,
    key: string,
    heroes: [Hero, ...Hero[]],
    word: (name: string, zone: string) => string,
  ): void {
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
