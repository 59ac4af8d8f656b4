/*
 * Defines three reads that need no session, so a client can check the server, list regions and
 * fetch announcements before signing in; `health` replies without fields, as success is the
 * answer.
 */
import { allow, get, inRegion } from './operation';

export interface Announcement {
  id: string;
  kind: 'notice' | 'marquee' | 'maintenance';
  title: string;
  body: string;
  endsAt: string;
}

export interface RegionStatus {
  id: string;
  state: 'open' | 'busy' | 'full' | 'maintenance';
  recommended: boolean;
  onlinePlayers: number;
}

export const SERVICE_OPERATIONS = {
  health: allow('open', get('/health').answers()),
  regions: allow('open', get('/regions').answers<{ regions: RegionStatus[] }>()),
  announcements: allow('open', get('/announcements', inRegion).answers<{ announcements: Announcement[] }>()),
};
