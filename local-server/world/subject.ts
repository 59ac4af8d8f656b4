import { WORLD_WS_PATH } from '#adventure/session/world-messages';
import type { Subject } from '../frame/subject';
import { acceptWorldSocket } from './world-socket';

export const WORLD = {
  name: 'world',
  sockets: { [WORLD_WS_PATH]: acceptWorldSocket },
} satisfies Subject;
