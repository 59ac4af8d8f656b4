import type { InscriptionPage } from '#core/model/inscriptions';
import { get } from './operation';

export interface ServerRunePage {
  id: string;
  name: string;
  tree: string;
  keystone: string;
  minors?: string[];
  secondaryTree?: string;
  secondaryMinors?: string[];
  shards: string[];
  inscriptions?: InscriptionPage;
  boundHeroIds?: string[];
  isActive?: boolean;
}

export interface RunePagesReply {
  pages: ServerRunePage[];
  limit: number;
}

export const INSCRIPTION_OPERATIONS = {
  runePages: get('/rune-pages').answers<RunePagesReply>(),
};
