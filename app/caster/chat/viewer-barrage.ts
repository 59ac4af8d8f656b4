import { epicNameOf, isHeroKill, zoneOf } from '#app/caster/chat/feed-words';
import type { ActiveCasterLine } from '#app/caster/desk/caster-line';
import { bestOf } from '#app/caster/facts/ranking';
import { multiKillWord } from '#app/caster/facts/wording';
import {
  AUDIENCE_REACTION_LINES,
  CROWD_REACTION_LINES,
  SIMULATED_VIEWER_NAMES,
} from '#app/caster/lines/chat-lines';
import { DiscourseMemory, type LineTemplate } from '#app/caster/memory/discourse-memory';
import type { MapLayout } from '#core/model/map-layout';
import type { HudSnapshot, KillFeedEntry } from '#shared/view/hud-snapshot';
import type { MicroEvent } from '#shared/view/spectate-records';

export interface BroadcastChatMessage {
  id: string;
  sender: string;
  text: string;
  kind: 'viewer' | 'audience';
  source: 'user' | 'simulated';
  timeSec: number;
  badge?: string;
}

interface Reaction {
  topic: string;
  lines: string[];
  badge?: string;
  /** Since the last reaction that has such a gap. Great moments have none. */
  gapSec?: number;
}

const LINES = { ...AUDIENCE_REACTION_LINES, ...CROWD_REACTION_LINES };
const KEPT_MESSAGES = 40;
const MOST_LENGTH = 140;
const FRESH_SEC = { kill: 6.5, micro: 5 };
const CASTER_GAP_SEC = 3.5;
const MICRO_BADGES: Partial<Record<MicroEvent['kind'], string>> = {
  parry_block: '操作怪',
  turret_dive_swap: '抗塔细节',
};

/** The chat of a local broadcast: the viewer's own messages, and a crowd that reacts to the match and the casters. */
export class ViewerBarrage {
  private room = emptyRoom();

  constructor(private readonly map: MapLayout) {}

  reset(): void {
    this.room = emptyRoom();
  }

  getMessages(): readonly BroadcastChatMessage[] {
    return this.room.messages;
  }

  addViewerMessage(sender: string, words: string, timeSec: number): BroadcastChatMessage | undefined {
    const text = words.trim().slice(0, MOST_LENGTH);
    if (!text) return undefined;
    const id = `bc_v_${this.room.seq++}`;
    return this.push({
      id,
      text,
      timeSec,
      sender: sender.trim() || '观战道友',
      kind: 'viewer',
      source: 'user',
      badge: '我',
    });
  }

  /** Answers the new messages. */
  ingestHud(hud: HudSnapshot, blue: string, red: string): BroadcastChatMessage[] {
    const { matchTimeSec: nowSec, winner, rosterHeroes = [] } = hud;
    if (nowSec < this.room.nowSec) this.reset();
    const { room } = this;
    room.nowSec = nowSec;
    room.teamNames = { blue, red, neutral: '' };
    if (winner && this.isUnseen('victory')) {
      const lines = fill(LINES.victory, { team: room.teamNames[winner] });
      return this.emitAudience({ topic: 'aud_win', lines, badge: '总决赛席' }, nowSec);
    }
    if (rosterHeroes.length > 0) room.rosterNames = rosterHeroes.map(({ name }) => name);
    const isNews = (list: keyof typeof FRESH_SEC) => (event: { id: number; timeSec: number }) =>
      event.timeSec <= nowSec && this.isUnseen(list + event.id) && nowSec - event.timeSec <= FRESH_SEC[list];
    return [
      ...hud.killFeed.filter(isNews('kill')).map((entry) => this.reactToKillFeed(entry)),
      ...(hud.recentMicroEvents ?? []).filter(isNews('micro')).map(reactToFinePlay),
    ].flatMap((reaction) => this.emitAudience(reaction, nowSec));
  }

  ingestCasterLine(line: ActiveCasterLine | null, nowSec: number): BroadcastChatMessage[] {
    const reaction = line && this.isUnseen(line.id) ? this.reactToCaster(line) : undefined;
    return this.emitAudience(reaction && { ...reaction, gapSec: CASTER_GAP_SEC }, nowSec);
  }

