/*
 * Answers questions about the service itself rather than about one player: a health check, the
 * regions with their online counts, and the announcements for the caller's language.
 */
import * as v from 'valibot';
import { SERVER_REGIONS } from '#shared/account/server-regions';
import type { SERVICE_OPERATIONS } from '#shared/account-api/service';
import { ID, NOTHING } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { onlineRoleIds } from '../roles/presence';
import { routeAbsentServices } from './absent-services';
import { noticesIn } from './notices';

const handlers: Handlers<typeof SERVICE_OPERATIONS> = {
  health: { shape: NOTHING, answer() {} },
  regions: {
    shape: NOTHING,
    // The last entry of SERVER_REGIONS is the recommended one, so appending a region moves the
    // recommendation to it. Players are counted anew on each call.
    answer: ({ server }) => ({
      regions: SERVER_REGIONS.map((region) => ({
        id: region.id,
        state: 'open',
        // The region recommended to new players, so that friends meet in the same one.
        recommended: region === SERVER_REGIONS.at(-1),
        onlinePlayers: onlineRoleIds(server, region.id).length,
      })),
    }),
  },
  announcements: {
    shape: v.object({ regionId: ID }),
    answer: ({ language }) => ({ announcements: noticesIn(language) }),
  },
};

export const SERVICE = { name: 'service', handlers, routes: routeAbsentServices } satisfies Subject;
