import type { AreaKey } from '#adventure/session/world-messages';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { WORLD_STEP_SEC } from '#adventure/world/state/world-records';
import type { Server } from '../frame/server';
import { Area } from './area';
import { Duels } from './duels';
import type { Visitor } from './visitor';

const TIMER_MS = 16;
/** After a stall the world goes on where it was. */
const MAX_BACKLOG_SEC = 0.25;

/** The open world: every channel of every region, made when the first player comes. An empty one stands still. */
export class Areas {
  readonly duels = new Duels();
  private readonly areas = new Map<string, Area>();
  private timer: NodeJS.Timeout | undefined;
  private steppedAt = 0;
  private backlogSec = 0;

  constructor(server: Server) {
    server.onClose(() => clearInterval(this.timer));
  }

  get visitors(): Visitor[] {
    return [...this.areas.values()].flatMap(({ visitors }) => [...visitors.values()]);
  }

  open({ regionId, channelId }: AreaKey & { regionId: RegionId }): Area {
    const key = `${regionId}_${channelId}`;
    const area = this.areas.get(key) ?? new Area(regionId, channelId);
    this.areas.set(key, area);
    if (!this.timer) {
      this.steppedAt = performance.now();
      this.timer = setInterval(() => this.advance(), TIMER_MS);
    }
    return area;
  }

  leave(visitor: Visitor): void {
    this.duels.leave(visitor);
    visitor.area.leave(visitor);
  }

  private advance(): void {
    const now = performance.now();
    this.backlogSec = Math.min(MAX_BACKLOG_SEC, this.backlogSec + (now - this.steppedAt) / 1000);
    this.steppedAt = now;
    const busy = [...this.areas.values()].filter(({ visitors }) => visitors.size > 0);
    for (; this.backlogSec >= WORLD_STEP_SEC; this.backlogSec -= WORLD_STEP_SEC) {
      for (const area of busy) {
        try {
          area.step(WORLD_STEP_SEC);
        } catch (error) {
          console.error(error);
        }
      }
    }
    if (busy.length > 0) return;
    clearInterval(this.timer);
    this.timer = undefined;
  }
}

function createAreas(server: Server): Areas {
  return new Areas(server);
}

export function areasOf(server: Server): Areas {
  return server.state(createAreas);
}