  private reactToKillFeed(entry: KillFeedEntry): Reaction | undefined {
    const { kind, killerName: hero, victimName: victim, multiKill } = entry;
    const facts = {
      hero,
      victim,
      team: this.room.teamNames[entry.killerTeam],
      zone: zoneOf(this.map, entry) ?? '正面',
    };
    if (kind === 'tower')
      return { topic: 'aud_tw', lines: fill(LINES.towerAndHighground, facts), badge: '推进', gapSec: 8 };
    if (kind === 'dragon' || kind === 'baron') {
      const taking = { ...facts, hero: hero || facts.team, epicName: epicNameOf(entry) };
      return {
        topic: 'aud_epic',
        lines: fill([...LINES.epicTake, ...LINES.clutchMiracle], taking),
        badge: '龙坑',
      };
    }
    if (!isHeroKill(entry)) return undefined;
    if (multiKill >= 3) {
      const lines = fill(LINES.multiKill, { ...facts, multiLabel: multiKillWord(multiKill) });
      return { topic: 'aud_mk', lines, badge: '沸腾' };
    }
    if (entry.isFirstBlood) return { topic: 'aud_fb', lines: fill(LINES.firstBlood, facts), badge: '一血' };
    return this.room.discourse.consumePairFlavor(entry.killerHeroId, entry.victimHeroId)
      ? { topic: 'aud_riv', lines: fill(LINES.rivalry, facts), badge: '宿敌' }
      : { topic: 'aud_solo', lines: fill(LINES.soloKill, facts), gapSec: 9 };
  }

  private reactToCaster({ text, emotion }: ActiveCasterLine): Reaction | undefined {
    const { rosterNames, teamNames } = this.room;
    const named = rosterNames.filter((name) => text.includes(name));
    const facts = {
      // A line names who got away before whom they got away from.
      hero: bestOf(named, (name) => -text.indexOf(name)) ?? '这位仙将',
      team: [teamNames.blue, teamNames.red].find((name) => text.includes(name)) ?? '翻盘方',
      zone: '正面',
    };
    const [, topic, group, badge] =
      (
        [
          [/毒奶|木鱼|反向/.test(text), 'aud_jinx', LINES.casterJinx, '吃瓜'],
          [emotion === 'poetic', 'aud_poem', LINES.casterPoem, '诗迷'],
          [
            /居然活了?下来|丝血.*逃生|跑掉|绝境生还|逃过一劫/.test(text),
            'aud_esc',
            LINES.narrowEscape,
            '热议',
          ],
          [/经济反超|大逆转/.test(text), 'aud_cb', LINES.comeback, '泪目'],
          [
            /炸开了|接团了|神仙打架|全员冲阵|火花四溅|一片混战/.test(text),
            'aud_tf',
            LINES.teamfightExplosion,
            '高燃',
          ],
          [
            /草丛|兜里.*金币|四一分推|视野网|黑灯瞎火/.test(text),
            'aud_tac',
            LINES.tacticalInsightReact,
            '懂球',
          ],
        ] as const
      ).find(([applies]) => applies) ?? [];
    return topic && group && { topic, badge, lines: fill<typeof facts>(group, facts) };
  }

  private emitAudience(reaction: Reaction | undefined, timeSec: number): BroadcastChatMessage[] {
    const { room } = this;
    if (!reaction) return [];
    const { topic, lines, badge, gapSec } = reaction;
    if (gapSec && !room.discourse.takeTopic('spaced', timeSec, gapSec)) return [];
    const seed = room.seq + Math.round(timeSec);
    const sender = room.discourse.pick('aud_name', SIMULATED_VIEWER_NAMES, seed);
    const text = room.discourse.pick(topic, lines, seed);
    return [
      this.push({
        id: `bc_a_${room.seq++}`,
        sender,
        text,
        timeSec,
        badge,
        kind: 'audience',
        source: 'simulated',
      }),
    ];
  }

  private isUnseen(key: string): boolean {
    const { seen } = this.room;
    return !seen.has(key) && Boolean(seen.add(key));
  }

  private push(message: BroadcastChatMessage): BroadcastChatMessage {
    this.room.messages = [...this.room.messages, message].slice(-KEPT_MESSAGES);
    return message;
  }
}

function emptyRoom() {
  return {
    discourse: new DiscourseMemory(),
    seen: new Set<string>(),
    messages: [] as readonly BroadcastChatMessage[],
    seq: 1,
    nowSec: 0,
    teamNames: { blue: '蓝方', red: '红方', neutral: '' },
    rosterNames: [] as string[],
  };
}

function reactToFinePlay({ kind, heroName: hero }: MicroEvent): Reaction | undefined {
  const badge = MICRO_BADGES[kind];
  return badge
    ? { topic: 'aud_micro', lines: fill(LINES.clutchMiracle, { hero }), badge, gapSec: 6.5 }
    : undefined;
}

function fill<Facts>(group: readonly LineTemplate<NoInfer<Facts>>[], facts: Facts): string[] {
  return group.map((template) => template(facts));
}
