import type { ActiveCasterLine } from '#app/caster/desk/caster-line';
import type { CasterId } from '#app/caster/desk/personas';
import { Telemetry } from '#app/caster/facts/telemetry';
import { Foresight } from '#app/caster/lookahead/foresight';
import { DiscourseMemory } from '#app/caster/memory/discourse-memory';
import { KillLedger } from '#app/caster/memory/kill-ledger';
import { LiveStory } from '#app/caster/memory/live-story';
import { NarrativeMemory } from '#app/caster/memory/narrative-memory';
import { StorylineMemory } from '#app/caster/memory/storyline-memory';
import type { Hero, Moment } from '#app/caster/moment';
import type { CasterScript } from '#app/caster/script/script';
import type { PlayTeam, Team, Vec2 } from '#core/model/basics';
import type { FogViewMode } from '#shared/transport/battle-transport';
import type { KillFeedEntry } from '#shared/view/hud-snapshot';

export type MatchState = ReturnType<typeof freshMatchState>;

/** A caster has praised a hero on a kill streak and will be teased if that hero dies. */
export interface Prediction {
  heroId: number;
  heroName: string;
  team: Team;
  casterId: CasterId;
  kind: 'praise';
  madeAtSec: number;
}

export interface GoldLead {
  leader: PlayTeam;
  gold: number;
}

export function praiseOf(moment: Moment, hero: Hero, casterId: CasterId): Prediction {
  const { id: heroId, team } = hero;
  return { heroId, team, casterId, heroName: moment.nameOf(hero), kind: 'praise', madeAtSec: moment.nowSec };
}

/** Everything that the casters remember about a match. A reset replaces the whole record. */
export function freshMatchState(script: CasterScript) {
  return {
    latest: undefined as Moment | undefined,
    viewMode: undefined as FogViewMode | undefined,
    lastMatchTimeSec: 0,
    watchingSinceSec: 0,

    discourse: new DiscourseMemory(script),
    narrative: new NarrativeMemory(script),
    storyline: new StorylineMemory(script),
    liveStory: new LiveStory(script),
    telemetry: new Telemetry(),
    kills: new KillLedger(script),

    recentTranscript: [] as (ActiveCasterLine & { startedAtMatchSec: number })[],
    /** Normalised text of a line, without heroes → match time at which it was last said. */
    spoken: new Map<string, number>(),
    /** Id of a producer → match time at which it last spoke. */
    lastCallSec: new Map<string, number>(),

    /** Key of an event → state of its announcement. */
    headlines: new Map<string, 'pending' | 'aired'>(),
    /** The latest entries of the kill feed. Snapshots forget them while a planned line may still be waiting. */
    news: [] as KillFeedEntry[],
    recentFeed: new Map<string, { timeSec: number; key: string }>(),
    lastHeadlineSec: -Infinity,
    foresight: new Foresight(script),

    seenSkillCastIds: new Set<number>(),
    seenMicroEventIds: new Set<number>(),
    lastCarrySpotlightKey: '',
    lastScene: undefined as { key: string; camera: Vec2 } | undefined,
    casterRotateSeq: 0,
    lastViewerReplyWallMs: -Infinity,
    activePrediction: undefined as Prediction | undefined,
    peakGoldLead: undefined as GoldLead | undefined,
  };
}
